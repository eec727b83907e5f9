#include "boot/PatientPlayer.h"

#include "boot/LevelPlayer.h"
#include "boot/PlayerEyes.h"
#include "boot/StoryPlayer.h"
#include "engine/canvas/InputScript.h"
#include "match3/play/BoardManager.h"
#include "menu/MenuController.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "ui/PopupManager.h"

#include <map>
#include <stdexcept>

namespace test {

using Controls = std::vector<SeenControl>;

namespace {

constexpr double kGlance = 0.5;     // seconds, from one look to the next
constexpr double kPatience = 60;    // with a screen that has nothing to use
constexpr double kLongestFlaw = 10; // of a screen where he could play: bars and lights may be on their way
constexpr int kMostTaps = 90;       // until he can play

game::BoardManager* FindLevel() {
    return engine::FindComponentOfType<game::BoardManager>();
}

bool IsNamed(const SeenControl& control, std::string_view name) {
    return control.path.find(name) != std::string::npos;
}

const SeenControl* Find(const Controls& controls, std::string_view name) {
    const auto found = std::ranges::find_if(controls, [&](const SeenControl& each) { return IsNamed(each, name); });
    return found == controls.end() ? nullptr : &*found;
}

// Some things are always there, and lead nowhere.
bool LeadsOn(const SeenControl& control) {
    static constexpr std::string_view kBesideBoard[] = {"TopPanel/", "Lower/Boosters", "Scissors", "BoardContainer"};
    const auto isNamed = [&](std::string_view name) { return IsNamed(control, name); };
    return FindLevel() ? std::ranges::none_of(kBesideBoard, isNamed) : !isNamed("Bars/Area/TopBar/");
}

// Why nobody would like to play here, though he could.
std::string FindFlaw(const Controls& controls) {
    if (std::string darkness = PlayerEyes::FindDarkness(); !darkness.empty())
        return "it is dark: " + darkness;
    if (game::FtueManager::IsRunning())
        return {};
    using Names = std::vector<std::string_view>;
    for (const std::string_view name :
         FindLevel() ? Names{"TopPanel/Pause"} : Names{"BottomBar/Buttons/Shop", "TopBar/Right/Coins"})
        if (!Find(controls, name))
            return "without " + std::string(name);
    return {};
}

// What lies under a level's lesson that should have waited for it.
std::string FindCovered() {
    const game::FtueManager* const tutorials =
        FindLevel() && game::PopupManager::IsAnyOpen() ? game::FtueManager::Instance() : nullptr;
    const game::FtueHelper* const lesson = tutorials ? tutorials->GetHelper() : nullptr;
    return lesson && lesson->IsShowingMessage() ? game::PopupManager::GetActivePopup()->GetPath() : "";
}

// What he remembers on his way.
class Way {
public:
    // What he sees has stood still for a moment, and he can go on with it.
    bool HasRested(const Controls& controls, bool hasLesson) {
        std::string seen = hasLesson ? "lesson" : "";
        for (const SeenControl& each : controls)
            seen += each.path;
        const bool isSame = std::exchange(m_seen, seen) == seen;
        const bool canGoOn = hasLesson || std::ranges::any_of(controls, &LeadsOn);
        m_idle = canGoOn ? 0 : m_idle + kGlance;
        if (m_idle > kPatience)
            throw std::runtime_error("there is nothing to use");
        return canGoOn && isSame;
    }

    // Mostly what the game waits for or the way home, later whatever closes; every now and then what he has used least.
    const SeenControl* Choose(const Controls& controls) {
        constexpr int kBored = 5;
        const SeenControl* chosen = nullptr;
        if (taps % 3 != 0) {
            const engine::Button* const answer = game::StoryPlayer::FindAnswer();
            if (taps > kBored && taps % 4 != 0)
                chosen = Find(controls, "/Close");
            if (!chosen && answer)
                chosen = Find(controls, answer->GetObject().GetPath());
            if (!chosen && !game::PopupManager::IsAnyOpen())
                chosen = Find(controls, "BottomBar/Buttons/Play");
        }
        if (!chosen)
            for (const SeenControl& each : controls)
                if (LeadsOn(each) && (!chosen || m_used[each.path] < m_used[chosen->path]))
                    chosen = &each;
        if (chosen) {
            ++m_used[chosen->path];
            names += " " + chosen->path.substr(chosen->path.find_last_of('/') + 1);
        }
        return chosen;
    }

    int taps = 0;
    std::string names; // of what he has tapped

private:
    double m_idle = 0;
    std::string m_seen;
    std::map<std::string, int> m_used;
};

} // namespace

bool PatientPlayer::IsHome() {
    return game::MenuController::IsFree() && !FindLevel() &&
           game::MenuController::Instance()->GetCurrentScreen() == game::MenuController::SCREEN_HOME;
}

engine::Routine PatientPlayer::ComeToPlay() {
    Way way;
    for (double flawed = 0; way.taps < kMostTaps;) {
        co_yield engine::RealSeconds(kGlance);
        const Controls controls = PlayerEyes::FindControls();
        if (const std::string covered = FindCovered(); !covered.empty())
            throw std::runtime_error("a lesson covers " + covered);
        const std::optional<engine::Vector2> lesson = PlayerEyes::FindLesson();
        const bool isOnBoard = game::LevelPlayer::IsLevelWaiting();
        if (!lesson && (isOnBoard || IsHome())) {
            std::string flaw = FindFlaw(controls);
            const int moves = isOnBoard ? FindLevel()->GetMovesMade() : 0;
            if (isOnBoard && flaw.empty()) {
                co_yield game::LevelPlayer::Move();
                co_yield engine::RealSeconds(kGlance);
                if (FindLevel() && FindLevel()->GetMovesMade() == moves)
                    flaw = "the board takes no moves";
            }
            if (flaw.empty())
                co_return;
            if ((flawed += kGlance) > kLongestFlaw)
                throw std::runtime_error(flaw);
            continue;
        }
        if (!way.HasRested(controls, lesson.has_value()))
            continue;
        constexpr int kSlow = 6; // some lessons want something else after a while
        ++way.taps;
        if (lesson && (way.taps < kSlow || way.taps % 3 == 0))
            co_yield engine::InputScript::Tap(*lesson);
        else if (const SeenControl* const next = way.Choose(controls))
            co_yield engine::InputScript::Tap(next->place);
    }
    throw std::runtime_error("he never gets anywhere:" + way.names);
}

engine::Routine PatientPlayer::TapPlay() {
    for (int tries = 0; tries < 4; ++tries) {
        if (const Controls controls = PlayerEyes::FindControls(); const SeenControl* const play = Find(controls, "PlayButton"))
            co_yield engine::InputScript::Tap(play->place);
        for (double waited = 0; waited < 3; waited += kGlance) {
            co_yield engine::RealSeconds(kGlance);
            if (!IsHome() || game::FtueManager::IsRunning()) // or a lesson has begun just before
                co_return;
        }
    }
    throw std::runtime_error("nothing comes of the play button");
}

} // namespace test
