/*
 * Puts a dancing couple on a small stage made from scene text and checks how the two keep to the
 * music, which of several requests wins, how choreographies run and end, and how long a level's
 * board, bonus and results wait for them. Couple registers the types, and Enter loads the stage
 * and sets the two references that the tests use. The tests then ask for something directly, by
 * message or by event, let time run and look at states, places or counters. Dance adds
 * choreographies written in code and counts their ends. Tests that need only the board don't call
 * Enter, and for them both references stay unset.
 */
#include "dance/AnimControlMain.h"
#include "dance/DanceBucket.h"
#include "dance/DanceTypes.h"
#include "dance/Match3Monitor.h"
#include "dance/UpgradableScenerySet.h"
#include "diary/DiaryTypes.h"
#include "engine/EngineTypes.h"
#include "engine/animation/Animator.h"
#include "engine/audio/MusicPlayer.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"
#include "engine/display/InputQueue.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/FashionTypes.h"
#include "match3/levels/LevelTypes.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/PlayTypes.h"
#include "match3/view/ViewTypes.h"
#include "menu/MenuTypes.h"
#include "player/PlayerTypes.h"
#include "services/ServiceTypes.h"
#include "support/FailingDisk.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"
#include "ui/UiTypes.h"

using game::AnimControlDanceSequence;
using game::AnimControlMain;
using game::Choreography;
using game::DanceType;

namespace {

// The two of the game, on their stage.
class Couple : public test::PlayerFolder {
protected:
    // The scenes below name their components as text, so the types must be known before one is
    // loaded.
    Couple() {
        engine::RegisterEngineTypes();
        game::RegisterPlayerTypes();
        game::RegisterServiceTypes();
        game::RegisterUiTypes();
        game::RegisterLevelTypes();
        game::RegisterMatch3PlayTypes();
        game::RegisterMatch3ViewTypes();
        game::RegisterMenuTypes();
        game::RegisterFashionTypes();
        game::RegisterDiaryTypes();
        game::RegisterDanceTypes();
    }

    void Enter() {
        // The stage finds its camera by the paths in this text, so the names of the rig's objects
        // must fit them. The camera stands in front of the couple and is turned by 180 degrees to
        // look back at them.
        test::LoadSceneText(R"([
            {"template": "Stage", "AnimControlMain": {"m_characterCamera": "/Rig/Distance/Camera", "m_camera": {"m_camRotNode": "/Rig", "m_camDistNode": "/Rig/Distance"}}},
            {"name": "Rig", "transform": {}, "children": [{"name": "Distance", "transform": {}, "children": [
                {"name": "Camera", "transform": {"position": [0, 0.5, 2.7], "rotation": [0, 180, 0]}, "Camera": {"fieldOfView": 23}}]}]}])");
        RunFrames();
        couple = AnimControlMain::Instance();
        sequence = engine::FindComponentOfType<AnimControlDanceSequence>();
        // The stage loads a first dance by itself, and the tests begin when that is there.
        WaitForDance();
    }
    void WaitForDance() {
        for (test::Patience patience; patience && couple->LoadingDance();)
            RunFrames();
        ASSERT_FALSE(couple->LoadingDance());
    }
    // Gives the tests a known start: both stand idle as they do during a level. One second is
    // enough for the change.
    void Rest() {
        couple->SetCharactersToMatch3();
        RunSeconds(1);
        ASSERT_TRUE(couple->GetIdleState());
    }
    // During a transition the state that is coming counts, so a move is seen from its first frame
    // on. States that aren't in the list are "another".
    std::string GetState() const {
        const auto heroine = couple->AnimFemale();
        for (const char* const state :
             {"danceIdle", "metaIdle", "Static_In_1", "Static_In_2", "Half_In_3", "Travel_1", "Intro_1"})
            if ((heroine->IsInTransition() ? heroine->GetNextState() : heroine->GetCurrentState()).Is(state))
                return state;
        return "another";
    }

    engine::Ref<AnimControlMain> couple;
    engine::Ref<AnimControlDanceSequence> sequence;
};

