/*
 * Builds a prize wheel out of a template and drives its movement, lights and upgrades. Create
 * makes the wheel and runs Setup, which clones one segment and one bar for each prize. SetAngle
 * then turns the wheel and tilts the pointer to match. An upgrade takes two calls: SetupUpgrade
 * works out and stores the new look, and PerformUpgrade shows it when the moment has come.
 */
#include "rewards/wheel/GachaSpinner.h"

#include "engine/animation/Animator.h"
#include "engine/core/Transform.h"
#include "engine/data/Clone.h"
#include "engine/data/Template.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "shop/ShopOfferInstance.h"
#include "ui/GachaAssetsManager.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Image;

namespace {

// Each bar between two prizes takes the pointer along for a part of its way, and lets it go.
float GetPointerTilt(float degrees, size_t segments) {
    constexpr float kPush = 0.2f, kRelease = 0.32f; // parts of a segment
    constexpr float kTilt = -24;
    // The bars stand half a segment away from the middle of a prize, hence the 0.5. With 8
    // segments, 0 degrees gives a part of 0.5 and no tilt. At 27 degrees the part is 0.1 and the
    // tilt -12; it reaches -24 at 0.2 and is back to zero at 0.32.
    const float passed = degrees / 360 * float(segments) + 0.5f;
    // Rounding down, not towards zero, keeps the part within 0 and 1 for negative angles too.
    const float part = passed - std::floor(passed);
    return part < kPush ? kTilt * part / kPush : kTilt * std::max(0.0f, (kRelease - part) / (kRelease - kPush));
}

} // namespace

void SpinnerSegment::Describe(engine::Describer<SpinnerSegment>& type) {
    type.Base<Component>()
        .Field<&SpinnerSegment::m_backgroundL>("m_backgroundL")
        .Field<&SpinnerSegment::m_backgroundR>("m_backgroundR")
        .Field<&SpinnerSegment::m_upgradeBackgroundL>("m_upgradeBackgroundL")
        .Field<&SpinnerSegment::m_upgradeBackgroundR>("m_upgradeBackgroundR")
        .Field<&SpinnerSegment::m_rewardParent>("m_rewardParent")
        .Field<&SpinnerSegment::m_reward>("m_reward")
        .Field<&SpinnerSegment::m_rewardAmount>("m_rewardAmount")
        .Field<&SpinnerSegment::m_upgradeRewardAmount>("m_upgradeRewardAmount")
        .Field<&SpinnerSegment::m_animator>("m_animator");
}

void SpinnerSegment::Setup(float angle, float spread, const Look& look, const engine::Asset<engine::Sprite>& reward,
                           const std::string& amount) {
    // Both are stored first because SetLook reads them, now and again when the segment is
    // upgraded.
    m_angle = angle;
    m_spread = spread;
    GeneralHelpers::EnableObject(m_upgradeBackgroundL.Get(), false);
    GeneralHelpers::EnableObject(m_upgradeBackgroundR.Get(), false);
    GeneralHelpers::EnableObject(m_upgradeRewardAmount.Get(), false);
    SetLook(m_backgroundL.Get(), m_backgroundR.Get(), look);
    if (m_rewardParent)
        m_rewardParent->GetTransform().SetLocalAngles({0, 0, angle});
    if (m_reward)
        m_reward->SetSprite(reward);
    if (m_rewardAmount)
        m_rewardAmount->SetText(amount);
}

void SpinnerSegment::SetLook(Image* left, Image* right, const Look& look) const {
    constexpr struct {
        Image::Origin origin;
        float offset;
    } kQuadrants[] = {
        {Image::Origin::Top, 0}, {Image::Origin::Right, 90}, {Image::Origin::Bottom, 180}, {Image::Origin::Left, -90}};
    if (!left || !right)
        return;
    // The number is an index into the table above, so the order there matters. Values outside are
    // clamped: 7 is taken as 3, the left side.
    const auto& quadrant = kQuadrants[size_t(std::clamp(look.quadrant, 0, 3))];
    for (Image* const image : {left, right}) {
        image->SetFill(Image::Fill::Radial, quadrant.origin, image == right);
        image->SetFillAmount(m_spread * 0.5f / 360);
        image->SetSprite(look.sprite);
        image->GetTransform().SetLocalAngles({0, 0, quadrant.offset + m_angle});
    }
}

