// The sounds of a level for those who drive it.
#pragma once
#include "match3/play/BoardView.h"
#include "services/AudioHandler.h"

namespace game {

class Match3Audio final : public LevelSounds {
public:
    static void Describe(engine::Describer<Match3Audio>& type) { type.Base<LevelSounds>(); }
    void PlayOnceThisFrame(uint32_t id) override { AudioHandler::PlayOnceThisFrame(id); }
};

} // namespace game
