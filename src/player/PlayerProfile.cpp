/*
 * Lists the members of PlayerProfile for the engine, so that one description serves both writing
 * and reading of a profile. Each entry ties a member to the name it has in the data, and the
 * entries follow the order of declaration in the class. Two secrets go through the accessors
 * GetSealed and SetSealed instead of being handed over as members. Entries marked local are kept
 * out of the cloud's copy, which is why a profile from there needs their values from elsewhere.
 * The list holds pointers to members and no state of a profile.
 */
#include "player/PlayerProfile.h"

namespace game {

// A new member needs its entry here, at the place it has in the class. Leave out the mark only if
// the value may be replaced by the one in the cloud's copy. A member with the mark has to be
// handed on wherever such a copy takes the place of the present profile, or it falls back to its
// default there.
void PlayerProfile::Describe(engine::Describer<PlayerProfile>& type) {
    // Who loads the backend's copy hands these on: BrixoOstrelCloudSave those that the backend knows besides,
    // UseCloudSyncResult and OnCloudLoadingComplete those of this phone.
    constexpr engine::Marks local = engine::Marks::ExcludeFromCloudSave;
    // The quoted names are what existing profiles contain, so they stay even when a member is
    // renamed. That goes for odd spellings too: under a corrected "LastAdRefillTIme" the value in
    // an older profile would no longer be found.
    type.Field<&PlayerProfile::PendingDanceBucketUnlocks>("PendingDanceBucketUnlocks")
        .Field<&PlayerProfile::Inventory>("Inventory", local)
        .Field<&PlayerProfile::FemaleCharacterCostume>("FemaleCharacterCostume")
        .Field<&PlayerProfile::MaleCharacterCostume>("MaleCharacterCostume")
        .Field<&PlayerProfile::PlayerSavedChoices>("PlayerSavedChoices")
        .Field<&PlayerProfile::DanceUnlockNotification>("DanceUnlockNotification")
        .Field<&PlayerProfile::ObjectivesCompleted>("ObjectivesCompleted")
        .Field<&PlayerProfile::PaddingLevelsPlayed>("PaddingLevelsPlayed")
        .Field<&PlayerProfile::PaddingLevelsChapter>("PaddingLevelsChapter")
        .Field<&PlayerProfile::RegenerationStartTime>("RegenerationStartTime")
        .Field<&PlayerProfile::EnergyRegenerationStartTime>("EnergyRegenerationStartTime")
        .Field<&PlayerProfile::LastAdRefillTIme>("LastAdRefillTIme")
        .Field<&PlayerProfile::LifeModificationData>("LifeModificationData")
        .Field<&PlayerProfile::LastTournamentTicketFillDate>("LastTournamentTicketFillDate")
        .Field<&PlayerProfile::TournamentLaterButtonPressTime>("TournamentLaterButtonPressTime")
        .Field<&PlayerProfile::RecommendationsShownTime>("RecommendationsShownTime")
        .Field<&PlayerProfile::IsFemale>("IsFemale")
        .Field<&PlayerProfile::DidVisitShop>("DidVisitShop")
        .Field<&PlayerProfile::FtueProgress>("FtueProgress")
        .Field<&PlayerProfile::DailyRewardProgress>("DailyRewardProgress")
        .Field<&PlayerProfile::DiaryAnalyticsCampaignStep>("DiaryAnalyticsCampaignStep")
        .Field<&PlayerProfile::ChallengesData>("ChallengesData")
        .Field<&PlayerProfile::ItemsRecommendation>("ItemsRecommendation")
        .Field<&PlayerProfile::OstrelEnvironment>("OstrelEnvironment", local)
        .Field<&PlayerProfile::OstrelPublicKey>("OstrelPublicKey", local)
        .Property<&PlayerProfile::GetSealed<&PlayerProfile::OstrelPrivateKey>,
                  &PlayerProfile::SetSealed<&PlayerProfile::OstrelPrivateKey>>("OstrelPrivateKey", local)
        .Field<&PlayerProfile::OstrelID>("OstrelID", local)
        .Property<&PlayerProfile::GetSealed<&PlayerProfile::OstrelSessionToken>,
                  &PlayerProfile::SetSealed<&PlayerProfile::OstrelSessionToken>>("OstrelSessionToken", local)
        .Field<&PlayerProfile::LastCloudSaveID>("LastCloudSaveID", local)
        .Field<&PlayerProfile::Match3AdDay>("Match3AdDay")
        .Field<&PlayerProfile::Match3AdCount>("Match3AdCount")
        .Field<&PlayerProfile::PreviousTimeTournamentVisit>("PreviousTimeTournamentVisit")
        .Field<&PlayerProfile::TournamentCache>("TournamentCache", local)
        .Field<&PlayerProfile::TournamentAnalytics>("TournamentAnalytics")
        .Field<&PlayerProfile::VisitedTournaments>("VisitedTournaments")
        .Field<&PlayerProfile::Name>("Name", local)
        .Field<&PlayerProfile::IAPCount>("IAPCount", local)
        .Field<&PlayerProfile::LatestIapTime>("LatestIapTime", local)
        .Field<&PlayerProfile::AppVersion>("AppVersion")
        .Field<&PlayerProfile::LastAppVersion>("LastAppVersion")
        .Field<&PlayerProfile::MostRecentDanceImprovement>("MostRecentDanceImprovement")
        .Field<&PlayerProfile::PreviouslyUpdatedRank>("PreviouslyUpdatedRank")
        .Field<&PlayerProfile::NotificationSettings>("NotificationSettings")
        .Field<&PlayerProfile::DiarySettings>("DiarySettings")
        .Field<&PlayerProfile::StartDate>("StartDate")
        .Field<&PlayerProfile::CanSeeChallengeExclaim>("CanSeeChallengeExclaim")
        .Field<&PlayerProfile::DynamicDifficultyState>("DynamicDifficultyState")
        .Field<&PlayerProfile::LevelScores>("LevelScores", local)
        .Field<&PlayerProfile::FriendCache>("FriendCache", local);
}

} // namespace game
