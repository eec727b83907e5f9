/*
 * Plays the diary's story through the game's own menu, levels and rewards, and checks what the
 * player gets, where, and how many times. A test first calls Wait(), which answers questions until
 * the menu is ready for a level. WinLevel() then enters a level, leaves it without playing the
 * board, applies the result and sends the message that moves the diary on. For games that are
 * killed, KeepSave() collects the states of the player's file on the way, and StartAgainFrom()
 * begins a new game from one of them. That destroys the managers, so Progress() and Profile() look
 * them up at each call and their references must not be kept across it.
 */
#include "backend/BackendServices.h"
#include "backend/BrixoOstrelCloudSave.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "boot/StoryPlayer.h"
#include "dance/UpgradableScenerySet.h"
#include "diary/DiaryLevelInfoManager.h"
#include "diary/DiaryLevelPearl.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryNarrative.h"
#include "diary/DiaryPageDisplay.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/Template.h"
#include "engine/data/Translations.h"
#include "engine/text/Text.h"
#include "fashion/CharacterCameraController.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3Results.h"
#include "match3/rules/BoardProperties.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "services/SceneController.h"
#include "support/PlayerFolder.h"
#include "tutorials/FtueManager.h"
#include "ui/PopupManager.h"

#include <glm/geometric.hpp>

namespace {

using State = game::DiaryManager::EDiaryManagerState;

// Plays the story as somebody who wins every level and takes what comes first.
class StoryTest : public test::PlayerFolder {
protected:
    StoryTest() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        game::StartAt("Menu");
    }

    static game::DiaryProgressTracker& Progress() { return *game::DiaryManager::ProgressTracker(); }
    static game::PlayerProfile& Profile() { return *game::PlayerManager::CurrentProfile(); }
    // Between two games there may be no controller, which counts as not loading.
    static bool IsLoading() {
        const auto* const scenes = game::SceneController::Instance();
        return scenes && scenes->CurrentlyLoading();
    }
    // The state alone isn't enough, for the diary can have reached it while scenes are still on
    // their way.
    static bool IsIn(State state) { return game::DiaryManager::IsInState(state) && !IsLoading(); }

    // Until the menu waits for the player again. How many frames pass while clothes, motions and places load is up to other
    // threads.
    testing::AssertionResult Wait(State state = State::ReadyToPlayLevel) {
        // A round is one frame, a look at the save, a look at the state, and then at most one
        // click. The state comes before the click, so once it is reached no further question is
        // answered, and the test finds the game just there.
        for (test::Patience patience; patience;) {
            RunFrames(1, 0.1);
            KeepSave();
            if (IsIn(state))
                return testing::AssertionSuccess();
            if (engine::Button* const answer = game::StoryPlayer::FindAnswer())
                answer->Click();
        }
        return testing::AssertionFailure() << "the diary stays in state " << game::DiaryManager::ms_sm->GetCurrentState();
    }

    // Remembers every state of the player's file.
    void KeepSave() {
        if (!m_keepsSaves)
            return;
        // Without this the file could be read while another thread still has a newer state to
        // write.
        game::PlayerManager::Instance()->GetDataSaver().FinishSaves();
        std::string save = engine::ReadFile(m_file).value_or("");
        // Compares with the latest save only, so the list keeps the order of changes without a
        // copy for each frame.
        if (m_saves.empty() || save != m_saves.back())
            m_saves.push_back(std::move(save));
    }

    // The game was killed, and starts again from that file.
    void StartAgainFrom(const std::string& save) {
        // The order matters: the old game ends before its folder is emptied, so that it can't
        // write there any more, and the save is in place before the menu starts and reads it.
        engine::DestroyEverything();
        std::filesystem::remove_all(m_folder);
        engine::Folders::SetPersistent(m_folder);
        ASSERT_TRUE(engine::WriteFile(m_file, save));
        game::StartAt("Menu");
        ASSERT_TRUE(Wait());
    }

