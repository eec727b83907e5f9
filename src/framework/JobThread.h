// Slow work off the main thread: jobs that one named worker runs one after another.
#pragma once
#include "engine/core/Routine.h"

#include <atomic>
#include <chrono>
#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace game {

// Made by its owner on the main thread, added once, run once. What it found out may be read once it is done.
// Routines wait for it: co_yield engine::Wait(job);
class Job : public engine::AsyncOperation {
public:
    bool IsDone() const override { return m_done->load(std::memory_order_acquire); }

protected:
    // The work, on the worker thread.
    virtual void DoJob() = 0;
    // Gets what the work threw, on the same thread. The job counts as done afterwards.
    virtual void JobException(const std::exception& exception) = 0;
    // How long the worker has been there, also before this job: for measuring what the work takes. None while it doesn't run.
    std::optional<std::chrono::milliseconds> Stopwatch() const;

private:
    friend class JobThread;
    using Clock = std::chrono::steady_clock;
    void Run(Clock::time_point workerStart);
    std::optional<Clock::time_point> m_workerStart;
    std::shared_ptr<std::atomic<bool>> m_done = std::make_shared<std::atomic<bool>>(false); // outlives a job nobody waits for
};

class JobThread {
public:
    // For a program that goes on with copies of itself, which have no other threads: workers that are made from now on have none
    // either, and their jobs wait until the main thread runs them.
    static inline bool WorksOnMainThread = false;
    static void RunJobs();

    explicit JobThread(std::string name);
    ~JobThread() { Release(); }
    JobThread(const JobThread&) = delete;
    JobThread& operator=(const JobThread&) = delete;

    // After Release a job is never run.
    void AddJob(std::shared_ptr<Job> job);
    // Waits until every job is done; false when that took longer.
    bool WaitUntilIdle(std::chrono::milliseconds longest);
    // Lets the queued jobs be taken and ends the worker. A job that is still running a second later ends by itself.
    void Release();

private:
    struct State;
    static void Work(const std::shared_ptr<State>& state);
    static std::vector<std::weak_ptr<State>>& WithoutThread();

    const std::shared_ptr<State> m_state; // the worker may outlive this object
};

} // namespace game
