// The music of a level: that of the dance which the couple dances.
#pragma once
#include "player/DanceType.h"
#include "services/PlayAudio.h"

#include <map>

namespace game {

class PlayGameAudio final : public PlayAudio {
public:
    static void Describe(engine::Describer<PlayGameAudio>& type);
    void PlayAudioRequest() override;

private:
    std::map<DanceType, std::string> m_audioPerChapter;
};

} // namespace game
