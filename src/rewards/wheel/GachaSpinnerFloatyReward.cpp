/*
 * Shows one item with its picture and text, and sends it flying when it is collected. Setup has to
 * come first, since doubling and collecting work on the item and amount that it stores.
 */
#include "rewards/wheel/GachaSpinnerFloatyReward.h"

#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "menu/RewardAnimationHelper.h"

namespace game {

void GachaSpinnerFloatyReward::Describe(engine::Describer<GachaSpinnerFloatyReward>& type) {
    type.Base<Component>()
        .Field<&GachaSpinnerFloatyReward::m_rewardImage>("m_rewardImage")
        .Field<&GachaSpinnerFloatyReward::m_rewardAmountText>("m_rewardAmountText");
}

void GachaSpinnerFloatyReward::Setup(std::string itemID, int amount, const IGetRewardSprite& art, bool duplicate) {
    m_rewardItem = std::move(itemID);
    m_rewardAmount = amount;
    m_duplicate = duplicate;
    // Reads m_rewardItem because itemID has been moved from. An empty text, also when there is no
    // picture, falls back to the plain amount below.
    std::string text = m_rewardImage ? art.ConfigureItemImage(m_rewardItem, *m_rewardImage) : std::string();
    if (duplicate)
        text = "<GACHA_DUPLICATE>";
    if (m_rewardAmountText)
        m_rewardAmountText->SetText(text.empty() ? std::to_string(amount) : text);
}

void GachaSpinnerFloatyReward::Spinner_DoubleReward() {
    m_rewardAmount *= 2;
    if (m_rewardAmountText)
        m_rewardAmountText->SetText(std::to_string(m_rewardAmount));
}

engine::Routine GachaSpinnerFloatyReward::Spinner_CollectRewards() {
    if (RewardAnimationHelper* const flights = RewardAnimationHelper::Instance(); flights && m_rewardImage)
        flights->FlyHome(m_rewardItem, m_rewardAmount, m_rewardImage->GetObject());
    // The caller waits for this routine, so a duplicate stays in view for 3 seconds, anything else
    // for 1.
    co_yield engine::Seconds(m_duplicate ? 3 : 1);
}

} // namespace game
