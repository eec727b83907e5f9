// Goes through the game's screens as a player does and prints what each costs: see tools/evening.sh.
//     evening_bench BACKEND FILE
// A second game plays the same on a card that draws nothing: what remains is the main thread's own work.
#include "backend/OstrelSettings.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "engine/canvas/InputScript.h"
#include "engine/core/Application.h"
#include "engine/core/Frame.h"
#include "engine/core/Random.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/Files.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Window.h"
#include "services/SceneController.h"
#include "support/TestGame.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <sstream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

// Plays the sections of a script in two child processes and prints a line of costs for each
// section. Begin forks a child and returns the reading end of its pipe; the child plays section
// after section and writes a Cost after each, which Receive takes up in the same order. The child
// that draws supplies layers and memory, the other one draw calls, triangles and times. In each
// child FrameTime is the engine's clock, moved on by RunFrame once a frame.
constexpr double kFrameSeconds = 1.0 / 60;
constexpr int kPictureInterval = 60; // frames
constexpr int kPicturesToCome = 30;  // frames: atlases come row by row
constexpr double kSlowFrame = 16;    // milliseconds

struct Section {
    std::string name;
    std::string steps;
};

// Crosses the pipe as raw bytes, so it must hold plain values only, no strings or pointers. The
// defaults also stand for a section that could not be played or received.
struct Cost {
    uint32_t drawCalls = 0; // most in a frame, as the others
    uint32_t triangles = 0;
    float milliseconds = 0;
    int slowFrames = 0;
    float layers = 0; // at the end, as the memory
    int megabytes = 0;
    bool isWhole = false;
};

// A line "## Shop" starts a section named "Shop", and the lines up to the next heading are its
// steps. Lines before the first heading are dropped, and an unreadable file gives no sections.
std::vector<Section> ReadSections(const std::string& file) {
    constexpr std::string_view kHeading = "## ";
    std::vector<Section> sections;
    std::istringstream text(engine::ReadFile(file).value_or(""));
    for (std::string line; std::getline(text, line);)
        if (line.starts_with(kHeading))
            sections.push_back({line.substr(kHeading.size()), ""});
        else if (!sections.empty())
            sections.back().steps += line + "\n";
    return sections;
}

// Processor time of the calling thread in milliseconds: sleeping, waiting and the work of other
// threads do not count.
double GetWorkTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

int GetMegabytes() {
    long all = 0, resident = 0;
    std::istringstream(engine::ReadFile("/proc/self/statm").value_or("")) >> all >> resident;
    // The second number in the file is resident pages. With pages of 4096 bytes, 25,600 of them
    // make 100 MB.
    return int(resident * sysconf(_SC_PAGESIZE) >> 20);
}

// Frames last equally long unless their work takes longer. What measures its own within one finds the time that this has taken.
class FrameTime final : public engine::TimeSource {
public:
    // Asks the source in force until now, so this must be made before it is itself set as the time
    // source.
    FrameTime() { m_frames.utc = engine::GetTimeSource().GetUtcNow(); } // the backend's too

    std::chrono::nanoseconds GetMonotonic() override {
        // Each thread has its own processor time, so only the one that made this clock can be
        // compared with m_start. Others see the time at which the frame began.
        const bool isWorking = std::this_thread::get_id() == m_thread;
        return m_frames.monotonic.load() + std::chrono::microseconds(isWorking ? int((GetWorkTime() - m_start) * 1e3) : 0);
    }
    engine::TimePoint GetUtcNow() override { return m_frames.utc; }
    std::chrono::seconds GetLocalOffset(engine::TimePoint) override { return m_frames.localOffset; }
    void MoveOn(double seconds) {
        const double now = GetWorkTime();
        // A frame of 5 ms moves the clock by 1/60 s, one of 25 ms by 25 ms. Moving by less than
        // the work took would turn the clock back for whoever read it during the frame.
        m_frames.MoveOn(std::max(seconds, (now - m_start) / 1e3));
        m_start = now;
    }

private:
    std::thread::id m_thread = std::this_thread::get_id();
    test::ManualTime m_frames;
    double m_start = GetWorkTime();
};

void RunFrame(FrameTime& time, Cost& cost) {
    time.MoveOn(kFrameSeconds);
    const double start = GetWorkTime();
    engine::Window::ReadEvents();
    engine::RunFrame(kFrameSeconds);
    engine::Window::Show();
    const auto milliseconds = float(GetWorkTime() - start);
    const engine::DrawCounters& counters = engine::GraphicsDevice::GetCounters();
    cost.drawCalls = std::max(cost.drawCalls, counters.drawCalls);
    cost.triangles = std::max(cost.triangles, counters.vertices / 3);
    cost.milliseconds = std::max(cost.milliseconds, milliseconds);
    cost.slowFrames += double(milliseconds) > kSlowFrame;
    // Comes after the measurement, and sleep takes no processor time, so waiting does not show in
    // the costs.
    if (game::SceneController::IsLoading()) // other threads need real time
        std::this_thread::sleep_for(std::chrono::duration<double>(kFrameSeconds));
}

