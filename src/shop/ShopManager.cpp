/*
 * Runs purchases from the question to the booking. A purchase is described in a Purchaseable and
 * handed to the purchase flow, whose result comes back to a callback; on success that books a
 * Transaction or leaves the rest to whoever supplies the goods. Purchases for real money go
 * another way: PurchaseItem runs as a routine, and the store's Bought event leads to
 * BoughtForMoney. Both halves of a purchase share one Purchaseable through a shared_ptr, so a
 * later change to it is seen by both. WhenCreated has to come first, as it sets up the offer
 * source and the purchase flow.
 */
#include "shop/ShopManager.h"

#include "fashion/CatalogueHandler.h"
#include "fashion/recommendation/BoughtItems.h"
#include "framework/ParseEnum.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "match3/rules/Match3Settings.h"
#include "player/DiaryTaskConfig.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AdvertManager.h"
#include "services/AudioHandler.h"
#include "shop/OfferPopup.h"
#include "shop/PurchaseDialogsHandler.h"
#include "shop/ShopOfferUtils.h"
#include "ui/BoxOpener.h"
#include "ui/SimplePopupCreator.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

constexpr SoundId kPurchaseSound = "ui_BRX_purchase_basic";
constexpr SoundId kDiamondSound = "ui_BRX_purchase_gem";

// Uses the component that the object already has and adds one only if there is none, so settings
// on an existing component are kept.
template <class T>
T& GetOrAdd(engine::SceneObject& object) {
    T* const component = object.GetComponent<T>();
    return component ? *component : object.AddComponent<T>();
}

// The second number of an entry is what is gained and the third what is spent. A price of 100
// coins and 0 diamonds gives one entry, coins 0 and 100; a free item gives none.
void AddPrice(Transaction& transaction, const Purchaseable& item) {
    if (item.CoinCost > 0)
        transaction.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, 0, item.CoinCost);
    if (item.DiamondCost > 0)
        transaction.items.emplace_back(PlayerProfile::ms_HardCurrencyID, 0, item.DiamondCost);
}

// Copies what the booking needs out of the offer, so that BuyOffer can work from the Purchaseable
// alone after the player has decided. An offer priced in real money throws, because such a price
// has no amount in coins or diamonds to charge.
std::shared_ptr<Purchaseable> MakeOfferPurchase(const ShopOfferInstance& offer, const Cost& cost,
                                                TransactionEnvironment environment) {
    if (!cost.IAP.empty())
        throw std::invalid_argument("Inventory purchase type can't use IAP cost");
    auto item = std::make_shared<Purchaseable>();
    item->Id = "ShopItemsOffer";
    item->CoinCost = cost.Coins;
    item->DiamondCost = cost.Diamonds;
    item->TransactionID = offer.TransactionID;
    item->ShopOfferInstanceID = offer.OfferInstanceID;
    item->ShopOfferItems = ShopOfferUtils::AdjustedItems(offer.Items, offer.ExtraFree);
    item->OfferType = offer.ClientInfo.OfferType;
    item->Environment = environment;
    return item;
}

// The goods of an action that is bought; none for one that the caller carries out.
struct ActionGoods {
    TransactionType type;
    // Stays empty where the transaction only takes the price and the effect itself is left to the
    // caller, as with more moves.
    std::vector<InventoryItem> items{};
};
std::optional<ActionGoods> GetGoods(ActionPurchaseType type) {
    const Match3Settings& settings = Match3Settings::Instance();
    switch (type) {
    case ActionPurchaseType::AddMoreMoves:
        return {{TransactionType::BuyMoves}};
    case ActionPurchaseType::RefillLife:
        return {{TransactionType::BuyLife, {{PlayerProfile::ms_livesID, settings.EnergyPurchaseAmount}}}};
    case ActionPurchaseType::InfiniteLives:
        return {{TransactionType::PurchaseInfiniteLives}};
    case ActionPurchaseType::PurchaseTournamentTickets:
        return {{TransactionType::TournamentTicketsPurchase,
                 {{PlayerProfile::ms_tournamentTickets, settings.TournamentTicketsSettings.MaxTickets}}}};
    case ActionPurchaseType::ReshuffleDressRecommendationItem:
        return {{TransactionType::ReshuffleDressRecommendationItem}};
    default:
        break;
    }
    // Whatever the switch doesn't name is looked up as a booster. It needs both an entry in
    // OffBoardBoosterInfo and a purchase in the settings; if either is absent there are no goods
    // and BuyAction books nothing.
    const OffBoardBoosterInfo::BoosterInfo* const booster = OffBoardBoosterInfo::Instance().GetInfo(type);
    const OffBoardBoosterPurchase* const purchase =
        booster ? settings.GetOffBoardBoosterPurchase(int(booster->m_boosterType)) : nullptr;
    if (!purchase)
        return std::nullopt;
    return {{TransactionType::BuyBooster, {{booster->m_inventoryID, purchase->m_boosterCount, 0, purchase->m_boosterCount}}}};
}

