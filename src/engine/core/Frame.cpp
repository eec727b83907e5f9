/*
 * Keeps the clocks in one global state and drives a frame from them. RunFrame moves the clocks on
 * first, so whatever it calls next already sees the new frame's game time, then goes through
 * steps, components and routines in a fixed order. Frame time is what the caller passes in; real
 * time comes from a replaceable source.
 */
#include "engine/core/Frame.h"

#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Routine.h"
#include "engine/core/Scene.h"
#include "engine/core/World.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <ctime>
#include <vector>

namespace engine {

namespace {

class SystemTime final : public TimeSource {
public:
    std::chrono::nanoseconds GetMonotonic() override { return std::chrono::steady_clock::now().time_since_epoch(); }
    TimePoint GetUtcNow() override { return std::chrono::system_clock::now(); }
    std::chrono::seconds GetLocalOffset(TimePoint utc) override {
        const std::time_t time = std::chrono::system_clock::to_time_t(utc);
        std::tm local{};
        localtime_r(&time, &local);
        return std::chrono::seconds(local.tm_gmtoff);
    }
};
SystemTime g_systemTime;
std::atomic<TimeSource*> g_timeSource = &g_systemTime;

struct State {
    double delta = 0;
    double unscaledDelta = 0;
    double gameTime = 0;
    double timeScale = 1;
    double fixedTime = 0; // game time that fixed steps have covered
    uint64_t frame = 0;
    bool inFixedStep = false;
    std::chrono::nanoseconds start = g_systemTime.GetMonotonic();
    // Indexed by FrameStep, so the size has to grow with that enum.
    std::array<std::vector<void (*)()>, 5> steps;
};
State g_state;

void RunSteps(FrameStep kind) {
    // Held by reference and walked by index: a step added meanwhile may move the vector's storage,
    // and still runs in this pass.
    const std::vector<void (*)()>& steps = g_state.steps[size_t(kind)];
    for (size_t i = 0; i < steps.size(); ++i) { // a step may add another
        try {
            steps[i]();
        } catch (...) {
            LogCurrentException("frame step");
        }
    }
}

// Catches up with game time in whole steps and leaves the rest for later frames. With a step of
// 0.02 and game time at 0.05, two steps run and fixedTime stops at 0.04. Meanwhile GetDeltaTime
// gives the fixed step, as the frame's delta is swapped out and put back at the end.
void RunFixedSteps() {
    const double frameDelta = std::exchange(g_state.delta, Clock::kFixedStep);
    g_state.inFixedStep = true;
    // The tiny allowance keeps rounding in the sums from delaying a step that is just due.
    while (g_state.fixedTime + Clock::kFixedStep <= g_state.gameTime + 1e-9) {
        g_state.fixedTime += Clock::kFixedStep;
        World::CallEach(World::List::FixedStep);
        RunSteps(FrameStep::AfterFixedStep);
    }
    g_state.inFixedStep = false;
    g_state.delta = frameDelta;
}

} // namespace

float Clock::GetDeltaTime() {
    return float(g_state.delta);
}
float Clock::GetUnscaledDeltaTime() {
    return float(g_state.unscaledDelta);
}
double Clock::GetGameTime() {
    return g_state.gameTime;
}
double Clock::GetRealTime() {
    return std::chrono::duration<double>(GetTimeSource().GetMonotonic() - g_state.start).count();
}
uint64_t Clock::GetFrameCount() {
    return g_state.frame;
}
bool Clock::IsInFixedStep() {
    return g_state.inFixedStep;
}
void Clock::SetTimeScale(float scale) {
    // A negative scale counts as 0, which halts game time and so the fixed steps, but not the
    // unscaled delta. Takes effect from the next RunFrame.
    g_state.timeScale = std::max(0.f, scale);
}

TimeSource& GetTimeSource() {
    return *g_timeSource;
}
void SetTimeSource(TimeSource* source) {
    // The source is not owned and must outlive its use. Real time starts again from 0, since
    // readings of two sources can't be compared.
    g_timeSource = source ? source : &g_systemTime;
    g_state.start = GetTimeSource().GetMonotonic();
}

void AddFrameStep(FrameStep kind, void (*step)()) {
    std::vector<void (*)()>& steps = g_state.steps[size_t(kind)];
    if (std::find(steps.begin(), steps.end(), step) == steps.end())
        steps.push_back(step);
}

void RunFrame(double seconds) {
    ++g_state.frame;
    // Negative time becomes 0, and a long stall is cut short so that it can't call for a flood of
    // fixed steps.
    g_state.unscaledDelta = std::clamp(seconds, 0.0, double(Clock::kLongestFrame));
    g_state.delta = g_state.unscaledDelta * g_state.timeScale;
    g_state.gameTime += g_state.delta;

    Application::RaiseNotices();
    RunSteps(FrameStep::Input);
    World::StartNewComponents();
    RunFixedSteps();
    World::CallEach(World::List::Frame);
    RoutineScheduler::Step(Wait::Kind::NextFrame);
    RunSteps(FrameStep::Animators);
    World::CallEach(World::List::LateFrame);
    RunSteps(FrameStep::Layout);
    RunSteps(FrameStep::Draw);
    RoutineScheduler::Step(Wait::Kind::EndOfFrame);
    World::DestroyDoomed();
    World::FreeDestroyed();
}

void DestroyEverything() {
    // Takes the front anew each time, relying on Unload to shorten the list.
    while (!Scene::GetAll().empty())
        Scene::GetAll().front()->Unload();
    Scene::GetPersistent().Unload();
    Scene::GetTemplates().Unload();
    World::DestroyDoomed();
    World::FreeDestroyed();
    Application::Reset();
}

} // namespace engine
