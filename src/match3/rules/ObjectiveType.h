// What one objective of a level counts and looks like: an entry of the designers' table of objective types.
#pragma once
#include "engine/core/Asset.h"
#include "match3/rules/DressBoosterData.h"
#include "match3/rules/TileProperties.h"

namespace game {

enum class ObjectiveCollectionType { None, Create, Destroy, TrackAndDestroyAll };

struct ObjectiveType {
    static void Describe(engine::Describer<ObjectiveType>& type);

    // Whether a piece counts that came onto the board or left it.
    bool IsSuitable(TileColour colour, const TileProperties& properties, bool spawned) const;
    // Whether the use of a booster counts.
    bool IsSuitableBooster(int boosterType) const;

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
