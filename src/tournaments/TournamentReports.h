// What the player spends and does in one cup, summed up in the profile until the cup's result is reported.
#pragma once
#include "player/TournamentSaves.h"
#include "services/AnalyticEvent.h"

#include <vector>

namespace game {

struct InventoryItem;
struct Leaderboard;

struct TournamentReports {
    // The profile's sums for that cup; they begin anew with another one. None without a profile.
    static TournamentAnalytics* GetCurrent(const Leaderboard& cup);
    // Lines of what was spent; a list of refunds has them the other way round.
    static void AddSpendInfo(TournamentAnalytics& sums, const std::vector<InventoryItem>& items, bool isRefundList);

    static void SetCommonAnalyticData(const Leaderboard& cup, AnalyticEvent& event);
    // The player has entered: counting begins.
    static void SendJoinTournamentAnalytic(const Leaderboard& cup);
    // And left: it ends.
    static void SendLeaveTournamentAnalytic(const Leaderboard& cup);
};

} // namespace game
