// Feeds what canvases show to the batcher.
#pragma once

namespace engine {

class Batcher;
class Canvas;
class Graphic;

class CanvasRenderer {
public:
    // The overlay canvases, on top of everything drawn so far: a step of every frame.
    static void DrawOverlays();

private:
    static void AddMask(Batcher& batcher, Graphic& graphic);
    // Those whose material has this order. Returns the next higher one that it met.
    static int AddGraphics(Batcher& batcher, Canvas& canvas, int order);
};

} // namespace engine
