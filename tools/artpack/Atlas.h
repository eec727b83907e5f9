// Puts sprites side by side on one page.
#pragma once
#include "Bitmap.h"

#include <string>
#include <vector>

struct PaintedSprite {
    std::string name;
    Bitmap picture;
    bool isWhole = false; // its transparent rim stays: the picture is stretched or repeated
    // What filters find beyond its edges: nothing, more of the same because neighbours join there, or its other side.
    enum class Beyond { Nothing, Same, OtherSide };
    Beyond across = Beyond::Nothing;
    Beyond upAndDown = Beyond::Nothing;
    Bitmap::Bounds part{}; // of the picture, what the page holds
    int x = 0, y = 0;      // where on the page
};

// Finds a place for each sprite. Gives an empty page when they don't fit on one of 2048 pixels a side.
engine::Picture MakePage(std::vector<PaintedSprite>& sprites);
engine::Picture MakePageOfOne(PaintedSprite& sprite);
