/*
 * Ties the members of the tournament structures to the names they have in the backend's data. Each
 * Describe chains one Field call per member, with the member as a template argument and its
 * outside name as text. Structures nest: a score event holds multipliers, a status holds players,
 * a definition holds gacha summaries, and each part has its own Describe. A C++ member can be
 * renamed freely, but a changed string changes what is exchanged.
 */
#include "backend/rest/TournamentModels.h"

#include "engine/core/Describe.h"

namespace game::rest {

// One element of the "multipliers" list below; it isn't a field of the inputs themselves.
void TournamentScoreMultiplier::Describe(engine::Describer<TournamentScoreMultiplier>& type) {
    type.Field<&TournamentScoreMultiplier::Threshold>("threshold").Field<&TournamentScoreMultiplier::Multiplier>("multiplier");
}

// Reached through the "scoreEvent" field of both the joining and the score input, so a change here
// alters both.
void TournamentScoreEvent::Describe(engine::Describer<TournamentScoreEvent>& type) {
    type.Field<&TournamentScoreEvent::BaseScore>("baseScore").Field<&TournamentScoreEvent::Multipliers>("multipliers");
}

// The names don't follow one rule: "tournamentid" has a small "id", "danceStarRankID" a capital
// one. They have to be kept letter for letter, not tidied.
void JoinTournamentInput::Describe(engine::Describer<JoinTournamentInput>& type) {
    type.Field<&JoinTournamentInput::BundleVersion>("bundleVersion")
        .Field<&JoinTournamentInput::Tournamentid>("tournamentid")
        .Field<&JoinTournamentInput::Score>("score")
        .Field<&JoinTournamentInput::ScoreEvent>("scoreEvent")
        .Field<&JoinTournamentInput::Ftue>("ftue")
        .Field<&JoinTournamentInput::Metadata>("metadata")
        .Field<&JoinTournamentInput::Style>("style")
        .Field<&JoinTournamentInput::TimezoneOffset>("timezoneOffset")
        .Field<&JoinTournamentInput::DevTimeOffset>("devTimeOffset")
        .Field<&JoinTournamentInput::DanceStarRankID>("danceStarRankID");
}

// Close to JoinTournamentInput, but not the same: "bucketid" and "levelIndex" are added, while
// "ftue" and "style" are absent. A field meant for both has to be added in both places.
void PostTournamentScoreInput::Describe(engine::Describer<PostTournamentScoreInput>& type) {
    type.Field<&PostTournamentScoreInput::BundleVersion>("bundleVersion")
        .Field<&PostTournamentScoreInput::Tournamentid>("tournamentid")
        .Field<&PostTournamentScoreInput::Bucketid>("bucketid")
        .Field<&PostTournamentScoreInput::Score>("score")
        .Field<&PostTournamentScoreInput::ScoreEvent>("scoreEvent")
        .Field<&PostTournamentScoreInput::Metadata>("metadata")
        .Field<&PostTournamentScoreInput::LevelIndex>("levelIndex")
        .Field<&PostTournamentScoreInput::TimezoneOffset>("timezoneOffset")
        .Field<&PostTournamentScoreInput::DevTimeOffset>("devTimeOffset")
        .Field<&PostTournamentScoreInput::DanceStarRankID>("danceStarRankID");
}

// The two time offsets have the same names as in the inputs above.
void TournamentSkipWaitInput::Describe(engine::Describer<TournamentSkipWaitInput>& type) {
    type.Field<&TournamentSkipWaitInput::How>("how")
        .Field<&TournamentSkipWaitInput::TimezoneOffset>("timezoneOffset")
        .Field<&TournamentSkipWaitInput::DevTimeOffset>("devTimeOffset");
}

// An element of "players" in the status. The score stands here as a plain number, without the
// score event that the inputs can carry.
void TournamentPlayer::Describe(engine::Describer<TournamentPlayer>& type) {
    type.Field<&TournamentPlayer::Score>("score")
        .Field<&TournamentPlayer::Metadata>("metadata")
        .Field<&TournamentPlayer::Profileid>("profileid");
}

// A member that is added to the structure but not listed here has no name for the describer.
// "tournamentid" and "bucketid" are spelled as in PostTournamentScoreInput, so the values of a
// status can go back with a score under the same names.
void GetTournamentStatusOutput::Describe(engine::Describer<GetTournamentStatusOutput>& type) {
    type.Field<&GetTournamentStatusOutput::Status>("status")
        .Field<&GetTournamentStatusOutput::TimeRemaining>("timeRemaining")
        .Field<&GetTournamentStatusOutput::Tournamentid>("tournamentid")
        .Field<&GetTournamentStatusOutput::Bucketid>("bucketid")
        .Field<&GetTournamentStatusOutput::Players>("players")
        .Field<&GetTournamentStatusOutput::Reward>("reward")
        .Field<&GetTournamentStatusOutput::RewardClaimed>("rewardClaimed")
        .Field<&GetTournamentStatusOutput::CooldownTime>("cooldownTime")
        .Field<&GetTournamentStatusOutput::CooldownsSkipped>("cooldownsSkipped")
        .Field<&GetTournamentStatusOutput::Style>("style")
        .Field<&GetTournamentStatusOutput::ObjectivesSeed>("objectivesSeed")
        .Field<&GetTournamentStatusOutput::DefinitionURL>("definitionURL")
        .Field<&GetTournamentStatusOutput::DefinitionID>("definitionID")
        .Field<&GetTournamentStatusOutput::LevelIndex>("levelIndex")
        .Field<&GetTournamentStatusOutput::FailureReason>("failureReason")
        .Field<&GetTournamentStatusOutput::Debug>("debug")
        .Field<&GetTournamentStatusOutput::AnalyticsRating>("analyticsRating")
        .Field<&GetTournamentStatusOutput::AnalyticsNewRating>("analyticsNewRating")
        .Field<&GetTournamentStatusOutput::Ftue>("ftue");
}

// The structure is declared in GachaSummary.h, not with the tournaments. Three pairs of bounds
// stand side by side and differ only by their first letter, so a mix-up would be easy to miss.
void GachaSummaryItem::Describe(engine::Describer<GachaSummaryItem>& type) {
    type.Field<&GachaSummaryItem::Type>("type")
        .Field<&GachaSummaryItem::Tier>("tier")
        .Field<&GachaSummaryItem::Min>("min")
        .Field<&GachaSummaryItem::Max>("max")
        .Field<&GachaSummaryItem::Gmin>("gmin")
        .Field<&GachaSummaryItem::Gmax>("gmax")
        .Field<&GachaSummaryItem::Pmin>("pmin")
        .Field<&GachaSummaryItem::Pmax>("pmax");
}

// Gives the items above their place, as a list under one id.
void GachaSummary::Describe(engine::Describer<GachaSummary>& type) {
    type.Field<&GachaSummary::Id>("id").Field<&GachaSummary::Items>("items");
}

// The definition is a single text field, whereas the summaries are described down to their items.
void GetTournamentDefinitionOutput::Describe(engine::Describer<GetTournamentDefinitionOutput>& type) {
    type.Field<&GetTournamentDefinitionOutput::Definition>("definition")
        .Field<&GetTournamentDefinitionOutput::GachaSummaries>("gachaSummaries");
}

} // namespace game::rest
