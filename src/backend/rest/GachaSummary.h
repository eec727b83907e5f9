// What prize boxes hold, as the backend tells it. All members are optional, as in InventoryModels.h.
#pragma once
#include "engine/core/Type.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game::rest {

struct GachaSummaryItem {
    static void Describe(engine::Describer<GachaSummaryItem>& type);

    std::optional<std::string> Type;
    std::optional<std::string> Tier;
    std::optional<int32_t> Min;
    std::optional<int32_t> Max;
    std::optional<int32_t> Gmin; // guaranteed
    std::optional<int32_t> Gmax;
    std::optional<int32_t> Pmin; // possible
    std::optional<int32_t> Pmax;
};

struct GachaSummary {
    static void Describe(engine::Describer<GachaSummary>& type);

    std::optional<std::string> Id;
    std::optional<std::vector<GachaSummaryItem>> Items;
};

} // namespace game::rest
