/*
 * Opens a shop offer popup with the item's picture, then fills the item panel inside it if the
 * popup has one; without a catalogue handler the popup has no picture.
 */
#include "fashion/CatalogueItemPopup.h"

#include "fashion/CatalogueHandler.h"
#include "fashion/CatalogueItemInfoDisplay.h"

namespace game {

SimplePopup* CreatePopupForCatalogueItem(SimplePopupCreator& creator, const CatalogueItem& item, std::string title,
                                         std::string text) {
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    creator.SetupPopupForType(std::move(title), std::move(text),
                              handler ? handler->GetCatalogueManager().GetSpriteForItem(&item) : nullptr,
                              SimplePopupCreator::PopupType::ShopOffer);
    SimplePopup* const popup = creator.CreatePopup();
    // The panel may start switched off, so it is activated before it is filled.
    if (auto* const info = popup ? popup->GetComponentInChildren<CatalogueItemInfoDisplay>(true) : nullptr) {
        info->GetObject().SetActive(true);
        info->Setup(item);
    }
    return popup;
}

} // namespace game
