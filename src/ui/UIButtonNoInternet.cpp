/*
 * Switches a button between its usual look and two notices about the network.
 * SetButtonInternetState either applies a state at once or leaves it to the routine SetStateLater;
 * both ways end in Apply. m_state is what shows now, m_pendingState what the routine is waiting to
 * show.
 */
#include "ui/UIButtonNoInternet.h"

#include "framework/GeneralHelpers.h"

namespace game {

using State = EButtonNoInternet;

void UIButtonNoInternet::Describe(engine::Describer<UIButtonNoInternet>& type) {
    type.Base<Component>()
        .Field<&UIButtonNoInternet::m_noInternetGO>("m_noInternetGO")
        .Field<&UIButtonNoInternet::m_connectingGO>("m_connectingGO");
}

void UIButtonNoInternet::SetButtonInternetState(State state, bool setInteractable) {
    // From one notice to the other, or back to the usual look, there is no wait, and a state still
    // pending is dropped.
    if (m_state == State::NoInternet || m_state == State::Connecting || state == State::Default) {
        CancelSettingStateAfterDelay();
        return Apply(state, setInteractable);
    }
    if (m_state == State::Noof)
        Apply(State::Default, setInteractable);
    // A call each frame with the same state must not start the second over, or it would never end.
    if (state == m_pendingState)
        return;
    CancelSettingStateAfterDelay();
    m_pendingState = state;
    m_pending = StartRoutine(SetStateLater(state, setInteractable));
}

void UIButtonNoInternet::CancelSettingStateAfterDelay() {
    m_pending.Stop();
    m_pendingState = State::Noof;
}

engine::Routine UIButtonNoInternet::SetStateLater(State state, bool setInteractable) {
    co_yield engine::Seconds(1);
    m_pendingState = State::Noof;
    Apply(state, setInteractable);
}

void UIButtonNoInternet::Apply(State state, bool setInteractable) {
    GetObject().SetActive(true);
    if (std::exchange(m_state, state) == state)
        return;
    GeneralHelpers::Enable(m_noInternetGO.Get(), state == State::NoInternet);
    GeneralHelpers::Enable(m_connectingGO.Get(), state == State::Connecting);
    GeneralHelpers::Enable(GetComponent<engine::Animator>(), state == State::Connecting);
    if (auto* const button = GetComponent<engine::Button>(); button && setInteractable)
        button->SetInteractable(state == State::Default);
}

} // namespace game
