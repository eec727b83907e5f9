// What whole screens cost the main thread a frame. Mesa is told to draw nothing, so that only the game's part counts.
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Toggle.h"
#include "engine/core/Frame.h"
#include "engine/core/RectTransform.h"
#include "engine/data/SceneLoading.h"
#include "engine/data/Template.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Window.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/friends/FacebookLeaderboard.h"
#include "tournaments/leaderboards/TournamentLeaderboard.h"

#include <benchmark/benchmark.h>
#include <cstdlib>

using namespace engine;

namespace {

// Times frames of whole game screens in a hidden window. Each benchmark keeps a Screen for as long
// as it runs: making it sets up the game and the window, and its end clears both away. Most then
// bring up a page and hand over to Measure, which lets the screen settle and times one frame a
// pass, after an optional change. HundredPlayersClimb and ThousandRowsAppear have timed loops of
// their own, since they must rebuild what they show.
class Screen {
public:
    Screen() {
        // Has to be set before the window opens, because the graphics driver takes it from the
        // environment when it starts.
        setenv("GALLIUM_NOOP", "true", 1);
        game::RegisterGameTypes();
        game::ConnectGameServices();
        Window::Open({.width = 1080, .height = 1920, .isHidden = true});
    }
    ~Screen() {
        // The objects go first, while the window is still open.
        DestroyEverything();
        Window::Close();
    }
    static void Draw(int frames = 1) {
        for (; frames > 0; --frames) {
            RunFrame(1.0 / 60);
            Window::Show();
        }
    }
    // The change is a plain function pointer, so a lambda passed here cannot capture anything. It
    // gets the number of the pass, from 0, and runs inside the timing.
    static void Measure(benchmark::State& state, void (*change)(int frame) = nullptr) {
        // More than three seconds of game time, so that opening movements do not count as rest.
        Draw(200);
        int frame = 0;
        for (auto _ : state) {
            if (change)
                change(frame++);
            Draw();
        }
        // What the last frame left in the counters, not a sum over all passes.
        state.counters["calls"] = GraphicsDevice::GetCounters().drawCalls;
        state.counters["triangles"] = GraphicsDevice::GetCounters().vertices / 3;
        state.counters["uploaded"] = double(GraphicsDevice::GetCounters().uploadedBytes);
    }
};

void OpenPage(const std::string& page) {
    LoadScene("Gallery");
    // The new scene gets two frames before its objects are looked up by name.
    Screen::Draw(2);
    FindObjectByName("Gallery")->FindChild("Bar")->FindChild(page)->GetComponent<Toggle>()->SetOn(true);
}

void PageAtRest(benchmark::State& state, const char* page) {
    const Screen screen;
    OpenPage(page);
    Screen::Measure(state);
}
BENCHMARK_CAPTURE(PageAtRest, pictures, "Pictures")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PageAtRest, texts, "Texts")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PageAtRest, list, "List")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PageAtRest, popups, "Popups")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PageAtRest, effects, "Effects")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PageAtRest, dance, "Dance")->Unit(benchmark::kMillisecond);

void MenuAtRest(benchmark::State& state) {
    const Screen screen;
    game::StartAt("Menu");
    // Ten seconds of game time, on top of the 200 frames that Measure adds.
    Screen::Draw(600);
    Screen::Measure(state);
}
BENCHMARK(MenuAtRest)->Unit(benchmark::kMillisecond);

void ThousandRowsScroll(benchmark::State& state) {
    const Screen screen;
    OpenPage("List");
    // Goes from 1 down by 1/2000 a frame, then jumps back to 1, so every frame finds the list at a
    // new position.
    Screen::Measure(state, [](int frame) {
        static_cast<ScrollView*>(FindComponentOfType(TypeOf<ScrollView>()))->SetVerticalPosition(1 - float(frame % 2000) / 2000);
    });
}
BENCHMARK(ThousandRowsScroll)->Unit(benchmark::kMillisecond);

