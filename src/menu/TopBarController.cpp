/*
 * Shows and hides the parts of the top bar and can lift it in front of another object for a while.
 * Both ways of lifting go through Lift, which notes the present state, shows and moves the bar and
 * freezes the right side's layout; the handler they return carries that state to Restore.
 * TopBarHandler switches the whole bar for a scene and turns the board's events into showing or
 * hiding the dummy moves counter. It finds the bar through Instance() and does nothing if there is
 * none.
 */
#include "menu/TopBarController.h"

#include "engine/core/RectTransform.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/BoardManager.h"

namespace game {

void TopBarController::TopBar::Describe(engine::Describer<TopBar>& type) {
    type.Field<&TopBar::m_topBar>("m_topBar")
        .Field<&TopBar::m_leftSide>("m_leftSide")
        .Field<&TopBar::m_rightSide>("m_rightSide")
        .Field<&TopBar::m_background>("m_background")
        .Field<&TopBar::m_rightSideHideable>("m_rightSideHideable");
}

void TopBarController::Describe(engine::Describer<TopBarController>& type) {
    type.Base<CurrencyBar>()
        .Field<&TopBarController::m_controller>("m_controller")
        .Field<&TopBarController::m_rightLayoutGroup>("m_rightLayoutGroup")
        .Field<&TopBarController::m_dummyMovesCounter>("m_dummyMovesCounter")
        .Field<&TopBarController::m_canvasGroup>("m_canvasGroup")
        .Field<&TopBarController::m_background>("m_background")
        .Field<&TopBarController::m_diaryButton>("m_diaryButton")
        .Action("ShowTopBar", &TopBarController::ShowTopBar)
        .Action("ShowLeftSide", &TopBarController::ShowLeftSide)
        .Action("ShowRightSide", &TopBarController::ShowRightSide)
        .Action("ShowBacking", &TopBarController::ShowBacking)
        .Action("ShowBackground", &TopBarController::ShowBackground);
}

void TopBarController::ShowTopBar(bool show) {
    GeneralHelpers::Enable(m_controller.m_topBar.Get(), show);
}
void TopBarController::ShowLeftSide(bool show) {
    GeneralHelpers::Enable(m_controller.m_leftSide.Get(), show);
}
// The flag holds what was last asked for, and the parts are told one by one. m_rightSide itself is
// not touched. IsShown() and Lift read the flag, not the parts.
void TopBarController::ShowRightSide(bool show) {
    m_rightSideVisible = show;
    for (const engine::Ref<SmartHideable>& part : m_controller.m_rightSideHideable)
        if (part)
            part->SetVisible(show);
}
void TopBarController::ShowBacking(bool show) {
    GeneralHelpers::Enable(m_controller.m_background.Get(), show);
}
void TopBarController::ShowBackground(bool show) {
    GeneralHelpers::Enable(m_background.Get(), show);
}
void TopBarController::ShowDummyMovesCounter(bool show) {
    GeneralHelpers::Enable(m_dummyMovesCounter.Get(), show);
}

// The group may be off, as Lift leaves it. It is on just for the rebuild and then goes back to
// what it was, so a lifted bar keeps its frozen layout.
void TopBarController::ForceRightLayoutRebuild() {
    if (!m_rightLayoutGroup)
        return;
    const bool wasEnabled = m_rightLayoutGroup->IsEnabled();
    m_rightLayoutGroup->SetEnabled(true);
    engine::RebuildLayout(m_rightLayoutGroup->GetObject());
    m_rightLayoutGroup->SetEnabled(wasEnabled);
}

void TopBarController::EnableTopBarInteractable(bool enable) {
    if (m_canvasGroup)
        m_canvasGroup->SetInteractable(enable);
}

TopBarController::State TopBarController::Lift(engine::SceneObject* onTopOf) {
    engine::SceneObject* const bar = m_controller.m_topBar.Get();
    // Must be read before ShowTopBar(true), or isShown would be true for a bar that was hidden.
    State before{.isShown = GeneralHelpers::IsEnabled(bar),
                 .hasLeftSide = GeneralHelpers::IsEnabled(m_controller.m_leftSide.Get()),
                 .hasRightSide = m_rightSideVisible};
    ShowTopBar(true);
    // A bar that was hidden comes up for the money alone. Restore brings the left side's own state
    // back from hasLeftSide.
    if (!before.isShown)
        ShowLeftSide(false);
    // Parent and index are noted before SetParent changes them. If either object is missing, the
    // parent stays empty, which tells Restore that the bar was not moved.
    if (bar && onTopOf) {
        before.parent = bar->GetParent();
        before.siblingIndex = bar->GetSiblingIndex();
        bar->SetParent(onTopOf->GetParent());
        // The place right after that object puts the bar just in front of it: if the object is at
        // 3, the bar goes to 4.
        bar->SetSiblingIndex(onTopOf->GetSiblingIndex() + 1);
    }
    if (m_rightLayoutGroup)
        m_rightLayoutGroup->SetEnabled(false); // counters that hide or grow now would push the others away
    return before;
}

// The handler holds its own copy of the state. If lifts overlap, call the handlers in reverse
// order: the later state has the earlier lift's place as its parent and index.
TopBarController::RestoreHandler TopBarController::ShowCurrency(engine::SceneObject* onTopOf) {
    const State before = Lift(onTopOf);
    ShowRightSide(true);
    return engine::Bind<&TopBarController::Restore>(this, before);
}

TopBarController::RestoreHandler TopBarController::MoveCurrencyAboveDimmer(engine::SceneObject* onTopOf, bool justForFlyers) {
    State before = Lift(onTopOf);
    // With justForFlyers the right side is hidden on restoring, even if it was shown before.
    // Otherwise it returns to its earlier state.
    before.hasRightSide = before.hasRightSide && !justForFlyers;
    // Only the flag is set, so IsShown() answers true while the parts are left as they are.
    m_rightSideVisible = true;
    return engine::Bind<&TopBarController::Restore>(this, before);
}

void TopBarController::Restore(const State& state) {
    ShowTopBar(state.isShown);
    ShowLeftSide(state.hasLeftSide);
    ShowRightSide(state.hasRightSide);
    // Back on only after the sides have their old visibility, so the layout works with the final
    // set of counters.
    if (m_rightLayoutGroup)
        m_rightLayoutGroup->SetEnabled(true);
    if (!state.parent || !m_controller.m_topBar)
        return;
    // The parent comes first, because the index counts among that parent's children.
    m_controller.m_topBar->SetParent(state.parent.Get());
    m_controller.m_topBar->SetSiblingIndex(state.siblingIndex);
}

void TopBarHandler::Describe(engine::Describer<TopBarHandler>& type) {
    type.Base<Component>().Action("ShowTopBar", &TopBarHandler::ShowTopBar);
}

// Once it has stopped listening, no event would reach this handler to hide the counter, so it does
// that itself.
void TopBarHandler::WhenDestroyed() {
    Listen(false);
    ShowNoMovesLeft(false);
}

// One list serves for joining and leaving, so that each listener is removed with the same function
// and bound value with which it was added.
void TopBarHandler::Listen(bool on) {
    const auto join = [on](auto& event, auto listener) { on ? event.Add(listener) : event.Remove(listener); };
    // The bound value is the argument of ShowNoMovesLeft: running out of moves shows the counter,
    // while a new level or accepted extra moves hide it.
    join(BoardManager::OnLevelStart, engine::Bind<&TopBarHandler::ShowNoMovesLeft>(this, false));
    join(BoardManager::OnOutOfMoves, engine::Bind<&TopBarHandler::ShowNoMovesLeft>(this, true));
    join(BoardManager::OnExtraMovesAccepted, engine::Bind<&TopBarHandler::PlayGoesOn>(this));
}

// While moves are offered, the bar with the money covers the level's own counter.
void TopBarHandler::ShowNoMovesLeft(bool show) {
    if (TopBarController* const bar = TopBarController::Instance())
        bar->ShowDummyMovesCounter(show);
}

void TopBarHandler::ShowTopBar(bool show) {
    TopBarController* const bar = TopBarController::Instance();
    if (!bar)
        return;
    // The parts are set before the bar itself, so that it appears with its sides already right.
    bar->ShowLeftSide(show);
    bar->ShowRightSide(show);
    bar->ShowBacking(show);
    bar->ShowTopBar(show);
}

} // namespace game
