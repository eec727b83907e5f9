/*
 * Carries out the steps of a cascade on the board: combined bombs go off, matches vanish, pieces
 * fall, new tiles get colours and threats tick. Matching is left to MatchList and falling to
 * Falls. Two variables here pass the help for the player on: DetermineAutomatch sets them, and the
 * next ProcessFalls uses them up. Setup clears both, so that a level doesn't begin with help meant
 * for another.
 */
#include "match3/rules/MatchCascade.h"

#include "match3/rules/AutoMatches.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Falls.h"
#include "match3/rules/LevelServices.h"
#include "match3/rules/MatchBombs.h"
#include "match3/rules/MatchFunctions.h"
#include "match3/rules/SpreaderTiles.h"

namespace game {

using enum TileStatuses;

namespace {

int g_pendingAutoMatch = 0; // new tiles to lay out as ready-made matches
bool g_firstCascadeAfterPlayerMove = false;

void RandomColouredTiles(Board& board, bool testExisting) {
    for (Tile* const tile : board.Tiles())
        if (tile->Colour() == NotYetColoured)
            MatchCascade::RecolourTile(*tile, MatchFunctions::ChooseColour(board, tile->X(), tile->Y(), testExisting));
}

// A threat that waited comes in at the bottom, in place of an ordinary tile.
bool PlaceTickThreat(Board& board) {
    const TileType type = BoardProperties::ColourDistribution.TakeTickThreat();
    if (type == TileType::None)
        return false;
    const int y = board.Height() - 1;
    const auto isCandidate = [&](int x) {
        const Tile& tile = *board.Tiles().Get(x, y);
        return tile.Type() == TileType::Tile && !tile.HasStatus(HeldInPlace);
    };
    int count = 0;
    for (int x = 0; x < board.Width(); ++x)
        count += isCandidate(x);
    // Without a candidate the search below would find no column to stop at.
    if (!count)
        return false;
    // The rank counts candidates, not columns. With candidates at 1, 4 and 6 and a rank of 1,
    // column 1 uses up the rank and the loop stops at 4.
    int rank = BoardProperties::Randomiser.Next(0, count);
    int x = 0;
    while (!isCandidate(x) || rank-- > 0)
        ++x;
    Tile& tile = *board.Tiles().Get(x, y);
    tile.Vanish(true);
    tile.Reset();
    board.CreateMergedObject(type, TileColourNone, x, y, 0, false);
    return true;
}

} // namespace

void MatchCascade::Setup() {
    MatchList::Reset();
    g_pendingAutoMatch = 0;
    g_firstCascadeAfterPlayerMove = false;
}

void MatchCascade::BombComboCheck(Board& board, int playerX, int playerY, int swapX, int swapY) {
    const TypeMergeResults* const result = BoardProperties::MergeResults.GetMergeResults(
        board.Tiles().Get(playerX, playerY)->Type(), board.Tiles().Get(swapX, swapY)->Type());
    if (result)
        MatchBombs::TriggerBombCombo(board, result->m_comboOutcome, playerX, playerY, swapX, swapY);
}

void MatchCascade::VanishMatches(Board& board) {
    MatchList::FindAdjacents(board);
    MatchList::VanishTemplatedMatches(board);
    MatchList::HarmAdjacents(board);
}

void MatchCascade::RecolourTile(Tile& tile, TileColour colour) {
    tile.Recolour(colour);
    if (BoardProperties::TimesTwoCount <= 0 || colour != BoardProperties::TimesTwoColour)
        return;
    // With a count of 2, the first two tiles of that colour gain value and the third gains none.
    tile.AddValue(1);
    --BoardProperties::TimesTwoCount;
}

void MatchCascade::DetermineAutomatch(int moveCount, int totalMoves) {
    // Divided as floats: 5 moves of 20 give 0.25, where whole numbers would give 0.
    g_pendingAutoMatch = totalMoves > 0 ? LevelServices::Get().EvaluateAutoMatch(float(moveCount) / float(totalMoves)) : 0;
    g_firstCascadeAfterPlayerMove = true;
}

bool MatchCascade::ProcessFalls(Board& board, int moveCount, bool testExisting) {
    const bool moved = Falls(board).Run(moveCount);
    if (moved && g_firstCascadeAfterPlayerMove)
        AutoMatches(board).Make(g_pendingAutoMatch);
    else if (moved)
        RandomColouredTiles(board, testExisting);
    // Cleared even when nothing moved, so that the help doesn't wait for a later fall.
    g_firstCascadeAfterPlayerMove = false;
    return moved;
}

// The highest outcome of the pieces that tick, and the first one that has it.
static std::pair<TickThreatOutcome, const Tile*> TickPieces(Board& board, bool firstStable) {
    TickThreatOutcome outcome = TickThreatOutcome::Nothing;
    const Tile* first = nullptr;
    if (!Tile::AnyTicks)
        return {outcome, first};
    for (Tile* const& cell : board.Tiles()) { // pieces may change places on the way
        Tile& tile = *cell;
        if (!tile.Properties() || !tile.Properties()->Ticks())
            continue;
        const TickThreatOutcome own = tile.TickThreat(board, firstStable);
        // Equal outcomes leave the earlier piece in place, and first stays null as long as the
        // outcome is Nothing.
        if (own <= outcome)
            continue;
        outcome = own;
        first = &tile;
    }
    return {outcome, first};
}

TickThreatOutcome MatchCascade::TickThreats(Board& board, bool firstStable) {
    auto [outcome, first] = TickPieces(board, firstStable);
    // Comes after the pieces have ticked, so a new threat doesn't tick in the step that brings it.
    if (PlaceTickThreat(board))
        outcome = std::max(outcome, TickThreatOutcome::RescanRequired);
    if (firstStable)
        outcome = std::max(outcome, SpreaderTiles::TickThreat(board));
    // GameOver has to come from a piece that ticked, for the bomb goes off where first stands. A
    // placed threat raises the outcome no higher than RescanRequired by itself.
    if (outcome == TickThreatOutcome::GameOver) {
        MatchBombs::TriggerTickingBomb(board, first->X(), first->Y());
        TriggerMatchedBombs(board, false);
        VanishMatches(board);
    }
    return outcome;
}

} // namespace game
