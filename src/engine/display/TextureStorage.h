// What all pictures need on their way to the graphics card.
#pragma once
#include <cstddef>
#include <cstdint>

namespace engine {

class Texture;

// For the bound texture: room for its pixels, and how they are read. Of a smaller copy, each side is divided by that.
void MakeTextureStorage(const Texture& texture, int divisor = 1);
// Of pixels with four channels. The two may be the same.
void MultiplyByAlpha(const uint8_t* from, uint8_t* to, size_t pixelCount);

} // namespace engine
