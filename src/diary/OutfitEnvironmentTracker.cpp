/*
 * Keeps the profile's map from owned outfits to places up to date. Each inventory message runs
 * Update, which looks up outfits not yet seen in the current chapter and saves the profile only if
 * a place has changed.
 */
#include "diary/OutfitEnvironmentTracker.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "fashion/CatalogueHandler.h"
#include "framework/InstantMessageSystem.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/SceneController.h"

namespace game {

OutfitEnvironmentTracker::OutfitEnvironmentTracker() {
    InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, engine::Bind<&OutfitEnvironmentTracker::Update>(this));
}

OutfitEnvironmentTracker::~OutfitEnvironmentTracker() {
    // Must name the same method and object as the constructor did, or messages would still reach a
    // tracker that is gone.
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, engine::Bind<&OutfitEnvironmentTracker::Update>(this));
}

// What a chapter claims is its place; the others belong where the player first had them.
bool OutfitEnvironmentTracker::Update() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    const SceneController* const scenes = SceneController::Instance();
    // Nothing has been marked as seen yet, so the next message tries again.
    if (!profile || !catalogue || !scenes || !DiaryManager::ProgressTracker())
        return false;
    // A new chapter may be the first to claim an outfit, so all of them are looked up again.
    if (const std::string chapter = DiaryManager::ProgressTracker()->LatestDayID().ChapterID; chapter != m_lastChapter) {
        m_seenOutfits.clear();
        m_lastChapter = chapter;
    }
    auto& places = profile->Inventory.OutfitEnvironments;
    bool isChanged = false;
    for (const CatalogueItemOutfit& outfit : catalogue->GetCatalogueManager().m_catalogueData.m_outfit) {
        // Outfits not owned aren't marked, so they are checked again with each message.
        if (m_seenOutfits.contains(outfit.m_itemID) || !profile->CheckIfOwnItem(outfit.m_itemID))
            continue;
        m_seenOutfits.insert(outfit.m_itemID);
        const DiaryChapterListChapter* const chapter = DiaryManager::UnlockInfo()->FirstChapterForOutfit(outfit);
        if (!chapter && places.contains(outfit.m_itemID))
            continue;
        // Creates an empty entry for a new outfit, which then differs from any named place and
        // causes a save.
        std::string& place = places[outfit.m_itemID];
        const std::string& found = chapter ? chapter->EnvironmentScene : scenes->CurrentEnvironment();
        isChanged |= place != found;
        place = found;
    }
    if (isChanged)
        PlayerManager::SavePlayerProfile();
    return false;
}

} // namespace game
