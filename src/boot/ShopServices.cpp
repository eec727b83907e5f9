/*
 * Connects service interfaces to the shop, the adverts and the tournaments through small adapters.
 * The adapters look up the ShopManager or TournamentUIManager again on each call, so none of them
 * holds on to one that may go away. Where there is no manager, they fall back on the base class,
 * return false or do nothing. ConnectShopServices makes one static object for each interface and
 * registers its address, so it has to run before calls can reach these objects.
 */
#include "boot/ShopServices.h"

#include "fashion/WardrobeShop.h"
#include "match3/play/MoveOfferServices.h"
#include "match3/rules/BoardProperties.h"
#include "rewards/wheel/PrizeWheels.h"
#include "services/AdvertManager.h"
#include "services/PurchaseServices.h"
#include "shop/LifePopups.h"
#include "shop/ShopManager.h"
#include "shop/StandInStore.h"
#include "shop/TournamentEntryOffer.h"
#include "tournaments/TournamentBlueShellCondition.h"
#include "tournaments/TournamentUIManager.h"

#include <algorithm>
#include <iterator>

namespace game {

namespace {

// Sells extra moves for coins or for an advert. While an advert runs, m_whenDone keeps the one
// callback that waits for its outcome.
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
        // Kept in a member because the advert reports through two separate callbacks that carry no
        // result; Watched and Failed turn them into WatchedAd or Cancelled.
        m_whenDone = whenDone;
        AdvertManager::ShowReward(AdPlacementType::ExtraMoves, engine::Bind<&ForMoveOffers::Watched>(this),
                                  engine::Bind<&ForMoveOffers::Failed>(this));
    }

private:
    // The member is emptied before the callback runs. A callback that asks for another advert at
    // once can then store its own callback without having it wiped afterwards.
    void Watched() { std::exchange(m_whenDone, nullptr)(PurchaseResult::WatchedAd); }
    void Failed() { std::exchange(m_whenDone, nullptr)(PurchaseResult::Cancelled); }

    PurchaseCallback m_whenDone;
};

class ForFeatures final : public PurchaseServices {
    bool PurchaseAction(const ActionPurchase& purchase) override {
        ShopManager* const shop = ShopManager::Instance();
        // False also when there is no shop to ask.
        return shop && shop->PurchaseAction(purchase);
    }
    bool PurchaseDiaryReward(const DiaryReward& reward, const engine::Delegate<const Cost&>& claim) override {
        ShopManager* const shop = ShopManager::Instance();
        if (shop)
            shop->PurchaseDiaryReward(reward, claim);
        // True means that there was a shop to pass the request to, not that the reward was bought.
        return shop != nullptr;
    }
    void TransactionNotifier(const Transaction& transaction) override {
        if (ShopManager* const shop = ShopManager::Instance())
            shop->TransactionNotifier(transaction);
    }
    void AddRefundable(std::string_view itemID, int amount) override {
        if (ShopManager* const shop = ShopManager::Instance())
            shop->AddRefundable(itemID, amount);
    }
};

class ForWardrobe final : public engine::Object, public WardrobeShop {
    void AddDealsListener(const NewDeals& listener) override {
        // The caller's listener travels as a bound extra argument behind the offers and the serial
        // number, so TellDeals can translate the offers and pass them on without a list of
        // listeners here.
        if (ShopManager* const shop = ShopManager::Instance())
            shop->AddShopOffersListener(engine::Bind<&ForWardrobe::TellDeals>(this, listener));
    }
    void RemoveDealsListener(const NewDeals& listener) override {
        // Binds the same method, object and listener as AddDealsListener. The two must stay alike,
        // or the shop can't match the entry that it has to remove.
        if (ShopManager* const shop = engine::FindComponentOfType<ShopManager>())
            shop->RemoveShopOffersListener(engine::Bind<&ForWardrobe::TellDeals>(this, listener));
    }
    void PurchaseDeal(const WardrobeDeal& deal, TransactionEnvironment environment, const PurchaseCallback& whenDone) override {
        if (ShopManager* const shop = ShopManager::Instance())
            shop->PurchaseInventoryShopOffer(*deal.offer, environment, whenDone);
        else
            WardrobeShop::PurchaseDeal(deal, environment, whenDone);
    }
    void PurchaseItems(const std::vector<std::string>& itemIDs, const Deals& deals, TransactionEnvironment environment,
                       const PurchaseCallback& whenDone) override {
        ShopManager* const shop = ShopManager::Instance();
        if (!shop)
            return WardrobeShop::PurchaseItems(itemIDs, deals, environment, whenDone);
        ShopOffers offers;
        // The shop wants its own offers, not deals, so each deal gives back the offer that
        // TellDeals stored in it.
        std::ranges::transform(deals, std::back_inserter(offers), &WardrobeDeal::offer);
        shop->PurchaseShopItems(itemIDs, environment, whenDone, offers);
    }

    // Offers of a single thing to wear.
    void TellDeals(const ShopOffers& offers, int /*serial*/, const NewDeals& listener) {
        // Keeps inventory offers with exactly one item that is a catalogue item; an offer of two
        // dresses, for example, is left out. The listener is called even if the list ends up
        // empty, so it also learns that no deals are left.
        Deals deals;
        for (const std::shared_ptr<ShopOfferInstance>& offer : offers)
            if (offer->PurchaseType() == ShopPurchaseType::Inventory && offer->Items.size() == 1 &&
                offer->Items.front().ItemTypeEnum() == ShopOfferItem::ItemType::CatalogueItem)
                deals.push_back({.itemID = offer->Items.front().ID,
                                 .now = offer->GetCost(),
                                 .before = offer->GetBaseCost().GetCost(),
                                 .discount = offer->InstanceCost.Discount,
                                 .offer = offer});
        listener(deals);
    }
};

class ForCatchingUp final : public TournamentEntryOffer {
    bool IsDue(const InGameRecommendationData::TournamentRecommendationData& data, int64_t lastShown) override {
        // A new condition for each question, so no parameters stay behind from an earlier one.
        // They must be set before the check.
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
    // Static, because only the addresses are handed over and they must stay valid after this
    // returns. A second call would register the same objects again.
    static ForMoveOffers forMoveOffers;
    MoveOfferServices::Set(&forMoveOffers);
    static ForFeatures forFeatures;
    PurchaseServices::Set(&forFeatures);
    static ForWardrobe forWardrobe;
    WardrobeShop::Set(&forWardrobe);
    static PrizeWheels wheels;
    WheelServices::Set(&wheels);
    static LifePopups lifePopups;
    LifeServices::Set(&lifePopups);
    static ForCatchingUp forCatchingUp;
    TournamentEntryOffer::Set(&forCatchingUp);
    static StandInStore store;
    Store::Set(&store);
}

} // namespace game
