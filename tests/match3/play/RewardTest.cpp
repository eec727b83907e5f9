#include "LevelTest.h"
#include "engine/canvas/Button.h"
#include "engine/data/SceneLoading.h"
#include "engine/data/Template.h"
#include "engine/text/Text.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/LevelButtons.h"
#include "match3/play/LevelStory.h"
#include "match3/play/LevelTable.h"
#include "match3/play/LifeManager.h"
#include "match3/play/Match3Results.h"
#include "match3/play/Match3ResultsStars.h"
#include "match3/play/MoveChoice.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Match3Settings.h"
#include "player/DataSaver.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"
#include "services/SceneController.h"
#include "support/SceneText.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopup.h"

#include <gmock/gmock.h>
#include <span>

using engine::Bind;
using game::BoardManager;
using game::LevelRecord;

namespace {

class Story final : public game::LevelStory {
public:
    bool Initialised() const override { return true; }
    game::DiaryDayID LatestDayID() const override { return {"1", 1}; }
    int CompletedLevels(bool /*withinChapter*/) const override { return completedLevels; }
    bool EndOfDiary() const override { return false; }
    bool NeedMoreStars() const override { return true; }
    std::shared_ptr<const game::DiaryTaskConfig> GetNextTaskConfig() const override { return nullptr; }
    std::optional<game::DanceType> GetDanceOfTheDay() const override { return std::nullopt; }

    int completedLevels = 0;
};

// Buys moves for more stars once, and nothing else.
class StarHunter final : public game::LevelOffers {
public:
    static void Describe(engine::Describer<StarHunter>& type) { type.Base<LevelOffers>(); }

    void ResetPricing() override {}
    bool OfferMoves(const game::IExtraMovesInfo&, const game::Match3Objective*, game::PurchaseCallback,
                    engine::Delegate<>) override {
        return false;
    }
    void OfferMovesForStars(const game::IExtraMovesInfo&, game::PurchaseCallback bought, engine::Delegate<> declined) override {
        ++offers == 1 ? bought(game::PurchaseResult::Success) : declined();
    }
    void OfferRetry(engine::Delegate<>, engine::Delegate<> giveUp) override { giveUp(); }

