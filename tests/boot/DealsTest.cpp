// The deals of the day, from the backend to the player's bag.
#include "backend/TestBackend.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ScrollView.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/InputQueue.h"
#include "engine/net/Http.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/WardrobeController.h"
#include "fashion/WardrobeItemContainer.h"
#include "match3/play/LevelStory.h"
#include "shop/CurrencyRenderer.h"
#include "shop/InGameRecommendationManager.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferPanel.h"
#include "shop/ShopScreen.h"
#include "support/SceneText.h"
#include "ui/Dimmer.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopup.h"

#include <gmock/gmock.h>

using game::PurchaseResult;
using game::ShopOfferInstance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Purchases report back here through a bound callback. Answers pile up in the order they arrive,
// and tests that go through several purchases take them out with std::exchange, so that each check
// sees just what came since the last one.
struct Customer final : engine::Object {
    void Answer(PurchaseResult result) { results.push_back(result); }
    std::vector<PurchaseResult> results;
};

// Runs the real shop against the test backend. A test usually takes a deal from the shop's list,
// asks for it, presses the button of the question that pops up, and then compares the customer's
// answer with what the inventory holds. The offers are shared objects, so a test that alters one
// alters what the shop itself sees, until a new list replaces it.
class DealsTest : public test::Backend {
protected:
    DealsTest() {
        failOnErrors = false; // of a broken line
        game::RegisterGameTypes();
        game::ConnectGameServices();
        OpenShop();
        Gain("coins", 5000);
        // The sync has to end in a save, not just end, before the offers are fetched for the test.
        EXPECT_EQ(Sync(), game::ECloudSyncResult::Success_Saved);
        Refresh();
    }

    // Apart from the constructor, so that a test can close the game and start it once more under
    // other conditions.
    void OpenShop() {
        StartGame();
        engine::LoadScene("Interface");
        engine::LoadScene("Managers");
        RunFrames(3);
    }
    static game::ShopManager& Shop() { return *game::ShopManager::Instance(); }
    static game::ShopOfferSource& Source() { return *Shop().GetComponent<game::ShopOfferSource>(); }
    void Refresh() {
        // A refresh that is already under way may finish first. Otherwise the wait below could end
        // with that one instead of the fetch begun here. A fetch that fails ends the wait too,
        // which is how tests with a broken line get to the offline shop.
        RunUntil([] { return !Shop().ShopRefreshing(); });
        Source().FetchAnew();
        RunUntil([] { return !Shop().ShopRefreshing(); });
    }
    // One that gives things for coins.
    static std::shared_ptr<ShopOfferInstance> FindDeal() {
        // Offers that have reached their limit are passed over, so after a purchase the next call
        // finds another deal or none. The result shares ownership: a test can still read the price
        // and the items of its deal when the shop has moved on to a new list.
        for (const auto& offer : Shop().GetOffers())
            if (offer->ClientInfo.OfferType == game::ShopOfferType::DailyDeal && offer->GetCost().Coins > 0 &&
                offer->PurchaseType() == game::ShopPurchaseType::Inventory && !offer->PurchaseLimitReached())
                return offer;
        return nullptr;
    }
    // Null if there is no popup at the front, and also if the one there is of another kind.
    static game::SimplePopup* GetPopup() { return dynamic_cast<game::SimplePopup*>(game::PopupManager::Instance()->GetPopup(0)); }
    // This merely begins the purchase. The answer comes to the customer later, as a rule after the
    // question has been confirmed.
    void Ask(const ShopOfferInstance& deal) {
        Shop().PurchaseInventoryShopOffer(deal, game::TransactionEnvironment::Shop, engine::Bind<&Customer::Answer>(&customer));
    }
    void CloseNotices() {
        // The second before each look gives a notice time to appear, and the one just closed time
        // to go. One notice may follow another, so this goes on until the front popup is no simple
        // one.
        for (RunSeconds(1); game::SimplePopup* const popup = GetPopup(); RunSeconds(1))
            popup->CloseButtonPressed();
    }

