#include "fashion/FashionTypes.h"

#include "engine/core/Component.h"
#include "engine/data/Content.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CatalogueItemInfoDisplay.h"
#include "fashion/TierSettings.h"

namespace game {

void RegisterFashionTypes() {
    engine::RegisterTypes<CatalogueHandler, CatalogueItemInfoDisplay>();
    engine::RegisterTable<CatalogueManager>();
    engine::RegisterTable<TierSettings>();
}

} // namespace game
