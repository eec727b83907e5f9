// Shows the table of a level as after a game, again whenever it is switched on: for designers, who choose the scores.
#pragma once
#include "engine/data/Template.h"
#include "tournaments/friends/FacebookLeaderboard.h"

namespace game {

class FacebookLeaderboardPopup final : public engine::Component {
public:
    static void Describe(engine::Describer<FacebookLeaderboardPopup>& type);
    void WhenEnabled() override { StartRoutine(Show()); }

private:
    engine::Routine Show();

    engine::Asset<engine::Template> m_leaderboardTemplate;
    engine::Ref<engine::SceneObject> m_container;
    int m_gameScore = 0;   // of the last game
    int m_playerScore = 0; // the best one before

    engine::Ref<FacebookLeaderboard> m_leaderboard;
};

} // namespace game
