#include "rewards/wheel/GachaSpinnerFloatyReward.h"

#include "engine/canvas/Image.h"
#include "engine/core/Transform.h"
#include "engine/data/Clone.h"
#include "engine/text/Text.h"
#include "menu/BottomBarController.h"
#include "menu/LifeManager.h"
#include "menu/MenuScreenType.h"
#include "player/PlayerProfile.h"
#include "rewards/RewardAnimationHelper.h"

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
    RewardAnimationHelper* const flights = RewardAnimationHelper::Instance();
    const bool areCoins = m_rewardItem == PlayerProfile::ms_SoftCurrencyID;
    if (flights && m_rewardImage && (areCoins || m_rewardItem == PlayerProfile::ms_HardCurrencyID)) {
        flights->FlyCurrency(areCoins ? CurrencyType::Coins : CurrencyType::Diamonds, m_rewardAmount,
                             m_rewardImage->GetTransform().GetPosition());
    } else if (flights && m_rewardImage) {
        const bool areLives = m_rewardItem == PlayerProfile::ms_livesID || m_rewardItem == PlayerProfile::ms_InfiniteLivesID;
        const LifeManager* const lives = areLives ? LifeManager::Instance() : nullptr;
        const BottomBarController* const bar = areLives ? nullptr : BottomBarController::Instance();
        const engine::Component* const target = lives ? static_cast<engine::Component*>(lives->GetHeartImage())
                                                : bar ? static_cast<engine::Component*>(bar->GetButton(int(MenuScreenType::Play)))
                                                      : nullptr;
        if (target) {
            engine::SceneObject& copy = engine::Clone(m_rewardImage->GetObject(), &GetObject());
            flights->UIItemFly(copy, target->GetTransform().GetPosition(), UIObjectMover::Audio::None);
            m_rewardImage->GetObject().SetActive(false);
        }
    }
    co_yield engine::Seconds(m_duplicate ? 3 : 1);
}

} // namespace game
