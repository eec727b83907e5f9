#include "shop/ShopManager.h"
#include "engine/EngineTypes.h"
#include "engine/canvas/Button.h"
#include "engine/data/BuildFacts.h"
#include "engine/text/Text.h"
#include "fashion/FashionTypes.h"
#include "match3/play/PlayTypes.h"
#include "match3/rules/Match3Settings.h"
#include "player/DiaryTaskConfig.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "shop/ShopTypes.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopupCreator.h"
#include "ui/UiTypes.h"

#include <gmock/gmock.h>

using game::ActionPurchaseType;
using game::CurrencyType;
using game::PurchaseResult;
using game::ShopManager;
using game::SimplePopup;
using game::TransactionEnvironment;
using testing::ElementsAre;

namespace {

struct Customer final : engine::Object {
    void Answer(PurchaseResult result) { results.push_back(result); }
    void Claim(const game::Cost& price) { claimed = price.Coins; }
    int64_t GetRest() { return rest; }
    std::vector<PurchaseResult> results;
    int claimed = 0;
    int64_t rest = 0; // seconds before the next dance of a cup
};

class ShopManagerTest : public test::PlayerFolder {
protected:
    ShopManagerTest() {
        engine::RegisterEngineTypes();
        game::RegisterUiTypes();
        game::RegisterFashionTypes();
        game::RegisterMatch3PlayTypes();
        game::RegisterShopTypes();
        game::Match3Settings::Instance().EnergyPurchaseAmount = 5;
        game::Match3Settings::Instance().OffBoardBoosterPurchases = {
            {.m_boosterType = 9, .m_boosterCount = 3, .m_currencyType = 0, .m_currencyAmount = 270}};
        const auto newProfile = std::make_shared<game::PlayerProfile>();
        newProfile->AppVersion = engine::BuildFacts::GetVersion();
        profile = newProfile.get();
        game::PlayerManager::Instance();
        RunFrames();
        game::PlayerManager::Instance()->GetDataSaver().FinishSaves();
        RunFrames();
        game::PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, newProfile);
        Give("coins", 1000);
        test::LoadSceneText(R"([{"name": "Popups", "rect": "stretch", "Canvas": {}, "PopupManager": {"m_popupsContainer": ".",
            "m_simplePopups": [{"m_type": "Original", "m_simplePopup": "SimplePopup"}, {"m_type": "JustText", "m_simplePopup": "NoticePopup"},
            {"m_type": "AmountUnderImage", "m_simplePopup": "AmountPopup"}, {"m_type": "OutOfMoves", "m_simplePopup": "SimplePopup"}, {"m_type": "ShopOffer", "m_simplePopup": "ShopOfferPopup"}]}},
            {"name": "Shop", "transform": {}, "ShopManager": {}}])");
        RunFrames();
        shop = ShopManager::Instance();
    }
    void Give(std::string_view item, int count) {
        game::Transaction transaction(game::TransactionType::DevCheat, TransactionEnvironment::Debug);
        transaction.items.emplace_back(item, count);
        profile->Inventory.ApplyTransaction(transaction);
    }
    static SimplePopup* GetPopup() { return dynamic_cast<SimplePopup*>(game::PopupManager::Instance()->GetPopup(0)); }
    static void Press(int button) {
        SimplePopup* const popup = GetPopup();
        ASSERT_TRUE(popup);
        ASSERT_GT(popup->GetButtons().size(), size_t(button));
        popup->GetButtons()[size_t(button)]->Click();
    }
    game::PurchaseCallback Answer() { return engine::Bind<&Customer::Answer>(&customer); }
    int64_t Count(std::string_view item) const { return profile->Inventory.Get(item).Count(); }

    game::PlayerProfile* profile = nullptr;
    ShopManager* shop = nullptr;
    Customer customer;
};

TEST_F(ShopManagerTest, ActionsAreBoughtInAPopup) {
    struct Case {
        ActionPurchaseType type;
        int cost;
        std::string item;
        int gained;
    };
    const Case cases[] = {{ActionPurchaseType::RefillLife, 120, "lives", 5},
                          {ActionPurchaseType::PurchaseColourBombBooster, 270, "booster_colourbomb", 3},
                          {ActionPurchaseType::InfiniteLives, 200, "lives", 0},
                          {ActionPurchaseType::ReshuffleDressRecommendationItem, 50, "lives", 0}};
    for (const Case& each : cases) {
        SCOPED_TRACE(int(each.type));
        const int64_t coins = Count("coins"), before = Count(each.item);
        ASSERT_TRUE(shop->PurchaseAction({.type = each.type, .cost = each.cost, .whenDone = Answer()}));
        EXPECT_EQ(Count("coins"), coins) << "nothing is taken before the player says so";
        Press(0);
        EXPECT_THAT(std::exchange(customer.results, {}), ElementsAre(PurchaseResult::Success));
        EXPECT_EQ(Count("coins"), coins - each.cost);
        EXPECT_EQ(Count(each.item), before + each.gained);
        RunSeconds(1);
        EXPECT_FALSE(GetPopup());
    }
}

TEST_F(ShopManagerTest, NoPriceIsAskedForDiamondsThatAreNotThere) {
    shop->PurchaseAction(
        {.type = ActionPurchaseType::RefillLife, .cost = 10, .currency = CurrencyType::Diamonds, .whenDone = Answer()});
    EXPECT_EQ(GetPopup()->GetButtons()[0]->GetComponentInChildren<engine::Text>()->GetText(), "<OK_BUTTON>");
    Press(0);
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Cancelled));
}

TEST_F(ShopManagerTest, SendingThePopupAwayBuysNothing) {
    shop->PurchaseAction({.type = ActionPurchaseType::RefillLife, .cost = 120, .whenDone = Answer()});
    GetPopup()->CloseButtonPressed();
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Cancelled));
    EXPECT_EQ(Count("coins"), 1000);
}

