/*
 * Moves the alpha of a canvas group up or down a little each frame and holds it between two
 * limits. FadeIn only sets a flag and a timer; EachFrame does the rest.
 */
#include "ui/IdleFader.h"

#include "engine/core/Clock.h"

#include <algorithm>

namespace game {

void IdleFader::Describe(engine::Describer<IdleFader>& type) {
    type.Base<Component>()
        .Field<&IdleFader::m_canvasGroup>("m_canvasGroup")
        .Field<&IdleFader::m_fadePerSecond>("m_fadePerSecond")
        .Field<&IdleFader::m_maxFadeInAlpha>("m_maxFadeInAlpha")
        .Field<&IdleFader::m_minFadeOutAlpha>("m_minFadeOutAlpha")
        .Field<&IdleFader::m_fadeOutDelay>("m_fadeOutDelay")
        .Action("FadeIn", &IdleFader::FadeIn);
}

void IdleFader::FadeIn() {
    m_fadeIn = true;
    m_currentFadeOutDelay = m_fadeOutDelay;
}

void IdleFader::EachFrame() {
    const float frame = engine::Clock::GetDeltaTime();
    // With the default values the hint is full after 0.25 s and starts to sink 2 s after the last
    // call of FadeIn, since the delay also runs during the rise.
    const float change = m_fadePerSecond * frame * (m_fadeIn ? 1.f : -1.f);
    m_currentFadeAlpha = std::clamp(m_currentFadeAlpha + change, m_minFadeOutAlpha, m_maxFadeInAlpha);
    if (m_fadeIn)
        m_fadeIn = (m_currentFadeOutDelay -= frame) > 0;
    if (m_canvasGroup)
        m_canvasGroup->SetAlpha(m_currentFadeAlpha);
}

} // namespace game