    // A member, because the callback points to it and may be called at any moment of the test.
    Customer customer;
};

// In each round something happens between the question and its confirmation. The deal may be sold
// if nothing happened or if the player merely tapped twice. In the other three cases the offer
// shown is no longer valid, and he must keep his coins.
TEST_F(DealsTest, AreSoldOnceAndOnlyWhileTheyLast) {
    enum class Event { None, SecondTap, DayIsOver, BoughtElsewhere, LineBreaks };
    for (const Event event : {Event::LineBreaks, Event::DayIsOver, Event::BoughtElsewhere, Event::SecondTap, Event::None}) {
        SCOPED_TRACE(int(event));
        const std::shared_ptr<ShopOfferInstance> deal = FindDeal();
        ASSERT_TRUE(deal);
        const int64_t coins = Count("coins"), things = Count(deal->Items[0].ID);
        Ask(*deal);
        if (event == Event::SecondTap) {
            // The second request is refused at once, while the first question stays open. Taking
            // its answer out here leaves the later check with the answer to the first request
            // alone.
            Ask(*deal);
            EXPECT_THAT(std::exchange(customer.results, {}), ElementsAre(PurchaseResult::Cancelled));
        } else if (event == Event::DayIsOver) {
            time.MoveOn(24 * 60 * 60);
            RunFrames();
        } else if (event == Event::BoughtElsewhere) {
            // One bought of one allowed: the limit is reached. The shop holds the same object, so
            // it finds the deal sold out when the question is confirmed.
            deal->PurchaseCount = deal->MaxPurchaseCount = 1;
        } else if (event == Event::LineBreaks) {
            // The refresh fails while the question is open. The line is whole again before the
            // button is pressed, so a refusal comes from the state of the shop and not from a
            // failing request.
            line.isBroken = true;
            Refresh();
            line.isBroken = false;
        }
        const bool isSold = event == Event::None || event == Event::SecondTap;
        game::SimplePopup* const question = GetPopup();
        ASSERT_TRUE(question);
        // Both presses go to the question found above, with no frame between them. Asking
        // GetPopup() again could hit whatever the first press has opened.
        for (int press = 0; press < 2; ++press) // in a hurry
            question->ButtonPressed.Raise(*question, 0);
        // Exactly one answer for two presses: a second Success would mean that the deal was sold
        // twice.
        EXPECT_THAT(std::exchange(customer.results, {}),
                    ElementsAre(isSold ? PurchaseResult::Success : PurchaseResult::Cancelled));
        EXPECT_EQ(Count("coins"), coins - (isSold ? deal->GetCost().Coins : 0));
        // More than before is enough, as a deal may hold several of a thing.
        EXPECT_EQ(Count(deal->Items[0].ID) > things, isSold);
        CloseNotices();
        Refresh();
        time.MoveOn(24 * 60 * 60); // what was bought stays among the deals of its day
        Refresh();
    }
}

// Without coins the confirmed price leads to an offer of coins, and that one to the store. Once
// the coins are there, the first purchase must go through by itself, without another tap on the
// deal.
TEST_F(DealsTest, WhoIsShortOfCoinsBuysThemOnTheWay) {
    const std::shared_ptr<ShopOfferInstance> deal = FindDeal();
    ASSERT_TRUE(deal);
    const int64_t things = Count(deal->Items[0].ID);
    // Takes away exactly what he has, so the balance starts at zero.
    Gain("coins", -Count("coins"));
    Ask(*deal);
    for (const char* const pays : {"the price", "for a pack of coins", "in the store"}) {
        ASSERT_TRUE(GetPopup()) << pays;
        GetPopup()->ButtonPressed.Raise(*GetPopup(), 0);
        RunSeconds(1);
    }
    RunUntil([this] { return !customer.results.empty(); });
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Success));
    EXPECT_GT(Count(deal->Items[0].ID), things);
    // Since he began with nothing, the coins bought less the price must be left. With a pack of
    // 1000 and a price of 300 that would be 700.
    EXPECT_EQ(Count("coins"), Profile().Inventory.Get("coins").purchased - deal->GetCost().Coins);
    ASSERT_TRUE(GetPopup()) << "he is thanked";
    GetPopup()->CloseButtonPressed();
    RunSeconds(1);
    EXPECT_FALSE(game::PopupManager::Instance()->GetDimmer()->GetObject().IsActiveInHierarchy()) << "taps reach the game";
    EXPECT_FALSE(game::CurrencyRenderer::HeldAtCurrent(game::CurrencyType::Coins));
}

