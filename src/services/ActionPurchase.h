// Things that a player buys in passing: moves, boosters, lives, tickets.
#pragma once
#include "player/CurrencyType.h"
#include "player/PurchaseResult.h"
#include "player/TransactionEnvironment.h"
#include "services/AdPlacementType.h"

#include <string>

namespace game {

class Popup;

// Purchases carry the names as their ids.
enum class ActionPurchaseType : int32_t {
    None,
    SkipChestTime,
    AddMoreMoves,
    PurchaseSingleBooster,
    PurchaseRowBooster,
    PurchaseColumnBooster,
    PurchaseShuffleBooster,
    RefillLife,
    RapidRecharge,
    InfiniteLives,
    PurchaseTournamentTickets,
    PurchasePartyPopperBooster,
    PurchasePartyUmbreallaBooster, // spelled so in the data
    PurchaseSquareBombBooster,
    PurchaseColourBombBooster,
    PurchaseCornerStripeBooster,
    PurchaseDoubleUmbrellaBooster,
    ReshuffleDressRecommendationItem,
};

struct ActionPurchase {
    ActionPurchaseType type = ActionPurchaseType::None;
    int cost = 0; // 0: only for an advert
    CurrencyType currency = CurrencyType::Coins;
    TransactionEnvironment environment = TransactionEnvironment::Unknown;
    AdPlacementType advert = AdPlacementType::None; // with it the player may watch an advert instead
    std::string tournamentID{};
    PurchaseCallback whenDone{};               // after the purchase was applied
    engine::Delegate<Popup*> interruptClose{}; // gets the popup of a successful purchase instead of its closing
};

} // namespace game

template <>
struct engine::EnumerationNames<game::ActionPurchaseType> {
    static constexpr EnumerationValue values[] = {
        {"None", 0},
        {"SkipChestTime", 1},
        {"AddMoreMoves", 2},
        {"PurchaseSingleBooster", 3},
        {"PurchaseRowBooster", 4},
        {"PurchaseColumnBooster", 5},
        {"PurchaseShuffleBooster", 6},
        {"RefillLife", 7},
        {"RapidRecharge", 8},
        {"InfiniteLives", 9},
        {"PurchaseTournamentTickets", 10},
        {"PurchasePartyPopperBooster", 11},
        {"PurchasePartyUmbreallaBooster", 12},
        {"PurchaseSquareBombBooster", 13},
        {"PurchaseColourBombBooster", 14},
        {"PurchaseCornerStripeBooster", 15},
        {"PurchaseDoubleUmbrellaBooster", 16},
        {"ReshuffleDressRecommendationItem", 17},
    };
};
