// The timing of the board: the designers' table content/data/BoardLifeParameters.json. The rules only use it to line up effects.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "match3/rules/TileColour.h"

#include <vector>

namespace game {

// Times in seconds, distances in cells. A curve without keys leaves things as they are.
class BoardLifeParameters {
public:
    static void Describe(engine::Describer<BoardLifeParameters>& type);

    // The tint of effects on tiles of that colour; white when there is none.
    engine::Colour GetTileColour(TileColour colour) const {
        const size_t index = size_t(colour) - 1;
        return index < m_tileEffectTints.size() ? m_tileEffectTints[index] : engine::Colour();
    }

    float m_fallTime = 1.0f / 3; // one cell, where the rules stagger falls
    float m_shuffleTime = 1.0f / 3;
    float m_spawnInterval = 0.125f;
    float m_swapTime = 1.0f / 3;
    float m_cantSwapTime = 1.0f / 3;
    float m_hintTime = 1.0f / 3;
    float m_vanishTime = 0;
    float m_gravity = 20;
    float m_jumpSpeed = -3; // negative is upwards
    float m_midFallDeceleration = 0.5f;
    float m_bounceFraction = -0.5f;
    bool m_animatedBounce = false;
    float m_bounceAnimTime = 0;
    float m_speedSqueeze = 0;
    float m_mergeAnimTime = 0.3f;
    float m_normalSpawnTime = 0;
    float m_bigSpawnTime = 0;
    float m_byLineBombTime = 0;
    bool m_offBoardLineBomb = true;
    float m_linePropogationInterval = 0.2f;   // a cell of a sweep
    float m_squarePropogationInterval = 0.2f; // a step of a square blast
    float m_colourBombDelay = 3.5f;
    float m_colourBombFlightTime = 1;
    float m_outerBigCrossLag = 0.1f;
    float m_cascadeSpeedIncrease = 1.1f;
    float m_cascadeSpeedLimit = 1.5f;

    // By the progress of the motion; scales are along and across its direction.
    engine::AnimationCurve m_swapCurve, m_swapAnimPosScale, m_swapAnimPerpScale;
    engine::AnimationCurve m_hintCurve, m_tapHintCurve, m_vanishCurve, m_shuffleCurve;
    engine::AnimationCurve m_bounceAnimYCurve, m_bounceAnimXScale, m_bounceAnimYScale;
    engine::AnimationCurve m_mergeAnimPosCurve, m_mergeAnimPosScale, m_mergeAnimPerpScale;
    engine::AnimationCurve m_mergeAnim5PosCurve, m_mergeAnim5PerpCurve;
    engine::AnimationCurve m_normalSpawnScale, m_bigSpawnScale, m_byLineBombCurve;

    std::vector<engine::Colour> m_tileEffectTints; // by colour - 1
};

} // namespace game
