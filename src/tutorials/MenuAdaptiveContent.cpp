/*
 * Carries out the actions of tutorial steps in the menus: speech bubbles, bars, wardrobe, clothes
 * recommendation, shop, name entry and diary. Describe ties action names to methods, and
 * Initialize notes the screen on which the step begins. An action typically finds its menu object,
 * keeps a pointer to it and subscribes FinishState or a small handler that leads there; if the
 * object is missing, many actions skip the tutorial instead. WaitForProcessBetweenActions holds
 * back the next action while the menu is moving or an answer is due. CleanUpOnExit takes back the
 * subscriptions and clears the pointers, so a new subscription here needs its counterpart there.
 */
#include "tutorials/MenuAdaptiveContent.h"

#include "dance/AnimControlMain.h"
#include "diary/DiaryLevelInfoManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryNarrative.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/SplashScreenDiary.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/Clone.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/WardrobeMenu.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "fashion/recommendation/DressRecommendationPopup.h"
#include "match3/play/LifeManager.h"
#include "match3/rules/Match3Settings.h"
#include "menu/BottomBarController.h"
#include "menu/MenuController.h"
#include "menu/TopBarController.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferPanelCore.h"
#include "tutorials/FtueHelper.h"
#include "ui/NameEntryPopup.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopupCreator.h"

