/*
 * Shows a hint over a bucket for as long as one pointer holds it. DanceBucketTooltipButton follows
 * that pointer and raises OnOpen and OnClose, which DanceBucketRenderer passes on to Open and
 * Close of the tooltip. Open shows the object at once, while Close starts the closing animation
 * and Leave switches the object off afterwards. They share m_wantOpen, so that a new press during
 * the animation is not lost.
 */
#include "dance/DanceBucketTooltip.h"

#include "dance/DanceBucketRenderer.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/DressBoosterData.h"

#include <algorithm>

namespace game {

void DanceBucketTooltip::Describe(engine::Describer<DanceBucketTooltip>& type) {
    type.Base<Component>()
        .Field<&DanceBucketTooltip::m_body>("m_body")
        .Field<&DanceBucketTooltip::m_tileImage>("m_tileImage")
        .Field<&DanceBucketTooltip::m_arrowImage>("m_arrowImage")
        .Field<&DanceBucketTooltip::m_resultImage>("m_resultImage")
        .Field<&DanceBucketTooltip::m_resultText>("m_resultText")
        .Field<&DanceBucketTooltip::m_counterText>("m_counterText")
        .Field<&DanceBucketTooltip::m_animator>("m_animator");
}

void DanceBucketTooltip::Setup(TileColour colour, const DressBoosterData* booster) {
    if (m_tileImage)
        m_tileImage->SetSprite(BoardProperties::ReferenceTiles->GetProperties(TileType::Tile)->GetSprite(int(colour) - 1));
    if (m_arrowImage)
        m_arrowImage->SetColour(BoardProperties::BoardLifeParameters.GetTileColour(colour).WithAlpha(m_arrowImage->GetAlpha()));
    if (m_resultImage)
        m_resultImage->SetSprite(DanceBucketRenderer::FindBoosterSprite(booster, colour));
    if (m_resultText && booster)
        m_resultText->SetText("<" + booster->m_descriptionTerm + ">");
}

void DanceBucketTooltip::SetFullValue(int size) {
    if (m_counterText)
        m_counterText->SetText(std::to_string(size));
}

void DanceBucketTooltip::Open(const engine::Transform& bucket) {
    constexpr float kMargin = 16;
    m_wantOpen = true;
    GetTransform().SetPosition(bucket.GetPosition());
    GetObject().SetActive(true);
    const engine::RectTransform* const screen = GeneralHelpers::GetTransform(GetObject().GetParent());
    if (!m_body || !screen)
        return;
    const float x = GetTransform().GetLocalPosition().x;
    const engine::Rect area = screen->GetRect();
    const float room = m_body->GetWidth() / 2 + kMargin;
    // The body's place is relative to the tooltip, so x is taken off again after clamping. On a
    // screen from -400 to 400 with a body 300 wide, room is 166; a bucket at -350 is clamped to
    // -234, which moves the body 116 to the right.
    m_body->SetAnchoredPosition({std::clamp(x, area.x + room, area.Right() - room) - x, m_body->GetAnchoredPosition().y});
}

void DanceBucketTooltip::Close() {
    if (!std::exchange(m_wantOpen, false) || !GetObject().IsActiveInHierarchy())
        return;
    if (m_animator)
        m_animator->SetTrigger("close");
    StartRoutine(Leave());
}

engine::Routine DanceBucketTooltip::Leave() {
    // Gives the animator a frame to take up the trigger before its state is asked for.
    co_yield engine::NextFrame();
    while (m_animator && !m_animator->HasEnded("BucketTooltipClose"))
        co_yield engine::NextFrame();
    GetObject().SetActive(false);
    if (m_wantOpen) // the finger is back
        GetObject().SetActive(true);
}

void DanceBucketTooltipButton::Describe(engine::Describer<DanceBucketTooltipButton>& type) {
    type.Base<InputTarget>();
}

void DanceBucketTooltipButton::WhenPointerDown(engine::PointerEvent& event) {
    // A second finger is ignored, and WhenPointerUp heeds the first one alone.
    if (m_pointer)
        return;
    m_pointer = event.pointer;
    OnOpen.Raise();
}

void DanceBucketTooltipButton::WhenPointerUp(engine::PointerEvent& event) {
    if (m_pointer == event.pointer)
        Close();
}

void DanceBucketTooltipButton::Close() {
    // Clears the pointer before raising, so one press gives at most one OnClose, and being
    // disabled without a press gives none.
    if (std::exchange(m_pointer, std::nullopt))
        OnClose.Raise();
}

} // namespace game
