/*
 * Holds small independent motions, each of which changes the transform, the colour or the sprite
 * of its object step by step. Some follow the game time directly and keep no state; the pulser and
 * the sprite cycler count down values of their own and put the original scale back when they are
 * disabled.
 */
#include "ui/Motions.h"

#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Clock;
using engine::Vector3;

namespace {

// Fully saturated, as bright as can be. The hue goes round from 0 to 1.
engine::Colour FromHue(float hue) {
    // Each channel is a trapezoid over six parts of the circle, moved by its shift. Hue 0 gives 1,
    // 0, 0, which is red; hue 1/3 gives 0, 1, 0, which is green.
    const auto part = [hue](float shift) { return engine::Clamp01(std::abs(std::fmod(hue * 6 + shift, 6.f) - 3) - 1); };
    return {part(0), part(4), part(2), 1};
}

} // namespace

void Rotator::Describe(engine::Describer<Rotator>& type) {
    type.Base<Component>().Field<&Rotator::m_rotation>("m_rotation");
}

void Rotator::EachFrame() {
    engine::Transform& transform = GetTransform();
    // Multiplied on the right, so the turn is about the object's own axes as they stand now.
    transform.SetLocalRotation(transform.GetLocalRotation() *
                               engine::Quaternion(glm::radians(m_rotation * Clock::GetDeltaTime())));
}

void Spinner::Describe(engine::Describer<Spinner>& type) {
    type.Base<Component>().Field<&Spinner::m_speed>("m_speed");
}

void Spinner::EachFrame() {
    engine::Transform& transform = GetTransform();
    // The step is the same for each frame however long it took, so the speed follows the frame
    // rate. With a fixed step of 1/50 s and a speed of 1 it is 7.2 degrees.
    transform.SetLocalRotation(transform.GetLocalRotation() *
                               engine::Quaternion(glm::radians(Vector3(0, 0, -360 * m_speed * Clock::kFixedStep))));
}

void UIBounce::Describe(engine::Describer<UIBounce>& type) {
    type.Base<Component>()
        .NeedsRect()
        .Field<&UIBounce::m_speed>("m_speed")
        .Field<&UIBounce::m_horizontalControl>("m_horizontalControl")
        .Field<&UIBounce::m_verticalControl>("m_verticalControl");
}

void UIBounce::EachFrame() {
    const float time = float(Clock::GetGameTime()) * m_speed;
    const auto find = [time](const engine::AnimationCurve& curve) {
        // A curve without length is read at 0, as there is no span to go to and fro in.
        return curve.Evaluate(curve.GetEndTime() > 0 ? engine::PingPong(time, curve.GetEndTime()) : 0);
    };
    GetRect().SetAnchoredPosition({find(m_horizontalControl), find(m_verticalControl)});
}

void ScalePulser::Describe(engine::Describer<ScalePulser>& type) {
    type.Base<Component>()
        .Field<&ScalePulser::m_pulseScale>("m_pulseScale")
        .Field<&ScalePulser::m_decayRate>("m_decayRate")
        .Action("Pulse", &ScalePulser::Pulse);
}

void ScalePulser::WhenEnabled() {
    // Taken anew at each enabling, so a scale that was set while this was disabled becomes the
    // base.
    m_originalScale = GetTransform().GetLocalScale();
}

void ScalePulser::WhenDisabled() {
    m_amount = 0;
    // Without this the next WhenEnabled could take a swollen scale for the original.
    GetTransform().SetLocalScale(m_originalScale);
}

void ScalePulser::EachFixedStep() {
    constexpr float kRest = 0.02f;
    // At rest the scale is not written, so other code may change it.
    if (Done())
        return;
    m_amount *= m_decayRate;
    // Decay alone would come near 0 very slowly. At a rate of 0.9 the amount falls below 0.02
    // after 38 steps, and the line below then sets exactly the original scale.
    if (m_amount < kRest)
        m_amount = 0;
    GetTransform().SetLocalScale(m_originalScale * engine::Lerp(Vector3(1, 1, 1), m_pulseScale, m_amount));
}