// Needs the angle and spread from Setup. The upgrade images have their own objects, and the plain
// ones are not switched off here.
void SpinnerSegment::Upgrade(const Look& look, const std::string& amount) {
    GeneralHelpers::EnableObject(m_upgradeBackgroundL.Get(), true);
    GeneralHelpers::EnableObject(m_upgradeBackgroundR.Get(), true);
    GeneralHelpers::EnableObject(m_upgradeRewardAmount.Get(), true);
    SetLook(m_upgradeBackgroundL.Get(), m_upgradeBackgroundR.Get(), look);
    if (m_upgradeRewardAmount)
        m_upgradeRewardAmount->SetText(amount);
    if (m_animator)
        m_animator->SetTrigger("upgrade");
}

void GachaSpinner::SegmentUpgrade::Describe(engine::Describer<SegmentUpgrade>& type) {
    type.Field<&SegmentUpgrade::m_sprite>("m_sprite").Field<&SegmentUpgrade::m_quadrant>("m_quadrant");
}

void GachaSpinner::Describe(engine::Describer<GachaSpinner>& type) {
    type.Base<Component>()
        .Field<&GachaSpinner::m_referenceSeparatingBar>("m_referenceSeparatingBar")
        .Field<&GachaSpinner::m_referenceSpinnerSegment>("m_referenceSpinnerSegment")
        .Field<&GachaSpinner::m_spinningTransform>("m_spinningTransform")
        .Field<&GachaSpinner::m_flashingLights>("m_flashingLights")
        .Field<&GachaSpinner::m_pointer>("m_pointer")
        .Field<&GachaSpinner::m_segmentUpgrades>("m_segmentUpgrades")
        .Field<&GachaSpinner::m_rewardSprites>("m_rewardSprites");
}

// Null when the offer has no wheel definition that can be loaded, or when the template is not
// there.
GachaSpinner* GachaSpinner::Create(const ShopOfferInstance& offer, engine::SceneObject& parent) {
    const auto definition = GachaSpinnerDefinition::Load(offer);
    return definition ? Create(offer, *definition, parent) : nullptr;
}

GachaSpinner* GachaSpinner::Create(const ShopOfferInstance& offer, const GachaSpinnerDefinition& definition,
                                   engine::SceneObject& parent) {
    const bool isForMoney = offer.PurchaseType() == ShopPurchaseType::IAP;
    const engine::Asset<engine::Template> original(isForMoney ? "PaidPrizeWheel" : "PrizeWheel");
    auto* const wheel = original ? &original->InstantiateAs<GachaSpinner>(&parent) : nullptr;
    if (wheel)
        wheel->Setup(offer, definition);
    return wheel;
}

// Meant for a new wheel, because segments are added to m_spinnerSegments without clearing it.
// Their order is that of the definition, and SetupUpgrade relies on the two having the same
// indices.
void GachaSpinner::Setup(const ShopOfferInstance& offer, const GachaSpinnerDefinition& definition) {
    GeneralHelpers::EnableObject(m_referenceSpinnerSegment.Get(), false);
    GeneralHelpers::Enable(m_referenceSeparatingBar.Get(), false);
    const float spread = 360.0f / float(definition.Segments.size());
    for (size_t i = 0; m_referenceSpinnerSegment && i < definition.Segments.size(); ++i) {
        // With 8 prizes the spread is 45 degrees: segment 2 stands at 90, and the bar after it at
        // 112.5.
        const float angle = float(i) * spread;
        SpinnerSegment& segment = engine::Clone(*m_referenceSpinnerSegment, m_referenceSpinnerSegment->GetObject().GetParent());
        segment.Setup(angle, spread, GetLook(definition.GetLevelIndex(offer, i), i), GetRewardSprite(definition.Segments[i]),
                      definition.Segments[i].DescribeAmount(definition.GetLevel(offer, i).Amount));
        // The pattern was switched off above, so its clone has to be switched on, which happens
        // once it is filled in.
        segment.GetObject().SetActive(true);
        m_spinnerSegments.emplace_back(&segment);
        if (!m_referenceSeparatingBar)
            continue;
        engine::SceneObject& bar = engine::Clone(*m_referenceSeparatingBar, m_referenceSeparatingBar->GetParent());
        bar.GetTransform().SetLocalAngles({0, 0, angle + spread * 0.5f});
        bar.SetActive(true);
    }
    SetLightsAnimation(LightsAnimation::ThreeLights);
}

