/*
 * Checks how lives are spent, come back with time, and are offered for sale or for an advert.
 * Start loads a profile with a given number of lives and starts the manager; Wait moves the clock
 * and runs a single frame. Two counts are compared throughout: the one the manager shows and the
 * one in the profile's inventory, whose log tells which transactions were booked. Services stands
 * in for the shop: it notes each offer and keeps its callback until the test gives the answer.
 */
#include "match3/play/LifeManager.h"
#include "engine/EngineTypes.h"
#include "engine/data/BuildFacts.h"
#include "framework/InstantMessageSystem.h"
#include "framework/TimeUtil.h"
#include "match3/play/PlayTypes.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using game::LifeManager;
using game::LifePurchase;
using game::LifePurchaseType;
using game::Match3Settings;
using game::TransactionEnvironment;
using game::TransactionType;
using testing::ElementsAre;

namespace {

// Counts what it is told.
struct Player final : engine::Object {
    void Play() { ++plays; }
    void GiveUp() { ++refusals; }
    int plays = 0;
    int refusals = 0;
};

class LifeManagerTest : public test::Game {
protected:
    // Seconds that one life takes to come back.
    static constexpr int kRate = 600;

    LifeManagerTest() {
        Match3Settings& settings = Match3Settings::Instance();
        settings.UseLifeSystem = true;
        settings.StartMaxLives = 5;
        settings.EnergyRequiredToPlay = 1;
        settings.EnergyGainPerLevel = 5;
        settings.LivesCost = 900;
        settings.LivesRegenerationRate = kRate;
        // The manager reaches the shop through this static pointer. The services are a member of
        // the fixture, so the destructor has to clear it.
        game::LifeServices::Set(&services);
    }
    ~LifeManagerTest() override { game::LifeServices::Set(nullptr); }

    // A player who was last seen with that many lives, and that long ago; 0 for a new one.
    void Start(int lives, int secondsAway = 0) {
        const auto newProfile = std::make_shared<game::PlayerProfile>();
        newProfile->AppVersion = engine::BuildFacts::GetVersion();
        // Both times are set because a test may run with lives or with energy. A negative
        // secondsAway puts the start into the future, as a clock that was ahead would have done.
        if (lives > 0)
            newProfile->RegenerationStartTime = newProfile->EnergyRegenerationStartTime = Now() - secondsAway;
        // A plain pointer: it lasts as long as the PlayerManager keeps the profile handed over
        // below, and the next Start replaces it.
        profile = newProfile.get();
        game::PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, newProfile);
        Give("lives", lives);
        // Forgets the gift above, so that the log holds only what the manager books.
        profile->Inventory.PopTransactionLog(1000);

        // Tests that call Start more than once go on with the same manager, as does the one whose
        // scene already contains one.
        manager = LifeManager::Instance();
        if (!manager)
            manager = &engine::SceneObject::Create("Lives").AddComponent<LifeManager>();
        // Called directly, so that the manager takes up the new profile at once, even if it
        // started long ago.
        manager->WhenStarted();
    }
    // Goes past the manager, as a purchase in the shop does; it notices when it next looks at the
    // inventory.
    void Give(std::string_view item, int count) {
        game::Transaction transaction(TransactionType::DevCheat, TransactionEnvironment::Debug);
        transaction.items.emplace_back(item, count);
        profile->Inventory.ApplyTransaction(transaction);
    }
    static int64_t Now() { return game::TimeUtil::GetUnixTimestampNow(); }
    // One frame after that time.
    void Wait(double seconds) {
        time.MoveOn(seconds);
        manager->EachFrame();
    }
    // Empties the log as well, so each call returns what was booked since the one before.
    std::vector<TransactionType> TakeTransactions() {
        std::vector<TransactionType> types;
        for (const auto& entry : profile->Inventory.GetTransactionLog())
            types.push_back(entry->type);
        profile->Inventory.PopTransactionLog(int(types.size()));
        return types;
    }

