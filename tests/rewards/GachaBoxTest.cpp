/*
 * Checks prize boxes as plain data, without loading a scene: a box is read from JSON, opened for a
 * made-up player with scripted random draws, and the resulting transaction is compared as a short
 * text. The fixture's Open joins these steps, so several tests are tables of slots and the lines
 * expected from them. The later tests leave the opening aside and look at random amounts along a
 * curve, at the summary of what a box promises, and at the arithmetic by which such summaries are
 * joined.
 */
#include "RewardsTest.h"
#include "rewards/gacha/GachaBoxes.h"
#include "rewards/gacha/GachaSim.h"

#include <fmt/format.h>
#include <set>

namespace game {

namespace {

using namespace GachaOffline;
using test::Draws;
using testing::ElementsAre;

// Owns what the test says; everything is unlocked.
class Somebody final : public Player {
public:
    // The catalogue is kept by reference, so it must outlive the player. The fixture's member
    // does, even for the temporary players made inside one expression.
    explicit Somebody(const CatalogueData& catalogue, std::set<std::string> owned = {},
                      SummaryMode mode = SummaryMode::Detailed) :
        m_catalogue(catalogue),
        m_owned(std::move(owned)), m_mode(mode) {}
    const CatalogueData& GetCatalogue() const override { return m_catalogue; }
    // Ownership counts only when the caller asks for it; without checkOwnership even an owned item
    // is available.
    PurchaseState CanReceiveItem(const CatalogueItem& item, bool checkOwnership) const override {
        return checkOwnership && m_owned.contains(item.m_itemID) ? PurchaseState::Purchased : PurchaseState::Available;
    }
    // This is why a slot of tournament tickets has nothing to offer in these tests, whatever its
    // flags say.
    bool CanReceiveTournamentTickets() const override { return false; }
    SummaryMode GetSummaryMode() const override { return m_mode; }
    // An owned item is worth a quarter of its cost: the Gown for 200 becomes 50 coins.
    int GetDuplicatePercentage() const override { return 25; }

private:
    const CatalogueData& m_catalogue;
    std::set<std::string> m_owned;
    SummaryMode m_mode;
};

class GachaBoxes : public test::Rewards {
protected:
    // The items differ just where the tests need it. Gown answers to Waltz and Skirt to Tango,
    // Crown is the one Legendary piece and carries the tag gold, and Heels and Boots give the
    // shoes a second item to fall back on.
    const CatalogueData catalogue = Read<CatalogueData>(R"({
        "m_outfit": [{"m_itemID": "Gown", "m_itemType": 1, "m_cost": 200, "m_danceType": 5}, {"m_itemID": "Skirt", "m_itemType": 1, "m_cost": 3, "m_danceType": 2},
                     {"m_itemID": "Crown", "m_itemType": 1, "m_cost": 900, "m_danceType": 2, "m_tier": 2, "m_tags": ["gold"]}, {"m_itemID": "Free", "m_itemType": 1}],
        "m_shoes": [{"m_itemID": "Heels", "m_itemType": 3, "m_cost": 50}, {"m_itemID": "Boots", "m_itemType": 3, "m_cost": 50, "m_subType": 2}],
        "m_neck": [{"m_itemID": "Pearls", "m_itemType": 7, "m_cost": 40}]})");

    // "" for nothing at all, else "coins 5, Gown 1"
    static std::string Describe(const std::optional<Transaction>& transaction) {
        // No transaction and a transaction without lines are different results. A slot that drew
        // its nothing weight gives the second, which reads as an empty text.
        if (!transaction)
            return "none";
        std::string text;
        for (const InventoryItem& line : transaction->items)
            text += fmt::format("{}{} {}", text.empty() ? "" : ", ", line.id, line.counter.gained);
        return text;
    }
    // The slots are pasted into a JSON array, so several of them are passed as one text with
    // commas between. Reading and opening both happen in here, and an exception from either
    // reaches the test.
    std::string Open(std::string_view slots, std::string_view mode = "", const std::set<std::string>& owned = {}) const {
        const auto box = Read<GachaBox>(fmt::format(R"({{"name": "b", "duplicatemode": "{}", "slots": [{}]}})", mode, slots));
        return Describe(box.OpenBox(Somebody(catalogue, owned), TransactionEnvironment::Challenge));
    }
};

constexpr std::string_view kCoins = R"({"m_currencyOptions": [{"value": 5}]})";
constexpr std::string_view kOutfits = R"({"m_outfitOptions": [{}]})";

TEST_F(GachaBoxes, SlotsChooseByWeight) {
    // The weights add up to 150: nothing takes 0 to 50, coins up to 80, diamonds up to 100 and the
    // necklace the rest. A draw of 0.33 lands at 49.5 and gives nothing, 0.34 lands at 51 and
    // gives coins; 0.53 and 0.54 lie on either side of 80 in the same way.
    const std::string slot =
        R"({"m_nothingWeight": 50, "m_currencyOptions": [{"type": "Coins", "weight": 30, "value": 1}, {"type": "diamonds", "weight": 20, "value": 1}],
                               "m_accessoryOptions": [{"weight": 50, "accessoryOptions": [{"type": "Neck"}]}]})";
    const std::pair<double, const char*> cases[] = {{0.0, ""},          {0.33, ""},           {0.34, "coins 1"},
                                                    {0.53, "coins 1"},  {0.54, "diamonds 1"}, {0.66, "diamonds 1"},
                                                    {0.67, "Pearls 1"}, {0.999, "Pearls 1"}};
    for (const auto& [part, expected] : cases) {
        // The first draw picks the option. The 0.5 after it cannot change the outcome, as each
        // option here has a single possible result.
        const Draws draws({part, 0.5});
        EXPECT_EQ(Open(slot), expected) << part;
    }
}

