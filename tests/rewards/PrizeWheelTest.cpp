/*
 * Turns the prize wheel in its popup and checks that the prize, the final position and the
 * reported result belong together. A listener collects the result of each popup and counts the
 * spins, while scripted draws decide the segment. The prize is booked as soon as the player stops
 * the wheel, before it comes to rest, so closing means something different before and after that
 * moment. The chances shown to the player are computed apart from this, straight from the
 * definition of the wheel.
 */
#include "RewardsTest.h"
#include "engine/canvas/Button.h"
#include "engine/data/SceneLoading.h"
#include "framework/InstantMessageSystem.h"
#include "match3/play/LifeManager.h"
#include "rewards/wheel/GachaSpinnerPopup.h"
#include "rewards/wheel/SpinnerOddsPopup.h"
#include "rewards/wheel/SpinnerTransactions.h"
#include "ui/PopupManager.h"

#include <fmt/format.h>

namespace game {

namespace {

using testing::ElementsAre;

// Keeps the results in order, so a test sees both how often a popup reported and what it said.
struct Listener final : engine::Component {
    static void Describe(engine::Describer<Listener>& type) { type.Base<Component>(); }
    void Ended(PurchaseResult result) { results.push_back(result); }
    bool SpinCompleted() { return ++spins > 0; }
    std::vector<PurchaseResult> results;
    int spins = 0;
};

class PrizeWheel : public test::RewardsWithProfile {
protected:
    PrizeWheel() {
        WriteFile("gachaspinners/wheel.json", kWheel);
        engine::LoadScene("Interface");
        const auto load = engine::LoadScene("Presents");
        while (!load->IsDone())
            RunFrames();
        listener = &engine::SceneObject::Create("Listener").AddComponent<Listener>();
        InstantMessageSystem::AddListener(GachaSpinnerPopup::SPIN_COMPLETE_MESSAGE,
                                          engine::Bind<&Listener::SpinCompleted>(listener.Get()));
    }
    // The wheel's name is also the name of its file under gachaspinners. Without coins the spin is
    // free.
    static ShopOfferInstance MakeOffer(const char* wheel, int coins = 0) {
        ShopOfferInstance offer;
        offer.Items.push_back({"GachaSpinner", wheel, 0, {}});
        offer.BaseCost.Type = offer.InstanceCost.Type = "Currency";
        offer.BaseCost.Coins = offer.InstanceCost.Coins = coins;
        return offer;
    }
    void Open(const ShopOfferInstance& offer) {
        const engine::Asset<engine::Template> original("PrizeWheelPopup");
        popup = original->Instantiate(PopupManager::Instance()->GetPopupsContainer()).GetComponent<GachaSpinnerPopup>();
        // Lets the tests see the closing: the reference turns false once the popup is destroyed.
        popup->SetDestroyOnClose(true);
        // The offer is set while the popup is still inactive, so it is there when the popup
        // starts.
        popup->Setup(offer, engine::Bind<&Listener::Ended>(listener.Get()));
        popup->GetObject().SetActive(true);
        RunFrames(2);
    }
    void Press(const char* button) {
        // This ends just the helper; the test itself goes on after a failure.
        ASSERT_TRUE(popup);
        popup->GetObject().FindChild(button)->GetComponent<engine::Button>()->Click();
    }

    // The weights that count are 5, 3 and 2, from the first level of each segment. A draw of 0.95
    // lands at 9.5 of 10 and gives the tickets, 0.1 lands at 1 and gives the first coins.
    static constexpr const char* kWheel = R"({"Segments": [
        {"Items": ["coins"], "Levels": [{"Amount": 100, "Weight": 5}]}, {"Items": ["coins"], "Levels": [{"Amount": 100, "Weight": 3}]},
        {"Items": ["tickets"], "Levels": [{"Amount": 5, "Weight": 2}, {"Amount": 7, "Weight": 2}]}]})";
    engine::Ref<Listener> listener;
    engine::Ref<GachaSpinnerPopup> popup;
};

