// The one saved record of the player. Its described members, in their order, are the elements of the profile file.
#pragma once
#include "player/ChallengesData.h"
#include "player/CharacterCostume.h"
#include "player/DailyRewardsProgress.h"
#include "player/DiarySettings.h"
#include "player/DynamicDifficultyState.h"
#include "player/FriendCache.h"
#include "player/FtueProgress.h"
#include "player/Inventory.h"
#include "player/ItemsRecommendation.h"
#include "player/LifeModificationData.h"
#include "player/NotificationSettings.h"
#include "player/RecommendationsShownTime.h"
#include "player/SavedChoices.h"
#include "player/SavedLevelScores.h"
#include "player/TournamentSaves.h"
#include "saves/SecretText.h"

namespace game {

// Each feature has its members here and asks PlayerManager for a save when they have changed. Times are Unix seconds.
class PlayerProfile {
public:
    // These texts are the keys under which Inventory keeps each amount. As the inventory is saved
    // with the profile, changing a key would leave the amount of an existing player behind under
    // the old one.
    static constexpr std::string_view ms_SoftCurrencyID = "coins";
    static constexpr std::string_view ms_HardCurrencyID = "diamonds";
    static constexpr std::string_view ms_livesID = "lives";
    static constexpr std::string_view ms_InfiniteLivesID = "infinite_lives";
    static constexpr std::string_view ms_StarsID = "stars";
    static constexpr std::string_view ms_DanceProgressStars = "danceProgressStars";
    static constexpr std::string_view ms_tournamentTickets = "tickets";
    static constexpr std::string_view ms_trophy = "trophy";
    static constexpr std::string_view ms_piggyBankID = "piggybanked";

    // A member that is declared below but not described there is neither saved nor loaded.
    static void Describe(engine::Describer<PlayerProfile>& type);

    // The getters down to GetPiggyBank read the amount the player has now. They look it up in
    // Inventory at each call, so there is no second copy to keep in step.
    int32_t GetSoftCurrency() const { return GetCount(ms_SoftCurrencyID); }
    int32_t GetHardCurrency() const { return GetCount(ms_HardCurrencyID); }
    int32_t GetLives() const { return GetCount(ms_livesID); }
    int32_t GetStars() const { return GetCount(ms_StarsID); }
    int32_t GetTournamentTickets() const { return GetCount(ms_tournamentTickets); }
    int32_t GetPiggyBank() const { return GetCount(ms_piggyBankID); }
    // Reads the separate record of what was spent, not the present amount. The two getters after
    // it do the same with what was purchased.
    int32_t GetHardCurrencySpent() const { return int32_t(Inventory.Get(ms_HardCurrencyID).spent); }
    int32_t GetHardCurrencyPurchased() const { return int32_t(Inventory.Get(ms_HardCurrencyID).purchased); }
    int32_t GetSoftCurrencyPurchased() const { return int32_t(Inventory.Get(ms_SoftCurrencyID).purchased); }
    // The stars of all levels and those that were given besides.
    int32_t GetDanceStars() const {
        // The sum is made in 64 bits and narrowed only at the end, so the addition itself can't
        // overflow. With 120 stars from levels and 15 given besides, the result is 135.
        return int32_t(int64_t(LevelScores.TotalStarsFromLevels()) + GetCount(ms_DanceProgressStars));
    }
    // An item whose count has gone down to 0 no longer counts as owned, even if the inventory
    // still has an entry for it.
    bool CheckIfOwnItem(std::string_view itemId) const { return Inventory.Get(itemId).Count() > 0; }

    std::string PendingDanceBucketUnlocks;
    // The type needs its namespace here, because inside the class the plain name means the member.
    // The same goes for the other members named like their types.
    game::Inventory Inventory;
    // Can be empty, which is different from a default costume. Check it before use, or pass the
    // emptiness on as SavedLevelScores::CurrentMetadata does.
    std::optional<CharacterCostume> FemaleCharacterCostume;
    std::optional<CharacterCostume> MaleCharacterCostume;
    game::PlayerSavedChoices PlayerSavedChoices;
    std::string DanceUnlockNotification;
    int32_t ObjectivesCompleted = 0;
    int32_t PaddingLevelsPlayed = 0; // after the end of the diary, counted for that chapter
    std::string PaddingLevelsChapter;
    int64_t RegenerationStartTime = 0;
    int64_t EnergyRegenerationStartTime = 0;
    int64_t LastAdRefillTIme = 0;
    game::LifeModificationData LifeModificationData;
    int64_t LastTournamentTicketFillDate = 0;
    int64_t TournamentLaterButtonPressTime = 0;
    game::RecommendationsShownTime RecommendationsShownTime;
    bool IsFemale = true;
    bool DidVisitShop = false;
    game::FtueProgress FtueProgress;
    DailyRewardsProgress DailyRewardProgress;
    int32_t DiaryAnalyticsCampaignStep = 0;
    game::ChallengesData ChallengesData;
    game::ItemsRecommendation ItemsRecommendation;
    std::string OstrelEnvironment; // the backend that the identity below belongs to
    std::string OstrelPublicKey;
    // Described through GetSealed and SetSealed, as is the session token, so the profile's data
    // gets the sealed form of both.
    SecretText OstrelPrivateKey;
    std::string OstrelID;
    SecretText OstrelSessionToken;
    int32_t LastCloudSaveID = 0;
    int32_t Match3AdDay = 0;
    int32_t Match3AdCount = 0;
    int64_t PreviousTimeTournamentVisit = 0;
    TournamentCachedData TournamentCache;
    std::optional<game::TournamentAnalytics> TournamentAnalytics;
    bool VisitedTournaments = false;
    std::string Name;
    int32_t IAPCount = 0;
    int64_t LatestIapTime = 0;
    std::string AppVersion;     // that last upgraded the profile
    std::string LastAppVersion; // of the last reward for an upgrade
    std::string MostRecentDanceImprovement;
    std::string PreviouslyUpdatedRank;
    game::NotificationSettings NotificationSettings;
    game::DiarySettings DiarySettings;
    int64_t StartDate = 0;
    bool CanSeeChallengeExclaim = false;
    game::DynamicDifficultyState DynamicDifficultyState;
    // Change it through its own methods: they keep the total of stars in step, which GetDanceStars
    // relies on.
    SavedLevelScores LevelScores;
    game::FriendCache FriendCache;

private:
    int32_t GetCount(std::string_view itemId) const { return int32_t(Inventory.Get(itemId).Count()); }
    // The member is chosen at compile time by the template argument, so this pair serves each
    // SecretText and still gives Describe plain getters and setters without further parameters.
    template <SecretText PlayerProfile::* Secret>
    std::string GetSealed() const {
        return (this->*Secret).GetSealed();
    }
    template <SecretText PlayerProfile::* Secret>
    void SetSealed(std::string text) {
        (this->*Secret).SetSealed(std::move(text));
    }
};

} // namespace game