// The second slot is checked against what the first has given, and it is the second slot's own
// flag that permits a repeat. If it has nothing left to give, the whole box yields no transaction,
// not just the first prize.
TEST_F(GachaBoxes, GiveNothingTwiceUnlessTheyMay) {
    struct Case {
        std::string first, second;
        const char* expected;
    };
    // The three opening braces in a row are an escaped brace and then the placeholder, so the
    // flags must bring their own trailing comma.
    const auto shoes = [](const char* flags) {
        return fmt::format(R"({{"m_accessoryOptions": [{{{}"accessoryOptions": [{{"type": "Shoes"}}]}}]}})", flags);
    };
    // The two flags do not stand in for each other: diamonds after coins are another subtype, so
    // the flag for the same subtype does not help them. For accessories the subtype is the kind,
    // which makes Boots after Heels the same one in spite of the m_subType of Boots. For outfits
    // it is the dance.
    const Case cases[] = {
        {std::string(kCoins), std::string(kCoins), "none"},
        {std::string(kCoins), R"({"m_currencyOptions": [{"value": 7, "allowDuplicateOfSameSubType": true}]})",
         "coins 5, coins 7"},
        {std::string(kCoins), R"({"m_currencyOptions": [{"type": "Diamonds", "value": 7, "allowDuplicateOfSameSubType": true}]})",
         "none"},
        {std::string(kCoins),
         R"({"m_currencyOptions": [{"type": "TournamentTickets", "value": 7, "allowDuplicateOfDifferentSubType": true}]})",
         "none"},
        {shoes(""), shoes(""), "none"},
        {shoes(""), shoes(R"("allowDuplicateOfSameSubType": true, )"), "Heels 1, Boots 1"},
        {shoes(""), R"({"m_accessoryOptions": [{"accessoryOptions": [{"type": "Neck"}]}]})", "none"},
        {shoes(""),
         R"({"m_accessoryOptions": [{"allowDuplicateOfDifferentSubType": true, "accessoryOptions": [{"type": "Neck"}]}]})",
         "Heels 1, Pearls 1"},
        {R"({"m_outfitOptions": [{"type": "Waltz"}]})", R"({"m_outfitOptions": [{"type": "Tango"}]})", "none"},
        {R"({"m_outfitOptions": [{"type": "Waltz"}]})",
         R"({"m_outfitOptions": [{"type": "Tango", "allowDuplicateOfDifferentSubType": true}]})", "Gown 1, Skirt 1"},
        {R"({"m_outfitOptions": [{"tier": "Legendary", "tags": ["gold"]}]})",
         R"({"m_outfitOptions": [{"tier": "Legendary", "tags": ["red"]}]})", "none"},
    };
    // A draw of zero takes the first candidate that is left, hence Heels before Boots: the flag
    // permits a second pair of shoes, not the same item again.
    const Draws draws({0.0});
    for (const Case& each : cases)
        EXPECT_EQ(Open(each.first + "," + each.second), each.expected) << each.first << each.second;
}

