/*
 * Runs coroutines step by step, by hand through Routine::Advance or in the scheduler on behalf of
 * a component. Start lists a routine and runs it to its first wait; Step later resumes the listed
 * ones whose wait is over and then erases those that have ended. A yielded routine goes on top of
 * the stack in Running and runs to its end before the one below continues. Stopping may happen
 * while a routine runs, so its frames are let go only once it has returned, and entries leave the
 * list only at the end of the outermost Step.
 */
#include "engine/core/Routine.h"

#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"

#include <array>
#include <cassert>
#include <vector>

namespace engine {

namespace {

using Promise = Routine::promise_type;

std::coroutine_handle<Promise> HandleOf(Promise& promise) {
    return std::coroutine_handle<Promise>::from_promise(promise);
}

// Frames of routines come and go all the time: free ones are kept by size.
class FramePool {
public:
    // Sizes are rounded up to steps of 64: 100 bytes give index 2, a block of 128. Frames above
    // 1984 bytes bypass the lists, and Give must get the same size to find the same list.
    void* Take(size_t size) {
        const size_t index = (size + kStep - 1) / kStep;
        if (index >= m_free.size())
            return ::operator new(size);
        if (m_free[index].empty())
            return ::operator new(index* kStep);
        void* memory = m_free[index].back();
        m_free[index].pop_back();
        return memory;
    }
    void Give(void* memory, size_t size) {
        const size_t index = (size + kStep - 1) / kStep;
        if (index >= m_free.size() || m_free[index].size() >= kMostKept)
            return ::operator delete(memory);
        m_free[index].push_back(memory);
    }

private:
    static constexpr size_t kStep = 64;
    static constexpr size_t kMostKept = 64;
    std::array<std::vector<void*>, 32> m_free;
};
FramePool& Frames() {
    static auto* pool = new FramePool;
    return *pool;
}

} // namespace

Promise::~promise_type() {
    if (owner)
        RoutineScheduler::CountFunction(*owner, -1);
}
// Counted here and taken off in ~promise_type, so the count covers the frame's whole life, started
// or not.
SceneObject* Promise::HoldObjectOf(const Component& component) {
    RoutineScheduler::CountFunction(component.GetObject(), 1);
    return &component.GetObject();
}

void* Promise::operator new(size_t size) {
    return Frames().Take(size);
}
void Promise::operator delete(void* memory, size_t size) {
    Frames().Give(memory, size);
}

Routine::Routine(const Routine& other) : m_promise(other.m_promise) {
    if (m_promise)
        ++m_promise->references;
}

Routine::~Routine() {
    // A frame that is running is never destroyed under itself: Advance holds a reference meanwhile.
    if (m_promise && --m_promise->references == 0)
        HandleOf(*m_promise).destroy();
}

bool Routine::Advance() const {
    if (HasEnded())
        return false;
    assert(!m_promise->running && "A routine can't advance itself");
    const Routine keep = *this;
    Promise& promise = *keep.m_promise;
    // Drops the wait that is over, along with its operation or nested routine, so a function that
    // ends without another yield reads as "next frame".
    promise.current = {};
    promise.running = true;
    HandleOf(promise).resume();
    promise.running = false;
    // unhandled_exception kept it; by now the function is at its final suspend, so HasEnded is
    // true when the caller catches this.
    if (promise.exception)
        std::rethrow_exception(std::exchange(promise.exception, nullptr));
    return !HandleOf(promise).done();
}

const Wait& Routine::GetCurrent() const {
    static const Wait nothing;
    return m_promise ? m_promise->current : nothing;
}

bool Routine::HasEnded() const {
    return !m_promise || HandleOf(*m_promise).done();
}

struct RoutineHandle::Running {
    Ref<Component> host;
    SceneObject* object;        // as long as the host exists
    std::vector<Routine> stack; // the last one runs, each other waits for the next
    double due = 0;
    uint64_t waitsSince = 0; // number of the scheduler's step
    uint64_t frame = 0;
    bool stepping = false;
    bool stopped = false;

    bool IsReady(Wait::Kind moment, uint64_t step) const {
        const Wait& wait = stack.back().GetCurrent();
        if (moment != Wait::Kind::NextFrame)
            return wait.kind == moment && waitsSince < step;
        // At most one resumption per frame for these kinds, even where Step runs twice or the time
        // is already due.
        if (frame == Clock::GetFrameCount())
            return false;
        switch (wait.kind) {
        case Wait::Kind::NextFrame:
            return true;
        case Wait::Kind::Seconds:
            return Clock::GetGameTime() >= due;
        case Wait::Kind::RealSeconds:
            return Clock::GetRealTime() >= due;
        case Wait::Kind::Operation:
            return !wait.operation || wait.operation->IsDone();
        default:
            return false;
        }
    }

