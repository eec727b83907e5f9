/*
 * Carries a popup from being shown to being gone. Activating the object registers it with
 * PopupManager, which decides whether it is visible and where it lies. Close only asks the
 * manager, which takes it off the stack and calls back CloseAnimation; that ends in
 * DisableAndDestroy, at once or after the animation. A popup that moved among the others remembers
 * its first parent, to return there or to leave when that parent is gone.
 */
#include "ui/Popup.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"
#include "services/AudioHandler.h"
#include "ui/PopupManager.h"

namespace game {

void Popup::Describe(engine::Describer<Popup>& type) {
    type.Base<Component>()
        .Field<&Popup::m_priority>("m_priority")
        .Field<&Popup::m_destroyOnClose>("m_destroyOnClose")
        .Field<&Popup::m_needsDimmer>("m_needsDimmer")
        .Field<&Popup::m_needsHiddenDimmer>("m_needsHiddenDimmer")
        .Field<&Popup::m_tapOutsideCloses>("m_tapOutsideCloses")
        .Field<&Popup::m_preventDimmerClose>("m_preventDimmerClose")
        .Field<&Popup::m_needsCurrencyDisplay>("m_needsCurrencyDisplay")
        .Field<&Popup::m_reparent>("m_reparent")
        .Field<&Popup::m_instantClose>("m_instantClose")
        .Field<&Popup::m_visibleBehindPopup>("m_visibleBehindPopup")
        .Field<&Popup::m_overrideDimmerAlpha>("m_overrideDimmerAlpha")
        .Field<&Popup::m_dimmerAlpha>("m_dimmerAlpha")
        .Field<&Popup::m_animator>("m_animator")
        .Field<&Popup::m_closeButton>("m_closeButton")
        .Action("Close", &Popup::Close);
}

void Popup::WhenCreated() {
    // Before a manager is set up there is nothing to register with, so the object waits switched
    // off.
    if (!PopupManager::Initialised())
        GetObject().SetActive(false);
}

void Popup::WhenEnabled() {
    PopupManager* manager = PopupManager::Instance();
    if (!manager)
        return;
    // A popup that was hidden behind another is still registered when it becomes active again, and
    // needs only a new layout.
    if (m_registered) {
        manager->ShowPopup();
    } else {
        // Noted once and before registering, since RegisterPopup may move the object into the
        // container, which must not be taken for its home.
        if (!std::exchange(m_hasOriginalParent, true))
            m_originalParent = GetObject().GetParent();
        manager->RegisterPopup(*this, m_reparent);
    }
    m_leaving.Stop();
    if (m_reparent && m_originalParent && GetObject().IsActiveInHierarchy()) // not when it has to wait for another one
        m_leaving = StartRoutine(LeaveWithItsScreen());
    EnableButtons(true);
}

// Among the popups it outlives the scene that it belongs to, and nobody there would answer it any more.
engine::Routine Popup::LeaveWithItsScreen() {
    // The reference reads as none once the parent is destroyed. With no place left to return to,
    // the popup is then destroyed on closing.
    while (m_originalParent)
        co_yield engine::NextFrame();
    m_destroyOnClose = true;
    Close();
}

void Popup::WhenDestroyed() {
    PopupDestroyed.Raise(*this);
    if (PopupManager* manager = PopupManager::Instance())
        manager->EnsureNotInList(*this);
}

void Popup::Close() {
    if (PopupManager* manager = PopupManager::Instance())
        manager->DisablePopup(this);
}

void Popup::CloseByDimmerPressed() {
    OnClosedByDimmerPress.Raise(*this);
    // Worked out after the event, so flags that a listener has just changed count. A visible close
    // button permits the tap even if m_tapOutsideCloses is off, but neither helps while the popup
    // is busy.
    const bool maySendAway = !m_isBusy && !m_preventDimmerClose && (m_tapOutsideCloses || IsCloseButtonShown());
    if (!maySendAway || !Exists())
        return;
    // Set before Close, so that whoever handles the closing can already read it.
    m_playerClosed = true; // whatever he has pressed before
    AudioHandler::Play("ui_BRX_popup_close");
    Close();
}

void Popup::EnableButtons(bool enable) {
    for (engine::Button* button : GetObject().GetComponentsInChildren<engine::Button>(true))
        button->SetEnabled(enable);
}

void Popup::EnableCloseButton(bool enable) {
    if (m_closeButton)
        m_closeButton->SetActive(enable);
}

void Popup::CloseAnimation() {
    PopupClosed.Raise(*this);
    EnableButtons(false);
    // With no animation to wait for, the popup goes at once.
    if (!m_animator || !GetObject().IsActiveInHierarchy() || m_instantClose)
        return DisableAndDestroy();
    m_animator->SetTrigger("close");
    StartRoutine(WaitForClose());
}

engine::Routine Popup::WaitForClose() {
    // Leaves the animator a frame to take up the trigger before it is asked about the end.
    co_yield engine::NextFrame();
    while (m_animator && !m_animator->HasEnded("Popup_Close"))
        co_yield engine::NextFrame();
    DisableAndDestroy();
}

void Popup::DisableAndDestroy() {
    GetObject().SetActive(false);
    // Destroying takes precedence; otherwise the object goes back to its first parent, if that
    // still exists.
    if (m_destroyOnClose)
        engine::Destroy(&GetObject());
    else if (m_reparent && m_originalParent)
        GetObject().SetParent(m_originalParent.Get());
}

} // namespace game
