#include "shop/StorePurchases.h"
#include "engine/EngineTypes.h"
#include "engine/canvas/Image.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/Preferences.h"
#include "fashion/FashionTypes.h"
#include "match3/play/PlayTypes.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/wheel/PrizeWheels.h"
#include "rewards/wheel/SpinnerTransactions.h"
#include "shop/ShopManager.h"
#include "shop/ShopTypes.h"
#include "shop/StandInStore.h"
#include "shop/WheelServices.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"
#include "ui/PopupManager.h"
#include "ui/UiTypes.h"

#include <gmock/gmock.h>

using game::IAPEvent;
using game::PlayerManager;
using game::PlayerProfile;
using game::StandInStore;

namespace {

constexpr int kCoins = 100; // of the player at first
constexpr int kPack = 2400; // what the product brings
const std::string kProduct = "coins_purse";

class StorePurchasesTest : public test::PlayerFolder {
protected:
    // The order counts: the types are registered before a profile is serialised, the store and the
    // wheels are in place before the shop exists, and the file is written before StartGame, so
    // that the first start finds a player just as a later one does.
    StorePurchasesTest() {
        engine::RegisterEngineTypes();
        game::RegisterFashionTypes();
        game::RegisterMatch3PlayTypes(); // among them the table of helpers
        game::RegisterShopTypes();
        store.asksPlayer = false;
        game::Store::Set(&store);
        game::WheelServices::Set(&wheels);
        PlayerProfile profile;
        profile.AppVersion = engine::BuildFacts::GetVersion();
        profile.OstrelID = profile.OstrelPublicKey = "p1";
        profile.OstrelPrivateKey.Set("s");
        game::Transaction start(game::TransactionType::DevCheat, game::TransactionEnvironment::Debug);
        start.items.emplace_back("coins", kCoins);
        profile.Inventory.ApplyTransaction(start);
        engine::WriteFile(m_file, game::DataSaver::Pack(game::DataSaver::Serialise(profile, false)));
        StartGame();
    }
    // Both are members and are gone before the base destructor calls DestroyEverything, so the
    // game must let go of them here.
    ~StorePurchasesTest() override {
        game::Store::Set(nullptr);
        game::WheelServices::Set(nullptr);
    }

    // Also the second half of each restart. The answer of the cloud is given by hand, without a
    // profile, so the local one stays in use. The shop comes after it, when there is a player to
    // whom open purchases can be given.
    void StartGame() {
        PlayerManager* const players = PlayerManager::Instance();
        RunFrames();
        FinishSaves();
        players->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Saved, nullptr);
        engine::SceneObject::Create("Shop").AddComponent<game::ShopManager>();
        RunFrames();
        FinishSaves();
    }
    void FinishSaves() { EXPECT_TRUE(PlayerManager::Instance()->GetDataSaver().FinishSaves()); }
    // Time in which saves come to their end.
    void Wait(double seconds) {
        // The 0.01 absorbs rounding: ten steps of 0.1 add up to slightly less than 1, so without
        // it Wait(1) would run an eleventh frame.
        for (double t = 0; t < seconds - 0.01; t += 0.1) {
            RunFrames(1, 0.1);
            FinishSaves();
        }
    }
    // Returns while the purchase is still under way. The event is shared with the routine, so a
    // test can set DelayTransaction on it before the next frame and read Success later.
    std::shared_ptr<IAPEvent> Buy(const std::string& product = kProduct) {
        const auto purchase = std::make_shared<IAPEvent>();
        purchase->ProductID = product;
        game::ShopManager& shop = *game::ShopManager::Instance();
        shop.StartRoutine(shop.PurchaseItem(purchase));
        return purchase;
    }
    static int GetCoins() { return PlayerManager::CurrentProfile()->GetSoftCurrency(); }
    // Receipts are counted by their hyphens, so nothing else in the ledger may contain one. No
    // file counts as no receipts.
    int GetUnconfirmed() const {
        const std::string ledger = engine::ReadFile(m_folder / "TestStore.json").value_or("");
        return int(std::count(ledger.begin(), ledger.end(), '-') / 2); // each receipt has two
    }

    StandInStore store;
    game::PrizeWheels wheels;
};