TEST_F(PrizeWheel, ItsChancesAddUp) {
    struct Case {
        const char* segments;
        const char* expected;
    };
    // Chances are in tenths of a percent. The two segments with 100 coins share a row, 8 of 10 or
    // 800, and the tickets' second level is left out. Three equal segments get 333 each, and the
    // first takes the missing one to make 1000. A total weight of zero gives 0 instead of a
    // division by it.
    const Case cases[] = {
        {kWheel, "100: 800, 5: 200"},
        {R"({"Segments": [{"Items": ["coins"], "Levels": [{"Amount": 1, "Weight": 7}]}, {"Items": ["coins"], "Levels": [{"Amount": 2, "Weight": 7}]},
                          {"Items": ["coins"], "Levels": [{"Amount": 3, "Weight": 7}]}]})",
         "1: 334, 2: 333, 3: 333"},
        {R"({"Segments": [{"Items": ["coins"], "Levels": [{"Amount": 1, "Weight": 0}]}]})", "1: 0"},
    };
    const ShopOfferInstance offer = MakeOffer("wheel");
    for (const Case& each : cases) {
        const auto definition = Read<GachaSpinnerDefinition>(each.segments);
        const auto& wheel = *GachaSpinner::Create(offer, definition, *PopupManager::Instance()->GetPopupsContainer());
        std::string text;
        for (const SpinnerOddsPopup::RowItem& row : SpinnerOddsPopup::CalculateRows(offer, definition, wheel))
            text += fmt::format("{}{}: {}", text.empty() ? "" : ", ", row.m_amount, row.tenths);
        EXPECT_EQ(text, each.expected);
    }
}

TEST_F(PrizeWheel, GivesWhatItStopsAt) {
    const test::Draws draws({0.95});
    Open(MakeOffer("wheel"));
    RunSeconds(3);
    EXPECT_EQ(Count("tickets"), 0) << "it turns until the player stops it";
    Press("Area/Spinner/Stop/Button");
    RunSeconds(0.1);
    // The wheel is still turning, but the prize is already in the profile.
    EXPECT_EQ(Count("tickets"), 5);
    EXPECT_EQ(listener->spins, 1);
    // Has no effect after the stop; the popup is still needed for everything below.
    popup->Close();
    RunSeconds(12);
    const engine::SceneObject& turning = *popup->GetObject().FindChild("Area/Spinner/Wheel/PrizeWheel/Turning");
    // Adding 360 before the remainder brings a negative angle into the range from 0 to 360. Each
    // of the three segments covers 120 degrees.
    EXPECT_NEAR(std::fmod(turning.GetTransform().GetLocalAngles().z + 360, 360), 120, 0.1) << "the third of three is on top";
    Press("Area/Reward/Buttons/Collect");
    RunSeconds(6);
    Press("Area/Hint/Finish");
    RunSeconds(1);
    EXPECT_FALSE(popup);
    EXPECT_THAT(listener->results, ElementsAre(PurchaseResult::Success));
    // Collecting is a matter of show and books nothing more.
    EXPECT_EQ(Count("tickets"), 5);
}

TEST_F(PrizeWheel, AnotherTryTakesTheFirstPrizeBack) {
    engine::Asset<engine::Template>("DeviceServices")->Instantiate(); // adverts
    RunSeconds(2);
    {
        const test::Draws draws({0.95});
        Open(MakeOffer("wheel"));
        Press("Area/Spinner/Stop/Button");
        RunSeconds(10);
    }
    EXPECT_EQ(Count("tickets"), 5);
    const test::Draws draws({0.1});
    Press("Area/Reward/Again");
    RunSeconds(20);
    // The tickets are gone and the coins are there: the second prize replaces the first, and both
    // spins are reported.
    EXPECT_EQ(Count("tickets"), 0);
    EXPECT_EQ(Count("coins"), 100);
    EXPECT_EQ(listener->spins, 2);
}

TEST_F(PrizeWheel, AnAdvertDoublesEndlessHeartsToo) {
    engine::SceneObject::Create("Lives").AddComponent<LifeManager>();
    RunFrames(2);
    Transaction spin(TransactionType::GachaSpinner, TransactionEnvironment::DailyGiftFree);
    spin.items.emplace_back("infinite_lives", 15);
    EXPECT_TRUE(GiveSpin(spin, ""));
    // Read after the first gift, so that the check below sees the second one alone: 15 minutes
    // more, in seconds.
    const int64_t end = GetProfile().LifeModificationData.InfiniteLifeEndTime;
    EXPECT_TRUE(GiveSpinAgain(spin));
    EXPECT_EQ(GetProfile().LifeModificationData.InfiniteLifeEndTime, end + 15 * 60);
}

TEST_F(PrizeWheel, NothingIsLostByLeaving) {
    Open(MakeOffer("wheel"));
    // The wheel has not been stopped, so nothing was won and the popup may close.
    popup->Close();
    RunSeconds(1);
    EXPECT_FALSE(popup);
    // There is no such wheel; the popup closes by itself and reports the same as a player who
    // leaves.
    Open(MakeOffer("missing"));
    RunSeconds(1);
    EXPECT_FALSE(popup);
    EXPECT_THAT(listener->results, ElementsAre(PurchaseResult::Cancelled, PurchaseResult::Cancelled));
    EXPECT_EQ(listener->spins, 0);
}

} // namespace

} // namespace game