// In beats, from the nearest one.
double GetDistanceFromBeat(engine::Animator& dancer) {
    // Needs music that plays, because the pulse is dereferenced.
    const auto pulse = engine::MusicPlayer::GetPulse();
    const engine::AnimatorStateInfo move = dancer.IsInTransition() ? dancer.GetNextState() : dancer.GetCurrentState();
    // Seconds danced times beats per second are the beats since the move began. The half is added
    // because the foot comes down between two beats of the clip.
    const double foot = double(move.normalisedTime * move.length) * pulse->perSecond + 0.5;
    // The remainder lies between -0.5 and 0.5, so the result is at most half a beat. With the
    // music at 7.45 and the foot at 3.5 the difference is 3.95, which is 0.05 from a whole beat.
    return std::abs(std::remainder(pulse->beat - foot, 1));
}

TEST_F(Couple, FindsTheBeatWheneverAMoveBegins) {
    Enter();
    engine::MusicPlayer::Play({.clip = engine::Asset<engine::AudioClip>("music/waltz.ogg"), .beats = 96}, 0);
    // Different waits let the move begin at different points of the beat; without an adjustment
    // some of them would miss the limit of 0.1.
    for (const double wait : {0.1, 0.2, 0.3, 0.4, 0.5}) {
        Rest();
        RunSeconds(wait);
        couple->PlayAnimationFromMatch3(1, 0, false);
        RunSeconds(2.4);
        EXPECT_EQ(GetState(), "Static_In_1");
        EXPECT_LT(GetDistanceFromBeat(*couple->AnimFemale()), 0.1) << wait;
        RunSeconds(2);
    }
    engine::MusicPlayer::Stop(0);
}

TEST_F(Couple, DancesWhatWhoeverIsMostImportantAsksFor) {
    Enter();
    // The cases build on each other, as a request stands until the same priority asks for
    // something else. The replay's Tango has to wait behind the tournament's Jive. Any from the
    // tournament takes that Jive back and Tango comes, then Any from the replay leaves the diary's
    // Salsa.
    const struct {
        int priority;
        DanceType asked;
        DanceType danced;
        const char* partner;
    } cases[] = {{AnimControlMain::DancePriority_Diary, DanceType::Salsa, DanceType::Salsa, "male_partner"},
                 {AnimControlMain::DancePriority_Tournament, DanceType::Jive, DanceType::Jive, "male_partner2"},
                 {AnimControlMain::DancePriority_Replay, DanceType::Tango, DanceType::Jive, "male_partner2"},
                 {AnimControlMain::DancePriority_Tournament, DanceType::Any, DanceType::Tango, "male_partner"},
                 {AnimControlMain::DancePriority_Replay, DanceType::Any, DanceType::Salsa, "male_partner"}};
    for (const auto& each : cases) {
        SCOPED_TRACE(int(each.asked));
        couple->LoadDance(each.asked, each.priority);
        WaitForDance();
        EXPECT_EQ(couple->CurrentDanceType(), each.danced);
        EXPECT_EQ(game::CharacterCustomisation::InstanceMale()->GetCharacterID(), each.partner);
    }
    couple->LoadDance(DanceType::Jive, AnimControlMain::DancePriority_Tournament);
    // The request is taken back before its style is there. The couple must end with the Salsa of
    // the diary and not with what happens to finish loading last.
    couple->LoadDance(DanceType::Any, AnimControlMain::DancePriority_Tournament); // while the first one loads
    WaitForDance();
    EXPECT_EQ(couple->CurrentDanceType(), DanceType::Salsa);
}

TEST_F(Couple, LeavesNoStyleBehindThatItDidNotWaitFor) {
    Enter();
    const auto hasStyle = [](std::string_view name) {
        return std::ranges::any_of(engine::Scene::GetAll(), [&](const auto* scene) { return scene->GetName() == name; });
    };
    couple->LoadDance(DanceType::Salsa, AnimControlMain::DancePriority_Diary);
    // Stops in the moment when the scene of the style exists but the couple is still loading,
    // which the next check makes sure of.
    for (test::Patience patience; patience && !hasStyle("AnimDataSceneSalsa");)
        RunFrames();
    ASSERT_TRUE(couple->LoadingDance());
    // Nobody is left to take over the style now, so its scene has to go by itself within a few
    // frames.
    engine::Destroy(&couple->GetObject());
    RunFrames(10);
    EXPECT_FALSE(hasStyle("AnimDataSceneSalsa"));
}

