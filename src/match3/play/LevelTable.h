// The table of who has danced a level, as the screens before and after the level use it.
#pragma once
#include "engine/core/Component.h"

#include <memory>
#include <string>

namespace game {

class BoardGenerator;
struct DiaryLevelInfo;

class LevelTable : public engine::Component {
public:
    static void Describe(engine::Describer<LevelTable>& type) { type.Base<Component>(); }

    // Before a level that is made.
    virtual void SetupDressRecommendationLeaderboard(std::shared_ptr<const BoardGenerator> /*generator*/,
                                                     std::shared_ptr<const DiaryLevelInfo> /*levelInfo*/,
                                                     const std::string& /*chapterType*/) {}
    // The heroine wears her own clothes again; she may change behind the curtain.
    virtual void ResetCostumeOverride(bool /*curtain*/) {}

    // After it: a new best score climbs from the bottom.
    virtual void AnimateLeaderboardPositioning(const BoardGenerator* /*generator*/, const std::string& /*levelIdForScoring*/,
                                               int64_t /*gameScore*/, int64_t /*playerScore*/) {}
    virtual bool IsAnimating() const { return false; }
    // At once to the end of it.
    virtual void SkipAnimation() {}
};

} // namespace game
