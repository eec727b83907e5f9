// Looks for places that can't be left, pair by pair. From one moment of the whole game, again and again: an action, up to two
// seconds, another one. Then somebody who sees only what is visible, and has no Back key, must come to where he can play.
//
// Each way of tests/boot/ways leads to something that is worth a look. Among the tests a few pairs of one way are tried, on a
// long evening all: see tools/dead_ends.sh.
#include "boot/FarPlayer.h"
#include "boot/MoneyWatch.h"
#include "boot/PlayedGame.h"
#include "boot/PlayerEyes.h"
#include "diary/DiaryManager.h"
#include "support/FailingDisk.h"
#include "ui/PopupManager.h"

#include <fcntl.h>
#include <fmt/ranges.h>
#include <random>
#include <set>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>

using engine::InputScript;

namespace {

constexpr double kFrame = 1.0 / 30;

std::string GetSetting(const char* name, const char* otherwise) {
    const char* const value = std::getenv(name);
    return value ? value : otherwise;
}

// Steps of an input script, with what they mean.
struct Action {
    std::string step;
    std::string name;
};
std::string Write(const std::vector<Action>& actions) {
    std::string steps, names = "\"";
    for (const Action& each : actions) {
        steps += " / " + each.step;
        names += "\n    " + each.step + "  " + each.name;
    }
    return steps + names;
}

class DeadEnds : public test::PlayedGame, public testing::WithParamInterface<std::string> {
protected:
    DeadEnds() {
        s_test = this;
        money.emplace();
        InputScript::AddStep("twin", &KeepTwin);
        InputScript::AddStep("look", [] { return Look(true); });
        InputScript::AddStep("enough", [] { return Look(false); });
        std::filesystem::create_directory(m_screens);
        const bool isNew = GetParam().starts_with("New");
        if (!isNew)
            test::SaveFarPlayer(6);
        engine::Preferences::SetText("TestStore", GetSetting("STORE", "Quick"));
        line.breaksEach = std::stoi(GetSetting("BREAKS", "0"));
        Begin(isNew);
    }
    ~DeadEnds() override {
        engine::DestroyEverything();
        money.reset();
        ::munmap(&figures, sizeof(Figures));
        ::close(m_report);
    }

    static engine::Routine Look(bool looks) {
        s_test->isLooking = looks;
        co_return;
    }
    // What the backend has of the player becomes another save of his account too, and he hasn't chosen between them yet.
    static engine::Routine KeepTwin() {
        server::PlayerStore players(s_test->serverFolder);
        server::Player player = *players.Find(s_test->Profile().OstrelID);
        player.choices.clear();
        players.Save(player);
        player.id = "twin";
        player.keys.clear();
        players.Save(player);
        s_test->server.emplace(s_test->settings);
        co_return;
    }
    void Frame() {
        PlayedGame::Frame(kFrame);
        money->Look();
    }
    void Play(const std::string& script) {
        InputScript::Play(script, "pair");
        while (InputScript::IsPlaying() && !engine::Application::IsQuitting())
            Frame();
    }

    void Wait(double seconds, double waited = 0) {
        for (; waited < seconds; waited += kFrame)
            Frame();
    }

    static std::string WithoutNumbers(std::string path) {
        std::erase_if(path, [](char c) { return c >= '0' && c <= '9'; });
        return path;
    }
    // What a player could do now, two of each kind.
    static std::vector<Action> FindActions() {
        std::vector<Action> actions;
        std::map<std::string, int> known;
        for (const test::SeenControl& each : test::PlayerEyes::FindControls())
            if (known[WithoutNumbers(each.path)]++ < 2)
                actions.push_back({fmt::format("tap {:.0f} {:.0f}", each.place.x, each.place.y), each.path});
        if (game::PopupManager::Instance()) // before that it ends the game
            actions.push_back({"key Back", ""});
        actions.push_back({"away", ""});
        actions.push_back(game::LevelPlayer::IsLevelWaiting() ? Action{"move", ""} : Action{"tap 540 960", "the middle"});
        return actions;
    }
    // The same for each screen, whatever it shows.
    static std::string NameScreen() {
        std::set<std::string> parts;
        for (const test::SeenControl& each : test::PlayerEyes::FindControls())
            parts.insert(WithoutNumbers(each.path));
        std::string text = game::DiaryManager::ms_sm ? std::to_string(int(game::DiaryManager::ms_sm->GetCurrentState())) : "";
        if (game::FtueManager::IsRunning())
            text += game::FtueManager::Instance()->GetCurrentTutorialBinding();
        for (const std::string& part : parts)
            text += " " + part;
        return text;
    }
    // For all copies of the game.
    bool IsNewScreen() const {
        return std::filesystem::create_directory(m_screens / std::to_string(std::hash<std::string>()(NameScreen())));
    }

    void Report(const std::string& problem, const std::vector<Action>& recipe) {
        ++figures.finds;
        const std::string text = fmt::format("{}\n  WAY={} REPEAT=\"{:.2f}{}\n\n", problem, GetParam(), moment, Write(recipe));
        (void)!::write(m_report, text.data(), text.size());
    }

    // Goes on in a copy of the game. This one stays as it is.
    template <class Deed>
    void InCopy(const std::vector<Action>& recipe, Deed&& deed) {
        const pid_t copy = ::fork();
        if (copy == 0) {
            constexpr rlim_t kSeconds = 100; // of work, where some are enough
            const rlimit limit{kSeconds, kSeconds + 1};
            ::setrlimit(RLIMIT_CPU, &limit);
            engine::CrashFacts::PrintOnCrash();
            test::FailingDisk disk;
            disk.forgets = true;
            deed();
            ::_exit(0);
        }
        int status = 0;
        ::waitpid(copy, &status, 0);
        if (!WIFEXITED(status))
            Report(WTERMSIG(status) == SIGXCPU ? "THE GAME HANGS"
                                               : fmt::format("THE GAME DIES: {}", ::strsignal(WTERMSIG(status))),
                   recipe);
    }