TEST_F(Couple, AnswersToALevelByImportance) {
    Enter();
    Rest();
    const game::DanceBucket::InstantMessageParameters first(game::TileColour::TileColour1, 0),
        second(game::TileColour::TileColour2, 1);
    game::InstantMessageSystem::SendMessage(game::DanceBucket::BUCKET_ACTIVATION_MESSAGE, &first);
    RunFrames(2);
    EXPECT_EQ(GetState(), "Static_In_1");
    // Neither this move nor the second bucket may break off the first move. The goal's move is
    // added instead and waits for its turn.
    couple->PlayAnimationFromMatch3(3, 5, true);
    game::InstantMessageSystem::SendMessage(game::DanceBucket::BUCKET_ACTIVATION_MESSAGE, &second);
    couple->AddAnimationFromMatch3Objective();
    RunFrames(2);
    EXPECT_EQ(GetState(), "Static_In_1"); // it goes on
    int moves = 1;                        // the goal's own one comes after it
    for (float last = 0; !couple->GetIdleState();) {
        RunFrames();
        const auto heroine = couple->AnimFemale();
        const float now = (heroine->IsInTransition() ? heroine->GetNextState() : heroine->GetCurrentState()).normalisedTime;
        // The time within a move only grows, so a fall, say from 0.97 to 0.02, means that a new
        // one has begun. The return to idle falls as well and is not counted.
        moves += now < last && !couple->GetIdleState();
        last = now;
    }
    EXPECT_EQ(moves, 2);
}

// A clip, a controller or a whole style may be gone: nobody waits for ever for the couple.
TEST_F(Couple, ComesToRestWhateverIsMissing) {
    // The missing files are reported as errors, which would otherwise fail the test.
    failOnErrors = false;
    for (const char* const file :
         {"content/dances/waltz.glb", "content/dances/moments.glb", "content/animations/WaltzWoman.json",
          "content/animations/WaltzMan.json", "content/scenes/AnimDataSceneWaltz.json", "content/templates/DanceStyle.json"}) {
        SCOPED_TRACE(file);
        test::FailingDisk disk;
        // A file may be asked for by its full path or by the short one, so both lead to a place
        // where nothing is.
        disk.replaced[std::filesystem::current_path() / file] = disk.replaced[file] = m_folder / "missing";
        Enter();
        couple->SetCharactersToMatch3();
        couple->PlayAnimationFromMatch3(1, 10, false);
        // Goes through the states that wait for an animation: the offer of more moves, the bonus
        // and its end. With a clip missing, each must still come to an end by itself.
        couple->RequestFiveMoreMovesAnim();
        RunSeconds(8);
        couple->EndFiveMoreMovesAnim();
        couple->PlayQuibTimeAnim();
        RunSeconds(5);
        couple->PlayQuibTimeOutroAnim(0);
        RunSeconds(5);
        EXPECT_TRUE(couple->GetIdleState());
        sequence->BeginDanceSequence(nullptr);
        RunSeconds(60);
        EXPECT_FALSE(sequence->IsSequenceActive());
        // The next round has to load everything again, or it would go on with what this one has
        // already loaded.
        engine::DestroyEverything();
        RunFrames();
    }
}

class Dance : public Couple {
protected:
    // How often a choreography has ended.
    class Listener final : public engine::Object {
    public:
        Listener() { game::InstantMessageSystem::AddListener(kKey, engine::Bind<&Listener::Hear>(this)); }
        ~Listener() override { game::InstantMessageSystem::RemoveListener(kKey, engine::Bind<&Listener::Hear>(this)); }
        bool Hear() { return ++times; }
        int times = 0;

