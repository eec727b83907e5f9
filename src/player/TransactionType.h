// What a transaction is about. Each kind has its own rule of what is allowed.
#pragma once
#include "engine/core/Type.h"

#include <cstdint>

namespace game {

// Saved logs and the backend name the members: names and order are for good.
enum class TransactionType : int32_t {
    DevCheat,
    CurrencyCurrency,
    CurencyBundle, // spelled so in logs
    ShopItem,
    BuyMoves,
    ChestSkip,
    BuyBooster,
    ConsumeBooster,
    IAP,
    AdForMoves,
    Gacha,
    BuyLife,
    NaturalLife,
    Match3CompleteReward,
    SceneryChange,
    DiaryReward,
    TournamentMatch3Reward,
    TournamentCompleteReward,
    TournamentSkipCooldown,
    TournamentRefund,
    TournamentBuyMoves,
    TournamentAdForMoves,
    DiaryRefund,
    DailyReward,
    AdForLife,
    DanceXP,
    AppUpgrade,
    InitialInventory,
    DoubleGachaAd,
    AdForRapidRecharge,
    PurchaseInfiniteLives,
    RecommendFreeCurrency,
    DoubleDailyReward,
    GachaSpinner,
    StarLevelMilestoneReward,
    DoubleSpinnerAd,
    Spinner,
    TournamentTicketsRefresh,
    TournamentTicketsPurchase,
    UseTournamentTicket,
    Challenge,
    BuyMovesAfterPass,
    AdForMovesAfterPass,
    ConsumptionForMatch3,
    RespinRemoval,
    LivesOverflow,
    ReshuffleDressRecommendationItem,
    AdReshuffleDressRecommendationItem,
    Match3Success,
};

} // namespace game

template <>
struct engine::EnumerationNames<game::TransactionType> {
    static const EnumerationValue values[size_t(game::TransactionType::Match3Success) + 1];
};
