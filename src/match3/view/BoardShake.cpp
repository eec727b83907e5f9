/*
 * Moves the board's rectangle around its resting place when a bomb combo, or the scoring removal
 * of a bomb, has a curve in the shake data. The event handlers pick the curve, a routine feeds its
 * values into m_maxMagnitude frame by frame, and the late update spends that maximum on random
 * offsets and glides between them. Because the gliding does not depend on the routine, the board
 * still returns to rest after the curve has ended.
 */
#include "match3/view/BoardShake.h"

#include "engine/canvas/LayoutFitters.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/RectTransform.h"
#include "match3/rules/MatchBombs.h"
#include "match3/view/TileRenderer.h"

namespace game {

using engine::AnimationCurve;
using engine::Bind;

namespace {

float GetStep() {
    return engine::Clock::GetDeltaTime() * TileRenderer::GetSpeedScale();
}

engine::Vector2 ChooseOffset(float maxMagnitude) {
    // A random direction times a random length, so the offset is at most maxMagnitude long.
    const float angle = engine::RandomRange(-engine::kPi, engine::kPi);
    return engine::Vector2(std::sin(angle), std::cos(angle)) * engine::RandomRange(0.f, maxMagnitude);
}

// Null means that this outcome does not shake the board.
const AnimationCurve* FindCurve(const BoardShakeData& data, ComboOutcome outcome) {
    switch (outcome) {
    case ComboOutcome::BigSquareExplosion:
        return &data.m_bigSquareCurve;
    case ComboOutcome::BigCrossExplosion:
        return &data.m_bigCrossCurve;
    case ComboOutcome::ColourBombExplosion:
        return &data.m_colourBombCurve;
    case ComboOutcome::HorizontalExplosion:
    case ComboOutcome::VerticalExplosion:
        return &data.m_lineBombCurve;
    case ComboOutcome::SquareExplosion:
        return &data.m_squareBombCurve;
    case ComboOutcome::Big2x2BombExplosion:
    case ComboOutcome::Big2x2MatchExplosion:
    case ComboOutcome::Big2x2StripeExplosion:
    case ComboOutcome::Big2x2SquareExplosion:
    case ComboOutcome::Big2x2Big2x2Explosion:
        return &data.m_big2x2Curve;
    default:
        return nullptr;
    }
}

const AnimationCurve* FindCurve(const BoardShakeData& data, TileType type) {
    switch (type) {
    case TileType::HorizontalLineBomb:
    case TileType::VerticalLineBomb:
        return &data.m_lineBombCurve;
    case TileType::SquareBomb:
        return &data.m_squareBombCurve;
    case TileType::ColourBomb:
        return &data.m_colourBombCurve;
    case TileType::Big2x2Bomb:
        return &data.m_big2x2Curve;
    default:
        return nullptr;
    }
}

} // namespace

void BoardShakeData::Describe(engine::Describer<BoardShakeData>& type) {
    type.Field<&BoardShakeData::m_lerpTime>("m_lerpTime")
        .Field<&BoardShakeData::m_big2x2Curve>("m_big2x2Curve")
        .Field<&BoardShakeData::m_bigCrossCurve>("m_bigCrossCurve")
        .Field<&BoardShakeData::m_bigSquareCurve>("m_bigSquareCurve")
        .Field<&BoardShakeData::m_colourBombCurve>("m_colourBombCurve")
        .Field<&BoardShakeData::m_lineBombCurve>("m_lineBombCurve")
        .Field<&BoardShakeData::m_squareBombCurve>("m_squareBombCurve");
}

void BoardShake::Describe(engine::Describer<BoardShake>& type) {
    type.Base<Component>().Field<&BoardShake::m_boardShakeData>("m_boardShakeData");
}

void BoardShake::WhenStarted() {
    if (!m_boardShakeData)
        return;
    // Subscribing only when there is data lets both handlers dereference m_boardShakeData without
    // a check.
    MatchBombs::OnBombCombo.Add(Bind<&BoardShake::BombCombo>(this));
    TileRenderer::TileRemoved.Add(Bind<&BoardShake::TileRemoved>(this));
}

void BoardShake::WhenDestroyed() {
    MatchBombs::OnBombCombo.Remove(Bind<&BoardShake::BombCombo>(this));
    TileRenderer::TileRemoved.Remove(Bind<&BoardShake::TileRemoved>(this));
}

void BoardShake::BombCombo(ComboOutcome outcome, Tile&, Tile&) {
    if (const AnimationCurve* curve = FindCurve(*m_boardShakeData, outcome))
        StartShake(*curve);
}

void BoardShake::TileRemoved(TileRenderer& renderer, bool scoring) {
    // StartShake replaces the running shake, so the removal of a bomb that a combo has defused
    // could otherwise cut off the shake of that combo.
    if (!scoring || renderer.IsBombDefusedByCombo())
        return;
    if (const AnimationCurve* curve = FindCurve(*m_boardShakeData, renderer.GetProperties().m_tileType))
        StartShake(*curve);
}

void BoardShake::StartShake(const AnimationCurve& curve) {
    if (!GetObject().IsActiveInHierarchy())
        return;
    CapturePlace();
    m_shake.Stop();
    // The routine keeps a pointer to the curve, which must therefore outlive the shake.
    m_shake = StartRoutine(Shake(&curve));
}

void BoardShake::CapturePlace() {
    // Only the first shake records the place. Later the rectangle may be displaced, and recording
    // it again would let the board drift.
    if (m_hasPlace)
        return;
    m_hasPlace = true;
    m_anchoredPosition = GetRect().GetAnchoredPosition();
    if (auto* fitter = GetComponent<engine::AspectRatioFitter>())
        fitter->SetEnabled(false);
}

engine::Routine BoardShake::Shake(const AnimationCurve* curve) {
    for (float t = 0; t < curve->GetEndTime(); t += GetStep()) {
        // The maximum keeps a peak that falls between two choices of an offset.
        m_maxMagnitude = std::max(m_maxMagnitude, curve->Evaluate(t));
        co_yield engine::NextFrame();
    }
}

// The board glides from one random place to the next.
void BoardShake::EachLateFrame() {
    if (!m_hasPlace)
        return;
    // m_lerp begins at 1, so the first shake gets its offset at once. With an m_lerpTime of 0.05
    // and steps of 0.02, m_lerp then runs 0, 0.4, 0.8 and back to 0: a new goal every third frame.
    m_lerp += GetStep() / m_boardShakeData->m_lerpTime;
    if (m_lerp >= 1) {
        m_lerp = 0;
        // The old goal becomes the start of the next glide. The exchange empties the maximum, so
        // when no routine refills it the next goal is zero and the board glides back to rest.
        m_prev = m_next;
        m_next = m_maxMagnitude > 0 ? ChooseOffset(std::exchange(m_maxMagnitude, 0)) : engine::Vector2(0, 0);
    }
    GetRect().SetAnchoredPosition(m_anchoredPosition + engine::Lerp(m_prev, m_next, m_lerp));
}

} // namespace game
