// What a combination of two swapped pieces, a tap or a booster sets off.
#pragma once
#include "engine/core/Type.h"

namespace game {

enum class ComboOutcome {
    Nothing,
    CrossExplosion,
    BigSquareExplosion,
    BigCrossExplosion,
    FullBoardExplosion,
    ColourBombExplosion,
    HorizontalExplosion,
    VerticalExplosion,
    SquareExplosion,
    Big2x2BombExplosion,
    SingleTileTap,
    BoardShuffle,
    DressBooster,
    Big2x2MatchExplosion,
    Big2x2StripeExplosion,
    Big2x2SquareExplosion,
    Big2x2Big2x2Explosion,
    SingleFish,
    ColourFish,
    MultiFish,
    HorizontalFish,
    VerticalFish,
    SquareFish,
};

} // namespace game

template <>
struct engine::EnumerationNames<game::ComboOutcome> {
    static const EnumerationValue values[size_t(game::ComboOutcome::SquareFish) + 1];
};
