#include "engine/EngineTypes.h"

#include "engine/animation/AnimationTypes.h"
#include "engine/audio/AudioTypes.h"
#include "engine/canvas/CanvasTypes.h"
#include "engine/data/Template.h"
#include "engine/display/DisplayTypes.h"
#include "engine/text/TextTypes.h"

namespace engine {

void RegisterEngineTypes() {
    SetAssetLoader<Template>(&Template::Load);
    RegisterDisplayTypes();
    RegisterCanvasTypes();
    RegisterTextTypes();
    RegisterAnimationTypes();
    RegisterAudioTypes();
}

} // namespace engine
