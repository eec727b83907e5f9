// One player's row of a cup's table: with the way since the last look, and the prize for the place.
#pragma once
#include "backend/Leaderboard.h"
#include "tournaments/leaderboards/LeaderboardPlayer.h"

namespace game {

class TournamentPlayer final : public LeaderboardPlayer {
public:
    static void Describe(engine::Describer<TournamentPlayer>& type);

    // The prize is the definition's for that place, or none.
    struct Prize {
        engine::Asset<engine::Sprite> picture;
        std::shared_ptr<const Leaderboard> cup;
        const TournamentDefinition::RankedReward* reward = nullptr;
    };
    void SetupPlayer(const engine::Asset<engine::Sprite>& positionChange, int position, const std::string& name, int64_t points,
                     bool selected, bool isCurrentPlayer, const Prize& prize);
    // What the place brings, in a popup. For the prize's button.
    void ShowReward();

private:
    engine::Ref<engine::Image> m_positionChange;
    engine::Ref<engine::SceneObject> m_prizeObject;
    engine::Ref<engine::Image> m_prize;
    Prize m_reward;
};

} // namespace game
