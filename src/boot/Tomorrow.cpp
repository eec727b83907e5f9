#include "boot/Tomorrow.h"

#include "engine/canvas/InputScript.h"
#include "engine/core/Clock.h"

#include <atomic>

namespace game {

namespace {

// The clock of before, and the days that have been left out since.
class LaterTime final : public engine::TimeSource {
public:
    std::chrono::nanoseconds GetMonotonic() override { return m_source.GetMonotonic(); }
    engine::TimePoint GetUtcNow() override { return m_source.GetUtcNow() + m_ahead.load(); }
    std::chrono::seconds GetLocalOffset(engine::TimePoint utc) override { return m_source.GetLocalOffset(utc); }
    void PassDay() { m_ahead = m_ahead.load() + std::chrono::days(1); }

private:
    engine::TimeSource& m_source = engine::GetTimeSource();
    std::atomic<std::chrono::days> m_ahead;
};

engine::Routine PassDay() {
    static LaterTime time;
    engine::SetTimeSource(&time);
    time.PassDay();
    co_yield engine::NextFrame();
}

} // namespace

void RegisterTomorrow() {
    engine::InputScript::AddStep("tomorrow", &PassDay);
}

} // namespace game