// The thumb was on its way to something else.
TEST_F(DealsTest, APriceIsNotPaidBeforeItCanBeRead) {
    Ask(*FindDeal());
    const engine::RectTransform& price = GetPopup()->GetButtons()[0]->GetRect();
    // The first tap comes 0.2 seconds after the question and must do nothing, which the check at
    // the start of the second round proves. The second one comes at least 0.7 seconds after it and
    // pays.
    for (const double seconds : {0.2, 0.5}) {
        ASSERT_THAT(customer.results, IsEmpty());
        RunSeconds(seconds);
        // Worked out after the wait and for each tap, so that it fits wherever the button is by
        // then.
        const engine::Vector2 place(price.TransformPoint(engine::Vector3(price.GetRect().Centre(), 0)));
        for (const auto kind : {engine::PointerInput::Kind::Pressed, engine::PointerInput::Kind::Released}) {
            engine::InputQueue::Push(engine::PointerInput{kind, 0, place});
            RunFrames();
        }
    }
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Success));
}

// "Buy all" in the wardrobe: one of the things is a deal.
TEST_F(DealsTest, WhatIsBoughtTogetherIsSoldAsAWhole) {
    const auto& clothes = game::CatalogueHandler::Instance()->GetCatalogueManager().m_catalogueData;
    const std::string hair = "Hair_F_N003";
    ASSERT_TRUE(clothes.Find(hair));
    // The refused purchase has to come first: the piece of hair is expected to be missing after it
    // and to be there once after the second round.
    for (const bool isOver : {true, false}) {
        SCOPED_TRACE(isOver);
        const std::shared_ptr<ShopOfferInstance> deal = FindDeal();
        ASSERT_TRUE(deal);
        if (isOver)
            time.MoveOn(24 * 60 * 60);
        RunFrames();
        const int64_t coins = Count("coins"), things = Count(deal->Items[0].ID);
        Shop().PurchaseShopItems({hair}, game::TransactionEnvironment::Wardrobe, engine::Bind<&Customer::Answer>(&customer),
                                 {deal});
        // There is no question here, the answer is there as soon as the call returns. One deal
        // that is over cancels the hair as well, though that could be had by itself.
        EXPECT_THAT(std::exchange(customer.results, {}),
                    ElementsAre(isOver ? PurchaseResult::Cancelled : PurchaseResult::Success));
        // Either both prices are paid or neither.
        EXPECT_EQ(Count("coins"), coins - (isOver ? 0 : clothes.Find(hair)->m_cost + deal->GetCost().Coins));
        EXPECT_EQ(Count(hair), !isOver);
        EXPECT_EQ(Count(deal->Items[0].ID) > things, !isOver);
        RunFrames();
        EXPECT_EQ(GetPopup() != nullptr, isOver) << "he is told";
        CloseNotices();
        // Nothing in this round calls Refresh(), so the shop must have renewed its list by itself.
        RunUntil([] { return !Shop().ShopRefreshing(); });
        EXPECT_NE(FindDeal(), deal) << "the list is a new one";
    }
}

// Takes the place of the unlock service for as long as it lives, and leaves none behind. It must
// exist before the wardrobe asks what may be worn.
struct AllIsUnlocked final : game::UnlockServices {
    AllIsUnlocked() { Set(this); }
    ~AllIsUnlocked() override { Set(nullptr); }
    std::optional<game::UnlockInfo> GetDiaryUnlockInfo(const game::CatalogueItem&) override { return game::UnlockInfo(); }
};

