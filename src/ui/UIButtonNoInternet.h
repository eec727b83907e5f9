// A button that needs the network shows when there is none, or when the game is still connecting.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"

namespace game {

enum class EButtonNoInternet { Default, NoInternet, Connecting, Noof };

class UIButtonNoInternet final : public engine::Component {
public:
    static void Describe(engine::Describer<UIButtonNoInternet>& type);
    void WhenDisabled() override { CancelSettingStateAfterDelay(); }

    // May be called each frame. The usual look is left only after a second, so that short breaks don't show.
    void SetButtonInternetState(EButtonNoInternet state, bool setInteractable);
    void CancelSettingStateAfterDelay();

private:
    engine::Routine SetStateLater(EButtonNoInternet state, bool setInteractable);
    void Apply(EButtonNoInternet state, bool setInteractable);

    engine::Ref<engine::SceneObject> m_noInternetGO;
    engine::Ref<engine::SceneObject> m_connectingGO;

    EButtonNoInternet m_state = EButtonNoInternet::Noof;        // Noof: none yet
    EButtonNoInternet m_pendingState = EButtonNoInternet::Noof; // Noof: none
    engine::RoutineHandle m_pending;
};

} // namespace game
