/*
 * Fills a panel with the words and tier colours of an item, or with bare words for a booster. Both
 * Setup methods and Hide first set m_item and then call ShowWords, which reads it to decide
 * whether the tier images are shown. The widgets are optional and are tested before use.
 */
#include "fashion/CatalogueItemInfoDisplay.h"

#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "fashion/TierSettings.h"
#include "framework/GeneralHelpers.h"

namespace game {

void CatalogueItemInfoDisplay::Describe(engine::Describer<CatalogueItemInfoDisplay>& type) {
    type.Base<Component>()
        .Field<&CatalogueItemInfoDisplay::m_name>("m_name")
        .Field<&CatalogueItemInfoDisplay::m_colourName>("m_colourName")
        .Field<&CatalogueItemInfoDisplay::m_description>("m_description")
        .Field<&CatalogueItemInfoDisplay::m_dressBoosterGroup>("m_dressBoosterGroup")
        .Field<&CatalogueItemInfoDisplay::m_panelBackground>("m_panelBackground")
        .Field<&CatalogueItemInfoDisplay::m_tierText>("m_tierText")
        .Field<&CatalogueItemInfoDisplay::m_tierColouredImages>("m_tierColouredImages");
}

// Keeps a pointer to the item, not a copy, so the item must outlive its time on the panel. Items
// in the manager's catalogue stay in place for the whole run.
void CatalogueItemInfoDisplay::Setup(const CatalogueItem& item) {
    const TierSettings::TierDefinition& tier = TierSettings::Get(item.m_tier);
    m_item = &item;
    ShowWords(item.NameTag(), item.DescriptionTag());
    if (m_name && m_colourName)
        m_name->SetColour(tier.Colour);
    if (m_panelBackground)
        m_panelBackground->SetColour(tier.Colour);
    if (m_tierText)
        m_tierText->SetText(tier.Name);
    for (const auto& image : m_tierColouredImages)
        if (image)
            image->SetColour(tier.Colour);
}

// Clearing m_item before ShowWords is what switches the tier images off.
void CatalogueItemInfoDisplay::Setup(std::string title, std::string description) {
    m_item = nullptr;
    ShowWords(title, description);
}

void CatalogueItemInfoDisplay::Hide() {
    m_item = nullptr;
    ShowWords({}, {});
}

// An item or booster without a description shows none, and its line takes no room.
void CatalogueItemInfoDisplay::ShowWords(const std::string& name, const std::string& description) {
    if (m_name) {
        m_name->SetText(name);
        m_name->GetObject().SetActive(true);
    }
    if (m_description) {
        m_description->SetText(description);
        // Switches the whole object off for an empty text, and on again when the next item has
        // one.
        m_description->GetObject().SetActive(!description.empty());
    }
    for (const auto& image : m_tierColouredImages)
        GeneralHelpers::EnableObject(image.Get(), m_item != nullptr);
    if (m_dressBoosterGroup)
        m_dressBoosterGroup->SetActive(false);
}

} // namespace game
