// The table of all kinds of board pieces.
#pragma once
#include "match3/rules/TileProperties.h"

#include <array>

namespace game {

class ReferenceTiles {
public:
    static void Describe(engine::Describer<ReferenceTiles>& type);

    // Prepares every entry and the look-up. Loading does it; needed again after a change of m_tileProperties.
    void Setup();
    // None for a kind that is not in the table: a tile without a kind is an empty cell. The later of two entries counts.
    const TileProperties* GetProperties(TileType type) const {
        const int entry = m_lookup[size_t(type)];
        return entry ? &m_tileProperties[size_t(entry - 1)] : nullptr;
    }

    std::vector<TileProperties> m_tileProperties;

private:
    std::array<uint8_t, size_t(TileType::Noof)> m_lookup{}; // place in the list + 1
};

} // namespace game
