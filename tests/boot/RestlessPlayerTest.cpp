// Players who tap, swipe and go back all the time, through loads and fades, on whatever is there. Some of them are lucky and win
// what they play.
#include "backend/BrixoOstrelManager.h"
#include "backend/OstrelSettings.h"
#include "boot/BootScript.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/LevelPlayer.h"
#include "diary/DiaryManager.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Input.h"
#include "engine/canvas/ScrollView.h"
#include "engine/core/Application.h"
#include "engine/core/RectTransform.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/Screen.h"
#include "engine/text/Text.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/MoveChoice.h"
#include "match3/rules/MatchRules.h"
#include "match3/rules/SeededRandom.h"
#include "menu/MenuController.h"
#include "menu/MultiScroller.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/SceneController.h"
#include "services/SceneServices.h"
#include "support/PlayerFolder.h"
#include "tutorials/FtueManager.h"
#include "ui/PopupManager.h"

#include <array>
#include <random>

using engine::InputQueue;
using engine::Key;
using engine::PointerInput;
using engine::Vector2;
using game::MenuController;
using game::SceneController;

namespace {

class RestlessPlayer : public test::PlayerFolder, public testing::WithParamInterface<unsigned> {
protected:
    RestlessPlayer() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        game::OstrelSettings::SetServer(""); // its time-outs are real time
        failOnErrors = false;
        if (IsFar())
            SaveFarPlayer();
        game::FtueManager::Enabled = !IsFar();
        Start();
    }

    // Every other one has come to a later chapter and is taught no more: all screens are open.
    static bool IsFar() { return GetParam() % 2 == 0; }
    static bool IsLucky() { return GetParam() % 4 >= 2; }
    static void SaveFarPlayer() {
        game::PlayerProfile profile;
        profile.AppVersion = engine::BuildFacts::GetVersion();
        profile.Name = "Ada";
        profile.DiarySettings.ChapterID = profile.DiarySettings.TransitionShownChapter = std::to_string(2 + GetParam() / 2 % 7);
        profile.DiarySettings.DayNumber = profile.DiarySettings.TransitionShownDay = 1;
        game::Transaction start(game::TransactionType::InitialInventory, game::TransactionEnvironment::InitialInventory);
        start.items = {{"coins", 5000}, {"diamonds", 100}, {"lives", 5}, {"Outfit_F_N010", 1}, {"Shoes_F_N002", 1}};
        profile.Inventory.ApplyTransaction(start);
        game::DataSaver files;
        files.SavePlayerProfile(profile, false);
        files.FinishSaves();
    }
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
            if (game::PlayerManager* const players = game::PlayerManager::Instance())
                players->GetDataSaver().FinishSaves(); // what other threads do is over with each frame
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

    // Where a finger would use something.
    static std::vector<Vector2> FindControls() {
        std::vector<Vector2> places;
        for (engine::Component* component : engine::FindComponentsOfType(engine::TypeOf<engine::Control>())) {
            const auto* const control = static_cast<engine::Control*>(component);
            const engine::RectTransform* const rect = control->GetObject().FindRect();
            if (!rect || !control->CanBeUsed())
                continue;
            const Vector2 place = rect->TransformPoint(engine::Vector3(rect->GetRect().Centre(), 0));
            const std::vector<engine::PointerHit>& hits = engine::Input::FindUnder(place);
            if (!hits.empty() && hits.front().object->IsBelow(control->GetObject()))
                places.push_back(place);
        }
        return places;
    }
    void UseSomething() {
        const std::vector<Vector2> controls = FindControls();
        if (!controls.empty())
            Tap(controls[size_t(Draw(int(controls.size())))]);
    }

