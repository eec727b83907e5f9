#include "support/TestGame.h"

#include "engine/display/Screen.h"

#include <mutex>

#if __has_feature(address_sanitizer)
// Graphics drivers keep some memory to the program's end. Once they are unloaded that looks like a leak, so they stay.
extern "C" int dlclose(void*) {
    return 0;
}
#endif

namespace test {

namespace {
std::mutex g_mutex;
std::vector<std::string> g_lines;

void Record(engine::LogLevel level, std::string_view text) {
    static constexpr const char* kPrefix[] = {"", "warning: ", "error: ", "exception: "};
    const std::lock_guard lock(g_mutex);
    g_lines.push_back(kPrefix[int(level)] + std::string(text));
}
} // namespace

Game::Game() {
    engine::SetTimeSource(&time);
    engine::SetLogTarget(&Record);
    engine::SeedRandom(1);
    engine::Screen::Set({1080, 1920}); // a test before it may have had a window
    TakeLog();
}

Game::~Game() {
    engine::DestroyEverything();
    engine::SetTimeSource(nullptr);
    engine::SetLogTarget(nullptr);
    for (const std::string& line : TakeLog())
        if (failOnErrors && (line.starts_with("error: ") || line.starts_with("exception: ")))
            ADD_FAILURE() << "Logged and not expected: " << line;
}

void Game::RunFrames(int count, double seconds) {
    for (int i = 0; i < count; ++i) {
        time.MoveOn(seconds);
        engine::RunFrame(seconds);
    }
}

void Game::RunSeconds(double seconds) {
    RunFrames(int(seconds * 60 + 0.5));
}

std::vector<std::string> Game::TakeLog() {
    const std::lock_guard lock(g_mutex);
    return std::exchange(g_lines, {});
}

} // namespace test
