/*
 * Plays the opening of a box in the loaded scene and checks both what the profile receives and
 * what the player sees. Open starts the controller's routine and picks up the flow that runs the
 * show; the tests then tap, let time pass and read the cards. The reward is booked when the
 * routine starts, long before its cards appear, so counts are checked early and again at the end.
 * The waiting times follow the length of the animations and must change with them.
 */
#include "RewardsTest.h"
#include "engine/canvas/Button.h"
#include "engine/data/SceneLoading.h"
#include "engine/data/Template.h"
#include "engine/text/Text.h"
#include "rewards/gacha/GachaCoinSwarm.h"
#include "rewards/gacha/GachaController.h"
#include "rewards/gacha/GachaFlow.h"
#include "rewards/gacha/GachaOfflineManager.h"

#include <fmt/format.h>

namespace game {

namespace {

using testing::ElementsAre;
using BoxType = GachaAssetsManager::BoxType;

// Counts how often the controller reports that a reward was applied.
struct Listener final : engine::Component {
    static void Describe(engine::Describer<Listener>& type) { type.Base<Component>(); }
    void Applied() { ++applied; }
    int applied = 0;
};

class GachaOpening : public test::RewardsWithProfile {
protected:
    GachaOpening() {
        UseCatalogue(R"({"m_neck": [{"m_itemID": "Pearls", "m_itemType": 7, "m_cost": 40}]})");
        // Loading goes on from frame to frame, so frames must run until it is done. The controller
        // is looked up after that.
        const auto load = engine::LoadScene("Presents");
        while (!load->IsDone())
            RunFrames();
        listener = &engine::SceneObject::Create("Listener").AddComponent<Listener>();
        controller = GachaController::Instance();
    }

    static Transaction MakeReward(std::vector<InventoryItem> items) {
        Transaction reward(TransactionType::Gacha, TransactionEnvironment::Challenge);
        reward.items = std::move(items);
        return reward;
    }
    // The routine runs up to its first wait within this call, so the tests can check counts
    // without running a frame. With needsApply false the reward is shown but not given. After a
    // refused reward there is no opening to show, and flow must not be used.
    void Open(const Transaction& reward, bool needsApply = true) {
        controller->StartRoutine(controller->TriggerGacha(reward, TransactionEnvironment::Challenge, needsApply, BoxType::Rare,
                                                          engine::Bind<&Listener::Applied>(listener.Get())));
        flow = engine::FindComponentOfType<GachaFlow>();
    }
    // What the cards say, in the order in which they lie.
    std::vector<std::string> GetCards() const {
        std::vector<std::string> texts;
        for (const GachaCard* const card : flow->GetObject().GetComponentsInChildren<GachaCard>())
            texts.push_back(card->GetObject().FindChild("Face/Words")->GetComponent<engine::Text>()->GetText());
        return texts;
    }

