/*
 * Keeps the level and render scale in globals, clamped when set so that the getters needn't check
 * them.
 */
#include "engine/display/RenderQuality.h"

#include "engine/display/Screen.h"

#include <algorithm>
#include <array>

namespace engine {

namespace {

constexpr std::array<std::string_view, 6> kLevels = {"VeryLow", "Low", "Medium", "High", "VeryHigh", "Ultra"};
// By the same index as kLevels: level 2, "Medium", has 4 samples.
constexpr std::array<int, 6> kSamples = {1, 2, 4, 4, 4, 8};

int g_level = 2;
float g_renderScale = 1;

} // namespace

std::span<const std::string_view> RenderQuality::GetLevelNames() {
    return kLevels;
}
int RenderQuality::GetLevel() {
    return g_level;
}
void RenderQuality::SetLevel(int level) {
    g_level = std::clamp(level, 0, int(kLevels.size()) - 1);
}
int RenderQuality::GetSampleCount() {
    return kSamples[size_t(g_level)];
}

float RenderQuality::GetRenderScale() {
    constexpr float kWidest = 800; // pixels: on a phone more of them cost battery and aren't seen
    // At 1600 pixels wide at most 800 / 1600 = 0.5. The max avoids dividing by a width of 0.
    return std::min(g_renderScale, kWidest / std::max(Screen::GetSize().x, 1.f));
}
void RenderQuality::SetRenderScale(float scale) {
    g_renderScale = std::clamp(scale, 0.1f, 1.f);
}

} // namespace engine
