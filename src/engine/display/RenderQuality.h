// How fine the pictures are, for devices of every speed.
#pragma once
#include <span>
#include <string_view>

namespace engine {

struct RenderQuality {
    // From "VeryLow" to "Ultra".
    static std::span<const std::string_view> GetLevelNames();
    static int GetLevel();
    // What textures are drawn with that were made before stays as it is.
    static void SetLevel(int level);
    // How many samples smooth the edges of the 3D world.
    static int GetSampleCount();

    // The 3D world on the screen is drawn with that part of the screen's pixels along each side, and stretched. The UI stays
    // sharp. On wide screens it is less than what was set.
    static float GetRenderScale();
    static void SetRenderScale(float scale);
};

} // namespace engine
