// The game as players start it, and as scripts do.
#include "app/game/Options.h"
#include "backend/BrixoOstrelManager.h"
#include "backend/OstrelSettings.h"
#include "boot/BootScript.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "engine/audio/AudioDevice.h"
#include "engine/canvas/InputScript.h"
#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/Files.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/Screen.h"
#include "engine/display/Window.h"
#include "services/SceneController.h"
#include "ui/LanguageButton.h"

#include <atomic>
#include <malloc.h>
#include <thread>

namespace {

constexpr double kFrameSeconds = 1.0 / 60;

// Without a window time moves by frames, however long they take.
class SteppedTime final : public engine::TimeSource {
public:
    std::chrono::nanoseconds GetMonotonic() override { return m_elapsed; }
    // The date starts at the real one and then follows the frames: 60 of them make it one second
    // later, even if they took an hour.
    engine::TimePoint GetUtcNow() override {
        return m_start + std::chrono::duration_cast<engine::TimePoint::duration>(GetMonotonic());
    }
    std::chrono::seconds GetLocalOffset(engine::TimePoint utc) override { return m_system.GetLocalOffset(utc); }
    void MoveOn(double seconds) {
        // Reading and writing are two steps, so only one thread may move the time on. Others can
        // read it meanwhile, since the value is atomic.
        m_elapsed = GetMonotonic() + std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(seconds));
    }

private:
    // Taken while the object is made, before RunHeadless installs it, so this is the source that
    // was there before and not the object itself. m_start needs it and must stay below.
    engine::TimeSource& m_system = engine::GetTimeSource();
    engine::TimePoint m_start = m_system.GetUtcNow();
    std::atomic<std::chrono::nanoseconds> m_elapsed;
};

// Scenes, the start, the player's save or an answer of the backend.
bool IsLoading() {
    const game::SceneController* const scenes = game::SceneController::Instance();
    game::BrixoOstrelManager* const backend = game::BrixoOstrelManager::Instance();
    // The scene controller and the backend are asked only if they exist.
    return game::BootScriptStatic::IsBusy() || (scenes && scenes->CurrentlyLoading()) ||
           (backend && (backend->IsCloudLoadingOrSaving() || backend->HasJobs()));
}

bool HasScene(const std::string& name) {
    const std::filesystem::path file = engine::Folders::GetContent() / "scenes" / (name + ".json");
    if (!std::filesystem::exists(file))
        engine::LogError("There is no scene " + file.string());
    return std::filesystem::exists(file);
}

bool OpenWindow(const game::Options& options) {
    // A headless run opens no sound, but it still gets a window, a hidden one, from which the last
    // picture can be taken.
    if (!options.headless)
        engine::AudioDevice::Open();
    return engine::Window::Open({.title = "Golden hour at the dance hall",
                                 .width = options.width,
                                 .height = options.height,
                                 .isHidden = options.headless});
}

// True when the script, if there is one, came to its end.
bool RunHeadless(const game::Options& options) {
    // Static, because the engine keeps the pointer after the return, and because a second run for
    // --stats then goes on from the same time instead of starting over.
    static SteppedTime time;
    engine::SetTimeSource(&time);
    engine::Window::DrawOnlyWhenAsked();
    bool isLast = false;
    for (int frame = 1; !isLast && !engine::Application::IsQuitting(); ++frame) {
        // With --frames 3 the third frame is the last. Without a number it is the first frame at
        // whose start no script plays, so without a script only one frame runs.
        isLast = options.frames ? frame >= options.frames : !engine::InputScript::IsPlaying();
        // Has to come before RunFrame, as frames are drawn only when asked for.
        if (isLast)
            engine::Window::AskForPicture();
        engine::Window::ReadEvents(); // somebody may want it to end
        time.MoveOn(kFrameSeconds);
        engine::RunFrame(kFrameSeconds);
        if (isLast && !options.screenshot.empty())
            engine::WriteFile(options.screenshot, engine::WritePng(engine::Window::TakePicture()));
        engine::Window::Show();
        // Otherwise the loop runs as fast as it can, and game time would race ahead of files and
        // answers that are still on their way.
        if (IsLoading()) // other threads need real time
            std::this_thread::sleep_for(std::chrono::duration<double>(kFrameSeconds));
    }
    return !engine::InputScript::HasFailed();
}

