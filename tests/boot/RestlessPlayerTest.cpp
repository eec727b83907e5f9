// Players who tap, swipe and go back all the time, through loads and fades, on whatever is there. Some of them are lucky and win
// what they play.
#include "backend/BrixoOstrelManager.h"
#include "backend/OstrelSettings.h"
#include "boot/FarPlayer.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/LuckyPlayer.h"
#include "boot/OneThread.h"
#include "boot/PatientPlayer.h"
#include "boot/PlayerEyes.h"
#include "engine/canvas/ScrollView.h"
#include "engine/core/Application.h"
#include "engine/core/RectTransform.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/Screen.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/MoveChoice.h"
#include "match3/rules/MatchRules.h"
#include "match3/rules/SeededRandom.h"
#include "menu/MultiScroller.h"
#include "support/PlayerFolder.h"
#include "tutorials/FtueManager.h"
#include "ui/PopupManager.h"

#include <array>
#include <random>

using engine::InputQueue;
using engine::Key;
using engine::PointerInput;
using engine::Vector2;

namespace {

class RestlessPlayer : public test::PlayerFolder, public testing::WithParamInterface<unsigned> {
protected:
    RestlessPlayer() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        game::OstrelSettings::SetServer(""); // its time-outs are real time
        failOnErrors = false;
        if (IsFar())
            test::SaveFarPlayer(2 + GetParam() / 2 % 7);
        game::FtueManager::Enabled = !IsFar();
        engine::InputScript::AddStep("come", &test::PatientPlayer::ComeToPlay);
        Start();
    }

    // Every other one has come to a later chapter and is taught no more: all screens are open.
    static bool IsFar() { return GetParam() % 2 == 0; }
    static bool IsLucky() { return GetParam() % 4 >= 2; }
    static void Start() {
        game::BrixoOstrelManager::Instance();
        engine::LoadScene("Boot");
    }
    // Who has left the game by accident starts it again.
    void ComeBack() {
        if (!engine::Application::IsQuitting())
            return;
        engine::DestroyEverything();
        Start();
    }

    int Draw(int choices) { return int(m_chance() % unsigned(choices)); }
    Vector2 DrawPlace() {
        const Vector2 screen = engine::Screen::GetSize();
        return {float(Draw(int(screen.x))), float(Draw(int(screen.y)))};
    }
    void RunOn(int frames) {
        constexpr double kSeconds = 1.0 / 30;
        for (int i = 0; i < frames && !engine::Application::IsQuitting(); ++i) {
            RunFrames(1, kSeconds);
            m_oneThread.FinishWork();
        }
    }
    static void Push(PointerInput::Kind kind, Vector2 place) { InputQueue::Push(PointerInput{kind, 0, place}); }
    void Tap(Vector2 place, int frames = 1) {
        Push(PointerInput::Kind::Pressed, place);
        RunOn(frames);
        Push(PointerInput::Kind::Released, place);
    }
    void Swipe(Vector2 from, Vector2 to, int frames) {
        Push(PointerInput::Kind::Pressed, from);
        for (int i = 1; i <= frames; ++i) {
            RunOn(1);
            Push(PointerInput::Kind::Moved, engine::Lerp(from, to, float(i) / float(frames)));
        }
        Push(PointerInput::Kind::Released, to);
    }

    void UseSomething() {
        const std::vector<test::SeenControl> controls = test::PlayerEyes::FindControls();
        if (!controls.empty())
            Tap(controls[size_t(Draw(int(controls.size())))].place);
    }

    // One piece of each kind is enough for a lucky player, and he sees the best move.
    void PlayWell() {
        auto* const objectives = engine::FindComponentOfType<game::Match3ObjectiveSet>();
        auto* const level = engine::FindComponentOfType<game::BoardManager>();
        if (!objectives || !level)
            return;
        test::LuckyPlayer::WantLittle();
        const auto move = game::ChooseMove(*level, *objectives, m_moves);
        if (!move)
            return;
        const game::TileCoord to = game::MatchRules::GetX2Y2(move->x, move->y, move->move);
        level->HandleBoardDrag(move->x, move->y, to.X, to.Y);
        RunOn(60);
    }

    // The phone is turned, unfolded, or shares its screen.
    void ChangeShape() {
        static constexpr std::array<Vector2, 5> kShapes{{{1080, 1920}, {1080, 2340}, {1920, 1080}, {1536, 2048}, {700, 1900}}};
        engine::Screen::Set(kShapes[size_t(Draw(int(kShapes.size())))]);
    }

