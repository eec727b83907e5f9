#include "engine/display/ShadersAhead.h"

#include "engine/display/GraphicsDevice.h"
#include "engine/display/SceneShaders.h"

namespace engine {

void ShadersAhead::EachFrame() {
    if (!GraphicsDevice::IsOpen())
        return;
    if (Shader* const next = FindUnbuiltSceneShader())
        next->Use();
    else
        SetEnabled(false);
}

} // namespace engine
