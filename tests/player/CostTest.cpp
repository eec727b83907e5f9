/*
 * Checks the arithmetic of prices: sums over coins, diamonds and a store product, the label for a
 * price in one currency, and costs that are kept once worked out. Labels of products depend on a
 * store set as a service, which the test puts in place and takes away again.
 */
#include "player/Cost.h"
#include "player/InventoryServices.h"

#include <gtest/gtest.h>

using game::Cost;
using game::CurrencyType;

namespace {

TEST(CostTest, PricesAddUp) {
    EXPECT_TRUE(Cost().IsFree());
    // Free means that nothing is set, not that nothing is to be paid: -5 coins are not free.
    EXPECT_FALSE((Cost{-5, 0, ""}).IsFree());
    EXPECT_EQ(Cost::Sum(std::vector<Cost>{{100, 0, ""}, {0, 20, ""}, {50, 0, ""}}), (Cost{150, 20, ""}));
    EXPECT_EQ(Cost::Sum(std::vector<Cost>{{0, 0, "p1"}, {10, 0, ""}}), (Cost{10, 0, "p1"}));
    EXPECT_EQ(Cost::Sum(std::vector<Cost>{{10, 0, ""}, {0, 0, "p1"}}), (Cost{10, 0, "p1"}));
    // A sum has room for one product, whichever side it comes from. Two different ones can't be
    // joined and throw.
    EXPECT_THROW(Cost::Sum(std::vector<Cost>{{0, 0, "p1"}, {0, 0, "p2"}}), std::invalid_argument);
}

TEST(CostTest, LabelsShowOneCurrency) {
    struct Store final : game::InventoryServices {
        std::optional<game::StoreProduct> LookupIAPProduct(std::string_view id) override {
            // The second value is the price in millionths: 2'990'000 is 2.99.
            return id == "p1" ? std::optional(game::StoreProduct{"2,99 €", 2'990'000}) : std::nullopt;
        }
    } store;
    game::InventoryServices::Set(&store);
    struct Case {
        Cost cost;
        bool freeIsVideoAd;
        CurrencyType type;
        std::string text;
        int64_t amount;
    };
    // Amounts are in millionths for coins and diamonds too, so 250 coins give 250'000'000. A price
    // of nothing reads as an advertisement or as free, depending on the flag. The store doesn't
    // know p2, so its label falls back to a plain word and its amount to 0.
    const Case cases[] = {
        {{250, 0, ""}, false, CurrencyType::Coins, "250", 250'000'000},
        {{0, 20, ""}, true, CurrencyType::Diamonds, "20", 20'000'000},
        {{0, 0, ""}, true, CurrencyType::Real, "<WATCH_AD_BUTTON>", 0},
        {{0, 0, ""}, false, CurrencyType::Real, "<FREE>", 0},
        {{0, 0, "p1"}, false, CurrencyType::Real, "2,99 €", 2'990'000},
        {{0, 0, "p2"}, false, CurrencyType::Real, "<BUY>", 0},
    };
    for (const Case& each : cases) {
        const game::SingleTypeCost shown = each.cost.ToSingleType(each.freeIsVideoAd);
        EXPECT_EQ(shown.type, each.type);
        EXPECT_EQ(shown.text, each.text);
        EXPECT_EQ(shown.amount, each.amount);
    }
    // Coins and diamonds together don't fit on one label.
    EXPECT_THROW((Cost{150, 20, ""}).ToSingleType(false), std::invalid_argument);
    game::InventoryServices::Set(nullptr);
}

TEST(CostTest, IsWorkedOutOnce) {
    int price = 5;
    // Reads the price by reference, so a second calculation would notice the change to 7. The
    // bundle holds the same offer twice, 5 + 5 = 10, and the offer still says 5 afterwards.
    const game::CostUtil offer([&] { return Cost{price, 0, ""}; });
    const game::CostUtil2<const game::ICostable*> bundle({&offer, &offer});
    EXPECT_EQ(bundle.GetCost().Coins, 10);
    price = 7;
    EXPECT_EQ(offer.GetCost().Coins, 5);
}

} // namespace
