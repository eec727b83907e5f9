/*
 * Makes the display components, sprites, materials and models known to the engine and adds the
 * drawing of the cameras to the Draw step of each frame, all from one call at the start.
 */
#include "engine/display/DisplayTypes.h"

#include "engine/core/Frame.h"
#include "engine/display/Camera.h"
#include "engine/display/ContactShadow.h"
#include "engine/display/Lighting.h"
#include "engine/display/Model.h"
#include "engine/display/ModelsAhead.h"
#include "engine/display/SceneRenderer.h"
#include "engine/display/ShadersAhead.h"
#include "engine/display/SkinnedMeshRenderer.h"
#include "engine/display/SpriteLibrary.h"

namespace engine {

void RegisterDisplayTypes() {
    RegisterTypes<Camera, DirectionalLight, SceneLighting, MeshRenderer, SkinnedMeshRenderer, ModelObject, ModelsAhead,
                  ShadersAhead, ContactShadow>();
    RegisterSprites();
    RegisterMaterials();
    RegisterModels();
    AddFrameStep(FrameStep::Draw, &SceneRenderer::DrawCameras);
}

} // namespace engine
