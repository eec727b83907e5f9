// Turns a text that has its place into triangles.
#pragma once
#include "engine/display/CanvasMesh.h"
#include "engine/text/TextLayout.h"

namespace engine {

struct TextMesh {
    // Four vertices that show a character, or its outline, shadow or line. Whoever bends a text moves them around the pivot.
    struct Quad {
        uint32_t character;
        uint32_t firstVertex;
        Vector2 pivot; // on the baseline, in the middle of the character
    };

    // Only the first visibleCharacters are drawn.
    static void Build(const TextLayout& layout, const TextStyle& style, const Colour& colour, size_t visibleCharacters,
                      CanvasMesh& mesh, std::vector<Quad>& quads);
};

} // namespace engine
