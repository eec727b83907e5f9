/*
 * Runs queued jobs one after another on a thread of their own. AddJob queues a job, Work takes it
 * out and runs it with the lock released, and JobWorker::Run sets its done flag last. One mutex
 * guards the queue and the flags, and one condition variable tells the thread, WaitUntilIdle and
 * Release of changes, each of which waits for a condition of its own.
 */
#include "framework/JobThread.h"

#include "engine/core/Log.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <pthread.h>
#include <stdexcept>
#include <thread>

namespace game {

// Counts from the start time handed to Run, which JobWorker::Run takes from the worker; none while
// the job is not running.
std::optional<std::chrono::milliseconds> Job::Stopwatch() const {
    return m_workerStart ? std::optional(std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - *m_workerStart))
                         : std::nullopt;
}

void Job::Run(Clock::time_point workerStart) {
    m_workerStart = workerStart;
    try {
        // The inner try hands failures to JobException, the outer one catches what that throws
        // itself. An exception that left the thread would end the program.
        try {
            DoJob();
        } catch (const std::exception& exception) {
            JobException(exception);
        } catch (...) {
            JobException(std::runtime_error("unknown exception"));
        }
    } catch (...) {
        engine::LogCurrentException("job");
    }
    m_workerStart.reset();
}

void JobWorker::Run(std::shared_ptr<Job> job) const {
    job->Run(m_start);
    // The flag is shared apart from the job, because it is set when this reference to the job is
    // gone.
    const std::shared_ptr<std::atomic<bool>> done = job->m_done;
    job.reset(); // first: whoever waits for it has it alone then, and with it what only the main thread may free
    done->store(true, std::memory_order_release);
}

namespace {

class ThreadWorker final : public JobWorker {
public:
    static std::shared_ptr<JobWorker> Start(const std::string& name) {
        const auto worker = std::make_shared<ThreadWorker>();
        // The thread holds the worker too, so the object lives until Work returns, even after a
        // detach.
        worker->m_thread = std::thread([worker, name = name.substr(0, 15)] { // the longest that the system takes
            pthread_setname_np(pthread_self(), name.c_str());
            worker->Work();
        });
        return worker;
    }

    void AddJob(std::shared_ptr<Job> job) override {
        const std::lock_guard lock(m_mutex);
        // Once Release has begun, new jobs are dropped without being run.
        if (m_isFinishing)
            return;
        m_jobs.push_back(std::move(job));
        m_changed.notify_all();
    }

    bool WaitUntilIdle(std::chrono::milliseconds longest) override {
        std::unique_lock lock(m_mutex);
        // An empty queue alone is not idle: the job being run has already left it. False when the
        // time is up first.
        return m_changed.wait_for(lock, longest, [&] { return m_jobs.empty() && !m_isRunningJob; });
    }

    void Release() override {
        // After a join or a detach the thread is no longer joinable, so a second call does
        // nothing.
        if (!m_thread.joinable())
            return;
        std::unique_lock lock(m_mutex);
        m_isFinishing = true;
        m_changed.notify_all();
        // Waits without limit until each queued job has been taken out; only the last one, then
        // running, is held to the second below.
        m_changed.wait(lock, [&] { return m_jobs.empty(); });
        const bool ended = m_changed.wait_for(lock, std::chrono::seconds(1), [&] { return m_hasEnded; });
        lock.unlock();
        if (ended)
            m_thread.join();
        else
            m_thread.detach();
    }

private:
    void Work() {
        std::unique_lock lock(m_mutex);
        while (true) {
            m_changed.wait(lock, [&] { return !m_jobs.empty() || m_isFinishing; });
            // Finishing alone doesn't end the loop; the jobs still queued are run first.
            if (m_jobs.empty())
                break;
            std::shared_ptr<Job> job = std::move(m_jobs.front());
            m_jobs.pop_front();
            // Set under the same lock as the removal, so WaitUntilIdle can't see the job in
            // neither place.
            m_isRunningJob = true;
            m_changed.notify_all();
            lock.unlock();
            Run(std::move(job));
            lock.lock();
            m_isRunningJob = false;
            m_changed.notify_all();
        }
        m_hasEnded = true;
        m_changed.notify_all();
    }

    std::thread m_thread; // its owner's
    std::mutex m_mutex;   // guards what follows
    std::condition_variable m_changed;
    std::deque<std::shared_ptr<Job>> m_jobs;
    bool m_isRunningJob = false;
    bool m_isFinishing = false;
    bool m_hasEnded = false;
};

} // namespace

std::shared_ptr<JobWorker> JobThread::StartThread(const std::string& name) {
    return ThreadWorker::Start(name);
}

} // namespace game
