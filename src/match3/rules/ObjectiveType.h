// What one objective of a level counts and looks like: an entry of the designers' table of objective types.
#pragma once
#include "engine/core/Asset.h"
#include "match3/rules/DressBoosterData.h"
#include "match3/rules/TileProperties.h"

namespace game {

class Tile;

// What an objective may count: a piece that goes or comes, or a booster that is fired. All that rules ask about stands here.
struct CountedPiece {
    static constexpr int kNoBooster = -1;

    // As the board has it. TileRenderer::GetCountedPiece is the same as the player sees it.
    static CountedPiece Of(const Tile& tile, bool spawned);

    TileColour m_colour = TileColourNone;
    const TileProperties* m_properties = nullptr; // none for an empty cell or a booster
    int m_value = 1;
    bool m_spawned = false;
    bool m_opens = false; // there is one more inside
    int m_boosterType = kNoBooster;
};

enum class ObjectiveCollectionType { None, Create, Destroy, TrackAndDestroyAll };

struct ObjectiveType {
    static void Describe(engine::Describer<ObjectiveType>& type);

    // The one rule of what counts, for the story, for cups and for lessons.
    bool IsSuitable(const CountedPiece& piece) const;

    std::string m_idString;
    ObjectiveCollectionType m_collectionType = ObjectiveCollectionType::None;
    std::vector<TileColour> m_suitableTileColours; // empty: any
    std::vector<TileType> m_suitableTileTypes;     // empty: any
    std::vector<TileType> m_unsuitableTileTypes;
    std::vector<TileProperty> m_suitableTileProperties; // not empty: the piece needs one of them
    std::vector<int> m_suitableBoosterTypes;
    engine::Asset<engine::Sprite> m_sprite;
    bool m_flySprite = true;
    std::string m_objectivesBannerText;
    std::string m_objectivesBannerText2;
    std::vector<DressAbilityTarget> m_boosterTargetting;
    std::string m_spriteTerm;
};

} // namespace game

namespace engine {
template <>
struct EnumerationNames<game::ObjectiveCollectionType> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"Create", 1}, {"Destroy", 2}, {"TrackAndDestroyAll", 3}};
};
} // namespace engine
