/*
 * Moves the calendar of a running game a day ahead by putting a time source of its own over the
 * present one. Each step adds one more day.
 */
#include "boot/Tomorrow.h"

#include "engine/canvas/InputScript.h"
#include "engine/core/Clock.h"

#include <atomic>

namespace game {

namespace {

// The clock of before, and the days that have been left out since.
class LaterTime final : public engine::TimeSource {
public:
    // The monotonic time is passed on unchanged, so a skipped day does not reach what is measured
    // with it.
    std::chrono::nanoseconds GetMonotonic() override { return m_source->GetMonotonic(); }
    engine::TimePoint GetUtcNow() override { return m_source->GetUtcNow() + m_ahead.load(); }
    std::chrono::seconds GetLocalOffset(engine::TimePoint utc) override { return m_source->GetLocalOffset(utc); }
    void PassDay() {
        // Installed once, because wrapping itself would make GetUtcNow call itself without end.
        // After another source has taken over, the count starts again from zero.
        if (&engine::GetTimeSource() != this) {
            m_source = &engine::GetTimeSource();
            m_ahead = std::chrono::days(0);
            engine::SetTimeSource(this);
        }
        m_ahead = m_ahead.load() + std::chrono::days(1);
    }

private:
    engine::TimeSource* m_source = nullptr;
    std::atomic<std::chrono::days> m_ahead;
};

engine::Routine PassDay() {
    static LaterTime time;
    time.PassDay();
    co_yield engine::NextFrame();
}

} // namespace

void RegisterTomorrow() {
    engine::InputScript::AddStep("tomorrow", &PassDay);
}

} // namespace game
