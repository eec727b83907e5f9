// The switches of the developer menu.
#pragma once
#include "engine/core/Type.h"

namespace game {

// clang-format off
#define GAME_DEV_TWEAKS(X) \
    X(InfiniteMatch3) X(GameSpeed) X(ShowFPS) X(ShowRecipe) X(ForcePool) X(ForceRecipe) X(Match3Editor) X(CompleteMatch3) \
    X(ToggleInterstitials) X(ShowGameUpdaterInfo) X(AdsAlwaysReady) X(UnlockAllWardrobe) X(MasterVolume) X(MusicVolume) X(SFXVolume) \
    X(ShowItemIDs) X(Match3Bot) X(ShortNotificationDelay) X(Match3Playback) X(AlwaysAllowMatch3) X(DailyRewardsWeek) \
    X(DailyRewardsDayOfWeek) X(ShowTournamentDebug) X(UnlockAllDanceSteps) X(DynamicHandicap) X(ForceStarMilestoneFlow) \
    X(InfiniteSpinnerSpins) X(AddRedGem) X(AddYellowGem) X(AddBlueGem) X(AddGreenGem) X(AddPurpleGem) X(AddMakeStripeBombs) \
    X(AddMakeCornerBombs) X(AddMakeColourBombs) X(AddMakeTargetBombs) X(AddComboStripeStripe) X(AddComboCornerCorner) \
    X(AddComboUmbrellaUmbrella) X(AddComboColourColour) X(AddComboStripeCorner) X(AddComboStripeColour) X(AddComboStripeUmbrella) \
    X(AddComboCornerColour) X(AddComboCornerUmbrella) X(AddComboUmbrellaColour) X(ChangeTournamentScore) X(AddTournamentEnterCount) \
    X(AddTournamentTop1) X(AddTournamentTop3) X(AddDaysPlayedInRow) X(AddBucketRed) X(AddBucketYellow) X(AddBucketBlue) \
    X(AddBucketGreen) X(AddBucketPurple) X(AddUseSpinner) X(AddCompletedDailyChallenges) X(AddScoresInLevels) X(AddCoinsSpent) \
    X(GachaAlwaysDupe) X(ShowAutomatchDebug)
// clang-format on

#define GAME_DEV_TWEAK(name) name,
// Numbers run from 0 in the order of the list, so InfiniteMatch3 is 0, GameSpeed 1 and ShowFPS 2.
// A name put in the middle shifts the numbers of those after it.
enum class DevTweakType { GAME_DEV_TWEAKS(GAME_DEV_TWEAK) };
#undef GAME_DEV_TWEAK

} // namespace game

// Stands outside namespace game because the template belongs to engine, hence the qualified names.
template <>
struct engine::EnumerationNames<game::DevTweakType> {
// The same list is expanded a second time, now into pairs of spelling and number; ShowFPS becomes
// "ShowFPS" with 2. A new switch needs an entry in the list and nothing here.
#define GAME_DEV_TWEAK(name) EnumerationValue{#name, int64_t(game::DevTweakType::name)},
    // Position and number agree in this table, and NameOf in the developer menu indexes it on that
    // ground.
    static constexpr EnumerationValue values[] = {GAME_DEV_TWEAKS(GAME_DEV_TWEAK)};
#undef GAME_DEV_TWEAK
};