// What an advert brings instead; the inventory counts only lives.
std::optional<ActionGoods> GetAdvertGoods(ActionPurchaseType type) {
    switch (type) {
    case ActionPurchaseType::AddMoreMoves:
        return {{TransactionType::AdForMoves}};
    case ActionPurchaseType::RefillLife:
        return {{TransactionType::AdForLife, {{PlayerProfile::ms_livesID, Match3Settings::Instance().EnergyAdAmount}}}};
    case ActionPurchaseType::RapidRecharge:
        return {{TransactionType::AdForRapidRecharge}};
    case ActionPurchaseType::ReshuffleDressRecommendationItem:
        return {{TransactionType::AdReshuffleDressRecommendationItem}};
    default:
        return std::nullopt;
    }
}

} // namespace

void ShopManager::Describe(engine::Describer<ShopManager>& type) {
    type.Base<Component>()
        .Field<&ShopManager::m_gachaPopup>("m_gachaPopup")
        .Field<&ShopManager::m_gachaSpinnerPopup>("m_gachaSpinnerPopup");
}

void ShopManager::WhenCreated() {
    // An object that fails to register stops here, so its store, offers and purchase flow stay
    // unset and it hears no store events.
    if (!RegisterInstance())
        return;
    m_store = &GetOrAdd<StorePurchases>(GetObject());
    m_offers = &GetOrAdd<ShopOfferSource>(GetObject());
    m_purchaseFlow = std::make_unique<PurchaseFlow>(GetOrAdd<PurchaseDialogsHandler>(GetObject()),
                                                    Bind<&CurrencyNotifier::Delay>(&m_currencyNotifier));
    // The offers are filtered again once the store is ready.
    m_store->StoreReady.Add(Bind<&ShopOfferSource::FilterOffers>(m_offers));
    m_store->Bought.Add(Bind<&ShopManager::BoughtForMoney>(this));
}

void ShopManager::AddShopOffersListener(const NewShopOffers& listener) {
    // The listener is added before the refresh, so that offers announced by the refresh reach it
    // too. m_offers is set in WhenCreated, so this must not be called earlier.
    m_offers->NewOffers.Add(listener);
    m_offers->Refresh();
}

int ShopManager::DailyDealTimer() const {
    // Seconds are rounded to the nearest minute: 89 seconds give 1 and 90 give 2. Time that has
    // run out gives 0.
    return std::max(int(m_offers->GetDailyDealTime() / 60 + 0.5), 0);
}
int ShopManager::DailyGiftTimer() const {
    const double minutes = m_offers->GetDailyGiftTime() / 60 + 0.5;
    // Unlike the daily deal, a negative value is kept apart as -1. It starts only below -30
    // seconds, because half a minute is added first: -20 seconds still give 0, -60 give -1. The
    // test comes before the cast, which would cut -0.5 to 0.
    return minutes < 0 ? -1 : int(minutes);
}

// ---- Actions

std::shared_ptr<Purchaseable> ShopManager::CreateActionPurchaseable(ActionPurchaseType type, int cost, CurrencyType currency,
                                                                    TransactionEnvironment environment) {
    // Only one of the two costs is set. A currency other than diamonds is charged as coins.
    auto item = std::make_shared<Purchaseable>();
    item->Id = GetEnumName(type);
    (currency == CurrencyType::Diamonds ? item->DiamondCost : item->CoinCost) = cost;
    item->Environment = environment;
    return item;
}

SimplePopup* ShopManager::PurchaseAction(const ActionPurchase& purchase) {
    const auto item = CreateActionPurchaseable(purchase.type, purchase.cost, purchase.currency, purchase.environment);
    // The action and its Purchaseable travel together in the callback, so ActionDecided books the
    // price from the same object that the purchase flow was given.
    return m_purchaseFlow->Begin(item, Bind<&ShopManager::ActionDecided>(this, DecidedAction{purchase, item}), purchase.advert,
                                 purchase.interruptClose);
}