    int offers = 0;
};

// Its rows climb for ever.
class RestlessTable final : public game::LevelTable {
public:
    static void Describe(engine::Describer<RestlessTable>& type) { type.Base<LevelTable>(); }
    bool IsAnimating() const override { return true; }
};

struct BoardWatch final : engine::Object {
    BoardWatch() { game::InstantMessageSystem::AddListener("BOARD_LERPOUT", Bind<&BoardWatch::Leave>(this)); }
    bool Leave() { return hasLeft = true; }
    bool hasLeft = false; // to make room for the results
};

class Reports final : public game::AnalyticsManager {
public:
    static void Describe(engine::Describer<Reports>& type) { type.Base<AnalyticsManager>(); }
    std::vector<std::string> starLevels;

private:
    void Record(const game::AnalyticEvent& event) override {
        if (event.name == "starLevelUp")
            starLevels.push_back(event.parameters.Write());
    }
};

// A level of the campaign with its results, from the scene's load to the menu.
class Campaign : public test::LevelTest {
protected:
    Campaign() {
        game::LevelStory::Current = &story;
        game::PlayerManager::Instance();
        RunFrames(); // begins to load the profile
        FinishFileWork();
        RunFrames(2);
        m_recorded = ReadRecorded("Plain");
        ChooseLevel(m_recorded.record);
        engine::RegisterTypes<StarHunter, RestlessTable>();
        reports = &engine::SceneObject::Create("Reports").AddComponent<Reports>();
        test::LoadSceneText(R"([
            {"template": "LevelLogic", "StarHunter": {}, "ObjectiveScoringInterface": {"m_extraMovesManager": "."}},
            {
                "name": "Results", "rect": "stretch", "Match3Results": {"m_completedObjectives": ".", "m_facebookLeaderboard": "Table"}, "StarLevelResults": {"m_countsUpByItself": true},
                "Match3ResultsStars": {"m_starObjectives": ["Star"]}, "CompletedObjectives": {"m_resultsStars": "."},
                "children": [{"name": "Star", "rect": "stretch", "Image": {}}, {"name": "Table", "RestlessTable": {}}]
            }
        ])",
                            "Game");
        RunFrames();
        driver = engine::FindComponentOfType<BoardManager>();
    }
    ~Campaign() override {
        game::LevelStory::Current = nullptr;
        FinishFileWork(); // before the player's folder goes
    }

    static void FinishFileWork() { EXPECT_TRUE(game::PlayerManager::Instance()->GetDataSaver().FinishSaves()); }
    static game::PlayerProfile* GetProfile() { return game::PlayerManager::Instance()->GetPlayerProfile(); }

    // From an evening before.
    static void HaveStars(int stars) {
        game::Transaction before(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Match3Reward);
        before.levelScore.emplace();
        before.levelScore->Level = "Recorded-1";
        before.levelScore->Score = before.levelScore->Stars = stars;
        GetProfile()->Inventory.ApplyTransaction(before);
    }

    // The recorded moves win.
    void Win() { Play(m_recorded.record.actions.size()); }
    void BeginToPlay() { Play(1); }
    void WinAndPlayOn(int stars) {
        auto asked = dynamic_cast<const game::ObjectiveSet&>(*BoardManager::Generator->ObjectiveSet);
        asked.StarScoreValues = {1, stars == 2 ? 2 : 1000000, 1000000};
        engine::FindComponentOfType<game::Match3ObjectiveSet>()->SetupObjectives(asked);
        game::BoardProperties::Match3Mode = game::TransactionEnvironment::ReplayMatch3;
        auto& hunter = *engine::FindComponentOfType<StarHunter>();
        hunter.offers = 0;
        Win();
        for (int i = 0; i < 60 && hunter.offers == 0; ++i)
            RunSeconds(1);
    }
    // They are the price of a play.
    game::LifeManager& GiveFiveLives() {
        game::Match3Settings& settings = game::Match3Settings::Instance();
        settings.UseLifeSystem = true;
        settings.StartMaxLives = 5;
        settings.EnergyRequiredToPlay = 1;
        game::PlayerManager::Instance()->InitialiseProfileIfNew({{"lives", 5}});
        game::LifeManager& lives = engine::SceneObject::Create("Lives").AddComponent<game::LifeManager>();
        RunFrames(2);
        return lives;
    }
    void Play(size_t moves) {
        for (const LevelRecord::Action& each : std::span(m_recorded.record.actions).first(moves)) {
            const game::TileCoord to = game::MatchRules::GetX2Y2(each.x, each.y, each.move);
            driver->HandleBoardDrag(each.x, each.y, to.X, to.Y);
            RunFrames();
        }
    }

    // What the scenes' controller does once the results ask for the menu.
    void ComeToTheMenu() {
        RunSeconds(20);
        engine::Scene::Find("Game")->Unload();
        game::InstantMessageSystem::SendMessage("MenuSceneStart");
        RunSeconds(20);
    }

    // What the player would find who starts the game again now.
    std::shared_ptr<const game::PlayerProfile> ReadSave() {
        FinishFileWork();
        RunFrames(); // begins the save that waited for the one before
        FinishFileWork();
        game::DataSaver files;
        const auto load = files.LoadPlayerProfile();
        files.FinishSaves();
        return load->GetProfile();
    }

    engine::Ref<BoardManager> driver;
    engine::Ref<Reports> reports;
    Story story;

private:
    Recorded m_recorded;
};

TEST_F(Campaign, AWinEndsInTheSavedProfile) {
    ASSERT_TRUE(driver);
    std::vector<game::StarLevelMilestone>& milestones = game::Match3Settings::Instance().StarLevelMilestones;
    milestones.assign(2, {}); // the last one is never reached
    milestones.front().m_totalStars = 3;
    milestones.front().m_coinReward = 60;
    game::Match3Settings::Instance().PiggyBankLevels.emplace_back().m_currencyForStar = {5, 10};
    game::Match3Settings::Instance().PiggyBankCap = 22;
    Win();
    engine::Ref<game::Match3ObjectiveSet> objectives = engine::FindComponentOfType<game::Match3ObjectiveSet>();
    const engine::Ref<game::Match3Results> results = engine::FindComponentOfType<game::Match3Results>();
    ASSERT_TRUE(objectives && results);
    RunSeconds(1);
    EXPECT_EQ(ReadSave()->GetStars(), 1) << "who leaves at the banner has won";
    EXPECT_EQ(ReadSave()->GetDanceStars(), 3) << "with the moves that were left";
    RunSeconds(40);
    ASSERT_TRUE(objectives);
    const int score = objectives->GetTotalScore();
    EXPECT_EQ(results->GetScore(), score);
    EXPECT_GT(score, 12000);
    EXPECT_EQ(ReadSave()->GetDanceStars(), 3);
    EXPECT_EQ(ReadSave()->Inventory.Get("coins").Count(), 60) << "of the milestone";
    EXPECT_EQ(GetProfile()->GetStars(), 0) << "the reward waits for the menu";
    EXPECT_THAT(game::Match3ResultsStars::GetCompletedObjectives(), testing::ElementsAre(0));

    ComeToTheMenu();
    EXPECT_FALSE(driver) << "the level is gone";
    EXPECT_FALSE(results) << "so are its results, once all is given";
    EXPECT_THAT(game::Match3ResultsStars::GetCompletedObjectives(), testing::ElementsAre()) << "it has flown to its counter";
    EXPECT_THAT(reports->starLevels, testing::ElementsAre(testing::HasSubstr(R"("starLevel":3)")));
    const auto saved = ReadSave();
    EXPECT_EQ(saved->GetStars(), 1);
    EXPECT_EQ(saved->GetDanceStars(), 3);
    EXPECT_EQ(saved->GetPiggyBank(), 22) << "three stars would bring 25";
    EXPECT_EQ(saved->Inventory.Get("coins").Count(), 60) << "of the milestone, though no menu opens boxes here";
    EXPECT_TRUE(saved->Inventory.IsInTransactionLog("StarLevel::3")) << "each phone names it alike";
    const auto* const level = saved->LevelScores.GetScore("Recorded-1");
    ASSERT_TRUE(level);
    EXPECT_EQ(level->Score, score);
    EXPECT_EQ(level->Stars, 3);
}

