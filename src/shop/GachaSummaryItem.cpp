/*
 * Turns a line from the backend into the game's own form: an unknown kind drops the line with an
 * error in the log, while a missing tier counts as Common and missing numbers as 0.
 */
#include "shop/GachaSummaryItem.h"

#include "engine/core/Log.h"
#include "framework/ParseEnum.h"

#include <fmt/format.h>

namespace game {

std::optional<GachaSummaryItem> GachaSummaryItem::FromBackend(const rest::GachaSummaryItem& line) {
    const auto type = FindEnum<GachaItemType>(line.Type.value_or(""));
    if (!type) {
        engine::LogError(fmt::format("A prize box holds an unknown \"{}\"", line.Type.value_or("")));
        return {};
    }
    return GachaSummaryItem{.Type = *type,
                            .Tier = ParseEnumWithDefault(line.Tier.value_or("Common"), CatalogueItem::Tier::Common),
                            .GuaranteedMin = line.Gmin.value_or(0),
                            .GuaranteedMax = line.Gmax.value_or(0),
                            .PotentialMin = line.Pmin.value_or(0),
                            .PotentialMax = line.Pmax.value_or(0)};
}

} // namespace game
