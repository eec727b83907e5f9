/*
 * Opens prize boxes. A box goes through its slots in order; each slot gathers what its options can
 * still give, draws one option by weight, or nothing, and lets that option's pool write into the
 * shared Transaction. Later slots look at that Transaction to avoid repeats, so the order of the
 * slots matters. If one slot has nothing to offer the whole attempt is dropped, and a box in
 * "Avoid" mode then tries again with duplicates allowed. Where duplicates are allowed, items the
 * player owns become currency at the very end.
 */
#include "rewards/gacha/GachaBoxes.h"

#include "fashion/CatalogueItem.h"
#include "ui/CurrencyDisplay.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace game {

using GachaOffline::CombinedType;
using GachaOffline::InventoryPool;
using GachaOffline::Player;
using GachaOffline::PurchaseState;
using GachaOffline::RandomAmount;
using GachaOffline::SummaryItemType;
using GachaOffline::SummaryItemTypeComplex;
using GachaOffline::SummaryMode;
using Tier = CatalogueItem::Tier;

namespace {

// The sorts of a kind that a box has given already, as bits.
class GivenSorts {
public:
    // The sort is a bit position in 32 bits, so it must lie between 0 and 31.
    void Add(int sort) { m_bits |= 1u << sort; }
    // Whether one more of that sort may come.
    bool Allow(int sort, const GachaSlot::Options& option) const {
        // The first flag concerns a sort that was given before, the second any other sort. With
        // sort 1 given the bits are 2: one more of sort 1 needs allowDuplicateOfSameSubType, while
        // sort 2 needs allowDuplicateOfDifferentSubType. Once sorts 1 and 2 are both in, either of
        // them needs both flags.
        const uint32_t bit = 1u << sort;
        return (option.allowDuplicateOfSameSubType || !(m_bits & bit)) &&
               (option.allowDuplicateOfDifferentSubType || !m_bits || m_bits == bit);
    }

private:
    uint32_t m_bits = 0;
};

bool IsCurrency(std::string_view id) {
    return id == CurrencyDisplay::CurrencyID(CurrencyType::Coins) || id == CurrencyDisplay::CurrencyID(CurrencyType::Diamonds) ||
           id == CurrencyDisplay::CurrencyID(CurrencyType::TournamentTickets);
}

SummaryItemTypeComplex MakeSummaryType(const Player& player, const CatalogueItem& item, SummaryItemType type) {
    // When the player's summary doesn't separate tiers, everything is put under Common, so that
    // items differing just in tier get the same summary type.
    return {type, player.SummarisesByTier() ? item.m_tier : Tier::Common};
}

SummaryItemType DetailedType(const CatalogueItem& item) {
    switch (item.m_itemType) {
    case ItemType::Hair:
        return SummaryItemType::Hair;
    case ItemType::Shoes:
        // Shoes that are neither heels nor trainers count as boots, and below, makeup that isn't
        // for the face counts as lips. A new sub type would land there unless it gets its own
        // case.
        return item.GetSubType() == ShoeType::Heels      ? SummaryItemType::Heels
               : item.GetSubType() == ShoeType::Trainers ? SummaryItemType::Trainers
                                                         : SummaryItemType::Boots;
    case ItemType::Makeup:
        return item.GetSubType() == MakeupType::Face ? SummaryItemType::FaceMakeup : SummaryItemType::LipsMakeup;
    case ItemType::Earrings:
        return SummaryItemType::Earrings;
    case ItemType::MasksGlasses:
        return SummaryItemType::MasksGlasses;
    case ItemType::Neck:
        return SummaryItemType::Neck;
    case ItemType::Wrist:
        return SummaryItemType::Wrist;
    case ItemType::HairColour:
        return SummaryItemType::HairColour;
    default:
        return SummaryItemType::Accessories;
    }
}
// The coarser grouping: shoes and makeup aren't split by sub type, and earrings, glasses, neck and
// wrist pieces fall together under Accessories.
SummaryItemType ShoesHairMakeupType(const CatalogueItem& item) {
    switch (item.m_itemType) {
    case ItemType::Hair:
        return SummaryItemType::Hair;
    case ItemType::Shoes:
        return SummaryItemType::GenericShoes;
    case ItemType::Makeup:
        return SummaryItemType::GenericMakeup;
    default:
        return SummaryItemType::Accessories;
    }
}

} // namespace

