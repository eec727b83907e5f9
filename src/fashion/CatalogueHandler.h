// Loads the catalogue when it is first asked for, and keeps it for the whole run.
#pragma once
#include "fashion/CatalogueManager.h"
#include "framework/Singleton.h"

namespace game {

class CatalogueHandler final : public Singleton<CatalogueHandler> {
public:
    // Sent once it is loaded.
    static constexpr std::string_view CATALOGUE_LOADED = "CatalogueLoaded";
    static void Describe(engine::Describer<CatalogueHandler>& type);

    void WhenCreated() override;

    bool IsLoaded() const { return m_isLoaded; }
    CatalogueManager& GetCatalogueManager() const { return *m_catalogueManager; }

    engine::Asset<CatalogueManager> m_catalogueManager; // never none once the handler is there

private:
    bool m_isLoaded = false;
};

} // namespace game
