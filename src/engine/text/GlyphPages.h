// The pictures of all glyphs that were shown so far, of every font, drawn at their first use.
#pragma once
#include "engine/core/Maths.h"

#include <cstdint>

namespace engine {

class FontFace;
class Texture;

struct GlyphPicture {
    const Texture* page = nullptr; // none: nothing to see, as of a space
    Rect uv;
    Rect place; // in ems from the glyph's origin on the baseline, with the room that outlines need
};

// Stays where it is.
const GlyphPicture& GetGlyphPicture(const FontFace& face, uint32_t glyph);

// A rounded bar of a given thickness in ems, for lines under and through texts. Its middle may be stretched: the ends are as wide
// as the picture is high, half each.
const GlyphPicture& GetBarPicture();
constexpr float kBarThickness = 0.075f;

// Makes room for the first glyphs on another thread: somebody will write soon.
void PrepareGlyphPages();

} // namespace engine
