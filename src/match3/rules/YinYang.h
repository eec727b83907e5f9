// Yin-yang pieces: charged by play next to them, they step along their track towards each other and merge.
#pragma once
#include "match3/rules/Tile.h"

namespace game {

struct YinYang {
    // The health of a piece is its picture.
    enum YYSprites { Right = 1, Left, Combined, RightCharged, LeftCharged, MergeAnim1, MergeAnim2, MergeAnim3 };

    // Spends a charge, if the piece has one, on a step along the track.
    static TickThreatOutcome MoveYinYang(Board& board, Tile& yinYang);
    // A piece whose value rose above 1 looks charged.
    static void ShowCharge(Tile& yinYang);
};

} // namespace game