void ShopManager::ActionDecided(PurchaseResult result, DecidedAction action) {
    if (result == PurchaseResult::Success)
        BuyAction(action);
    else if (result == PurchaseResult::WatchedAd)
        RewardAdvert(action.purchase);
    // The caller hears of each result, a cancelled one too, and only after the booking above, so
    // it finds the inventory already changed when that booking went through.
    action.purchase.whenDone(result);
}

void ShopManager::BuyAction(const DecidedAction& action) {
    const ActionPurchaseType type = action.purchase.type;
    const Purchaseable& item = *action.item;
    // What was paid for more moves is noted in m_refundable, summed per currency over repeated
    // purchases.
    if (type == ActionPurchaseType::AddMoreMoves) {
        AddRefundable(PlayerProfile::ms_HardCurrencyID, item.DiamondCost);
        AddRefundable(PlayerProfile::ms_SoftCurrencyID, item.CoinCost);
    }
    const std::optional<ActionGoods> goods = GetGoods(type);
    // With no goods even the price isn't taken here; the caller gets the success through whenDone
    // and has to do both.
    if (!goods)
        return;
    if (goods->type == TransactionType::BuyBooster)
        TournamentCurrencySpent().Raise(item.CoinCost, item.DiamondCost);
    Transaction transaction(goods->type, item.Environment);
    transaction.tournamentID = action.purchase.tournamentID;
    AddPrice(transaction, item);
    // Price and goods go into one transaction, so they are validated and applied together. For a
    // life that costs 10 diamonds, the list holds the diamonds spent and then the lives gained.
    transaction.items.insert(transaction.items.end(), goods->items.begin(), goods->items.end());
    if (Apply(transaction))
        AudioHandler::Play(kPurchaseSound);
}

void ShopManager::RewardAdvert(const ActionPurchase& purchase) {
    const std::optional<ActionGoods> goods = GetAdvertGoods(purchase.type);
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // An action without an advert reward ends here without any booking.
    if (!goods || !profile)
        return;
    Transaction transaction(goods->type, purchase.environment);
    transaction.items = goods->items;
    // Goes straight to the inventory and not through Apply, so no TransactionNotifier runs for an
    // advert's reward.
    if (profile->Inventory.ApplyTransaction(transaction))
        AudioHandler::Play(kPurchaseSound);
}

void ShopManager::TryPurchase(std::shared_ptr<Purchaseable> purchase, Popup* popup, const PurchaseCallback& whenDone,
                              bool keepPopupOpen) {
    m_purchaseFlow->BeginNoPopup(std::move(purchase), whenDone, {.popup = popup, .staysOpen = keepPopupOpen});
}

// ---- Things to wear and offers

void ShopManager::PurchaseShopItems(const std::vector<std::string>& itemIDs, TransactionEnvironment environment,
                                    const PurchaseCallback& whenDone, const ShopOffers& dailyOffers) {
    // Two purchases are built: one with the price of the catalogue pieces alone, which is booked
    // later, and one with the sum over everything, which is what the player is asked to pay.
    const auto item = std::make_shared<Purchaseable>();
    item->Id = "ShopItem";
    item->AmountGained = 1;
    item->Environment = environment;
    const CatalogueData& catalogue = CatalogueHandler::Instance()->GetCatalogueManager().m_catalogueData;
    for (const std::string& id : itemIDs) {
        const CatalogueItem* const piece = catalogue.Find(id);
        if (piece && piece->m_currency == CurrencyType::Coins)
            item->CoinCost += piece->m_cost;
        else if (piece && piece->m_currency == CurrencyType::Diamonds)
            item->DiamondCost += piece->m_cost;
    }
    // The copy is taken after the pieces are summed and before the offers are, which keeps the
    // offers' prices out of item. With pieces for 100 coins and an offer for 50, all costs 150
    // while item stays at 100; the offer's 50 are booked by BuyOffer. Adding them to item would
    // charge them twice.
    const auto all = std::make_shared<Purchaseable>(*item);
    all->Id = "AllPurchase";
    DecidedItems decided{.item = item, .itemIDs = itemIDs, .offers = {}, .whenDone = whenDone};
    for (const auto& offer : dailyOffers) {
        const Cost cost = offer->GetCost();
        // Offers for real money are left out, since they can't be paid in this purchase and
        // MakeOfferPurchase would throw on them.
        if (!cost.IAP.empty())
            continue;
        all->CoinCost += cost.Coins;
        all->DiamondCost += cost.Diamonds;
        decided.offers.push_back(MakeOfferPurchase(*offer, cost, TransactionEnvironment::Shop));
    }
    // Only the sum goes to the purchase flow. The parts wait in decided and are booked one by one
    // in ItemsDecided.
    m_purchaseFlow->BeginNoPopup(all, Bind<&ShopManager::ItemsDecided>(this, decided), {.mayConvertDiamonds = true});
}

