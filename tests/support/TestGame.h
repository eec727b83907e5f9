// A game without a window for tests: time moves only when the test says so, chance and the log are the test's.
#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Event.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"

#include <atomic>
#include <chrono>
#include <ctime>
#include <gtest/gtest.h>
#include <string>
#include <vector>

namespace test {

// What the test sets while workers read it.
template <class Value>
struct Shared : std::atomic<Value> {
    using std::atomic<Value>::atomic;
    using std::atomic<Value>::operator=;
    void operator+=(auto step) { *this = this->load() + step; }
    void operator-=(auto step) { *this = this->load() - step; }
};

// Stands still until it is set or moved on.
class ManualTime final : public engine::TimeSource {
public:
    std::chrono::nanoseconds GetMonotonic() override { return monotonic; }
    engine::TimePoint GetUtcNow() override { return utc; }
    std::chrono::seconds GetLocalOffset(engine::TimePoint) override { return localOffset; }
    void MoveOn(double seconds) {
        const auto step = std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(seconds));
        monotonic += step;
        utc += std::chrono::duration_cast<engine::TimePoint::duration>(step);
    }

    Shared<std::chrono::nanoseconds> monotonic{};
    Shared<engine::TimePoint> utc{std::chrono::sys_days{std::chrono::year{2024} / 5 / 15} + std::chrono::hours(12)};
    Shared<std::chrono::seconds> localOffset{};
};

// For loops that wait for worker threads, which take the time that they need however many frames pass. It lasts a minute of
// the loop's own work: on a machine that has much else to do, that is as much longer as the workers need.
class Patience {
public:
    explicit operator bool() const { return GetWork() < m_end; }

private:
    static std::chrono::seconds GetWork() {
        timespec work{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &work);
        return std::chrono::seconds(work.tv_sec);
    }
    std::chrono::seconds m_end = GetWork() + std::chrono::minutes(1);
};

// Fixture of tests that need objects, frames or the log. Everything is gone again after each test.
class Game : public testing::Test {
protected:
    Game();
    ~Game() override;

    // Runs frames of 1/60 s, or of the given length.
    void RunFrames(int count = 1, double seconds = 1.0 / 60);
    // Runs frames until that much time has passed.
    void RunSeconds(double seconds);

    // What was logged since the last call, one line each: "error: text".
    std::vector<std::string> TakeLog();
    // Fails the test at its end unless errors are taken with TakeLog.
    bool failOnErrors = true;

    ManualTime time;
};

} // namespace test
