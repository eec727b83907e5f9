// From the first frame to the menu, as on a phone.
#include "backend/BrixoOstrelManager.h"
#include "backend/OstrelSettings.h"
#include "boot/BootScript.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryQuotePage.h"
#include "engine/canvas/Button.h"
#include "engine/data/Preferences.h"
#include "engine/data/SceneLoading.h"
#include "engine/net/Http.h"
#include "match3/play/BoardManager.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/SceneServices.h"
#include "support/PlayerFolder.h"
#include "tutorials/FtueManager.h"

using engine::FindObjectByName;
using game::PlayerManager;
using game::SceneController;

namespace {

// The fixture loads no scene itself: a test calls ReachMenu(), or loads Boot and then steps
// through RunUntil(). Buttons are found by name and path, so renaming an object in a scene makes a
// tap miss without an error.
class StartUp : public test::PlayerFolder {
protected:
    StartUp() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        game::FtueManager::Enabled = false; // the first menu comes at once
    }

    // What other threads save is over with each frame.
    void RunOn(int frames) {
        for (int i = 0; i < frames; ++i) {
            RunFrames();
            // A Quit() after a given number of frames so finds the file as that frame left it,
            // whatever the speed of the saving thread.
            PlayerManager::Instance()->GetDataSaver().FinishSaves();
        }
    }
    // The condition is asked before the step, and the step comes before the frame, so a condition
    // that already holds runs neither. When the patience is used up it is asked once more for the
    // result, which means that a condition must bear being called again after it came true.
    template <class Condition, class Step>
    bool RunUntil(Condition&& condition, Step&& step) {
        for (test::Patience patience; patience && !condition(); RunOn(1))
            step();
        return condition();
    }
    bool WaitFor(std::string_view name) {
        return RunUntil([&] { return FindObjectByName(name); }, [] {});
    }
    // Does nothing while the root, the path or a usable button is missing, so it can be called in
    // frames before a popup exists. An active object at the path must carry a Button, for that is
    // not checked.
    static void Tap(std::string_view root, std::string_view path) {
        const engine::SceneObject* const object = FindObjectByName(root);
        const engine::SceneObject* const button = object ? object->FindChild(path) : nullptr;
        if (button && button->IsActiveInHierarchy() && button->GetComponent<engine::Button>()->CanBeUsed())
            button->GetComponent<engine::Button>()->Click();
    }
    static void TapPlay() { Tap("Splash", "Area/Buttons/Play"); }
    // A new player's diary lies open until then.
    static void CloseDiary() { Tap("Splash", "Area/TapToContinue"); }
    // Whatever is asked on the way.
    bool ReachMenu() {
        // Two waits follow: the first taps Play and Agree until there is a menu controller, the
        // second closes the diary until the loading is over.
        engine::LoadScene("Boot");
        RunUntil([] { return game::MenuController::Instance(); },
                 [] {
                     TapPlay();
                     Tap("TermsPopup", "Panel/Buttons/Agree");
                 });
        // The first wait's result is dropped, so the controller is asked for again here: loading
        // may also be over because the boot never got as far as the menu.
        return RunUntil([] { return !SceneController::IsLoading(); }, &CloseDiary) && game::MenuController::Instance();
    }
    // Ends the game's objects but leaves the player's files, so the next Boot goes on from them.
    // Static values stay too and have to be reset by the test.
    void Quit() {
        engine::DestroyEverything();
        RunFrames();
    }
};