TEST_F(GachaBoxes, TurnWhatThePlayerHasIntoCurrency) {
    const Draws draws({0.0});
    // Crown and Free are not owned, yet Never finds nothing below. An outfit option without a tier
    // or type therefore does not reach them.
    const std::set<std::string> all{"Gown", "Skirt"};
    EXPECT_EQ(Open(kOutfits, "Never", {"Gown"}), "Skirt 1");
    EXPECT_EQ(Open(kOutfits, "Never", all), "none");
    EXPECT_EQ(Open(kOutfits, "DontCare", all), "coins 50");
    // A quarter of the Skirt's 3 coins is 0.75, which is raised to 1.
    EXPECT_EQ(Open(R"({"m_outfitOptions": [{"type": "Tango"}]})", "DontCare", all), "coins 1") << "never less than one";
    // With everything owned, Avoid converts where Never gives up. The coins that replace the Gown
    // do not clash with the coins of the first slot, although no flag permits a repeat.
    EXPECT_EQ(Open(std::string(kCoins) + "," + std::string(kOutfits), "Avoid", all), "coins 5, coins 50");

    const auto box = Read<GachaBox>(fmt::format(R"({{"duplicatemode": "DontCare", "slots": [{}, {}]}})", kCoins, kOutfits));
    // The list runs parallel to the items: an empty entry for the plain coins, then the item that
    // the second line of coins stands for.
    EXPECT_THAT(box.OpenBox(Somebody(catalogue, all), TransactionEnvironment::Shop)->convertedFrom, ElementsAre("", "Gown"));
}

// The throw may come from reading or from opening, since Open does both. Covered are a box without
// slots, a mode in the wrong case, a weight of zero, unknown kinds of currency and booster, and a
// curve without keys.
TEST_F(GachaBoxes, AreRefusedWhenTheyAreWrittenWrongly) {
    EXPECT_THROW(Open(""), std::invalid_argument);
    EXPECT_THROW(Open(kCoins, "avoid"), std::invalid_argument);
    EXPECT_THROW(Open(R"({"m_currencyOptions": [{"weight": 0}]})"), std::invalid_argument);
    EXPECT_THROW(Open(R"({"m_currencyOptions": [{"type": "Gacha"}]})"), std::invalid_argument);
    EXPECT_THROW(Open(R"({"m_boosterOptions": [{"boosterOptions": [{"type": "Shuffle"}]}]})"), std::invalid_argument);
    EXPECT_THROW(Open(R"({"m_currencyOptions": [{"value": {"keys": []}}]})"), std::invalid_argument);
    // A slot that holds nothing but the nothing weight is no mistake. It just leaves the box
    // without a transaction.
    EXPECT_EQ(Open(R"({"m_nothingWeight": 100})"), "none");
}

TEST_F(GachaBoxes, AmountsFollowTheirCurve) {
    struct Case {
        const char* curve;
        double part;
        int64_t picked, min, max;
    };
    // Amounts are rounded to the nearest whole number, halves upwards, and then raised to at least
    // 1: 1.49 gives 1, 1.5 gives 2, and the curve from -3 to 0.4 gives 1 throughout. In the last
    // case both keys are 2, but the tangents lift the curve to about 8.16 near 0.42, so bounds
    // taken from the keys alone would be wrong. At 0.1 it stands at 4.736, which gives 5.
    const Case cases[] = {
        {"[[0, 1], [1, 100]]", 0, 1, 1, 100},
        {"[[0, 1], [1, 100]]", 1, 100, 1, 100},
        {"[[0, -3], [1, 0.4]]", 1, 1, 1, 1},
        {"[[0, 1.49], [1, 2.5]]", 0, 1, 1, 3},
        {"[[0, 1.5], [1, 2.5]]", 0, 2, 2, 3},
        // The top lies between the keys
        {R"({"keys": [{"time": 0, "value": 2, "outTangent": 32}, {"time": 1, "value": 2, "inTangent": -16}]})", 0.1, 5, 2, 8},
    };
    for (const Case& each : cases) {
        const auto curve = Read<engine::AnimationCurve>(each.curve);
        const Draws draws({each.part});
        EXPECT_EQ(RandomAmount(curve).Pick(), each.picked) << each.curve;
        EXPECT_EQ(RandomAmount(curve).Bounds(), (AmountBounds{each.min, each.max})) << each.curve;
    }
    // A plain number is an amount without chance, so its bounds meet.
    EXPECT_EQ(RandomAmount(5).Pick(), 5);
    EXPECT_EQ(RandomAmount(5).Bounds(), (AmountBounds{5, 5}));
}

