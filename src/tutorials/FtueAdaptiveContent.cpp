/*
 * Carries out calls that a designer can list for a step: messages, popups, the diary's story and
 * speech bubbles, dancing, loading and analytics. Some act at once, while others set a flag that
 * WaitForProcessBetweenActions turns into a pause before the next listed call. Several take over a
 * button or listen for a tap that leads to FinishState. Where a popup, button or story is missing,
 * many of them finish or skip the step instead of waiting for it. CleanUpOnExit gives back the
 * button and removes message, bubble and finger.
 */
#include "tutorials/FtueAdaptiveContent.h"

#include "dance/AnimControlMain.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryNarrative.h"
#include "diary/DiaryPlacement.h"
#include "engine/canvas/Graphic.h"
#include "engine/core/Clock.h"
#include "engine/text/Text.h"
#include "fashion/CharacterCustomisation.h"
#include "framework/CoroutineUtils.h"
#include "framework/NumberText.h"
#include "match3/play/BoardManager.h"
#include "services/SceneController.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "ui/PopupManager.h"

namespace game {

using engine::Bind;

namespace {

// Seconds that lit pictures keep their look after the step is over.
constexpr float kLitAfterStep = 0.5f;
// Seconds that a popup's confirm button may take to appear before the tutorial is skipped.
constexpr float kPatienceForButton = 4;

} // namespace

void FtueAdaptiveContent::Describe(engine::Describer<FtueAdaptiveContent>& type) {
    using Self = FtueAdaptiveContent;
    type.Base<AdaptiveContentBase>()
        .Field<&Self::m_variables>("m_variables")
        .Action("AttachFingerPointer", &Self::AttachFingerPointer)
        .Action("ShowMessage", &Self::ShowMessage)
        .Action("AddStateChangeToCurrentPopupButton", &Self::AddStateChangeToCurrentPopupButton)
        .Action("GetCurrentPopupButton", &Self::GetCurrentPopupButton)
        .Action("AddStateChangeToPopupConfirm", &Self::AddStateChangeToPopupConfirm)
        .Action("DisableClosingOnCurrentPopup", &Self::DisableClosingOnCurrentPopup)
        .Action("WaitForPopupToClose", &Self::WaitForPopupToClose)
        .Action("SkipStateIfNoPopup", &Self::SkipStateIfNoPopup)
        .Action("FinishStateIfCompleted", &Self::FinishStateIfCompleted)
        .Action("ShowEnterNamePopup", &Self::ShowEnterNamePopup)
        .Action("StopNarrative", &Self::StopNarrative)
        .Action("StartNarrative", &Self::StartNarrative)
        .Action("ShowFemaleSpeechBubble", &Self::ShowFemaleSpeechBubble)
        .Action("ShowMaleSpeechBubble", &Self::ShowMaleSpeechBubble)
        .Action("HideSpeechBubble", &Self::HideSpeechBubble)
        .Action("PlayTalkAnimation", &Self::PlayTalkAnimation)
        .Action("EnableTextSkipInputBlocker", &Self::EnableTextSkipInputBlocker)
        .Action("FinishStateOnDiaryTap", &Self::FinishStateOnDiaryTap)
        .Action("WaitForDiaryToResolve", &Self::WaitForDiaryToResolve)
        .Action("EnableForceNotDance", &Self::EnableForceNotDance)
        .Action("WaitForDanceEnd", &Self::WaitForDanceEnd)
        .Action("WearOutfit", &Self::WearOutfit)
        .Action("HideNotOwnedItems", &Self::HideNotOwnedItems)
        .Action("EnableInGameElements", &Self::EnableInGameElements)
        .Action("EnableHints", &Self::EnableHints)
        .Action("WaitUntilLoadingDone", &Self::WaitUntilLoadingDone)
        .Action("WaitForLoadingStart", &Self::WaitForLoadingStart)
        .Action("SendAnalyticOnButtonPress", &Self::SendAnalyticOnButtonPress)
        .Action("IncrementTextValueByOne", &Self::IncrementTextValueByOne)
        .Action("SkipTutorial", &Self::SkipTutorial);
}

void FtueAdaptiveContent::Initialize() {
    // CleanUpOnExit is the counterpart. Since this runs before the listed calls, one of them can
    // still switch the elements off.
    EnableInGameElements(true);
}

bool FtueAdaptiveContent::IsDiaryBusy() {
    using enum DiaryManager::EDiaryManagerState;
    // Every state but these two counts as busy, so a state that is added to the diary also makes
    // the step wait unless it is named here.
    return !DiaryManager::IsInState(SpamPlayerWithPopups) && !DiaryManager::IsInState(ReadyToPlayLevel);
}

bool FtueAdaptiveContent::IsDancing() {
    const AnimControlMain* const dancers = AnimControlMain::Instance();
    return dancers && !dancers->GetIdleState();
}

bool FtueAdaptiveContent::WaitForProcessBetweenActions() {
    // Both flags clear themselves as soon as the popup or the dance is over. A popup that opens
    // later doesn't hold up the calls again, and with none open at the first check there is no
    // wait at all.
    m_waitingForPopupToClose = m_waitingForPopupToClose && PopupManager::IsAnyOpen();
    m_waitForDanceEnd = m_waitForDanceEnd && IsDancing();
    const SceneController* const scenes = SceneController::Instance();
    const bool hasStarted = scenes && scenes->LoadingStarted();
    // Waiting for the end also covers the time before loading starts: not started waits, started
    // and still loading waits, started and no longer loading goes on. The test of hasStarted must
    // stay in front, because it is false when scenes is null and so keeps the call on scenes from
    // being reached.
    const bool isLoading =
        (m_waitUntilLoadingStart && !hasStarted) || (m_waitUntilLoadingDone && (!hasStarted || scenes->CurrentlyLoading()));
    return isLoading || m_waitingForPopupToClose || m_waitForDanceEnd || m_waitingUntilButtonAppears ||
           (m_waitForDiaryToResolve && IsDiaryBusy());
}

// This can run more than once for a step, so each part has to bear repetition: what was given back
// is forgotten, and flags return to false.
void FtueAdaptiveContent::CleanUpOnExit() {
    EnableInGameElements(false);
    if (FtueHelper* const helper = GetHelper())
        helper->HideMessage();
    // The original click event has to go back before ForgetButton, while the button is still
    // known.
    if (m_oldButtonEvent && m_buttonOverride)
        m_buttonOverride->SetClickEvent(m_oldButtonEvent);
    m_oldButtonEvent = nullptr;
    ForgetButton();
    DiaryPlacement::DiaryTappedToContinue.Remove(Bind<&FtueAdaptiveContent::DiaryTapped>(this));
    // HideSpeechBubble calls FinishState when there is no story, which must not happen while the
    // step is being left. Hence the test for a story that is showing.
    if (const DiaryNarrative* const story = DiaryNarrative::Instance(); story && story->IsShowingNarrative())
        HideSpeechBubble();
    if (m_fingerPointerAttached)
        HideFingerPointer();
    m_fingerPointerAttached = false;
    m_waitingUntilButtonAppears = false;
    ResetImages();
}

// The step's own object is switched off right after this.
void FtueAdaptiveContent::ResetImages() {
    // The routine runs on another object, as one started here would depend on an object that is
    // about to be switched off.
    if (OffNodeCoroutine* const host = OffNodeCoroutine::Instance(); host && !m_imagesWithIgnoreMaterial.empty())
        host->StartRoutine(ResetImagesAfterDelay(std::move(m_imagesWithIgnoreMaterial)));
    // A vector that was moved from has no promised content. Clearing it makes sure that a second
    // call finds nothing to reset.
    m_imagesWithIgnoreMaterial.clear();
}

// The list is taken by value because it has to live on in the routine after the caller has
// returned. A reference would point at a list that has been cleared by then.
engine::Routine FtueAdaptiveContent::ResetImagesAfterDelay(LitImages images) {
    co_yield engine::Seconds(kLitAfterStep);
    for (const LitImage& each : images)
        each.Reset();
}

void FtueAdaptiveContent::AttachFingerPointer() {
    FtueHelper* const helper = GetHelper();
    // The button has to come from an earlier call in the list, such as GetCurrentPopupButton.
    // Without one no finger is shown and the step goes on.
    if (!helper || !m_buttonOverride)
        return;
    helper->ShowFingerOnRect(m_buttonOverride->GetRect(), true);
    m_fingerPointerAttached = true;
}

void FtueAdaptiveContent::ShowMessage(std::string term) {
    // An empty term stands for the step's own message. Nothing is shown once the step is ending,
    // so the call has no effect among the exit events.
    if (FtueHelper* const helper = GetHelper(); helper && !IsEnding())
        helper->ShowMessage(term.empty() ? m_message : term, {});
}

bool FtueAdaptiveContent::TakeButton(engine::Button* button, bool saveIfMissing) {
    m_buttonOverride = button;
    // A button that exists but is hidden, itself or through a parent, counts as missing, since the
    // player couldn't press it.
    const bool isThere = button && button->GetObject().IsActiveInHierarchy();
    if (!isThere)
        SkipFtue(saveIfMissing);
    return isThere;
}

// Swaps the whole click event for a fresh one, so that a press runs the given action and none of
// the button's usual listeners. The old event is kept for CleanUpOnExit. There is room for one, so
// a second replacement before that would lose the first button's event.
void FtueAdaptiveContent::ReplaceClickEvent(engine::Button& button, const engine::Delegate<>& action) {
    m_buttonOverride = &button;
    m_oldButtonEvent = button.GetClickEvent();
    button.SetClickEvent(std::make_shared<engine::DesignerEvent<>>());
    // This must follow SetClickEvent, or the action would be added to the original event and stay
    // there after the step.
    button.OnClick().Add(action);
}

// The index is ignored: whatever number the designer enters, the helper picks the button.
void FtueAdaptiveContent::AddStateChangeToCurrentPopupButton(int /*buttonIndex*/) {
    FtueHelper* const helper = GetHelper();
    TakeButton(helper ? helper->AddStateChangeToPopupButton(Bind<&FtueAdaptiveContent::FinishState>(this)) : nullptr, false);
}

void FtueAdaptiveContent::GetCurrentPopupButton(int /*buttonIndex*/) {
    FtueHelper* const helper = GetHelper();
    // The empty delegate means that a press isn't tied to FinishState here. This call only makes
    // the button known to others, such as AttachFingerPointer.
    TakeButton(helper ? helper->AddStateChangeToPopupButton({}) : nullptr, true);
}

void FtueAdaptiveContent::AddStateChangeToPopupConfirm() {
    FtueHelper* const helper = GetHelper();
    m_buttonOverride = helper ? helper->AddStateChangeToPopupConfirm(Bind<&FtueAdaptiveContent::FinishState>(this)) : nullptr;
    if (!m_buttonOverride)
        return SkipFtue(false);
    // Unlike TakeButton this doesn't skip at once when the button is hidden, but gives it time to
    // appear.
    StartRoutine(WaitUntilButtonAppears(&m_buttonOverride->GetObject()));
}

// Holds the next listed call through its flag until the button can be seen. The reference is
// tested anew in each round, so a button that is destroyed meanwhile counts as not there and the
// time runs on.
engine::Routine FtueAdaptiveContent::WaitUntilButtonAppears(engine::Ref<engine::SceneObject> button) {
    m_waitingUntilButtonAppears = true;
    float left = kPatienceForButton;
    // Zero still passes. With frames of one second, left goes 4, 3, 2, 1, 0, -1, so the skip comes
    // after five frames, not four.
    while (left >= 0 && !(button && button->IsActiveInHierarchy())) {
        co_yield engine::EndOfFrame();
        left -= engine::Clock::GetDeltaTime();
    }
    m_waitingUntilButtonAppears = false;
    if (left < 0)
        SkipFtue(true);
}

void FtueAdaptiveContent::DisableClosingOnCurrentPopup() {
    Popup* const popup = PopupManager::GetActivePopup();
    if (!popup)
        return SkipFtue(false);
    // Both ways out are closed, the tap beside the popup and its close button, so that the player
    // can't leave it before doing what the step asks.
    popup->SetTapOutsideCloses(false);
    popup->EnableCloseButton(false);
}

void FtueAdaptiveContent::FinishStateIfCompleted(std::string tutorial) {
    const FtueManager* const manager = GetManager();
    // Without a manager nothing is known to be completed, and the step goes on as usual.
    if (manager && manager->HasCompleted(tutorial))
        FinishState();
}

// Unlike the name suggests, this finishes the step and doesn't skip the tutorial: with no popup
// open, its part counts as done.
void FtueAdaptiveContent::SkipStateIfNoPopup() {
    if (!PopupManager::IsAnyOpen())
        FinishState();
}

void FtueAdaptiveContent::ShowEnterNamePopup() {
    DiaryNarrative* const story = DiaryNarrative::Instance();
    // The cast is there because both branches of the conditional must have the same type, and
    // FinishState returns nothing. Without a story the popup can't open, so the step finishes.
    story ? static_cast<void>(story->OpenNameEntryPopup()) : FinishState();
}

void FtueAdaptiveContent::StopNarrative() {
    DiaryNarrative* const story = DiaryNarrative::Instance();
    story ? story->StopNarrative() : FinishState();
}

void FtueAdaptiveContent::StartNarrative() {
    DiaryNarrative* const story = DiaryNarrative::Instance();
    story ? story->BeginNarrative() : FinishState();
}

void FtueAdaptiveContent::ShowFemaleSpeechBubble(std::string text) {
    ShowSpeechBubble(false, text, {});
}

void FtueAdaptiveContent::ShowMaleSpeechBubble(std::string text) {
    ShowSpeechBubble(true, text, {});
}

void FtueAdaptiveContent::ShowSpeechBubble(bool isPartner, const std::string& text, const Variables& variables) {
    const DiaryNarrative* const story = DiaryNarrative::Instance();
    if (!story || !story->SpeechBubble())
        return FinishState();
    // The material is set before the bubble is shown, so that it lies above the cover from its
    // first moment. Without a helper it appears in its usual look.
    if (const FtueHelper* const helper = GetHelper())
        story->SpeechBubble()->SetBubbleMaterial(helper->GetCoverIgnoreMaterial());
    story->SpeechBubble()->ShowSpeechBubble(isPartner, text, 0, variables);
}

void FtueAdaptiveContent::HideSpeechBubble() {
    const DiaryNarrative* const story = DiaryNarrative::Instance();
    if (!story || !story->SpeechBubble())
        return FinishState();
    story->SpeechBubble()->Hide();
    story->SpeechBubble()->ResetBubbleMaterial();
    // Hiding the bubble also lifts a ban on dancing that EnableForceNotDance set earlier. A step
    // that needs the ban for longer has to list that call again.
    EnableForceNotDance(false);
}

// True picks the male character, false the female one. Without a story nobody talks, even if the
// character is there.
void FtueAdaptiveContent::PlayTalkAnimation(bool maleFemale) {
    auto* const speaker = maleFemale ? CharacterCustomisation::InstanceMale() : CharacterCustomisation::InstanceFemale();
    if (DiaryNarrative::Instance() && speaker)
        speaker->TriggerAnim("talk");
}

void FtueAdaptiveContent::EnableTextSkipInputBlocker(bool enable) {
    if (FtueHelper* const helper = GetHelper())
        helper->EnableInputBlocker(enable, false, false,
                                   enable ? Bind<&FtueAdaptiveContent::SkipText>(this) : engine::Delegate<>());
}

// The first tap completes the text, the second goes on.
void FtueAdaptiveContent::SkipText() {
    DiaryNarrative* const story = DiaryNarrative::Instance();
    if (!story)
        return FinishState();
    if (story->IsTeletyping())
        return story->SkipTeletype();
    // The second tap doesn't finish the step. It blocks further input and drops the pause before
    // the next listed call, so the list moves on at once.
    EnableBlockingCanvas();
    m_ignoreDelay = true;
}

// The flag chooses which kind of tap counts: with false, a tap reported as skipped is ignored, and
// with true, one that isn't.
void FtueAdaptiveContent::FinishStateOnDiaryTap(bool skip) {
    m_waitForDiarySkip = skip;
    DiaryPlacement::DiaryTappedToContinue.Add(Bind<&FtueAdaptiveContent::DiaryTapped>(this));
}

void FtueAdaptiveContent::DiaryTapped(bool skipped) {
    if (skipped != m_waitForDiarySkip)
        return;
    // Removed before FinishState, so that another tap can't count as a further part of the step.
    // If the step is left without a matching tap, CleanUpOnExit removes the listener.
    DiaryPlacement::DiaryTappedToContinue.Remove(Bind<&FtueAdaptiveContent::DiaryTapped>(this));
    FinishState();
}

void FtueAdaptiveContent::EnableForceNotDance(bool enable) {
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->EnableForceNotDance(enable);
}

void FtueAdaptiveContent::WearOutfit() {
    const CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    const CharacterCustomisation* const partner = CharacterCustomisation::InstanceMale();
    // Either character may be absent. The helper then gets null for that costume and still
    // receives the other.
    if (FtueHelper* const helper = GetHelper())
        helper->SetOutfits(heroine ? heroine->MakeCostume("female_dream") : nullptr,
                           partner ? partner->MakeCostume("male_dream") : nullptr);
}

void FtueAdaptiveContent::HideNotOwnedItems(bool hide) {
    FtueHelper::HideNotOwnedItems(hide);
}

void FtueAdaptiveContent::EnableInGameElements(bool enable) {
    if (FtueHelper* const helper = GetHelper())
        helper->ModifyInGameElements(enable);
}

void FtueAdaptiveContent::EnableHints(bool enable) {
    const FtueHelper* const helper = GetHelper();
    // The level comes from the helper, so outside a level, or without a helper, the call does
    // nothing.
    if (BoardManager* const level = helper ? helper->GetBoardManager() : nullptr)
        level->EnableHints(enable);
}

void FtueAdaptiveContent::SendAnalyticOnButtonPress(engine::Ref<engine::Button> button) {
    if (!button)
        return;
    button->OnClick().Remove(Bind<&FtueAdaptiveContent::AnalyticButtonPressed>(this)); // of an earlier time
    button->OnClick().Add(Bind<&FtueAdaptiveContent::AnalyticButtonPressed>(this));
}

void FtueAdaptiveContent::AnalyticButtonPressed() {
    // Only the first binding is reported, even when the content belongs to several steps. Their
    // order in the scene therefore decides which step is counted.
    if (FtueManager* const manager = GetManager(); manager && !bindingIds.empty())
        manager->CompletedAnalyticStep(bindingIds.front());
}

void FtueAdaptiveContent::IncrementTextValueByOne(engine::Ref<engine::Text> text) {
    // A text of "7" becomes "8". One that ParseInt can't read counts as 0 and becomes "1".
    if (text)
        text->SetText(std::to_string(ParseInt(text->GetText()).value_or(0) + 1));
}

} // namespace game
