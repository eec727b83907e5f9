// How rare things look: a designers' table, content/data/TierSettings.json.
#pragma once
#include "engine/display/Sprite.h"
#include "fashion/CatalogueItem.h"

namespace game {

class TierSettings {
public:
    struct TierDefinition {
        static void Describe(engine::Describer<TierDefinition>& type);

        engine::Colour Colour{1, 1, 1, 1};
        std::string Name;
        engine::Asset<engine::Sprite> Frame;
    };
    static void Describe(engine::Describer<TierSettings>& type);

    // White and without a name or frame for a tier that the table lacks.
    static const TierDefinition& Get(CatalogueItem::Tier tier);

    std::map<CatalogueItem::Tier, TierDefinition> TierDefinitions;
};

} // namespace game