    // Goes through a whole level and its rewards. An assertion that fails in here leaves only this
    // method, so a test that repeats it may have to ask HasFatalFailure().
    void WinLevel() {
        ComeBackFromLevel();
        ASSERT_TRUE(Wait());
    }
    // Stops as soon as the diary has been told of the reward. Tests that want to break in while
    // the rewards are being given use this one, the others WinLevel().
    void ComeBackFromLevel(const std::string& otherPlace = {}) {
        game::MenuController::Instance()->HomeButtonClicked();
        ASSERT_TRUE(Wait(State::Match3));
        // The other place is asked for while the level is still on, so the menu comes back with
        // the wrong one and the story has to put it right.
        game::SceneController::Instance()->ChangeEnvironment(otherPlace,
                                                             game::SceneController::EnvironmentRequestor::TournamentOrReplay);
        game::SceneController::Instance()->LoadScene("Menu");
        do
            RunFrames(1, 0.1);
        while (IsLoading());
        auto& results = engine::SceneObject::Create("Results").AddComponent<game::Match3Results>();
        // Asked before the transaction, since the star that it adds may change the answer.
        results.SetRewardProgress(Progress().NeedMoreStars());
        results.ApplyTransaction();
        RunFrames();
        // Collecting begins after the transaction, so the first save kept is from before the diary
        // has heard of the win.
        m_keepsSaves = m_wantsSaves;
        KeepSave();
        // The diary waits for this message in its Match3 state. The results object alone doesn't
        // move it on.
        game::InstantMessageSystem::SendMessage(game::LevelStory::MATCH3_COIN_REWARD_COMPLETE);
    }

    // What the test wishes for. It takes effect in ComeBackFromLevel(), so the saves made on the
    // way into the level aren't collected.
    bool m_wantsSaves = false; // from the next level's reward on
    bool m_keepsSaves = false;
    std::vector<std::string> m_saves;
};

TEST_F(StoryTest, GivesItsThingsInItsOwnPlace) {
    ASSERT_TRUE(Wait());
    ComeBackFromLevel("BG02"); // as who dances an old level again before he has chosen
    ASSERT_TRUE(Wait());
    EXPECT_EQ(Progress().CompletedLevels(), 1);
    // The visit to BG02 must not last: the story gives its things in its own place, which is still
    // BG01.
    EXPECT_EQ(game::SceneController::Instance()->CurrentEnvironment(), "BG01");
}

TEST_F(StoryTest, ChapterOneLeadsFromItsFirstDayToTheNextChapter) {
    ASSERT_TRUE(Wait());
    int level = 0;
    // Plays as many levels as the chapter's list gives each day. The day is checked before its
    // first level, so a day that ends too early or too late is found at once.
    for (const game::DiaryChapterListDay& day : game::DiaryManager::UnlockInfo()->GetChapter("1")->Days) {
        EXPECT_EQ(Progress().LatestDayID(), (game::DiaryDayID{"1", day.Day}));
        for (int i = 0; i < day.Levels; ++i) {
            WinLevel();
            // Without this the loops would go on playing after a failed wait, each level running
            // out of patience in turn.
            if (HasFatalFailure())
                return;
            // The number shown runs on over the days and doesn't begin again: day 1 ends with
            // level 3, so day 2 begins with 4. The count rises once here, as the macro evaluates
            // its arguments once.
            EXPECT_EQ(game::BoardManager::Generator->DiaryLevel()->DisplayedLevelNumber, ++level);
        }
    }
    EXPECT_EQ(Progress().LatestDayID(), (game::DiaryDayID{"2", 1}));
    EXPECT_EQ(Progress().CompletedLevels(), level);
    // No star is left over, so the chapter's tasks cost just as many as its levels give.
    EXPECT_EQ(Profile().GetStars(), 0);
    EXPECT_EQ(Profile().Name, "Ada");
}

