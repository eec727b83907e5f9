/*
 * Picks what the audio service plays: a fixed container for the menu, or at a day's end the piece
 * filed under the latest day's chapter.
 */
#include "diary/PlayMenuAudio.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "services/AudioHandler.h"

namespace game {

void PlayMenuAudio::Describe(engine::Describer<PlayMenuAudio>& type) {
    type.Base<PlayAudio>()
        .Field<&PlayMenuAudio::m_menuAudioContainer>("m_menuAudioContainer")
        .Field<&PlayMenuAudio::m_audioPerChapter>("m_audioPerChapter");
}

void PlayMenuAudio::PlayAudioRequest() {
    AudioHandler::Play(m_menuAudioContainer);
}

void PlayMenuAudio::PlayEndOfDayMusic() {
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    const auto music = m_audioPerChapter.find(progress ? progress->LatestDayID().ChapterID : std::string());
    // A chapter without an entry plays nothing; there is no fallback to the menu's container.
    if (music != m_audioPerChapter.end())
        AudioHandler::Play(music->second);
}

} // namespace game