    private:
        // Declared last but set before the constructor's body runs, so AddListener already gets
        // the finished key. The destructor must use the same key and function to take the listener
        // away.
        const std::string kKey = AnimControlDanceSequence::GetFinishedInstantMessageKey("MenuDance");
    };
    // The choreography becomes a component of the couple's object and lives as long as that does.
    Choreography& Write(std::vector<Choreography::ChoreographyStage> stages) {
        Choreography& dance = couple->GetObject().AddComponent<Choreography>();
        dance.m_sequence = std::move(stages);
        return dance;
    }
};

TEST_F(Dance, IsPlayedStageByStageAndEndsOnce) {
    Enter();
    const Listener ends;
    Choreography::ChoreographyStage named = Choreography::ChoreographyStage::Step(5);
    // The name goes before the number 5 of the stage, as the last state seen below shows.
    named.m_specificAnimName = "Half_In_3";
    ASSERT_TRUE(sequence->BeginDanceSequence(&Write({Choreography::ChoreographyStage::Step(1), named})));
    // A second dance is refused while one runs and doesn't disturb it.
    EXPECT_FALSE(sequence->BeginDanceSequence(nullptr));
    std::vector<std::string> seen;
    for (int i = 0; i < 1800 && !ends.times; ++i) {
        RunFrames();
        // Notes a state only when it changes, so the last entry is the last move that was danced.
        if (sequence->IsSequenceActive() && (seen.empty() || seen.back() != GetState()))
            seen.push_back(GetState());
    }
    EXPECT_EQ(ends.times, 1);
    EXPECT_EQ(seen.back(), "Half_In_3");
    sequence->SkipSequence(); // too late
    RunSeconds(3);
    EXPECT_EQ(ends.times, 1);
    EXPECT_EQ(GetState(), "metaIdle");
    // A choreography without stages still begins and reports its end, so whoever waits for the
    // message gets it.
    ASSERT_TRUE(sequence->BeginDanceSequence(&Write({})));
    RunSeconds(1.2);
    EXPECT_EQ(ends.times, 2);
}

TEST_F(Dance, BeginsHandInHandAfterBothHaveMadeRoomForNewScenery) {
    Enter();
    test::LoadSceneText(R"([{"name": "Plants", "UpgradableScenerySet": {"m_taskID": "Plants", "m_moveCharactersOut": true,
        "m_items": [{"m_taskChoiceID": "Dry"}, {"m_taskChoiceID": "Green"}]}}])");
    RunFrames();
    // Sideways from the middle of the stage: she steps to the negative side and he to the positive
    // one.
    const auto getPlace = [](const engine::Animator& dancer) { return dancer.GetTransform().GetLocalPosition().x; };
    game::UpgradableScenerySet::SwitchToItem("Plants", "Green", false, {}, {});
    RunSeconds(1.7); // the camera flies by
    EXPECT_LT(getPlace(*couple->AnimFemale()), -0.9);
    EXPECT_GT(getPlace(*couple->AnimMale()), 0.9);
    RunSeconds(1.5);
    // Begun while both are still walking, the dance has to bring them to the middle itself. If it
    // took their places as they are, they would dance apart.
    ASSERT_TRUE(sequence->BeginDanceSequence(nullptr)); // they are still coming back
    RunSeconds(1.5);
    EXPECT_EQ(GetState(), "Intro_1");
    EXPECT_NEAR(getPlace(*couple->AnimFemale()), 0, 1e-3);
    EXPECT_NEAR(getPlace(*couple->AnimMale()), 0, 1e-3);
}

TEST_F(Couple, SheTurnsOnForAMomentWhenTheFingerHasGone) {
    Enter();
    const auto turn = [this] { return couple->AnimFemale()->GetTransform().GetLocalAngles().y; };
    for (int i = 0; i < 10; ++i) {
        // Ten frames of dragging give the turn its speed. Two frames later it must have gone on by
        // more than 5 degrees, and 0.4 seconds later further still.
        couple->RotateCharacters(5);
        RunFrames();
    }
    const float released = turn();
    RunFrames(2);
    const float first = turn() - released;
    EXPECT_GT(first, 5);
    RunSeconds(0.4);
    const float stopped = turn();
    EXPECT_GT(stopped, released + first);
    RunSeconds(0.5);
    // Compared exactly: the turn must have ended and not merely become slow.
    EXPECT_EQ(turn(), stopped);
}