// The old hall's last night comes before the first menu, until it has been seen or left.
TEST_F(StartUp, OnlyANewPlayerBeginsThirtyYearsAgo) {
    // Comes back when a level or a menu has appeared, whichever is first. isInMenu tells
    // afterwards which of the two it was.
    const auto start = [this] {
        Quit();
        // The generator is static and outlives Quit(). One from the start before would end the
        // wait at once.
        game::BoardManager::Generator = nullptr;
        engine::LoadScene("Boot");
        return RunUntil([] { return game::BoardManager::Generator || game::MenuController::Instance(); },
                        [] {
                            TapPlay();
                            Tap("TermsPopup", "Panel/Buttons/Agree");
                        });
    };
    const auto isInMenu = [] { return game::MenuController::Instance() != nullptr; };
    // The constructor has switched tutorials off, and the night before the first menu comes only
    // with them.
    game::FtueManager::Enabled = true;
    // Both starts have to end in the level with five lives: being killed there neither counts as
    // having seen the night nor costs a life.
    for (int attempt = 0; attempt < 2; ++attempt) { // the first one is killed
        ASSERT_TRUE(start());
        RunOn(100);
        EXPECT_FALSE(isInMenu());
        EXPECT_EQ(PlayerManager::CurrentProfile()->Inventory.Get("lives").Count(), 5);
    }
    ASSERT_TRUE(RunUntil([] { return !SceneController::IsLoading(); }, &CloseDiary));
    // Failing the level is the way of leaving it that counts. The start after this one goes
    // straight to the menu.
    engine::FindComponentOfType<game::BoardManager>()->FailReturnToMenu();
    ASSERT_TRUE(RunUntil([&] { return isInMenu() && !SceneController::IsLoading(); }, [] {}));
    EXPECT_TRUE(engine::Scene::Find("BG01"));
    EXPECT_EQ(game::FtueManager::Instance()->GetCurrentTutorialBinding(), "Welcome-HELLO");
    ASSERT_TRUE(start());
    EXPECT_TRUE(isInMenu());

    PlayerManager::CurrentProfile()->FtueProgress = {}; // as before there was such a night
    // The save and the two frames bring the emptied progress into the file before start() quits.
    // The menu must still come first, so a lack of tutorial progress alone doesn't make a player
    // new.
    PlayerManager::Instance()->SavePlayerProfile();
    RunOn(2);
    ASSERT_TRUE(start());
    EXPECT_TRUE(isInMenu());
}

// The account brings a player who has been here before.
TEST_F(StartUp, ASceneThatTheWrongPlayerWasWaitingForIsNeverSeen) {
    class Account final : public game::SceneServices {
        // The count is raised after it is read: the first call sees 0 and answers "Game", the
        // second sees 1 and answers "Menu", as do later ones.
        std::string GetFirstScene() override { return m_asked++ ? "Menu" : "Game"; }
        int m_asked = 0;
    } account;
    game::SceneServices::Set(&account);
    game::BoardManager::Generator = nullptr;
    EXPECT_TRUE(ReachMenu());
    EXPECT_FALSE(engine::Scene::Find("Game"));
    // The services were given the address of a local object, so it is taken back before that
    // object ends.
    game::SceneServices::Set(nullptr);
}

// Throws in both calls about a place, so that a change of environment meets an exception on its
// way.
class BrokenPlace final : public game::SceneServices {
    void EnvironmentChanged(const std::string&) override { throw std::runtime_error("no camera"); }
    void PrepareEnvironment() override { throw std::runtime_error("no weather"); }
};

TEST_F(StartUp, AsksForTheTermsOnceAndGivesANewPlayerSomething) {
    engine::LoadScene("Boot");
    ASSERT_TRUE(WaitFor("Buttons"));
    TapPlay();
    // The second tap comes without a frame between, as from an impatient player, and must not
    // disturb the start.
    TapPlay();
    RunOn(60);
    EXPECT_TRUE(FindObjectByName("TermsPopup"));
    EXPECT_FALSE(FindObjectByName("BootScript"));
    Tap("TermsPopup", "Panel/Buttons/Agree");
    ASSERT_TRUE(WaitFor("Hub"));
    EXPECT_EQ(PlayerManager::CurrentProfile()->Inventory.Get("coins").Count(), 250);
    EXPECT_EQ(game::BootScriptStatic::GetStage(), "");
    EXPECT_TRUE(RunUntil([] { return !FindObjectByName("Splash"); }, &CloseDiary));

    Quit();
    engine::LoadScene("Boot");
    ASSERT_TRUE(WaitFor("Buttons"));
    // Agree is not tapped this time. If the terms were asked for again, the wait for the hub would
    // run out.
    TapPlay();
    EXPECT_TRUE(WaitFor("Hub"));
    // Still 250 and not 500: the present for a new player is given once, not at each start.
    EXPECT_EQ(PlayerManager::CurrentProfile()->Inventory.Get("coins").Count(), 250);
}