TEST_F(DealsTest, WhatHasBeenBoughtHasNoPriceInTheWardrobe) {
    const AllIsUnlocked unlocks;
    const std::string gown = "Outfit_F_N014";
    // Puts a known gown into the shop's own offer. There must be no refresh between this and the
    // purchase, or a new list could take its place.
    FindDeal()->Items = {{"CatalogueItem", gown, 1, {}}};
    test::LoadSceneText(
        R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [{"template": "WardrobeScreen", "name": "Wardrobe"}]})");
    RunFrames();
    game::WardrobeController& wardrobe = *game::WardrobeController::Instance();
    const engine::SceneObject& price = *wardrobe.GetObject().FindChild("Content/Stage/Details/Purchase");
    wardrobe.GetVisibleContainerById(gown)->TapItem();
    EXPECT_TRUE(price.IsActiveSelf());
    wardrobe.ShowInfoPopup();
    GetPopup()->ButtonPressed.Raise(*GetPopup(), 0);
    RunSeconds(1);
    EXPECT_EQ(Count(gown), 1);
    EXPECT_FALSE(price.IsActiveSelf());
}

TEST_F(DealsTest, TheFirstVisitShowsWhatThePlayerCameFor) {
    test::LoadSceneText(
        R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [{"template": "ShopScreen", "name": "Shop"}]})");
    // Asked for before the new screen has had a single frame, so the wish has to outlast its first
    // layout.
    game::ShopScreen::Instance()->ScrollToSection(game::ShopOfferType::DailyGift);
    RunFrames(3);
    const engine::SceneObject* const gifts = engine::FindObjectByName("FreeGifts");
    ASSERT_TRUE(gifts && gifts->IsActiveInHierarchy());
    const auto section = gifts->FindRect()->GetWorldCorners();
    const auto view = gifts->GetComponentInParent<engine::ScrollView>()->GetViewport().GetWorldCorners();
    // Corner 0 is a lower one and corner 1 an upper one: the section must lie within the view from
    // bottom to top, not just touch it.
    EXPECT_GE(section[0].y, view[0].y);
    EXPECT_LE(section[1].y, view[1].y);
}

TEST_F(DealsTest, TheWheelIsMarkedUntilItHasTurned) {
    test::LoadSceneText(R"([{"name": "Home", "HomeShortcuts": {"m_wheel": "Wheel", "m_wheelMark": "Wheel/Mark"},
        "children": [{"name": "Wheel", "children": [{"name": "Mark"}]}]}])");
    RunFrames();
    const engine::SceneObject& mark = *engine::FindObjectByName("Home")->FindChild("Wheel/Mark");
    EXPECT_TRUE(mark.IsActiveInHierarchy());
    // Goes through a copy of the list, so that counting a purchase can't upset the loop. The mark
    // is checked right afterwards, without a frame between.
    for (const auto& offer : game::ShopOffers(Shop().GetOffers()))
        if (offer->PurchaseType() == game::ShopPurchaseType::GachaSpinner && offer->IsDailyGift())
            Source().CountPurchase(offer->OfferInstanceID);
    EXPECT_FALSE(mark.IsActiveSelf());
}