TEST_F(Dance, GivesACoupleOnItsWayRoomAndThePartnerHisCostume) {
    Enter();
    Choreography::ChoreographyStage travel;
    travel.m_type = Choreography::DanceMoveType::Travel;
    travel.m_index = 1;
    // The stage moves the couple to x = 1, and the camera's rig has to follow, so that they stay
    // in the picture.
    travel.m_repositionCharacters = true;
    travel.m_characterPosition = {1, 0, 0};
    Choreography& dance = Write({travel});
    dance.m_maleDancerOverride = "male_partner3";
    ASSERT_TRUE(sequence->BeginDanceSequence(&dance));
    RunSeconds(1.1);
    const engine::Vector3 centre = engine::FindObjectByName("Rig")->GetTransform().GetPosition();
    EXPECT_NEAR(centre.x, 1, 0.05);
    EXPECT_NEAR(centre.z, 2, 0.05);
    const game::CharacterCustomisation& partner = *game::CharacterCustomisation::InstanceMale();
    // Compares with the costume from the catalogue, so it tells what he really wears and not what
    // was asked for.
    const auto wearsIt = [&] {
        const game::CatalogueManager& catalogue = game::CatalogueHandler::Instance()->GetCatalogueManager();
        return partner.IsRendererCostumeActive(partner.GetCostume("male_partner3")->GetCostume(catalogue).get());
    };
    EXPECT_TRUE(wearsIt());
    // The borrowed costume must go when the dance is broken off too, not only at its regular end.
    sequence->SkipSequence();
    RunSeconds(2);
    EXPECT_FALSE(wearsIt());
}

TEST_F(Couple, BoughtMovesBringTheBoardBack) {
    test::LoadSceneText(R"([{"name": "Game", "Match3Monitor": {"m_boardTransform": "Board"},
        "children": [{"name": "Board", "rect": {"size": [100, 100], "position": [0, 40]}}]}])");
    const auto& monitor = *engine::FindComponentOfType<game::Match3Monitor>();
    const engine::RectTransform& board = *engine::FindObjectByName("Board")->FindRect();
    // The end of the level and the message together send the board out, from 40 to -100. Until it
    // is back, the panel doesn't count as ready.
    game::BoardManager::OnLevelEnd.Raise(true);
    game::InstantMessageSystem::SendMessage("BOARD_LERPOUT");
    RunSeconds(1.1);
    EXPECT_EQ(board.GetAnchoredPosition(), engine::Vector2(0, -100));
    EXPECT_FALSE(monitor.ObjectivePanelAnimationCompleted());
    game::BoardManager::OnExtraMovesAccepted.Raise(5, false);
    RunSeconds(1.1);
    EXPECT_EQ(board.GetAnchoredPosition(), engine::Vector2(0, 40));
    EXPECT_EQ(monitor.GetLerpState(), game::Match3Monitor::LerpState::Match3);
    EXPECT_TRUE(monitor.ObjectivePanelAnimationCompleted());
    // The offer of more moves leaves the board in its place in a normal level and sends it out in
    // a tournament. Accepting must bring it back to 40, its place in the scene, and not to where
    // it last stood.
    for (const bool inTournament : {false, true}) {
        game::BoardManager::OnExtraMovesShown.Raise(inTournament);
        RunSeconds(1.1);
        EXPECT_EQ(board.GetAnchoredPosition(), engine::Vector2(0, inTournament ? -100 : 40));
    }
    game::BoardManager::OnExtraMovesAccepted.Raise(5, false);
    RunSeconds(1.1);
    EXPECT_EQ(board.GetAnchoredPosition(), engine::Vector2(0, 40));
}

