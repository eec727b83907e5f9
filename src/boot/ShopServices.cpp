#include "boot/ShopServices.h"

#include "match3/play/MoveOfferServices.h"
#include "match3/rules/BoardProperties.h"
#include "services/AdvertManager.h"
#include "shop/LifePopups.h"
#include "shop/ShopManager.h"
#include "shop/StandInStore.h"
#include "shop/TournamentEntryOffer.h"
#include "tournaments/TournamentBlueShellCondition.h"
#include "tournaments/TournamentUIManager.h"

namespace game {

namespace {

class ForMoveOffers final : public engine::Object, public MoveOfferServices {
public:
    void Purchase(int coins, const PurchaseCallback& whenDone) override {
        if (ShopManager* const shop = ShopManager::Instance())
            shop->TryPurchase(ShopManager::CreateActionPurchaseable(ActionPurchaseType::AddMoreMoves, coins, CurrencyType::Coins,
                                                                    BoardProperties::Match3Mode),
                              nullptr, whenDone, true);
        else
            MoveOfferServices::Purchase(coins, whenDone);
    }
    bool IsAdvertReady() override { return AdvertManager::IsAdvertReady(AdPlacementType::ExtraMoves); }
    void ShowAdvert(const PurchaseCallback& whenDone) override {
        m_whenDone = whenDone;
        AdvertManager::ShowReward(AdPlacementType::ExtraMoves, engine::Bind<&ForMoveOffers::Watched>(this),
                                  engine::Bind<&ForMoveOffers::Failed>(this));
    }

private:
    void Watched() { std::exchange(m_whenDone, nullptr)(PurchaseResult::WatchedAd); }
    void Failed() { std::exchange(m_whenDone, nullptr)(PurchaseResult::Cancelled); }

    PurchaseCallback m_whenDone;
};

class ForCatchingUp final : public TournamentEntryOffer {
    bool IsDue(const InGameRecommendationData::TournamentRecommendationData& data, int64_t lastShown) override {
        TournamentBlueShellCondition condition;
        condition.SetupParameters(data);
        return condition.CheckConditions(lastShown);
    }
    void EnterForAdvert(const Match3Bonus& bonus) override {
        if (TournamentUIManager* const cups = TournamentUIManager::Instance())
            cups->BlueShellShowAd(bonus);
    }
};

} // namespace

void ConnectShopServices() {
    static ForMoveOffers forMoveOffers;
    MoveOfferServices::Set(&forMoveOffers);
    static LifePopups lifePopups;
    LifeServices::Set(&lifePopups);
    static ForCatchingUp forCatchingUp;
    TournamentEntryOffer::Set(&forCatchingUp);
    static StandInStore store;
    Store::Set(&store);
}

} // namespace game
