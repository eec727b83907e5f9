/*
 * Keeps the quality level in the preferences and passes level, render scale and frame rate on to
 * the engine. The stored level is read once, at the first need.
 */
#include "services/QualityHelper.h"

#include "engine/data/Preferences.h"
#include "engine/display/RenderQuality.h"
#include "engine/display/Window.h"

#include <algorithm>

namespace game {

namespace {
constexpr std::string_view kPreference = "SettingsQuality";
constexpr int kUsualLevel = 2;
} // namespace

void QualityHelper::Initialise() {
    // Only reads the level; the renderer is told in SetQualityLevel.
    if (!std::exchange(ms_initialised, true))
        ms_currentQuality = engine::Preferences::GetInt(kPreference, kUsualLevel);
}

int QualityHelper::GetQualityLevel() {
    Initialise();
    return ms_currentQuality;
}

std::string QualityHelper::GetQualityDescription() {
    const auto names = engine::RenderQuality::GetLevelNames();
    // A negative level becomes a huge size_t and so also ends as "Unknown".
    const size_t level = size_t(GetQualityLevel());
    return "<SETTINGS_QUALITY> = " + std::string(level < names.size() ? names[level] : "Unknown");
}

void QualityHelper::SetQualityLevel(int level) {
    Initialise();
    engine::Preferences::SetInt(kPreference, level);
    ms_currentQuality = level;
    engine::RenderQuality::SetLevel(level);
}

bool QualityHelper::SetScreenScale(float scale) {
    constexpr float kSmallestChange = 0.001f;
    // Compared with the last accepted scale, so tiny steps add up until they count: from 1, 1.0005
    // is ignored and 1.002 is taken.
    if (std::abs(scale - ms_screenScale) < kSmallestChange)
        return false;
    ms_screenScale = scale;
    engine::RenderQuality::SetRenderScale(scale);
    return true;
}

void QualityHelper::SetTargetFrameRate(int framesPerSecond) {
    engine::Window::SetFrameRate(std::clamp(framesPerSecond, 30, 60));
}

} // namespace game
