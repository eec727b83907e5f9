/*
 * Searches and walks the catalogue, which keeps a separate list for each kind of item. Find,
 * Enumerate and the collectors of tags all go through VisitLists, which fixes the order of the
 * lists, picks those of the wanted kind and stops as soon as a visitor answers false.
 */
#include "fashion/CatalogueData.h"

#include "engine/core/Log.h"

#include <algorithm>

namespace game {

// Gives the lists in their order, as long as the visitor answers true.
template <class Visit>
void CatalogueData::VisitLists(ItemType type, Visit&& visit) const {
    // A list of another kind counts as answered with true, so the chain below goes on. For Shoes,
    // the first three lists are passed over, the fourth is visited, and the rest are passed over
    // too.
    const auto visitList = [&](const auto& list, ItemType kind) {
        return (type != ItemType::None && type != kind) || visit(list);
    };
    static_cast<void>(visitList(m_hair, ItemType::Hair) && visitList(m_makeup, ItemType::Makeup) &&
                      visitList(m_outfit, ItemType::Outfit) && visitList(m_shoes, ItemType::Shoes) &&
                      visitList(m_earrings, ItemType::Earrings) && visitList(m_masksGlasses, ItemType::MasksGlasses) &&
                      visitList(m_neck, ItemType::Neck) && visitList(m_wrist, ItemType::Wrist) &&
                      visitList(m_head, ItemType::Head) && visitList(m_hairColour, ItemType::HairColour));
}

const CatalogueItem* CatalogueData::Find(std::string_view id, ItemType type) const {
    const CatalogueItem* result = nullptr;
    if (id.empty())
        return result;
    VisitLists(type, [&](const auto& list) {
        const auto found = std::find_if(list.begin(), list.end(), [&](const CatalogueItem& item) { return item.m_itemID == id; });
        // Points into the list itself, so it holds only as long as that vector isn't changed.
        result = found == list.end() ? nullptr : &*found;
        return !result;
    });
    return result;
}

void CatalogueData::Enumerate(const std::function<bool(const CatalogueItem&)>& callback, ItemType type) const {
    // An empty list answers true and the walk goes on. The algorithm takes the callback by value,
    // so each list gets a copy: whatever has to last from one list to the next must be captured by
    // reference, as the tag collectors do.
    VisitLists(type, [&](const auto& list) { return std::all_of(list.begin(), list.end(), callback); });
}

std::set<std::string> CatalogueData::Tags() const {
    std::set<std::string> tags;
    Enumerate([&](const CatalogueItem& item) {
        tags.insert(item.m_tags.begin(), item.m_tags.end());
        return true;
    });
    return tags;
}

std::set<std::string> CatalogueData::ChapterTypeTags() const {
    std::set<std::string> tags;
    Enumerate([&](const CatalogueItem& item) {
        tags.insert(item.m_chapterTypeTags.begin(), item.m_chapterTypeTags.end());
        return true;
    });
    return tags;
}

void CatalogueData::ReportWrongClass(std::string_view id) {
    engine::LogError("The item " + std::string(id) + " is of another kind");
}

void CatalogueData::Describe(engine::Describer<CatalogueData>& type) {
    type.Field<&CatalogueData::m_format>("m_format")
        .Field<&CatalogueData::m_hair>("m_hair")
        .Field<&CatalogueData::m_makeup>("m_makeup")
        .Field<&CatalogueData::m_outfit>("m_outfit")
        .Field<&CatalogueData::m_shoes>("m_shoes")
        .Field<&CatalogueData::m_earrings>("m_earrings")
        .Field<&CatalogueData::m_masksGlasses>("m_masksGlasses")
        .Field<&CatalogueData::m_neck>("m_neck")
        .Field<&CatalogueData::m_wrist>("m_wrist")
        .Field<&CatalogueData::m_head>("m_head")
        .Field<&CatalogueData::m_hairColour>("m_hairColour");
}

} // namespace game
