// The log of a level as short text: its seeds, then all that the player did. It repeats the level exactly.
//
//     Pool:12:345:0:1::0:34B34I+1
//
// Level pool, seeds of recipe and board, the outfit's bonus colour and maximum and its booster, the handicap; then a swap from
// column 3, row 4 to the right, a tap, and moves that were bought. What else an outfit changes stands behind the head only in the
// log, at the level's start: the colours of the recommended one and of the one that is worn, and the moves that it adds: "*372".
#pragma once
#include "match3/rules/MatchRules.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

struct LevelRecord {
    enum class ActionKind { Move, DressBooster, Convert, DoubleUmbrella, MoreMoves, OffBoardBooster };
    struct Action {
        ActionKind kind = ActionKind::Move;
        int x = 0;
        int y = 0;
        InputMoveType move = InputMoveType::Tap; // of a Move
        int number = 0; // the bucket of a dress booster, how the moves were bought, the ComboOutcome of a booster from the bar
        TileType type = TileType::None; // of a Convert
        TileColour colour = TileColourNone;
    };

    std::string pool;
    int recipeSeed = 0;
    int boardSeed = 0;
    TileColour bonusTileColour = TileColourNone;
    int bonusTileMaxCounter = 1;
    std::string dressBooster;
    float handicap = 0;
    TileColour bestColour = TileColourNone;
    TileColour wornColour = TileColourNone;
    int extraMoves = 0;
    std::vector<Action> actions;

    std::string WriteHead() const;
    std::string WriteOutfit() const; // empty when it changes nothing
    static std::string Write(const Action& action);

    struct Error {
        size_t position = 0; // in the text
        std::string what;
    };
    // False when the text is no record; it then says where and why.
    bool Read(std::string_view text, Error& error);
};

} // namespace game