TEST_F(StoryTest, PlayDoesTheTaskFirstThatCanBePaid) {
    ASSERT_TRUE(Wait());
    const std::string task = Progress().GetNextTaskConfig()->UID;
    // Adds one star in each round until the next task can be paid. NextIncompleteTask() writes the
    // answer into canPay after the star, and the loop then looks at it.
    for (bool canPay = false; !canPay; Progress().NextIncompleteTask(canPay)) {
        game::Transaction star(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Match3Reward);
        star.items.emplace_back("stars", 1);
        ASSERT_TRUE(Profile().Inventory.ApplyTransaction(star));
    }
    const auto hasBars = [] { return engine::CanvasGroup::IsInteractable(*engine::FindObjectByName("TopBar")); };
    EXPECT_TRUE(hasBars());
    // The same button starts a level when no task can be paid. Here it has to lead to the rewards
    // first, and the level comes after them.
    game::MenuController::Instance()->HomeButtonClicked();
    RunFrames();
    EXPECT_TRUE(IsIn(State::Rewards));
    EXPECT_FALSE(hasBars()) << "who goes to the shop now would never come back";
    game::FtueManager::Instance()->SkipCurrentTutorial(false);
    EXPECT_FALSE(hasBars()) << "the end of a lesson changes nothing about it";
    ASSERT_TRUE(Wait(State::Match3));
    // The stars given above were just enough, so paying the task leaves none, and the next task is
    // another one.
    EXPECT_EQ(Profile().GetStars(), 0);
    EXPECT_NE(Progress().GetNextTaskConfig()->UID, task);
}

TEST_F(StoryTest, TheNextLevelStandsOutAfterAVisitElsewhereToo) {
    ASSERT_TRUE(Wait());
    // The size is that of the ball in the highlighted pearl. With no such pearl it is 0, which
    // fails the comparison too.
    const auto getSize = [] {
        for (engine::Component* pearl : engine::FindComponentsOfType(engine::TypeOf<game::DiaryLevelPearl>()))
            if (static_cast<game::DiaryLevelPearl*>(pearl)->GetState() == game::DiaryLevelPearl::State::Highlighted)
                return pearl->GetObject().FindChild("Ball")->GetTransform().GetLocalScale().x;
        return 0.f;
    };
    RunSeconds(1);
    EXPECT_GT(getSize(), 1.3f);
    // Goes to the shop and back to the screen with the chain, with a second on each for the
    // movement to end.
    for (const game::MenuScreenType screen : {game::MenuScreenType::Shop, game::MenuScreenType::Play}) {
        game::MenuController::Instance()->LerpToScreen(screen);
        RunSeconds(1);
    }
    EXPECT_GT(getSize(), 1.3f);
}

TEST_F(StoryTest, ANewStepUnlocksWhereThePlayerSeesIt) {
    ASSERT_TRUE(Wait());
    // The assignment gives back the profile's own string, so news is not a copy: it turns empty
    // when the game clears the notification.
    const std::string& news = Profile().DanceUnlockNotification = "waltz2";
    const engine::SceneObject& tabs = *engine::FindObjectByName("Strip")->FindChild("Progress/Sheet/Tabs");
    // Opening Today twice must leave the notification alone. It is cleared by the page that shows
    // the step, and not by a visit to the progress screen as such.
    for (const char* const page : {"Today", "Today", "Dances"}) { // the home screen has a way to the first
        game::MenuController::Instance()->LerpToScreen(game::MenuScreenType::Progress);
        tabs.FindChild(page)->GetComponent<engine::Toggle>()->SetOn(true);
        RunSeconds(1);
        EXPECT_EQ(news.empty(), page == std::string_view("Dances"));
        game::MenuController::Instance()->LerpToScreen(game::MenuScreenType::Play);
        RunSeconds(1);
    }
}

