// What the game remembers of recent results to make levels easier or harder.
#pragma once
#include "saves/IXmlUtilSerialisable.h"

#include <vector>

namespace game {

struct DynamicDifficultyState final : IXmlUtilSerialisable {
    static void Describe(engine::Describer<DynamicDifficultyState>& type);
    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    std::vector<int32_t> m_longitudeLosses; // losses before each of the latest wins, the newest first
    int32_t m_levelIndex = 0;               // the last level won
    int32_t m_currentCampaignLevelLosses = 0;
    float m_campaignIntraLevelHandicap = 0;
    float m_replayIntraLevelHandicap = 0;
    int32_t m_replayIntraLevelIndex = 0; // the level that it belongs to
    float m_intraSessionHandicap = 0;
    int64_t m_intraSessionMarkerTime = 0; // a file time
    int32_t m_dressRecommendationPurchased = 0;
};

} // namespace game
