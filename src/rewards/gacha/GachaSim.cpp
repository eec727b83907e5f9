/*
 * Works out what a box can give by walking depth-first through its slots, with one reward, or
 * nothing, for each. Walk keeps what was given on the way in a transaction, asks every option for
 * its pool with that in mind, and hands a finished path to a builder. RewardSets lets one id stand
 * for those that are alike, which keeps the number of paths small. The builders join things that
 * come together with And and alternatives with Or, by kind or slot by slot. Finish is called after
 * the whole walk; without a builder, the same walk only tells availability.
 */
#include "rewards/gacha/GachaSim.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>
#include <stdexcept>

namespace game::GachaOffline {

namespace {

constexpr size_t kTiers = 3;

// Zero stands for "no such part" and not for a small amount, so it must not win: 0 and 3 give 3,
// while 2 and 3 give 2.
int64_t MinNonZero(int64_t a, int64_t b) {
    return a == 0 ? b : b == 0 ? a : std::min(a, b);
}

void CheckTypes(const SummaryItem& a, const SummaryItem& b) {
    if (a.Type != b.Type)
        throw std::logic_error("Conflicting summary item types");
}

// Moves a part of what is certain to what is possible.
void LowerGuarantee(SummaryItem& item, int64_t amount) {
    item.GuaranteedMin -= amount;
    item.GuaranteedMax -= amount;
    item.PotentialMin += amount;
    item.PotentialMax += amount;
}
void LowerGuaranteedMax(SummaryItem& item, int64_t amount) {
    item.GuaranteedMax -= amount;
    item.PotentialMax += amount;
    if (item.PotentialMin == 0 && item.PotentialMax > 0)
        item.PotentialMin = 1;
}

SummaryItem Relabel(SummaryItem item, CatalogueItem::Tier tier) {
    item.Type = {SummaryItemType::GenericItem, tier};
    return item;
}

// A type that is new to the summary gets an empty entry first, and And with an empty one returns
// the item unchanged.
void AddTo(Summary& summary, const SummaryItem& item) {
    SummaryItem& entry = summary[item.Type];
    entry = SummaryItem::And(item, entry);
}
// Where something is certain, what may come on top only widens its range.
void JoinRanges(Summary& summary) {
    for (auto& [type, item] : summary) {
        if (item.GuaranteedMax <= 0 || item.PotentialMax <= 0)
            continue;
        // 50 certain with 50 possible becomes 50..100 certain. Things that are only possible were
        // passed over above and keep their own range.
        item.GuaranteedMax += item.PotentialMax;
        item.PotentialMin = item.PotentialMax = 0;
    }
}

bool IsNothing(const SummaryItem& item) {
    return item.Type.Type == SummaryItemType::Nothing;
}
// Both builders call this for each opening before they fold it in, so a box that can open with
// nothing in every slot ends in an exception and not in a summary.
void CheckForSomething(const std::vector<SummaryItem>& path) {
    if (std::ranges::all_of(path, IsNothing))
        throw std::invalid_argument(
            "Gacha has chance of giving the player nothing. At least one slot must have a 'Nothing' weight "
            "of zero");
}

// Folds the ways in which a box opens into one summary.
class SummaryBuilder {
public:
    virtual ~SummaryBuilder() = default;
    // One thing for each slot.
    virtual void AddOpening(const std::vector<SummaryItem>& path) = 0;
    virtual Summary Finish() = 0;
};

// By the kinds of things that an opening gives together.
class KindBuilder final : public SummaryBuilder {
public:
    // A type stays guaranteed only while every opening so far has had it. Those that this opening
    // lacks lose their guarantee, and those that it brings for the first time never get one,
    // because earlier openings lacked them. After 100 coins in one opening, and 50 coins with one
    // hair in another, there are 50 coins certain, 50 more possible, and one hair possible.
    void AddOpening(const std::vector<SummaryItem>& path) override {
        CheckForSomething(path);
        Summary opening;
        for (const SummaryItem& item : path)
            AddTo(opening, item);
        // The first opening is taken as it is. Treated like the later ones, its types would all
        // look new and lose their guarantee.
        if (!std::exchange(m_hasBegun, true)) {
            m_summary = std::move(opening);
            return;
        }
        for (auto& [type, item] : m_summary)
            if (!opening.contains(type))
                item = item.NotGuaranteed();
        for (const auto& [type, item] : opening) {
            const auto [entry, isNew] = m_summary.try_emplace(type, item.NotGuaranteed());
            if (!isNew)
                entry->second = SummaryItem::Or(item, entry->second);
        }
    }
    Summary Finish() override {
        // "Nothing" was kept as a type of its own until here. The summary is moved out at the end,
        // so a builder can finish once.
        std::erase_if(m_summary, [](const auto& entry) { return IsNothing(entry.second); });
        JoinRanges(m_summary);
        return std::move(m_summary);
    }

private:
    Summary m_summary;
    bool m_hasBegun = false;
};

// Slot by slot. Different things of one tier in a slot become a thing of that tier.
class SlotBuilder final : public SummaryBuilder {
public:
    // Position i of the path belongs to slot i, in every opening. "Nothing" is sorted out first
    // because HasTier would count it among the things with a tier. A tier is used as an index and
    // must be below kTiers.
    void AddOpening(const std::vector<SummaryItem>& path) override {
        CheckForSomething(path);
        m_slots.resize(path.size());
        for (size_t i = 0; i < path.size(); ++i) {
            if (IsNothing(path[i]))
                m_slots[i].nothing = true;
            else
                Combine(HasTier(path[i].Type.Type) ? m_slots[i].tiers[size_t(path[i].Type.Tier)] : m_slots[i].untiered, path[i]);
        }
    }
    Summary Finish() override {
        Summary summary;
        for (Slot& slot : m_slots) {
            SpreadUntiered(slot);
            // A slot gives one thing, so a tier is certain only if no other tier can take its
            // place and the slot cannot stay empty. With two tiers in the slot, both are merely
            // possible.
            const bool isGuaranteed = !slot.nothing && std::ranges::count_if(slot.tiers, IsValid) == 1;
            for (const SummaryItem& item : slot.tiers)
                if (IsValid(item))
                    AddTo(summary, isGuaranteed ? item : item.NotGuaranteed());
        }
        JoinRanges(summary);
        return summary;
    }

private:
    struct Slot {
        bool nothing = false;
        SummaryItem untiered;
        std::array<SummaryItem, kTiers> tiers;
    };
    static bool IsValid(const SummaryItem& item) { return !item.Type.IsInvalid(); }
    // What has no tier may come in place of each that has one.
    static void SpreadUntiered(Slot& slot) {
        if (!IsValid(slot.untiered))
            return;
        // A slot with coins alone keeps them as coins. Beside a tiered item they are folded into
        // its tier as a generic item: one item or 50 coins becomes 1 certain and 49 possible,
        // which JoinRanges later makes 1..50.
        if (std::ranges::none_of(slot.tiers, IsValid))
            slot.tiers[size_t(slot.untiered.Type.Tier)] = slot.untiered;
        else
            for (SummaryItem& item : slot.tiers)
                if (IsValid(item))
                    item = SummaryItem::Or(Relabel(slot.untiered, item.Type.Tier), Relabel(item, item.Type.Tier));
    }
    static bool HasTier(SummaryItemType type) {
        return type != SummaryItemType::Coins && type != SummaryItemType::Diamonds &&
               type != SummaryItemType::TournamentTickets && type != SummaryItemType::Boosters;
    }
    // Or throws for unequal types, so both sides become generic items first. Once the target is
    // generic it stays so, whatever comes next.
    static void Combine(SummaryItem& target, const SummaryItem& item) {
        if (target.Type.IsInvalid() || target.Type == item.Type)
            target = SummaryItem::Or(target, item);
        else
            target = SummaryItem::Or(Relabel(target, target.Type.Tier), Relabel(item, item.Type.Tier));
    }