TEST_F(StoryTest, ABallOfTheChainWaitsForThePresentThatIsOnItsWay) {
    ASSERT_TRUE(Wait());
    // Counts new levels from here on. The two wins below bring it to 2, and the old level danced
    // again must leave it there.
    Profile().ChallengesData.DailyChallenges.emplace_back().Challenge.Type = "CompleteNewLevels";
    WinLevel();
    const game::DiaryLevelPearl::ClickParameter tap(game::DiaryLevelInfoManager::Instance()->GetLevelInfo(1));
    ASSERT_TRUE(tap.Level);
    ComeBackFromLevel();
    EXPECT_TRUE(IsIn(State::Rewards));
    // The tap comes while the reward is still being given and must lead nowhere. The same tap
    // after Wait() starts the level.
    game::InstantMessageSystem::SendMessage(game::DiaryLevelPearl::DIARY_PEARL_CLICKED, &tap);
    EXPECT_FALSE(IsLoading());
    ASSERT_TRUE(Wait());
    game::InstantMessageSystem::SendMessage(game::DiaryLevelPearl::DIARY_PEARL_CLICKED, &tap);
    EXPECT_TRUE(IsLoading());
    EXPECT_TRUE(Wait(State::Match3));
    EXPECT_EQ(game::BoardProperties::Match3Mode, game::TransactionEnvironment::ReplayMatch3) << "it gives no star again";
    // Raised by hand, as if the old level had been won. In replay mode it adds nothing to the
    // challenge.
    game::Match3Results::OnMatch3Success.Raise("Chapter1-1", 1);
    EXPECT_EQ(Profile().ChallengesData.DailyChallenges.back().ProgressValue, 2) << "nor is it a new level";
}

// The task after these five levels takes two more, and its talk is heard before each of them.
TEST_F(StoryTest, TheTwoTalkAboutATaskAfterEachOfItsLevels) {
    ASSERT_TRUE(Wait());
    // Waits up to 100 frames for the bubble and gives back its text. That is the term in angle
    // brackets and not its translation, so the check doesn't depend on the language.
    const auto hear = [this] {
        const auto* const narrative = game::DiaryNarrative::Instance();
        for (int i = 0; i < 100 && !narrative->IsShowingNarrative(); ++i)
            RunFrames(1, 0.1);
        const auto* const words = narrative->SpeechBubble()->GetObject().GetComponentInChildren<engine::Text>();
        return narrative->IsShowingNarrative() && words ? words->GetText() : "nothing";
    };
    for (int level = 0; level < 5; ++level)
        WinLevel();
    EXPECT_EQ(hear(), "<C1D2_CLAP_1>");
    // The task needs a second level, so the same talk must come again after the sixth win instead
    // of silence or the next talk.
    WinLevel();
    EXPECT_EQ(hear(), "<C1D2_CLAP_1>");
}