// Offers one line of currency, or an empty pool when it may not be given; PickItems then leaves
// this option out of the draw. The last parameter is ignored, as currency isn't a catalogue item.
InventoryPool GachaSlot::CurrencyOptions::ItemPool(const Player& player, const Transaction& transaction, bool) const {
    InventoryPool pool;
    const std::string_view id = CurrencyDisplay::CurrencyID(type);
    if (id.empty())
        throw std::invalid_argument("Invalid currency type");
    // One earlier currency that the flags forbid is enough to empty the pool. If coins were given
    // and this option is for diamonds, allowDuplicateOfDifferentSubType decides. Payment for
    // duplicates doesn't count here, because ConvertDuplicates runs after the last slot.
    for (const InventoryItem& given : transaction.items)
        if (IsCurrency(given.id) && !(given.id == id ? allowDuplicateOfSameSubType : allowDuplicateOfDifferentSubType))
            return pool;
    const auto add = [&](SummaryItemType summary) {
        pool.Add({.ID = id, .amount = RandomAmount(value), .CombinedType = {.ID = id}, .SummaryType = {summary}});
    };
    switch (type) {
    case CurrencyType::Coins:
        add(SummaryItemType::Coins);
        break;
    case CurrencyType::Diamonds:
        add(SummaryItemType::Diamonds);
        break;
    case CurrencyType::TournamentTickets:
        // A player who can't receive tickets gets an empty pool rather than an error, so the slot
        // can still draw from its other options.
        if (player.CanReceiveTournamentTickets())
            add(SummaryItemType::TournamentTickets);
        break;
    default:
        throw std::invalid_argument(fmt::format("Unsupported currency type '{}'", GetEnumName<CurrencyType>(type)));
    }
    return pool;
}

// Unlike currency, boosters are checked one by one: a forbidden one is skipped and the rest stay
// in the pool. Their weights matter inside this pool; the option's own weight is used earlier,
// when PickItems chooses between options.
InventoryPool GachaSlot::BoosterOptions::ItemPool(const Player&, const Transaction& transaction, bool) const {
    InventoryPool pool;
    const OffBoardBoosterInfo& boosters = OffBoardBoosterInfo::Instance();
    for (const BoosterOption& option : boosterOptions) {
        if (option.weight <= 0)
            continue;
        const OffBoardBoosterInfo::BoosterInfo* const booster = boosters.GetInfo(option.type);
        if (!booster)
            throw std::invalid_argument(fmt::format("There is no booster '{}'", GetEnumName<OffBoardBoosterType>(option.type)));
        const std::string_view id = booster->m_inventoryID;
        // Another line in the Transaction counts as a different sub type only if its ID is that of
        // a booster, so coins or clothes given before don't block anything here.
        if (std::ranges::any_of(transaction.items, [&](const InventoryItem& given) {
                return given.id == id ? !allowDuplicateOfSameSubType
                                      : !allowDuplicateOfDifferentSubType && boosters.GetInfo(given.id);
            }))
            continue;
        pool.Add({.ID = id,
                  .weight = option.weight,
                  .amount = RandomAmount(option.value),
                  .CombinedType = {.ID = id},
                  .SummaryType = {SummaryItemType::Boosters}});
    }
    return pool;
}

