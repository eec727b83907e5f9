// Feeds what canvases show to the batcher.
#pragma once
#include "engine/core/Maths.h"

#include <vector>

namespace engine {

class Batcher;
class Camera;
class Canvas;
class CanvasMesh;
class Graphic;

class CanvasRenderer {
public:
    // The overlay canvases, on top of everything drawn so far: a step of every frame.
    static void DrawOverlays();
    // Those that stand in the world, as a camera sees them. The matrix takes places in the world to the camera's target.
    static void DrawInWorld(const Camera& camera, const Matrix4& view);
    // The larger parts of the screen that the overlays hide, such as the paper that a page of the menu lies on.
    static void FindCovers(std::vector<Rect>& covers);

private:
    // A large picture that nothing is seen through, such as a popup's panel, and what it hides of the screen.
    struct Cover {
        const Graphic* graphic = nullptr;
        Rect area;
        // Whether nothing is seen of that. It is still read from its file: it may be seen in the next frame.
        bool Hides(const CanvasMesh& mesh, const Matrix4& place) const;
    };
    // Takes the largest one of the canvas if that is larger.
    static void FindCover(Canvas& canvas, const Matrix4* fromWorld, Cover& cover);
    // Those that let nothing shine through, unless their sprite does. They stand upright where the batcher works.
    template <class Visitor>
    static void VisitOpaqueImages(Canvas& canvas, const Matrix4* fromWorld, Visitor&& visit);
    static void AddMask(Batcher& batcher, Graphic& graphic, const Matrix4& place);
    // Those whose material has this order. Returns the next higher one that it met. The matrix takes places in the world to where
    // the batcher works: none when it works in the world.
    // What lies wholly behind the cover is left out.
    static int AddGraphics(Batcher& batcher, Canvas& canvas, int order, Cover& cover, const Matrix4* fromWorld = nullptr);
};

} // namespace engine