Cost Play(const Section& section, bool draws, FrameTime& time) {
    Cost cost;
    if (!engine::InputScript::Play(section.steps, section.name))
        return cost;
    for (int frame = 0; engine::InputScript::IsPlaying() && !engine::Application::IsQuitting(); ++frame) {
        // The drawing child asks for a picture only every 60th frame; the other asks in every
        // frame, so its times include the work of drawing.
        if (!draws || frame % kPictureInterval == 0)
            engine::Window::AskForPicture();
        RunFrame(time, cost);
    }
    cost.isWhole = !engine::InputScript::HasFailed();
    // Takes the costs of the frames after the script, which must not raise the section's maxima.
    Cost ignored;
    for (int frame = 0; draws && frame < kPicturesToCome; ++frame) {
        engine::Window::AskForPicture();
        RunFrame(time, ignored);
    }
    cost.megabytes = GetMegabytes();
    engine::Window::AskForPicture();
    // Must come before the frame whose counter is read below, as must the request for a picture.
    engine::GraphicsDevice::CountLayers();
    RunFrame(time, ignored);
    cost.layers = engine::GraphicsDevice::GetCounters().layers;
    return cost;
}

// Plays the whole evening in a process of its own, which passes on each section's cost as soon as it is known.
int Begin(const std::vector<Section>& sections, const char* backend, bool draws) {
    int ends[2];
    if (pipe(ends) != 0)
        std::abort();
    if (fork() != 0) {
        // While the parent held a writing end open, a read would wait forever after the child had
        // ended.
        close(ends[1]);
        return ends[0];
    }
    // The environment is set after the fork, so it holds for this child alone, and before the
    // window opens.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    if (!draws)
        setenv("GALLIUM_NOOP", "1", 1);
    FrameTime time;
    engine::SetTimeSource(&time);
    engine::SeedRandom(draws ? 1 : 2); // two players
    // The process number gives each child a folder of its own, so the two games do not share what
    // they save.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("evening" + std::to_string(getpid()));
    engine::Folders::SetPersistent(folder);
    game::RegisterGameTypes();
    game::ConnectGameServices();
    game::OstrelSettings::SetServer(backend);
    if (!engine::Window::Open({.width = 1080, .height = 1920}))
        _exit(1);
    engine::Window::DrawOnlyWhenAsked();
    engine::LoadScene("Boot");
    for (const Section& section : sections) {
        const Cost cost = Play(section, draws, time);
        if (write(ends[1], &cost, sizeof cost) != sizeof cost)
            break;
    }
    engine::DestroyEverything();
    // Waits for pending writes, a minute at most, before the folder they go to is removed.
    engine::FinishWrites(std::chrono::minutes(1));
    std::filesystem::remove_all(folder);
    // The child must not return into main, which would go on as a second parent.
    _exit(0);
}

// Waits until the child has written its next cost. If the child has ended, the result is a default
// Cost, which is printed as not played to its end.
Cost Receive(int end) {
    Cost cost;
    return read(end, &cost, sizeof cost) == sizeof cost ? cost : Cost();
}

} // namespace

int main(int argc, char** argv) {
    if (argc != 3)
        return 2;
    engine::BuildFacts::LetDevelopersIn();
    const std::vector<Section> sections = ReadSections(argv[2]);
    // Both children are started before either is read from, so they play side by side.
    const int drawn = Begin(sections, argv[1], true), timed = Begin(sections, argv[1], false);
    std::printf("%-36s %6s %10s %7s %7s %8s %6s\n", "", "calls", "triangles", "layers", "ms", "over 16", "MB");
    for (const Section& section : sections) {
        const Cost picture = Receive(drawn), work = Receive(timed);
        std::printf("%-36s %6u %10u %7.2f %7.1f %8d %6d%s\n", section.name.c_str(), work.drawCalls, work.triangles,
                    double(picture.layers), double(work.milliseconds), work.slowFrames, picture.megabytes,
                    picture.isWhole && work.isWhole ? "" : "  was not played to its end");
        // Shows each line as soon as its section is done, even when the output goes to a file.
        std::fflush(stdout);
    }
    // Ends when no child is left to wait for.
    while (wait(nullptr) > 0) {
    }
    return 0;
}
