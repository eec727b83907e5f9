// Asks once for the player's agreement to the terms, above the splash screen. The popup manager is not there yet.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"

namespace game {

class TermsAndConditionsPopup final : public engine::Component {
public:
    static void Describe(engine::Describer<TermsAndConditionsPopup>& type);
    void WhenEnabled() override;

    // Shows it. The call is made when the player has agreed.
    void AgreeToTerms(const engine::Delegate<>& callback);
    void Agree();

private:
    engine::Routine Fade(bool isComing);

    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Image> m_dimmer;
    engine::Ref<engine::CanvasGroup> m_splashButtons; // go while the popup is there
    engine::Ref<engine::Button> m_button;
    engine::Delegate<> m_callback;
};

} // namespace game
