/*
 * Turns the dancers by a drag or by a held button. Both controls work out an angle and hand it to
 * the one AnimControlMain; while there is none, the input has no effect.
 */
#include "dance/WardrobeCameraControls.h"

#include "dance/AnimControlMain.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/core/Clock.h"
#include "engine/display/Screen.h"

namespace game {

void WardrobeCameraControls::Describe(engine::Describer<WardrobeCameraControls>& type) {
    type.Base<InputTarget>().Field<&WardrobeCameraControls::m_rotationSpeed>("m_rotationSpeed");
}

void WardrobeCameraControls::WhenDragged(engine::PointerEvent& event) {
    // The drag counts as a share of the screen's width, so the resolution doesn't matter: at a
    // speed of 400, a quarter of the width turns them by 100.
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->RotateCharacters(event.delta.x * m_rotationSpeed / engine::Screen::GetSize().x);
}

void CharacterRotationButton::Describe(engine::Describer<CharacterRotationButton>& type) {
    type.Base<InputTarget>().Field<&CharacterRotationButton::m_left>("m_left").Field<&CharacterRotationButton::m_rotationSpeed>(
        "m_rotationSpeed");
}

void CharacterRotationButton::EachFrame() {
    AnimControlMain* const dancers = m_isPressed ? AnimControlMain::Instance() : nullptr;
    if (dancers)
        dancers->RotateCharacters(m_rotationSpeed * engine::Clock::GetDeltaTime() * (m_left ? 1.f : -1.f));
}

} // namespace game
