/*
 * Plays a text of input steps against the running game. InputScript::Play splits the text into
 * lines and checks them all before anything starts, then gives them to a ScriptPlayer, which runs
 * them in order, each as a Routine of its own. Most steps push events into InputQueue, the queue
 * that Input works off, and then wait a frame or more. A step that fails sets hasFailed, which
 * ends the run. g_player holds the current player, and a new script replaces it.
 */
#include "engine/canvas/InputScript.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Input.h"
#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Scene.h"
#include "engine/data/Files.h"
#include "engine/display/Camera.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Screen.h"
#include "engine/display/Window.h"

#include <iomanip>
#include <map>
#include <sstream>

namespace engine {

namespace {

constexpr double kPatience = 10; // seconds until an object must be there
constexpr float kTapTime = 0.05f;

// The first word is the name of the step. It is always there, because Play drops lines without
// words. The number counts from 1 and is for messages.
struct Line {
    int number;
    std::vector<std::string> words;
};

// Apart from the two names, only one capital letter or digit is a key: "A" and "7" are, "a" is
// not.
std::optional<Key> ReadKey(const std::string& word) {
    if (word == "Back")
        return Key::Back;
    if (word == "Enter")
        return Key::Enter;
    if (word.size() == 1 && ((word[0] >= 'A' && word[0] <= 'Z') || (word[0] >= '0' && word[0] <= '9')))
        return KeyOf(word[0]);
    return std::nullopt;
}

// For "/Menu/List/Item" it looks up "Menu" by name and then follows "List/Item" among its
// children. An inactive object counts as absent, so steps wait until it is shown.
SceneObject* Find(std::string_view path) {
    path.remove_prefix(path.starts_with('/'));
    const size_t slash = path.find('/');
    SceneObject* object = FindObjectByName(path.substr(0, slash));
    if (object && slash != std::string_view::npos)
        object = object->FindChild(path.substr(slash + 1));
    return object && object->IsActiveInHierarchy() ? object : nullptr;
}

Vector2 FindOnScreen(const SceneObject& object) {
    const RectTransform* rect = object.FindRect();
    // The middle of the rectangle, because the object's own position is its pivot, which may lie
    // at an edge.
    const Vector3 middle =
        rect ? rect->TransformPoint(Vector3(rect->GetRect().Centre(), 0)) : object.GetTransform().GetPosition();
    auto* canvas = object.GetComponentInParent<Canvas>();
    const Camera* camera = canvas ? canvas->GetRoot().GetCamera() : Camera::GetMain();
    // Without a camera the position already counts as pixels.
    return camera ? camera->WorldToScreen(middle) : middle;
}

// Pixels of a unit of the design.
float GetUnit() {
    // The smaller ratio wins. A screen of 720 by 1600 gives 0.667 and 0.833, so a unit is 0.667
    // pixels and 300 units are 200 pixels.
    return std::min(Screen::GetSize().x / 1080, Screen::GetSize().y / 1920);
}

class ScriptPlayer final : public Component {
public:
    static void Describe(Describer<ScriptPlayer>& type) { type.Base<Component>(); }

    Routine Run(std::string name, std::vector<Line> lines) {
        m_name = std::move(name);
        co_yield NextFrame(); // what was made just now has no place yet, and would seem to rest
        for (const Line& line : lines) {
            // FindCommand can't give null here, since Play has refused scripts with unknown steps.
            co_yield (this->*FindCommand(line.words[0])->run)(line);
            if (hasFailed)
                break;
        }
        // Also reached after a failed step. It stays false only when the run was cut off, and
        // HasFailed relies on that.
        hasEnded = true;
    }

    // A step of the game's own.
    Routine RunOther(Line line) {
        const Routine step = OtherSteps().at(line.words[0])();
        // Advanced by hand instead of being yielded whole, so that its exceptions arrive here and
        // are reported with the line's number.
        try {
            while (step.Advance())
                co_yield step.GetCurrent();
        } catch (const std::exception& problem) {
            Fail(line, problem.what());
        }
    }
    // Made on first use, so AddStep also works while other statics are still being set up.
    static std::map<std::string, Routine (*)(), std::less<>>& OtherSteps() {
        static auto* steps = new std::map<std::string, Routine (*)(), std::less<>>;
        return *steps;
    }