// What doesn't fit is made smaller first; this is about what would be cut or stand over the edge even so.
TEST_F(StoryTest, WhatTheStorySaysFitsInEachLanguage) {
    ASSERT_TRUE(Wait());
    engine::SceneObject& screen = engine::SceneObject::CreateWithRect("Screen");
    screen.AddComponent<engine::Canvas>();
    const auto place = [&screen](const std::string& name) -> engine::SceneObject& {
        engine::SceneObject& object = engine::Asset<engine::Template>(name)->Instantiate(&screen);
        object.SetActive(true);
        return object;
    };
    // The transition's inner screen is switched on by hand, since no story runs that would show
    // it.
    engine::SceneObject& title = *place("DiaryTransitionScreen").FindChild("Screen");
    title.SetActive(true);
    engine::SceneObject& bubble = place("SpeechBubble");
    const auto expectRoom = [](engine::Text& text, const std::string& what) {
        // Compares the laid out words with the text's own rectangle. One unit over is allowed for
        // rounding.
        const engine::Rect room = text.GetRect().GetRect();
        const engine::Rect words = text.GetLayout().GetBounds();
        EXPECT_TRUE(words.width <= room.width + 1 && words.height <= room.height + 1)
            << what << " takes " << words.width << " x " << words.height << " of " << room.width << " x " << room.height;
    };
    const auto expectTerm = [&](engine::SceneObject& parent, const char* name, const std::string& term) {
        engine::Text& text = *parent.FindChild(name)->GetComponent<engine::Text>();
        // The brackets make a term of it, which the text shows in the language that is set at the
        // moment.
        text.SetText("<" + term + ">");
        expectRoom(text, engine::Translations::GetLanguage().name + " " + term);
    };
    const auto expectPage = [&](const game::DiaryDayWithProgress& day, bool isEvening) {
        const game::DiaryDayConfig& config = *day.config;
        const std::string& layout = isEvening ? config.EndOfDayPageLayout : config.PageLayout;
        // The layout's name without its leading "layout" picks the template: "layout3" would give
        // "DiaryPage3". A layout whose name begins otherwise would be cut in the wrong place.
        engine::SceneObject& page = place("DiaryPage" + layout.substr(std::string_view("layout").size()));
        page.GetComponent<game::DiaryPageDisplay>()->SetupFromConfig(day, isEvening);
        // The page needs a frame or two to lay out its texts before they can be measured.
        RunFrames(2);
        for (engine::Text* const text : page.GetComponentsInChildren<engine::Text>())
            expectRoom(*text, engine::Translations::GetLanguage().name + " " + config.DiaryEntry + (isEvening ? " evening" : ""));
        // A page is made anew for each day and evening, while the title and the bubble are used
        // again with other words.
        engine::Destroy(&page);
    };
    for (const char* const language : {"Greek", "Chinese", "English"}) {
        ASSERT_TRUE(engine::Translations::SetLanguage(language));
        for (const game::DiaryDayID& id : game::DiaryManager::UnlockInfo()->GetDayList()) {
            // The day is put together from its config and a fixed date, so the pages can be
            // measured without playing up to them.
            game::DiaryDayWithProgress day;
            day.config = Progress().GetDiaryDayConfig(id);
            day.date = "2026,12,24";
            expectTerm(title, "Title", day.config->TransitionTitle);
            expectTerm(title, "Subtitle", day.config->TransitionSubtitle);
            for (const game::DiaryTaskConfig& task : day.config->Tasks)
                for (const game::DiaryNarrativeLine& line : task.Narrative.m_lines)
                    expectTerm(bubble, "Text", line.m_text);
            expectPage(day, false);
            if (!day.HasNoOutroText())
                expectPage(day, true);
        }
    }
}

// Day 1 costs three stars and ends with a choice of shoes.
TEST_F(StoryTest, AGameThatIsKilledAtAnyStepPaysOnceGivesOnceAndGoesOn) {
    ASSERT_TRUE(Wait());
    WinLevel();
    WinLevel();
    // Two levels are won before this, so the third win is the one that pays the last task of day 1
    // and ends the day.
    m_wantsSaves = true;
    WinLevel();
    // Wait() also calls KeepSave(). Without this the starts below would add to m_saves while the
    // loop runs over it, which would leave the loop's reference pointing to moved strings.
    m_keepsSaves = false;
    EXPECT_GE(m_saves.size(), 3u) << "the star, the task, the new day";
    for (const std::string& save : m_saves) {
        // The distance from the list's first string is the index of this save.
        SCOPED_TRACE(&save - m_saves.data());
        StartAgainFrom(save);
        const int won = Progress().CompletedLevels(); // the last win may not have been saved
        // The first save may be from before the third win was written and so allow 2. The later
        // ones must have all three.
        EXPECT_GE(won, &save == m_saves.data() ? 2 : 3);
        // With three wins the day has ended and day 2 is on. With two the player is still in day 1
        // and has lost nothing but the last win.
        EXPECT_EQ(Progress().LatestDayID().DayNumber, won == 3 ? 2 : 1);
        // As many stars gained as spent: 3 and 3, or 2 and 2. A task that is paid again after the
        // start, or a star given twice, would show here.
        EXPECT_EQ(Profile().Inventory.Get("stars"), (game::InventoryCounter{won, won, 0}));
        int shoes = 0;
        for (const game::DiaryReward& reward : Progress().GetDiaryDayConfig({"1", 1})->Tasks.back().Rewards)
            shoes += int(Profile().Inventory.Get(reward.ItemID).Count());
        // Adds up all the shoes that the last task offers. The choice gives one of them, so the
        // sum is 1 after three wins and 0 after two; a reward given again would make it 2.
        EXPECT_EQ(shoes, won == 3);
    }
}