void ShopManager::ItemsDecided(PurchaseResult result, DecidedItems items) {
    if (result != PurchaseResult::Success)
        return items.whenDone(result);
    // All offers are checked before anything is booked. If one of them ended while the player was
    // deciding, the whole purchase is dropped and reported as cancelled, so nobody pays for just a
    // part of what was asked.
    if (std::ranges::any_of(items.offers, [this](const auto& offer) { return HasEnded(*offer); })) {
        TellOfferHasEnded();
        return items.whenDone(PurchaseResult::Cancelled);
    }
    // The pieces and each offer are separate transactions, because an offer needs its own
    // transaction and instance id.
    BuyItems(*items.item, items.itemIDs);
    for (const auto& offer : items.offers)
        BuyOffer(*offer);
    items.whenDone(result);
}

void ShopManager::BuyItems(const Purchaseable& item, const std::vector<std::string>& itemIDs) {
    // A purchase of daily offers alone has no pieces, so no empty transaction is sent.
    if (itemIDs.empty())
        return;
    Transaction transaction(TransactionType::ShopItem, item.Environment);
    AddPrice(transaction, item);
    for (const std::string& id : itemIDs)
        transaction.items.emplace_back(id, 1);
    if (!Apply(transaction))
        return;
    // Reached only after the transaction was applied, so a refused purchase is neither recorded as
    // bought nor heard.
    RegisterWardrobeItemBought(transaction);
    AudioHandler::Play(kPurchaseSound);
}

void ShopManager::PurchaseOffer(const std::shared_ptr<ShopOfferInstance>& offer) {
    // The kind of purchase decides the path. Inventory offers are paid in game currency, boxes and
    // wheels open a popup of their own first, and diamonds for real money get a question before
    // the store is asked.
    switch (offer->PurchaseType()) {
    case ShopPurchaseType::IAP:
        return offer->ClientInfo.OfferType == ShopOfferType::Diamonds ? AskForDiamonds(offer) : PurchaseForMoney(*offer);
    case ShopPurchaseType::Gacha:
        return OpenGachaPurchasePopup(*offer);
    case ShopPurchaseType::Inventory:
        return PurchaseInventoryShopOffer(*offer, TransactionEnvironment::Shop);
    case ShopPurchaseType::GachaSpinner:
        return OpenGachaSpinnerPurchasePopup(*offer);
    }
}

void ShopManager::PurchaseInventoryShopOffer(const ShopOfferInstance& offer, TransactionEnvironment environment,
                                             const PurchaseCallback& whenDone) {
    // Throws for an offer with a price in real money, before the player is asked anything.
    const auto item = MakeOfferPurchase(offer, offer.GetCost(), environment);
    m_purchaseFlow->Begin(item, Bind<&ShopManager::OfferDecided>(this, DecidedOffer{item, whenDone}));
}

bool ShopManager::HasEnded(const Purchaseable& offer) const {
    // A purchase without an instance id belongs to no offer and therefore can't end.
    return !offer.ShopOfferInstanceID.empty() && !m_offers->IsOnOffer(offer.ShopOfferInstanceID);
}
void ShopManager::TellOfferHasEnded() {
    StartRoutine(ShowErrorPopup(PurchaseFailureReason::ProductUnavailable));
    // Fetched anew because the offer list on the client proved out of date.
    m_offers->FetchAnew();
}

void ShopManager::OfferDecided(PurchaseResult result, DecidedOffer offer) {
    // The offer was valid when the question opened but may have run out meanwhile, so it is
    // checked again before anything is booked. The caller then gets Cancelled, not Success.
    if (result == PurchaseResult::Success && HasEnded(*offer.item)) {
        TellOfferHasEnded();
        return offer.whenDone(PurchaseResult::Cancelled);
    }
    // Here the caller is told before the goods are booked, the other way round from ItemsDecided.
    // A callback must not expect the items in the inventory yet.
    offer.whenDone(result);
    if (result == PurchaseResult::Success)
        BuyOffer(*offer.item);
}

