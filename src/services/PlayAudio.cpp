/*
 * Registers the fields and actions of the audio components under the names that scene data uses,
 * and passes sounds on to AudioHandler.
 */
#include "services/PlayAudio.h"

#include "services/AudioHandler.h"

namespace game {

void PlayAudio::Describe(engine::Describer<PlayAudio>& type) {
    type.Base<Component>()
        .Field<&PlayAudio::m_whenToPlayAutomatically>("m_whenToPlayAutomatically")
        .Action("PlayAudioRequest", &PlayAudio::PlayAudioRequest);
}

void PlayGeneralAudio::Describe(engine::Describer<PlayGeneralAudio>& type) {
    type.Base<PlayAudio>()
        .Field<&PlayGeneralAudio::m_audioContainer>("m_audioContainer")
        .Action("PlaySpecifiedAudioRequest", &PlayGeneralAudio::PlaySpecifiedAudioRequest);
}

// Takes its sound from the caller and leaves m_audioContainer alone, so one component can play
// different sounds.
void PlayGeneralAudio::PlaySpecifiedAudioRequest(const std::string& sound) {
    AudioHandler::Play(sound);
}

} // namespace game
