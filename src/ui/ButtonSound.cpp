/*
 * Plays the named sound on a click, unless a Control on the same object is disabled or cannot be
 * used; without a Control it plays every time.
 */
#include "ui/ButtonSound.h"

#include "engine/canvas/Control.h"
#include "services/AudioHandler.h"

namespace game {

void ButtonSound::Describe(engine::Describer<ButtonSound>& type) {
    type.Base<InputTarget>().Field<&ButtonSound::m_sound>("m_sound");
}

void ButtonSound::WhenClicked(engine::PointerEvent& /*event*/) {
    const auto* control = GetComponent<engine::Control>();
    if (!control || (control->IsEnabled() && control->CanBeUsed()))
        AudioHandler::Play(m_sound);
}

} // namespace game
