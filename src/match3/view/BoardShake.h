// Shakes the board when large bombs go off.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/core/Asset.h"
#include "engine/core/Component.h"
#include "match3/rules/ComboOutcome.h"

namespace game {

class Tile;
class TileRenderer;

// The designers' table content/data/BoardShakeData.json: how far the board is moved at most, by the seconds since the blast.
struct BoardShakeData {
    static void Describe(engine::Describer<BoardShakeData>& type);

    float m_lerpTime = 0.05f; // from one place to the next
    engine::AnimationCurve m_big2x2Curve, m_bigCrossCurve, m_bigSquareCurve, m_colourBombCurve, m_lineBombCurve,
        m_squareBombCurve;
};

// On the board's own rectangle. From the first shake on, nobody else places it.
class BoardShake final : public engine::Component {
public:
    static void Describe(engine::Describer<BoardShake>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;
    void EachLateFrame() override;

    // In place of the shake that runs.
    void StartShake(const engine::AnimationCurve& curve);

private:
    void BombCombo(ComboOutcome outcome, Tile&, Tile&);
    void TileRemoved(TileRenderer& renderer, bool scoring);
    void CapturePlace();
    engine::Routine Shake(const engine::AnimationCurve* curve);

    engine::Asset<BoardShakeData> m_boardShakeData;

    bool m_hasPlace = false;
    engine::Vector2 m_anchoredPosition{0, 0}; // at rest
    float m_maxMagnitude = 0;                 // since the last place was chosen
    float m_lerp = 1;
    engine::Vector2 m_prev{0, 0};
    engine::Vector2 m_next{0, 0};
    engine::RoutineHandle m_shake;
};

} // namespace game
