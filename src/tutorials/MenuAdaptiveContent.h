// Step content for the menu: takes over its bars and the buttons of its screens, and ends when the player goes elsewhere.
#pragma once
#include "player/ItemType.h"
#include "tutorials/FtueAdaptiveContent.h"
#include "ui/MenuScreenType.h"

namespace engine {
struct PointerEvent;
class Toggle;
} // namespace engine

namespace game {

class BottomBarButton;
class DressRecommendationPopup;
class NameEntryPopup;
class ShopOfferPanelCore;

class MenuAdaptiveContent final : public FtueAdaptiveContent {
public:
    static void Describe(engine::Describer<MenuAdaptiveContent>& type);

    // ---- Pointers: at the tab, the button of the bottom bar or the name field, else at the button of the step
    void ShowFingerPointer() override;
    void AttachFingerPointer() override;
    void ShowCircleDimmer() override;
    // Only while the menu is still where the step began.
    void ShowFemaleSpeechBubble(std::string text) override;
    void ShowMaleSpeechBubble(std::string text) override;
    void ShowSkippableFemaleSpeechBubble(std::string text);
    void ShowSkippableMaleSpeechBubble(std::string text);

    // ---- Screens and bars
    void SkipFtueIfNotInScreen(MenuScreenType screen);
    // What the step is about may not be there yet: it comes another time.
    void SkipIfHidden(engine::Ref<engine::SceneObject> object);
    // Or the player has found it by himself.
    void SkipCompletelyIfHidden(engine::Ref<engine::SceneObject> object);
    void SkipBeforeLevelsAreWon(int levels);
    void HideTextOnScreenLerp();
    void SkipFtueOnScreenLerp();
    void SkipFtueCompletelyOnScreenLerp();
    void LerpToMenuScreen(MenuScreenType screen);
    void HomeButtonClicked();
    void WaitForBottomBar() { m_waitForBottomBar = true; }
    // Until nothing else in the menu asks for the player.
    void WaitForMenu() { m_waitForMenu = true; }
    void EnableBars(bool enable);
    void EnableBottomBar(bool enable);
    void EnableTopBar(bool enable);
    void EnableWardrobeExclaim(bool enable);
    void EnableDiaryPearls(bool enable);
    void OverrideBottomBarButton(MenuScreenType screen);
    void AddStateChangeToBottomBarBotton(MenuScreenType screen);

    // ---- Wardrobe
    void FocusTabOnWardrobe(int tabIndex);
    void FocusTab(engine::Ref<engine::Toggle> tab); // of any screen
    void DisableTabsInWardrobe();
    void EnableTabsOnWardrobe();
    void ToggleWardrobeTab(int tabIndex);
    // From as near as such clothes need; None: from head to toe.
    void LookAtClothes(ItemType type);
    void EnableWardrobeContent(bool enable);
    void EnableWardrobeHorizontalScroll(bool enable);
    void OverrideWardrobeItems();
    void ShowFingerOnWardrobeItem();
    void ShowFingerPointerInMiddleOfWardrobeContent();
    void ReparentWardrobe();
    void ReturnWardrobeToPreviousParent();
    void OverrideReceivedItemWardrobeButton();
    void SetCameraOnMale();
    void PlayMaleWalkAnimation();

    // ---- The clothes before a level
    void OverrideDressRecommendationPlayButton();
    void FinishStateOnAccessoryChoice();
    void EnableDressRecommendationButtons(bool enable);
    void OverrideRecommendationChoice(int index);
    void SetupRecommendNotWornOutfit();
    void EnableReshuffleButton(bool enable);
    void CompletelyOverrideButtonForFreeEnergy();
    void ShowFreeEnergyPopup();

    // ---- Cups: MenuTournamentSteps.cpp
    void TriggerAndWaitForTournamentSetup();
    void SkipIfTournamentNotOnCooldown();
    void AddStateChangeToTournamentEnterButton();
    void OverrideTournamentEnterButton();
    void OverrideTournamentDanceDisplayButtons();
    void AddStateChangeToTournamentScorePosted();
    void LightOwnPlaceInTournament();
    void ShowTournamentFreeEntryPopup();

    // ---- Shop, name and diary
    void FocusOnShopOffer(std::string offerId);
    void ModifyNameEntryPopup();
    void FinishStateOnDiarySplashScreenClose();

protected:
    void Initialize() override;
    bool WaitForProcessBetweenActions() override;
    void CleanUpOnExit() override;

private:
    bool IsOnScreenOfStep() const;
    engine::RectTransform* GetTarget() const;
    void PointerDown(engine::PointerEvent& event);
    void SkipUnrecorded();
    void SkipRecorded();
    void TabChanged(bool isOn);
    DressRecommendationPopup* GetRecommendation();
    void TakeFreeEnergy();
    void OfferFound(ShopOfferPanelCore* card, const std::string& offerId);
    void DiaryClosed();

    bool IsTournamentLoading();
    void ScorePosted(int64_t score);
    void StopWaitingForTournament();
    void SkipCooldownForFree();
    void NameChanged(std::string name);

    engine::Ref<BottomBarButton> m_bottomBarButton;
    bool m_bottomBarIsCopy = false;
    engine::Ref<engine::Toggle> m_toggleOverride;
    engine::Ref<NameEntryPopup> m_nameEntryPopup;
    engine::Ref<DressRecommendationPopup> m_dressRecommendationPopup;
    bool m_waitForBottomBar = false;
    bool m_waitForMenu = false;
    bool m_waitingForFocus = false;
    bool m_waitForLeaderboards = false;
    int m_ftueScreen = -1; // on which the step began
};

} // namespace game
