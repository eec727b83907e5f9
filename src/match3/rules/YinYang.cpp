#include "match3/rules/YinYang.h"

#include "match3/rules/Board.h"
#include "match3/rules/MatchBombs.h"
#include "match3/rules/MatchCascade.h"

namespace game {

using enum TileStatuses;

namespace {

// Directions: up, right, down, left.
constexpr int kSteps[4][2] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
constexpr int kNoWay = -1;
constexpr int Opposite(int direction) {
    return direction == kNoWay ? kNoWay : (direction + 2) % 4;
}

// The exits of a track cell, by its health - 1: four ends, two straights, four corners.
constexpr int kExits[10][2] = {{0, -1}, {1, -1}, {2, -1}, {3, -1}, {1, 3}, {0, 2}, {0, 1}, {1, 2}, {2, 3}, {3, 0}};

struct Way {
    int direction;
    int x, y;
};

// The way on from a track cell that was entered in a direction; none at the end of the track, nor off a cell without track.
Way GetNext(const Board& board, int x, int y, int entryDirection) {
    const Tile* const track = board.BackgroundTiles().SafeGet(x, y);
    if (!track || track->Type() != TileType::YinYangTrack || track->Health() < 1 || track->Health() > 10)
        return {kNoWay, x, y};
    const int* const exits = kExits[track->Health() - 1];
    const int direction = exits[exits[0] == Opposite(entryDirection)];
    if (direction == kNoWay)
        return {kNoWay, x, y};
    return {direction, x + kSteps[direction][0], y + kSteps[direction][1]};
}

bool LeadsToPiece(const Board& board, Way way) {
    for (int steps = 0; steps < board.Tiles().Size() && way.direction != kNoWay; ++steps) {
        const Tile* const tile = board.Tiles().SafeGet(way.x, way.y);
        if (tile && tile->Type() == TileType::YinYang)
            return true;
        way = GetNext(board, way.x, way.y, way.direction);
    }
    return false;
}

// The first step towards another piece of the track.
int WhichWay(const Board& board, const Tile& yinYang) {
    const Way first = GetNext(board, yinYang.X(), yinYang.Y(), kNoWay);
    if (LeadsToPiece(board, first))
        return first.direction;
    if (first.direction == kNoWay)
        return kNoWay;
    const Way second = GetNext(board, yinYang.X(), yinYang.Y(), Opposite(first.direction));
    return LeadsToPiece(board, second) ? second.direction : kNoWay;
}

// None at the end of its way.
Tile* GetTileInItsWay(const Board& board, const Tile& yinYang) {
    const int direction = WhichWay(board, yinYang);
    if (direction == kNoWay)
        return nullptr;
    return board.Tiles().SafeGet(yinYang.X() + kSteps[direction][0], yinYang.Y() + kSteps[direction][1]);
}

TickThreatOutcome Merge(Tile& yinYang, Tile& other) {
    const int x = yinYang.X(), y = yinYang.Y();
    yinYang.Swap(other.X(), other.Y(), true);
    yinYang.SetXY(x, y); // only its picture moves
    for (const int sprite :
         {YinYang::MergeAnim1, YinYang::MergeAnim2, YinYang::Combined, YinYang::MergeAnim3, YinYang::Combined}) {
        yinYang.SetHealth(sprite, true);
        yinYang.Wait(0.1f);
    }
    yinYang.AddValue(1 - yinYang.Value());
    yinYang.Vanish(true);
    yinYang.Reset();
    other.Vanish(false);
    other.Reset();
    return TickThreatOutcome::VanishTestRequired;
}

// Exchanges the piece with the tile in its way, which is freed from what holds it.
void SwapWith(Board& board, Tile& yinYang, int x, int y) {
    Tile& tile = *board.Tiles().Get(x, y);
    if (Tile& holder = *board.ForegroundTiles().Get(x, y); holder.Properties()) {
        holder.Vanish(true);
        holder.Reset();
        tile.ClearStatuses(StatusBits(HeldInPlace, MatchPrevented));
    }
    board.SwapTiles(yinYang, tile);
}

TickThreatOutcome SetOff(Board& board, Tile& yinYang, Tile& bomb) {
    const int value = yinYang.Value(), x = bomb.X(), y = bomb.Y();
    yinYang.SetStatus(IgnoreOneBombAdjacency);
    MatchCascade::PreCycle(board);
    MatchBombs::TakeToLastForm(board, bomb);
    // Most bombs do nothing when they are tapped: those are removed as a single tile, which sets them off.
    const ComboOutcome outcome = bomb.Properties()->m_clickOutcome;
    MatchBombs::TriggerTapBomb(board, outcome == ComboOutcome::Nothing ? ComboOutcome::SingleTileTap : outcome, x, y);
    SwapWith(board, yinYang, x, y);
    if (yinYang.Value() > value)
        yinYang.AddValue(-1);
    return TickThreatOutcome::BombTriggered;
}

TickThreatOutcome StepOnto(Board& board, Tile& yinYang, Tile& target) {
    if (target.Type() == TileType::YinYang)
        return Merge(yinYang, target);
    if (target.IsAnyBomb())
        return SetOff(board, yinYang, target);
    SwapWith(board, yinYang, target.X(), target.Y());
    return TickThreatOutcome::RescanRequired;
}

} // namespace

TickThreatOutcome YinYang::MoveYinYang(Board& board, Tile& yinYang) {
    if (yinYang.HasStatus(MovedByPlayer) || yinYang.Value() < 2)
        return TickThreatOutcome::Nothing;
    Tile* const target = GetTileInItsWay(board, yinYang);
    // One blast after the other: the next piece keeps its charge until the marks of this one are used up.
    if (target && target->IsAnyBomb() && board.HasAnyTileFlags(StatusBits(PreRemoval)))
        return TickThreatOutcome::Nothing;
    yinYang.AddValue(-1);
    const int value = yinYang.Value();
    const TickThreatOutcome outcome = target ? StepOnto(board, yinYang, *target) : TickThreatOutcome::Nothing;
    if (value > 1 || !yinYang.Properties())
        return outcome;
    if (yinYang.Health() == RightCharged)
        yinYang.SetHealth(Right, true);
    else if (yinYang.Health() == LeftCharged)
        yinYang.SetHealth(Left, true);
    return outcome;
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
