/*
 * Compares each hair colour with the kinds of hair in the catalogue and logs the kinds for which
 * the colour has no variant.
 */
#include "WardrobeCheck.h"

#include "engine/core/Log.h"
#include "fashion/CatalogueManager.h"

#include <fmt/format.h>

using namespace game;

void CheckWardrobe() {
    const CatalogueData catalogue = CatalogueManager::LoadAllItems();
    for (const CatalogueItemHairColour& colour : catalogue.m_hairColour) {
        const std::set<std::string> suited = colour.m_meshProperties.Variants();
        // A set, so that a kind shared by many hairs is named once for each colour.
        std::set<std::string> missing;
        // Colour and hair only have to match if both have the same m_femaleItem.
        for (const CatalogueItemHair& hair : catalogue.m_hair)
            if (hair.m_femaleItem == colour.m_femaleItem && !suited.contains(hair.m_meshType))
                missing.insert(hair.m_meshType);
        for (const std::string& kind : missing)
            engine::LogError(
                fmt::format("Economy/Catalogue.json, {}: it has no colours for hair of the kind \"{}\"", colour.m_itemID, kind));
    }
}
