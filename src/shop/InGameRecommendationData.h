// Which offers may show themselves after a level, the most wanted first: content/data/InGameRecommendationData.json.
#pragma once
#include "engine/core/Describe.h"

#include <string>
#include <vector>

namespace game {

struct InGameRecommendationData {
    static void Describe(engine::Describer<InGameRecommendationData>& type);

    struct RecommendationData {
        static void Describe(engine::Describer<RecommendationData>& type);

        std::string RecommendationType; // a RecommendationAfterCampaign
        bool CooldownWithinDay = false; // once a day, else after that many seconds
        int32_t CooldownInSeconds = 0;
        // What they mean depends on the kind: see RecommendationCondition.h.
        std::string ExtraParams1;
        std::string ExtraParams2;
        std::string ExtraParams3;
        std::string ExtraParams4;
        std::string ExtraParams5;
    };
    // For after tournaments; the flags say which bonuses its parameters name.
    struct TournamentRecommendationData : RecommendationData {
        static void Describe(engine::Describer<TournamentRecommendationData>& type);

        bool ExtraMoves = false;
        bool ScoreMultiplier = false;
        bool RandomBoosters = false;
    };

    std::vector<RecommendationData> m_recommendations;
    std::vector<TournamentRecommendationData> m_tournamentRecommendations;
    int32_t m_levelToShow = 0; // the first level before which there may be offers
};

} // namespace game