TEST_F(Campaign, WhatWasWonDoesNotWaitForTheStarThatFlies) {
    Win();
    RunSeconds(40);
    engine::FindComponentOfType<game::CompletedObjectives>()->Pause(true);
    ComeToTheMenu();
    EXPECT_FALSE(engine::FindComponentOfType<game::Match3Results>());
    EXPECT_EQ(GetProfile()->GetStars(), 1);
    EXPECT_EQ(GetProfile()->GetDanceStars(), 3);
}

TEST_F(Campaign, OneTapLeavesTheResults) {
    story.completedLevels = 4; // from now on with the friends' table
    Win();
    RunSeconds(40);
    EXPECT_THAT(game::Match3ResultsStars::GetCompletedObjectives(), testing::ElementsAre()) << "the table still moves";
    engine::FindComponentOfType<game::Match3Results>()->ContinuePressed();
    RunFrames(2);
    EXPECT_THAT(game::Match3ResultsStars::GetCompletedObjectives(), testing::ElementsAre(0)) << "on the way to the menu";
}

TEST_F(Campaign, ABetterScoreIsKeptThoughItBringsNoNewStars) {
    HaveStars(3);
    Win();
    ComeToTheMenu();
    const auto* const level = GetProfile()->LevelScores.GetScore("Recorded-1");
    ASSERT_TRUE(level);
    EXPECT_GT(level->Score, 12000);
    EXPECT_EQ(GetProfile()->GetDanceStars(), 3);
}

TEST_F(Campaign, ALevelMayBeginAgainWhileItsResultsAreShown) {
    for (const double when : {1.0, 8.5, 10.0}) { // the banner, the first bombs, the next ones
        const int moves = driver->GetMovesCounter()->GetTotalMovesRemaining();
        Win();
        RunSeconds(when);
        driver->RestartLevel();
        RunSeconds(20);
        EXPECT_EQ(driver->GetBoardState(), BoardManager::BoardStateType::Idle) << when;
        EXPECT_FALSE(game::SuperQuibTime::HasBegun()) << when;
        EXPECT_EQ(driver->GetMovesCounter()->GetTotalMovesRemaining(), moves) << when;
    }
}

TEST_F(Campaign, AnotherAttemptIsPaidOnce) {
    game::LifeManager& lives = GiveFiveLives();
    BeginToPlay();
    EXPECT_EQ(lives.GetCurrentLives(), 4);
    lives.ConsumeForMatch3({}, {}, game::TransactionEnvironment::Match3); // as the button does that begins anew
    game::InstantMessageSystem::SendMessage(BoardManager::RESTART_KEY);
    RunFrames(2);
    BeginToPlay();
    EXPECT_EQ(lives.GetCurrentLives(), 3);
    driver->RestartLevel(); // nobody paid
    RunFrames(2);
    BeginToPlay();
    EXPECT_EQ(lives.GetCurrentLives(), 2);
    lives.ConsumeForMatch3({}, {}, game::TransactionEnvironment::Match3);
    game::InstantMessageSystem::SendMessage(BoardManager::RESTART_KEY);
    RunFrames(2);
    driver->FailReturnToMenu(); // before the first move
    EXPECT_EQ(lives.GetCurrentLives(), 2);
}

TEST_F(Campaign, BeginningAnewBeforeTheFirstMoveCostsNothingMore) {
    const game::LifeManager& lives = GiveFiveLives();
    engine::LoadScene("Interface");
    auto& pause = engine::SceneObject::Create("Pause").AddComponent<game::RestartMatch3>();
    for (int i = 0; i < 6; ++i) {
        RunFrames(3);
        pause.TryToRestartMatch3();
        RunFrames();
        auto* const question = dynamic_cast<game::SimplePopup*>(game::PopupManager::Instance()->GetPopup(0));
        ASSERT_TRUE(question) << i;
        question->GetButtons()[0]->Click();
    }
    RunFrames(3);
    BeginToPlay();
    EXPECT_EQ(lives.GetCurrentLives(), 4);
}

