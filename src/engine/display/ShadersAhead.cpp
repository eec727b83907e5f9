/*
 * Compiles one waiting surface shader a frame by using it, and switches itself off when none is
 * left.
 */
#include "engine/display/ShadersAhead.h"

#include "engine/display/GraphicsDevice.h"
#include "engine/display/SceneShaders.h"

#include <utility>

namespace engine {

void ShadersAhead::EachFrame() {
    // The flag flips only once the device is open, so the frame skipped is the first that can
    // draw.
    if (!GraphicsDevice::IsOpen() || !std::exchange(m_hasBeenShown, true))
        return;
    if (Shader* const next = FindUnbuiltSceneShader())
        next->Use();
    else
        SetEnabled(false);
}

} // namespace engine
