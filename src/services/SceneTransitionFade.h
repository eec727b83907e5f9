// Covers the screen for a moment, for a change that the player shall not see.
#pragma once
#include "engine/canvas/Image.h"

namespace game {

class SceneTransitionFade final : public engine::Component {
public:
    static void Describe(engine::Describer<SceneTransitionFade>& type);
    void WhenDisabled() override;

    // It comes up; then it vanishes at once, or else slowly, as soon as nothing is being loaded.
    void Transition(bool hideAtEnd);
    bool IsDoingTransition() const { return DoingTransition; }
    float GetFadeAlpha() const { return m_dimmer ? m_dimmer->GetAlpha() : 0; }

private:
    engine::Routine Run(bool hideAtEnd);
    void End();

    bool DoingTransition = false;
    float m_fadeSpeed = 4; // a second
    engine::Ref<engine::Image> m_dimmer;
};

} // namespace game