    struct Services final : game::LifeServices {
        bool IsAdvertReady(LifePurchaseType) override { return isAdvertReady; }
        bool PurchaseAction(const LifePurchase& purchase, const game::PurchaseCallback& whenDone) override {
            offers.push_back(purchase);
            // Only one offer can be open, so a new one turns down its predecessor. This comes
            // before the new callback is stored, or it would cancel the wrong one.
            Answer(LifePurchase::Result::Cancelled); // the one before
            asked = whenDone;
            return true;
        }
        // The callback is taken out before it runs, because it may open another offer, whose
        // callback must not be wiped out afterwards.
        void Answer(LifePurchase::Result result) { std::exchange(asked, {})(result); }
        void ShowStatusPopup() override { ++statusPopups; }
        void CallOffPurchase() override { ++closings; }
        int GetDanceRank() override { return rank; }

        bool isAdvertReady = false;
        std::vector<LifePurchase> offers;
        game::PurchaseCallback asked;
        int statusPopups = 0;
        int closings = 0;
        int rank = 0;
    } services;
    game::PlayerProfile* profile = nullptr;
    LifeManager* manager = nullptr;
    Player player;
    const LifeManager::Action play = engine::Bind<&Player::Play>(&player);
    const LifeManager::Action giveUp = engine::Bind<&Player::GiveUp>(&player);
};

TEST_F(LifeManagerTest, ANewPlayerHasAllLives) {
    Start(0);
    EXPECT_EQ(manager->GetCurrentLives(), 5);
    EXPECT_EQ(profile->GetLives(), 5);
    // The five lives are booked together, as a single transaction.
    EXPECT_THAT(TakeTransactions(), ElementsAre(TransactionType::NaturalLife));
    EXPECT_EQ(manager->GetSecondsUntilLivesFull(), 0);
}

TEST_F(LifeManagerTest, LivesComeBackWhileThePlayerIsAway) {
    // 2100 seconds are three and a half lives. Only two fit on top of the 3, but the three whole
    // ones are used up, and the half that remains, 300 seconds, still counts.
    Start(3, kRate * 7 / 2);
    EXPECT_EQ(manager->GetCurrentLives(), 5);
    EXPECT_EQ(profile->RegenerationStartTime, Now() - kRate / 2);
    EXPECT_THAT(TakeTransactions(), ElementsAre(TransactionType::NaturalLife));
}

TEST_F(LifeManagerTest, AClockThatWasAheadCostsOneLifesTimeAtMost) {
    // The time lies 600000 seconds ahead. It is brought back to now, so the player waits for one
    // life and not for days.
    Start(3, -1000 * kRate);
    EXPECT_EQ(manager->GetRemainingTime(), kRate);
    EXPECT_EQ(profile->RegenerationStartTime, Now());
}

TEST_F(LifeManagerTest, LivesComeBackWhileThePlayerWatches) {
    Start(5);
    EXPECT_TRUE(manager->ReduceLife(1, TransactionEnvironment::Match3));
    EXPECT_TRUE(manager->ReduceLife(1, TransactionEnvironment::Match3));
    EXPECT_THAT(TakeTransactions(), ElementsAre(TransactionType::ConsumptionForMatch3, TransactionType::ConsumptionForMatch3));
    EXPECT_EQ(manager->GetSecondsUntilLivesFull(), 2 * kRate);
    Wait(kRate - 1);
    EXPECT_EQ(manager->GetCurrentLives(), 3);
    EXPECT_EQ(manager->GetRemainingTime(), 1);
    // 610 seconds in all: the life was due at 600, and the 10 seconds beyond it count for the
    // next, which leaves 590.
    Wait(11);
    EXPECT_EQ(manager->GetCurrentLives(), 4);
    EXPECT_EQ(manager->GetRemainingTime(), kRate - 10) << "it counts from when the last one was due";
    Wait(kRate);
    EXPECT_EQ(manager->GetCurrentLives(), 5);
    EXPECT_EQ(profile->GetLives(), 5);
    // Time spent with all lives is not saved up, so the next loss begins with a full wait.
    Wait(10 * kRate);
    EXPECT_EQ(manager->GetCurrentLives(), 5);

    manager->ReduceLife(1, TransactionEnvironment::Match3);
    EXPECT_EQ(manager->GetRemainingTime(), kRate) << "it begins anew";
}