InventoryPool GachaSlot::AccessoryOptions::ItemPool(const Player& player, const Transaction& transaction,
                                                    bool noCatalogueDuplicates) const {
    InventoryPool pool;
    GivenSorts given;
    for (const InventoryItem& line : transaction.items) {
        // Currency and boosters may be in the Transaction as well. A line that isn't in the
        // catalogue, or is no accessory, leaves the given sorts unchanged.
        const CatalogueItem* const item = player.GetCatalogue().Find(line.id);
        if (const auto accessory = item ? item->GetGachaAccessoryType() : std::nullopt)
            given.Add(int(*accessory));
    }
    for (const AccessoryOption& option : accessoryOptions) {
        if (option.weight <= 0 || !given.Allow(int(option.type.value), *this))
            continue;
        // Remembers where this sort's items begin, so that ShareWeight below deals with them alone
        // and leaves the items of earlier sorts as they are.
        const size_t first = pool.GetItems().size();
        for (const CatalogueItem* const item : player.GetAccessories(option.type, tier, noCatalogueDuplicates)) {
            // An item that is already in this Transaction is skipped whatever the flags say: they
            // permit another item of the same sort, not the same item twice.
            if (!item->MatchesTags(tags) || transaction.Find(item->m_itemID))
                continue;
            // The player's ShoesHairMakeup mode goes first and wins even over
            // shouldUseAccessoryType. After that either the flag or the AccessoryType mode gives
            // the plain heading, and otherwise the detailed one is used.
            const SummaryItemType summary = player.GetSummaryMode() == SummaryMode::ShoesHairMakeup ? ShoesHairMakeupType(*item)
                                            : shouldUseAccessoryType || player.GetSummaryMode() == SummaryMode::AccessoryType
                                                ? SummaryItemType::Accessories
                                                : DetailedType(*item);
            // CombinedType takes the sort and tier of the option, so all items added in this inner
            // loop share it. The summary looks at the item's own tier instead.
            pool.Add({.ID = item->m_itemID,
                      .CombinedType = {.ID = {}, .kind = int(option.type.value), .tier = int(tier.value)},
                      .SummaryType = MakeSummaryType(player, *item, summary)});
        }
        pool.ShareWeight(first, option.weight);
    }
    return pool;
}

InventoryPool GachaSlot::OutfitOptions::ItemPool(const Player& player, const Transaction& transaction,
                                                 bool noCatalogueDuplicates) const {
    InventoryPool pool;
    GivenSorts given;
    for (const InventoryItem& line : transaction.items)
        if (const CatalogueItem* const item = player.GetCatalogue().Find(line.id, ItemType::Outfit))
            given.Add(int(item->m_danceType));
    for (const CatalogueItem* const item : player.GetOutfits(tier, noCatalogueDuplicates)) {
        // DanceType::Any lets every dance through, but repeats are still judged by the dance of
        // the outfit itself. With a ballroom-like sort already given, an Any option can thus lose
        // the outfits of that one dance and keep the others.
        if ((type != DanceType::Any && item->m_danceType != type) || !given.Allow(int(item->m_danceType), *this) ||
            !item->MatchesTags(tags) || transaction.Find(item->m_itemID))
            continue;
        pool.Add({.ID = item->m_itemID,
                  .CombinedType = {.ID = {}, .kind = int(item->m_danceType), .tier = int(tier.value)},
                  .SummaryType = MakeSummaryType(player, *item, SummaryItemType::Outfits)});
    }
    return pool;
}

// The pointers lead into the slot's own lists, so they hold only while those lists aren't changed.
// The order here also sets the number in PickItems' error message: after two currency options, the
// first booster option is number 2.
std::vector<const GachaSlot::Options*> GachaSlot::GetOptions() const {
    std::vector<const Options*> options;
    options.reserve(m_currencyOptions.size() + m_boosterOptions.size() + m_accessoryOptions.size() + m_outfitOptions.size());
    const auto add = [&](const auto& list) {
        for (const Options& option : list)
            options.push_back(&option);
    };
    add(m_currencyOptions);
    add(m_boosterOptions);
    add(m_accessoryOptions);
    add(m_outfitOptions);
    return options;
}

