// A mark painted on the skin: makeup, or what an outfit or shoes bring.
#pragma once
#include "engine/core/Describe.h"

#include <string>
#include <vector>

namespace game {

struct MakeupPatch {
    struct ColourTint {
        static void Describe(engine::Describer<ColourTint>& type);

        engine::Colour m_colour{1, 1, 1, 1};
        float m_tintInfluence = 0; // 0: the skin's tint shows through the colour, 1: it does not
    };
    static void Describe(engine::Describer<MakeupPatch>& type);

    std::string m_texture;
    int32_t m_x = 0; // where the picture's lower left pixel comes to lie
    int32_t m_y = 0;
    bool m_rgb = true; // red, green and blue are masks, each for a colour of its own; else the picture is tinted by the first
    std::vector<ColourTint> m_colourStrengths;
    float m_strength = 0;
    bool m_flipH = false;
    float m_glitterThreshold = 0; // pixels glitter where their alpha is above 1 minus this
};

} // namespace game
