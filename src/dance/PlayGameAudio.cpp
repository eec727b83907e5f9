/*
 * Plays the music listed for the current dance when audio is requested.
 */
#include "dance/PlayGameAudio.h"

#include "dance/AnimControlMain.h"
#include "services/AudioHandler.h"

namespace game {

void PlayGameAudio::Describe(engine::Describer<PlayGameAudio>& type) {
    type.Base<PlayAudio>().Field<&PlayGameAudio::m_audioPerChapter>("m_audioPerChapter");
}

void PlayGameAudio::PlayAudioRequest() {
    // A dance without an entry starts nothing and isn't an error.
    if (const auto music = m_audioPerChapter.find(AnimControlMain::GetCurrentDance()); music != m_audioPerChapter.end())
        AudioHandler::Play(music->second);
}

} // namespace game
