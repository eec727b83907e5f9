// Boards of tests as text, a cell a word:
//
//     1 2 1        plain tiles of colours 1 and 2
//     h1 c .       a horizontal line bomb of colour 1, a colour bomb, an empty cell
//     1_2 3%       on a backer of health 2, under a cage
//     1^2          on a backer that wants colour 2
//
// TextBoard.cpp has the letters of all kinds.
#pragma once
#include "match3/rules/Board.h"
#include "support/TestGame.h"

#include <string>
#include <string_view>

namespace test {

// A level without spawners and exits whose tables are the game's own. The names of pieces stand in their boards.
class Match3Game : public Game {
protected:
    Match3Game();
    ~Match3Game() override;

    void SetBoard(std::string_view text);
    std::string GetBoard() const;
    // That every tile knows its cell, has its colour and belongs to a whole piece.
    void ExpectWholeBoard() const;
    // Tiles fall in at the top of every column and leave nowhere.
    void AddSpawners();

    game::Tile& At(int x, int y) const { return *board.Tiles().Get(x, y); }

    game::Board board;
};

} // namespace test
