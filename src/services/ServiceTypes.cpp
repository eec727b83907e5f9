#include "services/ServiceTypes.h"

#include "engine/data/Content.h"
#include "services/AudioHandler.h"

namespace game {

void RegisterServiceTypes() {
    engine::RegisterContent<SoundList, "sound">();
    engine::RegisterTypes<AudioHandler, AudioBundle>();
}

} // namespace game