// The other one has a star to spend on the task that this one is about to pay as well.
TEST_F(StoryTest, AnotherSaveGetsNothingOfWhatGoesOnWhenItComes) {
    // Writes the day, the place and the whole transaction log as one text, so a difference shows
    // in the failure which entry came from where.
    const auto getPast = [] {
        const game::DiaryDayID today = Progress().LatestDayID();
        std::string past =
            fmt::format("{}-{} in {}", today.ChapterID, today.DayNumber, game::SceneController::Instance()->CurrentEnvironment());
        for (const auto& entry : Profile().Inventory.GetTransactionLog()) {
            past += fmt::format("\n{}:", game::GetEnumName(entry->type));
            for (const game::InventoryItem& item : entry->items)
                past += fmt::format(" {} +{} -{}", item.id, item.counter.gained, item.counter.spent);
        }
        return past;
    };
    const auto save = [this] {
        game::PlayerManager::SavePlayerProfile();
        RunFrames();
        game::PlayerManager::Instance()->GetDataSaver().FinishSaves();
        return engine::ReadFile(m_file).value_or("");
    };
    ASSERT_TRUE(Wait());
    // Saved before the star, so this player has nothing to spend yet.
    const std::string own = save();
    game::Transaction star(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Match3Reward);
    star.items.emplace_back("stars", 1);
    ASSERT_TRUE(Profile().Inventory.ApplyTransaction(star));
    Profile().OstrelID = "another";
    // A copy with the star and the other id. It has to be taken before StartAgainFrom() destroys
    // the profile.
    const game::PlayerProfile other = Profile();
    StartAgainFrom(save());
    // What the other save comes to when nothing disturbs it. Each moment below has to end with the
    // same text.
    const std::string expected = getPast();

    // Each entry brings a fresh game to a point at which something is under way. An assertion that
    // fails in one of them leaves just that lambda.
    const std::pair<const char*, std::function<void()>> moments[] = {
        {"a level loads",
         [] {
             game::MenuController::Instance()->HomeButtonClicked();
             ASSERT_TRUE(IsLoading());
         }},
        {"an old level has been danced again in its own place",
         [this] {
             using enum game::SceneController::EnvironmentRequestor;
             game::SceneController::Instance()->ChangeEnvironment("BG02", TournamentOrReplay);
             ASSERT_TRUE(Wait());
         }},
        {"he is in the shop", [] { game::MenuController::Instance()->LerpToScreen(game::MenuScreenType::Shop); }},
        {"the calendar is open", [] { game::DailyRewardsManager::Instance()->ShowNextDay(); }},
        {"a task is paid",
         [this] {
             // Stops before the rewards are over, unlike WinLevel().
             ComeBackFromLevel();
             ASSERT_TRUE(IsIn(State::Rewards));
         }},
        {"the day ends",
         [this] {
             WinLevel();
             WinLevel();
             // The third star pays the last task of the day, so after two full wins this one is
             // left halfway, to stop at the day's end.
             ComeBackFromLevel();
             ASSERT_TRUE(Wait(State::EndOfDayChoreography));
         }},
    };
    for (const auto& [name, reach] : moments) {
        SCOPED_TRACE(name);
        // Begins from the first player's save each time, as the moment before has ended with the
        // other profile.
        StartAgainFrom(own);
        reach();
        const auto result = std::make_shared<game::CloudSyncOutcome>();
        result->m_result = game::ECloudSyncResult::Success_Loaded;
        // A new copy for each moment, so that what one game does to its profile can't reach the
        // next.
        result->m_loadedProfile = std::make_shared<game::PlayerProfile>(other);
        EXPECT_TRUE(game::BackendServices::Get().ShowCloudSyncResult(result));
        // The other save has to wait for the end of a level that is loading. The menu and the
        // message of a failed level bring the game to where it can be taken over.
        if (IsLoading()) { // the player gives the level up
            ASSERT_TRUE(Wait(State::Match3));
            game::SceneController::Instance()->LoadScene("Menu");
            game::InstantMessageSystem::SendMessage(game::LevelStory::MATCH3_FAILED);
        }
        for (test::Patience patience; patience && Profile().OstrelID != "another"; RunFrames(1, 0.1))
            if (game::PopupManager::Instance()->GetPopupsCount() > 0)
                if (engine::Button* const answer = game::StoryPlayer::FindAnswer())
                    answer->Click();
        ASSERT_EQ(Profile().OstrelID, "another");
        ASSERT_TRUE(Wait());
        // Neither a reward that was on its way nor the first player's place or day may turn up in
        // the other's past.
        EXPECT_EQ(getPast(), expected);
    }
}