    struct Command {
        std::string_view name;
        size_t words; // at least, its name included
        // The line is passed by value, because a coroutine goes on after the call and needs its
        // own copy.
        Routine (ScriptPlayer::*run)(Line line);
    };
    // The built-in steps are searched first, so an added step with the name of one of them is
    // never run. All added steps share one entry, and RunOther finds the right one by the line's
    // first word.
    static const Command* FindCommand(std::string_view name) {
        static constexpr Command kCommands[] = {{"tap", 2, &ScriptPlayer::Tap},     {"drag", 4, &ScriptPlayer::Drag},
                                                {"until", 2, &ScriptPlayer::Until}, {"wait", 2, &ScriptPlayer::Wait},
                                                {"key", 2, &ScriptPlayer::Press},   {"type", 2, &ScriptPlayer::Type},
                                                {"shot", 2, &ScriptPlayer::Shoot},  {"call", 3, &ScriptPlayer::Call},
                                                {"quit", 1, &ScriptPlayer::Quit},   {"stats", 1, &ScriptPlayer::Count}};
        for (const Command& command : kCommands)
            if (command.name == name)
                return &command;
        static constexpr Command kOther{"", 1, &ScriptPlayer::RunOther};
        return OtherSteps().contains(name) ? &kOther : nullptr;
    }

    bool hasEnded = false; // as it should
    RoutineHandle running;
    bool hasFailed = false;
    std::string wantedPicture;

private:
    // Only notes and logs the failure. The step has to return by itself, and Run then stops.
    void Fail(const Line& line, const std::string& problem) {
        hasFailed = true;
        LogError(m_name + ":" + std::to_string(line.number) + ": " + problem);
    }
    // A missing word gives the default. A word that is no number fails the step and gives 0, so
    // callers must look at hasFailed before they act.
    float GetNumber(const Line& line, size_t word, float otherwise = 0) {
        if (word >= line.words.size())
            return otherwise;
        const std::optional<float> number = ReadNumber<float>(line.words[word]);
        if (!number)
            Fail(line, "\"" + line.words[word] + "\" is no number");
        return number.value_or(0);
    }
    // Pointer 0 is the one that Input::WasPressed and Input::GetPosition follow.
    void Push(PointerInput::Kind kind, Vector2 place) { InputQueue::Push(PointerInput{kind, 0, place}); }

    // Counts unscaled time, so it also ends while the game's time stands still. For 0 seconds it
    // waits no frame at all.
    Routine Pause(float seconds) {
        for (float waited = 0; waited < seconds; waited += Clock::GetUnscaledDeltaTime())
            co_yield NextFrame();
    }

    // Why a finger can't reach the object now; empty when it can. Notes the place.
    std::string Aim(const SceneObject* object) {
        if (!object)
            return "is not there";
        const Vector2 place = FindOnScreen(*object);
        constexpr float kTremble = 0.5f; // of buttons that breathe
        // Stores the new place even when it reports movement, so the next frame compares with this
        // one. An object at a new place therefore needs at least two looks before it counts as
        // resting.
        if (glm::distance(std::exchange(m_place, place), place) > kTremble)
            return "never rests";
        const std::vector<PointerHit>& hits = Input::FindUnder(place);
        if (hits.empty())
            return "takes no pointers";
        const SceneObject* top = hits.front().object.Get();
        // A hit on something inside the object will do, such as the label of a button.
        return top->IsBelow(*object) ? "" : "is covered by " + top->GetPath();
    }

    // Leaves the place in m_place, for Tap and Drag. "tap 540 960" on a screen of 720 by 1280 aims
    // at pixel 360, 640 and does not ask what is there. A path is tried each frame until the
    // object can be reached, and when patience ends the last problem is reported.
    Routine Reach(Line line) {
        if (ReadNumber<float>(line.words[1])) {
            m_place = Vector2(GetNumber(line, 1), GetNumber(line, 2)) * GetUnit();
            co_return;
        }
        std::string problem = Aim(Find(line.words[1]));
        for (ScriptPatience patience(kPatience); !problem.empty() && !patience.IsOver();) {
            co_yield NextFrame();
            problem = Aim(Find(line.words[1]));
        }
        if (!problem.empty())
            Fail(line, "\"" + line.words[1] + "\" " + problem);
    }

    Routine Tap(Line line) {
        co_yield Reach(line);
        if (!hasFailed)
            co_yield InputScript::Tap(m_place);
    }