namespace game {

using engine::Bind;
using engine::PointerKind;
using Self = MenuAdaptiveContent;

// Actions are registered under text names, so renaming a method doesn't rename its action. The
// spelling of a string, such as the one ending in "Botton", has to match whatever refers to it.
void MenuAdaptiveContent::Describe(engine::Describer<MenuAdaptiveContent>& type) {
    type.Base<FtueAdaptiveContent>()
        .Action("ShowSkippableFemaleSpeechBubble", &Self::ShowSkippableFemaleSpeechBubble)
        .Action("ShowSkippableMaleSpeechBubble", &Self::ShowSkippableMaleSpeechBubble)
        .Action("SkipFtueIfNotInScreen", &Self::SkipFtueIfNotInScreen)
        .Action("SkipIfHidden", &Self::SkipIfHidden)
        .Action("SkipCompletelyIfHidden", &Self::SkipCompletelyIfHidden)
        .Action("SkipBeforeLevelsAreWon", &Self::SkipBeforeLevelsAreWon)
        .Action("HideTextOnScreenLerp", &Self::HideTextOnScreenLerp)
        .Action("SkipFtueOnScreenLerp", &Self::SkipFtueOnScreenLerp)
        .Action("SkipFtueCompletelyOnScreenLerp", &Self::SkipFtueCompletelyOnScreenLerp)
        .Action("LerpToMenuScreen", &Self::LerpToMenuScreen)
        .Action("HomeButtonClicked", &Self::HomeButtonClicked)
        .Action("WaitForBottomBar", &Self::WaitForBottomBar)
        .Action("WaitForMenu", &Self::WaitForMenu)
        .Action("EnableBars", &Self::EnableBars)
        .Action("EnableBottomBar", &Self::EnableBottomBar)
        .Action("EnableTopBar", &Self::EnableTopBar)
        .Action("EnableWardrobeExclaim", &Self::EnableWardrobeExclaim)
        .Action("EnableDiaryPearls", &Self::EnableDiaryPearls)
        .Action("OverrideBottomBarButton", &Self::OverrideBottomBarButton)
        .Action("AddStateChangeToBottomBarBotton", &Self::AddStateChangeToBottomBarBotton)
        .Action("FocusTabOnWardrobe", &Self::FocusTabOnWardrobe)
        .Action("FocusTab", &Self::FocusTab)
        .Action("DisableTabsInWardrobe", &Self::DisableTabsInWardrobe)
        .Action("EnableTabsOnWardrobe", &Self::EnableTabsOnWardrobe)
        .Action("ToggleWardrobeTab", &Self::ToggleWardrobeTab)
        .Action("LookAtClothes", &Self::LookAtClothes)
        .Action("EnableWardrobeContent", &Self::EnableWardrobeContent)
        .Action("EnableWardrobeHorizontalScroll", &Self::EnableWardrobeHorizontalScroll)
        .Action("OverrideWardrobeItems", &Self::OverrideWardrobeItems)
        .Action("ShowFingerOnWardrobeItem", &Self::ShowFingerOnWardrobeItem)
        .Action("ShowFingerPointerInMiddleOfWardrobeContent", &Self::ShowFingerPointerInMiddleOfWardrobeContent)
        .Action("ReparentWardrobe", &Self::ReparentWardrobe)
        .Action("ReturnWardrobeToPreviousParent", &Self::ReturnWardrobeToPreviousParent)
        .Action("OverrideReceivedItemWardrobeButton", &Self::OverrideReceivedItemWardrobeButton)
        .Action("SetCameraOnMale", &Self::SetCameraOnMale)
        .Action("PlayMaleWalkAnimation", &Self::PlayMaleWalkAnimation)
        .Action("OverrideDressRecommendationPlayButton", &Self::OverrideDressRecommendationPlayButton)
        .Action("FinishStateOnAccessoryChoice", &Self::FinishStateOnAccessoryChoice)
        .Action("EnableDressRecommendationButtons", &Self::EnableDressRecommendationButtons)
        .Action("OverrideRecommendationChoice", &Self::OverrideRecommendationChoice)
        .Action("SetupRecommendNotWornOutfit", &Self::SetupRecommendNotWornOutfit)
        .Action("EnableReshuffleButton", &Self::EnableReshuffleButton)
        .Action("CompletelyOverrideButtonForFreeEnergy", &Self::CompletelyOverrideButtonForFreeEnergy)
        .Action("ShowFreeEnergyPopup", &Self::ShowFreeEnergyPopup)
        .Action("TriggerAndWaitForTournamentSetup", &Self::TriggerAndWaitForTournamentSetup)
        .Action("SkipIfTournamentNotOnCooldown", &Self::SkipIfTournamentNotOnCooldown)
        .Action("AddStateChangeToTournamentEnterButton", &Self::AddStateChangeToTournamentEnterButton)
        .Action("OverrideTournamentEnterButton", &Self::OverrideTournamentEnterButton)
        .Action("OverrideTournamentDanceDisplayButtons", &Self::OverrideTournamentDanceDisplayButtons)
        .Action("AddStateChangeToTournamentScorePosted", &Self::AddStateChangeToTournamentScorePosted)
        .Action("LightOwnPlaceInTournament", &Self::LightOwnPlaceInTournament)
        .Action("ShowTournamentFreeEntryPopup", &Self::ShowTournamentFreeEntryPopup)
        .Action("FocusOnShopOffer", &Self::FocusOnShopOffer)
        .Action("ModifyNameEntryPopup", &Self::ModifyNameEntryPopup)
        .Action("FinishStateOnDiarySplashScreenClose", &Self::FinishStateOnDiarySplashScreenClose);
}

// The screen noted here is what IsOnScreenOfStep later compares with, so that speech bubbles stay
// away once the player has moved on.
void MenuAdaptiveContent::Initialize() {
    FtueAdaptiveContent::Initialize();
    if (const MenuController* const menu = MenuController::Instance())
        m_ftueScreen = menu->GetCurrentScreen();
}

// True means that the next action has to wait. The base class is asked last, and only if nothing
// here is pending.
bool MenuAdaptiveContent::WaitForProcessBetweenActions() {
    const MenuController* const menu = MenuController::Instance();
    const bool isMenuBusy = menu && (menu->IsLerping() || (m_waitForBottomBar && menu->IsBottomBarHidden()));
    // Works as a latch: once the menu has been free, the wait is over, and a menu that becomes
    // busy again later doesn't bring it back.
    m_waitForMenu = m_waitForMenu && !MenuController::IsFree();
    return isMenuBusy || m_waitForMenu || m_waitingForFocus || IsTournamentLoading() ||
           FtueAdaptiveContent::WaitForProcessBetweenActions();
}

// Runs through whatever the actions may have left behind, since any mix of them can have been used
// in the step. Handlers are removed while the pointers to their objects are still set, and the
// base class cleans up last.
void MenuAdaptiveContent::CleanUpOnExit() {
    if (m_bottomBarButton)
        m_bottomBarButton->GetEvent(PointerKind::Down).Remove(Bind<&Self::PointerDown>(this));
    // Only the copy made by OverrideBottomBarButton belongs to the step. A button from
    // AddStateChangeToBottomBarBotton is the bar's own and just loses the handler.
    if (m_bottomBarButton && m_bottomBarIsCopy)
        engine::Destroy(&m_bottomBarButton->GetObject());
    m_bottomBarButton = nullptr;
    m_bottomBarIsCopy = false;
    if (m_toggleOverride)
        m_toggleOverride->OnChanged().Remove(Bind<&Self::TabChanged>(this));
    m_toggleOverride = nullptr;
    if (m_dressRecommendationPopup) {
        // Must come before the pointer is cleared: it asks GetRecommendation, which would
        // otherwise look for the popup that is active now, possibly a different one.
        EnableDressRecommendationButtons(true);
        m_dressRecommendationPopup->OnAccessoryShown.Remove(Bind<&Self::FinishState>(this));
        m_dressRecommendationPopup->OnDressClick.Remove(Bind<&Self::FinishState>(this));
        m_dressRecommendationPopup->OnItemReroll.Remove(Bind<&Self::FinishState>(this));
    }
    m_dressRecommendationPopup = nullptr;
    if (m_nameEntryPopup) {
        m_nameEntryPopup->GetInputField()->OnSelected().Remove(Bind<&Self::HideFingerPointer>(this));
        m_nameEntryPopup->GetInputField()->OnChanged().Remove(Bind<&Self::NameChanged>(this));
    }
    m_nameEntryPopup = nullptr;
    // These events are static and live longer than the step, so a handler left in them would still
    // call this object afterwards. No flag records which were added; all are removed.
    SplashScreenDiary::OnSplashScreenDiaryClose.Remove(Bind<&Self::DiaryClosed>(this));
    MenuController::OnLerpStarted().Remove(Bind<&Self::HideSpeechBubble>(this));
    MenuController::OnLerpStarted().Remove(Bind<&Self::SkipUnrecorded>(this));
    MenuController::OnLerpStarted().Remove(Bind<&Self::SkipRecorded>(this));
    m_waitingForFocus = m_waitForBottomBar = m_waitForMenu = false;
    StopWaitingForTournament();
    FtueAdaptiveContent::CleanUpOnExit();
}

// ---- Pointers

engine::RectTransform* MenuAdaptiveContent::GetTarget() const {
    // The order decides if several are set: first the tab, then the bottom bar button, then the
    // name field. With null the finger and dimmer methods below fall back to the base class.
    if (m_toggleOverride)
        return &m_toggleOverride->GetRect();
    if (m_bottomBarButton)
        return &m_bottomBarButton->GetRect();
    return m_nameEntryPopup ? &m_nameEntryPopup->GetInputField()->GetRect() : nullptr;
}

void MenuAdaptiveContent::ShowFingerPointer() {
    engine::RectTransform* const target = GetTarget();
    target ? ShowFingerPointerOverObject(&target->GetObject()) : FtueAdaptiveContent::ShowFingerPointer();
}

void MenuAdaptiveContent::AttachFingerPointer() {
    engine::RectTransform* const target = GetTarget();
    FtueHelper* const helper = GetHelper();
    if (!target || !helper)
        return FtueAdaptiveContent::AttachFingerPointer();
    helper->ShowFingerOnRect(*target, true);
    // The base method doesn't run on this path, so the flag has to be set here.
    m_fingerPointerAttached = true;
}

void MenuAdaptiveContent::ShowCircleDimmer() {
    engine::RectTransform* const target = GetTarget();
    FtueHelper* const helper = GetHelper();
    if (!target || !helper)
        return FtueAdaptiveContent::ShowCircleDimmer();
    helper->ShowCircleDimmer(*target);
}

bool MenuAdaptiveContent::IsOnScreenOfStep() const {
    const MenuController* const menu = MenuController::Instance();
    return menu && menu->GetCurrentScreen() == m_ftueScreen;
}

// If the player has left the screen on which the step began, both the text and the talk animation
// are dropped. The flag of PlayTalkAnimation is false for the woman and true for the man.
void MenuAdaptiveContent::ShowFemaleSpeechBubble(std::string text) {
    if (!IsOnScreenOfStep())
        return;
    FtueAdaptiveContent::ShowFemaleSpeechBubble(std::move(text));
    PlayTalkAnimation(false);
}

void MenuAdaptiveContent::ShowMaleSpeechBubble(std::string text) {
    if (!IsOnScreenOfStep())
        return;
    FtueAdaptiveContent::ShowMaleSpeechBubble(std::move(text));
    PlayTalkAnimation(true);
}

void MenuAdaptiveContent::ShowSkippableFemaleSpeechBubble(std::string text) {
    ShowFemaleSpeechBubble(std::move(text));
    EnableTextSkipInputBlocker(true);
}

void MenuAdaptiveContent::ShowSkippableMaleSpeechBubble(std::string text) {
    ShowMaleSpeechBubble(std::move(text));
    EnableTextSkipInputBlocker(true);
}

// ---- Screens and bars

void MenuAdaptiveContent::SkipFtueIfNotInScreen(MenuScreenType screen) {
    const MenuController* const menu = MenuController::Instance();
    if (!menu || menu->GetCurrentScreen() != int(screen))
        SkipFtue(false);
}

// A missing object counts as hidden. SkipCompletelyIfHidden differs only in the flag it gives to
// SkipFtue, the same difference as between SkipUnrecorded and SkipRecorded.
void MenuAdaptiveContent::SkipIfHidden(engine::Ref<engine::SceneObject> object) {
    if (!object || !object->IsActiveInHierarchy())
        SkipFtue(false);
}

void MenuAdaptiveContent::SkipCompletelyIfHidden(engine::Ref<engine::SceneObject> object) {
    if (!object || !object->IsActiveInHierarchy())
        SkipFtue(true);
}

// With levels at 5, four completed levels skip the tutorial and five let it go on. A missing
// progress tracker skips it too.
void MenuAdaptiveContent::SkipBeforeLevelsAreWon(int levels) {
    if (!DiaryManager::ProgressTracker() || DiaryManager::ProgressTracker()->CompletedLevels() < levels)
        SkipFtue(false);
}

// Stays subscribed until CleanUpOnExit, so every screen change during the step hides the bubble.
// The two skipping handlers below take themselves off at their first call.
void MenuAdaptiveContent::HideTextOnScreenLerp() {
    MenuController::OnLerpStarted().Add(Bind<&Self::HideSpeechBubble>(this));
}

void MenuAdaptiveContent::SkipFtueOnScreenLerp() {
    MenuController::OnLerpStarted().Add(Bind<&Self::SkipUnrecorded>(this));
}

void MenuAdaptiveContent::SkipFtueCompletelyOnScreenLerp() {
    MenuController::OnLerpStarted().Add(Bind<&Self::SkipRecorded>(this));
}

// Unsubscribes before skipping, so that another screen change can't skip a second time.
void MenuAdaptiveContent::SkipUnrecorded() {
    MenuController::OnLerpStarted().Remove(Bind<&Self::SkipUnrecorded>(this));
    SkipFtue(false);
}

void MenuAdaptiveContent::SkipRecorded() {
    MenuController::OnLerpStarted().Remove(Bind<&Self::SkipRecorded>(this));
    SkipFtue(true);
}

void MenuAdaptiveContent::LerpToMenuScreen(MenuScreenType screen) {
    if (MenuController* const menu = MenuController::Instance())
        menu->LerpToScreen(screen);
}

void MenuAdaptiveContent::HomeButtonClicked() {
    if (MenuController* const menu = MenuController::Instance())
        menu->HomeButtonClicked();
}

// The bottom bar is unlocked before either change, as an earlier step may have left it locked.
// Afterwards the lock is set exactly when the bars are off.
void MenuAdaptiveContent::EnableBars(bool enable) {
    MenuController* const menu = MenuController::Instance();
    if (!menu)
        return;
    menu->LockBottomBar(false);
    enable ? menu->EnableBars() : menu->DisableBars();
    menu->LockBottomBar(!enable);
}

void MenuAdaptiveContent::EnableBottomBar(bool enable) {
    MenuController* const menu = MenuController::Instance();
    if (!menu)
        return;
    menu->LockBottomBar(!enable);
    if (enable)
        menu->EnableBottomBar(true);
    // Makes WaitForProcessBetweenActions hold the next action as long as the bottom bar is hidden.
    // The flag stays set until CleanUpOnExit.
    m_waitForBottomBar = true;
}

void MenuAdaptiveContent::EnableTopBar(bool enable) {
    if (TopBarController* const bar = TopBarController::Instance())
        bar->ShowTopBar(enable);
}

void MenuAdaptiveContent::EnableWardrobeExclaim(bool enable) {
    if (MenuController* const menu = MenuController::Instance())
        menu->EnableWardrobeNotification(enable);
}

void MenuAdaptiveContent::EnableDiaryPearls(bool enable) {
    if (DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance())
        levels->EnableDiaryPearls(enable);
}

// Ends the step as soon as the finger goes down, without waiting for the release.
void MenuAdaptiveContent::PointerDown(engine::PointerEvent& /*event*/) {
    FinishState();
}

// Lays a copy of the button over the real one and lets the copy end the step. The checks come
// before EnableBlockingCanvas, so a step that can't go on doesn't block the screen first.
void MenuAdaptiveContent::OverrideBottomBarButton(MenuScreenType screen) {
    const BottomBarController* const bar = BottomBarController::Instance();
    BottomBarButton* const button = bar ? bar->GetButton(int(screen)) : nullptr;
    FtueHelper* const helper = GetHelper();
    if (!button || !helper)
        return SkipFtue(false);
    EnableBlockingCanvas();
    BottomBarButton& copy = engine::Clone(*button, button->GetObject().GetParent());
    // Comes before the handler is added, so it can't take that handler away again.
    copy.Clear();
    copy.GetEvent(PointerKind::Down).Add(Bind<&Self::PointerDown>(this));
    // An animator left running on the copy could move or scale it away from the place that
    // LieOnTop gives it.
    if (auto* const animator = copy.GetComponent<engine::Animator>())
        animator->SetEnabled(false);
    helper->LieOnTop(copy.GetRect(), button->GetRect());
    m_bottomBarButton = &copy;
    // Tells CleanUpOnExit that this button is the step's own and has to be destroyed.
    m_bottomBarIsCopy = true;
}

// Listens on the real button and leaves its own behaviour in place, where OverrideBottomBarButton
// puts a copy on top. m_bottomBarIsCopy stays false, which keeps the bar's button from being
// destroyed at the end.
void MenuAdaptiveContent::AddStateChangeToBottomBarBotton(MenuScreenType screen) {
    const BottomBarController* const bar = BottomBarController::Instance();
    BottomBarButton* const button = bar ? bar->GetButton(int(screen)) : nullptr;
    if (!button)
        return SkipFtue(false);
    button->GetEvent(PointerKind::Down).Add(Bind<&Self::PointerDown>(this));
    m_bottomBarButton = button;
}

// ---- Wardrobe

void MenuAdaptiveContent::FocusTabOnWardrobe(int tabIndex) {
    // All tabs go off first and then the chosen one comes back on; in the other order it would be
    // switched off with the rest.
    FtueHelper::DisbleTabsOnWardrobe();
    m_toggleOverride = FtueHelper::EnableTabOnWardrobe(tabIndex);
    if (m_toggleOverride)
        m_toggleOverride->OnChanged().Add(Bind<&Self::TabChanged>(this));
}

void MenuAdaptiveContent::FocusTab(engine::Ref<engine::Toggle> tab) {
    // A tab that is already on gives no change to wait for, so the step ends at once, just as it
    // does without a tab.
    if (!tab || tab->IsOn())
        return FinishState();
    m_toggleOverride = tab;
    m_toggleOverride->OnChanged().Add(Bind<&Self::TabChanged>(this));
    LightObject(&tab->GetObject());
}

// The new state doesn't matter; any change ends the step. The handler goes first, so a further
// change can't end it twice, while the pointer stays set for CleanUpOnExit.
void MenuAdaptiveContent::TabChanged(bool /*isOn*/) {
    if (m_toggleOverride)
        m_toggleOverride->OnChanged().Remove(Bind<&Self::TabChanged>(this));
    FinishState();
}

void MenuAdaptiveContent::DisableTabsInWardrobe() {
    FtueHelper::DisbleTabsOnWardrobe();
}

void MenuAdaptiveContent::EnableTabsOnWardrobe() {
    FtueHelper::EnableTabsOnWardrobe();
}

void MenuAdaptiveContent::ToggleWardrobeTab(int tabIndex) {
    FtueHelper::ToggleWardrobeTab(tabIndex);
}

void MenuAdaptiveContent::LookAtClothes(ItemType type) {
    WardrobeMenu::Get().SetupWardrobeLerpPositions(type);
}

void MenuAdaptiveContent::EnableWardrobeContent(bool enable) {
    FtueHelper::EnableWardrobeContent(enable);
}

void MenuAdaptiveContent::EnableWardrobeHorizontalScroll(bool enable) {
    FtueHelper::EnableWardrobeHorizontalScroll(enable);
}

void MenuAdaptiveContent::OverrideWardrobeItems() {
    DisableTabsInWardrobe();
    FtueHelper* const helper = GetHelper();
    if (helper && helper->OverrideWardrobeItems(Bind<&Self::FinishState>(this)))
        return;
    // Nothing could be overridden, so the wardrobe is made usable again before the tutorial is
    // skipped; otherwise the player would be left with the tabs switched off above.
    EnableTabsOnWardrobe();
    EnableWardrobeContent(true);
    SkipFtue(true);
}

void MenuAdaptiveContent::ShowFingerOnWardrobeItem() {
    if (FtueHelper* const helper = GetHelper())
        helper->ShowFingerOnWardrobeItem();
}

void MenuAdaptiveContent::ShowFingerPointerInMiddleOfWardrobeContent() {
    if (FtueHelper* const helper = GetHelper())
        helper->ShowFingerPointerInMiddleOfWardrobeContent();
}

void MenuAdaptiveContent::ReparentWardrobe() {
    if (FtueHelper* const helper = GetHelper())
        helper->ReparentWardrobe();
}

void MenuAdaptiveContent::ReturnWardrobeToPreviousParent() {
    if (FtueHelper* const helper = GetHelper())
        helper->ReturnWardrobeToPreviousParent();
}

void MenuAdaptiveContent::OverrideReceivedItemWardrobeButton() {
    FtueHelper* const helper = GetHelper();
    engine::Button* const button = helper ? helper->GetReceivedItemWardrobeButton() : nullptr;
    // A button that exists but isn't showing can't be pressed, so copying it would leave the step
    // without a way to end.
    if (!button || !button->GetObject().IsActiveInHierarchy())
        return SkipFtue(false);
    MakeCopyButtonCopyTop(&button->GetObject());
}

void MenuAdaptiveContent::SetCameraOnMale() {
    if (CharacterCameraController* const camera = CharacterCameraController::Instance()) {
        camera->SetupLerpForMaleFocus();
        camera->LerpCamera(1);
    }
}

void MenuAdaptiveContent::PlayMaleWalkAnimation() {
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->WardrobeAnimationStart();
}

// ---- The clothes before a level

DressRecommendationPopup* MenuAdaptiveContent::GetRecommendation() {
    // The popup is remembered after the first find, so later actions of the step keep to it even
    // if another popup becomes active. While none is found, each call looks again. A remembered
    // popup also makes CleanUpOnExit switch its buttons back on.
    if (m_dressRecommendationPopup)
        return m_dressRecommendationPopup.Get();
    Popup* const popup = PopupManager::GetActivePopup();
    m_dressRecommendationPopup = popup ? popup->GetComponent<DressRecommendationPopup>() : nullptr;
    return m_dressRecommendationPopup.Get();
}

void MenuAdaptiveContent::OverrideDressRecommendationPlayButton() {
    DressRecommendationPopup* const popup = GetRecommendation();
    if (!popup || !popup->GetPlayButton())
        return SkipFtue(false);
    m_buttonOverride = popup->GetPlayButton();
    // An earlier action may have switched the button off with the others, as
    // EnableDressRecommendationButtons does. FinishState is added to the click here, whereas
    // CompletelyOverrideButtonForFreeEnergy replaces it.
    m_buttonOverride->SetEnabled(true);
    m_buttonOverride->OnClick().Add(Bind<&Self::FinishState>(this));
}

// Whichever of the three events comes first ends the step. All three are removed in CleanUpOnExit,
// through the popup that GetRecommendation has remembered.
void MenuAdaptiveContent::FinishStateOnAccessoryChoice() {
    DressRecommendationPopup* const popup = GetRecommendation();
    if (!popup)
        return SkipFtue(false);
    popup->OnAccessoryShown.Add(Bind<&Self::FinishState>(this));
    popup->OnDressClick.Add(Bind<&Self::FinishState>(this));
    popup->OnItemReroll.Add(Bind<&Self::FinishState>(this));
}

void MenuAdaptiveContent::EnableDressRecommendationButtons(bool enable) {
    DressRecommendationPopup* const popup = GetRecommendation();
    if (!popup)
        return;
    if (popup->GetPlayButton())
        popup->GetPlayButton()->SetEnabled(enable);
    popup->EnableCloseButton(enable);
    // An entry can be empty or lack a button, so both are checked.
    for (const engine::Ref<DressChoice>& choice : popup->GetDressChoices())
        if (choice && choice->ActionButton())
            choice->ActionButton()->SetEnabled(enable);
}

void MenuAdaptiveContent::OverrideRecommendationChoice(int index) {
    DressRecommendationPopup* const popup = GetRecommendation();
    if (!popup)
        return SkipFtue(false);
    // Switches everything off first, so that the one button enabled further down is the only
    // choice left.
    EnableDressRecommendationButtons(false);
    const auto& choices = popup->GetDressChoices();
    // The tests run from left to right, so the list is indexed only after the index is known to
    // lie within it. With three choices, -1 and 3 both fail before that.
    const bool isThere = index >= 0 && size_t(index) < choices.size() && choices[size_t(index)];
    if (!isThere || choices[size_t(index)]->ChoiceType() == AvailableForRecommendation::Purchasable)
        return;
    m_buttonOverride = choices[size_t(index)]->ActionButton();
    if (!m_buttonOverride)
        return;
    m_buttonOverride->SetEnabled(true);
    m_buttonOverride->OnClick().Add(Bind<&Self::FinishState>(this));
}

void MenuAdaptiveContent::SetupRecommendNotWornOutfit() {
    DressRecommendation* const recommendation = DressRecommendation::Instance();
    // With fewer than two outfits there is none besides the worn one to recommend.
    if (!recommendation || recommendation->GetNumberOfOwnedOutfits() < 2)
        return SkipFtue(false);
    recommendation->RecommendNotWornOutfit();
    // Keeps the player from shuffling the recommended outfit away; EnableReshuffleButton can allow
    // it again.
    recommendation->EnableReshuffleButtons(false);
}

void MenuAdaptiveContent::EnableReshuffleButton(bool enable) {
    if (DressRecommendation* const recommendation = DressRecommendation::Instance())
        recommendation->EnableReshuffleButtons(enable);
}

void MenuAdaptiveContent::CompletelyOverrideButtonForFreeEnergy() {
    DressRecommendationPopup* const popup = GetRecommendation();
    const LifeManager* const lives = LifeManager::Instance();
    // A missing LifeManager counts as having enough, so the tutorial is skipped. If a level needs
    // 1 and the player has 0, the step goes ahead and the play button's click is replaced by
    // FinishState.
    const bool hasEnough = !lives || lives->GetCurrentLives() >= Match3Settings::Instance().EnergyRequiredToPlay;
    if (!popup || !popup->GetPlayButton() || hasEnough)
        return SkipFtue(false);
    ReplaceClickEvent(*popup->GetPlayButton(), Bind<&Self::FinishState>(this));
}

void MenuAdaptiveContent::ShowFreeEnergyPopup() {
    const LifeManager* const lives = LifeManager::Instance();
    if (!lives)
        return;
    SimplePopupCreator popup;
    popup.SetupPopupForType(LifeManager::USE_LIFE_SYSTEM ? "<NO_LIVES_TITLE>" : "<NO_ENERGY_TITLE>",
                            LifeManager::USE_LIFE_SYSTEM ? "<NO_LIVES_TEXT>" : "<NO_ENERGY_TEXT>", lives->GetHeartSprite(),
                            SimplePopupCreator::PopupType::AmountUnderImage);
    // With both ways of closing turned off, the player goes on through the button, whose handler
    // gives the energy and ends the step.
    popup.TapOutsideCloses = popup.HasCloseButton = false;
    popup.AddButtons({{"<FREE>", true, Bind<&Self::TakeFreeEnergy>(this)}});
    if (SimplePopup* const opened = popup.CreatePopup())
        opened->SetAmountText("+", Match3Settings::Instance().StartMaxLives);
}

// The lives are added before the level is started, since starting it takes energy. The step ends
// even if there is no recommendation to start the level from.
void MenuAdaptiveContent::TakeFreeEnergy() {
    constexpr int kFreeLives = 2;
    // Two lives under the life system, otherwise as much energy as StartMaxLives.
    if (LifeManager* const lives = LifeManager::Instance())
        lives->AddLife(LifeManager::USE_LIFE_SYSTEM ? kFreeLives : Match3Settings::Instance().StartMaxLives,
                       TransactionEnvironment::Ftue, false);
    if (DressRecommendation* const recommendation = DressRecommendation::Instance())
        recommendation->ExternalStartMatch3();
    FinishState();
}

// ---- Shop, name and diary

void MenuAdaptiveContent::FocusOnShopOffer(std::string offerId) {
    const MenuController* const menu = MenuController::Instance();
    FtueHelper* const helper = GetHelper();
    if (!menu || menu->GetCurrentScreen() != int(MenuScreenType::Shop) || !helper)
        return SkipFtue(false);
    // Set before the call, because OfferFound clears it: if the answer came at once, setting it
    // afterwards would leave the step waiting for good.
    m_waitingForFocus = true;
    helper->FocusOnOffer(std::move(offerId), Bind<&Self::OfferFound>(this));
}

// The card above the dimmer does what the one below it does.
void MenuAdaptiveContent::OfferFound(ShopOfferPanelCore* card, const std::string& /*offerId*/) {
    // Cleared before anything else, so that the early returns below don't leave the step waiting
    // either.
    m_waitingForFocus = false;
    auto* const button = card ? card->GetComponent<engine::Button>() : nullptr;
    if (!button || !button->GetObject().IsActiveInHierarchy())
        return SkipFtue(false);
    MakeCopyButtonCopyTop(&button->GetObject());
    // MakeCopyButtonCopyTop leaves the copy in m_buttonOverride, and from there its own offer
    // panel is reached.
    auto* const copy = m_buttonOverride ? m_buttonOverride->GetComponent<ShopOfferPanelCore>() : nullptr;
    if (!copy)
        return;
    const std::vector<ShopOfferPanel*> sources = card->GetOfferPanels();
    ShopOfferPanel::Marks marks;
    marks.isNew = ShopManager::Instance() && ShopManager::Instance()->IsOfferNew(*card->GetOffer());
    copy->SetOffer(card->GetOffer(), marks);
    // Read after SetOffer, so that the list matches the offer now shown on the copy.
    const std::vector<ShopOfferPanel*> copies = copy->GetOfferPanels();
    // Buy buttons are paired by position and the shorter list sets the limit: three on the card
    // and two on the copy make two pairs.
    for (size_t i = 0; i < std::min(sources.size(), copies.size()); ++i) {
        engine::Button* const source = sources[i]->GetOfferBuyButton();
        engine::Button* const target = copies[i]->GetOfferBuyButton();
        FtueHelper* const helper = GetHelper();
        if (!source || !target || !helper)
            continue;
        // The click is read before OverrideButton gets hold of the source, so the copy receives it
        // as the card had it. A press on the copy can then buy as the card would, while the source
        // is tied to FinishState.
        target->SetClickEvent(source->GetClickEvent());
        helper->OverrideButton(*source, Bind<&Self::FinishState>(this));
    }
}

void MenuAdaptiveContent::ModifyNameEntryPopup() {
    Popup* const popup = PopupManager::Instance() ? PopupManager::Instance()->GetPopup(0) : nullptr;
    m_nameEntryPopup = popup ? popup->GetComponent<NameEntryPopup>() : nullptr;
    // Without the popup there is no name to wait for, so the step counts as finished, where most
    // other actions would skip the tutorial.
    if (!m_nameEntryPopup)
        return FinishState();
    // The step waits for a change of the name; a tap that closed the popup would leave it waiting.
    m_nameEntryPopup->SetTapOutsideCloses(false);
    m_nameEntryPopup->GetInputField()->OnSelected().Add(Bind<&Self::HideFingerPointer>(this));
    m_nameEntryPopup->GetInputField()->OnChanged().Add(Bind<&Self::NameChanged>(this));
}

// The first change to the text is enough. The handler is removed at once, or each further letter
// would end a step again. The popup is set whenever this runs, as the handler is added and removed
// together with it.
void MenuAdaptiveContent::NameChanged(std::string /*name*/) {
    m_nameEntryPopup->GetInputField()->OnChanged().Remove(Bind<&Self::NameChanged>(this));
    FinishState();
}

void MenuAdaptiveContent::FinishStateOnDiarySplashScreenClose() {
    SplashScreenDiary::OnSplashScreenDiaryClose.Add(Bind<&Self::DiaryClosed>(this));
}

// Takes itself off the static event first, so closing the diary again later doesn't end some other
// step. The walk is started before the step finishes.
void MenuAdaptiveContent::DiaryClosed() {
    SplashScreenDiary::OnSplashScreenDiaryClose.Remove(Bind<&Self::DiaryClosed>(this));
    PlayMaleWalkAnimation();
    FinishState();
}

} // namespace game
