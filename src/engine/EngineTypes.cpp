/*
 * Sets how Template assets are loaded, then has the canvas, text, animation and audio parts
 * register their own types in turn.
 */
#include "engine/EngineTypes.h"

#include "engine/animation/AnimationTypes.h"
#include "engine/audio/AudioTypes.h"
#include "engine/canvas/CanvasTypes.h"
#include "engine/data/Template.h"
#include "engine/text/TextTypes.h"

namespace engine {

void RegisterEngineTypes() {
    SetAssetLoader<Template>(&Template::Load);
    RegisterCanvasTypes();
    RegisterTextTypes();
    RegisterAnimationTypes();
    RegisterAudioTypes();
}

} // namespace engine