TEST_F(LifeManagerTest, MoreLivesThanThereIsRoomForAreTaken) {
    Start(7);
    EXPECT_EQ(profile->GetLives(), 5);
    // The two lives too many are taken away by a transaction of their own; a gift on top of a full
    // count has no effect either.
    EXPECT_THAT(TakeTransactions(), ElementsAre(TransactionType::LivesOverflow));
    manager->AddLife(3, TransactionEnvironment::Ftue, false);
    EXPECT_EQ(manager->GetCurrentLives(), 5);
}

TEST_F(LifeManagerTest, ALevelStartWaitsForARefill) {
    Start(1);
    // True tells the caller to start the level itself. The second call finds no life, says false,
    // and keeps both actions until its offer is answered.
    EXPECT_TRUE(manager->ConsumeForMatch3(play, giveUp, TransactionEnvironment::Match3));
    EXPECT_FALSE(manager->ConsumeForMatch3(play, giveUp, TransactionEnvironment::Match3));
    ASSERT_EQ(services.offers.size(), 1u);
    EXPECT_EQ(services.offers[0].cost, 900);
    services.Answer(LifePurchase::Result::Cancelled);
    EXPECT_EQ(player.refusals, 1);

    manager->ConsumeForMatch3(play, giveUp, TransactionEnvironment::Match3);
    // 0 + 5 lives, and the waiting start takes one at once, which leaves 4. The single play
    // counted here also shows that the first call, which had its life, did not run the action.
    Give("lives", 5); // as the shop does
    services.Answer(LifePurchase::Result::Success);
    EXPECT_EQ(player.plays, 1);
    EXPECT_EQ(manager->GetCurrentLives(), 4);
    EXPECT_EQ(profile->GetLives(), 4);

    // What waited has been forgotten.
    manager->RefillLives();
    // With lives left, a refill shows the status and makes no offer.
    EXPECT_EQ(services.statusPopups, 1);
    services.isAdvertReady = true;
    EXPECT_TRUE(manager->TryPurchaseLivesWithAd(TransactionEnvironment::PostMatch3));
    EXPECT_EQ(manager->LowOnLifeTerm(), "<GET_EXTRA_LIFE>");
    services.Answer(LifePurchase::Result::WatchedAd);
    // This answer brings a life, but no level was waiting for it, so play is not run again.
    EXPECT_EQ(player.plays, 1);
    EXPECT_EQ(profile->LastAdRefillTIme, Now());
}

TEST_F(LifeManagerTest, AWonLevelGivesBackWhatItTook) {
    // From empty, from the middle and from full: 1 goes to 0 and back, 5 to 4 and back. Manager
    // and profile must agree, or the next start would show another number.
    for (const int lives : {1, 3, 5}) {
        Start(lives);
        manager->ReduceLife(1, TransactionEnvironment::Match3);
        manager->AddLife(1, TransactionEnvironment::Match3, false);
        EXPECT_EQ(manager->GetCurrentLives(), lives);
        EXPECT_EQ(profile->GetLives(), lives) << "also after the next start";
    }
}

TEST_F(LifeManagerTest, ALifeThatComesClosesTheOffer) {
    Start(1);
    manager->ReduceLife(1, TransactionEnvironment::Match3);
    manager->RefillLives();
    Wait(kRate);
    EXPECT_EQ(services.closings, 1);
    // The offer has gone by now, so the second life has nothing to close.
    Wait(kRate);
    EXPECT_EQ(services.closings, 1);
}

TEST_F(LifeManagerTest, OfTwoThatWantLivesAtOnceTheSecondGetsThem) {
    Start(1);
    manager->ReduceLife(1, TransactionEnvironment::Match3);
    // The second request turns down the offer of the first, whose giveUp runs while the second is
    // being set up. That must not wipe out the actions of the second.
    for (int taps = 0; taps < 2; ++taps)
        manager->ConsumeForMatch3(play, giveUp, TransactionEnvironment::Match3);
    EXPECT_EQ(player.refusals, 1);
    Wait(kRate);
    EXPECT_EQ(services.closings, 1) << "its offer has no reason any more either";
    // Closing the offer did not answer it, so its start is still waiting and a late success is
    // honoured.
    Give("lives", 5);
    services.Answer(LifePurchase::Result::Success);
    EXPECT_EQ(player.plays, 1);
    EXPECT_EQ(player.refusals, 1);
}

