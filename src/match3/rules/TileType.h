// The kinds of board pieces. What a kind does stands in its TileProperties.
#pragma once
#include "engine/core/Type.h"

namespace game {

// Levels and recipes name kinds, settings and saved tables hold their numbers: both are for good.
enum class TileType {
    Tile,
    HorizontalLineBomb,
    VerticalLineBomb,
    SquareBomb,
    ColourBomb,
    TickingBomb,
    BlockingTile,
    SolidWall,
    None,
    Backer,
    Backer2,
    Backer3,
    ColourBacker,
    ColourBacker2,
    ColourBacker3,
    Weight,
    ClickHorizontalLineBomb,
    ClickVerticalLineBomb,
    ClickSquareBomb,
    Void,
    BigWeight,
    Blocker1,
    Blocker2,
    Blocker3,
    ColourBlocker1,
    ColourBlocker2,
    ColourBlocker3,
    StaticBlocker1,
    StaticBlocker2,
    StaticBlocker3,
    ColourTickingBomb,
    Big2x2Bomb,
    Cage,
    ClickColourBomb,
    Portal,
    Spreader,
    OccupiedByShape, // in a generated level: covered by the 2x2 piece to the left or above
    Box,
    HealthBacker,
    HealthBlocker,
    HealthStaticBlocker,
    GlassTileBlocker,
    HiddenCollectable,
    GlassTileBlocker2,
    Wildcard,
    Carpet,
    Uncover,
    Uncover2x2,
    Uncover3x3,
    YinYang,
    YinYangTrack,
    Balloon,
    Fish,
    DoubleDetonationSquareBomb,
    DoubleDetonationSquareBomb2,
    Noof,
};

// What goes off when it is hit. Ticking bombs are not among them.
constexpr bool IsAnyBomb(TileType type) {
    switch (type) {
    case TileType::HorizontalLineBomb:
    case TileType::VerticalLineBomb:
    case TileType::SquareBomb:
    case TileType::ColourBomb:
    case TileType::ClickHorizontalLineBomb:
    case TileType::ClickVerticalLineBomb:
    case TileType::ClickSquareBomb:
    case TileType::Big2x2Bomb:
    case TileType::ClickColourBomb:
    case TileType::Fish:
    case TileType::DoubleDetonationSquareBomb:
    case TileType::DoubleDetonationSquareBomb2:
        return true;
    default:
        return false;
    }
}

// The footprint of a kind.
enum class TileShape { Single, Square2x2, Square3x3 };

} // namespace game

template <>
struct engine::EnumerationNames<game::TileType> {
    static const EnumerationValue values[size_t(game::TileType::Noof)];
};
template <>
struct engine::EnumerationNames<game::TileShape> {
    static constexpr EnumerationValue values[] = {{"Single", 0}, {"Square2x2", 1}, {"Square3x3", 2}};
};
