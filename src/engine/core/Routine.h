// Long operations as resumable functions:
//
//     engine::Routine Countdown::Run() {
//         co_yield Show();               // another routine, to its end
//         while (m_left > 0) {
//             --m_left;
//             co_yield engine::Seconds(1);
//         }
//     }
//
// What a routine yields is a plain value, so that code may also step a routine by hand and decide by what it waits for.
// Take parameters by value: the caller's are gone when the routine goes on.
#pragma once
#include "engine/core/Object.h"

#include <concepts>
#include <coroutine>
#include <exception>
#include <memory>
#include <utility>

namespace engine {

class Component;
class SceneObject;

// Something that goes on by itself: a scene load, a download. Routines wait for it.
class AsyncOperation {
public:
    virtual ~AsyncOperation() = default;
    virtual bool IsDone() const = 0;
    virtual float GetProgress() const { return IsDone() ? 1 : 0; }
};

struct Wait;

// A counted handle of one resumable function. It does nothing until it is advanced or started on a component.
class Routine {
public:
    struct promise_type;

    Routine() = default;
    Routine(const Routine& other);
    Routine(Routine&& other) noexcept : m_promise(std::exchange(other.m_promise, nullptr)) {}
    Routine& operator=(Routine other) noexcept {
        std::swap(m_promise, other.m_promise);
        return *this;
    }
    ~Routine();

    explicit operator bool() const { return m_promise; }
    bool operator==(const Routine& other) const = default;

    // Runs up to the next wait: true while there is more to come. What the function throws reaches the caller, and it has then ended.
    bool Advance() const;
    // What the function waits for since the last step; "next frame" before the first step and after the end.
    const Wait& GetCurrent() const;
    bool HasEnded() const;

private:
    explicit Routine(promise_type* promise) : m_promise(promise) {}
    promise_type* m_promise = nullptr;
};

// What a routine waits for.
struct Wait {
    enum class Kind { NextFrame, EndOfFrame, Seconds, RealSeconds, Operation, Routine };

    Kind kind = Kind::NextFrame;
    double seconds = 0;
    std::shared_ptr<const AsyncOperation> operation;
    engine::Routine routine;

    Wait() = default;
    Wait(Kind kind_, double seconds_ = 0) : kind(kind_), seconds(seconds_) {}
    template <std::derived_from<AsyncOperation> Operation>
    Wait(std::shared_ptr<Operation> awaited) : kind(Kind::Operation), operation(std::move(awaited)) {}
    Wait(engine::Routine nested) : kind(Kind::Routine), routine(std::move(nested)) {}
};

inline Wait NextFrame() { return Wait::Kind::NextFrame; }
inline Wait EndOfFrame() { return Wait::Kind::EndOfFrame; } // after the frame is drawn
inline Wait Seconds(double seconds) { return {Wait::Kind::Seconds, seconds}; } // of game time
inline Wait RealSeconds(double seconds) { return {Wait::Kind::RealSeconds, seconds}; }

struct Routine::promise_type {
    promise_type() = default;
    // A component's own function: the component stays in memory until it has ended, also when it runs on another one.
    template <class... Args>
    explicit promise_type(const Component& self, const Args&...) : owner(HoldObjectOf(self)) {}
    promise_type(const promise_type&) = delete;
    promise_type& operator=(const promise_type&) = delete;
    ~promise_type();

    Wait current;
    std::exception_ptr exception;
    SceneObject* owner = nullptr;
    uint32_t references = 0;
    bool running = false;

    Routine get_return_object() {
        ++references;
        return Routine(this);
    }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    std::suspend_always yield_value(Wait wait) {
        current = std::move(wait);
        return {};
    }
    void return_void() {}
    void unhandled_exception() { exception = std::current_exception(); }

    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);

private:
    static SceneObject* HoldObjectOf(const Component& component);
};

// A routine started on a component: see Component::StartRoutine.
class RoutineHandle {
public:
    RoutineHandle() = default;
    // Ends it, and the routines it waits for. Their clean-up runs, at the latest when the step that is running now ends.
    void Stop() const;
    bool IsRunning() const;

    // For another routine that waits for its end.
    operator Wait() const;

private:
    friend struct RoutineScheduler;
    struct Running;
    class End;
    explicit RoutineHandle(std::weak_ptr<Running> running) : m_running(std::move(running)) {}
    std::weak_ptr<Running> m_running;
};

// The engine's side of running routines.
struct RoutineScheduler {
    // Runs the first step at once.
    static RoutineHandle Start(Component& host, Routine routine);
    static void StopAll(const Component& host);
    static void StopAll(const SceneObject& object);
    // The object is about to be freed.
    static void Forget(const SceneObject& object);
    // Goes on with everything whose wait of that kind is over. NextFrame also covers seconds and operations.
    static void Step(Wait::Kind moment);
    // Counts the resumable functions that need the object's memory.
    static void CountFunction(SceneObject& object, int change);
};

} // namespace engine