TEST_F(LifeManagerTest, NothingIsOfferedThatHasComeByItself) {
    enum class Offer { Refill, ExtraLife, RapidRecharge, InfiniteLives };
    const auto open = [this](Offer offer) {
        if (offer == Offer::Refill)
            return manager->RefillLives();
        EXPECT_TRUE(offer == Offer::ExtraLife ? manager->TryPurchaseLivesWithAd(TransactionEnvironment::PostMatch3)
                    : offer == Offer::RapidRecharge
                        ? manager->TryShowRapidRechargePopup(60, TransactionEnvironment::PostMatch3)
                        : manager->TryShowInfiniteLivesPopup(9, 60, TransactionEnvironment::PostMatch3));
    };
    // Time passes without a frame, as when the game is in the background; the manager hears of it
    // by the change of focus.
    const auto sleep = [this](int seconds) {
        time.MoveOn(seconds);
        engine::Application::OnFocusChanged().Raise(true);
    };
    services.isAdvertReady = true;
    for (const Offer offer : {Offer::Refill, Offer::ExtraLife, Offer::RapidRecharge, Offer::InfiniteLives}) {
        SCOPED_TRACE(int(offer));
        // A single life is enough to make these two pointless. The other two are still of use
        // until all lives are back.
        const bool isForLife = offer == Offer::Refill || offer == Offer::ExtraLife;
        const struct {
            const char* what;
            std::function<void()> happen;
            bool isOver;
        } cases[] = {
            {"a moment elsewhere", [&] { sleep(kRate - 1); }, false},
            {"a life", [&] { sleep(kRate); }, isForLife},
            {"a night", [&] { sleep(100 * kRate); }, true},
            {"a gift", [&] { Give("lives", 5), manager->UpdateLifeCount(); }, true},
            {"an endless hour", [&] { manager->ApplyInfiniteLives(3600); }, true},
            {"another save", [&] { Start(5); }, true},
        };
        for (const auto& each : cases) {
            SCOPED_TRACE(each.what);
            Start(1);
            manager->ReduceLife(1, TransactionEnvironment::Match3);
            open(offer);
            // Starting again may have closed something itself; only what follows is counted.
            services.closings = 0;
            each.happen();
            // The bool counts as 0 or 1, so an offer that is over must be closed exactly once.
            EXPECT_EQ(services.closings, each.isOver);
            // Leaves no callback behind for the next case.
            services.Answer(LifePurchase::Result::Cancelled);
        }
    }
}

TEST_F(LifeManagerTest, InfiniteLivesCostNothing) {
    Start(2);
    manager->ApplyInfiniteLives(600);
    // A second gift is added to the time that is left: 600 + 60 = 660.
    manager->ApplyInfiniteLives(60);
    EXPECT_EQ(manager->GetCurrentLives(), 5);
    EXPECT_EQ(manager->GetRemainingTime(), 660);
    // While they last, lives are neither taken nor given: even 9 are granted, and the profile
    // keeps its 2.
    EXPECT_TRUE(manager->ReduceLife(9, TransactionEnvironment::Match3));
    manager->AddLife(1, TransactionEnvironment::Ftue, false);
    EXPECT_FALSE(manager->TryShowInfiniteLivesPopup(100, 60, TransactionEnvironment::PostMatch3));
    EXPECT_EQ(profile->GetLives(), 2);
    // The wait of 600 seconds went on underneath, so the end brings one life: 2 + 1 = 3.
    Wait(660);
    EXPECT_EQ(manager->GetCurrentModification(), LifeManager::LifeModification::None);
    EXPECT_EQ(manager->GetCurrentLives(), 3) << "their time counts as well";

    manager->ApplyRapidRecharge(100);
    manager->ApplyInfiniteLives(200);
    // The recharge ran out after 100 of these seconds, hidden by the endless lives. The wait must
    // be 600 again, not 300.
    Wait(200);
    manager->AddLife(5, TransactionEnvironment::Ftue, false);
    manager->ReduceLife(1, TransactionEnvironment::Match3);
    EXPECT_EQ(manager->GetRemainingTime(), kRate) << "the rapid recharge ended unseen";
}

