/*
 * Searches for the highest render scale at which the game runs smoothly, and chooses between two
 * frame rate targets. While m_bEnabled is set and no scene is loading, EachFrame gathers frame
 * times; AutoAdjustQuality judges and clears them, narrows the bounds around m_screenScale and
 * lets AdjustQualityLevel apply and store the result. The frame rate follows from the bits in
 * m_energySaverStatus, which the user, the game's messages, input and the phone's power mode set
 * separately. Whoever changes a bit must have SetFrameRate run afterwards.
 */
#include "services/AdjustQualitySettings.h"

#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/data/Preferences.h"
#include "engine/display/GpuTimer.h"
#include "engine/display/Screen.h"
#include "framework/InstantMessageSystem.h"
#include "services/AndroidFunctionCaller.h"
#include "services/QualityHelper.h"
#include "services/SceneController.h"

#include <algorithm>

namespace game {

using engine::Bind;
using engine::Clock;
using engine::Preferences;

namespace {

bool IsPhoneSavingPower() {
    // The presence check comes first, so no Java call is made off Android.
    return AndroidPlatform::Get().IsPresent() &&
           AndroidFunctionCaller(kCustomClass).Call("IsPowerSaveMode", {kCurrentActivity}, false).GetBool();
}

constexpr std::string_view kScalePreference = "NewRenderQuality";
constexpr std::string_view kSaverPreference = "EnergySaver";

} // namespace

void CustomQualitySettings::Describe(engine::Describer<CustomQualitySettings>& type) {
    type.Field<&CustomQualitySettings::qualityLevel>("qualityLevel").Field<&CustomQualitySettings::screenScale>("screenScale");
}

// Long frames are cut to 0.2 s so that one hitch does not decide the verdict. With 30 frames of
// 0.016 s and one of 1 s the sum is 0.68 s, about 0.022 s a frame and not slow; uncut it would be
// 0.048 s.
void BasicFrameTimings::Sum::Add(float frame) {
    constexpr float kLongest = 0.2f;
    seconds += std::min(frame, kLongest);
    ++frames;
}

void AdvancedFrameTimings::Add(float frame) {
    milliseconds += frame;
    ++frames;
}

FrameVerdict AdvancedFrameTimings::Analyse() const {
    constexpr int kFewest = 60;
    // With 60 frames or fewer both answers stay false, which AutoAdjustQuality takes as no reason
    // to change.
    if (frames <= kFewest)
        return {};
    const float average = milliseconds / float(frames);
    // Averages from 14 to 25 ms are neither slow nor fast, so a scale that lands there is left
    // alone.
    return {.slow = average > 25, .fast = average < 14};
}

// Frames under the energy saver are judged by a looser limit and can only prove slowness, because
// their length follows a different frame rate target. Limits are multiplied by the frame count: 31
// normal frames are slow above 0.775 s and fast below 0.558 s. The two sums may disagree and set
// both answers, which AutoAdjustQuality treats like neither.
FrameVerdict BasicFrameTimings::Analyse() const {
    constexpr int kFewest = 30;
    FrameVerdict verdict;
    if (energySaver.frames > kFewest)
        verdict.slow = energySaver.seconds > 0.04f * float(energySaver.frames);
    if (nonEnergySaver.frames > kFewest) {
        verdict.slow |= nonEnergySaver.seconds > 0.025f * float(nonEnergySaver.frames);
        verdict.fast = nonEnergySaver.seconds < 0.018f * float(nonEnergySaver.frames);
    }
    return verdict;
}

void AdjustQualitySettings::Describe(engine::Describer<AdjustQualitySettings>& type) {
    type.Base<Component>()
        .Field<&AdjustQualitySettings::m_qualitySettings>("m_qualitySettings")
        .Field<&AdjustQualitySettings::m_energySaverTarget>("m_energySaverTarget")
        .Field<&AdjustQualitySettings::m_maxFrameTarget>("m_maxFrameTarget")
        .Action("UserToggleEnergySaver", &AdjustQualitySettings::UserToggleEnergySaver);
}

void AdjustQualitySettings::WhenStarted() {
    constexpr float kReach = 0.15f;
    QualityHelper::Initialise();
    const float stored = Preferences::GetFloat(kScalePreference, -1);
    // A missing preference comes back as -1 and fails this test, so the scale and bounds stay at
    // their defaults. A stored 0.8 narrows the search to between 0.65 and 0.95 at most.
    if (stored >= 0.5f && stored <= 1) {
        m_screenScale = stored;
        m_lowerBound = std::max(m_lowerBound, stored - kReach);
        m_upperBound = std::min(m_upperBound, stored + kReach);
    }
    // Must precede AdjustQualityLevel, which ends in SetFrameRate and reads the flags.
    SetFlag(ENERGY_SAVER_USER_DISABLE, Preferences::GetInt(kSaverPreference) == 0);
    // A step of 0 applies the scale without moving it.
    AdjustQualityLevel(0);
    InstantMessageSystem::AddListener(QUALITY_OVERRIDE_ENERGYSAVER_MESSAGE,
                                      Bind<&AdjustQualitySettings::OverrideEnergySaver>(this));
    InstantMessageSystem::AddListener(QUALITY_RESTORE_ENERGYSAVER_MESSAGE,
                                      Bind<&AdjustQualitySettings::RestoreEnergySaver>(this));
}

// The delegates must be bound as in WhenStarted to match, or the message system would go on
// calling a destroyed object.
void AdjustQualitySettings::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(QUALITY_OVERRIDE_ENERGYSAVER_MESSAGE,
                                         Bind<&AdjustQualitySettings::OverrideEnergySaver>(this));
    InstantMessageSystem::RemoveListener(QUALITY_RESTORE_ENERGYSAVER_MESSAGE,
                                         Bind<&AdjustQualitySettings::RestoreEnergySaver>(this));
}

