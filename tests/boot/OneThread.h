// The whole game on one thread: what others do is over with each frame, however fast its time passes. So a seed or a recipe leads
// to the same screen each time, and the game can go on in copies (fork), which have no other threads.
#pragma once
#include "engine/canvas/InputScript.h"
#include "engine/data/Json.h"
#include "engine/text/FontFace.h"
#include "engine/text/TextData.h"
#include "support/ManualWorkers.h"
#include "support/TestGame.h"

#include <sys/stat.h>
#include <thread>

namespace test {

// To be made before the game.
class OneThread {
public:
    OneThread() {
        engine::ScriptPatience::TimeForWorkers = std::chrono::seconds(0);
        for (const engine::Json::Member& font : engine::GetTextData("Fonts").GetMembers())
            engine::FontFace::Open(
                font.second["files"].GetItems().front().GetText()); // else a thread does, and waits to be asked
    }
    ~OneThread() { engine::ScriptPatience::TimeForWorkers = m_timeForWorkers; }
    // After each frame.
    void FinishWork() const {
        ManualWorkers::RunJobs();
        for (Patience patience; CountThreads() > m_threads && patience;)
            std::this_thread::yield(); // those that read a file end by themselves
    }

private:
    static nlink_t CountThreads() {
        struct stat threads {};
        return ::stat("/proc/self/task", &threads) == 0 ? threads.st_nlink : 0; // a folder for each
    }
    const ManualWorkers m_workers;
    const std::chrono::seconds m_timeForWorkers = engine::ScriptPatience::TimeForWorkers;
    const nlink_t m_threads = CountThreads(); // a window before may have left some
};

} // namespace test
