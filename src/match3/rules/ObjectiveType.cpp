/*
 * Decides whether a piece that was destroyed or created, or a booster, counts towards an
 * objective. CountedPiece::Of takes down what matters about a tile, and IsSuitable holds that
 * against the lists of the objective. Boosters are judged by their own list alone, whereas tiles
 * have to pass the collection type, colour, kind and property in turn.
 */
#include "match3/rules/ObjectiveType.h"

#include "engine/core/Describe.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Tile.h"

#include <algorithm>

namespace game {

void ObjectiveType::Describe(engine::Describer<ObjectiveType>& type) {
    type.Field<&ObjectiveType::m_idString>("m_idString")
        .Field<&ObjectiveType::m_collectionType>("m_collectionType")
        .Field<&ObjectiveType::m_suitableTileColours>("m_suitableTileColours")
        .Field<&ObjectiveType::m_suitableTileTypes>("m_suitableTileTypes")
        .Field<&ObjectiveType::m_unsuitableTileTypes>("m_unsuitableTileTypes")
        .Field<&ObjectiveType::m_suitableTileProperties>("m_suitableTileProperties")
        .Field<&ObjectiveType::m_suitableBoosterTypes>("m_suitableBoosterTypes")
        .Field<&ObjectiveType::m_sprite>("m_sprite")
        .Field<&ObjectiveType::m_flySprite>("m_flySprite")
        .Field<&ObjectiveType::m_objectivesBannerText>("m_objectivesBannerText")
        .Field<&ObjectiveType::m_objectivesBannerText2>("m_objectivesBannerText2")
        .Field<&ObjectiveType::m_boosterTargetting>("m_boosterTargetting")
        .Field<&ObjectiveType::m_spriteTerm>("m_spriteTerm");
}

CountedPiece CountedPiece::Of(const Tile& tile, bool spawned) {
    return {.m_colour = tile.Colour(),
            .m_properties = tile.Properties(),
            .m_value = tile.Value(),
            .m_spawned = spawned,
            .m_opens = tile.Opens()};
}

bool ObjectiveType::IsSuitable(const CountedPiece& piece) const {
    const auto has = [](const auto& list, auto value) { return std::find(list.begin(), list.end(), value) != list.end(); };
    // An empty booster list accepts no booster, unlike the empty lists of colours, kinds and
    // properties below, which accept everything.
    if (piece.m_boosterType != CountedPiece::kNoBooster)
        return has(m_suitableBoosterTypes, piece.m_boosterType);
    const TileProperties* const kind = piece.m_properties;
    // Spawned pieces don't count for Destroy, nor do the others for Create.
    if (!kind || m_collectionType == (piece.m_spawned ? ObjectiveCollectionType::Destroy : ObjectiveCollectionType::Create))
        return false;
    // If kind A opens into B and the objective lists both, A is refused here and B is left to
    // count; if it lists only A, A counts. Without properties for the next kind the inner test is
    // false, and the piece is judged by itself.
    if (piece.m_opens && IsSuitable({.m_colour = piece.m_colour,
                                     .m_properties = BoardProperties::ReferenceTiles->GetProperties(kind->m_nextTileType),
                                     .m_spawned = piece.m_spawned}))
        return false; // that one counts instead
    // A kind in both lists is refused.
    if ((!m_suitableTileColours.empty() && !has(m_suitableTileColours, piece.m_colour)) ||
        (!m_suitableTileTypes.empty() && !has(m_suitableTileTypes, kind->m_tileType)) ||
        has(m_unsuitableTileTypes, kind->m_tileType))
        return false;
    // One of the listed properties is enough.
    return m_suitableTileProperties.empty() || std::any_of(m_suitableTileProperties.begin(), m_suitableTileProperties.end(),
                                                           [&](TileProperty property) { return kind->HasProperty(property); });
}

} // namespace game