TEST_F(StartUp, ReachesTheMenuAfterAnEndAtAnyMoment) {
    // Nothing is cleaned between the rounds, so a start also has to cope with whatever the cut
    // before it left in the files. The last one, in ReachMenu(), runs to its end.
    for (const int frames : {1, 4, 20, 45, 70, 90, 110, 140}) {
        SCOPED_TRACE(frames);
        engine::LoadScene("Boot");
        for (int i = 0; i < frames; ++i) {
            TapPlay();
            Tap("TermsPopup", "Panel/Buttons/Agree");
            RunOn(1);
        }
        Quit();
    }
    EXPECT_TRUE(ReachMenu());
}

TEST_F(StartUp, ReachesTheMenuWithDamagedFiles) {
    failOnErrors = false; // they are told
    // One file breaks off in the middle of its JSON, the other isn't a profile at all.
    engine::WriteFile(m_folder / "preferences.json", "{\"CurrentEnvironment\": ");
    engine::WriteFile(m_file, "no profile");
    EXPECT_TRUE(ReachMenu());
    game::DiaryQuotePage::ForceShowPoster = false; // of the player who lost his
}

TEST_F(StartUp, DoesNotWaitForABackendWithoutANetwork) {
    game::OstrelSettings::SetServer("http://127.0.0.1:9");
    game::OstrelSettings::SetRetryTime(1000);
    engine::SetNetworkReachable(false);
    // The result is dropped: the call is made for its effect, once the server is set and before
    // Boot loads.
    game::BrixoOstrelManager::Instance();
    EXPECT_TRUE(ReachMenu());
    engine::SetNetworkReachable({});
    game::OstrelSettings::SetRetryTime(10);
    game::OstrelSettings::SetServer("");
}

// It takes every request and never ends an answer.
class Trickle final : public engine::HttpTransport {
    // Keeping the operation holds it alive and unfinished, so whoever sent it goes on waiting.
    void Send(std::shared_ptr<engine::HttpOperation> operation) override { m_operations.push_back(std::move(operation)); }
    std::vector<std::shared_ptr<engine::HttpOperation>> m_operations;
};

TEST_F(StartUp, WaitsForALineThatTricklesNoLongerThanAPlayerDoes) {
    Trickle line;
    engine::SetHttpTransport(&line);
    game::OstrelSettings::SetServer("http://server/");
    game::BrixoOstrelManager::Instance();
    engine::LoadScene("Boot");
    const auto isStarting = [] { return game::BootScriptStatic::IsBusy(); };
    ASSERT_TRUE(RunUntil(isStarting, [] {
        TapPlay();
        Tap("TermsPopup", "Panel/Buttons/Agree");
    }));
    bool isMenuEarly = false;
    // Looks for a menu in the frames in which the start is still busy, and |= keeps an early sight
    // of it. Since the condition is asked first, a menu that comes with the end of the start isn't
    // early.
    EXPECT_TRUE(RunUntil([&] { return !isStarting(); }, [&] { isMenuEarly |= game::MenuController::Instance() != nullptr; }))
        << game::BootScriptStatic::GetStage();
    EXPECT_FALSE(isMenuEarly) << "nobody knows the player yet";
    // The game goes before the transport does, as line is local and nothing may use it after this
    // test.
    Quit();
    engine::SetHttpTransport(nullptr);
    game::OstrelSettings::SetServer("");
}

