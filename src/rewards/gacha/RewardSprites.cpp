/*
 * Finds the picture for an inventory id and puts it on an image, trying the screen's own table,
 * then the catalogue, then the boosters.
 */
#include "rewards/gacha/RewardSprites.h"

#include "engine/canvas/Image.h"
#include "engine/core/Describe.h"
#include "fashion/CatalogueHandler.h"
#include "match3/play/OffBoardBoosterInfo.h"

namespace game {

void RewardSprites::Describe(engine::Describer<RewardSprites>& type) {
    type.Field<&RewardSprites::m_sprites>("sprites");
}

engine::Asset<engine::Sprite> RewardSprites::Find(std::string_view key) const {
    const auto found = m_sprites.find(key);
    return found == m_sprites.end() ? nullptr : found->second;
}

std::string RewardSprites::ConfigureItemImage(std::string_view itemID, engine::Image& image) const {
    // Comes before every branch, so that a tint left by an item shown earlier does not colour the
    // next picture.
    image.SetColour({1, 1, 1, 1});
    // A picture in the table wins over the catalogue, and then no name tag is returned, even for
    // an id that the catalogue knows.
    if (const auto sprite = Find(itemID)) {
        image.SetSprite(sprite);
        return {};
    }
    if (const CatalogueHandler* const handler = CatalogueHandler::Instance()) {
        const CatalogueManager& catalogue = handler->GetCatalogueManager();
        if (const CatalogueItem* const item = catalogue.m_catalogueData.Find(itemID)) {
            catalogue.ConfigureItemImage(item, image);
            return item->NameTag();
        }
    }
    if (const OffBoardBoosterInfo::BoosterInfo* const booster = OffBoardBoosterInfo::Instance().GetInfo(itemID))
        image.SetSprite(booster->m_sprite);
    return {};
}

std::string CreateAmountText(int amount) {
    return "x " + std::to_string(amount);
}

} // namespace game