    std::vector<Slot> m_slots;
};

// Rewards that are alike in every slot and option: the walk takes one of them for all.
class RewardSets {
public:
    struct Place {
        size_t set = 0;
        size_t index = 0;
    };

    // Two ids are alike when their types are equal and they occur in the same options of the same
    // slots. If A and B are both in slots 0 and 1 but C only in slot 0, then A and B form one set
    // and C another. The pools are asked with an empty transaction, as before the first slot. Ids
    // are kept as views, so their texts must outlive this object.
    RewardSets(const GachaBox& box, const Player& player, bool noCatalogueDuplicates) {
        struct Kind {
            CombinedType type;
            SummaryItemType summary;
            std::vector<std::pair<size_t, size_t>> options; // slot and option
            auto operator<=>(const Kind&) const = default;
        };
        std::map<std::string_view, Kind> kinds;
        const Transaction nothing(TransactionType::Gacha, TransactionEnvironment::Unknown);
        for (size_t slot = 0; slot < box.slots.size(); ++slot) {
            const auto options = box.slots[slot].GetOptions();
            for (size_t option = 0; option < options.size(); ++option) {
                const InventoryPool pool = options[option]->ItemPool(player, nothing, noCatalogueDuplicates);
                for (const PoolItem& item : pool.GetItems()) {
                    Kind& kind = kinds.try_emplace(item.ID, item.CombinedType, item.SummaryType.Type).first->second;
                    if (kind.type != item.CombinedType || kind.summary != item.SummaryType.Type)
                        throw std::invalid_argument(fmt::format("Item '{}' appears under different sub-types", item.ID));
                    // Slots and options are visited in ascending order, so ids with the same
                    // places get equal lists and can be compared directly.
                    kind.options.emplace_back(slot, option);
                }
            }
        }
        std::map<Kind, std::vector<std::string_view>> sets;
        for (const auto& [id, kind] : kinds)
            sets[kind].push_back(id);
        for (auto& [kind, ids] : sets) {
            // The index is the order in which the walk uses up a set, and has to agree with the
            // position in the stored vector.
            for (size_t i = 0; i < ids.size(); ++i)
                m_places[ids[i]] = {m_sets.size(), i};
            m_sets.push_back(std::move(ids));
        }
    }