// A phone asleep stops one of its clocks.
TEST_F(DealsTest, ANewDayComesAlsoWhileThePhoneSleeps) {
    test::LoadSceneText(R"([{"name": "Home", "HomeShortcuts": {"m_wheel": "Wheel", "m_wheelMark": "Wheel/Mark"},
        "children": [{"name": "Wheel", "children": [{"name": "Mark"}]}]}])");
    RunFrames();
    const engine::SceneObject& mark = *engine::FindObjectByName("Home")->FindChild("Wheel/Mark");
    const std::shared_ptr<ShopOfferInstance> deal = FindDeal();
    ASSERT_TRUE(deal);
    game::Transaction spin(game::TransactionType::GachaSpinner, game::TransactionEnvironment::DailyGiftFree);
    for (const auto& offer : Shop().GetOffers())
        if (offer->PurchaseType() == game::ShopPurchaseType::GachaSpinner && offer->IsDailyGift())
            spin.shopOfferInstanceID = offer->OfferInstanceID;
    spin.items.emplace_back("coins", 40);
    // The spin goes through the inventory this time, and the mark must stay away even after a new
    // list has come.
    ASSERT_TRUE(Profile().Inventory.ApplyTransaction(spin));
    Refresh();
    EXPECT_FALSE(mark.IsActiveSelf());
    EXPECT_GT(Shop().DailyGiftTimer(), 0);
    // Moves the calendar clock by itself, where MoveOn() is used elsewhere. Whoever measures the
    // day by time elapsed in the game would miss it.
    time.utc += std::chrono::hours(13);
    EXPECT_FALSE(Source().IsOnOffer(deal->OfferInstanceID));
    // The old gift is over and the new list isn't there yet. Until then the timer says -1, and the
    // mark comes back without the test asking for a refresh.
    EXPECT_EQ(Shop().DailyGiftTimer(), -1);
    RunUntil([&] { return mark.IsActiveSelf(); });
    EXPECT_GT(Shop().DailyGiftTimer(), 0);

    // A clock set back must start a refresh too, or the shop would wait ten days for a moment it
    // has already seen.
    time.utc -= std::chrono::days(10); // the clock was ahead
    RunUntil([] { return Shop().ShopRefreshing(); });
}

TEST_F(DealsTest, WhoStartsWithoutANetworkFindsThemOnceItIsBack) {
    // The constructor has opened the shop with a working line, so the game has to start again to
    // begin without one.
    CloseGame();
    line.isBroken = true;
    OpenShop();
    test::LoadSceneText(
        R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [{"template": "ShopScreen", "name": "Shop"}]})");
    engine::SceneObject& page = *engine::FindObjectByName("Shop");
    game::PlayerManager::Instance()->CloudSync(false); // as each start does
    RunUntil([] { return Shop().IsOfflineShop(); });
    line.isBroken = false;
    // The shop has up to 60 rounds of a second or more to try again by itself. Each round also
    // waits for syncs and refreshes under way, so that FindDeal() doesn't look at a list half
    // renewed.
    for (int seconds = 0; seconds < 60 && !FindDeal(); ++seconds) {
        RunSeconds(1);
        RunUntil([this] { return !manager->IsCloudLoadingOrSaving() && !Shop().ShopRefreshing(); });
    }
    EXPECT_TRUE(FindDeal());

    line.isBroken = true;
    Refresh();
    EXPECT_TRUE(Shop().IsOfflineShop());
    line.isBroken = false;
    // Hiding and showing the page stands for another visit. It must fetch the offers, as nothing
    // else here asks for them.
    page.SetActive(false);
    RunFrames();
    page.SetActive(true);
    RunFrames();
    RunUntil([] { return !Shop().ShopRefreshing(); });
    EXPECT_TRUE(FindDeal()) << "each visit asks";

    line.isBroken = true;
    // This time the page stays open, and the return of the network alone has to bring the deals
    // back.
    engine::SetNetworkReachable(false);
    RunSeconds(2);
    Refresh();
    EXPECT_TRUE(Shop().IsOfflineShop());
    line.isBroken = false;
    engine::SetNetworkReachable(std::nullopt);
    RunSeconds(2);
    RunUntil([] { return !Shop().ShopRefreshing(); });
    EXPECT_TRUE(FindDeal()) << "who stays doesn't wait";
}

