#include "engine/EngineTypes.h"
#include "engine/data/BuildFacts.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "shop/CurrencyRenderer.h"
#include "shop/GemFlyerBurst.h"
#include "shop/ShopTypes.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"

#include <gtest/gtest.h>

using game::CurrencyRenderer;
using game::CurrencyType;

namespace {

class CurrencyFlightTest : public test::PlayerFolder {
protected:
    CurrencyFlightTest() {
        engine::RegisterEngineTypes();
        game::RegisterShopTypes();
        game::PlayerManager* const players = game::PlayerManager::Instance();
        RunFrames();
        players->GetDataSaver().FinishSaves();
        RunFrames();
        auto profile = std::make_shared<game::PlayerProfile>();
        profile->AppVersion = engine::BuildFacts::GetVersion();
        players->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, std::move(profile));
        test::LoadSceneText(R"([{"name": "Bar", "rect": "stretch", "Canvas": {}, "children": [
            {"name": "Coins", "rect": {"anchor": "top", "size": [200, 80]}, "CurrencyRenderer": {"m_flyerTarget": "."}, "CounterRenderer": {"m_text": "Number"},
             "children": [{"name": "Number", "Text": {}}]},
            {"name": "Flights", "rect": "stretch", "GemFlyerBurst": {"m_particleObject": "Coin", "m_maxParticlesPerBurst": 10}, "children": [{"name": "Coin", "Image": {}}]}]}])");
        RunFrames();
        flyer = engine::FindComponentOfType<game::GemFlyerBurst>();
    }
    void Earn(int coins) {
        flyer->FlyToRenderer(coins, {500, 500, 0});
        game::Transaction transaction(game::TransactionType::DevCheat, game::TransactionEnvironment::Debug);
        transaction.items.emplace_back("coins", coins);
        game::PlayerManager::CurrentProfile()->Inventory.ApplyTransaction(transaction);
    }
    static int GetShown() {
        return CurrencyRenderer::GetRenderer(CurrencyType::Coins)->GetComponent<game::CounterRenderer>()->GetCurrentValue();
    }

    game::GemFlyerBurst* flyer = nullptr;
};

TEST_F(CurrencyFlightTest, TheCounterWaitsForTheFirstCoin) {
    Earn(100);
    EXPECT_TRUE(flyer->IsFlying());
    RunSeconds(0.5);
    EXPECT_EQ(GetShown(), 0);
    RunSeconds(4);
    EXPECT_FALSE(flyer->IsFlying());
    EXPECT_EQ(GetShown(), 100);
}

TEST_F(CurrencyFlightTest, NothingIsLostHoweverAFlightEnds) {
    int coins = 0;
    for (const int amount : {1, 10, 5000}) {
        Earn(amount);
        RunSeconds(0.3);
        Earn(amount); // before the first ones land
        RunSeconds(0.3);
        EXPECT_TRUE(CurrencyRenderer::HeldAtCurrent(CurrencyType::Coins));
        flyer->GetObject().SetActive(false); // the screen closes
        EXPECT_FALSE(CurrencyRenderer::HeldAtCurrent(CurrencyType::Coins));
        RunSeconds(2);
        EXPECT_EQ(GetShown(), coins += 2 * amount);
        flyer->GetObject().SetActive(true);
    }
    flyer->FlyToRenderer(0, {});
    EXPECT_FALSE(flyer->IsFlying());
}

} // namespace
