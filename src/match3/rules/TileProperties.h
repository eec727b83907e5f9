// What one kind of board piece does and looks like. The designers' table of all kinds is content/data/ReferenceTiles.json.
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Maths.h"
#include "match3/rules/ComboOutcome.h"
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

enum class TileProperty {
    Static, // never falls
    Swappable,
    BlocksLineBombs,
    Coloured,
    ForegroundMatchReducesHealth, // under layer: harmed when the tile above goes
    VanishesAtZeroHealth,
    SpawnNextTileAtZeroHealth,
    ForegroundMatchOfSameColourReducesHealth,
    EatableByExits,
    LineBombHitReducesHealth,
    BackgroundLayer, // lives in the under layer
    PriorityDropper,
    UnaffectedByBomb,
    MasksBackground,
    AdjacentMatchReducesHealth,
    AdjacentMatchOfColourReducesHealth,
    Match3able,
    BombCountdown,
    HoldsTileInPlace, // over layer: holds the tile below until its own health is gone
    ForegroundLayer,  // lives in the over layer
    BigSpawnAnim,
    AdjacentMatchIncreasesValue,
    EatableBySpreader,
    ForegroundRenderLayer,
    DeathAffectsBackgroundLayer,
    SingleColourObjective,
    OnlyMatchWithSameType,
    NoDiagonalMove,
    SpriteFromHealth,
    PreventsUnderlyingMatch,
    VanishWhenFree,
    AdjacentBombBlastReducesHealth,
    MatchingHarmsAdjacents,
    BombingHarmsAdjacents,
    NotPartOfBoard,
    SpreadsViaContact,
    PreventsContactSpreadWithHealth,
    UncoverLayer, // lives in the list of uncover pieces
    BombingIncreasesValue,
    NotStencilled,
    AutoDetonate,
};

// What a hit on a tile's health did, and what the end of a countdown does.
enum class ForegroundMatchResult {
    Nothing,
    HealthReduced,
    Vanish,
    SpawnNextTile,
    GameOver,
    RetainHeldInPlaceStatus,
    RemoveHeldInPlaceStatus,
};

class TileProperties {
public:
    static void Describe(engine::Describer<TileProperties>& type);

    // Derives the flags and ids from what the table says. Needed once after loading or changing an entry.
    void Setup();

    bool HasProperty(TileProperty property) const { return m_propertyBits >> int(property) & 1; }
    bool HasAnyProperty(uint64_t bits) const { return m_propertyBits & bits; }
    // Whether pieces of the two kinds match each other. Some only match their own.
    bool Matches(const TileProperties& other) const {
        return m_tileType == other.m_tileType ||
               !((m_propertyBits | other.m_propertyBits) >> int(TileProperty::OnlyMatchWithSameType) & 1);
    }
    bool IsAnyBomb() const { return m_isAnyBomb; }
    bool CanFall() const { return m_canFall; }
    // One cell large, free to fall, and nothing for exits: nearly every piece.
    bool OnlyFalls() const { return m_onlyFalls; }
    // Whether it does something by itself when the board is at rest.
    bool Ticks() const { return m_ticks; }
    // How the search for matches sees a piece of that colour: equal codes match. 0 matches nothing.
    uint8_t GetMatchCode(TileColour colour) const { return m_matchCodes[size_t(colour)]; }
    static constexpr uint8_t kColourOfMatchCode = 0x0F;
    static constexpr uint8_t kMatchesBoxes = 0x10;
    static constexpr uint8_t kMatchesAnyColour = 0x20;

    // An index past the end means the last entry, a negative one the first; without entries the answer is none, white or no text.
    engine::Asset<engine::Sprite> GetSprite(int index) const;
    engine::Asset<engine::Sprite> GetSpawnSprite(int index) const;
    engine::Asset<engine::Sprite> GetVanishSprite(int index) const;
    engine::Colour GetColour(int index) const;
    std::string_view GetTileTerm(int index) const;

    TileType m_tileType = TileType::Tile;
    int m_startingHealth = 0;
    TileType m_nextTileType = TileType::None; // takes the cell when a SpawnNextTileAtZeroHealth piece is used up
    ComboOutcome m_clickOutcome = ComboOutcome::Nothing;
    ForegroundMatchResult m_countdownOutcome = ForegroundMatchResult::Nothing;
    TileShape m_shape = TileShape::Single;
    std::vector<TileProperty> m_tileProperties;

    std::string m_referenceTile; // name of the view's template; kinds with the same one convert into each other in place
    std::vector<engine::Asset<engine::Sprite>> m_sprites; // by colour - 1, or by health - 1 with SpriteFromHealth
    std::vector<engine::Asset<engine::Sprite>> m_spawnSprites;
    std::vector<engine::Asset<engine::Sprite>> m_vanishSprites;
    std::vector<engine::Colour> m_colours; // by colour - 1
    std::vector<std::string> m_tileTerms;  // by colour - 1
    engine::Vector2 m_scale{1, 1};
    float m_spawnScale = 1;
    float m_vanishScale = 1;
    float m_normalScale = 1;
    float m_vanishDelayTime = 0;
    engine::Colour m_floatyScoreColour;

    std::string m_healthlossVFXName, m_vanishVFXName, m_spawnVFXName, m_arriveAtExitVFXName;
    std::string m_healthlossSFXName, m_vanishSFXName, m_spawnSFXName, m_objectiveCollectSFXName, m_arriveAtExitSFXName;

    TileType m_editorAlternative = TileType::None;
    float m_movesPerObjective = 0;
    int m_minVariance = 0;
    int m_maxVariance = 0;
    int m_maxSpawnsPerTurn = 0;

    // Ids of the names above, made by Setup.
    uint32_t m_healthLossVFXID = 0, m_vanishVFXID = 0, m_spawnVFXID = 0, m_arriveAtExitVFXID = 0;
    uint32_t m_healthLossSFXID = 0, m_vanishSFXID = 0, m_spawnSFXID = 0, m_objectiveCollectSFXID = 0, m_arriveAtExitSFXID = 0;

private:
    uint64_t m_propertyBits = 0;
    bool m_isAnyBomb = false;
    bool m_canFall = false;
    bool m_onlyFalls = false;
    bool m_ticks = false;
    uint8_t m_matchCodes[size_t(NotYetColoured) + 1] = {}; // by colour
};

// Bits for HasAnyProperty.
template <class... Property>
constexpr uint64_t PropertyBits(Property... properties) {
    return (uint64_t(0) | ... | (uint64_t(1) << int(properties)));
}

} // namespace game

namespace engine {
template <>
struct EnumerationNames<game::TileProperty> {
    static const EnumerationValue values[size_t(game::TileProperty::AutoDetonate) + 1];
};
template <>
struct EnumerationNames<game::ForegroundMatchResult> {
    static constexpr EnumerationValue values[] = {{"Nothing", 0},
                                                  {"HealthReduced", 1},
                                                  {"Vanish", 2},
                                                  {"SpawnNextTile", 3},
                                                  {"GameOver", 4},
                                                  {"RetainHeldInPlaceStatus", 5},
                                                  {"RemoveHeldInPlaceStatus", 6}};
};
} // namespace engine
