/*
 * Lists the fields of the challenge definitions for the engine and writes the whole set out as
 * JSON. AllChallenges is the root: it holds the limits, the daily pools, the achievements and the
 * fun events, and the types inside describe their own fields.
 */
#include "rewards/challenges/ChallengeDefinitions.h"

#include "engine/core/Describe.h"
#include "framework/FileUtil.h"

namespace game {

void ChallengeBase::Describe(engine::Describer<ChallengeBase>& type) {
    type.Field<&ChallengeBase::NumRequired>("NumRequired").Field<&ChallengeBase::Rewards>("Rewards");
}

void Achievement::Describe(engine::Describer<Achievement>& type) {
    // Base brings in what Challenge describes, so only the tiers are added here.
    type.Base<Challenge>().Field<&Achievement::ChallengeDefinitions>("ChallengeDefinitions");
}

void TimedChallenge::Describe(engine::Describer<TimedChallenge>& type) {
    type.Base<Challenge>().Field<&TimedChallenge::Duration>("Duration");
}

void DailyChallenges::Describe(engine::Describer<DailyChallenges>& type) {
    // The starters are listed by id, while the pools hold whole challenges.
    type.Field<&DailyChallenges::StarterChallengeIds>("StarterChallengeIds")
        .Field<&DailyChallenges::Regular>("Regular")
        .Field<&DailyChallenges::Easy>("Easy")
        .Field<&DailyChallenges::Medium>("Medium")
        .Field<&DailyChallenges::Hard>("Hard");
}

void AllChallenges::Describe(engine::Describer<AllChallenges>& type) {
    type.Field<&AllChallenges::EasyDailyChallengesLimit>("EasyDailyChallengesLimit")
        .Field<&AllChallenges::MediumDailyChallengesLimit>("MediumDailyChallengesLimit")
        .Field<&AllChallenges::HardDailyChallengesLimit>("HardDailyChallengesLimit")
        .Field<&AllChallenges::DailyChallenges>("DailyChallenges")
        .Field<&AllChallenges::Achievements>("Achievements")
        .Field<&AllChallenges::FunEvents>("FunEvents");
}

// Adds the subfolder itself, so pass the folder above "challenges".
bool AllChallenges::WriteBundle(const std::filesystem::path& folder) const {
    return FileUtil::WriteJSONFile(folder / "challenges" / "allChallenges.json", *this);
}

} // namespace game
