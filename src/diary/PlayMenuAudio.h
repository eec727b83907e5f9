// The music of the menu, and that of the dances which end a day.
#pragma once
#include "services/PlayAudio.h"

#include <map>

namespace game {

class PlayMenuAudio final : public PlayAudio {
public:
    static void Describe(engine::Describer<PlayMenuAudio>& type);
    void PlayAudioRequest() override;
    // That of the chapter the player is in.
    void PlayEndOfDayMusic();

private:
    std::string m_menuAudioContainer;
    std::map<std::string, std::string, std::less<>> m_audioPerChapter;
};

} // namespace game
