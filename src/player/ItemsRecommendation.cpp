/*
 * Saves and restores the recommended outfits as XML. Write and Read come in pairs, one for a
 * single item and one for a set of three; the list, the dictionary and the tournament's set are
 * all built from them. Both sides of a pair have to use the same element names, and the
 * enumerations are stored as numbers, so renumbering them would change the meaning of existing
 * saves.
 */
#include "player/ItemsRecommendation.h"

#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

namespace {

void Write(XmlWriterNode node, const BoughtItem& item) {
    node.AddSaveDataValueString("ItemId", item.ItemId, false);
    node.AddSaveDataValueInt("ItemType", int32_t(item.ItemType));
}

// The recommendation type is put beside the item's own values in the same element, which lets the
// BoughtItem functions handle the shared part.
void Write(XmlWriterNode node, const RecommendedItems& items) {
    for (const RecommendedItem& item : items.Items) {
        const XmlWriterNode child = node.AddChild("RecommendedItem");
        Write(child, static_cast<const BoughtItem&>(item));
        child.AddSaveDataValueInt("RecommendedItemType", int32_t(item.RecommendedItemType));
    }
}

bool Read(XmlReaderNode node, BoughtItem& item) {
    item.ItemId = node.GetFirstChild("ItemId").GetSaveDataValueString();
    item.ItemType = ItemType(node.GetFirstChild("ItemType").GetSaveDataValueInt());
    return true;
}

bool Read(XmlReaderNode node, RecommendedItems& items) {
    // Places are filled from the front, in the order of the elements. With two elements, places 0
    // and 1 are read and place 2 keeps what it had; a fourth element is skipped, as are elements
    // of other names.
    auto item = items.Items.begin();
    for (const XmlReaderNode child : node) {
        if (child.GetName() != "RecommendedItem" || item == items.Items.end())
            continue;
        Read(child, static_cast<BoughtItem&>(*item));
        item->RecommendedItemType = RecommendedItemType(child.GetFirstChild("RecommendedItemType").GetSaveDataValueInt());
        ++item;
    }
    return true;
}

} // namespace

void ItemsRecommendation::SerialiseXml(XmlWriterNode node) const {
    node.AddList("BoughtOutfitsToRecommend", m_boughtItems,
                 [](XmlWriterNode child, const BoughtItem& item) { Write(child, item); });
    node.AddDictionaryStringKey("CampaignRecommendedItems", m_campaignRecommendedItems,
                                [](XmlWriterNode child, const RecommendedItems& items) { Write(child, items); });
    node.AddSaveDataValueInt("PreviousTournamentSeed", PreviousTournamentSeed);
    Write(node.AddChild("ItemRecommendedForTournament"), m_itemsRecommendedForTournament);
}

void ItemsRecommendation::DeserialiseXml(XmlReaderNode node) {
    node.GetFirstChild("BoughtOutfitsToRecommend").ReadList(m_boughtItems, [](XmlReaderNode child, BoughtItem& item) {
        return Read(child, item);
    });
    node.GetFirstChild("CampaignRecommendedItems")
        .ReadDictionaryStringKey(m_campaignRecommendedItems,
                                 [](XmlReaderNode child, RecommendedItems& items) { return Read(child, items); });
    Read(node.GetFirstChild("ItemRecommendedForTournament"), m_itemsRecommendedForTournament);
    // Read after the set although it was written before it: elements are found by name, so the
    // order doesn't matter.
    PreviousTournamentSeed = node.GetFirstChild("PreviousTournamentSeed").GetSaveDataValueInt();
}

} // namespace game
