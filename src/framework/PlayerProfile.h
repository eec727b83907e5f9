// The one saved record of the player. Its described members, in their order, are the elements of the profile file.
#pragma once
#include "framework/SavedChoices.h"
#include "framework/SavedLevelScores.h"

#include <cstdint>
#include <string>

namespace game {

// Plain data without rules of its own: anyone who holds the profile can change it. The initial
// values below are what a profile starts with before anything is read into it.
class PlayerProfile {
public:
    static void Describe(engine::Describer<PlayerProfile>& type);

    std::string PendingDanceBucketUnlocks;
    // Needs the game:: because the member has the same name as its type and hides it inside the
    // class.
    game::PlayerSavedChoices PlayerSavedChoices;
    std::string DanceUnlockNotification;
    int32_t ObjectivesCompleted = 0;
    int32_t PaddingLevelsPlayed = 0;
    std::string PaddingLevelsChapter;
    // 0 until something sets it, like the other times here, so readers must reckon with 0.
    int64_t RegenerationStartTime = 0;
    int64_t EnergyRegenerationStartTime = 0;
    int64_t LastAdRefillTIme = 0;
    int64_t LastTournamentTicketFillDate = 0;
    int64_t TournamentLaterButtonPressTime = 0;
    bool IsFemale = true;
    bool DidVisitShop = false;
    int32_t DiaryAnalyticsCampaignStep = 0;
    // Marked in Describe to stay out of the cloud save, as are the next two.
    std::string OstrelEnvironment;
    std::string OstrelPublicKey;
    std::string OstrelID;
    int32_t LastCloudSaveID = 0;
    int32_t Match3AdDay = 0;
    int32_t Match3AdCount = 0;
    int64_t PreviousTimeTournamentVisit = 0;
    bool VisitedTournaments = false;
    std::string Name;
    int32_t IAPCount = 0;
    int64_t LatestIapTime = 0;
    std::string AppVersion;
    std::string LastAppVersion;
    std::string MostRecentDanceImprovement;
    std::string PreviouslyUpdatedRank;
    int64_t StartDate = 0;
    bool CanSeeChallengeExclaim = false;
    SavedLevelScores LevelScores;
};

} // namespace game
