/*
 * Ties each member of the profile to the text that names it in the engine's description, all in
 * one chain of calls. The chain runs in the order in which the class declares its members. A few
 * of them carry an extra mark that sets them apart from the rest for cloud saves.
 */
#include "framework/PlayerProfile.h"

#include "engine/core/Describe.h"

namespace game {

void PlayerProfile::Describe(engine::Describer<PlayerProfile>& type) {
    // Goes with what is to stay out of the cloud save, such as Name, LastCloudSaveID and
    // LevelScores. A field has no mark unless it is passed one, so a new member that belongs only
    // to this device needs it added by hand.
    constexpr engine::Marks local = engine::Marks::ExcludeFromCloudSave;
    // The text is independent of the C++ name: a member may be renamed while its text stays, and
    // files already written still match. That is why a spelling such as "LastAdRefillTIme" can't
    // simply be changed here. A new member needs its own line in this chain, or the description
    // doesn't know it.
    type.Field<&PlayerProfile::PendingDanceBucketUnlocks>("PendingDanceBucketUnlocks")
        .Field<&PlayerProfile::PlayerSavedChoices>("PlayerSavedChoices")
        .Field<&PlayerProfile::DanceUnlockNotification>("DanceUnlockNotification")
        .Field<&PlayerProfile::ObjectivesCompleted>("ObjectivesCompleted")
        .Field<&PlayerProfile::PaddingLevelsPlayed>("PaddingLevelsPlayed")
        .Field<&PlayerProfile::PaddingLevelsChapter>("PaddingLevelsChapter")
        .Field<&PlayerProfile::RegenerationStartTime>("RegenerationStartTime")
        .Field<&PlayerProfile::EnergyRegenerationStartTime>("EnergyRegenerationStartTime")
        .Field<&PlayerProfile::LastAdRefillTIme>("LastAdRefillTIme")
        .Field<&PlayerProfile::LastTournamentTicketFillDate>("LastTournamentTicketFillDate")
        .Field<&PlayerProfile::TournamentLaterButtonPressTime>("TournamentLaterButtonPressTime")
        .Field<&PlayerProfile::IsFemale>("IsFemale")
        .Field<&PlayerProfile::DidVisitShop>("DidVisitShop")
        .Field<&PlayerProfile::DiaryAnalyticsCampaignStep>("DiaryAnalyticsCampaignStep")
        .Field<&PlayerProfile::OstrelEnvironment>("OstrelEnvironment", local)
        .Field<&PlayerProfile::OstrelPublicKey>("OstrelPublicKey", local)
        .Field<&PlayerProfile::OstrelID>("OstrelID", local)
        .Field<&PlayerProfile::LastCloudSaveID>("LastCloudSaveID", local)
        .Field<&PlayerProfile::Match3AdDay>("Match3AdDay")
        .Field<&PlayerProfile::Match3AdCount>("Match3AdCount")
        .Field<&PlayerProfile::PreviousTimeTournamentVisit>("PreviousTimeTournamentVisit")
        .Field<&PlayerProfile::VisitedTournaments>("VisitedTournaments")
        .Field<&PlayerProfile::Name>("Name", local)
        .Field<&PlayerProfile::IAPCount>("IAPCount", local)
        .Field<&PlayerProfile::LatestIapTime>("LatestIapTime", local)
        .Field<&PlayerProfile::AppVersion>("AppVersion")
        .Field<&PlayerProfile::LastAppVersion>("LastAppVersion")
        .Field<&PlayerProfile::MostRecentDanceImprovement>("MostRecentDanceImprovement")
        .Field<&PlayerProfile::PreviouslyUpdatedRank>("PreviouslyUpdatedRank")
        .Field<&PlayerProfile::StartDate>("StartDate")
        .Field<&PlayerProfile::CanSeeChallengeExclaim>("CanSeeChallengeExclaim")
        .Field<&PlayerProfile::LevelScores>("LevelScores", local);
}

} // namespace game