bool RunInWindow(const game::Options& options) {
    engine::RunWindowLoop(options.frames);
    if (!options.screenshot.empty()) {
        // A frame of zero seconds draws the picture once more without moving the game on.
        engine::RunFrame(0);
        engine::WriteFile(options.screenshot, engine::WritePng(engine::Window::TakePicture()));
    }
    return !engine::InputScript::HasFailed();
}

bool Play(const game::Options& options) {
    if (!options.input.empty() && !engine::InputScript::PlayFile(options.input))
        return false;
    const auto run = options.headless ? &RunHeadless : &RunInWindow;
    // The result is kept from this run, so the extra one for the statistics cannot change it.
    const bool good = run(options);
    // The second run gets default options: no limit of frames, and no screenshot that would
    // overwrite the first one. Its short script ends it.
    if (options.wantsStats && engine::InputScript::Play("stats\nquit", "--stats"))
        run({});
    return good;
}

// What loading took goes back to the system as soon as it is free, and worker threads keep no stores of their own.
void KeepMemorySmall() {
#ifdef __GLIBC__
    constexpr int kLargeBlock = 128 * 1024;
    mallopt(M_ARENA_MAX, 2);
    // Blocks from this size on are mapped on their own and go back when they are freed. Setting
    // the threshold also stops glibc from raising it by itself as such blocks are freed.
    mallopt(M_MMAP_THRESHOLD, kLargeBlock);
    mallopt(M_TRIM_THRESHOLD, kLargeBlock);
#endif
}

} // namespace

// Ends with 0 when all went well, 1 when the window or the script failed, 2 for a command line
// that cannot be used and 3 when the player's folder is taken. What can be refused early is
// checked before a window opens.
int main(int argc, char** argv) {
    // Comes first, so that the limits hold before other threads ask for memory.
    KeepMemorySmall();
    const auto options = game::Options::Parse({argv, size_t(argc)});
    if (!options)
        return 2;
    if (options->wantsHelp) {
        game::Options::PrintHelp();
        return 0;
    }
    if (!options->scene.empty() && !HasScene(options->scene))
        return 2;
    engine::CrashFacts::PrintOnCrash();
    engine::Folders::SetPersistent(options->data);
    // The folder must be set before it can be claimed, and is claimed before the game's services
    // start, so that two games do not write to the same save.
    if (!engine::Folders::ClaimPersistent()) {
        engine::LogError("The game runs already, with the player's folder " + options->data.string() +
                         ". Another one needs its own: --data DIR");
        return 3;
    }
    engine::CrashFacts::KeepReports();
    if (options->seed)
        engine::SeedRandom(*options->seed);
    game::RegisterGameTypes();
    game::ConnectGameServices();
    // Also called for "none", with an empty text. It comes before the manager is made below.
    if (options->backend)
        game::OstrelSettings::SetServer(*options->backend);
    game::BrixoOstrelManager::Instance(); // makes it: only then does the player's save find the backend
    game::LanguageButton::RestoreLanguage();
    engine::Screen::SetSafeMargins(options->safeMargins);
    if (!OpenWindow(*options))
        return 1;
    // The level is chosen before its scene loads. Options has then set a scene, so the start goes
    // through StartAt and not through Boot.
    if (options->level)
        game::ChooseLevel(options->levelPool, options->level);
    if (options->scene.empty())
        engine::LoadScene("Boot");
    else
        game::StartAt(options->scene, options->tutorial);
    const bool good = Play(*options);
    // The game's objects go first, while window and sound are still there for them.
    engine::DestroyEverything();
    engine::Window::Close();
    engine::AudioDevice::Close();
    return good ? 0 : 1;
}
