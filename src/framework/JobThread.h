// Slow work off the main thread: jobs that one named worker runs one after another.
#pragma once
#include "engine/core/Routine.h"

#include <atomic>
#include <chrono>
#include <exception>
#include <memory>
#include <optional>
#include <string>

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
    friend class JobWorker;
    using Clock = std::chrono::steady_clock;
    void Run(Clock::time_point workerStart);
    std::optional<Clock::time_point> m_workerStart;
    std::shared_ptr<std::atomic<bool>> m_done = std::make_shared<std::atomic<bool>>(false); // outlives a job nobody waits for
};

// What takes the jobs of a JobThread. Each operation is as the one of that name there.
class JobWorker {
public:
    virtual ~JobWorker() = default;
    virtual void AddJob(std::shared_ptr<Job> job) = 0;
    virtual bool WaitUntilIdle(std::chrono::milliseconds longest) = 0;
    virtual void Release() = 0;

protected:
    void Run(std::shared_ptr<Job> job) const;

private:
    const Job::Clock::time_point m_start = Job::Clock::now();
};

class JobThread {
public:
    explicit JobThread(const std::string& name) : m_worker(StartWorker(name)) {}
    ~JobThread() { Release(); }
    JobThread(const JobThread&) = delete;
    JobThread& operator=(const JobThread&) = delete;

    // After Release a job is never run.
    void AddJob(std::shared_ptr<Job> job) { m_worker->AddJob(std::move(job)); }
    // Waits until every job is done; false when that took longer.
    bool WaitUntilIdle(std::chrono::milliseconds longest) { return m_worker->WaitUntilIdle(longest); }
    // Lets the queued jobs be taken and ends the worker. A job that is still running a second later ends by itself.
    void Release() { m_worker->Release(); }

    // The worker of those that are made from now on: a thread, unless the program brings its own.
    static std::shared_ptr<JobWorker> StartThread(const std::string& name);
    static inline auto* StartWorker = &StartThread;

private:
    const std::shared_ptr<JobWorker> m_worker; // a thread may outlive this object
};

} // namespace game