    // Runs until the innermost routine waits for something, or everything has ended.
    void Resume(uint64_t step) {
        stepping = true;
        while (!stopped && !stack.empty()) {
            const Routine top = stack.back();
            bool goesOn = false;
            try {
                goesOn = top.Advance();
            } catch (...) {
                LogCurrentException(GetHostName() + "routine");
                stopped = true;
                break;
            }
            if (stopped)
                break;
            if (!goesOn) {
                stack.pop_back();
                continue;
            }
            const Wait& wait = top.GetCurrent();
            if (wait.kind == Wait::Kind::Routine) {
                // An empty or finished routine is no wait at all: the loop goes straight on with
                // the one that yielded it.
                if (!wait.routine.HasEnded())
                    stack.push_back(wait.routine);
                continue;
            }
            // Seconds(1) at game time 12.5 is due at 13.5. Other kinds get a value too, which
            // IsReady doesn't read.
            due = wait.seconds + (wait.kind == Wait::Kind::RealSeconds ? Clock::GetRealTime() : Clock::GetGameTime());
            waitsSince = step;
            frame = Clock::GetFrameCount();
            break;
        }
        stepping = false;
        if (stopped)
            CleanUp();
    }

    void Stop() {
        stopped = true;
        // While it steps, its frames are in use on the call stack; Resume cleans up once Advance
        // has returned.
        if (!stepping)
            CleanUp();
    }

    // Innermost first, as the functions would have returned.
    void CleanUp() {
        while (!stack.empty())
            stack.pop_back();
    }

    bool HasEnded() const { return stopped || stack.empty(); }

    std::string GetHostName() const {
        const Component* component = host.Get();
        return component ? component->GetPath() + ": " : "";
    }
};

namespace {
// A template because RoutineHandle::Running is private: RoutineScheduler, a friend, passes it in
// where this namespace couldn't name it.
template <class RunningRoutine>
struct Scheduler {
    std::vector<std::shared_ptr<RunningRoutine>> running;
    uint64_t step = 1;
    int depth = 0;
};
template <class RunningRoutine>
Scheduler<RunningRoutine>& TheScheduler() {
    static auto* scheduler = new Scheduler<RunningRoutine>;
    return *scheduler;
}
} // namespace

class RoutineHandle::End final : public AsyncOperation {
public:
    explicit End(RoutineHandle handle) : m_handle(std::move(handle)) {}
    bool IsDone() const override { return !m_handle.IsRunning(); }

private:
    RoutineHandle m_handle;
};

void RoutineHandle::Stop() const {
    if (const auto running = m_running.lock())
        running->Stop();
}

bool RoutineHandle::IsRunning() const {
    const auto running = m_running.lock();
    return running && !running->HasEnded() && running->host;
}

RoutineHandle::operator Wait() const {
    return Wait(std::make_shared<End>(*this));
}

RoutineHandle RoutineScheduler::Start(Component& host, Routine routine) {
    if (!routine)
        return {};
    if (!host.Exists() || !host.GetObject().IsActiveInHierarchy()) {
        LogError("A routine can't start on the inactive object \"" + host.GetObject().GetName() + "\"");
        return {};
    }
    auto& scheduler = TheScheduler<RoutineHandle::Running>();
    auto running = std::make_shared<RoutineHandle::Running>();
    running->host = &host;
    running->object = &host.GetObject();
    running->stack.push_back(std::move(routine));
    // Listed and counted before the first step, so that a StopAll from inside that step finds it.
    scheduler.running.push_back(running);
    ++running->object->m_routineCount;
    running->Resume(scheduler.step);
    return RoutineHandle(running);
}

void RoutineScheduler::StopAll(const Component& host) {
    // Only erasing in Step lowers the count, so zero means that nothing here is listed.
    if (!host.GetObject().m_routineCount)
        return;
    auto& running = TheScheduler<RoutineHandle::Running>().running;
    // By index and with a copied pointer: clean-up may start routines and move the list.
    for (size_t i = 0; i < running.size(); ++i)
        if (const auto one = running[i]; one->host.GetId() == host.GetId())
            one->Stop();
}

void RoutineScheduler::StopAll(const SceneObject& object) {
    if (!object.m_routineCount)
        return;
    auto& running = TheScheduler<RoutineHandle::Running>().running;
    for (size_t i = 0; i < running.size(); ++i)
        if (const auto one = running[i]; one->object == &object)
            one->Stop();
}

void RoutineScheduler::Step(Wait::Kind moment) {
    auto& scheduler = TheScheduler<RoutineHandle::Running>();
    const uint64_t step = ++scheduler.step;
    ++scheduler.depth;
    // The count is fixed first: routines started meanwhile have already run up to their first
    // wait.
    for (size_t i = 0, count = scheduler.running.size(); i < count; ++i) {
        RoutineHandle::Running& running = *scheduler.running[i];
        if (running.HasEnded() || !running.IsReady(moment, step))
            continue;
        const auto keep = scheduler.running[i]; // the list may move while it runs
        keep->Resume(step);
    }
    // A routine may call Step itself; erasing in the inner call would shift the indexes of the
    // outer loop.
    if (--scheduler.depth)
        return;
    std::erase_if(scheduler.running, [](const auto& running) {
        // One that is stepping may have called this Step from its first run in Start, where depth
        // is still 0.
        if (!running->HasEnded() || running->stepping)
            return false;
        if (running->object)
            --running->object->m_routineCount;
        return true;
    });
}

void RoutineScheduler::Forget(const SceneObject& object) {
    for (const auto& running : TheScheduler<RoutineHandle::Running>().running) {
        if (running->object != &object)
            continue;
        running->Stop();
        // The entry stays listed until a Step erases it, which would otherwise write to the count
        // of a freed object.
        running->object = nullptr;
    }
}

void RoutineScheduler::CountFunction(SceneObject& object, int change) {
    object.m_functionCount += uint32_t(change);
}

} // namespace engine
