// The lists of "Catalogue.json".
#pragma once
#include "fashion/CatalogueItem.h"

#include <functional>
#include <set>
#include <unordered_map>

namespace game {

struct CatalogueData {
    static void Describe(engine::Describer<CatalogueData>& type);

    // The first item with that id, in the order of the lists below; None searches all kinds.
    const CatalogueItem* Find(std::string_view id, ItemType type = ItemType::None) const;
    // For who knows the class of the item. None, with an error in the log, when it is of another one.
    template <class T>
    const T* Find(std::string_view id) const {
        const CatalogueItem* const item = Find(id);
        const T* const result = dynamic_cast<const T*>(item);
        if (item && !result)
            ReportWrongClass(id);
        return result;
    }

    // Calls it for each item of the kind, None: of all kinds, until it answers false.
    void Enumerate(const std::function<bool(const CatalogueItem&)>& callback, ItemType type = ItemType::None) const;

    std::set<std::string> Tags() const;
    std::set<std::string> ChapterTypeTags() const;

    int32_t m_format = 1;
    std::vector<CatalogueItemHair> m_hair;
    std::vector<CatalogueItemMakeup> m_makeup;
    std::vector<CatalogueItemOutfit> m_outfit;
    std::vector<CatalogueItemShoes> m_shoes;
    std::vector<CatalogueItemEarrings> m_earrings;
    std::vector<CatalogueItemMasksGlasses> m_masksGlasses;
    std::vector<CatalogueItemNeck> m_neck;
    std::vector<CatalogueItemWrist> m_wrist;
    std::vector<CatalogueItemHead> m_head;
    std::vector<CatalogueItemHairColour> m_hairColour;

private:
    static void ReportWrongClass(std::string_view id);
    template <class Visit>
    void VisitLists(ItemType type, Visit&& visit) const;
};

} // namespace game