// The game is cut off after each frame of a purchase, once with the profile as it was a frame before: the save didn't make it.
TEST_F(StorePurchasesTest, BringsTheGoodsOnceWhereverTheGameIsCutOff) {
    const std::filesystem::path ledger = m_folder / "TestStore.json";
    // The contents of the files after one frame. An empty ledger means that the store had not
    // written its file yet.
    struct Moment {
        std::optional<std::string> profile, previousProfile, ledger;
    };
    std::vector<Moment> moments;
    std::optional<std::string> previous = engine::ReadFile(m_file);
    Buy();
    for (int frame = 0; frame < 15; ++frame) {
        Wait(0.1);
        const std::optional<std::string> profile = engine::ReadFile(m_file);
        // The exchange hands out the profile of the frame before and keeps this one for the next
        // round.
        moments.push_back({profile, std::exchange(previous, profile), engine::ReadFile(ledger)});
    }
    // Proves that the 15 frames covered the purchase to its end. Otherwise the moments below would
    // leave out its last steps.
    ASSERT_EQ(GetCoins(), kCoins + kPack);
    ASSERT_EQ(GetUnconfirmed(), 0);

    for (size_t i = 0; i < moments.size(); ++i)
        for (const auto& profile : {moments[i].profile, moments[i].previousProfile}) {
            SCOPED_TRACE(i);
            // The running game goes first, as it may still finish a save, which would otherwise
            // land among the files put back below.
            engine::DestroyEverything();
            std::filesystem::remove_all(m_folder);
            engine::WriteFile(m_file, *profile);
            if (moments[i].ledger)
                engine::WriteFile(ledger, *moments[i].ledger);
            // The first start may have to bring the goods, the second must not bring them again.
            // With 15 moments and two profiles each that makes 60 starts.
            for (int start = 0; start < 2; ++start) {
                engine::DestroyEverything();
                StartGame();
                Wait(0.3);
                // The ledger decides, not the profile: once the store has written it, the coins
                // must come even if the profile knows nothing of them. Without it nothing was
                // bought.
                EXPECT_EQ(GetCoins(), moments[i].ledger ? kCoins + kPack : kCoins);
                EXPECT_EQ(GetUnconfirmed(), 0);
            }
        }
}

TEST_F(StorePurchasesTest, PaymentsMayFailAndComeLate) {
    struct Case {
        std::string_view manner;
        std::string product;
        bool succeeds;
        int atOnce, afterRestart; // coins
    };
    // All cases share one player, so the coins add up. After the restarts they are 2500, 4900,
    // 4900, 7300, 9700 and 9700: a pending or interrupted payment brings its 2400 only with the
    // next start, and an unknown product brings nothing.
    const Case cases[] = {
        {"Quick", kProduct, true, kPack, kPack}, {"Slow", kProduct, true, kPack, kPack},     {"Declined", kProduct, false, 0, 0},
        {"Pending", kProduct, false, 0, kPack},  {"Interrupted", kProduct, false, 0, kPack}, {"Quick", "moon", false, 0, 0},
    };
    int coins = kCoins;
    for (const Case& each : cases) {
        SCOPED_TRACE(each.manner);
        engine::Preferences::SetText("TestStore", each.manner);
        // Set back to zero, so that another value below can only come from this purchase and not
        // from the case before.
        PlayerManager::CurrentProfile()->LatestIapTime = 0;
        const auto purchase = Buy(each.product);
        // Long enough for the slow payment too, whose coins are expected before the restart.
        Wait(9);
        EXPECT_EQ(purchase->Success, each.succeeds);
        EXPECT_EQ(GetCoins(), coins + each.atOnce);
        EXPECT_EQ(PlayerManager::CurrentProfile()->LatestIapTime != 0, each.succeeds);
        engine::DestroyEverything();
        StartGame();
        Wait(0.3);
        // The total moves on here, inside the check, and is what the next case starts from.
        EXPECT_EQ(GetCoins(), coins += each.afterRestart);
        EXPECT_EQ(GetUnconfirmed(), 0);
    }
}

TEST_F(StorePurchasesTest, TheSaveOfAnotherPhoneGetsThemToo) {
    // A copy from before the purchase, which knows neither the coins nor the receipt.
    const auto other = std::make_shared<PlayerProfile>(*PlayerManager::CurrentProfile());
    Buy();
    // Runs bare frames without FinishSaves and stops at the first one that shows the coins, so
    // that the other save arrives as early as possible after them. It gives up after 100 frames.
    for (int i = 0; i < 100 && GetCoins() == kCoins; ++i)
        RunFrames(1, 0.1);
    ASSERT_EQ(GetCoins(), kCoins + kPack);
    PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, other);
    // The loaded profile has replaced the one that held the goods. The shop must notice that and
    // give them once more.
    EXPECT_EQ(GetCoins(), kCoins);
    Wait(1);
    EXPECT_EQ(GetCoins(), kCoins + kPack);
    EXPECT_EQ(GetUnconfirmed(), 0);
}

// Both are asked for in the same frame. After one second only the first may be through, and the
// second has to wait its turn without being lost.
TEST_F(StorePurchasesTest, ComeOneAfterTheOther) {
    const auto first = Buy(), second = Buy();
    Wait(1);
    EXPECT_TRUE(first->Success);
    EXPECT_FALSE(second->Success);
    Wait(1);
    EXPECT_TRUE(second->Success);
    EXPECT_EQ(GetCoins(), kCoins + 2 * kPack);
}

// A wheel takes what was bought when it stands still.
struct Wheel final : engine::Object {
    // Keeps both parts, as the shop wants the product along with the transaction when the goods
    // are handed over at last. The transaction stays empty until this is called.
    void Take(const std::string& boughtProduct, const game::Transaction& bought) {
        product = boughtProduct;
        transaction = bought;
    }
    std::string product;
    std::optional<game::Transaction> transaction;
};