    void DoAnything() {
        if (Draw(30) == 0)
            ChangeShape();
        if (IsLucky() && game::LevelPlayer::IsLevelWaiting() && Draw(2) > 0)
            return PlayWell();
        switch (Draw(8)) {
        case 0:
            return Tap(DrawPlace(), Draw(4));
        case 1: { // sometimes another finger is there as well
            const bool isAlone = Draw(3) > 0;
            if (!isAlone)
                InputQueue::Push(PointerInput{PointerInput::Kind::Pressed, 1, DrawPlace()});
            Swipe(DrawPlace(), DrawPlace(), 1 + Draw(8));
            if (!isAlone) {
                InputQueue::Push(PointerInput{PointerInput::Kind::Moved, 1, DrawPlace()});
                InputQueue::Push(PointerInput{PointerInput::Kind::Released, 1, DrawPlace()});
            }
            return;
        }
        case 2:
            if (!game::PopupManager::Instance() && Draw(10) > 0) // it would end the game at once
                return;
            return InputQueue::Push(engine::KeyInput{Key::Back});
        case 3: { // two at once
            const std::vector<test::SeenControl> controls = test::PlayerEyes::FindControls();
            if (controls.size() > 1) {
                InputQueue::Push(PointerInput{PointerInput::Kind::Pressed, 1, controls.back().place});
                Tap(controls.front().place, 0);
                InputQueue::Push(PointerInput{PointerInput::Kind::Released, 1, controls.back().place});
            }
            return;
        }
        default:
            return UseSomething();
        }
    }

    // Somebody who takes his time and has no Back key, from wherever the restless one has ended. He plays the levels that he
    // meets.
    bool FindsHome() {
        constexpr int kMostLevels = 20, kMostMoves = 60;
        for (int level = 0; level < kMostLevels; ++level) {
            engine::InputScript::Play("come", "home");
            while (engine::InputScript::IsPlaying() && !engine::Application::IsQuitting())
                RunOn(1);
            if (engine::InputScript::HasFailed())
                return false;
            ComeBack();
            if (test::PatientPlayer::IsHome())
                return true;
            for (int move = 0; move < kMostMoves && engine::FindComponentOfType<game::BoardManager>(); ++move)
                game::LevelPlayer::IsLevelWaiting() ? PlayWell() : RunOn(30);
        }
        return false;
    }
    // It rests on its screen, and no finger has left one of its lists behind that scrolls no more.
    void ExpectMenuIsWhole() {
        RunOn(20);
        const engine::SceneObject* const pages = engine::FindObjectByName("Strip");
        if (!test::PatientPlayer::IsHome() || !pages)
            return;
        const engine::RectTransform& strip = *pages->FindRect();
        EXPECT_NEAR(strip.GetAnchoredPosition().x, -strip.GetWidth() * 2 / 5, 1);
        for (const engine::Component* const list : engine::FindComponentsOfType(engine::TypeOf<game::MultiScroller>(), true))
            EXPECT_TRUE(list->GetComponent<engine::ScrollView>()->IsEnabled()) << list->GetPath();
    }
    const test::OneThread m_oneThread;
    std::minstd_rand m_chance{GetParam()};
    game::SeededRandom m_moves{int32_t(GetParam())};
};

TEST_P(RestlessPlayer, NeverEndsOnADeadScreen) {
    for (int round = 0; round < 3; ++round) {
        for (int i = 0; i < 150; ++i) {
            DoAnything();
            RunOn(Draw(12));
            ComeBack();
        }
        if (FindsHome()) {
            ExpectMenuIsWhole();
            continue;
        }
        std::string log;
        for (const std::string& line : TakeLog())
            if (line.starts_with("error: ") || line.starts_with("exception: "))
                log += "\n" + line;
        FAIL() << test::PlayerEyes::Describe() << log;
    }
}

// RESTLESS_PLAYERS=500 makes a long evening of it.
unsigned CountPlayers() {
    const char* const wanted = std::getenv("RESTLESS_PLAYERS");
    return wanted ? unsigned(std::atoi(wanted)) : 6;
}
INSTANTIATE_TEST_SUITE_P(Seeds, RestlessPlayer, testing::Range(1u, CountPlayers() + 1));

} // namespace
