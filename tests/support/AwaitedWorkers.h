// Workers that a test waits for between its frames: else its time, which is fast, outruns theirs on a busy machine.
#pragma once
#include "framework/JobThread.h"

#include <vector>

namespace test {

// Those that are made while this is there.
class AwaitedWorkers {
public:
    AwaitedWorkers() {
        game::JobThread::StartWorker = [](const std::string& name) {
            return ms_workers.emplace_back(game::JobThread::StartThread(name));
        };
    }
    ~AwaitedWorkers() {
        game::JobThread::StartWorker = &game::JobThread::StartThread;
        ms_workers.clear();
    }

    // Not for long: a worker may itself wait for the next frame, or for an answer that doesn't come.
    static void Await() {
        for (const auto& worker : ms_workers)
            worker->WaitUntilIdle(std::chrono::milliseconds(2));
    }

private:
    static inline std::vector<std::shared_ptr<game::JobWorker>> ms_workers;
};

} // namespace test