void AdjustQualitySettings::EachFrame() {
    constexpr uint64_t kFramesBetweenLooks = 120;
    const SceneController* const scenes = SceneController::Instance();
    // Frames spent loading say nothing about the render scale and are not counted. Without a
    // SceneController nothing counts as loading.
    if (m_bEnabled && !(scenes && scenes->CurrentlyLoading()))
        WatchFrame();
    SetFlag(ENERGY_SAVER_INPUT_DISABLE, engine::Input::IsHeld());
    // Asking the phone means a call into Java, so it happens once in 120 frames, about every two
    // seconds at 60 frames a second.
    if (Clock::GetFrameCount() % kFramesBetweenLooks == 0)
        SetFlag(ENERGY_SAVER_LOW_POWER_ENABLE, IsPhoneSavingPower());
    SetFrameRate();
}

void AdjustQualitySettings::WatchFrame() {
    if (const float milliseconds = engine::GpuTimer::Take(); milliseconds > 0) {
        // The first real measurement switches AutoAdjustQuality to the graphics card's times from
        // then on. Basic times are still gathered alongside.
        m_supported = true;
        m_advancedFrameTimings.Add(milliseconds);
    }
    (IsEnergySaverEnabledNow() ? m_basicFrameTimings.energySaver : m_basicFrameTimings.nonEnergySaver)
        .Add(Clock::GetUnscaledDeltaTime());
}

void AdjustQualitySettings::SetFlag(int flag, bool on) {
    m_energySaverStatus = on ? m_energySaverStatus | flag : m_energySaverStatus & ~flag;
}

// One enable flag outweighs all disable flags. With no flag set at all the saver is on.
bool AdjustQualitySettings::IsEnergySaverEnabledNow() const {
    return m_energySaverStatus & ENERGY_SAVER_ENABLE_FLAGS || !(m_energySaverStatus & ENERGY_SAVER_DISABLE_FLAGS);
}

void AdjustQualitySettings::UserToggleEnergySaver() {
    // The flag takes the status from before the change, and the preference below takes the one
    // after it, so the order of the two lines matters.
    SetFlag(ENERGY_SAVER_USER_DISABLE, UserEnergySaverStatus());
    Preferences::SetInt(kSaverPreference, UserEnergySaverStatus());
    SetFrameRate();
}

