// What helps the player in a level. Each aid registers itself while it is there; without it a level has none.
#pragma once

namespace game {

class Board;
class ColourDistribution;
class SeededRandom;

// Makes levels easier for those who struggle.
class DifficultyAid {
public:
    virtual ~DifficultyAid() = default;
    // From -10, easier, to 10.
    virtual float GetHandicap() const = 0;
    // How many of the next new tiles are laid out as ready-made matches. The progress is the part of the moves that is made.
    virtual int EvaluateAutoMatch(float gameProgress) = 0;
    // On the first move of a campaign level: how often each colour comes from now on.
    virtual void ApplyToColourDistribution(ColourDistribution& colours, SeededRandom& random) = 0;
    // A campaign level has ended.
    virtual void UpdateDifficulty(bool win) = 0;

    static inline DifficultyAid* Current = nullptr;
};

// Shows a good move to a player who hesitates.
class HintAid {
public:
    virtual ~HintAid() = default;
    // The board has come to rest, or the player may move again: the search begins anew.
    virtual void Begin() = 0;
    // Nothing is to be shown until then.
    virtual void Idle() = 0;
    // Each frame while the board waits for a move; reset on the first of them. True when a hint was sent to the tiles.
    virtual bool HintCycle(Board& board, bool reset) = 0;

    static inline HintAid* Current = nullptr;
};

} // namespace game
