// Questions and notices about something to wear: they show it, what it is called and how rare it is.
#pragma once
#include "ui/SimplePopupCreator.h"

namespace game {

class CatalogueItem;

// Opens the popup that the creator describes; its text comes below what the item says of itself. None when there is no such
// popup.
SimplePopup* CreatePopupForCatalogueItem(SimplePopupCreator& creator, const CatalogueItem& item, std::string title,
                                         std::string text = {});

} // namespace game
