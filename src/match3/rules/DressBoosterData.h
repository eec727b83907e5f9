// Boosters that the dance fires onto the board: abilities that turn chosen tiles into others.
#pragma once
#include "engine/core/Asset.h"
#include "match3/rules/TileColour.h"
#include "match3/rules/TileType.h"

#include <string>
#include <vector>

namespace engine {
class Sprite;
template <class T>
class Describer;
} // namespace engine

namespace game {

// Where the tile to convert lies relative to a tile of the target's kind.
enum class DressAbilityPositioning {
    Adjacent = 0,
    OnTopOf = 1,
    AdjacentAndNotOnTopOf = 2,
    Above = 100,
    Below = 101,
    ToSide = 102,
    AnywhereAbove = 200,
    AnywhereBelow = 201,
    OnSameRow = 202,
    MaximiseDistance = 300,
    MinimiseDistance = 301,
    MinimiseXDistance = 302,
    CloseToBottom = 400,
    CloseToTop = 401,
    CloseToEdges = 402,
    CloseToCentre = 403,
    AlsoAboveUncover = 500,
};

struct DressAbilityTarget {
    static void Describe(engine::Describer<DressAbilityTarget>& type);

    TileType m_targetTileType = TileType::None;
    DressAbilityPositioning m_positioningRule = DressAbilityPositioning::OnTopOf;
};

struct DressBoosterAbility {
    static void Describe(engine::Describer<DressBoosterAbility>& type);

    float m_probability = 0;
    int m_fireAmount = 0;
    bool m_autodetonate = false;
    std::vector<TileColour> m_fireColour; // TileColourNone keeps the tile's own; empty: any colour of the level
    engine::Asset<engine::Sprite> m_flyerIcon;
    std::string m_launchSFXName = "ui_BRX_match3_dressBoost_createBomb";
    std::vector<TileType> m_fireType; // empty: a plain tile
    TileColour m_replaceColour = TileColourNone;
    std::vector<DressAbilityTarget> m_targets; // empty: any suitable tile
};

struct DressBoosterData {
    static void Describe(engine::Describer<DressBoosterData>& type);

    std::string m_name; // by which dance steps name it
    engine::Asset<engine::Sprite> m_icon;
    std::string m_descriptionTerm;
    int m_spitCount = 0;    // abilities fired by one use
    bool m_ordered = false; // in order, else by their probabilities
    bool m_orientFliers = false;
    std::vector<DressBoosterAbility> m_abilities;
};

} // namespace game

namespace engine {
template <>
struct EnumerationNames<game::DressAbilityPositioning> {
    static constexpr EnumerationValue values[] = {
        {"Adjacent", 0},
        {"OnTopOf", 1},
        {"AdjacentAndNotOnTopOf", 2},
        {"Above", 100},
        {"Below", 101},
        {"ToSide", 102},
        {"AnywhereAbove", 200},
        {"AnywhereBelow", 201},
        {"OnSameRow", 202},
        {"MaximiseDistance", 300},
        {"MinimiseDistance", 301},
        {"MinimiseXDistance", 302},
        {"CloseToBottom", 400},
        {"CloseToTop", 401},
        {"CloseToEdges", 402},
        {"CloseToCentre", 403},
        {"AlsoAboveUncover", 500},
    };
};
} // namespace engine
