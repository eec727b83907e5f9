#include "tournaments/TournamentBlueShellCondition.h"

#include "framework/NumberText.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "tournaments/TournamentUIManager.h"

#include <algorithm>

namespace game {

void TournamentBlueShellCondition::SetupParameters(const InGameRecommendationData::RecommendationData& data) {
    RecommendationConditionBase::SetupParameters(data);
    m_leaderboardPosition = ParseInt(data.ExtraParams1).value_or(0);
    m_scoreCondition = ParseInt(data.ExtraParams2).value_or(0);
}

bool TournamentBlueShellCondition::CheckConditions(int64_t lastShown) const {
    const std::vector<LeaderboardEntry>* const players = TournamentUIManager::GetLeaderboardEntries();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!RecommendationConditionBase::CheckConditions(lastShown) || !players || !profile ||
        TournamentUIManager::GetLeaderboardStatus() != LeaderboardStatus::Entered ||
        TournamentUIManager::GetCooldownRemainingTime() < 1)
        return false;
    const auto own = std::ranges::find(*players, profile->OstrelID, &LeaderboardEntry::OstrelID);
    const bool isBehind = own == players->end() || int(own - players->begin()) + 1 >= m_leaderboardPosition;
    const auto best = std::ranges::max_element(*players, {}, &LeaderboardEntry::Score);
    return isBehind && (best == players->end() ? 0 : best->Score) >= m_scoreCondition;
}

} // namespace game
