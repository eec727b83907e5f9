#include "services/PlayAudio.h"

#include "services/AudioHandler.h"

namespace game {

namespace {
engine::Query<DanceType> g_danceSource;
}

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

void PlayGameAudio::SetDanceSource(engine::Query<DanceType> source) {
    g_danceSource = std::move(source);
}

void PlayGameAudio::PlayAudioRequest() {
    if (const auto music = m_audioPerChapter.find(g_danceSource()); music != m_audioPerChapter.end())
        AudioHandler::Play(music->second);
}

} // namespace game
