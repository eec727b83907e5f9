// The outfits that were recommended before levels, so that the player finds the same ones again.
#pragma once
#include "player/ItemType.h"
#include "saves/IXmlUtilSerialisable.h"

#include <array>
#include <map>
#include <string>
#include <vector>

namespace game {

enum class RecommendedItemType : int32_t { Random, Bought, Reroll };

struct BoughtItem {
    std::string ItemId;
    game::ItemType ItemType = game::ItemType::None;
};

struct RecommendedItem final : BoughtItem {
    game::RecommendedItemType RecommendedItemType = game::RecommendedItemType::Random;
};

struct RecommendedItems {
    std::array<RecommendedItem, 3> Items; // the outfit, then two accessories
};

struct ItemsRecommendation final : IXmlUtilSerialisable {
    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    std::vector<BoughtItem> m_boughtItems; // recommended before any others, the oldest first
    std::map<std::string, RecommendedItems, std::less<>> m_campaignRecommendedItems; // by level, until it is won
    RecommendedItems m_itemsRecommendedForTournament;
    int32_t PreviousTournamentSeed = 0; // of the board that they belong to
};

} // namespace game