void ShopManager::BuyOffer(const Purchaseable& item) {
    Transaction transaction(TransactionType::ShopItem, TransactionEnvironment::Shop);
    // The ids that MakeOfferPurchase copied from the offer go with the transaction and tie the
    // booking to that offer.
    transaction.id = item.TransactionID;
    transaction.shopOfferInstanceID = item.ShopOfferInstanceID;
    AddPrice(transaction, item);
    for (const ShopOfferItem& each : item.ShopOfferItems)
        transaction.items.emplace_back(each.ID, each.Quantity);
    if (!Apply(transaction))
        return;
    RegisterWardrobeItemBought(transaction);
    AudioHandler::Play(item.OfferType == ShopOfferType::Diamonds ? kDiamondSound : kPurchaseSound);
    // Comes last, so a refused transaction doesn't count as a purchase of the offer.
    CheckDailyDealPurchase(item.ShopOfferInstanceID);
}

void ShopManager::RegisterWardrobeItemBought(const Transaction& transaction) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    // The exchange gives back the old value, so this save happens only for the first item of
    // clothing ever bought.
    if (!std::exchange(profile->ChallengesData.BoughtWardrobeItem, true))
        PlayerManager::SavePlayerProfile();
    // The list also holds the price entries that AddPrice put in, so currency ids are passed on
    // along with the items.
    for (const InventoryItem& item : transaction.items)
        AddBoughtItemToRecommend(*profile, item.id);
}

SimplePopup* ShopManager::PurchaseCoins(int coinsGained, int diamondsSpent, TransactionEnvironment environment,
                                        std::string transactionID, std::string offerInstanceID) {
    const auto item = std::make_shared<Purchaseable>();
    item->Id = "PurchaseCoins";
    // AmountGained carries the coins to CoinsDecided, and DiamondCost is the price. An exchange of
    // 20 diamonds for 1000 coins is later booked as 20 diamonds spent and 1000 coins gained.
    item->AmountGained = coinsGained;
    item->DiamondCost = diamondsSpent;
    item->TransactionID = std::move(transactionID);
    item->ShopOfferInstanceID = std::move(offerInstanceID);
    item->Environment = environment;
    return m_purchaseFlow->Begin(item, Bind<&ShopManager::CoinsDecided>(this, item));
}

void ShopManager::CoinsDecided(PurchaseResult result, std::shared_ptr<Purchaseable> item) {
    // There is no callback for the caller here; a cancelled exchange just ends.
    if (result != PurchaseResult::Success)
        return;
    Transaction transaction(TransactionType::CurrencyCurrency, item->Environment);
    transaction.id = item->TransactionID;
    transaction.shopOfferInstanceID = item->ShopOfferInstanceID;
    transaction.items.emplace_back(PlayerProfile::ms_HardCurrencyID, 0, item->DiamondCost);
    transaction.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, item->AmountGained);
    if (!Apply(transaction))
        return;
    AudioHandler::Play(kPurchaseSound);
    CheckDailyDealPurchase(item->ShopOfferInstanceID);
}

// ---- Rewards and tournaments

void ShopManager::PurchaseDiaryReward(const DiaryReward& reward, const engine::Delegate<const Cost&>& claim) {
    const auto item = std::make_shared<Purchaseable>();
    item->Id = "DiaryReward";
    item->AmountGained = 1;
    // The currency is compared as text, with exact case. Any other name leaves both prices at 0.
    item->CoinCost = reward.Currency == "Coins" ? reward.Price : 0;
    item->DiamondCost = reward.Currency == "Diamonds" ? reward.Price : 0;
    item->ShopOfferInstanceID = reward.ItemID;
    m_purchaseFlow->Begin(item, Bind<&ShopManager::RewardDecided>(this, DecidedReward{item, claim}));
}

void ShopManager::RewardDecided(PurchaseResult result, DecidedReward reward) {
    if (result != PurchaseResult::Success)
        return;
    AudioHandler::Play(kPurchaseSound);
    // Nothing is booked in this class. The price goes to the claim callback, read from the
    // purchase and not from the reward, so it is the price that the player agreed to.
    reward.claim(Cost{reward.item->CoinCost, reward.item->DiamondCost, {}});
}