    Routine Drag(Line line) {
        co_yield Reach(line);
        // The way follows the start, which takes one word or two. In "drag List 0 300" it begins
        // at word 2, in "drag 540 960 0 300" at word 3. A duration may come after it.
        const size_t next = ReadNumber<float>(line.words[1]) ? 3 : 2;
        const Vector2 way = Vector2(GetNumber(line, next), GetNumber(line, next + 1)) * GetUnit();
        const float seconds = GetNumber(line, next + 2, 0.3f);
        // Asked before the press, so a bad line leaves no finger down.
        if (hasFailed)
            co_return;
        const Vector2 start = m_place;
        Push(PointerInput::Kind::Pressed, start);
        for (float time = 0; time < seconds;) {
            co_yield NextFrame();
            time += Clock::GetUnscaledDeltaTime();
            // The last frame usually overshoots the time, and the clamp keeps the finger from
            // passing the end. With 0 seconds the loop is skipped, so nothing is divided by zero.
            Push(PointerInput::Kind::Moved, start + way * Clamp01(time / seconds));
        }
        Push(PointerInput::Kind::Released, start + way);
        // Gives Input a frame to work off the release before the next step begins.
        co_yield NextFrame();
    }

    Routine Until(Line line) {
        // A third word replaces the usual patience: "until Menu 30" waits up to 30 seconds.
        ScriptPatience patience(double(GetNumber(line, 2, float(kPatience))));
        while (!Find(line.words[1])) {
            if (patience.IsOver()) {
                Fail(line, "\"" + line.words[1] + "\" is not there");
                co_return;
            }
            co_yield NextFrame();
        }
    }

    Routine Wait(Line line) { co_yield Pause(GetNumber(line, 1)); }

    Routine Press(Line line) {
        const std::optional<Key> key = ReadKey(line.words[1]);
        if (!key) {
            Fail(line, "there is no key \"" + line.words[1] + "\"");
            co_return;
        }
        InputQueue::Push(KeyInput{.key = *key});
        // Both can go into the same frame, because Input notes a key when it goes down and ignores
        // its release.
        InputQueue::Push(KeyInput{.key = *key, .isDown = false});
        co_yield NextFrame();
    }

    Routine Type(Line line) {
        // Only one word is typed, so text with spaces has to stand in quotes.
        InputQueue::Push(TextInput{line.words[1]});
        co_yield NextFrame();
    }

    Routine Shoot(Line line) {
        InputScript::AskForPicture(line.words[1]);
        co_yield NextFrame();
    }

    // After a picture, so that what is uploaded only once is there.
    Routine Count(Line line) {
        // Asks the window directly and names no file, so TakePicture writes nothing for this first
        // picture.
        Window::AskForPicture();
        co_yield NextFrame();
        const std::string file = line.words.size() > 1 ? line.words[1] : "";
        InputScript::AskForPicture(file);
        // Has to come before the frame whose counters are read below.
        GraphicsDevice::CountLayers();
        co_yield NextFrame();
        const DrawCounters& counters = GraphicsDevice::GetCounters();
        std::ostringstream text;
        // Three vertices make a triangle: 300 vertices are reported as 100.
        text << file << (file.empty() ? "" : ": ") << counters.drawCalls << " draw calls, " << counters.vertices / 3
             << " triangles, " << counters.uploads << " uploads of " << counters.uploadedBytes << " bytes, each pixel drawn "
             << std::fixed << std::setprecision(2) << counters.layers << " times";
        Log(text.str());
    }

    Routine Call(Line line) {
        const SceneObject* object = Find(line.words[1]);
        if (!object) {
            Fail(line, "\"" + line.words[1] + "\" is not there");
            co_return;
        }
        // The first component with an action of that name gets the call, and the others are not
        // asked.
        for (Component* component : object->GetComponents())
            if (const Action* action = component->GetType().FindAction(line.words[2])) {
                const std::string text = line.words.size() > 3 ? line.words[3] : "";
                // The action's argument is an index into the alternatives of ActionArgument. If it
                // is that of a string, the word is passed as it stands. Otherwise it is read as a
                // number, and a missing or unreadable word becomes 0.
                action->Call(*component, action->argument == ActionArgument(text).index()
                                             ? ActionArgument(text)
                                             : ActionArgument(ReadNumber<float>(text).value_or(0)));
                co_yield NextFrame();
                co_return;
            }
        Fail(line, "\"" + line.words[1] + "\" can't " + line.words[2]);
    }

