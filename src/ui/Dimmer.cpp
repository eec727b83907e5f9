/*
 * Fades a dark layer in and out and switches its object, button and image to match. Fade stores
 * the wanted state, then either starts Run, which moves m_lerpVal to 0 or 1 frame by frame, or
 * gets there in one step. Show stores m_lerpVal and colours the image, and End comes last: it lets
 * the button take taps, or switches the object off.
 */
#include "ui/Dimmer.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/core/Clock.h"

namespace game {

void Dimmer::Describe(engine::Describer<Dimmer>& type) {
    type.Base<Component>()
        .Field<&Dimmer::m_image>("m_image")
        .Field<&Dimmer::m_button>("m_button")
        .Field<&Dimmer::m_offColour>("m_offColour")
        .Field<&Dimmer::m_onColour>("m_onColour")
        .Field<&Dimmer::m_lerpTime>("m_lerpTime");
}

void Dimmer::Fade(State state, bool instant) {
    if (state == m_state && !m_hasNewDarkness)
        return;
    m_hasNewDarkness = false;
    m_state = state;
    // The object must be on before the check of the hierarchy below, or no fade would start. It
    // goes off again in End, once a fade out is through.
    if (state.blockerActive)
        GetObject().SetActive(true);
    if (m_button) {
        // Taps are refused during a fade in either direction, until End allows them.
        m_button->SetInteractable(false);
        m_button->SetEnabled(state.blockerActive && state.tapOutsideCloses);
    }
    if (m_image)
        m_image->SetTakesPointer(state.blockerActive);
    // A routine still running would pull m_lerpVal towards the old goal against the new one.
    StopAllRoutines();
    if (!GetObject().IsActiveInHierarchy())
        return;
    const bool fadesIn = state.blockerActive && !state.hidden;
    if (!instant) {
        StartRoutine(Run(fadesIn));
        return;
    }
    Show(fadesIn, m_onColour);
    End(fadesIn);
}

void Dimmer::OverrideAlpha(bool overrides, float alpha) {
    const float before = GetOnColour().a;
    m_overridingOnColour = overrides;
    m_overrideOnColour = m_onColour.WithAlpha(alpha / 255);
    const float now = GetOnColour().a;
    if (now == before)
        return;
    m_hasNewDarkness = true;
    // Half way to an alpha of 0.7 is 0.35. If the new alpha is 0.5, m_lerpVal becomes 0.5 * 0.7 /
    // 0.5 = 0.7, and 0.7 of 0.5 is 0.35 again, given an off colour with alpha 0. The cap at 1 is
    // for a new alpha below the present darkness.
    m_lerpVal = now > 0 ? std::min(m_lerpVal * before / now, 1.0f) : 0; // the next fade goes on from how dark it is
}

engine::Routine Dimmer::Run(bool fadesIn) {
    const float goal = fadesIn ? 1 : 0;
    while (m_lerpVal != goal) {
        // A lerp time of 0 goes the whole way in one step instead of dividing by zero.
        const float step = m_lerpTime > 0 ? engine::Clock::GetDeltaTime() / m_lerpTime : 1;
        Show(engine::MoveTowards(m_lerpVal, goal, step), GetOnColour());
        co_yield engine::NextFrame();
    }
    Show(goal, GetOnColour());
    if (fadesIn && m_state.tapOutsideCloses)
        co_yield engine::Seconds(0.25); // a second tap was meant for what has opened the popup
    End(fadesIn);
}

void Dimmer::Show(float lerpVal, const engine::Colour& onColour) {
    m_lerpVal = lerpVal;
    if (m_image)
        m_image->SetColour(engine::Lerp(m_offColour, onColour, lerpVal));
}

void Dimmer::End(bool isShown) {
    if (isShown && m_button)
        m_button->SetInteractable(true);
    if (!m_state.blockerActive)
        GetObject().SetActive(false);
}

} // namespace game
