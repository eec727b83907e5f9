/*
 * Decides whether a player in a cup is far enough behind for the offer, from the leaderboard and
 * two numbers in the data.
 */
#include "tournaments/TournamentBlueShellCondition.h"

#include "framework/NumberText.h"
#include "tournaments/TournamentUIManager.h"

#include <algorithm>

namespace game {

void TournamentBlueShellCondition::SetupParameters(const InGameRecommendationData::RecommendationData& data) {
    RecommendationConditionBase::SetupParameters(data);
    // Text that is no number becomes 0, and with 0 that condition holds for every place.
    m_leaderboardPosition = ParseInt(data.ExtraParams1).value_or(0);
    m_scoreCondition = ParseInt(data.ExtraParams2).value_or(0);
}

bool TournamentBlueShellCondition::CheckConditions(int64_t lastShown) const {
    const std::vector<LeaderboardEntry>* const players = TournamentUIManager::GetLeaderboardEntries();
    if (!RecommendationConditionBase::CheckConditions(lastShown) || !players ||
        TournamentUIManager::GetLeaderboardStatus() != LeaderboardStatus::Entered ||
        TournamentUIManager::GetCooldownRemainingTime() < 1)
        return false;
    const int own = TournamentUIManager::FindOwnPosition();
    // The own position counts from 0, the parameter from 1: with 5, position 4 is the fifth place
    // and gets the offer, position 3 doesn't. Somebody who isn't in the list counts as behind.
    const bool isBehind = own < 0 || own + 1 >= m_leaderboardPosition;
    const auto best = std::ranges::max_element(*players, {}, &LeaderboardEntry::Score);
    return isBehind && (best == players->end() ? 0 : best->Score) >= m_scoreCondition;
}

} // namespace game
