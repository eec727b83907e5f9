// Help for players who struggle: some of the new tiles are coloured so that they make matches by themselves.
#pragma once
#include "match3/rules/Board.h"

#include <initializer_list>
#include <vector>

namespace game {

class AutoMatches {
public:
    explicit AutoMatches(Board& board) : m_board(board) {}

    // Colours all new tiles. Pending is how many of them are to be laid out as matches; what could not be done stays in it.
    void Make(int& pending);

private:
    enum class AutomatchType { Horizontal, Vertical, Square, Crossing1Below, Crossing2Below };
    struct Candidate {
        TileColour colour;
        AutomatchType type;
        TileCoord anchor;
    };

    void GatherNewTiles();
    void MakeLinesAndSquares(int& pending);
    bool MakePairs(int& pending);
    void Recolour(size_t index, TileColour colour);

    void GatherCandidates(int x, int y);
    void AddCrossing(int x, int y);
    // The colour of tiles that a new one would match; TileColourNone when they don't go together.
    TileColour GetMatchable(std::initializer_list<TileCoord> cells) const;

    Board& m_board;
    // The lists keep their memory from move to move.
    static inline std::vector<Tile*> ms_newTiles;
    static inline std::vector<Candidate> ms_candidates;
    static inline std::vector<TileCoord> ms_horizontals; // the left ends of the lines made so far
};

} // namespace game
