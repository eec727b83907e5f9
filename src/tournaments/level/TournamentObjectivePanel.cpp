/*
 * Fills the card that opens a cup's level. SetupBannerText writes the line of text, while
 * SetupObjectives first makes a picture for each known objective and then calls it.
 * TournamentScoringInterface calls SetupBannerText alone when a level starts. Both load the
 * generator data before looking up a type, because FindType reads the shared table.
 */
#include "tournaments/level/TournamentObjectivePanel.h"

#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/ObjectiveRenderer.h"
#include "tournaments/level/TournamentObjectiveSet.h"
#include "ui/I2Tags.h"

namespace game {

namespace {

const ObjectiveType* FindType(const ObjectiveSet::Objective& objective) {
    return BoardGeneratorData::ObjectiveTypes->FindObjectiveType(objective.m_objectiveType);
}

} // namespace

void TournamentObjectivePanel::Describe(engine::Describer<TournamentObjectivePanel>& type) {
    type.Base<Component>()
        .Field<&TournamentObjectivePanel::m_templateObjective>("m_templateObjective")
        .Field<&TournamentObjectivePanel::m_levelIDBannerText>("m_levelIDBannerText")
        .Field<&TournamentObjectivePanel::m_objectivesBannerText>("m_objectivesBannerText")
        .Field<&TournamentObjectivePanel::m_objectiveHolder>("m_objectiveHolder");
}

void TournamentObjectivePanel::SetupBannerText(const TournamentObjectiveSet& objectives) {
    GeneralHelpers::EnableObject(m_levelIDBannerText.Get(), false);
    if (!m_objectivesBannerText)
        return;
    BoardGeneratorData::Load();
    // The first objective alone decides the text and its colour. An empty set or an unknown type
    // gives null, which leads to the fallback key below.
    const ObjectiveType* const kind = objectives.Objectives.empty() ? nullptr : FindType(objectives.Objectives.front());
    if (kind && !kind->m_suitableTileColours.empty()) {
        const TileProperties& tile = *BoardProperties::ReferenceTiles->GetProperties(TileType::Tile);
        // Colours count from one and terms from zero, so colour 1 takes term 0.
        const std::string colour(tile.GetTileTerm(int(kind->m_suitableTileColours.front()) - 1));
        I2Tags::Of(*m_objectivesBannerText).SetVariable("COLOUR", VariableContext(colour, true));
    }
    const bool hasText = kind && !kind->m_objectivesBannerText2.empty();
    m_objectivesBannerText->SetText("<" + (hasText ? kind->m_objectivesBannerText2 : "OBJECTIVE_BACKER_IDIOT") + ">");
}

void TournamentObjectivePanel::SetupObjectives(const TournamentObjectiveSet& objectives) {
    // Takes away the pictures of an earlier call, which would otherwise stay beside the new ones.
    Clear();
    BoardGeneratorData::Load();
    for (const ObjectiveSet::Objective& objective : objectives.Objectives) {
        const ObjectiveType* const kind = FindType(objective);
        // An unknown type gets no picture, and the rest of the list still goes on.
        if (!kind || !m_templateObjective)
            continue;
        ObjectiveRenderer& picture = m_templateObjective->InstantiateAs<ObjectiveRenderer>(m_objectiveHolder.Get());
        picture.Setup(*kind, objective.m_count);
        m_objectives.emplace_back(&picture.GetObject());
    }
    SetupBannerText(objectives);
    GeneralHelpers::Enable(m_objectiveHolder.Get(), true);
}

void TournamentObjectivePanel::Clear() {
    // A picture may have gone with its scene already, so each reference is tested before it is
    // destroyed.
    for (const auto& picture : m_objectives)
        if (picture)
            engine::Destroy(picture.Get());
    m_objectives.clear();
}

} // namespace game
