// Tournaments on the way to and from the backend. All members are optional, as in InventoryModels.h.
#pragma once
#include "backend/rest/GachaSummary.h"
#include "backend/rest/JsonMember.h"
#include "player/InventoryModels.h"

namespace game::rest {

// A threshold is a whole number like the scores, the multiplier may have a fraction. Either can be
// absent, which is not the same as 0.
struct TournamentScoreMultiplier {
    static void Describe(engine::Describer<TournamentScoreMultiplier>& type);

    std::optional<int64_t> Threshold;
    std::optional<double> Multiplier;
};

// The base score and the steps that may multiply it, kept apart instead of as one result.
struct TournamentScoreEvent {
    static void Describe(engine::Describer<TournamentScoreEvent>& type);

    std::optional<int64_t> BaseScore;
    // No list and an empty list are two different states here: test the optional before going
    // through it.
    std::optional<std::vector<TournamentScoreMultiplier>> Multipliers;
};

// Sent to enter a tournament. It can carry a score at once, as a plain number and as an event.
struct JoinTournamentInput {
    static void Describe(engine::Describer<JoinTournamentInput>& type);

    std::optional<std::string> BundleVersion;
    std::optional<std::string> Tournamentid;
    std::optional<int64_t> Score;
    std::optional<TournamentScoreEvent> ScoreEvent;
    std::optional<bool> Ftue;
    std::optional<engine::Json> Metadata; // as in LeaderboardEntry
    std::optional<std::string> Style;
    std::optional<int32_t> TimezoneOffset; // minutes
    std::optional<int32_t> DevTimeOffset;
    std::optional<std::string> DanceStarRankID;
};

// For a tournament already joined: unlike the joining input, it can name the bucket.
struct PostTournamentScoreInput {
    static void Describe(engine::Describer<PostTournamentScoreInput>& type);

    std::optional<std::string> BundleVersion;
    std::optional<std::string> Tournamentid;
    std::optional<std::string> Bucketid;
    std::optional<int64_t> Score;
    std::optional<TournamentScoreEvent> ScoreEvent;
    // Free JSON, so its shape isn't checked by these types.
    std::optional<engine::Json> Metadata;
    std::optional<int32_t> LevelIndex;
    std::optional<int32_t> TimezoneOffset;
    std::optional<int32_t> DevTimeOffset;
    std::optional<std::string> DanceStarRankID;
};

// Carries no tournament id, only the way of skipping and the time offsets.
struct TournamentSkipWaitInput {
    static void Describe(engine::Describer<TournamentSkipWaitInput>& type);

    std::optional<std::string> How; // "Purchase" or "BlueShell"
    std::optional<int32_t> TimezoneOffset;
    std::optional<int32_t> DevTimeOffset;
};

// One entry of Players in GetTournamentStatusOutput.
struct TournamentPlayer {
    static void Describe(engine::Describer<TournamentPlayer>& type);

    std::optional<int64_t> Score;
    std::optional<engine::Json> Metadata;
    std::optional<std::string> Profileid;
};

// One structure serves for good and bad answers alike, so a reader must expect gaps, FailureReason
// included.
struct GetTournamentStatusOutput {
    static void Describe(engine::Describer<GetTournamentStatusOutput>& type);

    std::optional<std::string> Status;    // a LeaderboardStatus
    std::optional<int64_t> TimeRemaining; // seconds
    std::optional<std::string> Tournamentid;
    std::optional<std::string> Bucketid;
    // As with other lists here, absent differs from empty.
    std::optional<std::vector<TournamentPlayer>> Players;
    std::optional<InventoryTransactionInput> Reward;
    // Three states: true, false and not told. Testing the optional itself only tells whether there
    // is a value.
    std::optional<bool> RewardClaimed;
    std::optional<int64_t> CooldownTime; // seconds
    std::optional<int32_t> CooldownsSkipped;
    std::optional<std::string> Style;
    std::optional<int32_t> ObjectivesSeed;
    std::optional<std::string> DefinitionURL;
    std::optional<std::string> DefinitionID;
    std::optional<int32_t> LevelIndex;
    std::optional<std::string> FailureReason;
    std::optional<std::string> Debug;
    std::optional<double> AnalyticsRating;
    std::optional<double> AnalyticsNewRating;
    std::optional<bool> Ftue;
};

// The definition comes as text inside the answer and needs a parse of its own; the summaries are
// already structured.
struct GetTournamentDefinitionOutput {
    static void Describe(engine::Describer<GetTournamentDefinitionOutput>& type);

    std::optional<std::string> Definition; // JSON text
    std::optional<std::vector<GachaSummary>> GachaSummaries;
};

} // namespace game::rest
