#include "services/PlayAudio.h"

#include "engine/data/Preferences.h"
#include "framework/ParseEnum.h"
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

void PlayGeneralAudio::PlaySpecifiedAudioRequest(const std::string& sound) {
    AudioHandler::Play(sound);
}

void PlayGameAudio::Describe(engine::Describer<PlayGameAudio>& type) {
    type.Base<PlayAudio>().Field<&PlayGameAudio::m_audioPerChapter>("m_audioPerChapter");
}

void PlayGameAudio::PlayAudioRequest() {
    const DanceType dance = ParseEnumWithDefault(engine::Preferences::GetText("CurrentDanceType", "Any"), DanceType::Any);
    if (const auto music = m_audioPerChapter.find(dance); music != m_audioPerChapter.end())
        AudioHandler::Play(music->second);
}

} // namespace game