TEST_F(ShopManagerTest, ASecondPurchaseCallsOffTheFirst) {
    shop->PurchaseAction({.type = ActionPurchaseType::RefillLife, .cost = 120, .whenDone = Answer()});
    shop->PurchaseAction({.type = ActionPurchaseType::InfiniteLives, .cost = 200, .whenDone = Answer()});
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Cancelled));
    Press(0);
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Cancelled, PurchaseResult::Success));
    EXPECT_EQ(Count("coins"), 800);
}

TEST_F(ShopManagerTest, MissingCoinsAreOfferedFirst) {
    const auto moves = ShopManager::CreateActionPurchaseable(ActionPurchaseType::AddMoreMoves, 1200, CurrencyType::Coins,
                                                             TransactionEnvironment::Match3);
    shop->TryPurchase(moves, nullptr, Answer(), true);
    EXPECT_TRUE(customer.results.empty());
    SimplePopup* const question = GetPopup();
    ASSERT_TRUE(question);
    Press(0);
    RunSeconds(1);
    ASSERT_NE(GetPopup(), question) << "nothing is sold here";
    GetPopup()->CloseButtonPressed();
    RunSeconds(1);
    EXPECT_TRUE(customer.results.empty());
    ASSERT_EQ(GetPopup(), question);
    question->CloseButtonPressed();
    EXPECT_THAT(std::exchange(customer.results, {}), ElementsAre(PurchaseResult::Cancelled));

    Give("coins", 200);
    shop->TryPurchase(moves, nullptr, Answer(), true);
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Success)) << "just enough";
    EXPECT_EQ(Count("coins"), 1200) << "who sells the moves takes the price";
}

TEST_F(ShopManagerTest, ClothesAndDealsAreBoughtTogether) {
    const auto deal = std::make_shared<game::ShopOfferInstance>();
    deal->Items = {{"Booster", "booster_colourbomb", 2, {}}};
    deal->BaseCost.Type = "Currency";
    deal->BaseCost.Coins = 90;
    deal->InstanceCost.Type = "Relative";
    deal->ExtraFree = 50;
    const std::string gown = "Outfit_F_N009";
    shop->PurchaseShopItems({gown}, TransactionEnvironment::Wardrobe, Answer(), {deal});
    const int price = 1000 - int(Count("coins")) - 90;
    if (customer.results.empty()) { // the gown costs more than there is
        Give("coins", 5000);
        GetPopup()->CloseButtonPressed();
        customer.results.clear();
        shop->PurchaseShopItems({gown}, TransactionEnvironment::Wardrobe, Answer(), {deal});
    }
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Success)) << price;
    EXPECT_EQ(Count(gown), 1);
    EXPECT_EQ(Count("booster_colourbomb"), 3);
}

TEST_F(ShopManagerTest, AnOfferThatEndedMeanwhileIsNotBought) {
    game::ShopOfferInstance deal;
    deal.OfferInstanceID = "yesterday";
    deal.Items = {{"Booster", "booster_colourbomb", 2, {}}};
    deal.BaseCost.Type = "Currency";
    deal.BaseCost.Coins = 90;
    deal.InstanceCost.Type = "Relative";
    shop->PurchaseInventoryShopOffer(deal, TransactionEnvironment::Shop, Answer());
    Press(0);
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Cancelled));
    EXPECT_EQ(Count("coins"), 1000);
    EXPECT_EQ(Count("booster_colourbomb"), 0);
}

TEST_F(ShopManagerTest, WhoClaimsARewardPaysForIt) {
    game::DiaryReward reward;
    reward.ItemID = "Outfit_F_N009";
    reward.Currency = "Coins";
    reward.Price = 300;
    shop->PurchaseDiaryReward(reward, engine::Bind<&Customer::Claim>(&customer));
    Press(0);
    EXPECT_EQ(customer.claimed, 300);
    EXPECT_EQ(Count("coins"), 1000);
}

TEST_F(ShopManagerTest, LoweredPricesHaveAButtonOnEachPopupOfOffers) {
    using PopupType = game::SimplePopupCreator::PopupType;
    for (const PopupType type : {PopupType::Original, PopupType::AmountUnderImage, PopupType::ShopOffer}) {
        game::SimplePopupCreator offer;
        offer.SetupPopupForType("<AMAZING_OFFER>", "", {}, type);
        offer.AddButtons({{"202", true, {}, "270"}});
        ASSERT_TRUE(offer.CreatePopup());
        Press(0);
        RunSeconds(1);
        EXPECT_FALSE(GetPopup()) << int(type);
    }
}

TEST_F(ShopManagerTest, WhoWaitsInFrontOfTheOfferToDanceAtOncePaysNothing) {
    game::TextWithTimer::SetSource(game::TextWithTimer::TimerType::TournamentCooldown,
                                   engine::Bind<&Customer::GetRest>(&customer));
    customer.rest = 5;
    shop->PurchaseTournamentSkipCooldown(CurrencyType::Coins, 5000, Answer());
    RunFrames(2);
    customer.rest = 0;
    RunFrames(2);
    Press(0);
    EXPECT_THAT(customer.results, ElementsAre(PurchaseResult::Success));
}

TEST_F(ShopManagerTest, TheCostsOfATournamentAreRemembered) {
    shop->AddRefundable("coins", 100);
    shop->AddRefundable("coins", 60);
    shop->AddRefundable("coins", -5);
    ASSERT_EQ(shop->GetRefundable().size(), 1u);
    EXPECT_EQ(shop->GetRefundable()[0].counter.gained, 160);
}

} // namespace
