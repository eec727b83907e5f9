// The steps that resolve a move. The level driver calls them one after the other and lets the views play between them.
#pragma once
#include "match3/rules/MatchList.h"

namespace game {

struct MatchCascade {
    // Once a level.
    static void Setup();

    static void PreCycle(Board& board) { board.BeginStep(); }
    static const std::vector<MatchList::TemplateMatch>& ScanForMatches(Board& board) { return MatchList::BoardScan(board); }
    // After a swap of two pieces that combine.
    static void BombComboCheck(Board& board, int playerX, int playerY, int swapX, int swapY);
    static bool TriggerMatchedBombs(Board& board, bool allBombs) { return MatchList::TriggerMatchedBombs(board, allBombs); }
    // When a scan found nothing: true when a bomb went off by itself.
    static bool NoMatchActions(Board& board) { return MatchList::TriggerAutoDetonateBombs(board); }
    static void VanishMatches(Board& board);

    // On each move of the player, with the moves made before it: how much help the next new tiles give.
    static void DetermineAutomatch(int moveCount, int totalMoves);
    // Lets everything fall, passes portals and exits, fills up and colours the new tiles. With testExisting they complete no
    // match. False when nothing moved.
    static bool ProcessFalls(Board& board, int moveCount, bool testExisting);

    // Gives a new tile its colour, and the level's gift if that is its colour.
    static void RecolourTile(Tile& tile, TileColour colour);

    // On a board at rest; firstStable on the first rest after a move that counted.
    static TickThreatOutcome TickThreats(Board& board, bool firstStable);
};

} // namespace game
