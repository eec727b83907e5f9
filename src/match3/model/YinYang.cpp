/*
 * Charges a tile whose value is at least 2. Health holds its side here, and an already charged
 * side stays unchanged.
 */
#include "match3/model/YinYang.h"

namespace game {

TickThreatOutcome YinYang::MoveYinYang(Board&, Tile&) {
    return TickThreatOutcome::Nothing;
}

void YinYang::ShowCharge(Tile& yinYang) {
    if (yinYang.Value() < 2)
        return;
    if (yinYang.Health() == Right)
        yinYang.SetHealth(RightCharged, false);
    else if (yinYang.Health() == Left)
        yinYang.SetHealth(LeftCharged, false);
}

} // namespace game