    void TryPair(const std::vector<Action>& recipe) {
        ++figures.pairs;
        TakeLog();
        Play(recipe.back().step + "\ncome\nplay");
        std::string problems;
        for (const std::string& line : TakeLog())
            if (line.starts_with("error: ") || line.starts_with("exception: "))
                problems += "\n  " + line;
        if (problems += money->FindProblems(); !problems.empty())
            Report("A DEAD END, OR AN ERROR" + problems + "\n  on the screen: " + test::PlayerEyes::Describe(), recipe);
    }

    // Tries pairs from this moment on, and from what the first of them opens.
    void LookAround(const std::vector<Action>& before, int depth) {
        static constexpr double kPauses[] = {0, 0.1, 0.3, 0.7, 1.2, 2};
        ++figures.moments;
        const std::vector<Action> firsts = FindActions();
        const double share = m_pairs / double(firsts.size() * std::size(kPauses));
        for (const Action& first : firsts) {
            std::vector<Action> recipe = before;
            recipe.push_back(first);
            const unsigned seed = m_chance();
            InCopy(recipe, [&] {
                m_chance.seed(seed);
                Play(first.step);
                double waited = 0;
                for (const double pause : kPauses) {
                    Wait(pause, std::exchange(waited, pause));
                    std::vector<Action> seconds = FindActions();
                    seconds.push_back(first);
                    std::ranges::shuffle(seconds, m_chance);
                    seconds.resize(std::min(seconds.size(), size_t(share + std::uniform_real_distribution<>()(m_chance))));
                    recipe.push_back({fmt::format("wait {}", pause), ""});
                    for (const Action& second : seconds) {
                        recipe.push_back(second);
                        InCopy(recipe, [&] { TryPair(recipe); });
                        recipe.pop_back();
                    }
                    recipe.pop_back();
                }
                if (depth > 0 && !engine::Application::IsQuitting() && IsNewScreen()) {
                    recipe.push_back({"wait 2", ""});
                    LookAround(recipe, depth - 1);
                }
            });
        }
    }

    // Along the way, whenever something new is to be seen, and every now and then.
    void FollowWay() {
        const auto script = engine::ReadFile("tests/boot/ways/" + GetParam() + ".input");
        ASSERT_TRUE(script && InputScript::Play(*script, GetParam()));
        constexpr double kGlance = 0.2, kLongest = 0.6;
        for (double since = 0; InputScript::IsPlaying(); since += kGlance) {
            Wait(kGlance);
            moment = std::chrono::duration<double>(time.monotonic.load()).count();
            if (!isLooking || !(IsNewScreen() || since > kLongest))
                continue;
            since = 0;
            if (m_repeated.empty())
                InCopy({}, [&] { LookAround({}, m_depth); });
            else if (moment + kFrame / 2 > std::stod(m_repeated))
                return Repeat();
        }
        ASSERT_TRUE(m_repeated.empty()) << "the way ended before that moment, after " << moment << " s";
        ASSERT_FALSE(InputScript::HasFailed())
            << "on the screen: " << test::PlayerEyes::Describe() << testing::PrintToString(TakeLog());
    }

    // Plays a recipe, step by step, without copies.
    void Repeat() {
        std::istringstream steps(m_repeated + " / come / play");
        std::string step;
        for (int number = 0; std::getline(steps, step, '/'); ++number) {
            if (const size_t wait = step.find("wait "); wait != std::string::npos)
                Wait(std::stod(step.substr(wait + 5)));
            else if (number > 0)
                Play(step);
            fmt::print("{}\n  {}\n  {}\n  he could:", step, test::PlayerEyes::Describe(), fmt::join(TakeLog(), "\n  "));
            for (const Action& each : FindActions())
                fmt::print("\n    {}  {}", each.step, each.name);
            fmt::print("\n");
        }
    }

    struct Figures {
        int moments, pairs, finds;
    };
    // Shared by all copies.
    Figures& figures =
        *static_cast<Figures*>(::mmap(nullptr, sizeof(Figures), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    std::optional<test::MoneyWatch> money;
    bool isLooking = false;
    double moment = 0; // of the way

    // What was found, by all copies.
    std::string ReadReport() const { return engine::ReadFile(m_reportFile).value_or(""); }

private:
    static inline DeadEnds* s_test = nullptr;
    const std::filesystem::path m_screens = m_folder / "screens", m_reportFile = m_folder / "found";
    const int m_report = ::open(m_reportFile.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    const std::string m_repeated = GetSetting("REPEAT", "");
    const int m_depth = std::stoi(GetSetting("DEPTH", "0")); // how many actions may lead from a moment of the way to another one
    const double m_pairs = std::stod(GetSetting("PAIRS", "30")); // for each moment
    std::mt19937 m_chance{unsigned(std::stoi(GetSetting("SEED", "1")))};
};

TEST_P(DeadEnds, AreNotFound) {
    ASSERT_NO_FATAL_FAILURE(FollowWay());
    fmt::print("{}: {} pairs from {} moments, {} finds\n", GetParam(), figures.pairs, figures.moments, figures.finds);
    if (GetSetting("REPEAT", "").empty())
        EXPECT_GT(figures.pairs, 0);
    EXPECT_EQ(figures.finds, 0) << ReadReport();
}

INSTANTIATE_TEST_SUITE_P(Ways, DeadEnds, testing::Values(GetSetting("WAY", "Helpers")),
                         [](const auto& way) { return way.param; });

} // namespace
