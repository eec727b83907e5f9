// The catalogue of all that can be worn, with its pictures. Reach it through CatalogueHandler::Instance().
#pragma once
#include "fashion/CatalogueData.h"
#include "fashion/ClippedMeshes.h"
#include "fashion/ThumbnailManager.h"
#include "fashion/UnlockInfo.h"

namespace engine {
class Image;
} // namespace engine

namespace game {

class PlayerProfile;

// A designers' table: content/data/CatalogueManager.json.
class CatalogueManager {
public:
    using CatalogueData = game::CatalogueData;
    using UnlockInfo = game::UnlockInfo;

    // Sent when the answers of GetUnlockInfo have changed.
    static constexpr std::string_view UNLOCKS_CHANGED = "CatalogueManagerUnlocksChanged";

    // The file of the content bundle "Economy" that holds the catalogue.
    struct Bundle {
        // Asked again as long as it is empty.
        static std::string BundleVersion();
    };
    static void Describe(engine::Describer<CatalogueManager>& type);

    // Shows the item's thumbnail: the default picture when it has none, tinted for colours of skin and eyes.
    void ConfigureItemImage(std::string_view itemID, engine::Image& image) const;
    void ConfigureItemImage(const CatalogueItem* item, engine::Image& image) const;
    // The thumbnail, or the default picture.
    engine::Asset<engine::Sprite> GetSpriteForItem(const CatalogueItem* item) const;

    // None when nothing unlocks it: callers take it as not available.
    std::optional<UnlockInfo> GetUnlockInfo(const CatalogueItem* item) const;
    // Nothing keeps the player from having it.
    bool CheckIfUnlockedItem(const CatalogueItem& item) const;
    bool CheckIfOwnedOrUnlocked(const CatalogueItem& item, const PlayerProfile& profile) const;

    // The catalogue read anew. A broken newer file is passed over for the one that came with the game.
    static CatalogueData LoadAllItems();

    CatalogueData m_catalogueData; // stays where it is for the whole run: keep pointers to its items
    MaterialManager m_matManager;
    TextureManager m_textureManager;
    MeshManager m_meshManager;
    ClippedMeshes m_clippedMeshes; // of this catalogue's clothes
    ThumbnailManager m_thumbnailManager;
    engine::Asset<engine::Sprite> m_defaultItemSprite;

private:
    engine::Asset<engine::Sprite> FindThumbnail(const CatalogueItem* item) const;
};

} // namespace game