// As at the start of a game that had ended at a level's results.
TEST_F(StoryTest, WhateverArrivesWhileAWonLevelIsCelebratedTheStoryGoesOn) {
    ASSERT_TRUE(Wait());
    // The win goes straight into the inventory, with its score but without the results or their
    // message, so the diary finds a star that nobody has told it about.
    game::Transaction win(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Match3Reward);
    win.items.emplace_back("stars", 1);
    win.levelScore.emplace();
    win.levelScore->Level = "Chapter1-1";
    win.levelScore->Stars = 1;
    ASSERT_TRUE(Profile().Inventory.ApplyTransaction(win));
    game::MenuController::Instance()->HomeButtonClicked();
    // One message a frame for sixty frames, so that some fall into the changes between the story's
    // steps. Taking them for a new event there could start a step twice or hold it up.
    for (int i = 0; i < 60; ++i) {
        game::InstantMessageSystem::SendMessage(game::Inventory::INVENTORY_CHANGED);
        RunFrames(1);
    }
    EXPECT_TRUE(Wait(State::Match3));
}

// Two phones have won the last level before they heard of each other.
TEST_F(StoryTest, AStarThatNothingCostsAnyMoreBringsTheLastDayNoSecondTime) {
    ASSERT_TRUE(Wait());
    // Leaps over the days without playing them, so their tasks are marked as done by hand below.
    // The star that follows then has nothing to pay for.
    while (!Progress().EndOfDiary())
        Progress().StartNextDiaryDay();
    for (game::DiaryTaskProgressXML& task : Profile().DiarySettings.Tasks)
        task.Complete = true;
    game::Transaction star(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Match3Reward);
    star.items.emplace_back("stars", 1);
    ASSERT_TRUE(Profile().Inventory.ApplyTransaction(star));
    // Set directly, because no level is loaded here and the message counts in this state.
    game::DiaryManager::ms_sm->SetState(int(State::Match3)); // an old level, which is won
    game::InstantMessageSystem::SendMessage(game::LevelStory::MATCH3_COIN_REWARD_COMPLETE);
    // The diary goes on to what follows the rewards and does not end its last day again.
    EXPECT_TRUE(IsIn(State::SpamPlayerWithPopups));
}

TEST_F(StoryTest, WhatIsNewInThePlaceStaysInSight) {
    ASSERT_TRUE(Wait());
    const engine::Transform& camera = game::CharacterCameraController::Instance()->GetTransform();
    game::UpgradableScenerySet& piano = *game::UpgradableScenerySet::GetSet("Piano"); // she stands close by
    piano.LookAt();
    RunSeconds(4);
    // The camera must end at the set's own camera point, to within a hundredth, although the
    // character stands near enough to be in its way.
    EXPECT_LT(glm::distance(camera.GetPosition(), piano.GetObject().FindChild("Camera")->GetTransform().GetPosition()), 0.01f);
}

} // namespace
