/*
 * Fills the catalogue manager as soon as the component is created, then announces it.
 */
#include "fashion/CatalogueHandler.h"

#include "framework/InstantMessageSystem.h"

namespace game {

void CatalogueHandler::Describe(engine::Describer<CatalogueHandler>& type) {
    type.Base<Component>();
}

void CatalogueHandler::WhenCreated() {
    m_catalogueManager = engine::Asset<CatalogueManager>("CatalogueManager");
    // Without such an asset an empty manager takes its place, since GetCatalogueManager
    // dereferences it unchecked.
    if (!m_catalogueManager)
        m_catalogueManager = engine::Asset<CatalogueManager>(std::make_shared<CatalogueManager>());
    m_catalogueManager->m_catalogueData = CatalogueManager::LoadAllItems();
    // Set before the message, so that receivers already find it loaded.
    m_isLoaded = true;
    InstantMessageSystem::SendMessage(CATALOGUE_LOADED);
}

} // namespace game
