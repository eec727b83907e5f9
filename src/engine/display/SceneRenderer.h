// Draws the 3D world for each camera.
#pragma once
#include "engine/core/Maths.h"

#include <vector>

namespace engine {

class Camera;

struct SceneRenderer {
    // A step of every frame. Cameras on the screen that another one paints over are left out.
    static void DrawCameras();
    static void Draw(const Camera& camera);

    // Who draws the canvases that stand in the world. The matrix takes places in the world to the target.
    static void SetCanvasDrawer(void (*draw)(const Camera& camera, const Matrix4& view));
    // Who knows which parts of the screen are hidden: there nothing is drawn.
    static void SetCoverFinder(void (*find)(std::vector<Rect>& covers));
};

} // namespace engine
