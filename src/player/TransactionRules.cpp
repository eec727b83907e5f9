/*
 * Decides by its type whether a transaction may be applied to an inventory. GetRule pairs a type
 * with a check and the sentence that describes its demand; FindBrokenRule runs the check and
 * returns that sentence on failure. Several checks go by the position of a line, so whoever builds
 * a transaction must keep to the expected order, such as the price first. The checks for bought
 * lives and for the lives that a level costs also ask the inventory and the current LivesRules.
 * Nothing is changed here.
 */
#include "player/TransactionRules.h"

#include "player/Inventory.h"
#include "player/InventoryServices.h"

#include <algorithm>

namespace game {

namespace {

// True when a transaction is allowed.
using Rule = bool (*)(const Transaction& transaction, const Inventory& inventory);

// Stars are not included, so they can't pay where a rule asks for a currency.
bool IsCurrency(const InventoryItem& item) {
    return item.id == "coins" || item.id == "diamonds";
}
// Together with OnlySpends this rejects mixed and empty lines: gained 3 and spent 1 satisfies
// neither, nor does 0 and 0.
bool OnlyGains(const InventoryItem& item) {
    return item.counter.gained >= 1 && item.counter.spent == 0;
}
bool OnlySpends(const InventoryItem& item) {
    return item.counter.spent >= 1 && item.counter.gained == 0;
}
bool IsChangeOfLives(const InventoryItem& item) {
    return item.id == "lives" && (OnlyGains(item) || OnlySpends(item));
}
// False for an empty transaction, so conditions after it in an && chain may use items[0].
bool StartsWith(const Transaction& transaction, std::string_view itemId) {
    return !transaction.items.empty() && transaction.items[0].id == itemId;
}

// Accepts either order: coins spent 100 then diamonds gained 5 passes, and so does the gain before
// the price. Coins for coins fails on the equal ids. Purchased amounts must be 0, as real money
// belongs to the IAP rule. Lines after the second are not looked at.
bool CheckCurrencyExchange(const Transaction& transaction, const Inventory&) {
    if (transaction.items.size() < 2)
        return false;
    const InventoryItem& first = transaction.items[0];
    const InventoryItem& second = transaction.items[1];
    const bool isExchange =
        (first.counter.spent >= 1 && second.counter.gained >= 1) || (first.counter.gained >= 1 && second.counter.spent >= 1);
    return IsCurrency(first) && IsCurrency(second) && first.id != second.id && isExchange && first.counter.purchased == 0 &&
           second.counter.purchased == 0;
}

// Tests just the id of the first line, not whether it spends or gains.
bool CheckItemHasCurrency(const Transaction& transaction, const Inventory&) {
    return !transaction.items.empty() && IsCurrency(transaction.items[0]);
}

bool CheckBuyMoves(const Transaction& transaction, const Inventory&) {
    return StartsWith(transaction, "coins");
}

bool CheckConsumed(const Transaction& transaction, const Inventory&) {
    // The test for emptiness is needed because all_of is true for an empty list.
    return !transaction.items.empty() && std::all_of(transaction.items.begin(), transaction.items.end(), OnlySpends);
}

// Each line must be paid for in full: gained 500 with purchased 500 passes, with purchased 400 it
// fails. A transaction without item lines passes, since all_of holds for an empty list.
bool CheckIAP(const Transaction& transaction, const Inventory&) {
    return std::all_of(transaction.items.begin(), transaction.items.end(), [](const InventoryItem& item) {
        return OnlyGains(item) && item.counter.purchased == item.counter.gained;
    });
}

// Refuses whatever it gets. IsCounted also recognises the advert types by this function's address,
// so a type given another check would become counted.
bool CheckAdForItem(const Transaction&, const Inventory&) {
    return false;
}

// The price is expected in the first line and the lives in the last. A single line can't pass, as
// it would have to be both.
bool CheckForBuyLife(const Transaction& transaction, const Inventory& inventory) {
    if (!CheckItemHasCurrency(transaction, inventory) || !IsChangeOfLives(transaction.items.back()))
        return false;
    const LivesRules rules = InventoryServices::Get().GetLivesRules();
    // Only what the line spends is taken off; lives that it gains are not added. With
    // startMaxLives 5, a gain passes at 5 lives and is refused at 6, while spending 1 of 6 leaves
    // 5 and passes. Without the life system there is no limit.
    const int64_t remaining = inventory.Get("lives").Count() - transaction.items.back().counter.spent;
    return !rules.useLifeSystem || remaining <= rules.startMaxLives;
}

bool CheckForNaturalLife(const Transaction& transaction, const Inventory&) {
    return transaction.items.size() == 1 && IsChangeOfLives(transaction.items[0]);
}

bool CheckMatch3CompleteReward(const Transaction& transaction, const Inventory&) {
    constexpr size_t kMostLines = 4;
    // A reward without item lines passes too, so a level that gives nothing new is not refused.
    return transaction.items.size() <= kMostLines &&
           std::all_of(transaction.items.begin(), transaction.items.end(), [](const InventoryItem& item) {
               const auto& [gained, spent, purchased] = item.counter;
               // Stars and boosters come one to a line, so a gain of 2 is refused, while coins and
               // "piggybanked" may gain 1 or more. One line with another id refuses the whole
               // reward.
               if (item.id == "stars" || item.id.starts_with("booster_"))
                   return gained == 1 && spent <= 0;
               return (item.id == "coins" || item.id == "piggybanked") && gained >= 1 && spent <= 0;
           });
}

bool CheckSceneryChange(const Transaction& transaction, const Inventory&) {
    return transaction.items.size() == 1 && StartsWith(transaction, "stars") && transaction.items[0].counter.gained <= 0 &&
           transaction.items[0].counter.spent >= 1;
}

bool CheckHasItemsGained(const Transaction& transaction, const Inventory&) {
    return !transaction.items.empty() && transaction.items[0].counter.gained >= 1;
}

bool CheckForTournamentsTicketsAction(const Transaction& transaction, const Inventory&) {
    return StartsWith(transaction, "tickets");
}

bool CheckForTournamentsTicketsPurchase(const Transaction& transaction, const Inventory&) {
    // The currency must come before the tickets; the amounts are not tested.
    return transaction.items.size() == 2 && IsCurrency(transaction.items[0]) && transaction.items[1].id == "tickets";
}

bool CheckForMatch3Consumption(const Transaction& transaction, const Inventory& inventory) {
    const int cost = InventoryServices::Get().GetLivesRules().energyRequiredToPlay;
    // The amount must equal the cost exactly, and the player must own that many. With a cost of 1,
    // a player with 0 lives is refused.
    return transaction.items.size() == 1 && StartsWith(transaction, "lives") && transaction.items[0].counter.gained == 0 &&
           transaction.items[0].counter.spent == cost && inventory.Get("lives").Count() >= cost;
}

// The lives won back at the end of a level: refused when the level took the last ones.
bool CheckForMatch3Success(const Transaction& transaction, const Inventory& inventory) {
    // With a cost of 1 already taken at the start, a player who had 5 lives now has 4 and may win
    // 1 back. One who had 1 now has 0, and 0 >= 1 fails.
    const int cost = InventoryServices::Get().GetLivesRules().energyRequiredToPlay;
    return transaction.items.size() == 1 && StartsWith(transaction, "lives") && transaction.items[0].counter.spent == 0 &&
           transaction.items[0].counter.gained <= cost && inventory.Get("lives").Count() >= cost;
}

struct RuleOfType {
    // Null for a type without a rule.
    Rule isAllowed;
    // FindBrokenRule hands out this view itself, so the text must outlive the call, as string
    // literals do. It must not be empty, because an empty result means that the transaction is
    // allowed.
    std::string_view demand;
};

RuleOfType GetRule(TransactionType type) {
    switch (type) {
    case TransactionType::CurrencyCurrency:
        return {CheckCurrencyExchange, "it must change coins for diamonds or diamonds for coins"};
    case TransactionType::ShopItem:
    case TransactionType::BuyBooster:
    case TransactionType::PurchaseInfiniteLives:
    case TransactionType::RecommendFreeCurrency:
    case TransactionType::ReshuffleDressRecommendationItem:
        return {CheckItemHasCurrency, "its first line must be coins or diamonds"};
    case TransactionType::BuyMoves:
    case TransactionType::TournamentBuyMoves:
        return {CheckBuyMoves, "its first line must be coins"};
    case TransactionType::ConsumeBooster:
        return {CheckConsumed, "it may only spend"};
    case TransactionType::IAP:
        return {CheckIAP, "it may only bring what was purchased"};
    case TransactionType::AdForMoves:
    case TransactionType::TournamentAdForMoves:
    case TransactionType::AdForRapidRecharge:
        return {CheckAdForItem, "adverts are not counted"};
    case TransactionType::BuyLife:
        return {CheckForBuyLife, "it must change lives for coins or diamonds, and only while there is room for lives"};
    case TransactionType::NaturalLife:
        return {CheckForNaturalLife, "it may only gain or only spend lives"};
    case TransactionType::Match3CompleteReward:
        return {CheckMatch3CompleteReward, "a level gives one star, one of each booster, coins and savings at most"};
    case TransactionType::SceneryChange:
        return {CheckSceneryChange, "it must spend stars"};
    case TransactionType::DailyReward:
    case TransactionType::DoubleDailyReward:
        return {CheckHasItemsGained, "its first line must gain something"};
    case TransactionType::TournamentTicketsRefresh:
    case TransactionType::UseTournamentTicket:
        return {CheckForTournamentsTicketsAction, "its first line must be tickets"};
    case TransactionType::TournamentTicketsPurchase:
        return {CheckForTournamentsTicketsPurchase, "it must change coins or diamonds for tickets"};
    case TransactionType::ConsumptionForMatch3:
        return {CheckForMatch3Consumption, "it must spend the lives that a level costs"};
    case TransactionType::Match3Success:
        return {CheckForMatch3Success, "it may win back the lives that a level costs, while there are so many left"};
    // A new TransactionType without a case above ends here and is allowed with no check at all.
    default:
        return {};
    }
}

} // namespace

std::string_view FindBrokenRule(const Transaction& transaction, const Inventory& inventory) {
    const RuleOfType rule = GetRule(transaction.type);
    // The test for null must come first, as types without a rule have no function to call.
    return !rule.isAllowed || rule.isAllowed(transaction, inventory) ? std::string_view() : rule.demand;
}

bool IsCounted(TransactionType type) {
    // Types without a rule have a null check, which differs from CheckAdForItem, so they are
    // counted.
    return GetRule(type).isAllowed != CheckAdForItem;
}

} // namespace game
