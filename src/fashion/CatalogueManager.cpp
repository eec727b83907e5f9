/*
 * Loads the catalogue, picks pictures for its items and tells whether an item is unlocked.
 * Pictures come from the thumbnail manager, with a default sprite when it has none. Unlock answers
 * are gathered from the item itself and then from the unlock services, and the ownership check
 * builds on them.
 */
#include "fashion/CatalogueManager.h"

#include "engine/canvas/Image.h"
#include "framework/JSONBundle.h"
#include "player/PlayerProfile.h"

namespace game {

namespace {

constexpr std::string_view kBundle = "Economy";
constexpr std::string_view kFile = "Catalogue.json";

} // namespace

std::string CatalogueManager::Bundle::BundleVersion() {
    static std::string version;
    // Only a version that is not empty is kept; from then on it stays the same for the whole run.
    if (version.empty())
        version = GetCurrentBundleVersion(kBundle);
    return version;
}

// Returns a fresh catalogue and leaves m_catalogueData alone; the caller decides where it goes.
CatalogueData CatalogueManager::LoadAllItems() {
    CatalogueData data;
    JSONBundle(std::string(kBundle), std::string(kFile)).LoadBundle(data);
    return data;
}

void CatalogueManager::ConfigureItemImage(std::string_view itemID, engine::Image& image) const {
    ConfigureItemImage(m_catalogueData.Find(itemID), image);
}

void CatalogueManager::ConfigureItemImage(const CatalogueItem* item, engine::Image& image) const {
    const engine::Asset<engine::Sprite> thumbnail = FindThumbnail(item);
    const auto* const head = thumbnail ? nullptr : dynamic_cast<const CatalogueItemHead*>(item);
    const bool isColour = head && (head->m_subType == HeadType::SkinColour || head->m_subType == HeadType::EyeColour);
    // The colour is set in every case, because an image that is used again would otherwise keep
    // the tint of the item before.
    image.SetColour(isColour ? head->m_colour : engine::Colour{1, 1, 1, 1});
    image.SetSprite(thumbnail ? thumbnail : m_defaultItemSprite);
}

engine::Asset<engine::Sprite> CatalogueManager::GetSpriteForItem(const CatalogueItem* item) const {
    const engine::Asset<engine::Sprite> thumbnail = FindThumbnail(item);
    return thumbnail ? thumbnail : m_defaultItemSprite;
}

engine::Asset<engine::Sprite> CatalogueManager::FindThumbnail(const CatalogueItem* item) const {
    if (!item)
        return {};
    return m_thumbnailManager.GetThumbnail(item->m_thumbnailOverride.empty() ? item->m_itemID : item->m_thumbnailOverride);
}

std::optional<UnlockInfo> CatalogueManager::GetUnlockInfo(const CatalogueItem* item) const {
    if (!item)
        return std::nullopt;
    if (item->m_unlockedByDefault)
        return UnlockInfo{};
    // The order decides: an item that both the diary and a daily reward give reports the diary.
    auto info = UnlockServices::Get().GetDiaryUnlockInfo(*item);
    return info ? info : UnlockServices::Get().GetDailyRewardUnlockInfo(*item);
}

bool CatalogueManager::CheckIfUnlockedItem(const CatalogueItem& item) const {
    const std::optional<game::UnlockInfo> lock = GetUnlockInfo(&item);
    // No answer counts as locked, just like a lock type other than Unlocked.
    return lock && lock->m_lockType == LockType::Unlocked;
}

bool CatalogueManager::CheckIfOwnedOrUnlocked(const CatalogueItem& item, const PlayerProfile& profile) const {
    return profile.CheckIfOwnItem(item.m_itemID) || CheckIfUnlockedItem(item);
}

void CatalogueManager::Describe(engine::Describer<CatalogueManager>& type) {
    type.Field<&CatalogueManager::m_thumbnailManager>("m_thumbnailManager")
        .Field<&CatalogueManager::m_defaultItemSprite>("m_defaultItemSprite");
}

} // namespace game