void ShopManager::PurchaseTournamentSkipCooldown(CurrencyType currency, int cost, const PurchaseCallback& whenDone) {
    const auto item = std::make_shared<Purchaseable>();
    item->Id = "TournamentSkipCooldown";
    item->AmountGained = 1;
    (currency == CurrencyType::Diamonds ? item->DiamondCost : item->CoinCost) = cost;
    // Kept so that TournamentCooldownExpiredHack can still reach the purchase while the popup is
    // open. The next call replaces it.
    m_tournamentSkipCooldownPurchase = item;
    // The result goes directly to the caller, and no transaction is booked here. Begin may return
    // no popup, and then there is nothing that could report the end of the cooldown.
    if (SimplePopup* const popup = m_purchaseFlow->Begin(item, whenDone))
        popup->TournamentCooldownOver.Add(Bind<&ShopManager::TournamentCooldownExpiredHack>(this));
}

// Whoever waited long enough in front of the offer pays nothing.
void ShopManager::TournamentCooldownExpiredHack() {
    // The purchase flow was given this same object, so setting both prices to 0 changes the open
    // purchase as well. A copy of it would leave the old price standing.
    if (m_tournamentSkipCooldownPurchase)
        m_tournamentSkipCooldownPurchase->CoinCost = m_tournamentSkipCooldownPurchase->DiamondCost = 0;
}

// ---- Boxes and wheels

void ShopManager::PurchaseGacha(const Cost& cost, std::string gachaID, std::string offerInstanceID, Popup* fromPopup) {
    if (!cost.IAP.empty())
        throw std::invalid_argument("IAP cost not allowed for gacha purchase");
    const auto item = std::make_shared<Purchaseable>();
    item->Id = "PurchaseGacha";
    item->CoinCost = cost.Coins;
    item->DiamondCost = cost.Diamonds;
    // The box's id travels in TransactionID, and GachaDecided reads it back from there.
    item->TransactionID = std::move(gachaID);
    item->ShopOfferInstanceID = std::move(offerInstanceID);
    const PurchaseCallback whenDone = Bind<&ShopManager::GachaDecided>(this, item);
    // When the request comes from an open popup, that popup serves the purchase and no second one
    // is opened on top of it.
    if (fromPopup)
        m_purchaseFlow->BeginNoPopup(item, whenDone, {.popup = fromPopup});
    else
        m_purchaseFlow->Begin(item, whenDone);
}

// The box takes its price with what it gives.
void ShopManager::GachaDecided(PurchaseResult result, std::shared_ptr<Purchaseable> item) {
    if (result != PurchaseResult::Success)
        return;
    AudioHandler::Play(kPurchaseSound);
    // No transaction is built here: the coin price is handed over with the box.
    OpenBox({.params = {.Gacha = item->TransactionID,
                        .Source = "IngamePurchase",
                        .ShopOfferInstanceID = item->ShopOfferInstanceID,
                        .DailyRewardID = {},
                        .Coins = item->CoinCost,
                        .ItemsReceivedFromGacha = {}},
             .environment = TransactionEnvironment::Shop});
}

void ShopManager::DailyGiftGacha(bool forAdvert, std::string gachaID, std::string offerInstanceID) {
    const BoxToOpen box{.params = {.Gacha = std::move(gachaID),
                                   .Source = forAdvert ? "WatchAdvert" : "Free",
                                   .ShopOfferInstanceID = std::move(offerInstanceID),
                                   .DailyRewardID = {},
                                   .Coins = 0,
                                   .ItemsReceivedFromGacha = {}},
                        .environment =
                            forAdvert ? TransactionEnvironment::DailyGiftAdvert : TransactionEnvironment::DailyGiftFree};
    // The box for an advert opens only through the first callback; the second tells the player
    // that there is no advert. A free one opens at once.
    if (forAdvert)
        AdvertManager::ShowReward(AdPlacementType::FreeGacha, Bind<&ShopManager::OpenBox>(this, box),
                                  Bind<&ShopManager::TellNoAdvert>());
    else
        OpenBox(box);
}

void ShopManager::TellNoAdvert() {
    SimplePopupCreator notice;
    notice.SetupPopupForType("<ADVERT_NONE_TITLE>", "<ADVERT_NONE_TEXT>", {}, SimplePopupCreator::PopupType::JustText);
    notice.AddOKButton();
    notice.CreatePopup();
}