bool AdjustQualitySettings::OverrideEnergySaver() {
    // This is a bit and not a counter: a single restore ends any number of overrides.
    SetFlag(ENERGY_SAVER_GAME_DISABLE, true);
    SetFrameRate();
    return true;
}

bool AdjustQualitySettings::RestoreEnergySaver() {
    SetFlag(ENERGY_SAVER_GAME_DISABLE, false);
    SetFrameRate();
    return true;
}

void AdjustQualitySettings::SetFrameRate() {
    const int target = IsEnergySaverEnabledNow() ? m_energySaverTarget : m_maxFrameTarget;
    // EachFrame comes here every frame; storing and comparing in one step passes on just the
    // changes.
    if (std::exchange(m_framerate, target) != target)
        QualityHelper::SetTargetFrameRate(target);
}

// Takes the first preset that reaches the scale, so the presets must be sorted by rising
// screenScale. With 0.6, 0.8 and 1, a scale of 0.7 picks 0.8. Beyond the largest the last one
// serves; null means there are none.
const CustomQualitySettings* AdjustQualitySettings::PickQualitySetting() const {
    for (const CustomQualitySettings& preset : m_qualitySettings)
        if (preset.screenScale >= m_screenScale)
            return &preset;
    return m_qualitySettings.empty() ? nullptr : &m_qualitySettings.back();
}

// Maps 0.5 to 1 onto the range from the smallest allowed scale to 1. The smallest is 35% of the
// width but at least 360 pixels: a width of 1440 gives 0.35, so 0.75 becomes 0.675, while a width
// of 720 gives 0.5 and 0.75 stays 0.75.
float AdjustQualitySettings::CalculateActualScale(float scale, float screenWidth) {
    const float smallest = std::max(0.35f * screenWidth, 360.f) / screenWidth;
    return engine::Lerp(smallest, 1.f, (scale - 0.5f) * 2);
}

// Halves the window in which the best scale lies.
void AdjustQualitySettings::AutoAdjustQuality() {
    constexpr float kCloseEnough = 0.05f;
    m_bEnabled = true;
    // Both sets of times are taken and reset, whichever is used, so a verdict covers just the
    // frames since the last call.
    const FrameVerdict byCard = std::exchange(m_advancedFrameTimings, {}).Analyse();
    const FrameVerdict byTime = std::exchange(m_basicFrameTimings, {}).Analyse();
    const FrameVerdict& verdict = m_supported ? byCard : byTime;
    // Once the window is narrower than 0.05 the search is over and the scale stays put.
    if (verdict.slow == verdict.fast || m_upperBound - m_lowerBound < kCloseEnough)
        return;
    (verdict.slow ? m_upperBound : m_lowerBound) = m_screenScale;
    // With bounds of 0.5 and 1 and a scale of 0.8, a slow verdict makes 0.8 the upper bound and
    // 0.65 the new scale. A fast one after that makes 0.65 the lower bound and moves to 0.725.
    m_screenScale = (m_screenScale + (verdict.slow ? m_lowerBound : m_upperBound)) / 2;
    AdjustQualityLevel(0);
}

void AdjustQualitySettings::AdjustQualityLevel(int step) {
    // A step is worth 0.1 and does not move the search bounds.
    m_screenScale = std::clamp(m_screenScale + float(step) * 0.1f, 0.5f, 1.f);
    if (const CustomQualitySettings* const preset = PickQualitySetting())
        QualityHelper::SetQualityLevel(int(preset->qualityLevel));
    m_actualScale = CalculateActualScale(m_screenScale, engine::Screen::GetSize().x);
    QualityHelper::SetScreenScale(m_actualScale);
    SetFrameRate();
    // Stores the scale before its mapping to the screen, since WhenStarted expects a value from
    // 0.5 to 1.
    if (m_bEnabled)
        Preferences::SetFloat(kScalePreference, m_screenScale);
}

} // namespace game
