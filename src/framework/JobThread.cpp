#include "framework/JobThread.h"

#include "engine/core/Log.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <pthread.h>
#include <stdexcept>
#include <thread>

namespace game {

struct JobThread::State {
    const bool hasThread = !WorksOnMainThread;
    std::thread thread; // its owner's
    std::mutex mutex;   // guards what follows
    std::condition_variable changed;
    std::deque<std::shared_ptr<Job>> jobs;
    bool isRunningJob = false;
    bool isFinishing = false;
    bool hasEnded = false;
};

std::optional<std::chrono::milliseconds> Job::Stopwatch() const {
    return m_workerStart ? std::optional(std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - *m_workerStart))
                         : std::nullopt;
}

void Job::Run(Clock::time_point workerStart) {
    m_workerStart = workerStart;
    try {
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

JobThread::JobThread(std::string name) : m_state(std::make_shared<State>()) {
    if (!m_state->hasThread) {
        WithoutThread().push_back(m_state);
        return;
    }
    m_state->thread = std::thread([state = m_state, name = name.substr(0, 15)] { // the longest that the system takes
        pthread_setname_np(pthread_self(), name.c_str());
        Work(state);
    });
}

std::vector<std::weak_ptr<JobThread::State>>& JobThread::WithoutThread() {
    static auto* states = new std::vector<std::weak_ptr<State>>;
    return *states;
}

void JobThread::RunJobs() {
    std::erase_if(WithoutThread(), [](const std::weak_ptr<State>& state) { return state.expired(); });
    for (const std::weak_ptr<State>& each : std::vector(WithoutThread()))
        if (const std::shared_ptr<State> state = each.lock())
            Work(state);
}

void JobThread::Work(const std::shared_ptr<State>& state) {
    const auto start = Job::Clock::now();
    std::unique_lock lock(state->mutex);
    while (true) {
        state->changed.wait(lock, [&] { return !state->jobs.empty() || state->isFinishing || !state->hasThread; });
        if (state->jobs.empty())
            break;
        std::shared_ptr<Job> job = std::move(state->jobs.front());
        state->jobs.pop_front();
        state->isRunningJob = true;
        state->changed.notify_all();
        lock.unlock();
        job->Run(start);
        const std::shared_ptr<std::atomic<bool>> done = job->m_done;
        job.reset(); // first: whoever waits for it has it alone then, and with it what only the main thread may free
        done->store(true, std::memory_order_release);
        lock.lock();
        state->isRunningJob = false;
        state->changed.notify_all();
    }
    state->hasEnded = true;
    state->changed.notify_all();
}

void JobThread::AddJob(std::shared_ptr<Job> job) {
    const std::lock_guard lock(m_state->mutex);
    if (m_state->isFinishing)
        return;
    m_state->jobs.push_back(std::move(job));
    m_state->changed.notify_all();
}

bool JobThread::WaitUntilIdle(std::chrono::milliseconds longest) {
    if (!m_state->hasThread)
        Work(m_state);
    std::unique_lock lock(m_state->mutex);
    return m_state->changed.wait_for(lock, longest, [&] { return m_state->jobs.empty() && !m_state->isRunningJob; });
}

void JobThread::Release() {
    if (!m_state->hasThread) {
        Work(m_state);
        m_state->isFinishing = true;
        return;
    }
    std::thread& thread = m_state->thread;
    if (!thread.joinable())
        return;
    std::unique_lock lock(m_state->mutex);
    m_state->isFinishing = true;
    m_state->changed.notify_all();
    m_state->changed.wait(lock, [&] { return m_state->jobs.empty(); });
    const bool ended = m_state->changed.wait_for(lock, std::chrono::seconds(1), [&] { return m_state->hasEnded; });
    lock.unlock();
    if (ended)
        thread.join();
    else
        thread.detach();
}

} // namespace game