    engine::Ref<Listener> listener;
    engine::Ref<GachaController> controller;
    engine::Ref<GachaFlow> flow;
};

TEST_F(GachaOpening, GivesTheRewardAtOnceAndShowsItCardByCard) {
    // Four lines make two cards: the trophy gets none, and the coins fly in by themselves before
    // the first card.
    Open(MakeReward({{"booster_colourbomb", 2}, {"trophy", 1}, {"coins", 30}, {"tickets", 3}}));
    EXPECT_EQ(Count("coins"), 30);
    EXPECT_EQ(listener->applied, 1);
    ASSERT_TRUE(controller->IsActive());
    RunSeconds(5);
    EXPECT_THAT(GetCards(), ElementsAre()) << "the box waits for the player";
    // The first tap opens the box. Later ones hurry the show along and, once the last card lies
    // there, leave it.
    flow->TapToSkip();
    RunSeconds(1.5);
    EXPECT_TRUE(engine::FindObjectByName("Coins")) << "they come first";
    RunSeconds(2.2);
    EXPECT_THAT(GetCards(), ElementsAre("x 2"));
    flow->TapToSkip();
    RunSeconds(0.7);
    EXPECT_THAT(GetCards(), ElementsAre("x 2", "x 3"));
    RunSeconds(0.3);
    EXPECT_TRUE(controller->IsActive());
    flow->TapToSkip();
    flow->CloseButtonPressed(); // nobody leaves twice
    RunSeconds(0.6);
    EXPECT_FALSE(controller->IsActive());
    // Neither the animation of the coins nor the second way out has given them again.
    EXPECT_EQ(Count("coins"), 30);
}

TEST_F(GachaOpening, OneTapBringsAllThatIsLeft) {
    // Of the six lines, coins and trophy have no card, which leaves the four counted below.
    Open(MakeReward({{"coins", 30}, {"tickets", 1}, {"booster_colourbomb", 2}, {"diamonds", 3}, {"trophy", 4}, {"Pearls", 1}}));
    flow->TapToSkip();
    RunSeconds(0.2);
    // The way out is not offered while prizes are still to come.
    EXPECT_FALSE(engine::FindObjectByName("Done"));
    flow->TapToSkip();
    RunSeconds(2.5);
    EXPECT_EQ(GetCards().size(), 4u);
    EXPECT_TRUE(engine::FindObjectByName("Done"));
}

TEST_F(GachaOpening, CoinsHoverUntilTheyMayLeave) {
    // The reward has no coins of its own, which would disturb the count of those started by hand.
    Open(MakeReward({{"tickets", 1}}));
    auto* const swarm = engine::FindComponentOfType<GachaCoinSwarm>(true);
    const auto countCoins = [&] { return swarm->GetObject().GetChildCount() - 1; }; // one is the original
    swarm->StartCoins(4, true, false);
    RunSeconds(8);
    EXPECT_EQ(countCoins(), 4);
    swarm->AllowVanish();
    RunSeconds(5);
    EXPECT_EQ(countCoins(), 0);
}

TEST_F(GachaOpening, ShowsWhatAnOwnedItemBecame) {
    Transaction reward = MakeReward({{"coins", 8}, {"tickets", 1}});
    // The list may be shorter than the items. Coins are paired with Pearls, whereas the tickets
    // have no entry and get an empty name and the type Unknown.
    reward.convertedFrom = {"Pearls"};
    EXPECT_THAT(GachaController::ExtractGachaItems(reward),
                ElementsAre(GachaCard::Item{GachaCard::Type::Currency, "coins", 8, "Pearls", GachaCard::Type::Accessory},
                            GachaCard::Item{GachaCard::Type::Currency, "tickets", 1, "", GachaCard::Type::Unknown}));
    Open(reward);
    flow->TapToSkip();
    RunSeconds(1.5);
    // Coins that replace an owned item do get a card. It shows the item first and then turns to
    // the amount.
    EXPECT_THAT(GetCards(), ElementsAre("!!!Pearls!!!"));
    RunSeconds(0.8);
    EXPECT_THAT(GetCards(), ElementsAre("8")) << "it has turned round";
    RunSeconds(4);
    // The converted card has gone by the time the next one is read.
    EXPECT_THAT(GetCards(), ElementsAre("x 1"));
}

TEST_F(GachaOpening, AnAdvertGivesTheFreeBoxOnceMore) {
    engine::Asset<engine::Template>("DeviceServices")->Instantiate(); // adverts
    // The adverts need a moment before one can be shown.
    RunSeconds(2);
    Transaction reward = MakeReward({{"booster_colourbomb", 2}, {"tickets", 3}});
    // The offer marks this as the free box, whose reward an advert may double.
    reward.shopOfferInstanceID = "freeGiftBox1Offer";
    Open(reward);
    // Must be read before the advert, as the doubling adds a transaction of its own to the end of
    // the log.
    const std::string id = GetProfile().Inventory.GetTransactionLog().back()->id;
    flow->TapToSkip();
    RunSeconds(6);
    controller->WatchAdForDoubleReward();
    // Asking again while the first request is under way must not count, or the cards would say x 6
    // and x 9.
    controller->WatchAdForDoubleReward();
    RunSeconds(12);
    EXPECT_THAT(GetCards(), ElementsAre("x 4", "x 6"));
    flow->CloseButtonPressed();
    RunSeconds(1);
    // Nor may it count after leaving: the tickets stay at 3 + 3.
    controller->WatchAdForDoubleReward();
    RunSeconds(12);
    EXPECT_EQ(Count("tickets"), 6);
    EXPECT_EQ(GetProfile().Inventory.GetTransactionLog().back()->id, id + "GachaDouble");
}

TEST_F(GachaOpening, ABoxHasItsPriceAlsoWithoutABackend) {
    // The curve has a single key, so the box holds exactly 70 coins and the sum below needs no
    // scripted draw.
    WriteFile("gacha.json", R"({"gachaBoxes": [{"name": "box", "slots": [
        {"m_currencyOptions": [{"type": "Coins", "value": {"keys": [{"time": 0, "value": 70}]}}]}]}]})");
    engine::SceneObject::Create("Boxes").AddComponent<GachaOfflineManager>();
    Give({{"coins", 100}});
    OpenGachaParams params;
    params.Gacha = "box";
    params.Coins = 30;
    controller->StartRoutine(controller->TriggerOfflineGacha(params, TransactionEnvironment::Shop));
    // Price and prize are both booked before any frame has run.
    EXPECT_EQ(Count("coins"), 100 - 30 + 70);
}

TEST_F(GachaOpening, RefusedAndOldRewardsAreNotGiven) {
    // The inventory turns this line down, and then nothing may follow: no opening and no callback,
    // just a line in the log.
    Open(MakeReward({{"coins", 0, 50}}));
    EXPECT_FALSE(controller->IsActive());
    EXPECT_EQ(listener->applied, 0);
    EXPECT_THAT(TakeLog(), testing::Contains(testing::HasSubstr("Refused the transaction")));

    // A reward that was given earlier is shown once more. The count of zero proves that it is not
    // booked again.
    Open(MakeReward({{"coins", 50}}), false);
    EXPECT_TRUE(controller->IsActive());
    EXPECT_EQ(Count("coins"), 0);
    EXPECT_EQ(listener->applied, 0);
}

} // namespace

} // namespace game