void ShopManager::OpenBox(const BoxToOpen& box) {
    // Without a BoxOpener nothing happens at all, and BoxOpened isn't called either.
    if (BoxOpener* const boxes = BoxOpener::Instance())
        StartRoutine(boxes->TriggerGacha(box.params, box.environment, Bind<&ShopManager::BoxOpened>(this)));
}

void ShopManager::BoxOpened(const OpenGachaParams& params) {
    CheckDailyDealPurchase(params.ShopOfferInstanceID);
}

OfferPopup* ShopManager::MakePopup(const engine::Asset<engine::Template>& original) const {
    PopupManager* const popups = PopupManager::Instance();
    // Callers have to test for null: it means that there is no popup manager or that the template
    // wasn't set on this component.
    if (!popups || !original)
        return nullptr;
    auto& popup = original->InstantiateAs<OfferPopup>(popups->GetPopupsContainer());
    // Puts the new popup above all that are open: with a highest priority of 30 it gets 40.
    popup.SetPriority(popups->GetHighestPriority() + 10);
    popup.SetDestroyOnClose(true);
    return &popup;
}

void ShopManager::OpenGachaPurchasePopup(const ShopOfferInstance& offer) {
    if (auto* const popup = MakePopup(m_gachaPopup)) {
        // The popup is filled before it is made active, so it doesn't show up with empty contents.
        // The other popups made by MakePopup keep the same order.
        popup->Setup(offer, {});
        popup->GetObject().SetActive(true);
    }
}

OfferPopup* ShopManager::OpenGachaPreview(std::string_view title, const std::vector<GachaSummaryItem>& items,
                                          std::string_view gachaID) {
    auto* const popup = MakePopup(m_gachaPopup);
    if (popup) {
        popup->SetupPreview(title, items, gachaID);
        popup->GetObject().SetActive(true);
    }
    // May be null, just as MakePopup returned it.
    return popup;
}

void ShopManager::OpenGachaSpinnerPurchasePopup(const ShopOfferInstance& offer) {
    if (auto* const popup = MakePopup(m_gachaSpinnerPopup)) {
        // The offer's id is bound now, because SpinComplete gets only a result from the popup and
        // needs to know which offer it belongs to.
        popup->Setup(offer, Bind<&ShopManager::SpinComplete>(this, offer.OfferInstanceID));
        popup->GetObject().SetActive(true);
    }
}

void ShopManager::SpinComplete(PurchaseResult result, const std::string& offerInstanceID) {
    // Any result but Cancelled counts, so this isn't limited to Success.
    if (result != PurchaseResult::Cancelled)
        CheckDailyDealPurchase(offerInstanceID);
}

void ShopManager::PurchaseSpinner(const ShopOfferInstance& offer, const PurchaseCallback& whenDone) {
    const Cost cost = offer.GetCost();
    const auto item = std::make_shared<Purchaseable>();
    item->Id = "PurchaseSpinner";
    item->CoinCost = cost.Coins;
    item->DiamondCost = cost.Diamonds;
    item->ShopOfferInstanceID = offer.OfferInstanceID;
    // The result goes to the caller alone; this method books neither the price nor a prize.
    m_purchaseFlow->BeginNoPopup(item, whenDone, {.mayConvertDiamonds = true});
}

// ---- Real money

void ShopManager::AskForDiamonds(const std::shared_ptr<ShopOfferInstance>& offer) {
    const IAPCatalogue::IAP* const product = IAPCatalogue::Instance().Get(offer->InstanceCost.IAP);
    // The store may not know a price yet, and then the button shows the text for buying in its
    // place.
    const std::optional<StoreProduct> price = LookupIAPProduct(offer->InstanceCost.IAP);
    const ThumbnailManager& thumbnails = CatalogueHandler::Instance()->GetCatalogueManager().m_thumbnailManager;
    SimplePopupCreator question;
    question.SetupPopupForType("<" + offer->ClientInfo.Name + ">", "", thumbnails.GetThumbnail(offer->ClientInfo.Icon),
                               SimplePopupCreator::PopupType::AmountUnderImage);
    // The larger of the two sizes is taken, so a pack of 500 diamonds that reports 0 coins shows
    // 500. An unknown product shows 0.
    question.HasImageAmount = product ? std::max(product->IsAutoDiamondPack(), product->IsAutoCoinPack()) : 0;
    question.AddButtons(
        {{price ? price->localisedPriceText : "<BUY>", true, Bind<&ShopManager::DiamondsWanted>(this, offer), "", true}});
    question.CreatePopup();
}

