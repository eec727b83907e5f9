#include "services/ServiceTypes.h"

#include "engine/data/Content.h"
#include "services/AudioHandler.h"
#include "services/LoadingScreenController.h"
#include "services/PlayAudio.h"
#include "services/SurvivingObject.h"

namespace game {

void RegisterServiceTypes() {
    engine::RegisterContent<SoundList, "sound">();
    engine::RegisterTypes<AudioBundle, AudioHandler, LoadingScreenController, PlayGameAudio, PlayGeneralAudio, SurvivingObject>();
}

} // namespace game
