// What an owned prize became: it flies to where it belongs.
#pragma once
#include "engine/core/Component.h"
#include "rewards/gacha/GachaItem.h"

namespace engine {
class Text;
}

namespace game {

class GachaSpinnerFloatyReward final : public engine::Component, public GachaSpinnerItem {
public:
    static void Describe(engine::Describer<GachaSpinnerFloatyReward>& type);

    // Has to run before the two overrides, which use the item and amount stored here.
    void Setup(std::string itemID, int amount, const IGetRewardSprite& art, bool duplicate);

    void Spinner_DoubleReward() override;
    engine::Routine Spinner_CollectRewards() override;

private:
    // Either may be unset: without the picture nothing flies, without the text no amount is
    // written.
    engine::Ref<engine::Image> m_rewardImage;
    engine::Ref<engine::Text> m_rewardAmountText;

    std::string m_rewardItem;
    int m_rewardAmount = 0;
    // Chosen in Setup, read again for the waiting time.
    bool m_duplicate = false;
};

} // namespace game