TEST_F(Couple, TheBombsOfTheBonusHardlyWaitForIt) {
    struct Bombs : engine::Object {
        int explosions = 0;
        void GoOff() { ++explosions; }
    } bombs;
    Enter();
    test::LoadSceneText(R"([{"name": "Game", "Match3Monitor": {"m_boardTransform": "Board", "m_animScript": "Test:/Stage"},
        "children": [{"name": "Board", "rect": {"size": [100, 100]}}]}])",
                        "Game");
    // Starts the dance of the bonus and reports after the given time that the bombs lie ready.
    // GoOff is called when they may explode.
    const auto celebrate = [&](double untilBombsLie) {
        game::InstantMessageSystem::SendMessage("FORCE_SUPER_QUIB_DANCE");
        RunSeconds(untilBombsLie);
        game::BoardManager::OnSuperQuibTimeReadyToDetonate.Raise(engine::Bind<&Bombs::GoOff>(&bombs));
    };
    int wins = 0;
    // The last move may be old or new when the bonus begins. In all five cases the bombs must go
    // off within 0.4 seconds after they lie ready, however much of that move is left.
    for (const double moved : {0.0, 0.5, 1.0, 1.5, 2.0}) { // since the last match
        SCOPED_TRACE(moved);
        RunSeconds(4); // their cheers end
        Rest();
        couple->PlayAnimationFromMatch3(3, 4, true);
        RunSeconds(moved);
        celebrate(1.7);
        RunSeconds(0.4);
        EXPECT_EQ(bombs.explosions, ++wins);
    }
    RunSeconds(4);
    Rest();
    // The bombs are ready after 0.2 seconds instead of 1.7, so here they do have to wait for the
    // dance.
    celebrate(0.2);
    RunFrames(2);
    EXPECT_EQ(bombs.explosions, wins) << "the two have just begun";
    // A press anywhere ends the waiting at once. The explosion must come once, not again when the
    // dance is over.
    engine::InputQueue::Push(engine::PointerInput{engine::PointerInput::Kind::Pressed, 0, {1, 1}});
    RunSeconds(0.1);
    EXPECT_EQ(bombs.explosions, wins + 1) << "the player has seen enough";
}

TEST_F(Couple, TheResultsWaitForALastDanceThatSomebodyWants) {
    struct Results : engine::Object {
        int shown = 0;
        void Show() { ++shown; }
    } results;
    const auto reach = [&] { game::BoardManager::OnShowResultsBegin.Raise(engine::Bind<&Results::Show>(&results)); };
    test::LoadSceneText(R"([{"name": "Game", "Match3Monitor": {"m_boardTransform": "Board"},
        "children": [{"name": "Board", "rect": {"size": [100, 100]}}]}])");
    auto& monitor = *engine::FindComponentOfType<game::Match3Monitor>();
    // Nobody has asked for a last dance, so the results appear within the call, without a frame in
    // between.
    reach();
    EXPECT_EQ(results.shown, 1);

    monitor.SetExtraMovesToFinalDance(1);
    for (int goal = 0; goal < 2; ++goal)
        game::Match3Objective::ObjectiveCompleted.Raise(nullptr);
    reach();
    // Checked from both sides: after 5.3 seconds the results must still wait, and after 5.7 they
    // must be there.
    RunSeconds(5.3); // the board slides for one second; three for each goal but the first, and a half more
    EXPECT_EQ(results.shown, 1);
    EXPECT_EQ(engine::FindObjectByName("Board")->FindRect()->GetAnchoredPosition(), engine::Vector2(0, -140));
    RunSeconds(0.4);
    EXPECT_EQ(results.shown, 2);
    EXPECT_EQ(monitor.GetLerpState(), game::Match3Monitor::LerpState::Complete);

    // Asked for anew, as the first dance is over and a plain call would show the results at once.
    monitor.SetExtraMovesToFinalDance(1);
    reach();
    game::InstantMessageSystem::SendMessage("BOARD_LERPIN"); // whatever breaks the dance off
    // The callback must not get lost with the dance: it comes during the message, without another
    // frame.
    EXPECT_EQ(results.shown, 3);
}

} // namespace
