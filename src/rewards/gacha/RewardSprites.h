// The pictures of everything that can be won, by inventory id.
#pragma once
#include "engine/core/Describe.h"
#include "engine/display/Sprite.h"
#include "rewards/gacha/GachaItem.h"

#include <map>

namespace game {

// Those of a screen's own table, else the catalogue's, else the boosters'. An unknown id leaves the image as it is.
class RewardSprites final : public IGetRewardSprite {
public:
    static void Describe(engine::Describer<RewardSprites>& type);

    // None for an id that the table lacks.
    engine::Asset<engine::Sprite> Find(std::string_view key) const;
    std::string ConfigureItemImage(std::string_view itemID, engine::Image& image) const override;

private:
    std::map<std::string, engine::Asset<engine::Sprite>, std::less<>> m_sprites;
};

} // namespace game
