// Draws the outline of a glyph as distances to its edge: sharp at every size, and an outline is only another distance.
#pragma once
#include "engine/core/Maths.h"

#include <cstdint>
#include <span>

namespace engine {

struct DistanceField {
    // In ems. Farther out than this nothing can be drawn around a glyph, farther in all counts as filled.
    static constexpr float kOutside = 0.17f;
    static constexpr float kInside = 0.06f;
    static constexpr int kTexelsPerEm = 64;

    // What the field holds, 0..1, where the edge is that many ems away; negative distances lie inside.
    static constexpr float GetValue(float distance) { return Clamp01((kOutside - distance) / (kOutside + kInside)); }
};

struct OutlineLine {
    Vector2 from, to;
};

// Fills a rectangle of a picture of bytes. The lines are given in its texels, y up; together they form closed contours.
void DrawDistanceField(std::span<const OutlineLine> outline, int width, int height, uint8_t* pixels, int pixelsPerRow);

} // namespace engine
