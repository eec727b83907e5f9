// What the opening of a prize box and the prize wheel show their rewards with.
#pragma once
#include "engine/core/Routine.h"

#include <string>
#include <string_view>

namespace engine {
class Image;
}

namespace game {

// One reveal of an opening: a card, the coins, an outfit. Each routine ends when its part is over.
class GachaItem {
public:
    virtual ~GachaItem() = default;
    virtual void Box_PreShow() {} // before the box opens, for what takes a while
    virtual engine::Routine Box_Show() = 0;
    virtual engine::Routine Box_Hide() = 0;
};

// What the prize wheel shows the reward with.
class GachaSpinnerItem {
public:
    virtual ~GachaSpinnerItem() = default;
    virtual engine::Routine Spinner_CollectRewards() = 0;
    virtual void Spinner_DoubleReward() = 0;
};

// Knows the pictures of rewards.
class IGetRewardSprite {
public:
    virtual ~IGetRewardSprite() = default;
    // Puts the picture of an inventory id on the image. Gives the name to show instead of the amount, as a term, or nothing.
    virtual std::string ConfigureItemImage(std::string_view itemID, engine::Image& image) const = 0;
};

// "x 3"
std::string CreateAmountText(int amount);

} // namespace game
