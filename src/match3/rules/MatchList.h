// Finds the matches on a board, turns them into new pieces and harms what lies around them.
#pragma once
#include "match3/rules/Board.h"

#include <span>
#include <vector>

namespace game {

// Why a tile is looked at as a neighbour.
enum class AdjacencyReason { MatchedTiles, DiagonalMatch, BombTileRemoved, BombedTileRemoved };

struct MatchList {
    // One match: its tiles merge at a cell into a piece, or vanish when it creates None.
    struct TemplateMatch {
        int m_mergeX = -1;
        int m_mergeY = -1;
        TileType m_create = TileType::None;
        std::span<Tile* const> m_tiles;
    };

    // A match is about to become a new piece.
    static inline engine::Event<const TemplateMatch&> OnTilesMerged;

    // Steps since the player's move: later ones score more.
    static inline int CascadeCount = 0;
    // The matches being handled were made by the player's swap itself.
    static inline bool PlayerSwappedMatchList = false;

    // Marks the tiles of all matches PreRemoval. The list lasts until the next scan or until the matches vanish.
    static const std::vector<TemplateMatch>& BoardScan(const Board& board);
    // The result of the last scan.
    static const std::vector<TemplateMatch>& GetMatches();
    static void ForgetMatches();
    // Before another board: nothing is left over from the last one.
    static void Reset();

    // Sets off the bombs of the matches and those that go off by themselves, or all bombs. False when there were none.
    static bool TriggerMatchedBombs(Board& board, bool allBombs);
    static bool TriggerAutoDetonateBombs(Board& board);

    // The end of a step, in this order: neighbours of the matches are noted, matches and bombed tiles go, the neighbours are
    // harmed.
    static void FindAdjacents(Board& board);
    static void VanishTemplatedMatches(Board& board);
    static void HarmAdjacents(Board& board);

    // Each once, row by row, none among them where cells are empty.
    static std::vector<TileColour> ColoursOnBoard(const Board& board);

    // Notes the tiles around this one for harm.
    static void AddAdjacents(Board& board, const Tile& cause, AdjacencyReason reason);
};

} // namespace game
