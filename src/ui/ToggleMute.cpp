/*
 * Hands presses on the sound switches to the AudioHandler and shows what it reports. No mute flag
 * is kept here: Refresh reads both flags back, after a music or sound toggle and when the
 * component is enabled, so the images follow the handler.
 */
#include "ui/ToggleMute.h"

#include "engine/canvas/Image.h"
#include "services/AudioHandler.h"

namespace game {

void ToggleMute::AudioButton::Describe(engine::Describer<AudioButton>& type) {
    type.Field<&AudioButton::m_image>("m_image").Field<&AudioButton::m_on>("m_on").Field<&AudioButton::m_off>("m_off");
}

// A switch without an image is passed over.
void ToggleMute::AudioButton::Show(bool isMuted) const {
    if (m_image)
        m_image->SetSprite(isMuted ? m_off : m_on);
}

void ToggleMute::Describe(engine::Describer<ToggleMute>& type) {
    type.Base<Component>()
        .Field<&ToggleMute::m_music>("m_music")
        .Field<&ToggleMute::m_sfx>("m_sfx")
        .Action("ToggleMasterMute", &ToggleMute::ToggleMasterMute)
        .Action("ToggleMusicMute", &ToggleMute::ToggleMusicMute)
        .Action("ToggleSFXMute", &ToggleMute::ToggleSFXMute);
}

void ToggleMute::ToggleMasterMute() {
    if (AudioHandler* audio = AudioHandler::Instance())
        audio->ToggleMuteMaster();
}

void ToggleMute::ToggleMusicMute() {
    if (AudioHandler* audio = AudioHandler::Instance())
        audio->ToggleMuteMusic();
    Refresh();
}

void ToggleMute::ToggleSFXMute() {
    if (AudioHandler* audio = AudioHandler::Instance())
        audio->ToggleMuteSFX();
    Refresh();
}

// Without a handler the state is unknown, so both images keep the sprites that they have.
void ToggleMute::Refresh() {
    const AudioHandler* audio = AudioHandler::Instance();
    if (!audio)
        return;
    m_music.Show(audio->GetMusicMuted());
    m_sfx.Show(audio->GetSFXMuted());
}

} // namespace game
