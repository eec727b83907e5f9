// Every clock of the game. Tests put their own source behind them and move time by frames.
#pragma once
#include <algorithm>
#include <chrono>
#include <cstdint>

namespace engine {

// Game time moves on once a frame and obeys the time scale; real time runs on by itself.
struct Clock {
    static constexpr float kFixedStep = 0.02f;  // seconds of a fixed step
    static constexpr float kLongestFrame = 0.1f; // a frame never counts as more game time

    static float GetDeltaTime();         // game seconds of this frame; inside a fixed step, the step's
    static float GetUnscaledDeltaTime(); // seconds of this frame
    static double GetGameTime();         // game seconds since the start
    static double GetRealTime();         // seconds since the start, also while the game is paused
    static uint64_t GetFrameCount();
    static bool IsInFixedStep();

    static void SetTimeScale(float scale);
};

using TimePoint = std::chrono::system_clock::time_point;

// Where real time and the calendar come from.
class TimeSource {
public:
    virtual ~TimeSource() = default;
    virtual std::chrono::nanoseconds GetMonotonic() = 0;
    virtual TimePoint GetUtcNow() = 0;
    // How far local time is ahead of UTC at that moment.
    virtual std::chrono::seconds GetLocalOffset(TimePoint utc) = 0;
};
TimeSource& GetTimeSource();
// None sets the machine's own clocks back. The source must outlive its use.
void SetTimeSource(TimeSource* source);

inline TimePoint GetUtcNow() { return GetTimeSource().GetUtcNow(); }

// Now, as both clocks know it: one may stand still while the device sleeps, and the player can set the other one back.
class Moment {
public:
    TimePoint GetUtc() const { return m_utc; }
    // The larger of what the two say.
    std::chrono::nanoseconds GetAge() const {
        return std::max<std::chrono::nanoseconds>(GetUtcNow() - m_utc, GetTimeSource().GetMonotonic() - m_monotonic);
    }

private:
    TimePoint m_utc = GetUtcNow();
    std::chrono::nanoseconds m_monotonic = GetTimeSource().GetMonotonic();
};

} // namespace engine
