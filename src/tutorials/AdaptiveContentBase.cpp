/*
 * Runs one step of a tutorial as lists of delayed actions for start, enter and exit. The manager's
 * calls lead into OnStart or OnEnterState; a press of the button, or an action, leads to
 * FinishState or SkipFtue. These run the exit list, and EndOfEvents then reports the result to the
 * manager. On the way a step may light images and put a copy of a button on top of the real one.
 * CleanUpOnExit undoes both, on leaving the state and on destruction.
 */
#include "tutorials/AdaptiveContentBase.h"

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Mask.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "engine/data/Clone.h"
#include "services/SceneController.h"
#include "tutorials/AdaptiveContentMessenger.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"

#include <algorithm>

namespace game {

using engine::Bind;

void AdaptiveContentBase::ContentAction::Describe(engine::Describer<ContentAction>& type) {
    type.Field<&ContentAction::DelayBeforeEvent>("DelayBeforeEvent").Field<&ContentAction::Event>("Event");
}

void AdaptiveContentBase::Describe(engine::Describer<AdaptiveContentBase>& type) {
    using Self = AdaptiveContentBase;
    type.Base<Component>()
        .Field<&Self::m_interactionsRequired>("m_interactionsRequired")
        .Field<&Self::m_buttonOverride>("m_buttonOverride")
        .Field<&Self::bindingIds>("bindingIds")
        .Field<&Self::m_message>("m_message")
        .Field<&Self::m_onStartEvents>("m_onStartEvents")
        .Field<&Self::m_onEnterEvents>("m_onEnterEvents")
        .Field<&Self::m_onExitEvents>("m_onExitEvents")
        .Action("FinishState", &Self::FinishState)
        .Action("SkipFtue", &Self::SkipFtue)
        .Action("EnableSuperInputBlocker", &Self::EnableSuperInputBlocker)
        .Action("EnableSuperInputBlockerOnFinish", &Self::EnableSuperInputBlockerOnFinish)
        .Action("EnableBlockingCanvas", &Self::EnableBlockingCanvas)
        .Action("DisableBlockingCanvas", &Self::DisableBlockingCanvas)
        .Action("ShowSkippableInputBlocker", &Self::ShowSkippableInputBlocker)
        .Action("ShowCover", &Self::ShowCover)
        .Action("ShowBlockingCover", &Self::ShowBlockingCover)
        .Action("ShowFingerPointer", &Self::ShowFingerPointer)
        .Action("ShowCircleDimmer", &Self::ShowCircleDimmer)
        .Action("ShowFingerPointerOverObject", &Self::ShowFingerPointerOverObject)
        .Action("LightObject", &Self::LightObject)
        .Action("HideFingerPointer", &Self::HideFingerPointer)
        .Action("MakeCopyButtonCopyTop", &Self::MakeCopyButtonCopyTop)
        .Action("MakeCopyButtonTopCompletelyOverriding", &Self::MakeCopyButtonTopCompletelyOverriding)
        .Action("MakeCopyButtonCopyWithoutOverriding", &Self::MakeCopyButtonCopyWithoutOverriding);
}

void AdaptiveContentBase::WhenCreated() {
    // Content below an FtueSceneController does not register itself here.
    if (!GetComponentInParent<FtueSceneController>())
        FtueManager::RegisterAdaptiveContent(*this);
}

void AdaptiveContentBase::WhenDestroyed() {
    FtueManager::UnregisterAdaptiveContent(*this);
    // A step may be destroyed without OnExitState, so the button's handler and the changed
    // materials are also cleaned up here.
    CleanUpOnExit();
}

FtueManager* AdaptiveContentBase::GetManager() {
    return FtueManager::Instance();
}

FtueHelper* AdaptiveContentBase::GetHelper() {
    const FtueManager* const manager = GetManager();
    return manager ? manager->GetHelper() : nullptr;
}

std::vector<std::string_view> AdaptiveContentBase::GetActions() const {
    std::vector<std::string_view> names;
    // Walks the lists in the order start, enter, exit. A name appears as often as it is used.
    for (const auto* const actions : {&m_onStartEvents, &m_onEnterEvents, &m_onExitEvents})
        for (const ContentAction& each : *actions)
            for (const engine::DesignerCall& call : each.Event.GetCalls())
                names.push_back(call.action->name);
    return names;
}

void AdaptiveContentBase::OnStart() {
    GetObject().SetActive(true);
    // Cleared before the routine starts, since a flag left from an earlier run would make
    // RunEvents stop before its first action.
    m_isEnding = false;
    StartRoutine(RunAdaptiveContent());
}

engine::Routine AdaptiveContentBase::RunAdaptiveContent() {
    Initialize();
    // Waits until the start actions are through, with their delays, before the enter actions
    // begin.
    co_yield RunEvents(&m_onStartEvents, End::None);
    RunOnEnterEvents();
}

void AdaptiveContentBase::OnEnterState() {
    GetObject().SetActive(true);
    RunOnEnterEvents();
}

void AdaptiveContentBase::RunOnEnterEvents() {
    Initialize();
    m_isEnding = false;
    // RunEvents waits for the end of the frame before its first action. The handler below is
    // therefore added to the button set at this moment, before an enter action can replace it by a
    // copy.
    StartRoutine(RunEvents(&m_onEnterEvents, End::None));
    if (m_buttonOverride)
        m_buttonOverride->OnClick().Add(Bind<&AdaptiveContentBase::FinishState>(this));
}

void AdaptiveContentBase::OnExitState() {
    // Cleans up before the object is switched off.
    CleanUpOnExit();
    GetObject().SetActive(false);
}

void AdaptiveContentBase::CleanUpOnExit() {
    ForgetButton();
    ResetImages();
}

void AdaptiveContentBase::ForgetButton() {
    if (m_buttonOverride) {
        // The handler is removed in either case, so a press no longer reaches this step. Only a
        // copy is destroyed; a button of the scene itself stays.
        m_buttonOverride->OnClick().Remove(Bind<&AdaptiveContentBase::FinishState>(this));
        if (m_copy)
            engine::Destroy(&m_buttonOverride->GetObject());
    }
    m_buttonOverride = nullptr;
    m_copy = false;
}

// Whoever has given it another look since then knows better.
void AdaptiveContentBase::LitImage::Reset() const {
    const FtueHelper* const helper = GetHelper();
    // The old material returns only if the image still wears the one given by Light. Without a
    // helper there is nothing to compare with, and it is restored anyway.
    if (image && (!helper || image->GetMaterial() == helper->GetCoverIgnoreMaterial()))
        image->SetMaterial(previous);
}

void AdaptiveContentBase::ResetImages() {
    for (const LitImage& each : m_imagesWithIgnoreMaterial)
        each.Reset();
    m_imagesWithIgnoreMaterial.clear();
}

void AdaptiveContentBase::Light(engine::Graphic* image) {
    const FtueHelper* const helper = GetHelper();
    // An image that is already lit is skipped. Recording it again would store the cover material
    // as its previous one, and the real one would be lost on reset.
    if (!helper || !image || image->GetMaterial() == helper->GetCoverIgnoreMaterial())
        return;
    m_imagesWithIgnoreMaterial.push_back({image, image->GetMaterial()});
    image->SetMaterial(helper->GetCoverIgnoreMaterial());
}

// What is cut to shape would lose its shape.
void AdaptiveContentBase::LightAll(engine::SceneObject* object) {
    if (!object)
        return;
    for (engine::Graphic* const image : object->GetComponentsInChildren<engine::Graphic>()) {
        const engine::Mask* const mask = image->GetObject().GetComponentInParent<engine::Mask>();
        // A mask inside the lit object rules out the images under it. A mask further up, around
        // the whole object, does not.
        if (!mask || !mask->GetObject().IsBelow(*object))
            Light(image);
    }
}

engine::Routine AdaptiveContentBase::RunEvents(std::vector<ContentAction>* actions, End end) {
    for (size_t i = 0; i < actions->size(); ++i) {
        // Holds back the next action for as long as the step reports a process under way.
        while (WaitForProcessBetweenActions())
            co_yield engine::NextFrame();
        co_yield engine::EndOfFrame();
        // Counts down by the time of each frame: a delay of 0.5 at 0.25 a frame waits two frames.
        // Setting m_ignoreDelay breaks it off.
        for (float left = (*actions)[i].DelayBeforeEvent; left > 0 && !m_ignoreDelay; left -= engine::Clock::GetDeltaTime())
            co_yield engine::NextFrame();
        // The wish to hurry covers one delay only; the next action waits its full time again.
        m_ignoreDelay = false;
        while (WaitForProcessBetweenActions()) // the player has gone on meanwhile
            co_yield engine::NextFrame();
        // Only start and enter lists stop here. The exit list also runs while m_isEnding is set,
        // but with another End, and has to be finished.
        if (m_isEnding && end == End::None)
            co_return; // nothing more of a step that was left
        (*actions)[i].Event.Raise();
    }
    if (end == End::None)
        co_return;
    co_yield engine::EndOfFrame(); // what else is listed with the call that ended the step comes before its clean-up
    EndOfEvents(end);
}

void AdaptiveContentBase::EndOfEvents(End end) {
    FtueManager* const manager = GetManager();
    if (!manager)
        return;
    // Both kinds of skip end the tutorial, and the flag says whether it counts as completed. The
    // rest of the method is for a step that was finished.
    if (end != End::CompleteStep)
        return manager->SkipCurrentTutorial(end == End::SkipAsCompleted);
    // If the manager is at one of this step's bindings, it is told to go on. Otherwise this
    // content runs beside the current step: it reports its first binding for the analytics alone
    // and switches itself off.
    if (std::ranges::find(bindingIds, manager->GetCurrentTutorialBinding()) != bindingIds.end())
        return manager->CompletedStep();
    if (!bindingIds.empty())
        manager->CompletedAnalyticStep(bindingIds.front());
    GetObject().SetActive(false);
}

void AdaptiveContentBase::FinishState() {
    if (m_isEnding)
        return;
    if (m_blockOnFinish)
        EnableSuperInputBlocker(true);
    m_blockOnFinish = false;
    // If the button has gone from view, no further press can come, so the step ends even if more
    // were required.
    const bool canBePressedAgain = !m_buttonOverride || m_buttonOverride->GetObject().IsActiveInHierarchy();
    // With 3 required, the first two calls return here and the third goes on. A value of 0 or 1
    // ends the step at the first call.
    if (--m_interactionsRequired > 0 && canBePressedAgain)
        return;
    if (FtueHelper* const helper = GetHelper(); helper && SceneController::IsLoading()) {
        helper->HideMessage(); // before the loading screen is seen
        helper->HideFinger();
    }
    // The copy is hidden at once, so it cannot be pressed during the exit actions. ForgetButton
    // destroys it later.
    if (m_copy && m_buttonOverride)
        m_buttonOverride->GetObject().SetActive(false);
    RunExitEvents(End::CompleteStep);
}

void AdaptiveContentBase::SkipFtue(bool save) {
    // A skip cancels the blocker that was planned for the regular finish.
    m_blockOnFinish = false;
    RunExitEvents(save ? End::SkipAsCompleted : End::Skip);
}

void AdaptiveContentBase::RunExitEvents(End end) {
    if (m_isEnding || !GetObject().IsActiveInHierarchy())
        return;
    // Set before the routine starts: it stops start and enter actions that are still waiting and
    // keeps a second press from running the exit list again.
    m_isEnding = true;
    StartRoutine(RunEvents(&m_onExitEvents, end));
}

void AdaptiveContentBase::EnableSuperInputBlocker(bool enable) {
    if (FtueHelper* const helper = GetHelper())
        helper->EnableSuperInputBlocker(enable);
}

void AdaptiveContentBase::EnableBlockingCanvas() {
    if (FtueHelper* const helper = GetHelper())
        helper->EnableInputBlocker(true, false, false);
}

void AdaptiveContentBase::DisableBlockingCanvas() {
    if (FtueHelper* const helper = GetHelper())
        helper->EnableInputBlocker(false, false, false);
}

void AdaptiveContentBase::ShowSkippableInputBlocker() {
    // Passes FinishState along as the callback, which the other covers here do not.
    if (FtueHelper* const helper = GetHelper())
        helper->EnableInputBlocker(true, true, false, Bind<&AdaptiveContentBase::FinishState>(this));
}

void AdaptiveContentBase::ShowCover() {
    if (FtueHelper* const helper = GetHelper())
        helper->EnableInputBlocker(true, true, true);
}

void AdaptiveContentBase::ShowBlockingCover() {
    if (FtueHelper* const helper = GetHelper())
        helper->EnableInputBlocker(true, true, false);
}

void AdaptiveContentBase::ShowFingerPointer() {
    if (m_buttonOverride)
        ShowFingerPointerOverObject(&m_buttonOverride->GetObject());
}

void AdaptiveContentBase::ShowCircleDimmer() {
    FtueHelper* const helper = GetHelper();
    if (helper && m_buttonOverride)
        helper->ShowCircleDimmer(m_buttonOverride->GetRect());
}

void AdaptiveContentBase::ShowFingerPointerOverObject(engine::Ref<engine::SceneObject> object) {
    FtueHelper* const helper = GetHelper();
    // An object without a rectangle gives the finger no place to point at, so the call does
    // nothing.
    if (helper && object && object->FindRect())
        helper->ShowFingerOnRect(*object->FindRect(), false);
}

void AdaptiveContentBase::LightObject(engine::Ref<engine::SceneObject> object) {
    // Lights the object with what lies below it, and then turns the helper's view to its
    // rectangle.
    LightAll(object.Get());
    if (FtueHelper* const helper = GetHelper(); helper && object && object->FindRect())
        helper->LookAt(*object->FindRect());
}

void AdaptiveContentBase::HideFingerPointer() {
    if (FtueHelper* const helper = GetHelper())
        helper->HideFinger();
}

engine::Button* AdaptiveContentBase::CreateButtonCopy(engine::SceneObject* button) {
    FtueHelper* const helper = GetHelper();
    auto* const source = button ? button->GetComponent<engine::Button>() : nullptr;
    // Without a visible button to copy, the player could not finish the step. The tutorial is
    // skipped as completed instead, and the callers get null and do nothing more.
    if (!helper || !source || !button->IsActiveInHierarchy()) {
        SkipFtue(true);
        return nullptr;
    }
    // The copy goes under the same parent as the original and is then laid over its rectangle.
    engine::SceneObject& copy = engine::Clone(*button, button->GetParent());
    helper->LieOnTop(*copy.FindRect(), *button->FindRect());
    // Marks the button as owned by this step, which makes ForgetButton destroy it and FinishState
    // hide it.
    m_copy = true;
    m_buttonOverride = copy.GetComponent<engine::Button>();
    return m_buttonOverride.Get();
}

void AdaptiveContentBase::MakeCopyButtonCopyTop(engine::Ref<engine::SceneObject> button) {
    if (engine::Button* const copy = CreateButtonCopy(button.Get())) {
        // The copy takes over the original's click event, so a press does what the real button
        // does and also finishes the step.
        copy->SetClickEvent(button->GetComponent<engine::Button>()->GetClickEvent());
        copy->OnClick().Add(Bind<&AdaptiveContentBase::FinishState>(this));
    }
}

void AdaptiveContentBase::MakeCopyButtonTopCompletelyOverriding(engine::Ref<engine::SceneObject> button) {
    if (engine::Button* const copy = CreateButtonCopy(button.Get())) {
        // A new, empty click event replaces the cloned one, so a press only finishes the step and
        // the original's action does not run.
        copy->SetClickEvent(std::make_shared<engine::DesignerEvent<>>());
        copy->OnClick().Add(Bind<&AdaptiveContentBase::FinishState>(this));
    }
}

void AdaptiveContentBase::MakeCopyButtonCopyWithoutOverriding(engine::Ref<engine::SceneObject> button) {
    // The copy acts like the original, but FinishState is not attached here, so a press on it does
    // not end the step through this method.
    if (engine::Button* const copy = CreateButtonCopy(button.Get()))
        copy->SetClickEvent(button->GetComponent<engine::Button>()->GetClickEvent());
}

} // namespace game
