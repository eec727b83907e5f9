// A gacha box as the backend hands it over in a transaction.
#pragma once
#include "engine/core/Type.h"

#include <cstdint>
#include <string>

namespace game {

enum class GachaRarity : int32_t { OneStar, TwoStar, ThreeStar };
enum class GachaState : int32_t { Pending, Locked, Opening, Open, Deleted };

struct GachaChest {
    static void Describe(engine::Describer<GachaChest>& type);

    std::string m_id;
    GachaRarity m_rarity = GachaRarity::OneStar;
    GachaState m_state = GachaState::Pending;
    int64_t m_openTime = -1; // Unix seconds; -1: not set
    int32_t m_slot = -1;     // -1: in none
};

} // namespace game

template <>
struct engine::EnumerationNames<game::GachaRarity> {
    static constexpr EnumerationValue values[] = {{"OneStar", 0}, {"TwoStar", 1}, {"ThreeStar", 2}};
};
template <>
struct engine::EnumerationNames<game::GachaState> {
    static constexpr EnumerationValue values[] = {{"Pending", 0}, {"Locked", 1}, {"Opening", 2}, {"Open", 3}, {"Deleted", 4}};
};
