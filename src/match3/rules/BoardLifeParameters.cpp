/*
 * Ties the members of BoardLifeParameters to the names under which the designers' table knows
 * them. It holds no timing logic: Describe hands each member and its name to the describer, and
 * the rules read the values straight from the object, as Board does with m_spawnInterval to
 * stagger spawns. Until values are read in, an object has the defaults from its class definition.
 */
#include "match3/rules/BoardLifeParameters.h"

#include "engine/core/Describe.h"

namespace game {

// Every data member is listed, so a new one needs an entry here too. The member is given as a
// pointer and checked by the compiler, but the name is plain text: renaming a member alone
// compiles once the pointer is adapted, while the text must go on matching the key in the table.
// That includes unusual spellings such as m_linePropogationInterval.
void BoardLifeParameters::Describe(engine::Describer<BoardLifeParameters>& type) {
    // The calls form one chain, each working on what the one before returned, and mix numbers,
    // switches, curves and a list. In the list m_tileEffectTints the order counts: GetTileColour
    // reads entry 0 for colour value 1, and a value beyond the list gives the default colour.
    type.Field<&BoardLifeParameters::m_fallTime>("m_fallTime")
        .Field<&BoardLifeParameters::m_shuffleTime>("m_shuffleTime")
        .Field<&BoardLifeParameters::m_spawnInterval>("m_spawnInterval")
        .Field<&BoardLifeParameters::m_swapTime>("m_swapTime")
        .Field<&BoardLifeParameters::m_cantSwapTime>("m_cantSwapTime")
        .Field<&BoardLifeParameters::m_hintTime>("m_hintTime")
        .Field<&BoardLifeParameters::m_vanishTime>("m_vanishTime")
        .Field<&BoardLifeParameters::m_gravity>("m_gravity")
        .Field<&BoardLifeParameters::m_jumpSpeed>("m_jumpSpeed")
        .Field<&BoardLifeParameters::m_midFallDeceleration>("m_midFallDeceleration")
        .Field<&BoardLifeParameters::m_bounceFraction>("m_bounceFraction")
        .Field<&BoardLifeParameters::m_animatedBounce>("m_animatedBounce")
        .Field<&BoardLifeParameters::m_bounceAnimTime>("m_bounceAnimTime")
        .Field<&BoardLifeParameters::m_speedSqueeze>("m_speedSqueeze")
        .Field<&BoardLifeParameters::m_mergeAnimTime>("m_mergeAnimTime")
        .Field<&BoardLifeParameters::m_normalSpawnTime>("m_normalSpawnTime")
        .Field<&BoardLifeParameters::m_bigSpawnTime>("m_bigSpawnTime")
        .Field<&BoardLifeParameters::m_byLineBombTime>("m_byLineBombTime")
        .Field<&BoardLifeParameters::m_offBoardLineBomb>("m_offBoardLineBomb")
        .Field<&BoardLifeParameters::m_linePropogationInterval>("m_linePropogationInterval")
        .Field<&BoardLifeParameters::m_squarePropogationInterval>("m_squarePropogationInterval")
        .Field<&BoardLifeParameters::m_colourBombDelay>("m_colourBombDelay")
        .Field<&BoardLifeParameters::m_colourBombFlightTime>("m_colourBombFlightTime")
        .Field<&BoardLifeParameters::m_outerBigCrossLag>("m_outerBigCrossLag")
        .Field<&BoardLifeParameters::m_cascadeSpeedIncrease>("m_cascadeSpeedIncrease")
        .Field<&BoardLifeParameters::m_cascadeSpeedLimit>("m_cascadeSpeedLimit")
        .Field<&BoardLifeParameters::m_swapCurve>("m_swapCurve")
        .Field<&BoardLifeParameters::m_swapAnimPosScale>("m_swapAnimPosScale")
        .Field<&BoardLifeParameters::m_swapAnimPerpScale>("m_swapAnimPerpScale")
        .Field<&BoardLifeParameters::m_hintCurve>("m_hintCurve")
        .Field<&BoardLifeParameters::m_tapHintCurve>("m_tapHintCurve")
        .Field<&BoardLifeParameters::m_vanishCurve>("m_vanishCurve")
        .Field<&BoardLifeParameters::m_shuffleCurve>("m_shuffleCurve")
        .Field<&BoardLifeParameters::m_bounceAnimYCurve>("m_bounceAnimYCurve")
        .Field<&BoardLifeParameters::m_bounceAnimXScale>("m_bounceAnimXScale")
        .Field<&BoardLifeParameters::m_bounceAnimYScale>("m_bounceAnimYScale")
        .Field<&BoardLifeParameters::m_mergeAnimPosCurve>("m_mergeAnimPosCurve")
        .Field<&BoardLifeParameters::m_mergeAnimPosScale>("m_mergeAnimPosScale")
        .Field<&BoardLifeParameters::m_mergeAnimPerpScale>("m_mergeAnimPerpScale")
        .Field<&BoardLifeParameters::m_mergeAnim5PosCurve>("m_mergeAnim5PosCurve")
        .Field<&BoardLifeParameters::m_mergeAnim5PerpCurve>("m_mergeAnim5PerpCurve")
        .Field<&BoardLifeParameters::m_normalSpawnScale>("m_normalSpawnScale")
        .Field<&BoardLifeParameters::m_bigSpawnScale>("m_bigSpawnScale")
        .Field<&BoardLifeParameters::m_byLineBombCurve>("m_byLineBombCurve")
        .Field<&BoardLifeParameters::m_tileEffectTints>("m_tileEffectTints");
}

} // namespace game
