// How much the pictures may cost: the quality level, the fineness of the 3D world and the frame rate in use.
#pragma once
#include "engine/core/Component.h"

#include <string>

namespace game {

// Brought along by a scene so that the stored level is read in time. All state is the game's.
class QualityHelper final : public engine::Component {
public:
    static void Describe(engine::Describer<QualityHelper>& type) { type.Base<Component>(); }
    void WhenStarted() override { Initialise(); }

    static void Initialise();
    static bool IsInitialised() { return ms_initialised; }
    static int GetQualityLevel();
    // "<SETTINGS_QUALITY> = Medium"
    static std::string GetQualityDescription();
    // Kept for the next start.
    static void SetQualityLevel(int level);

    // The part of the screen's pixels, along each side, that the 3D world is drawn with. False when it stays as it was.
    static bool SetScreenScale(float scale);
    // Held between 30 and 60.
    static void SetTargetFrameRate(int framesPerSecond);

private:
    static inline bool ms_initialised = false;
    static inline float ms_screenScale = 1;
    static inline int ms_currentQuality = 0;
};

} // namespace game