// Its prize comes once, and the player sees it: on the wheel, or in a note of thanks where there is none any more.
TEST_F(DealsTest, AWheelThatIsPaidForGivesItsPrizeHoweverItIsLeft) {
    enum class Leaving { Stop, CloseButton, BackKey, BackKeyWhilePaying, WheelIsGone };
    const auto countPrizes = [this] {
        int64_t count = 0;
        // The sum counts what was bought, over three kinds of prize. If the wheel could give a
        // fourth kind, it would have to be added here, or a prize paid out would look like none.
        for (const char* const prize : {"coins", "booster_colourbomb", "booster_cornerstripe"})
            count += Profile().Inventory.Get(prize).purchased;
        return count;
    };
    const auto press = [](const char* button) {
        engine::FindObjectByName("PrizeWheelPopup")->FindChild(button)->GetComponent<engine::Button>()->Click();
    };
    // Built by hand, so the test doesn't depend on the backend offering a paid wheel. The same
    // offer serves for each way of leaving.
    ShopOfferInstance wheel;
    wheel.Items.push_back({"GachaSpinner", "spinner_gala", 1, {}});
    wheel.BaseCost.Type = wheel.InstanceCost.Type = "IAP";
    wheel.BaseCost.IAP = wheel.InstanceCost.IAP = "spinner_gala";
    for (const Leaving leaving :
         {Leaving::Stop, Leaving::CloseButton, Leaving::BackKey, Leaving::BackKeyWhilePaying, Leaving::WheelIsGone}) {
        SCOPED_TRACE(int(leaving));
        const int64_t before = countPrizes();
        Shop().OpenGachaSpinnerPurchasePopup(wheel);
        RunSeconds(0.5);
        press("Area/Spinner/Purchase");
        RunSeconds(0.5);
        game::SimplePopup* const question = GetPopup();
        ASSERT_TRUE(question);
        question->ButtonPressed.Raise(*question, 0);
        // Half a second leaves the payment still under way when Back is pressed. In the other
        // cases two seconds let the wheel begin to turn.
        RunSeconds(leaving == Leaving::BackKeyWhilePaying ? 0.5 : 2);
        EXPECT_EQ(countPrizes(), before) << "the wheel turns";
        if (leaving == Leaving::Stop)
            press("Area/Spinner/Stop/Button");
        else if (leaving == Leaving::CloseButton)
            press("Area/Close");
        else if (leaving == Leaving::WheelIsGone)
            engine::Destroy(engine::FindObjectByName("PrizeWheelPopup"));
        else
            game::PopupManager::Instance()->RemovePopupByTappingOnDimmer();
        RunSeconds(12);
        // Taken before the prize is collected. The comparison at the end of the round then shows
        // that neither collecting nor closing the thanks gives it a second time.
        const int64_t won = countPrizes();
        EXPECT_GT(won, before);
        if (engine::FindObjectByName("PrizeWheelPopup")) {
            EXPECT_TRUE(engine::FindObjectByName("PrizeWheelPopup")->FindChild("Area/Reward")->IsActiveInHierarchy());
            press("Area/Reward/Buttons/Collect");
        } else {
            EXPECT_TRUE(GetPopup()) << "he is thanked";
        }
        RunSeconds(4);
        CloseNotices();
        EXPECT_EQ(game::PopupManager::Instance()->GetPopupsCount(), 0);
        EXPECT_EQ(countPrizes(), won);
    }
}

// Becomes the current story for its lifetime, so a test declares it before anything that asks for
// the player's progress. The number of completed levels is the part that tests change.
struct Story final : game::LevelStory {
    Story() { Current = this; }
    ~Story() override { Current = nullptr; }
    bool Initialised() const override { return true; }
    game::DiaryDayID LatestDayID() const override { return {}; }
    int CompletedLevels(bool) const override { return levels; }
    bool EndOfDiary() const override { return false; }
    bool NeedMoreStars() const override { return true; }
    std::shared_ptr<const game::DiaryTaskConfig> GetNextTaskConfig() const override { return nullptr; }
    std::optional<game::DanceType> GetDanceOfTheDay() const override { return {}; }
    int levels = 0;
};