TEST_F(StartUp, AMenuAfterALevelThatCantBePlayedIsAsBefore) {
    const auto isReady = [] {
        return !SceneController::IsLoading() &&
               game::DiaryManager::IsInState(game::DiaryManager::EDiaryManagerState::ReadyToPlayLevel);
    };
    ASSERT_TRUE(ReachMenu());
    ASSERT_TRUE(RunUntil(isReady, [] {}));
    failOnErrors = false;
    // Puts the diary where it is when a level begins. The scene then finds no generator, and the
    // game has to bring both the scenes and the diary back.
    game::DiaryManager::ms_sm->OnMessage(game::DiaryManager::START_MATCH3);
    game::BoardManager::Generator.reset(); // nobody has said which level
    SceneController::Instance()->LoadScene("Game");
    EXPECT_TRUE(RunUntil(isReady, [] {}));
}

TEST_F(StartUp, GoesFromSceneToSceneWhateverIsAskedFor) {
    engine::Preferences::SetText("CurrentEnvironment", "BG99"); // of another version
    ASSERT_TRUE(ReachMenu());
    SceneController& scenes = *SceneController::Instance();
    EXPECT_TRUE(engine::Scene::Find("BG01"));
    // Gives back only the menu and the level, so that places and popups don't matter. Comparing
    // with one "Menu" also shows that it isn't there twice and that the level is gone.
    const auto waitForScenes = [&] {
        EXPECT_TRUE(RunUntil([&] { return !scenes.CurrentlyLoading(); }, [] {}));
        std::vector<std::string> names;
        for (const engine::Scene* scene : engine::Scene::GetAll())
            if (scene->GetName() == "Menu" || scene->GetName() == "Game")
                names.push_back(scene->GetName());
        return names;
    };
    using Names = std::vector<std::string>;
    scenes.LoadScene("Menu");
    EXPECT_TRUE(scenes.CurrentlyLoading());
    EXPECT_TRUE(game::MenuController::Instance()) << "it goes behind the loading screen";
    EXPECT_EQ(waitForScenes(), Names{"Menu"});

    const engine::SceneObject& screens = *FindObjectByName("LoadingScreens");
    scenes.LoadScene("Menu");
    RunOn(1);
    // The screen is exchanged one frame into the load, so two screens have had a part in it.
    // Neither may be left active.
    scenes.SetNextLoadingScreen(screens.FindChild("QuietYears")->GetComponent<game::LoadingScreenController>());
    waitForScenes();
    for (const engine::SceneObject* const screen : screens.GetChildren())
        EXPECT_FALSE(screen->IsActiveSelf()) << screen->GetName() << " hid the change and stays";

    scenes.ShowFadeIn();
    RunOn(1);
    EXPECT_TRUE(FindObjectByName("Fade")->FindChild("Dimmer")->IsActiveSelf());
    RunOn(30);
    EXPECT_EQ(scenes.FadeAlpha(), 1);
    EXPECT_FALSE(FindObjectByName("Fade")->FindChild("Dimmer")->IsActiveSelf());

    failOnErrors = false;
    scenes.LoadScene("Nowhere");
    EXPECT_EQ(waitForScenes(), Names{"Menu"}) << "a scene that nobody knows leaves the player in the menu";
    // With 0 the menu is asked for before the level's load has had a frame, with 5 and 40 later on
    // the way.
    for (const int frames : {0, 5, 40}) {
        SCOPED_TRACE(frames);
        scenes.LoadScene("Game");
        RunOn(frames);
        scenes.LoadScene("Menu");
        scenes.LoadScene("Menu");
        EXPECT_EQ(waitForScenes(), Names{"Menu"}) << "the latest wish counts";
    }

    BrokenPlace place;
    game::SceneServices::Set(&place);
    // Errors still don't fail the test here, which the exceptions of BrokenPlace need. The new
    // place must be there and the old one gone in spite of them.
    scenes.ChangeEnvironment("BG02", SceneController::EnvironmentRequestor::Diary);
    EXPECT_EQ(waitForScenes(), Names{"Menu"}) << "trouble with a place does not hold the game up";
    EXPECT_TRUE(engine::Scene::Find("BG02"));
    EXPECT_FALSE(engine::Scene::Find("BG01"));
    game::SceneServices::Set(nullptr);
}

} // namespace