TEST_F(Campaign, WhoLeavesIsToldOfTheLifeThatIsLost) {
    GiveFiveLives();
    engine::LoadScene("Interface");
    RunFrames(3);
    engine::SceneObject& pause = engine::Asset<engine::Template>("PausePopup")->Instantiate();
    const auto isTold = [&] {
        pause.SetActive(false);
        pause.SetActive(true);
        return pause.FindChild("Panel/Leave/Label")->GetComponent<engine::Text>()->GetText().ends_with("<HEART_IMAGE>-1");
    };
    EXPECT_FALSE(isTold());
    BeginToPlay();
    EXPECT_TRUE(isTold());
    game::InstantMessageSystem::SendMessage(BoardManager::RESTART_KEY);
    RunFrames(2);
    EXPECT_FALSE(isTold());
}

TEST_F(Campaign, WhatIsStillToDoIsTheOpenGoalThatLacksMost) {
    game::Match3ObjectiveSet& objectives = *engine::FindComponentOfType<game::Match3ObjectiveSet>();
    std::vector<game::Match3Objective>& goals = objectives.GetStarObjectives().front().Objectives;
    goals.push_back(goals.front());
    goals.back().TargetCount += 20;
    EXPECT_EQ(objectives.GetObjectiveThatLacksMost(), &goals.back());
    goals.back().Completed = true;
    EXPECT_EQ(objectives.GetObjectiveThatLacksMost(), &goals.front());
    for (game::Match3Objective& goal : goals)
        goal.Completed = true;
    EXPECT_FALSE(objectives.GetObjectiveThatLacksMost());
}

TEST_F(Campaign, WhoPlaysOnForStarsWinsOnce) {
    const engine::Ref<game::Match3ObjectiveSet> objectives = engine::FindComponentOfType<game::Match3ObjectiveSet>();
    const engine::Ref<game::Match3Results> results = engine::FindComponentOfType<game::Match3Results>();
    const engine::Ref<StarHunter> hunter = engine::FindComponentOfType<StarHunter>();
    WinAndPlayOn(2);
    const int firstScore = objectives->GetTotalScore();
    EXPECT_EQ(driver->GetMovesCounter()->GetTotalMovesRemaining(), game::Match3Settings::Instance().SoClosePaidMovesAmount);
    EXPECT_FALSE(game::SuperQuibTime::HasBegun());
    EXPECT_EQ(game::BoardProperties::ScoreMultiplier, 2);

    BoardWatch board;
    game::SeededRandom random(1);
    while (hunter->offers == 1) {
        const auto move = game::ChooseMove(*driver, *objectives, random);
        ASSERT_TRUE(move);
        const game::TileCoord to = game::MatchRules::GetX2Y2(move->x, move->y, move->move);
        driver->HandleBoardDrag(move->x, move->y, to.X, to.Y);
        RunFrames();
    }
    RunSeconds(1);
    EXPECT_FALSE(board.hasLeft) << "its bombs are still to go off";
    ComeToTheMenu();
    EXPECT_TRUE(board.hasLeft);
    EXPECT_FALSE(results);
    const auto* const saved = GetProfile()->LevelScores.GetScore("Recorded-1");
    ASSERT_TRUE(saved);
    EXPECT_EQ(saved->Stars, 2);
    EXPECT_GT(saved->Score, firstScore);
    EXPECT_EQ(GetProfile()->GetStars(), 0) << "a level that was played again";
}

TEST_F(Campaign, WhoHasAllStarsBuysNoMovesForMore) {
    HaveStars(3);
    WinAndPlayOn(2);
    EXPECT_EQ(engine::FindComponentOfType<StarHunter>()->offers, 0);
}

TEST_F(Campaign, AStarThatThePlayerHasIsNotForSale) {
    HaveStars(2);
    WinAndPlayOn(1);
    EXPECT_EQ(engine::FindComponentOfType<StarHunter>()->offers, 0);
}

TEST_F(Campaign, WhoPlaysOnForStarsAndBreaksOffKeepsHisWin) {
    for (const bool beginsAnew : {true, false}) {
        SCOPED_TRACE(beginsAnew);
        GetProfile()->LevelScores.SetScores({});
        WinAndPlayOn(2);
        EXPECT_EQ(GetProfile()->GetDanceStars(), 0);
        if (beginsAnew)
            game::InstantMessageSystem::SendMessage(BoardManager::RESTART_KEY);
        else
            driver->FailReturnToMenu();
        EXPECT_EQ(GetProfile()->GetDanceStars(), 2);
        RunSeconds(5);
    }
}

} // namespace
