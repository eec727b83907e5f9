/*
 * Gives the JSON names of a tournament definition's members and picks the reward for a place on
 * the leaderboard. TournamentDefinitionCache reads a downloaded definition through the outermost
 * Describe, which reaches the rest by way of Base and the nested types. The names belong to the
 * stored and downloaded texts, so one that is changed here no longer matches them.
 */
#include "backend/TournamentDefinition.h"

#include "engine/core/Describe.h"

namespace game {

void TournamentDefinition::RankedReward::Describe(engine::Describer<RankedReward>& type) {
    type.Base<Reward>()
        .Field<&RankedReward::IsPercentage>("IsPercentage")
        .Field<&RankedReward::Position>("Position")
        .Field<&RankedReward::Icon>("Icon");
}

void TournamentDefinition::CurrencyAndAmount::Describe(engine::Describer<CurrencyAndAmount>& type) {
    type.Field<&CurrencyAndAmount::CurrencyType>("CurrencyType").Field<&CurrencyAndAmount::Amount>("Amount");
}

void TournamentDefinition::Objective::Describe(engine::Describer<Objective>& type) {
    type.Field<&Objective::ObjectiveType>("ObjectiveType").Field<&Objective::Score>("Score");
}

void TournamentDefinition::ColourDistribution::Describe(engine::Describer<ColourDistribution>& type) {
    type.Field<&ColourDistribution::Colour>("Colour").Field<&ColourDistribution::Chance>("Chance");
}

void TournamentDefinition::ExtraMovesDef::Describe(engine::Describer<ExtraMovesDef>& type) {
    type.Field<&ExtraMovesDef::PaidMovesAmount>("PaidMovesAmount")
        .Field<&ExtraMovesDef::PaidMovesPricing>("PaidMovesPricing")
        .Field<&ExtraMovesDef::AdMovesAmount>("AdMovesAmount")
        .Field<&ExtraMovesDef::AdMovesMaxPerDay>("AdMovesMaxPerDay")
        .Field<&ExtraMovesDef::AdMovesMaxPerLevel>("AdMovesMaxPerLevel");
}

void TournamentDefinition::Describe(engine::Describer<TournamentDefinition>& type) {
    type.Field<&TournamentDefinition::TournamentID>("TournamentID")
        .Field<&TournamentDefinition::Name>("Name")
        .Field<&TournamentDefinition::Duration>("Duration")
        .Field<&TournamentDefinition::LeaderboardSize>("LeaderboardSize")
        .Field<&TournamentDefinition::TournamentRewards>("TournamentRewards")
        .Field<&TournamentDefinition::Match3Reward>("Match3Reward")
        .Field<&TournamentDefinition::Match3Cooldown>("Match3Cooldown")
        .Field<&TournamentDefinition::Match3CooldownSkipCosts>("Match3CooldownSkipCosts")
        .Field<&TournamentDefinition::Objectives>("Objectives")
        .Field<&TournamentDefinition::MinMoves>("MinMoves")
        .Field<&TournamentDefinition::MaxMoves>("MaxMoves")
        .Field<&TournamentDefinition::Colours>("Colours")
        .Field<&TournamentDefinition::RecipePool>("RecipePool")
        .Field<&TournamentDefinition::ExtraMoves>("ExtraMoves");
}

// Base takes in the members of the plain definition, so just what the download adds is named.
void DownloadedTournamentDefinition::Describe(engine::Describer<DownloadedTournamentDefinition>& type) {
    type.Base<TournamentDefinition>().Field<&DownloadedTournamentDefinition::DanceStarRankID>("DanceStarRankID");
}

const TournamentDefinition::RankedReward* TournamentDefinition::GetReward(int32_t rank, int32_t numPlayers) const {
    // Rounded down: rank 3 of 40 gives 300 / 40 = 7. 64 bits keep the product right for ranks
    // above 21474836. Without players it is 0, which a percentage reward with a Position of 0 or
    // more meets.
    const int64_t percentage = numPlayers > 0 ? int64_t(rank) * 100 / numPlayers : 0;
    // The first match wins, so the order of the list counts: at 7 percent, rewards with Position
    // 10 and 50 both match, and the 10 must stand first to be chosen. The pointer refers into
    // TournamentRewards and holds only while that list is unchanged.
    for (const RankedReward& reward : TournamentRewards)
        if (reward.IsPercentage ? reward.Position >= percentage : reward.Position == rank)
            return &reward;
    return nullptr;
}

} // namespace game
