// What the player's inventory asks of the rest of the game.
#pragma once
#include "framework/Service.h"
#include "player/TransactionEnvironment.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace game {

// The designers' rules for lives.
struct LivesRules {
    bool useLifeSystem = true; // else energy
    int startMaxLives = 5;
    int energyRequiredToPlay = 1;
};

// Where the player is in the diary.
struct DiaryPosition {
    std::string chapter;
    int day = 0;
    int completedLevelsInChapter = 0;
};

// A product of the store as players of this country see it.
struct StoreProduct {
    std::string localisedPriceText;
    int64_t localisedPrice = 0; // in millionths
    std::string currency{};     // "EUR"
};

// What analytics hears of a transaction.
struct EconomyEvent {
    struct Product {
        std::string name;
        std::string_view kind;
        int64_t amount;
        bool isCurrency;

        bool operator==(const Product&) const = default;
    };
    using Value = std::variant<std::string, int32_t>;

    std::string transactionName;
    std::string_view transactionType = "PURCHASE";
    std::string transactionId;
    std::string productId; // empty for none
    std::vector<Product> received;
    std::vector<Product> spent;
    std::vector<std::pair<std::string_view, Value>> parameters;
};

// By itself the inventory knows no diary, no store and no analytics. The start of the game fills in the rest.
class InventoryServices : public Service<InventoryServices> {
public:
    virtual LivesRules GetLivesRules() { return {}; }
    virtual std::optional<DiaryPosition> GetDiaryPosition() { return {}; }
    // None for a product that the store doesn't know.
    virtual std::optional<StoreProduct> LookupIAPProduct(std::string_view /*id*/) { return {}; }
    virtual void RecordEconomyEvent(const EconomyEvent& /*event*/) {}
};

} // namespace game