TEST_F(LifeManagerTest, RapidRechargeHalvesTheWait) {
    Start(2, 100);
    services.isAdvertReady = true;
    EXPECT_TRUE(manager->TryShowRapidRechargePopup(1000, TransactionEnvironment::PostMatch3));
    services.Answer(LifePurchase::Result::WatchedAd);
    // 100 of the 600 seconds had passed; the 500 that remain are halved.
    EXPECT_EQ(manager->GetRemainingTime(), 250);
    EXPECT_EQ(manager->GetSecondsUntilLivesFull(), 250 + 300 + 300);
    // The recharge now lasts 550 seconds, just enough for the first two lives, 250 + 300. The
    // third takes the full 600.
    profile->LifeModificationData.RapidRechargeEndTime -= 450;
    EXPECT_EQ(manager->GetSecondsUntilLivesFull(), 250 + 300 + 600) << "the last one comes slowly";
    profile->LifeModificationData.RapidRechargeEndTime += 450;
    Wait(250);
    EXPECT_EQ(manager->GetCurrentLives(), 3);
    EXPECT_EQ(manager->GetRemainingTime(), 300);
    Wait(300);
    Wait(300);
    EXPECT_EQ(manager->GetCurrentLives(), 5);
}

TEST_F(LifeManagerTest, TheCounterShowsLivesAndTime) {
    engine::RegisterEngineTypes();
    game::RegisterMatch3PlayTypes();
    // Loaded before Start, which then finds this manager, with its texts and button, and makes no
    // other.
    engine::SceneObject& counter = *test::LoadSceneText(R"([{"name": "Counter",
        "LifeManager": {"m_livesCountText": "Count", "m_timeRemainingText": "Time", "m_refillButton": "Refill"},
        "children": [{"name": "Count", "Text": {}}, {"name": "Time", "Text": {}}, {"name": "Refill", "Button": {}}]}])")
                                        .GetRoots()[0];
    const auto shown = [&](std::string_view name) { return counter.FindChild(name)->GetComponent<engine::Text>()->GetText(); };
    Start(5);
    // No time passes, but the frame brings the texts up to date.
    Wait(0);
    EXPECT_EQ(shown("Time"), "<FULL>");
    manager->ReduceLife(1, TransactionEnvironment::Match3);
    Wait(5);
    EXPECT_EQ(shown("Count"), "4");
    // 600 - 5 = 595 seconds. An hour or more, as below, is shown with a third pair of digits.
    EXPECT_EQ(shown("Time"), "09:55");
    manager->ApplyInfiniteLives(3600);
    Wait(0);
    EXPECT_EQ(shown("Time"), "01:00:00");
    EXPECT_FALSE(counter.FindChild("Count")->IsActiveSelf());
    counter.FindChild("Refill")->GetComponent<engine::Button>()->Click();
    EXPECT_EQ(services.statusPopups, 1);
}

TEST_F(LifeManagerTest, EnergyGrowsWithTheRank) {
    Match3Settings::Instance().UseLifeSystem = false;
    services.rank = 1;
    Start(8);
    // The cap is StartMaxLives and a gain for each rank: 5 + 1 * 5 = 10, and 15 at rank 2.
    EXPECT_EQ(manager->GetMaxLivesCap(), 10);
    manager->RefillLives();
    EXPECT_EQ(services.offers.size(), 1u) << "energy can be refilled before it runs out";
    services.rank = 2;
    game::InstantMessageSystem::SendMessage("RankUp");
    EXPECT_EQ(manager->GetMaxLivesCap(), 15);
    // The new rank also gives the gain itself, 8 + 5 = 13, so it does not only make room.
    EXPECT_EQ(profile->GetLives(), 13);
    // 13 + 7 = 20 with a cap of 15: what is cut off for lives is kept for energy.
    manager->AddLife(7, TransactionEnvironment::Ftue, false);
    EXPECT_EQ(profile->GetLives(), 20) << "gifts may go beyond the cap";
}

} // namespace