    Place Find(std::string_view id) const { return m_places.at(id); }
    const std::vector<std::vector<std::string_view>>& GetSets() const { return m_sets; }

private:
    std::vector<std::vector<std::string_view>> m_sets;
    std::map<std::string_view, Place> m_places;
};

// Goes through all openings of a box. Without a builder it only looks whether each has something in each slot.
class Walk {
public:
    Walk(const GachaBox& box, const Player& player, bool noCatalogueDuplicates, SummaryBuilder* builder) :
        m_box(box), m_player(player), m_noCatalogueDuplicates(noCatalogueDuplicates), m_builder(builder),
        m_sets(box, player, noCatalogueDuplicates), m_taken(m_sets.GetSets().size()) {}

    // False when it comes to a slot that has nothing for the player.
    bool VisitSlot(size_t index) {
        // Past the last slot the path has one line for each slot, which makes it a complete
        // opening.
        if (index == m_box.slots.size()) {
            if (m_builder)
                m_builder->AddOpening(m_path);
            return true;
        }
        const GachaSlot& slot = m_box.slots[index];
        std::vector<SummaryItem> bySet(m_taken.size());
        std::map<SummaryItemTypeComplex, SummaryItem> repeats; // what the box gave before and may give again
        bool hasReward = false;
        for (const GachaSlot::Options* const option : slot.GetOptions()) {
            const InventoryPool pool = option->ItemPool(m_player, m_transaction, m_noCatalogueDuplicates);
            for (const PoolItem& item : pool.GetItems()) {
                hasReward = true;
                const RewardSets::Place place = m_sets.Find(item.ID);
                const SummaryItem line = MakeLine(item);
                // The walk gives the ids of a set in order, so those with an index below m_taken
                // are the ones given already. With three alike and one taken, id 0 is a repeat if
                // the pool still has it, while 1 and 2 share one branch. Repeats are kept by type,
                // since they need no id of their own any more.
                SummaryItem& target = place.index >= m_taken[place.set] ? bySet[place.set] : repeats[line.Type];
                target = SummaryItem::Or(target, line);
            }
        }
        // One dead end settles the whole walk: the false goes up through all levels, even if other
        // paths would succeed.
        if (!hasReward)
            return false;
        // For availability it is enough that the last slot has something; which reward it is
        // changes nothing after it.
        if (!m_builder && index + 1 == m_box.slots.size())
            return true;
        if (m_builder && slot.m_nothingWeight != 0)
            repeats[{SummaryItemType::Nothing}] = {.Type = {SummaryItemType::Nothing}, .AbsoluteMax = 1};

        // A repeat, like "Nothing", adds nothing to the transaction or to m_taken. Without a
        // builder all of them therefore lead to the same state, and one descent answers for the
        // rest.
        for (const auto& [type, line] : repeats) {
            if (!Descend(line, index))
                return false;
            if (!m_builder)
                break;
        }
        for (size_t set = 0; set < bySet.size(); ++set) {
            // A greatest amount of zero marks a set from which this slot offers nothing new. It
            // also guards the index below: a set that is used up has only repeats, so its entry
            // here is empty.
            if (bySet[set].AbsoluteMax <= 0)
                continue;
            // The next id of the set stands for all that remain in it, and is recorded so that the
            // pools of later slots can take it into account. Counter and transaction are put back
            // before the result is looked at, so that the next set starts from the same state.
            m_transaction.items.emplace_back(m_sets.GetSets()[set][m_taken[set]++], 1);
            const bool isGood = Descend(bySet[set], index);
            --m_taken[set];
            m_transaction.items.pop_back();
            if (!isGood)
                return false;
        }
        return true;
    }

private:
    bool Descend(const SummaryItem& line, size_t index) {
        m_path.push_back(line);
        const bool isGood = VisitSlot(index + 1);
        m_path.pop_back();
        return isGood;
    }
    SummaryItem MakeLine(const PoolItem& item) const {
        // Without a builder amounts do not matter; the 1 only keeps the line from counting as
        // empty in VisitSlot.
        if (!m_builder)
            return {.Type = item.SummaryType, .AbsoluteMax = 1};
        const AmountBounds bounds = item.amount.Bounds();
        // Within one opening the amount is certain. What is merely possible arises later, when the
        // builders compare openings.
        return {.Type = item.SummaryType,
                .AbsoluteMin = bounds.min,
                .AbsoluteMax = bounds.max,
                .GuaranteedMin = bounds.min,
                .GuaranteedMax = bounds.max};
    }