    Routine Quit(Line /*line*/) {
        Application::Quit();
        co_return;
    }

    std::string m_name;
    // Where the next press goes, in pixels. For Aim it is also the place seen at the look before.
    Vector2 m_place{0, 0};
};

// Stays set after the script has ended, so that HasFailed can still be asked.
Ref<ScriptPlayer> g_player;

} // namespace

// Each call adds the time of one frame, so it must be called once per frame. Real time has to pass
// as well: if frames run faster than the clock, the waited seconds alone do not end it.
bool ScriptPatience::IsOver() {
    m_waited += double(Clock::GetUnscaledDeltaTime());
    return m_waited > m_seconds && std::chrono::steady_clock::now() - m_start >= TimeForWorkers;
}

bool InputScript::Play(std::string_view text, std::string name) {
    std::vector<Line> lines;
    std::istringstream stream{std::string(text)};
    bool isGood = true;
    std::string content;
    for (int number = 1; std::getline(stream, content); ++number) {
        std::istringstream rest(content);
        Line line{number, {}};
        // Quotes hold a word together: tap "Main Menu/Play" gives two words. A # makes a comment
        // only at the start of a line, and later words may begin with it.
        for (std::string word; rest >> std::quoted(word) && !(line.words.empty() && word.starts_with('#'));)
            line.words.push_back(word);
        if (line.words.empty())
            continue;
        const ScriptPlayer::Command* command = ScriptPlayer::FindCommand(line.words[0]);
        if (!command || line.words.size() < command->words) {
            LogError(name + ":" + std::to_string(number) + ": " + (command ? "something is missing" : "unknown step") + ": " +
                     content);
            // Goes on reading, so that one attempt reports all the bad lines.
            isGood = false;
        }
        lines.push_back(std::move(line));
    }
    // Returns before the old player is touched, so a bad script does not stop a running one.
    if (!isGood)
        return false;
    if (g_player)
        Destroy(&g_player->GetObject());
    SceneObject& host = SceneObject::Create("InputScript");
    // Otherwise a step that leads to another scene would end the script.
    KeepAcrossScenes(host);
    ScriptPlayer& player = host.AddComponent<ScriptPlayer>();
    g_player = &player;
    player.running = player.StartRoutine(player.Run(std::move(name), std::move(lines)));
    return true;
}

bool InputScript::PlayFile(const std::filesystem::path& file) {
    const std::optional<std::string> text = ReadFile(file);
    if (!text)
        LogError("There is no input script " + file.string());
    return text && Play(*text, file.filename().string());
}

// Holds the finger for at least one frame. With frames of 0.02 seconds the sum goes 0.02, 0.04,
// 0.06, so it leaves after three.
Routine InputScript::Tap(Vector2 place) {
    InputQueue::Push(PointerInput{PointerInput::Kind::Pressed, 0, place});
    for (float held = 0; held < kTapTime; held += Clock::GetUnscaledDeltaTime())
        co_yield NextFrame();
    InputQueue::Push(PointerInput{PointerInput::Kind::Released, 0, place});
    co_yield NextFrame();
}

void InputScript::AddStep(std::string_view name, Routine (*step)()) {
    // When the name is already there, emplace keeps the earlier step.
    ScriptPlayer::OtherSteps().emplace(name, step);
}

bool InputScript::IsPlaying() {
    return g_player && g_player->running.IsRunning();
}

bool InputScript::HasFailed() {
    // False while a script runs without trouble, and when none was ever played.
    return g_player && (g_player->hasFailed || (!g_player->hasEnded && !IsPlaying())); // an exception may have ended it
}

void InputScript::AskForPicture(std::string file) {
    if (!g_player)
        return;
    // Only one name is kept, so a second request before the picture is taken replaces the first.
    g_player->wantedPicture = std::move(file);
    Window::AskForPicture();
}

void InputScript::TakePicture() {
    if (!g_player || g_player->wantedPicture.empty())
        return;
    // Takes the name away, so each request writes one file.
    const std::string file = std::exchange(g_player->wantedPicture, {});
    if (Window::IsOpen())
        WriteFile(file, WritePng(Window::TakePicture()));
    else
        LogWarning("Without a window there is no picture for " + file);
}

} // namespace engine
