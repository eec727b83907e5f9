// Colours as designers write them, made for displays, and as light adds up in shaders of the 3D world.
#pragma once
#include "engine/core/Maths.h"

namespace engine {

inline Colour ToLinear(const Colour& display) {
    const auto convert = [](float value) {
        return value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
    };
    return {convert(display.r), convert(display.g), convert(display.b), display.a};
}

} // namespace engine
