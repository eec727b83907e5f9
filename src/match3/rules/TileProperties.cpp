/*
 * Turns the designers' table of tile kinds into quick answers for the rules. Loading fills the
 * described fields, then ReferenceTiles::Setup runs TileProperties::Setup on each entry and
 * indexes the entries by kind. Queries such as HasProperty, CanFall and GetMatchCode read the
 * values derived there, so a changed entry keeps its old answers until Setup runs again. The
 * getters by index share one clamped lookup.
 */
#include "match3/rules/TileProperties.h"

#include "engine/core/Describe.h"
#include "engine/core/Hash.h"
#include "engine/display/Sprite.h"
#include "match3/rules/ReferenceTiles.h"

namespace game {

namespace {
// The type of the fallback is the type of the result, so texts come back as views into the list
// and hold only while it is unchanged. With three entries, index 7 gives entry 2, and
// TileColourNone - 1, which is -1, gives entry 0.
template <class T, class Otherwise>
auto GetClamped(const std::vector<T>& list, int index, Otherwise otherwise) {
    return list.empty() ? otherwise : Otherwise(list[size_t(std::clamp(index, 0, int(list.size()) - 1))]);
}
} // namespace

// The derived bits, flags, match codes and ids are not listed here, because Setup makes them anew
// from these fields.
void TileProperties::Describe(engine::Describer<TileProperties>& type) {
    type.Field<&TileProperties::m_tileType>("m_tileType")
        .Field<&TileProperties::m_referenceTile>("m_referenceTile")
        .Field<&TileProperties::m_tileProperties>("m_tileProperties")
        .Field<&TileProperties::m_sprites>("m_sprites")
        .Field<&TileProperties::m_colours>("m_colours")
        .Field<&TileProperties::m_tileTerms>("m_tileTerms")
        .Field<&TileProperties::m_startingHealth>("m_startingHealth")
        .Field<&TileProperties::m_nextTileType>("m_nextTileType")
        .Field<&TileProperties::m_clickOutcome>("m_clickOutcome")
        .Field<&TileProperties::m_countdownOutcome>("m_countdownOutcome")
        .Field<&TileProperties::m_shape>("m_shape")
        .Field<&TileProperties::m_scale>("m_scale")
        .Field<&TileProperties::m_healthlossVFXName>("m_healthlossVFXName")
        .Field<&TileProperties::m_vanishVFXName>("m_vanishVFXName")
        .Field<&TileProperties::m_spawnVFXName>("m_spawnVFXName")
        .Field<&TileProperties::m_arriveAtExitVFXName>("m_arriveAtExitVFXName")
        .Field<&TileProperties::m_healthlossSFXName>("m_healthlossSFXName")
        .Field<&TileProperties::m_vanishSFXName>("m_vanishSFXName")
        .Field<&TileProperties::m_spawnSFXName>("m_spawnSFXName")
        .Field<&TileProperties::m_objectiveCollectSFXName>("m_objectiveCollectSFXName")
        .Field<&TileProperties::m_arriveAtExitSFXName>("m_arriveAtExitSFXName")
        .Field<&TileProperties::m_spawnSprites>("m_spawnSprites")
        .Field<&TileProperties::m_vanishSprites>("m_vanishSprites")
        .Field<&TileProperties::m_spawnScale>("m_spawnScale")
        .Field<&TileProperties::m_vanishScale>("m_vanishScale")
        .Field<&TileProperties::m_normalScale>("m_normalScale")
        .Field<&TileProperties::m_vanishDelayTime>("m_vanishDelayTime")
        .Field<&TileProperties::m_editorAlternative>("m_editorAlternative")
        .Field<&TileProperties::m_movesPerObjective>("m_movesPerObjective")
        .Field<&TileProperties::m_minVariance>("m_minVariance")
        .Field<&TileProperties::m_maxVariance>("m_maxVariance")
        .Field<&TileProperties::m_maxSpawnsPerTurn>("m_maxSpawnsPerTurn")
        .Field<&TileProperties::m_floatyScoreColour>("m_floatyScoreColour");
}

void TileProperties::Setup() {
    // The bits must be complete before the lines below, which ask HasProperty. Starting from 0
    // lets a repeated Setup drop properties that have left the list; one listed twice just sets
    // the same bit again.
    m_propertyBits = 0;
    for (const TileProperty property : m_tileProperties)
        m_propertyBits |= PropertyBits(property);
    m_isAnyBomb = game::IsAnyBomb(m_tileType);
    // A balloon never counts as falling, even if its entry doesn't say Static.
    m_canFall = !HasProperty(TileProperty::Static) && m_tileType != TileType::Balloon;
    m_onlyFalls = m_canFall && m_shape == TileShape::Single && !HasProperty(TileProperty::EatableByExits);
    // YinYang ticks by its kind alone, without the BombCountdown property.
    m_ticks = HasProperty(TileProperty::BombCountdown) || m_tileType == TileType::YinYang;
    const bool isWildcard = m_tileType == TileType::Wildcard;
    // The marks lie above the four bits of the colour. A box of TileColour3 gets 0x13 and a plain
    // piece 0x03, so the two codes differ, while two boxes of that colour are equal.
    const int mark = isWildcard ? kMatchesAnyColour : m_tileType == TileType::Box ? kMatchesBoxes : 0;
    for (int colour = 0; colour < int(std::size(m_matchCodes)); ++colour) {
        // Ordinary kinds match only in TileColour1 to TileColour9. A wildcard gets a code in every
        // column, even for TileColourNone, where 0 | 0x20 gives 0x20. Without Match3able the whole
        // row stays 0.
        const bool isMatchable = isWildcard || (colour >= int(TileColour1) && colour <= int(TileColour9));
        m_matchCodes[colour] = uint8_t(isMatchable && HasProperty(TileProperty::Match3able) ? colour | mark : 0);
    }

    // The ids are copies, so a name that is changed later needs another Setup before its id
    // follows.
    m_healthLossVFXID = engine::HashName(m_healthlossVFXName);
    m_vanishVFXID = engine::HashName(m_vanishVFXName);
    m_spawnVFXID = engine::HashName(m_spawnVFXName);
    m_arriveAtExitVFXID = engine::HashName(m_arriveAtExitVFXName);
    m_healthLossSFXID = engine::HashName(m_healthlossSFXName);
    m_vanishSFXID = engine::HashName(m_vanishSFXName);
    m_spawnSFXID = engine::HashName(m_spawnSFXName);
    m_objectiveCollectSFXID = engine::HashName(m_objectiveCollectSFXName);
    m_arriveAtExitSFXID = engine::HashName(m_arriveAtExitSFXName);
}

engine::Asset<engine::Sprite> TileProperties::GetSprite(int index) const {
    return GetClamped(m_sprites, index, engine::Asset<engine::Sprite>());
}
engine::Asset<engine::Sprite> TileProperties::GetSpawnSprite(int index) const {
    return GetClamped(m_spawnSprites, index, engine::Asset<engine::Sprite>());
}
engine::Asset<engine::Sprite> TileProperties::GetVanishSprite(int index) const {
    return GetClamped(m_vanishSprites, index, engine::Asset<engine::Sprite>());
}
engine::Colour TileProperties::GetColour(int index) const {
    return GetClamped(m_colours, index, engine::Colour());
}
std::string_view TileProperties::GetTileTerm(int index) const {
    return GetClamped(m_tileTerms, index, std::string_view());
}

void ReferenceTiles::Describe(engine::Describer<ReferenceTiles>& type) {
    // AfterLoad ties Setup to loading, so the entries and the lookup are derived once the table
    // has been read.
    type.Field<&ReferenceTiles::m_tileProperties>("m_tileProperties").AfterLoad<&ReferenceTiles::Setup>();
}

void ReferenceTiles::Setup() {
    m_lookup.fill(0);
    for (size_t i = 0; i < m_tileProperties.size(); ++i) {
        m_tileProperties[i].Setup();
        // The lookup holds index + 1, which leaves 0 for kinds without an entry: the first entry
        // is stored as 1. If a kind is listed twice, the later entry wins. A byte has room for 255
        // entries.
        m_lookup[size_t(m_tileProperties[i].m_tileType)] = uint8_t(i + 1);
    }
}

} // namespace game