void HundredPlayersScroll(benchmark::State& state) {
    const Screen screen;
    game::StartAt("Sample");
    Screen::Draw(200);
    const auto cup = std::make_shared<game::Leaderboard>();
    cup->Status = game::LeaderboardStatus::Entered;
    cup->Players.emplace(100);
    // Scores fall from 900,000 to 801,000, so the players are already in order of rank.
    for (size_t i = 0; i < 100; ++i) {
        (*cup->Players)[i].OstrelID = "bot-" + std::to_string(i);
        (*cup->Players)[i].Score = 900'000 - 1000 * int(i);
    }
    SceneObject& canvas = SceneObject::CreateWithRect("Canvas");
    canvas.AddComponent<Canvas>();
    auto& page = Asset<Template>("TournamentScreen")->InstantiateAs<game::TournamentScreen>(&canvas);
    page.StartRoutine(page.GetTable()->GetPlayers(cup, nullptr));
    page.ShowTable(*cup);
    // Static because the function given to Measure cannot capture it. It is assigned anew on each
    // run, as every run has its own Screen and page.
    static Ref<ScrollView> list;
    list = page.GetTable()->GetObject().GetComponentInChildren<ScrollView>();
    // One way through the list takes 200 frames, ten times fewer than in ThousandRowsScroll.
    Screen::Measure(state, [](int frame) { list->SetVerticalPosition(1 - float(frame % 200) / 200); });
}
BENCHMARK(HundredPlayersScroll)->Unit(benchmark::kMillisecond);

// From the hundredth place to the first.
void HundredPlayersClimb(benchmark::State& state) {
    const Screen screen;
    game::StartAt("Sample");
    Screen::Draw(200);
    SceneObject& canvas = SceneObject::CreateWithRect("Canvas");
    canvas.AddComponent<Canvas>();
    auto& table = Asset<Template>("FriendsTable")->InstantiateAs<game::FacebookLeaderboard>(&canvas);
    table.GetObject().SetActive(true);
    for (auto _ : state) {
        // True at the end of a climb: the table is then built afresh with the clock stopped, so
        // the timed frames are those of the climb.
        if (!table.IsAnimating()) {
            state.PauseTiming();
            game::FacebookLeaderboard::Entries entries;
            // The others score from 20,000 down to 5,150. The player's 0 is below them all and the
            // 50,000 given further down is above them all, so the climb passes every row.
            for (int i = 0; i < 100; ++i)
                entries.emplace_back(std::make_shared<game::FacebookLeaderboardEntry>())->Score = 20'000 - 150 * i;
            game::FacebookLeaderboard::InsertPlayerInRightSpot(entries, 0);
            table.GenerateLeaderboard(entries, "level", false, false);
            table.SetupToAnimateWholeSequence(50'000);
            Screen::Draw(60); // the table comes in
            state.ResumeTiming();
        }
        Screen::Draw();
    }
}
BENCHMARK(HundredPlayersClimb)->Unit(benchmark::kMillisecond);

void ThousandRowsAppear(benchmark::State& state) {
    const Screen screen;
    SceneObject& canvas = SceneObject::CreateWithRect("Canvas");
    canvas.AddComponent<Canvas>();
    const Asset<Template> list("gallery/List");
    // Making the list, its first frame and its removal are all timed, unlike in the other
    // benchmarks, where the screen stands before the clock starts.
    for (auto _ : state) {
        SceneObject& page = list->Instantiate(&canvas);
        page.SetActive(true);
        Screen::Draw();
        DestroyNow(&page);
    }
}
BENCHMARK(ThousandRowsAppear)->Unit(benchmark::kMillisecond);

void FiveThousandSprites(benchmark::State& state) {
    const Screen screen;
    SceneObject& canvas = SceneObject::CreateWithRect("Sprites");
    canvas.AddComponent<Canvas>();
    for (int i = 0; i < 5000; ++i) {
        SceneObject& object = SceneObject::Create("Sprite", &canvas);
        object.AddComponent<Image>().SetSprite(Asset<Sprite>("coin"));
        // A grid of 50 columns and 100 rows: x runs from -500 to 480 and y from -900 to 882.
        object.FindRect()->SetAnchoredPosition({i % 50 * 20 - 500, i / 50 * 18 - 900});
    }
    Screen::Measure(
        state, !state.range(0) ? nullptr : [](int frame) {
            // Steps of 3 to the left and right take turns, so each sprite changes in every frame
            // and yet stays near its place, however many passes run.
            for (SceneObject* sprite : FindObjectByName("Sprites")->GetChildren())
                sprite->FindRect()->SetAnchoredPosition(sprite->FindRect()->GetAnchoredPosition() +
                                                        Vector2(frame % 2 ? 3 : -3, 0));
        });
}
// Runs twice: with 0 nothing is changed between frames, with 1 every sprite moves.
BENCHMARK(FiveThousandSprites)->ArgName("moving")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