TEST_F(StorePurchasesTest, GoodsMayBeTakenLater) {
    Wheel wheel;
    const auto purchase = Buy();
    purchase->DelayTransaction = engine::Bind<&Wheel::Take>(&wheel);
    Wait(1);
    EXPECT_TRUE(purchase->Success);
    EXPECT_EQ(GetCoins(), kCoins);
    // Paid for but not yet given: the receipt stays open, so the goods could still be brought
    // after a restart.
    EXPECT_EQ(GetUnconfirmed(), 1);
    // Handing over the same transaction twice must add the 2400 only once.
    for (int i = 0; i < 2; ++i)
        game::ShopManager::Instance()->CompleteDelayedTransaction(wheel.product, *wheel.transaction);
    Wait(0.3);
    EXPECT_EQ(GetCoins(), kCoins + kPack);
    EXPECT_EQ(GetUnconfirmed(), 0);
}

// The game ends while the wheel still turns.
TEST_F(StorePurchasesTest, TheSpinOfAWheelIsNotLost) {
    // The prize is left to chance, so all that it may be is added up. Only the purchased part
    // counts, which leaves out the 100 coins that the fixture gave.
    const auto countPrizes = [] {
        int64_t count = 0;
        for (const char* const prize : {"coins", "diamonds", "booster_colourbomb", "booster_cornerstripe"})
            count += PlayerManager::CurrentProfile()->Inventory.Get(prize).purchased;
        return count;
    };
    Wheel wheel;
    const auto purchase = Buy("spinner_gala");
    purchase->DelayTransaction = engine::Bind<&Wheel::Take>(&wheel);
    Wait(1);
    ASSERT_TRUE(wheel.transaction);
    EXPECT_EQ(wheel.transaction->items.size(), 2) << "a prize and the receipt";
    EXPECT_EQ(countPrizes(), 0);
    int64_t won = 0;
    for (int start = 0; start < 2; ++start) {
        engine::DestroyEverything();
        StartGame();
        Wait(0.3);
        EXPECT_GT(countPrizes(), 0);
        // The first start notes what was won, and the second must find the same amount: neither a
        // new spin nor the old prize again.
        EXPECT_EQ(countPrizes(), start == 0 ? won = countPrizes() : won);
        EXPECT_EQ(GetUnconfirmed(), 0);
    }
}

// What a wheel gives when the game ended during its spin is told at the next start: thanks for "+10" say of what.
TEST_F(StorePurchasesTest, ThanksShowWhichHelpersCame) {
    // A wheel without chance, so that the picture in the popup is known beforehand.
    struct Lollipops final : game::WheelServices {
        bool Spin(const game::ShopOfferInstance&, game::Transaction& spin) override {
            spin.items.emplace_back("booster_colourbomb", 10);
            return true;
        }
    } wheel;
    game::WheelServices::Set(&wheel);
    game::RegisterUiTypes();
    test::LoadSceneText(R"([{"name": "Popups", "rect": "stretch", "Canvas": {}, "PopupManager": {"m_popupsContainer": ".",
        "m_simplePopups": [{"m_type": "AmountUnderImage", "m_simplePopup": "AmountPopup"}]}}])");
    // No DelayTransaction is set, so the shop gives the prize itself and says thanks for it.
    Buy("spinner_gala");
    Wait(1);
    const game::Popup* const thanks = game::PopupManager::Instance()->GetPopup(0);
    ASSERT_TRUE(thanks);
    EXPECT_EQ(thanks->GetObject().FindChild("Panel/Picture/Image")->GetComponent<engine::Image>()->GetSprite().GetName(),
              "booster_colourbomb");
}

// An advert buys another try. What was paid for must not come again after that.
TEST_F(StorePurchasesTest, AnotherTryAtTheWheelTakesBackThePrizeOnly) {
    Wheel wheel;
    const auto purchase = Buy("spinner_gala");
    purchase->DelayTransaction = engine::Bind<&Wheel::Take>(&wheel);
    Wait(1);
    ASSERT_TRUE(wheel.transaction);
    // The prize is the first item. The receipt is counted in the inventory under the id of the
    // transaction.
    const std::string prize = wheel.transaction->items[0].id, receipt = wheel.transaction->id;
    const auto count = [](const std::string& id) { return PlayerManager::CurrentProfile()->Inventory.Get(id).Count(); };
    const int64_t before = count(prize);
    EXPECT_TRUE(game::GiveSpin(*wheel.transaction, wheel.product));
    EXPECT_GT(count(prize), before);
    game::TakeSpinBack(*wheel.transaction);
    EXPECT_EQ(count(prize), before);
    // The receipt outlasts the prize that was taken back. It shows that this purchase has been
    // dealt with, so the store's copy can be confirmed without giving anything again.
    EXPECT_EQ(count(receipt), 1);
    Wait(0.3);
    EXPECT_EQ(GetUnconfirmed(), 0);
}

} // namespace
