// Changes of the player's possessions.
//
//     Transaction transaction(TransactionType::ShopItem, TransactionEnvironment::Wardrobe);
//     transaction.items.emplace_back("coins", 0, price);
//     transaction.items.emplace_back(dress, 1);
//     if (profile.Inventory.ApplyTransaction(transaction)) ...
#pragma once
#include "player/GachaChest.h"
#include "player/SavedChoices.h"
#include "player/SavedLevelScores.h"
#include "player/TransactionEnvironment.h"
#include "player/TransactionType.h"

#include <optional>
#include <vector>

namespace game {

namespace rest {
struct InventoryTransactionInput;
}

// All that ever happened to the amount of one item.
struct InventoryCounter {
    static void Describe(engine::Describer<InventoryCounter>& type);

    int64_t gained = 0;
    int64_t spent = 0;
    int64_t purchased = 0; // the part of what was gained that real money paid for

    // What the player has now. Sums beyond 64 bits wrap around.
    int64_t Count() const { return int64_t(uint64_t(gained) - uint64_t(spent)); }
    InventoryCounter& operator+=(const InventoryCounter& other);
    InventoryCounter& operator-=(const InventoryCounter& other);
    bool operator==(const InventoryCounter&) const = default;
};

// A line of a transaction.
struct InventoryItem {
    InventoryItem() = default;
    InventoryItem(std::string_view itemId, int64_t gained, int64_t spent = 0, int64_t purchased = 0) :
        id(itemId), counter{gained, spent, purchased} {}
    InventoryItem(std::string_view itemId, int64_t gained, std::string_view rewardType) :
        id(itemId), diaryRewardType(rewardType), counter{gained} {}

    std::string id;
    std::string diaryRewardType; // of a reward of the diary
    InventoryCounter counter;
};

struct Transaction {
    struct Analytics {
        TransactionEnvironment currentEnvironment = TransactionEnvironment::Unknown;
    };

    static void Describe(engine::Describer<Transaction>& type);

    Transaction(TransactionType transactionType, TransactionEnvironment environment) :
        type(transactionType), AnalyticsInfo{environment} {}
    // One that the backend made. None, and a line in the log, when it names a kind, rarity or state that this game doesn't know.
    static std::optional<Transaction> FromBackend(const rest::InventoryTransactionInput& input,
                                                  TransactionEnvironment environment);

    // True when nothing would change.
    bool IsEmpty() const;
    // The first line of that item, or none.
    const InventoryItem* Find(std::string_view itemId) const;

    TransactionType type;
    std::string id; // set by who wants to recognise the transaction later; the log gives an id to the others
    std::string shopOfferInstanceID;
    std::vector<InventoryItem> items;
    std::vector<GachaChest> chests;
    std::vector<PlayerScenery> scenery;
    std::optional<SavedLevelScores::LevelScoreWithIDAndMetadata> levelScore;
    int32_t spinnerSegment = 0;
    // For each line the id of the reward that it replaces because the player had that already, else empty.
    std::vector<std::string> convertedFrom;
    std::string diaryDate;
    std::string diaryDay; // chapter and day: "3-2"
    std::string diaryTask;
    std::string diaryRewardType;
    std::string diaryVersion;
    bool didWatchAd = false; // an advert doubled the reward
    std::string tournamentID;
    Analytics AnalyticsInfo;
};

} // namespace game
