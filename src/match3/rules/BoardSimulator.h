// Plays on a board without a level around it, each move to its end at once: to try levels out, to measure and to test the rules.
#pragma once
#include "match3/rules/Board.h"
#include "match3/rules/SeededRandom.h"

namespace game {

class BoardSimulator {
public:
    explicit BoardSimulator(Board& board) : m_board(board) {}

    // False when the rules refuse the swap.
    bool Swap(int x1, int y1, int x2, int y2);
    // A tap that sets off what lies there. False when nothing does.
    bool Tap(int x, int y);
    // Tries random swaps of neighbours until one is allowed. Shuffles when there is no move, and taps when nothing can be
    // swapped. False when nothing is left to do.
    bool PlayRandomMove();

    int GetMovesMade() const { return m_movesMade; }
    // Steps of the last move: scans after a swap or a fall. A move that never ends is cut off and counts as kMostSteps.
    int GetSteps() const { return m_steps; }
    static constexpr int kMostSteps = 1000;

private:
    enum class State { Swapping, ComboSwapping, TileClicked, Vanishing, Falling, ForceScan, Idle };

    static constexpr int kMostRounds = 50; // of as many swaps as there are

    bool TryRandomSwap();
    void PlayToRest(State state);
    State Step(State state);
    State ScanAndVanish(bool isSwap);
    State BecomeStable();

    Board& m_board;
    int m_movesMade = 0;
    int m_steps = 0;
    bool m_tickThreats = false; // a move was made since the board last came to rest
    SeededRandom m_choice{1};   // of moves: the level's own numbers are left to its rules
    TileCoord m_moved;          // where the tile came from
    TileCoord m_movedTo;
};

} // namespace game