// False means that no option had anything to give, which makes the box fail. True also covers the
// draw of nothing, which leaves the Transaction as it was.
bool GachaSlot::PickItems(const Player& player, Transaction& transaction, bool noCatalogueDuplicates) const {
    struct Choice {
        float weight;
        InventoryPool pool;
    };
    std::vector<Choice> choices;
    float sum = 0;
    int index = 0;
    for (const Options* const option : GetOptions()) {
        // Written as a negation so that NaN is refused along with zero and negative weights.
        if (!(option->weight > 0))
            throw std::invalid_argument(fmt::format("Option {}: Invalid weight", index));
        ++index;
        InventoryPool pool = option->ItemPool(player, transaction, noCatalogueDuplicates);
        if (pool.IsEmpty())
            continue;
        // Only options with something in their pool add to the sum, so the chances of those left
        // out pass to the others in proportion.
        choices.push_back({option->weight, std::move(pool)});
        sum += option->weight;
    }
    if (choices.empty())
        return false;

    // The draw is shifted down so that the part below zero stands for nothing. With a nothing
    // weight of 1 and options of 2 and 3, a random 0.1 gives 6 * 0.1 - 1 = -0.4, so nothing; 0.4
    // gives 1.4, which the first option's 2 brings below zero; 0.6 gives 2.6, which leaves 0.6 and
    // takes the second.
    float value = (sum + m_nothingWeight) * GachaOffline::RandomFloat() - m_nothingWeight;
    if (value < 0)
        return true;
    size_t chosen = 0;
    // Stops at the last choice without testing it, so a remainder left by rounding still ends on a
    // valid index.
    for (; chosen + 1 < choices.size(); ++chosen) {
        value -= choices[chosen].weight;
        if (value < 0)
            break;
    }
    choices[chosen].pool.Select(transaction);
    return true;
}

bool GachaBox::NoCatalogueDuplicates(std::string_view mode) {
    // "Avoid" starts out as strict as "Never"; the difference is the second attempt in OpenBox. No
    // mode at all counts as "Never".
    if (mode.empty() || mode == "Never" || mode == "Avoid")
        return true;
    if (mode != "DontCare")
        throw std::invalid_argument(fmt::format("Unknown duplicate mode '{}'", mode));
    return false;
}

std::optional<Transaction> GachaBox::OpenBox(const Player& player, TransactionEnvironment environment) const {
    if (slots.empty())
        throw std::invalid_argument("No slots");
    const bool noCatalogueDuplicates = NoCatalogueDuplicates(duplicatemode);
    // The second attempt starts over with a fresh Transaction, so nothing drawn in the failed one
    // remains. In "Never" mode the caller gets an empty optional when the box can't be filled.
    auto transaction = OpenBox(player, environment, noCatalogueDuplicates);
    return transaction || duplicatemode != "Avoid" ? transaction : OpenBox(player, environment, false);
}

namespace {

// What the player has already turns into a part of its price.
void ConvertDuplicates(Transaction& transaction, const Player& player) {
    for (size_t i = 0; i < transaction.items.size(); ++i) {
        InventoryItem& line = transaction.items[i];
        const CatalogueItem* const item = player.GetCatalogue().Find(line.id);
        if (!item || player.CanReceiveItem(*item, true) != PurchaseState::Purchased)
            continue;
        // The currency is settled before the line is touched, since the exchange below overwrites
        // its ID. The item itself belongs to the catalogue and remains usable afterwards.
        const std::string_view currency = CurrencyDisplay::CurrencyID(item->m_currency);
        if (currency.empty())
            throw std::invalid_argument("Bad currency type");
        transaction.convertedFrom.resize(i);
        transaction.convertedFrom.push_back(std::exchange(line.id, std::string(currency)));
        // The product is made in 64 bits and the division drops the fraction: 30 percent of 250
        // gives 75, while 30 percent of 3 gives 0 and is raised to 1.
        line.counter.gained = std::max<int64_t>(1, int64_t(player.GetDuplicatePercentage()) * item->m_cost / 100);
    }
}

} // namespace

std::optional<Transaction> GachaBox::OpenBox(const Player& player, TransactionEnvironment environment,
                                             bool noCatalogueDuplicates) const {
    Transaction transaction(TransactionType::Gacha, environment);
    // All slots write to the same Transaction, and it is handed out only if each of them succeeds;
    // a box is never given in part.
    for (const GachaSlot& slot : slots)
        if (!slot.PickItems(player, transaction, noCatalogueDuplicates))
            return {};
    // In a strict attempt the pools were already asked to leave out what the player owns, so there
    // is nothing to convert.
    if (!noCatalogueDuplicates)
        ConvertDuplicates(transaction, player);
    return transaction;
}