TEST_F(GachaBoxes, PromiseWhatTheyHold) {
    struct Case {
        std::string slots;
        SummaryMode mode;
        const char* expected; // type, tier, guaranteed range, possible range
    };
    const std::string coins = R"({"m_currencyOptions": [{"value": [[0, 10], [1, 50]]}]})";
    // This slot may stay empty. Added to the coins from 10 to 50 it leaves the lower bound alone
    // and lifts the upper one to 52.
    const std::string perhaps =
        R"({"m_nothingWeight": 1, "m_currencyOptions": [{"allowDuplicateOfSameSubType": true, "value": 2}]})";
    const std::string outfits = R"({"m_outfitOptions": [{"tier": "Common"}, {"tier": "Legendary"}]})";
    const std::string shoesOrCoins =
        R"({"m_currencyOptions": [{"value": 3}], "m_accessoryOptions": [{"accessoryOptions": [{"type": "Shoes"}]}]})";
    // What comes in any case is counted as guaranteed, what depends on the draw as possible. The
    // mode decides how finely alternatives are told apart: shoes or coins are three possible lines
    // in detail, two by accessory type, and a single guaranteed line from 1 to 3 when they become
    // one generic item.
    const Case cases[] = {
        {coins, SummaryMode::Detailed, "Coins Common 10-50 0-0"},
        {coins, SummaryMode::ShoesHairMakeup, "Coins Common 10-50 0-0"},
        {coins + "," + perhaps, SummaryMode::Detailed, "Coins Common 10-52 0-0"},
        {outfits, SummaryMode::Detailed, "Outfits Common 0-0 1-1, Outfits Legendary 0-0 1-1"},
        {outfits, SummaryMode::ShoesHairMakeup, "Outfits Common 0-0 1-1, Outfits Legendary 0-0 1-1"},
        {shoesOrCoins, SummaryMode::Detailed, "Coins Common 0-0 3-3, Heels Common 0-0 1-1, Boots Common 0-0 1-1"},
        {shoesOrCoins, SummaryMode::AccessoryType, "Coins Common 0-0 3-3, Accessories Common 0-0 1-1"},
        {shoesOrCoins, SummaryMode::ShoesHairMakeup, "GenericItem Common 1-3 0-0"},
    };
    for (const Case& each : cases) {
        const auto box = Read<GachaBox>(fmt::format(R"({{"slots": [{}]}})", each.slots));
        std::string text;
        for (const GachaSummaryItem& line : MakeSummaryItems(GachaSim::GetSummary(box, Somebody(catalogue, {}, each.mode))))
            text += fmt::format("{}{} {} {}-{} {}-{}", text.empty() ? "" : ", ", GetEnumName(line.Type), GetEnumName(line.Tier),
                                line.GuaranteedMin, line.GuaranteedMax, line.PotentialMin, line.PotentialMax);
        EXPECT_EQ(text, each.expected) << each.slots;
    }

    const auto empty = Read<GachaBox>(fmt::format(R"({{"slots": [{}]}})", perhaps));
    // A box that can turn out empty has no summary to promise, though it still counts as available
    // further down.
    EXPECT_THROW(GachaSim::GetSummary(empty, Somebody(catalogue)), std::invalid_argument) << "it may be empty";
    // The same slot is written twice. The flag permits a second waltz outfit, but the Gown is the
    // only one and cannot come twice, so the box cannot be filled; its summary is empty instead of
    // an exception.
    const auto used = Read<GachaBox>(fmt::format(
        R"({{"slots": [{0}, {0}]}})", R"({"m_outfitOptions": [{"type": "Waltz", "allowDuplicateOfSameSubType": true}]})"));
    EXPECT_FALSE(GachaSim::IsGachaAvailable(used, Somebody(catalogue))) << "there is one waltz gown only";
    EXPECT_TRUE(GachaSim::GetSummary(used, Somebody(catalogue)).empty());
    EXPECT_TRUE(GachaSim::IsGachaAvailable(empty, Somebody(catalogue)));
}

TEST_F(GachaBoxes, SummariesAddUp) {
    // The item stands for a sure amount: both ranges are the same and the last pair is zero.
    const auto item = [](int64_t min, int64_t max) { return SummaryItem{{SummaryItemType::Coins}, min, max, min, max, 0, 0}; };
    EXPECT_EQ(SummaryItem::And(item(10, 10), item(5, 5)), item(15, 15));
    // Either of two amounts spans from the lower minimum to the higher maximum, 1 to 100. The two
    // later maxima, 6 and 94, add up to that 100 again.
    EXPECT_EQ(SummaryItem::Or(item(1, 100), item(5, 10)), (SummaryItem{{SummaryItemType::Coins}, 1, 100, 1, 6, 1, 94}));
    // An empty summary changes nothing, so it can be the start when alternatives are joined one
    // after another.
    EXPECT_EQ(SummaryItem::Or({}, item(1, 2)), item(1, 2));
    // Amounts of different kinds have no common sum.
    EXPECT_THROW(SummaryItem::And(item(1, 1), {{SummaryItemType::Diamonds}}), std::logic_error);
}

} // namespace

} // namespace game