void ShopManager::DiamondsWanted(Popup&, std::shared_ptr<ShopOfferInstance> offer) {
    PurchaseForMoney(*offer);
}

void ShopManager::PurchaseForMoney(const ShopOfferInstance& offer) {
    const IAPCatalogue::IAP* const product = IAPCatalogue::Instance().Get(offer.InstanceCost.IAP);
    // A product whose first item is a spinner opens the wheel's popup instead of starting the
    // store purchase. The check for an empty list has to come before the first item is read.
    if (product && !product->Items.empty() && product->Items[0].ID.starts_with("spinner"))
        return OpenGachaSpinnerPurchasePopup(offer);
    const auto purchase = std::make_shared<IAPEvent>();
    purchase->ProductID = offer.InstanceCost.IAP;
    purchase->ShopOfferInstanceID = offer.OfferInstanceID;
    // The notifier is handed over with the event because this path doesn't go through Apply, which
    // calls it for purchases in game currency.
    purchase->Notifier = Bind<&ShopManager::TransactionNotifier>(this);
    StartRoutine(PurchaseItem(purchase));
}

void ShopManager::BoughtForMoney(const IAPEvent& purchase) {
    // The offer may no longer be in the list when the store reports the purchase. The basic sound
    // is played then, and the purchase is still checked by its id.
    const std::shared_ptr<ShopOfferInstance> offer = GetOffer(purchase.ShopOfferInstanceID);
    const bool isDiamonds = offer && offer->ClientInfo.OfferType == ShopOfferType::Diamonds;
    AudioHandler::Play(isDiamonds ? kDiamondSound : kPurchaseSound);
    CheckDailyDealPurchase(purchase.ShopOfferInstanceID);
}

CurrencyPack ShopManager::BestSoftCurrencyOffer(int32_t coinsNeeded) const {
    return FindBestPack(ShopOfferType::Coins, &IAPCatalogue::IAP::IsAutoCoinPack, coinsNeeded);
}
CurrencyPack ShopManager::BestHardCurrencyOffer(int32_t diamondsNeeded) const {
    return FindBestPack(ShopOfferType::Diamonds, &IAPCatalogue::IAP::IsAutoDiamondPack, diamondsNeeded);
}

CurrencyPack ShopManager::FindBestPack(ShopOfferType type, int32_t (IAPCatalogue::IAP::*getSize)() const, int32_t needed) const {
    CurrencyPack best;
    for (const auto& offer : GetOffers()) {
        if (offer->PurchaseType() != ShopPurchaseType::IAP || offer->ClientInfo.OfferType != type)
            continue;
        const IAPCatalogue::IAP* const product = IAPCatalogue::Instance().Get(offer->InstanceCost.IAP);
        const int32_t size = product ? (product->*getSize)() : 0;
        // Until a pack covers the need, a larger one is better; after that, only a smaller one
        // that still covers it. For 500 needed and packs of 100, 1000, 600 and 300, best goes 100,
        // 1000, 600 and stays there. If none is big enough the largest is returned, and of equal
        // sizes the first wins.
        const bool isBetter = best.amount < needed ? size > best.amount : size >= needed && size < best.amount;
        if (isBetter)
            best = {offer, size};
    }
    return best;
}

// ---- Tournaments

void ShopManager::AddRefundable(std::string_view itemID, int amount) {
    if (amount <= 0)
        return;
    // One entry is kept per item, so 5 diamonds and then 10 make a single entry of 15.
    const auto found = std::ranges::find(m_refundable, itemID, &InventoryItem::id);
    if (found != m_refundable.end())
        found->counter.gained += amount;
    else
        m_refundable.emplace_back(itemID, amount);
}

engine::Event<int, int>& ShopManager::TournamentCurrencySpent() {
    // Created on the first call and shared by the whole program, so listeners need no ShopManager
    // to subscribe. The arguments are coins, then diamonds.
    static engine::Event<int, int> event;
    return event;
}

// A transaction that is refused must not fly anything.
bool ShopManager::Apply(const Transaction& transaction) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return false;
    // The notifier runs before the inventory changes, so it still sees the old balance. A
    // transaction that fails validation skips it but is still passed to ApplyTransaction, whose
    // answer is what the callers go by.
    if (profile->Inventory.ValidateTransaction(transaction))
        TransactionNotifier(transaction);
    return profile->Inventory.ApplyTransaction(transaction);
}

} // namespace game