TEST_F(DealsTest, WithoutANetworkTheShopPromisesOnlyWhatCanBeBought) {
    Story story;
    line.isBroken = true;
    test::LoadSceneText(
        R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [{"template": "ShopScreen", "name": "Shop"}]})");
    const engine::SceneObject& pages = *engine::FindObjectByName("Shop")->FindChild("Area");
    const engine::SceneObject& note = *pages.FindChild("Daily/Offers/Offline");
    // Completed levels, on both sides of the limit: after 6 the next is level 7 and the note says
    // nothing of helpers, after 7 the next is level 8 and it does.
    for (const int levels : {6, 7}) {
        story.levels = levels;
        Refresh();
        EXPECT_TRUE(note.IsActiveSelf());
        EXPECT_EQ(note.FindChild("Helpers")->IsActiveSelf(), levels == 7) << "the first one comes with level 8";
    }
    EXPECT_TRUE(pages.FindChild("Coins/Offers/Offline")->IsActiveSelf()) << "there are no coins, and it says why";
}

TEST_F(DealsTest, AfterALevelNoHelperIsOfferedThatCannotBeUsedYet) {
    Story story;
    // Whichever offer the recommendation picks, it holds this helper.
    for (const auto& offer : Shop().GetOffers())
        offer->Items = {{"Booster", "booster_colourbomb", 3, {}}};
    // The low number has to come first. Nothing closes the popup, so after 40 levels it would
    // still be counted in the next round.
    for (const int levels : {8, 40}) {
        story.levels = levels;
        game::InGameRecommendationManager::Instance()->ShowOffer("Upsell");
        RunSeconds(1);
        EXPECT_EQ(game::PopupManager::Instance()->GetPopupsCount(), levels == 40 ? 1u : 0u);
    }
}

TEST_F(DealsTest, OnlyClothesShowATier) {
    const auto show = [](const char* type, const char* id) {
        auto* const card = engine::FindObjectByName("OfferOutfit")->GetComponent<game::ShopOfferPanel>();
        ShopOfferInstance offer;
        offer.Items.push_back({type, id, 3, {}});
        offer.BaseCost.Type = offer.InstanceCost.Type = "Currency";
        card->SetOffer(std::make_shared<ShopOfferInstance>(offer), {});
        return card->GetObject().FindChild("Words/Tier")->IsActiveSelf();
    };
    test::LoadSceneText(R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [{"template": "OfferOutfit"}]})");
    EXPECT_TRUE(show("CatalogueItem", "Hair_F_N003"));
    EXPECT_FALSE(show("Booster", "booster_colourbomb"));
    // The card is used again for each offer. This third call shows that the tier comes back after
    // an offer that has none.
    EXPECT_TRUE(show("CatalogueItem", "Hair_F_N003"));
}

TEST_F(DealsTest, WhoWantsToWatchAnAdvertHearsThatThereIsNone) {
    Shop().DailyGiftGacha(true, "hatbox_day", "");
    RunFrames();
    EXPECT_TRUE(GetPopup());
}

// Whatever arrives: there are offers, and each of them can be shown.
TEST_F(DealsTest, AnswersThatAreCutOrSpoiltLeaveAShop) {
    // A failed ASSERT leaves just this lambda, so the following rounds still run.
    const auto check = [this] {
        Refresh();
        ASSERT_FALSE(Shop().GetOffers().empty());
        for (const auto& offer : Shop().GetOffers())
            EXPECT_NO_THROW(game::ShopOfferPanel::GetOfferState(*offer, {})) << offer->OfferInstanceID;
    };
    for (int part = 0; part < 20; ++part) {
        // Keeps part/20 of the answer: nothing for 0, and 950 of 1000 bytes for 19. It is never
        // whole, so the shop must fall back to its offline offers each time.
        line.change = [part](server::Reply& answer) { answer.body.resize(answer.body.size() * size_t(part) / 20); };
        check();
        EXPECT_TRUE(Shop().IsOfflineShop()) << part;
    }
    line.SpoilAnswers();
    // Whether the shop is offline isn't asked here, since a spoilt answer may still be readable.
    // It must have offers that can be shown in either case.
    for (int i = 0; i < 60; ++i)
        check();
    // With the answers left alone, a single refresh must bring the shop back online, whatever it
    // was sent before.
    line.change = nullptr;
    check();
    EXPECT_FALSE(Shop().IsOfflineShop());
}

} // namespace
