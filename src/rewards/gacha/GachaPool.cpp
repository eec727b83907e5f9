/*
 * Draws one reward from a pool, with a chance in proportion to its weight.
 */
#include "rewards/gacha/GachaPool.h"

#include "engine/core/Random.h"

namespace game::GachaOffline {

float RandomFloat() {
    // Starting at 1 forces a first draw, and a draw of exactly 1 is repeated.
    float value = 1;
    while (value >= 1)
        value = engine::RandomUnit();
    return value;
}

void InventoryPool::ShareWeight(size_t first, float weight) {
    for (size_t i = first; i < m_items.size(); ++i)
        m_items[i].weight = weight / float(m_items.size() - first);
}

void InventoryPool::Select(Transaction& transaction) const {
    float total = 0;
    for (const PoolItem& item : m_items)
        total += item.weight;
    float rest = total * RandomFloat();
    size_t drawn = 0;
    // Weights 1, 1 and 2 with a rest of 2.4 leave 1.4, then 0.4, so the last item is drawn without
    // a test.
    for (; drawn + 1 < m_items.size(); ++drawn) {
        rest -= m_items[drawn].weight;
        if (rest < 0)
            break;
    }
    transaction.items.emplace_back(m_items[drawn].ID, m_items[drawn].amount.Pick());
}

} // namespace game::GachaOffline
