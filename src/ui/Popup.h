// Base of every window that lies above the game. It is shown by making its object active, and closed by Close.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"

namespace engine {
class Animator;
} // namespace engine

namespace game {

class Popup : public engine::Component {
public:
    static void Describe(engine::Describer<Popup>& type);
    void WhenCreated() override;
    void WhenEnabled() override; // overrides call it
    void WhenDestroyed() override;

    virtual void Close();
    // A tap outside or the back key. One that has to be answered, or is busy, stays.
    void CloseByDimmerPressed();

    int GetPriority() const { return m_priority; }
    // The higher, the nearer to the top. These hold from the next time the popup is shown.
    void SetPriority(int priority) { m_priority = priority; }
    void SetNeedsDimmer(bool needs) { m_needsDimmer = needs; }
    void SetNeedsHiddenDimmer(bool needs) { m_needsHiddenDimmer = needs; }
    void SetTapOutsideCloses(bool closes) { m_tapOutsideCloses = closes; }
    void SetNeedsCurrencyDisplay(bool needs) { m_needsCurrencyDisplay = needs; }
    void SetDestroyOnClose(bool destroys) { m_destroyOnClose = destroys; }
    void SetInstantClose(bool isInstant) { m_instantClose = isInstant; } // without its animation
    // While it is on the stack, shown or hidden by another one.
    bool IsRegistered() const { return m_registered; }

    // All below the popup, also those that are not shown.
    void EnableButtons(bool enable);
    void EnableCloseButton(bool enable);
    bool IsCloseButtonShown() const { return m_closeButton && m_closeButton->IsActiveSelf(); }

    engine::Event<Popup&> PopupClosed; // its closing begins
    engine::Event<Popup&> PopupDestroyed;
    engine::Event<Popup&> OnClosedByDimmerPress;

protected:
    bool m_playerClosed = false; // the player sends it away without a choice
    bool m_isBusy = false;       // carries out what the player has chosen: he can't send it away meanwhile

private:
    friend class PopupManager;
    void CloseAnimation();
    engine::Routine LeaveWithItsScreen();
    engine::Routine WaitForClose();
    void DisableAndDestroy();

    int m_priority = 0;
    bool m_destroyOnClose = false;
    bool m_needsDimmer = true;
    bool m_needsHiddenDimmer = false; // keeps taps away but darkens nothing
    bool m_tapOutsideCloses = true;
    bool m_preventDimmerClose = false; // a tap outside is reported and closes nothing
    bool m_needsCurrencyDisplay = false;
    bool m_reparent = false; // lies among the popups while it is shown
    bool m_instantClose = false;
    bool m_visibleBehindPopup = false;
    bool m_overrideDimmerAlpha = false;
    float m_dimmerAlpha = 0; // 0 to 255
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::SceneObject> m_closeButton;

    bool m_registered = false;
    bool m_hasOriginalParent = false;
    engine::Ref<engine::SceneObject> m_originalParent;
    engine::RoutineHandle m_leaving;
};

} // namespace game
