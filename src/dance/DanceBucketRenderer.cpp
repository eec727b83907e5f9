/*
 * Drives one bucket from empty to full and back, with the counter and the water as two separate
 * followers of m_renderTargetValue. BeginTileFlight sends a piece off, and its landing in
 * TileFlightComplete raises the target. EachFrame then steps the counter towards it one number at
 * a time, while EachFixedStep eases the water. When the counter reaches m_fullValue, Filled turns
 * the bucket round and enables the button; Use empties it and moves on to the next size in the
 * step settings. Setup has to come before Reset and Use, which read those settings through a
 * stored pointer.
 */
#include "dance/DanceBucketRenderer.h"

#include "dance/BucketUsedBanner.h"
#include "dance/DanceBucketTooltip.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Mask.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/DressBoosterData.h"
#include "match3/view/TileRenderer.h"
#include "services/AudioHandler.h"

#include <fmt/format.h>

namespace game {

using engine::Bind;
using engine::Clock;
using engine::Lerp;

void DanceBucketRenderer::Describe(engine::Describer<DanceBucketRenderer>& type) {
    type.Base<Component>()
        .Field<&DanceBucketRenderer::m_bucketBackBackground>("m_bucketBackBackground")
        .Field<&DanceBucketRenderer::m_bucketBoosterPanel>("m_bucketBoosterPanel")
        .Field<&DanceBucketRenderer::m_waterMask>("m_waterMask")
        .Field<&DanceBucketRenderer::m_tileImage>("m_tileImage")
        .Field<&DanceBucketRenderer::m_boosterImage>("m_boosterImage")
        .Field<&DanceBucketRenderer::m_danceMoveImage>("m_danceMoveImage")
        .Field<&DanceBucketRenderer::m_dummyFlyerImage>("m_dummyFlyerImage")
        .Field<&DanceBucketRenderer::m_water1>("m_water1")
        .Field<&DanceBucketRenderer::m_water2>("m_water2")
        .Field<&DanceBucketRenderer::m_waterStatic>("m_waterStatic")
        .Field<&DanceBucketRenderer::m_filledLightBurstTinted>("m_filledLightBurstTinted")
        .Field<&DanceBucketRenderer::m_waterTransform>("m_waterTransform")
        .Field<&DanceBucketRenderer::m_fullTransform>("m_fullTransform")
        .Field<&DanceBucketRenderer::m_emptyTransform>("m_emptyTransform")
        .Field<&DanceBucketRenderer::m_filledLightBurstRoot>("m_filledLightBurstRoot")
        .Field<&DanceBucketRenderer::m_counterText>("m_counterText")
        .Field<&DanceBucketRenderer::m_button>("m_button")
        .Field<&DanceBucketRenderer::m_animator>("m_animator")
        .Field<&DanceBucketRenderer::m_animatorWaterLevel>("m_animatorWaterLevel")
        .Field<&DanceBucketRenderer::m_danceBucketTooltipButton>("m_danceBucketTooltipButton")
        .Field<&DanceBucketRenderer::m_tileArrivesEvent>("m_tileArrivesEvent")
        .Field<&DanceBucketRenderer::m_filledEvent>("m_filledEvent")
        .Field<&DanceBucketRenderer::m_usedEvent>("m_usedEvent")
        .Field<&DanceBucketRenderer::m_counterInterval>("m_counterInterval")
        .Field<&DanceBucketRenderer::m_waterLerpFill>("m_waterLerpFill")
        .Field<&DanceBucketRenderer::m_waterLerpEmpty>("m_waterLerpEmpty")
        .Field<&DanceBucketRenderer::m_mexicanWaveDelay>("m_mexicanWaveDelay")
        .Field<&DanceBucketRenderer::m_mexicanWavePeriod>("m_mexicanWavePeriod");
}

void DanceBucketRenderer::Setup(const DanceBucket::StepSettings& settings, TileColour colour, const DressBoosterData* booster,
                                int index, ObjectFlyer* flyer) {
    // Keeps the address and not a copy, so the settings must outlive the last Reset or Use.
    m_stepSettings = &settings;
    m_tileColour = colour;
    m_flyer = flyer;
    // Buckets set up at the same moment get offsets that differ by the delay: with 0.25 s, index 2
    // starts half a second after index 0, so the waves run along the row.
    m_waveOffset = Clock::GetGameTime() + m_mexicanWaveDelay * index;
    TintWith(BoardProperties::BoardLifeParameters.GetTileColour(colour));
    if (m_boosterImage)
        m_boosterImage->SetSprite(FindBoosterSprite(booster, colour));
    GeneralHelpers::Enable(m_filledLightBurstRoot.Get(), false);
    if (m_button)
        m_button->OnClick().Add(Bind<&DanceBucketRenderer::ButtonPressed>(this));
    BoardManager::OnBoardBecomesStable.Add(Bind<&DanceBucketRenderer::OnBoardBecomesStable>(this));
}

void DanceBucketRenderer::WhenDestroyed() {
    // The event belongs to BoardManager and not to this object, so the binding has to be taken out
    // before the renderer is gone.
    BoardManager::OnBoardBecomesStable.Remove(Bind<&DanceBucketRenderer::OnBoardBecomesStable>(this));
}

void DanceBucketRenderer::TintWith(const engine::Colour& tint) {
    for (const auto& image : {m_water1, m_water2, m_waterStatic, m_filledLightBurstTinted})
        if (image)
            image->SetColour(tint.WithAlpha(image->GetAlpha()));
    if (m_counterText)
        m_counterText->SetColour(tint);
}

// A booster's own icon wins. Without one, the picture is that of the first fire type of its first
// ability, in the given colour; if there is no ability or fire type either, the empty icon is
// returned.
engine::Asset<engine::Sprite> DanceBucketRenderer::FindBoosterSprite(const DressBoosterData* booster, TileColour colour) {
    if (!booster || booster->m_icon || booster->m_abilities.empty() || booster->m_abilities[0].m_fireType.empty())
        return booster ? booster->m_icon : nullptr;
    const TileProperties* const piece = BoardProperties::ReferenceTiles->GetProperties(booster->m_abilities[0].m_fireType[0]);
    // Colours count from 1 here and sprites from 0, so colour 3 takes sprite 2.
    return piece ? piece->GetSprite(int(colour) - 1) : nullptr;
}

void DanceBucketRenderer::SetDanceMoveSprite(const engine::Asset<engine::Sprite>& sprite) {
    for (const auto& image : {m_danceMoveImage, m_tileImage})
        if (image)
            image->SetSprite(sprite);
}
engine::Asset<engine::Sprite> DanceBucketRenderer::GetDanceMoveSprite() const {
    return m_danceMoveImage ? m_danceMoveImage->GetSprite() : nullptr;
}

void DanceBucketRenderer::SetUsedBanner(BucketUsedBanner& banner) {
    m_usedBanner = &banner;
}

void DanceBucketRenderer::SetTooltip(DanceBucketTooltip& tooltip) {
    m_tooltip = &tooltip;
    if (m_danceBucketTooltipButton) {
        m_danceBucketTooltipButton->OnOpen.Add(Bind<&DanceBucketRenderer::OpenTooltip>(this));
        m_danceBucketTooltipButton->OnClose.Add(Bind<&DanceBucketRenderer::CloseTooltip>(this));
    }
    RefreshTooltip();
}
void DanceBucketRenderer::OpenTooltip() {
    if (m_tooltip)
        m_tooltip->Open(GetTransform());
}
void DanceBucketRenderer::CloseTooltip() {
    if (m_tooltip)
        m_tooltip->Close();
}

// A full bucket is pressed to use it.
void DanceBucketRenderer::RefreshTooltip() {
    // Once the bucket is full or locked the button goes away; being disabled makes it close a
    // tooltip that is still held open.
    GeneralHelpers::EnableObject(m_danceBucketTooltipButton.Get(), m_tooltip && !m_showingMove && !m_locked);
    if (m_tooltip)
        m_tooltip->SetFullValue(m_fullValue);
}

void DanceBucketRenderer::ShowThroughCover(const engine::Asset<engine::Material>& material) {
    for (engine::Graphic* const image : GetObject().GetComponentsInChildren<engine::Graphic>(true))
        if (!image->GetObject().GetComponentInParent<engine::Mask>())
            image->SetMaterial(material);
}

void DanceBucketRenderer::Reset() {
    HideMove("Unlocked");
    m_currentWater = 0;
    m_renderTargetValue = m_filledIndex = 0;
    // The size has to be known before SetCounter, which writes it into the text.
    m_fullValue = DanceBucket::GetSize(*m_stepSettings, 0);
    SetCounter(0);
    SetWaterLevel(0);
    RefreshTooltip();
}

// The button is switched off in any case, but the trigger and the end of the light burst are for a
// bucket that was showing its move; the exchange clears the flag and tells which it was.
void DanceBucketRenderer::HideMove(std::string_view trigger) {
    if (m_button)
        m_button->SetInteractable(false);
    if (!std::exchange(m_showingMove, false))
        return;
    SetTrigger(trigger);
    if (m_animator)
        m_animator->Play("Idle", 1);
    GeneralHelpers::Enable(m_filledLightBurstRoot.Get(), false);
}

void DanceBucketRenderer::Lock() {
    m_locked = true;
    SetTrigger("Locked");
    RefreshTooltip();
}
void DanceBucketRenderer::Unlock() {
    m_locked = false;
    SetTrigger("Unlocking");
    RefreshTooltip();
    AudioHandler::PlayOnceThisFrame("ui_BRX_match3_danceBucket_unlock");
}

// What was told to the animator is lost while the object is away.
void DanceBucketRenderer::WhenEnabled() {
    if (m_locked)
        SetTrigger("Locked");
    else if (m_showingMove)
        SetTrigger("FlipToDanceMove");
}

void DanceBucketRenderer::SetTrigger(std::string_view trigger) {
    if (m_animator)
        m_animator->SetTrigger(trigger);
}

void DanceBucketRenderer::BeginTileFlight(const TileRenderer& renderer, int count) {
    const uint32_t own = renderer.GetProperties().m_objectiveCollectSFXID;
    const auto image = renderer.GetImage();
    // The count travels with the flight and is added on landing, so the counter does not run ahead
    // of the picture. A piece whose sound ID is 0 gets the common collect sound.
    ObjectFlyer::Fly(m_flyer.Get(), image ? &image->GetRect() : nullptr, m_tileImage ? &m_tileImage->GetRect() : nullptr,
                     Bind<&DanceBucketRenderer::TileFlightComplete>(
                         this, Arrival{count, own ? own : engine::HashName("ui_BRX_match3_dressBoost_collect")}));
}

void DanceBucketRenderer::TileFlightComplete(Arrival arrival) {
    // Anything over the size is dropped: 9 of 10 with 3 more gives 10. EachFrame tests for
    // equality with m_fullValue, so the target must not pass it.
    m_renderTargetValue = std::min(m_fullValue, m_renderTargetValue + arrival.count);
    if (m_animatorWaterLevel)
        m_animatorWaterLevel->SetTrigger("Go");
    AudioHandler::PlayOnceThisFrame(arrival.sound);
}

// The time also runs while nothing changes, so that the first step comes at once.
void DanceBucketRenderer::EachFrame() {
    m_timeSinceCountChange += Clock::GetDeltaTime();
    if (m_renderedValue == m_renderTargetValue || m_timeSinceCountChange < m_counterInterval)
        return;
    // Set to zero instead of being reduced by the interval, so a long frame still moves the
    // counter by one number.
    m_timeSinceCountChange = 0;
    SetCounter(m_renderedValue + (m_renderTargetValue > m_renderedValue ? 1 : -1));
    m_tileArrivesEvent.Raise();
    if (m_renderedValue == m_fullValue && !m_showingMove)
        Filled();
}

void DanceBucketRenderer::SetCounter(int value) {
    m_renderedValue = value;
    if (m_counterText)
        m_counterText->SetText(fmt::format("{}/{}", value, m_fullValue));
}

void DanceBucketRenderer::Filled() {
    m_filledEvent.Raise();
    SetTrigger("FlipToDanceMove");
    // Set before RefreshTooltip, which takes the tooltip button away while a move is shown.
    m_showingMove = true;
    RefreshTooltip();
    AudioHandler::PlayOnceThisFrame("ui_BRX_match3_dressBoost_full");
    if (m_button)
        m_button->SetInteractable(true);
    // Counts a wave due within 1.5 s as already shown, so the bucket does not turn back just after
    // it has turned round. With a period of 4 and 7 s since the offset, GetWave(1.5) is int(8.5 /
    // 4) = 2; the wave at 8 s is skipped and the next comes at 12 s.
    m_lastWaveIndex = GetWave(1.5);
    GeneralHelpers::Enable(m_filledLightBurstRoot.Get(), false); // begins anew
    GeneralHelpers::Enable(m_filledLightBurstRoot.Get(), true);
}

int DanceBucketRenderer::GetWave(double delay) const {
    return int((Clock::GetGameTime() - m_waveOffset + delay) / m_mexicanWavePeriod);
}

void DanceBucketRenderer::EachFixedStep() {
    const auto target = float(m_renderTargetValue);
    if (m_currentWater != target) {
        // Goes a fixed part of what is left, so it slows down near the target: with 0.1, water at
        // 0 and a target of 10 moves to 1, 1.9, 2.71.
        m_currentWater += (target > m_currentWater ? m_waterLerpFill : m_waterLerpEmpty) * (target - m_currentWater);
        // Such steps get ever smaller, so the last bit is jumped; that also gives one clear moment
        // to stop the animation. Resetting Go first keeps one still waiting from starting it
        // again.
        if (std::abs(target - m_currentWater) < 0.001f) {
            m_currentWater = target;
            if (m_animatorWaterLevel) {
                m_animatorWaterLevel->ResetTrigger("Go");
                m_animatorWaterLevel->SetTrigger("Stop");
            }
        }
        SetWaterLevel(m_currentWater / float(m_fullValue));
    }
    if (!m_showingMove || GetWave(0) <= m_lastWaveIndex)
        return;
    m_lastWaveIndex = GetWave(0);
    if (m_animator)
        m_animator->Play("FlipToBooster", 1);
}

// Moves the bottom and top edges between their empty and full places and leaves x alone. If the
// bottom is at -80 when empty and 0 when full, level 0.25 puts it at -60.
void DanceBucketRenderer::SetWaterLevel(float level) {
    if (!m_waterTransform || !m_emptyTransform || !m_fullTransform)
        return;
    const auto between = [&](auto get) { return Lerp((*m_emptyTransform.*get)().y, (*m_fullTransform.*get)().y, level); };
    m_waterTransform->SetOffsetMin({m_waterTransform->GetOffsetMin().x, between(&engine::RectTransform::GetOffsetMin)});
    m_waterTransform->SetOffsetMax({m_waterTransform->GetOffsetMax().x, between(&engine::RectTransform::GetOffsetMax)});
}

void DanceBucketRenderer::ButtonPressed() {
    if (m_boardStable && m_showingMove)
        Use();
}

void DanceBucketRenderer::Use() {
    m_usedEvent.Raise();
    HideMove("FlipToFilling");
    // With SetCounter(0) below, target and counter agree at once, so the number does not run down;
    // the water still has its way to go and drains in EachFixedStep.
    m_renderTargetValue = 0;
    // The last size repeats: with three sizes the index goes 0, 1, 2, 2. The cast to int comes
    // before the subtraction, so an empty list gives -1, which max lifts to 0.
    m_filledIndex = std::min(m_filledIndex + 1, std::max(int(m_stepSettings->m_bucketSize.size()) - 1, 0));
    m_fullValue = DanceBucket::GetSize(*m_stepSettings, m_filledIndex);
    SetCounter(0);
    RefreshTooltip();
    AudioHandler::PlayOnceThisFrame("ui_BRX_match3_dressBoost_createBomb");
    if (m_usedBanner && !SuperQuibTime::HasBegun())
        m_usedBanner->Trigger();
    // Comes last, so listeners meet a bucket that is already set to empty and has its new size.
    OnUse.Raise();
}

} // namespace game