    // One piece of each kind is enough for a lucky player, and he sees the best move.
    void PlayWell() {
        auto* const objectives = engine::FindComponentOfType<game::Match3ObjectiveSet>();
        auto* const level = engine::FindComponentOfType<game::BoardManager>();
        if (!objectives || !level)
            return;
        for (game::Match3StarObjective& group : objectives->GetStarObjectives())
            for (game::Match3Objective& objective : group.Objectives)
                if (!objective.Completed && !objective.CountsDown())
                    objective.TargetCount -= objective.GetLeftToDo() - 1;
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
            const std::vector<Vector2> controls = FindControls();
            if (controls.size() > 1) {
                InputQueue::Push(PointerInput{PointerInput::Kind::Pressed, 1, controls.back()});
                Tap(controls.front(), 0);
                InputQueue::Push(PointerInput{PointerInput::Kind::Released, 1, controls.back()});
            }
            return;
        }
        default:
            return UseSomething();
        }
    }

    // None while a prize box takes their place.
    static const engine::SceneObject* FindPages() { return engine::FindObjectByName("Strip"); }
    static bool IsHome() {
        const MenuController* const menu = MenuController::Instance();
        const game::PopupManager* const popups = game::PopupManager::Instance();
        return menu && !SceneController::IsLoading() && menu->GetCurrentScreen() == MenuController::SCREEN_HOME &&
               menu->IsMenuVisible() && popups && popups->GetPopupsCount() == 0 && FindPages() &&
               game::DiaryManager::IsInState(game::DiaryManager::EDiaryManagerState::ReadyToPlayLevel);
    }
    static bool IsLoading() { return SceneController::IsLoading() && !engine::Application::IsQuitting(); }
    // Somebody who takes his time: one thing after the other, until nothing asks for him.
    bool FindsHome() {
        test::Patience patience;
        for (int tries = 0; tries < 400 || patience; ++tries) {
            RunOn(30);
            for (int i = 0; i < 200'000 && IsLoading(); ++i)
                RunOn(1);
            ComeBack();
            if (IsHome())
                return true;
            if (tries % 4 == 1 && game::LevelPlayer::IsLevelWaiting())
                PlayWell();
            else if (tries % 4 == 3 && game::PopupManager::Instance()) // before that it ends the game
                InputQueue::Push(engine::KeyInput{Key::Back});
            else
                UseSomething();
        }
        return false;
    }
    // It rests on its screen, and no finger has left one of its lists behind that scrolls no more.
    void ExpectMenuIsWhole() {
        RunOn(20);
        if (!IsHome())
            return;
        const engine::RectTransform& strip = *FindPages()->FindRect();
        EXPECT_NEAR(strip.GetAnchoredPosition().x, -strip.GetWidth() * 2 / 5, 1);
        for (const engine::Component* const list : engine::FindComponentsOfType(engine::TypeOf<game::MultiScroller>(), true))
            EXPECT_TRUE(list->GetComponent<engine::ScrollView>()->IsEnabled()) << list->GetPath();
    }
    static std::string GetWords(const engine::SceneObject& object) {
        std::string words;
        for (const engine::Text* const text : object.GetComponentsInChildren<engine::Text>())
            words += " \"" + text->GetText() + "\"";
        return words;
    }
    // For the reader of a failure.
    static std::string DescribeScreen() {
        std::string text = "scenes:";
        for (const engine::Scene* const scene : engine::Scene::GetAll())
            text += " " + scene->GetName();
        if (const SceneController* const scenes = SceneController::Instance())
            text += ", loading: " + std::to_string(int(scenes->LoadingState()));
        if (game::SceneServices& services = game::SceneServices::Get(); services.IsBooting() || services.IsLoadingDance())
            text += services.IsBooting() ? ", starting up: " + game::BootScriptStatic::GetStage() : ", learning a dance";
        if (game::DiaryManager::ms_sm)
            text += ", the diary's state: " + std::to_string(int(game::DiaryManager::ms_sm->GetCurrentState()));
        if (const game::PopupManager* const popups = game::PopupManager::Instance())
            for (size_t i = 0; i < popups->GetPopupsCount(); ++i)
                text += ", popup " + popups->GetPopup(i)->GetPath() + GetWords(popups->GetPopup(i)->GetObject());
        const auto& hits = engine::Input::FindUnder(engine::Screen::GetSize() / 2.f);
        return text + ", in front: " + (hits.empty() ? "nothing" : hits.front().object->GetPath());
    }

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
        FAIL() << DescribeScreen() << log;
    }
}

// RESTLESS_PLAYERS=500 makes a long evening of it.
unsigned CountPlayers() {
    const char* const wanted = std::getenv("RESTLESS_PLAYERS");
    return wanted ? unsigned(std::atoi(wanted)) : 6;
}
INSTANTIATE_TEST_SUITE_P(Seeds, RestlessPlayer, testing::Range(1u, CountPlayers() + 1));

} // namespace
