// Workers without threads: their jobs wait until the test runs them, or waits for them.
#pragma once
#include "framework/JobThread.h"

#include <deque>
#include <vector>

namespace test {

// Those that are made while this is there. None of their jobs may ask the main thread for something.
class ManualWorkers {
public:
    ManualWorkers() {
        game::JobThread::StartWorker = [](const std::string&) -> std::shared_ptr<game::JobWorker> {
            return std::make_shared<Worker>();
        };
    }
    ~ManualWorkers() { game::JobThread::StartWorker = &game::JobThread::StartThread; }

    static void RunJobs() {
        for (size_t i = 0; i < ms_workers.size(); ++i)
            ms_workers[i]->RunJobs();
    }

private:
    class Worker final : public game::JobWorker {
    public:
        Worker() { ms_workers.push_back(this); }
        ~Worker() override { std::erase(ms_workers, this); }

        void RunJobs() {
            while (!m_jobs.empty()) {
                std::shared_ptr<game::Job> job = std::move(m_jobs.front());
                m_jobs.pop_front();
                Run(std::move(job));
            }
        }
        void AddJob(std::shared_ptr<game::Job> job) override {
            if (!m_isReleased)
                m_jobs.push_back(std::move(job));
        }
        bool WaitUntilIdle(std::chrono::milliseconds longest) override {
            if (longest > std::chrono::milliseconds(0))
                RunJobs();
            return m_jobs.empty();
        }
        void Release() override {
            RunJobs();
            m_isReleased = true;
        }

    private:
        std::deque<std::shared_ptr<game::Job>> m_jobs;
        bool m_isReleased = false;
    };
    static inline std::vector<Worker*> ms_workers;
};

} // namespace test