SpinnerSegment::Look GachaSpinner::GetLook(size_t level, size_t segment) const {
    if (m_segmentUpgrades.empty())
        return {};
    // Levels beyond the last look keep that one. Sprites and quadrants each repeat along the wheel
    // by their own count, so two sprites alternate; with an odd number of segments the last and
    // the first then look the same.
    const SegmentUpgrade& look = m_segmentUpgrades[std::min(level, m_segmentUpgrades.size() - 1)];
    return {look.m_sprite.empty() ? nullptr : look.m_sprite[segment % look.m_sprite.size()],
            look.m_quadrant.empty() ? 0 : look.m_quadrant[segment % look.m_quadrant.size()]};
}

// The icon named by the segment goes first. A box of boosters takes the common "boosters" picture
// if the table has one, other boxes the image of their type. What is left, including a box while
// there is no assets manager, is looked up as a booster and then in the table.
engine::Asset<engine::Sprite> GachaSpinner::GetRewardSprite(const GachaSpinnerSegment& segment) const {
    if (const auto icon = m_rewardSprites.Find(segment.Icon))
        return icon;
    const GachaAssetsManager* const boxes = GachaAssetsManager::Instance();
    if (segment.IsBox() && boxes) {
        const bool hasBoosters = boxes->GetGachaTagType(segment.GachaBox) == GachaAssetsManager::TagType::Booster;
        const auto boosters = hasBoosters ? m_rewardSprites.Find("boosters") : nullptr;
        return boosters ? boosters : boxes->GetImage(boxes->GetBoxType(segment.GachaBox));
    }
    const auto* const booster = OffBoardBoosterInfo::Instance().GetInfo(segment.GetItem());
    return booster ? booster->m_sprite : m_rewardSprites.Find(segment.GetItem());
}

void GachaSpinner::SetLightsAnimation(LightsAnimation lights) {
    if (!m_flashingLights)
        return;
    // Read before Play changes the state, so that the single light goes on from the point which
    // the last animation had reached.
    const float time = m_flashingLights->GetCurrentState().normalisedTime;
    if (lights == LightsAnimation::OneLight)
        m_flashingLights->Play("Lights1", 0, time);
    else
        m_flashingLights->Play(lights == LightsAnimation::Flashing ? "LightsFlash" : "Lights3");
}

// The angle may pass 360, as the tilt depends only on the place within a segment. Before Setup
// there are no segments, and the pointer stays upright.
void GachaSpinner::SetAngle(float degrees) {
    if (m_pointer)
        m_pointer->GetTransform().SetLocalAngles({0, 0, GetPointerTilt(degrees, m_spinnerSegments.size())});
    if (m_spinningTransform)
        m_spinningTransform->GetTransform().SetLocalAngles({0, 0, degrees});
}

// The segment must be an index of the definition, which is read before the checks. False means
// that there is no higher level to show.
bool GachaSpinner::SetupUpgrade(const ShopOfferInstance& offer, const GachaSpinnerDefinition& definition, size_t segment) {
    const std::vector<GachaSpinnerLevel>& levels = definition.Segments[segment].Levels;
    const size_t next = definition.GetLevelIndex(offer, segment) + 1;
    // Cleared before the checks, so that after a refusal PerformUpgrade does nothing instead of
    // showing an earlier upgrade.
    m_segmentToUpgrade = nullptr;
    // The next level needs a look of its own: GetLook would clamp a missing one to the last, and
    // the segment would not seem to change.
    if (next >= m_segmentUpgrades.size() || next >= levels.size() || segment >= m_spinnerSegments.size())
        return false;
    m_segmentToUpgrade = m_spinnerSegments[segment];
    m_newSegmentLook = GetLook(next, segment);
    m_newSegmentAmount = definition.Segments[segment].DescribeAmount(levels[next].Amount);
    return true;
}

void GachaSpinner::PerformUpgrade() {
    if (m_segmentToUpgrade)
        m_segmentToUpgrade->Upgrade(m_newSegmentLook, m_newSegmentAmount);
}

} // namespace game
