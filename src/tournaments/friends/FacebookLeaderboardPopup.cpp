/*
 * Shows the leaderboard with two chosen scores, for the level being played or else one built from
 * the first pool level. Each Show waits for the bots manager and one more frame, then replays the
 * positioning on a single table, created the first time and kept.
 */
#include "tournaments/friends/FacebookLeaderboardPopup.h"

#include "match3/levels/PoolLevel.h"
#include "match3/play/BoardManager.h"
#include "tournaments/friends/FacebookBotsManager.h"

namespace game {

namespace {

// The one that is being played, or the first of the story.
std::shared_ptr<BoardGenerator> GetLevel() {
    if (BoardManager::Generator)
        return BoardManager::Generator;
    const auto level = std::make_shared<BoardGenerator>();
    level->SetRecipeGenerator(std::make_shared<PoolLevel>(RecipePoolCache::LoadFromPoolName("Chapter1"), 0));
    level->CompleteSetup();
    return level;
}

} // namespace

void FacebookLeaderboardPopup::Describe(engine::Describer<FacebookLeaderboardPopup>& type) {
    type.Base<Component>()
        .Field<&FacebookLeaderboardPopup::m_leaderboardTemplate>("m_leaderboardTemplate")
        .Field<&FacebookLeaderboardPopup::m_container>("m_container")
        .Field<&FacebookLeaderboardPopup::m_gameScore>("m_gameScore")
        .Field<&FacebookLeaderboardPopup::m_playerScore>("m_playerScore");
}

engine::Routine FacebookLeaderboardPopup::Show() {
    while (!FacebookBotsManager::Instance())
        co_yield engine::NextFrame();
    co_yield engine::NextFrame(); // the other dancers get their names
    if (!m_leaderboard)
        m_leaderboard = &m_leaderboardTemplate->InstantiateAs<FacebookLeaderboard>(m_container.Get());
    // A level built by GetLevel has no other owner here, so the pointer is good only until this
    // statement ends.
    m_leaderboard->AnimateLeaderboardPositioning(GetLevel().get(), "Chapter1newproposalLvl36", m_gameScore, m_playerScore);
}

} // namespace game
