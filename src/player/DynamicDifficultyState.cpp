/*
 * Writes the memory of recent results to XML and reads it back in two parts. The single values go
 * through the member description, which both directions share, while the list of losses isn't
 * described and is handled by hand. A change to that list's element names must therefore be made
 * in both methods.
 */
#include "player/DynamicDifficultyState.h"

#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

void DynamicDifficultyState::Describe(engine::Describer<DynamicDifficultyState>& type) {
    constexpr engine::Marks local = engine::Marks::ExcludeFromCloudSave; // each phone has its own sessions
    type.Field<&DynamicDifficultyState::m_levelIndex>("m_levelIndex")
        .Field<&DynamicDifficultyState::m_currentCampaignLevelLosses>("m_currentCampaignLevelLosses")
        .Field<&DynamicDifficultyState::m_campaignIntraLevelHandicap>("m_campaignIntraLevelHandicap")
        .Field<&DynamicDifficultyState::m_replayIntraLevelHandicap>("m_replayIntraLevelHandicap")
        .Field<&DynamicDifficultyState::m_replayIntraLevelIndex>("m_replayIntraLevelIndex")
        .Field<&DynamicDifficultyState::m_intraSessionHandicap>("m_intraSessionHandicap", local)
        .Field<&DynamicDifficultyState::m_intraSessionMarkerTime>("m_intraSessionMarkerTime", local)
        .Field<&DynamicDifficultyState::m_dressRecommendationPurchased>("m_dressRecommendationPurchased");
}

void DynamicDifficultyState::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataFromObjectMembers(*this);
    if (!m_longitudeLosses.empty())
        node.AddIntList("longLosses", m_longitudeLosses, "entry");
}

void DynamicDifficultyState::DeserialiseXml(XmlReaderNode node) {
    node.SetObjectMembersFromSaveData(*this);
    // Cleared first because the writer leaves the element out for an empty list: a save without
    // "longLosses" must not keep the losses that the object held before.
    m_longitudeLosses.clear();
    node.GetFirstChild("longLosses").ReadIntList(m_longitudeLosses, "entry");
}

} // namespace game
