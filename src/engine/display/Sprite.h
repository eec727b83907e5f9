// A named picture of the UI: a part of an atlas page. Its size is known without a screen.
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Maths.h"
#include "engine/display/Texture.h"

namespace engine {

class Sprite {
public:
    Asset<Texture> texture;
    Rect uv{0, 0, 1, 1};         // in the texture, 0..1, y up
    Vector2 size{0, 0};          // in canvas units, transparent rim included
    Rect trim{0, 0, 0, 0};       // the part of `size` that the atlas holds
    Vector4 slices{0, 0, 0, 0};  // left, bottom, right, top: corners that keep their size when the picture is stretched
    Rect solid{0, 0, 0, 0};      // the part of `size` that nothing is seen through
    Vector4 corners{0, 0, 0, 0}; // how much is empty at those of `trim`, from the lower left one on around by the upper left one
    bool isHollow = false;       // nothing is seen between the slices
    bool tiles = false;          // edges and middle are not stretched but repeated, a whole number of times
};

} // namespace engine
