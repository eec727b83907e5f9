// Fits the cost of the pictures to the device: it watches how long frames take, and behind each loading screen goes a step
// towards the finest picture that the device can draw in time.
#pragma once
#include "engine/core/Component.h"

#include <vector>

namespace game {

enum class CustomQualityLevels { VeryLow, Low, Medium, High, VeryHigh, Ultra };

struct CustomQualitySettings {
    CustomQualityLevels qualityLevel = CustomQualityLevels::Medium;
    float screenScale = 1; // up to which this one is used

    static void Describe(engine::Describer<CustomQualitySettings>& type);
};

// What the frames since the last look say. Too few say nothing.
struct FrameVerdict {
    bool slow = false;
    bool fast = false;
};

// How long the graphics card worked on them, on devices that tell. It counts more: a display holds fast frames back.
struct AdvancedFrameTimings {
    float milliseconds = 0;
    int frames = 0;

    void Add(float frame);
    FrameVerdict Analyse() const;
};

// How long they took.
struct BasicFrameTimings {
    struct Sum {
        float seconds = 0;
        int frames = 0;
        void Add(float frame);
    };
    Sum energySaver;
    Sum nonEnergySaver;

    FrameVerdict Analyse() const;
};

class AdjustQualitySettings final : public engine::Component {
public:
    // Messages around what needs the full frame rate whatever the player chose.
    static constexpr std::string_view QUALITY_OVERRIDE_ENERGYSAVER_MESSAGE = "QUALITY_OVERRIDE_ENERGYSAVER";
    static constexpr std::string_view QUALITY_RESTORE_ENERGYSAVER_MESSAGE = "QUALITY_RESTORE_ENERGYSAVER";

    static void Describe(engine::Describer<AdjustQualitySettings>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;
    void EachFrame() override;

    // Looks at the frames since the last time and goes a step if that helps.
    void AutoAdjustQuality();
    // Steps are tenths of the scale.
    void AdjustQualityLevel(int step);

    bool IsEnergySaverEnabledNow() const;
    bool UserEnergySaverStatus() const { return !(m_energySaverStatus & ENERGY_SAVER_USER_DISABLE); }
    void UserToggleEnergySaver();
    bool OverrideEnergySaver();
    bool RestoreEnergySaver();

    // Of the search, for the developers' overlay.
    static float GetLowerBound() { return m_lowerBound; }
    static float GetUpperBound() { return m_upperBound; }
    static float GetScreenScale() { return m_screenScale; }
    static float GetActualScale() { return m_actualScale; }
    // At least 360 pixels and 35 % of the width stay.
    static float CalculateActualScale(float scale, float screenWidth);

private:
    static constexpr int ENERGY_SAVER_USER_DISABLE = 1;
    static constexpr int ENERGY_SAVER_INPUT_DISABLE = 2;
    static constexpr int ENERGY_SAVER_GAME_DISABLE = 4;
    static constexpr int ENERGY_SAVER_LOW_POWER_ENABLE = 256;
    static constexpr int ENERGY_SAVER_DISABLE_FLAGS = 255;
    static constexpr int ENERGY_SAVER_ENABLE_FLAGS = 65280;

    void WatchFrame();
    void SetFlag(int flag, bool on);
    void SetFrameRate();
    const CustomQualitySettings* PickQualitySetting() const;

    std::vector<CustomQualitySettings> m_qualitySettings; // the coarsest first
    int m_energySaverTarget = 30;                         // frames a second
    int m_maxFrameTarget = 60;

    int m_framerate = 0;
    bool m_bEnabled = false; // frames are watched
    int m_energySaverStatus = 0;
    AdvancedFrameTimings m_advancedFrameTimings;
    BasicFrameTimings m_basicFrameTimings;
    bool m_supported = false; // the device tells what the card does
    static inline float m_screenScale = 0.75f;
    static inline float m_actualScale = 1;
    static inline float m_lowerBound = 0.45f;
    static inline float m_upperBound = 1.05f;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::CustomQualityLevels> {
    static constexpr EnumerationValue values[] = {{"VeryLow", 0}, {"Low", 1},      {"Medium", 2},
                                                  {"High", 3},    {"VeryHigh", 4}, {"Ultra", 5}};
};
