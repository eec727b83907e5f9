// The player's tournament as the backend last told it.
#pragma once
#include "backend/TournamentDefinition.h"
#include "backend/rest/TournamentModels.h"
#include "engine/core/Clock.h"
#include "player/LeaderboardEntry.h"

#include <algorithm>
#include <memory>

namespace game {

enum class LeaderboardStatus { Unavailable, Available, Entered, Finished };

struct Leaderboard {
    engine::Moment Timestamp;    // the times below count from here
    std::string DanceStarRankID; // the rank that it was asked for
    int32_t DevTimeOffset = 0;
    std::string TournamentID;
    std::string BucketID; // the group of players that compete
    bool FTUE = false;    // the tournament of the tutorial
    std::string DefinitionID;
    std::shared_ptr<const DownloadedTournamentDefinition> Definition; // none when it could not be had
    std::vector<rest::GachaSummary> GachaSummary;                     // what the boxes of the definition hold
    int64_t CooldownTime = 0;                                         // seconds until the player may play again
    int32_t CooldownsSkipped = 0;
    LeaderboardStatus Status = LeaderboardStatus::Unavailable;
    int64_t TimeRemaining = 0; // seconds
    int32_t LevelIndex = 0;
    int32_t ObjectivesSeed = 0;
    std::optional<std::vector<LeaderboardEntry>> Players; // best first; none when the backend sent no list
    std::optional<rest::InventoryTransactionInput> Reward;
    bool RewardClaimed = false;
    std::string ServerDebug;
    float AnalyticsRating = 0;
    float AnalyticsNewRating = 0;

    int GetPlayerCount() const { return Players ? int(Players->size()) : 0; }
    // From 0; -1 for who isn't in the list.
    int FindPosition(std::string_view ostrelID) const {
        if (!Players)
            return -1;
        const auto player = std::ranges::find(*Players, ostrelID, &LeaderboardEntry::OstrelID);
        return player == Players->end() ? -1 : int(player - Players->begin());
    }
    std::chrono::nanoseconds Age() const { return Timestamp.GetAge(); }
    // Below zero for what is over.
    int64_t GetSecondsUntil(engine::TimePoint time) const {
        return std::chrono::duration_cast<std::chrono::seconds>(time - Timestamp.GetUtc() - Age()).count();
    }
    engine::TimePoint EndTime() const { return Timestamp.GetUtc() + std::chrono::seconds(TimeRemaining); }
    // A second later than the backend says, so that it agrees.
    engine::TimePoint CooldownEndTime() const {
        return Timestamp.GetUtc() + std::chrono::seconds(CooldownTime > 0 ? CooldownTime + 1 : CooldownTime);
    }
};

} // namespace game

template <>
struct engine::EnumerationNames<game::LeaderboardStatus> {
    using enum game::LeaderboardStatus;
    static constexpr EnumerationValue values[] = {
        {"Unavailable", int64_t(Unavailable)},
        {"Available", int64_t(Available)},
        {"Entered", int64_t(Entered)},
        {"Finished", int64_t(Finished)},
    };
};