void HueShifter::Describe(engine::Describer<HueShifter>& type) {
    type.Base<Component>().Field<&HueShifter::m_speed>("m_speed");
}

void HueShifter::EachFixedStep() {
    // Replaces the whole colour, so the alpha becomes 1 as well.
    if (auto* const graphic = GetComponent<engine::Graphic>())
        graphic->SetColour(FromHue(engine::PingPong(float(Clock::GetGameTime()) * m_speed, 1)));
}

void SpriteCycler::Describe(engine::Describer<SpriteCycler>& type) {
    type.Base<Component>()
        .Field<&SpriteCycler::m_sprites>("m_sprites")
        .Field<&SpriteCycler::m_inDuration>("m_inDuration")
        .Field<&SpriteCycler::m_holdDuration>("m_holdDuration")
        .Field<&SpriteCycler::m_outDuration>("m_outDuration")
        .Field<&SpriteCycler::m_scaleTarget>("m_scaleTarget")
        .Field<&SpriteCycler::m_imageTarget>("m_imageTarget");
}

void SpriteCycler::WhenEnabled() {
    if (!m_scaleTarget)
        m_scaleTarget = &GetTransform();
    if (!m_imageTarget)
        m_imageTarget = GetComponent<engine::Image>();
    // Stored before the early return, since WhenDisabled scales by it.
    m_originalScale = m_scaleTarget->GetLocalScale();
    if (!m_imageTarget || m_sprites.empty())
        return SetEnabled(false);
    // Goes on from the sprite that the image already shows; one that is not in the list gives way
    // to the first.
    const auto shown = std::ranges::find(m_sprites, m_imageTarget->GetSprite());
    m_index = shown == m_sprites.end() ? 0 : size_t(shown - m_sprites.begin());
    m_imageTarget->SetSprite(m_sprites[m_index]);
    Enter(Phase::Hold);
}

void SpriteCycler::WhenDisabled() {
    ScaleTo(1);
}

void SpriteCycler::EachFrame() {
    m_timer -= Clock::GetDeltaTime();
    // The order is Hold, Out, In and Hold again. At most one phase changes in a frame, and the new
    // one starts with its full time.
    if (m_timer < 0)
        Enter(m_phase == Phase::Hold ? Phase::Out : m_phase == Phase::Out ? Phase::In : Phase::Hold);
    if (m_phase == Phase::Out)
        ScaleTo(m_timer / std::max(m_outDuration, Clock::kFixedStep));
    else if (m_phase == Phase::In)
        ScaleTo(1 - m_timer / std::max(m_inDuration, Clock::kFixedStep));
}

void SpriteCycler::Enter(Phase phase) {
    m_phase = phase;
    m_timer = phase == Phase::Hold ? m_holdDuration : phase == Phase::Out ? m_outDuration : m_inDuration;
    if (phase == Phase::Hold)
        return ScaleTo(1);
    if (phase == Phase::Out)
        return;
    // The sprite changes between Out and In, when the picture is at its narrowest. The list is not
    // empty, or WhenEnabled would have stopped before the first phase.
    m_index = (m_index + 1) % m_sprites.size();
    m_imageTarget->SetSprite(m_sprites[m_index]);
}

void SpriteCycler::ScaleTo(float part) {
    // The sine makes the width change fast when narrow and gently when nearly full. A part of 0.5
    // gives a width of about 0.71 and a height of about 0.97, so it looks more like a turning card
    // than a shrinking one.
    const float width = std::sin(engine::Clamp01(part) * engine::kPi / 2);
    if (m_scaleTarget)
        m_scaleTarget->SetLocalScale(m_originalScale * Vector3(width, 0.9f + 0.1f * width, 1));
}

} // namespace game
