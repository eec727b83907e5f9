// The designers' tables that levels are made with.
#pragma once
#include "match3/rules/ObjectiveTypes.h"

#include <map>
#include <span>
#include <string>
#include <string_view>

namespace game {

// The colours of tiles that clothes help with, by the tags of the catalogue: content/data/TileColourTags.json.
class TileColourTags {
public:
    static void Describe(engine::Describer<TileColourTags>& type);

    // Of the first tag that has one, else TileColourNone.
    TileColour GetColourBoosterColour(std::span<const std::string> tags) const;
    TileColour GetColourBoosterColour(std::string_view tag) const;

    std::map<std::string, TileColour, std::less<>> m_colours;
};

struct BoardGeneratorData {
    // Sets the tables of BoardProperties, unless they are there.
    static void Load();

    static inline engine::Asset<game::ObjectiveTypes> ObjectiveTypes;
};

} // namespace game
