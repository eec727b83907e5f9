/*
 * Dresses a card from one reward and flies it from a start place to an end place. Setup must come
 * before Box_Show, because the flight reads its curves and timing from the flow that Setup keeps;
 * SetupGeneric alone dresses a card that has no flow. SetTarget gives the flight its ends, and
 * Box_Show then moves, scales and tilts the card frame by frame. A converted duplicate shows the
 * item the player had already, and at the end of its flight the flow takes over to turn it into
 * currency.
 */
#include "rewards/gacha/GachaCard.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/TierSettings.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "menu/RewardAnimationHelper.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaFlow.h"
#include "services/AudioHandler.h"
#include "ui/TimeToText.h"

namespace game {

namespace {

// Endless hearts are given by the minute.
std::string DescribeAmount(const std::string& itemID, int amount) {
    // An amount of 30 gives 1800 seconds. The amount is widened to 64 bits before it is
    // multiplied, so a large number of minutes cannot overflow.
    return itemID == PlayerProfile::ms_InfiniteLivesID ? TimeToText::GetTimeFromSeconds(int64_t(amount) * 60)
                                                       : CreateAmountText(amount);
}

} // namespace

void GachaCard::Describe(engine::Describer<GachaCard>& type) {
    type.Base<Component>()
        .Field<&GachaCard::m_image>("m_image")
        .Field<&GachaCard::m_text>("m_text")
        .Field<&GachaCard::m_animator>("m_animator")
        .Field<&GachaCard::m_rootAnimator>("m_rootAnimator")
        .Field<&GachaCard::m_duplicateScale>("m_duplicateScale")
        .Field<&GachaCard::m_cardFlipWaitSeconds>("m_cardFlipWaitSeconds")
        .Field<&GachaCard::m_frame>("m_frame")
        .Field<&GachaCard::m_vfx_common>("m_vfx_common")
        .Field<&GachaCard::m_vfx_rare>("m_vfx_rare")
        .Field<&GachaCard::m_vfx_legendary>("m_vfx_legendary")
        .Field<&GachaCard::m_boosterFrame>("m_boosterFrame")
        .Action("MidFlipAnimEvent", &GachaCard::MidFlipAnimEvent)
        .NeedsRect();
}

void GachaCard::Setup(GachaFlow& flow, const Item& item) {
    m_flow = &flow;
    SetupGeneric(item, flow.GetRewardSprites());
}

void GachaCard::SetupGeneric(const Item& item, const IGetRewardSprite& art) {
    m_item = item;
    // After a conversion m_itemID and m_amount already hold the currency that is paid. Picture,
    // name and rarity come from the item it was converted from.
    const std::string& shown = item.m_convertedFrom.empty() ? item.m_itemID : item.m_convertedFrom;
    const std::string name = m_image ? art.ConfigureItemImage(shown, *m_image) : std::string();
    if (m_text) {
        // The name comes back from the art along with the picture. Without a name, or without an
        // image to configure, the text is the amount.
        m_text->SetText(name.empty() ? DescribeAmount(item.m_itemID, item.m_amount) : name);
        // Set in both cases, so that a card dressed again with an amount does not keep the
        // capitals of an earlier name.
        m_text->SetUpperCase(!name.empty());
    }
    ShowRarity(shown);
}

void GachaCard::ShowRarity(std::string_view id) {
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    const CatalogueItem* const item = handler ? handler->GetCatalogueManager().m_catalogueData.Find(id) : nullptr;
    // What the catalogue does not know, such as a currency or a booster, counts as Common and
    // lights the common effect.
    const CatalogueItem::Tier tier = item ? item->m_tier : CatalogueItem::Tier::Common;
    const bool isBooster = !item && OffBoardBoosterInfo::Instance().GetInfo(id);
    if (m_frame)
        m_frame->SetSprite(isBooster ? m_boosterFrame : TierSettings::Get(tier).Frame);
    GeneralHelpers::Enable(m_vfx_common.Get(), tier == CatalogueItem::Tier::Common);
    GeneralHelpers::Enable(m_vfx_rare.Get(), tier == CatalogueItem::Tier::Rare);
    GeneralHelpers::Enable(m_vfx_legendary.Get(), tier == CatalogueItem::Tier::Legendary);
}

void GachaCard::SetTarget(engine::Vector2 start, engine::Vector2 end, float scale, float tilt) {
    m_startPos = start;
    m_endPos = end;
    m_scale = scale;
    m_tilt = tilt;
    // The card waits at its start from now on, not only from the first frame of Box_Show.
    GetRect().SetAnchoredPosition(start);
}

void GachaCard::AnimateDoubleReward() {
    if (m_animator)
        m_animator->SetTrigger("doubleReward");
}
void GachaCard::ShowDoubleAmount() {
    // Only the text changes. m_amount stays single, so a second call shows the same number: 50
    // becomes 100 and stays 100.
    if (m_text)
        m_text->SetText(DescribeAmount(m_item.m_itemID, m_item.m_amount * 2));
}
void GachaCard::FlyHome() const {
    if (RewardAnimationHelper* const flights = RewardAnimationHelper::Instance(); flights && m_image)
        flights->FlyHome(m_item.m_itemID, m_item.m_amount, m_image->GetObject());
}
void GachaCard::MidFlipAnimEvent() {
    // By now the card of a duplicate has shown the item's name; from here on it shows how much
    // currency came for it.
    if (m_text)
        m_text->SetText(std::to_string(m_item.m_amount));
}

engine::Routine GachaCard::Box_Show() {
    const GachaFlow::CardFlight& flight = m_flow->GetCardFlight();
    const bool isDuplicate = !m_item.m_convertedFrom.empty();
    // With m_scale 0.8 and the default factor of 1.4 a duplicate lands at 1.12.
    const float fullScale = m_scale * (isDuplicate ? m_duplicateScale : 1);
    bool hasSlammed = false;
    GetObject().SetActive(true);
    for (float time = 0; time < flight.m_duration;) {
        time += engine::Clock::GetDeltaTime();
        // The last frame may overshoot the duration. Capped at 1, the card still ends exactly at
        // the ends of its curves and at its full tilt.
        const float part = std::min(time / flight.m_duration, 1.0f);
        GetRect().SetAnchoredPosition(engine::LerpUnclamped(m_startPos, m_endPos, flight.m_completionCurve.Evaluate(part, part)));
        GetRect().SetLocalScale(engine::Vector3(fullScale * flight.m_scaleCurve.Evaluate(part, 1)));
        GetRect().SetLocalAngles({0, 0, m_tilt * part});
        // The exchange is reached only after the slam time has passed and gives false once, so
        // sound and banner come a single time per flight.
        if (time > flight.m_slamAudioTime && !std::exchange(hasSlammed, true)) {
            AudioHandler::Play("ui_BRX_gacha_prize_slam");
            if (isDuplicate)
                m_flow->DuplicateBanner();
        }
        co_yield engine::NextFrame();
    }
    if (!isDuplicate)
        co_return;
    // Time to see which item is a duplicate before the card turns; a tap cuts it short.
    co_yield m_flow->WaitForSecondsOrTap(m_cardFlipWaitSeconds);
    if (m_rootAnimator)
        m_rootAnimator->SetTrigger("CardFlip");
    co_yield m_flow->ExplodeIntoCurrency(&GetObject(), m_item);
}

engine::Routine GachaCard::Spinner_CollectRewards() {
    co_yield engine::Seconds(1);
}

} // namespace game