    const GachaBox& m_box;
    const Player& m_player;
    const bool m_noCatalogueDuplicates;
    SummaryBuilder* const m_builder;
    // Must be declared before m_taken, whose size is read from it: members are initialised in the
    // order of their declaration.
    const RewardSets m_sets;
    std::vector<size_t> m_taken; // how many of each set the box has given on the way here
    Transaction m_transaction{TransactionType::Gacha, TransactionEnvironment::Unknown};
    std::vector<SummaryItem> m_path;
};

std::unique_ptr<SummaryBuilder> MakeBuilder(const Player& player) {
    if (player.GetSummaryMode() == SummaryMode::ShoesHairMakeup)
        return std::make_unique<SlotBuilder>();
    return std::make_unique<KindBuilder>();
}

// Calls it with the box's own rule for what the player has; where that leaves nothing, a box of the mode "Avoid" gives that too.
template <class Attempt>
bool TryModes(const GachaBox& box, Attempt&& attempt) {
    if (box.slots.empty())
        throw std::invalid_argument(fmt::format("Gacha box '{}': No slots", box.name));
    // The second attempt is made only when the first one fails, so catalogue items that the player
    // has are let in as a last resort.
    return attempt(GachaBox::NoCatalogueDuplicates(box.duplicatemode)) || (box.duplicatemode == "Avoid" && attempt(false));
}

GachaItemType ToItemType(SummaryItemType type) {
    switch (type) {
    case SummaryItemType::Coins:
        return GachaItemType::Coins;
    case SummaryItemType::Diamonds:
        return GachaItemType::Diamonds;
    case SummaryItemType::TournamentTickets:
        return GachaItemType::TournamentTickets;
    case SummaryItemType::Outfits:
        return GachaItemType::Outfits;
    case SummaryItemType::Accessories:
        return GachaItemType::Accessories;
    case SummaryItemType::Boosters:
        return GachaItemType::Boosters;
    case SummaryItemType::GenericMakeup:
        return GachaItemType::GenericMakeup;
    case SummaryItemType::GenericShoes:
        return GachaItemType::GenericShoes;
    case SummaryItemType::Hair:
        return GachaItemType::Hair;
    case SummaryItemType::Heels:
        return GachaItemType::Heels;
    case SummaryItemType::Trainers:
        return GachaItemType::Trainers;
    case SummaryItemType::Boots:
        return GachaItemType::Boots;
    case SummaryItemType::FaceMakeup:
        return GachaItemType::FaceMakeup;
    case SummaryItemType::LipsMakeup:
        return GachaItemType::LipsMakeup;
    case SummaryItemType::Earrings:
        return GachaItemType::Earrings;
    case SummaryItemType::MasksGlasses:
        return GachaItemType::MasksGlasses;
    case SummaryItemType::Neck:
        return GachaItemType::Neck;
    case SummaryItemType::Wrist:
        return GachaItemType::Wrist;
    case SummaryItemType::SkinColour:
        return GachaItemType::SkinColour;
    case SummaryItemType::EyeColour:
        return GachaItemType::EyeColour;
    case SummaryItemType::HairColour:
        return GachaItemType::HairColour;
    // Each kind without a case of its own is shown as a generic item, and so is a new one until it
    // gets a case here.
    default:
        return GachaItemType::GenericItem;
    }
}

} // namespace

// Amounts add up, except the lower end of the possible part: 2..2 and 5..5 give 2..7, because the
// smaller one may come alone.
SummaryItem SummaryItem::And(const SummaryItem& a, const SummaryItem& b) {
    if (a.Type.IsInvalid() || b.Type.IsInvalid())
        return a.Type.IsInvalid() ? b : a;
    CheckTypes(a, b);
    return {.Type = a.Type,
            .AbsoluteMin = a.AbsoluteMin + b.AbsoluteMin,
            .AbsoluteMax = a.AbsoluteMax + b.AbsoluteMax,
            .GuaranteedMin = a.GuaranteedMin + b.GuaranteedMin,
            .GuaranteedMax = a.GuaranteedMax + b.GuaranteedMax,
            .PotentialMin = MinNonZero(a.PotentialMin, b.PotentialMin),
            .PotentialMax = a.PotentialMax + b.PotentialMax};
}

// Certain is what both alternatives give; the rest moves to the possible part of the one that
// gives more. For 1..5 or 3..4, the second is first lowered by 2 to 1..2, then the first gives up
// 3 at its upper end. The result is 1..2 certain and 1..3 possible, with 1..5 as the absolute
// range. Both are taken by value because they are changed on the way.
SummaryItem SummaryItem::Or(SummaryItem a, SummaryItem b) {
    if (a.Type.IsInvalid() || b.Type.IsInvalid())
        return a.Type.IsInvalid() ? b : a;
    CheckTypes(a, b);
    const int64_t surplus = a.GuaranteedMin - b.GuaranteedMin;
    if (surplus != 0)
        LowerGuarantee(surplus > 0 ? a : b, std::abs(surplus));
    const int64_t surplusMax = a.GuaranteedMax - b.GuaranteedMax;
    if (surplusMax != 0)
        LowerGuaranteedMax(surplusMax > 0 ? a : b, std::abs(surplusMax));
    return {.Type = a.Type,
            .AbsoluteMin = std::min(a.AbsoluteMin, b.AbsoluteMin),
            .AbsoluteMax = std::max(a.AbsoluteMax, b.AbsoluteMax),
            .GuaranteedMin = a.GuaranteedMin,
            .GuaranteedMax = a.GuaranteedMax,
            .PotentialMin = MinNonZero(a.PotentialMin, b.PotentialMin),
            .PotentialMax = std::max(a.PotentialMax, b.PotentialMax)};
}

// The absolute minimum falls to zero, and what was certain becomes possible: 3..5 certain turns
// into 3..5 possible.
SummaryItem SummaryItem::NotGuaranteed() const {
    return {.Type = Type,
            .AbsoluteMax = AbsoluteMax,
            .PotentialMin = GuaranteedMin + PotentialMin,
            .PotentialMax = GuaranteedMax + PotentialMax};
}

std::vector<GachaSummaryItem> MakeSummaryItems(const Summary& summary) {
    std::vector<GachaSummaryItem> lines;
    for (const auto& [type, item] : summary)
        if (type.Type != SummaryItemType::Nothing && !type.IsInvalid())
            lines.push_back({.Type = ToItemType(type.Type),
                             .Tier = type.Tier,
                             .GuaranteedMin = int32_t(item.GuaranteedMin),
                             .GuaranteedMax = int32_t(item.GuaranteedMax),
                             .PotentialMin = int32_t(item.PotentialMin),
                             .PotentialMax = int32_t(item.PotentialMax)});
    return lines;
}

Summary GachaSim::GetSummary(const GachaBox& box, const Player& player) {
    Summary summary;
    TryModes(box, [&](bool noCatalogueDuplicates) {
        // Each attempt needs a new builder, since a walk that fails halfway has already put
        // openings into it.
        const auto builder = MakeBuilder(player);
        if (!Walk(box, player, noCatalogueDuplicates, builder.get()).VisitSlot(0))
            return false;
        summary = builder->Finish();
        return true;
    });
    return summary;
}

// No builder takes part, so a chance of nothing does not throw here. A box without slots does, and
// so does an item under different sub-types.
bool GachaSim::IsGachaAvailable(const GachaBox& box, const Player& player) {
    return TryModes(box,
                    [&](bool noCatalogueDuplicates) { return Walk(box, player, noCatalogueDuplicates, nullptr).VisitSlot(0); });
}

bool GachaSim::AllowAny(const GachaBox& box, const CatalogueData& catalogue) {
    return IsGachaAvailable(box, HypotheticalPlayer(catalogue, PurchaseState::Available, SummaryMode::AccessoryType, false));
}

} // namespace game::GachaOffline
