/*
 * Compares the chances that the weights of a prize box promise with what comes out of many
 * simulated openings. CheckBoxes loads the boxes and hands them one by one to CheckBox, which
 * first looks for slots that may have nothing to give, then opens the box again and again with one
 * SlotCount for each slot. Only after all openings are the counts compared. Problems go to the
 * error log.
 */
#include "BoxCheck.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "fashion/CatalogueManager.h"
#include "framework/JSONBundle.h"
#include "rewards/gacha/GachaSim.h"

#include <cmath>
#include <fmt/format.h>

using namespace game;

namespace {

constexpr int kOpenings = 100000;
constexpr double kDeviations = 5; // that chance alone does not reach

// Counts how often each option of a slot was chosen.
class SlotCount {
public:
    // Notes which option each item belongs to, because a transaction names only the item. An id
    // keeps the first option that has it, so options can be told apart only where their pools
    // don't overlap. Options with an empty pool add nothing to the total weight.
    SlotCount(const GachaSlot& slot, const GachaOffline::Player& player) : m_slot(slot), m_counts(slot.GetOptions().size()) {
        const Transaction nothing(TransactionType::Gacha, TransactionEnvironment::Unknown);
        const auto options = slot.GetOptions();
        for (size_t i = 0; i < options.size(); ++i) {
            const GachaOffline::InventoryPool pool = options[i]->ItemPool(player, nothing, true);
            for (const GachaOffline::PoolItem& item : pool.GetItems())
                m_optionOf.emplace(item.ID, i);
            m_total += pool.IsEmpty() ? 0 : options[i]->weight;
        }
    }

    bool Pick(const GachaOffline::Player& player, Transaction& transaction) {
        const size_t lines = transaction.items.size();
        if (!m_slot.PickItems(player, transaction, true))
            return false;
        // A slot may succeed without giving anything; that counts for no option. The transaction
        // is shared by all slots of an opening, hence the comparison with the lines before.
        if (transaction.items.size() > lines)
            ++m_counts[m_optionOf.at(transaction.items.back().id)];
        return true;
    }

    void Compare(const std::string& place) const {
        const auto options = m_slot.GetOptions();
        for (size_t i = 0; i < options.size(); ++i) {
            // Weights 3 and 1 beside a nothing weight of 4 promise 3 / 8 and 1 / 8.
            const double stated = options[i]->weight / double(m_total + m_slot.m_nothingWeight);
            const double seen = double(m_counts[i]) / kOpenings;
            // For a stated 0.25 the limit is 5 * 0.00137, so 24.4 to 25.6 times in 100 pass. The
            // small addition leaves room for rounding where the chance is 0 or 1 and the deviation
            // 0.
            if (std::abs(seen - stated) > kDeviations * std::sqrt(stated * (1 - stated) / kOpenings) + 1e-6)
                engine::LogError(fmt::format("{}, option {}: it comes {:.1f} times in 100 openings instead of {:.1f}", place,
                                             i + 1, 100 * seen, 100 * stated));
        }
    }

private:
    const GachaSlot& m_slot;
    std::map<std::string_view, size_t> m_optionOf;
    std::vector<int> m_counts;
    float m_total = 0;
};

// Nothing is unlocked yet, neither clothes nor cups.
class Newcomer final : public GachaOffline::Player {
public:
    explicit Newcomer(const CatalogueData& catalogue) : m_catalogue(catalogue) {}

    const CatalogueData& GetCatalogue() const override { return m_catalogue; }
    GachaOffline::PurchaseState CanReceiveItem(const CatalogueItem& item, bool) const override {
        return item.m_unlockedByDefault ? GachaOffline::PurchaseState::Available : GachaOffline::PurchaseState::Locked;
    }
    bool CanReceiveTournamentTickets() const override { return false; }

private:
    const CatalogueData& m_catalogue;
};

// A slot that has nothing keeps the whole box shut.
template <class Opens>
void CheckSlots(const GachaBox& box, std::string_view problem, Opens&& opens) {
    if (opens(box))
        return;
    GachaBox beginning = box;
    beginning.slots.clear();
    // Adds slot after slot until the box no longer opens: if A opens and A with B doesn't, B is
    // reported.
    for (const GachaSlot& slot : box.slots) {
        beginning.slots.push_back(slot);
        if (!opens(beginning))
            return engine::LogError(fmt::format("Economy/gacha.json, {}, slot {}: {}", box.name, slot.m_slotName, problem));
    }
}

void CheckBox(const GachaBox& box, const GachaOffline::Player& player) {
    const std::string place = fmt::format("Economy/gacha.json, {}", box.name);
    const Newcomer newcomer(player.GetCatalogue());
    CheckSlots(box, "it may have nothing left",
               [&](const GachaBox& each) { return GachaOffline::GachaSim::AllowAny(each, player.GetCatalogue()); });
    CheckSlots(box, "it may have nothing for a newcomer",
               [&](const GachaBox& each) { return GachaOffline::GachaSim::IsGachaAvailable(each, newcomer); });
    std::vector<SlotCount> slots;
    for (const GachaSlot& slot : box.slots)
        slots.emplace_back(slot, player);
    for (int i = 0; i < kOpenings; ++i) {
        Transaction transaction(TransactionType::Gacha, TransactionEnvironment::Unknown);
        // The comparison divides by kOpenings, so counts from a run cut short would be worthless.
        for (SlotCount& slot : slots)
            if (!slot.Pick(player, transaction))
                return;
    }
    for (size_t i = 0; i < slots.size(); ++i)
        slots[i].Compare(fmt::format("{}, slot {}", place, box.slots[i].m_slotName));
}

} // namespace

void CheckBoxes() {
    // A fixed seed, so that a report can be repeated.
    engine::SeedRandom(1);
    const CatalogueData catalogue = CatalogueManager::LoadAllItems();
    const GachaOffline::HypotheticalPlayer anybody(catalogue);
    GachaBoxes boxes;
    JSONBundle("Economy", "gacha.json").LoadBundle(boxes);
    for (const GachaBox& box : boxes.gachaBoxes) {
        // A box that throws, as when an item drawn is in no option's pool, doesn't keep the others
        // from being checked.
        try {
            CheckBox(box, anybody);
        } catch (const std::exception& exception) {
            engine::LogError(fmt::format("Economy/gacha.json, {}: {}", box.name, exception.what()));
        }
    }
}