// A box with many sorts of accessories just promises accessories.
void GachaBox::SetAccessoryType() {
    // Counts within one option, and only sorts that can be drawn. Four sorts with a weight are
    // enough, but two options with two sorts each are not.
    const auto hasManySorts = [](const GachaSlot::AccessoryOptions& option) {
        return std::ranges::count_if(option.accessoryOptions, [](const auto& each) { return each.weight > 0; }) > 3;
    };
    // One such option switches the heading for the accessory options of all slots, which keeps the
    // box's summary uniform. The flag is only ever set here, so one that was loaded as true stays
    // true.
    if (std::ranges::any_of(slots,
                            [&](const GachaSlot& slot) { return std::ranges::any_of(slot.m_accessoryOptions, hasManySorts); }))
        for (GachaSlot& slot : slots)
            for (GachaSlot::AccessoryOptions& option : slot.m_accessoryOptions)
                option.shouldUseAccessoryType = true;
}

// The name must match exactly, and the first of equal names wins. The pointer leads into
// gachaBoxes and holds until that list changes.
const GachaBox* GachaBoxes::Find(std::string_view name) const {
    const auto found = std::ranges::find(gachaBoxes, name, &GachaBox::name);
    return found == gachaBoxes.end() ? nullptr : &*found;
}

// These three fields are shared by the four kinds of option, which take them in through
// Base<Options>.
void GachaSlot::Options::Describe(engine::Describer<Options>& type) {
    type.Field<&Options::allowDuplicateOfDifferentSubType>("allowDuplicateOfDifferentSubType")
        .Field<&Options::allowDuplicateOfSameSubType>("allowDuplicateOfSameSubType")
        .Field<&Options::weight>("weight");
}
void GachaSlot::CurrencyOptions::Describe(engine::Describer<CurrencyOptions>& type) {
    type.Base<Options>().Field<&CurrencyOptions::type>("type").Field<&CurrencyOptions::value>("value");
}
// This weight is separate from the one in Options: it sets one booster against the others of the
// same option, not the option against its neighbours in the slot.
void GachaSlot::BoosterOptions::BoosterOption::Describe(engine::Describer<BoosterOption>& type) {
    type.Field<&BoosterOption::type>("type").Field<&BoosterOption::weight>("weight").Field<&BoosterOption::value>("value");
}
void GachaSlot::BoosterOptions::Describe(engine::Describer<BoosterOptions>& type) {
    type.Base<Options>().Field<&BoosterOptions::boosterOptions>("boosterOptions");
}
void GachaSlot::AccessoryOptions::AccessoryOption::Describe(engine::Describer<AccessoryOption>& type) {
    type.Field<&AccessoryOption::type>("type").Field<&AccessoryOption::weight>("weight");
}
void GachaSlot::AccessoryOptions::Describe(engine::Describer<AccessoryOptions>& type) {
    type.Base<Options>()
        .Field<&AccessoryOptions::tier>("tier")
        .Field<&AccessoryOptions::accessoryOptions>("accessoryOptions")
        .Field<&AccessoryOptions::tags>("tags")
        .Field<&AccessoryOptions::shouldUseAccessoryType>("shouldUseAccessoryType");
}
void GachaSlot::OutfitOptions::Describe(engine::Describer<OutfitOptions>& type) {
    type.Base<Options>().Field<&OutfitOptions::type>("type").Field<&OutfitOptions::tier>("tier").Field<&OutfitOptions::tags>(
        "tags");
}
void GachaSlot::Describe(engine::Describer<GachaSlot>& type) {
    type.Field<&GachaSlot::m_slotName>("m_slotName")
        .Field<&GachaSlot::m_nothingWeight>("m_nothingWeight")
        .Field<&GachaSlot::m_currencyOptions>("m_currencyOptions")
        .Field<&GachaSlot::m_boosterOptions>("m_boosterOptions")
        .Field<&GachaSlot::m_accessoryOptions>("m_accessoryOptions")
        .Field<&GachaSlot::m_outfitOptions>("m_outfitOptions");
}
void GachaBox::Describe(engine::Describer<GachaBox>& type) {
    type.Field<&GachaBox::name>("name")
        .Field<&GachaBox::duplicatemode>("duplicatemode")
        .Field<&GachaBox::slots>("slots")
        .AfterLoad<&GachaBox::SetAccessoryType>();
}
void GachaBoxes::Describe(engine::Describer<GachaBoxes>& type) {
    type.Field<&GachaBoxes::gachaBoxes>("gachaBoxes");
}

} // namespace game
