/*
 * Plays single swaps on small boards and compares the board at rest, and the points, with a table
 * of cases. Each case runs as a test of its own: the text is set up, BoardSimulator makes the swap
 * and carries it through to the end, and the result is read back as text. Points are not returned
 * by the simulator but gathered from an event that tiles raise, so the fixture listens from its
 * construction to its destruction. The table is laid out for reading, and both sides are brought
 * to one form before they are compared.
 */
#include "TextBoard.h"
#include "match3/rules/BoardSimulator.h"

using game::Tile;

namespace {

// A board, a swap of two neighbours and the board at rest. Nothing falls in, so that what was removed stays empty at the top.
struct Move {
    // Becomes the last part of the test's name, so it must be unique in the table and made of
    // letters and digits.
    const char* name;
    // Rows run from the top down. A dot is an empty place, a digit a tile of that colour, and a
    // letter before a digit a special piece of that colour.
    const char* before;
    // Counted from 0 at the top left. In RowOfThree the cells (2, 0) and (2, 1) change places,
    // which brings the third 1 into the second row.
    int x1, y1, x2, y2;
    // Shows the board after everything has fallen, not at the moment of the match. In
    // ColumnOfFourMakesAHorizontalLine the bomb arises at (0, 2), where the swapped tile landed,
    // and then drops to (0, 3) because the 1 below it is gone. Places at the top that nothing can
    // fill stay dots.
    const char* after; // none when the swap is refused
    // The sum over the whole cascade. A row of three gives 3 * 20 = 60, and three blockers below
    // it that lose a layer add 20 each, which makes the 120 of BlockerOpensLayerByLayer. In
    // ColumnOfThree three 2s meet after the first match and bring the total from 60 to 180. A
    // refused swap gives 0.
    int score;

    // GoogleTest finds this by the type of its argument and prints the name when a case fails,
    // instead of the bytes of the struct.
    friend void PrintTo(const Move& move, std::ostream* out) { *out << move.name; }
};

class Moves : public test::Match3Game, public testing::WithParamInterface<Move> {
protected:
    Moves() {
        // The sum is static and outlives the fixture, so each case has to start it at 0 or it
        // would count the points of the case before.
        ms_score = 0;
        Tile::FloatyScored.Add(engine::Bind<&CountScore>());
    }
    // The event is static too. Without Clear each case would add one more listener, and points
    // would be counted twice in the second case and three times in the third.
    ~Moves() override { Tile::FloatyScored.Clear(); }
    static void CountScore(Tile&, int points) { ms_score += points; }
    // Brings text from the table into the form that GetBoard writes: no indentation, one space
    // between pieces, and a line break after each row. A raw string that begins with a line break
    // and eight spaces before ". . . 4" becomes ". . . 4" with a line break behind it.
    static std::string Tidy(std::string_view text) {
        std::string tidy;
        // A line break is kept only after other text, which drops the one that opens a raw string
        // and any empty rows. A space is kept only after something that is not white space, which
        // drops indentation and shortens runs.
        for (const char each : text)
            if (each == '\n' ? !tidy.empty() && tidy.back() != '\n' : each != ' ' || (!tidy.empty() && !isspace(tidy.back())))
                tidy += each;
        // The last row in the table ends with the closing bracket and not with a line break, so it
        // is added here. Empty text stays empty.
        if (!tidy.empty() && tidy.back() != '\n')
            tidy += '\n';
        return tidy;
    }
    // Static because the listener is a plain function without an object to write to.
    static inline int ms_score = 0;
};

// Refused swaps run through the same checks as the others, so a case needs no branch of its own:
// no board in the table means that Swap must return false and change nothing.
TEST_P(Moves, EndAsTheRulesSay) {
    const Move& move = GetParam();
    SetBoard(move.before);
    game::BoardSimulator simulator(board);
    // Must come before the two checks below, since it also plays out all matches and falls. Only
    // then are the board and the sum of points final.
    EXPECT_EQ(simulator.Swap(move.x1, move.y1, move.x2, move.y2), move.after != nullptr);
    // After a refused swap the board is compared with its own beginning, so two tiles that were
    // tried and not put back would show up.
    EXPECT_EQ(GetBoard(), Tidy(move.after ? move.after : move.before));
    // Catches what the board alone cannot show, such as a piece that is hit twice or a layer that
    // is taken without points.
    EXPECT_EQ(ms_score, move.score);
}

// clang-format off
const Move kMoves[] = {
    {"RowOfThree", R"(
        2 3 1 4
        1 1 2 3
        4 2 3 4)", 2, 0, 2, 1, R"(
        . . . 4
        2 3 2 3
        4 2 3 4)", 60},
    {"ColumnOfThree", R"(
        1 2 3
        1 3 2
        2 1 3
        3 2 4)", 0, 2, 1, 2, R"(
        . . .
        . . 3
        . 2 3
        3 3 4)", 180},
    {"RowOfFourMakesAVerticalLine", R"(
        2 3 1 4 2
        1 1 2 1 3
        4 2 3 4 4)", 2, 0, 2, 1, R"(
        . . 2 . 2
        2 3 v1 4 3
        4 2 3 4 4)", 240},
    {"ColumnOfFourMakesAHorizontalLine", R"(
        1 2 3
        1 3 2
        2 1 3
        1 2 4
        3 4 4)", 0, 2, 1, 2, R"(
        . . .
        . . .
        3 3 2
        h1 3 4
        3 4 4)", 360},
    {"RowOfFiveMakesAColourBomb", R"(
        2 3 1 4 2
        1 1 2 1 1
        4 2 3 4 4)", 2, 0, 2, 1, R"(
        . . 2 . .
        2 3 c 4 2
        4 2 3 4 4)", 500},
    {"ColumnOfFiveMakesAColourBomb", R"(
        1 2
        1 3
        2 1
        1 2
        1 4
        3 4)", 0, 2, 1, 2, R"(
        . .
        . .
        2 2
        3 2
        c 4
        3 4)", 500},
    {"RowOfFiveTakesTheColumnThatCrossesIt", R"(
        2 3 1 4 2
        1 1 2 1 1
        1 2 3 4 4
        1 3 4 2 3)", 2, 0, 2, 1, R"(
        . . . . .
        . 2 c 4 2
        3 2 3 4 4
        2 3 4 2 3)", 560},
    {"ColumnOfFiveTakesTheRowThatCrossesIt", R"(
        2 1 3 4
        3 1 4 2
        1 2 1 1
        4 1 2 3
        2 1 3 4)", 0, 2, 1, 2, R"(
        . . . .
        2 . . 4
        2 3 4 2
        4 3 2 3
        2 c 3 4)", 560},
    {"RowOfFourLeavesTheSquareBelow", R"(
        2 3 1 4
        1 1 2 1
        1 1 3 4
        4 2 3 2)", 2, 0, 2, 1, R"(
        . . 2 .
        2 3 v1 4
        1 1 3 4
        4 2 3 2)", 240},
    {"CornerMakesASquare", R"(
        2 2 1 3
        1 1 4 1
        3 4 1 2
        2 3 1 4)", 3, 1, 2, 1, R"(
        . . . .
        2 2 . 4
        3 4 3 2
        2 3 s1 4)", 400},
    {"CrossMakesASquareAtItsCentre", R"(
        2 1 3 4
        3 1 2 4
        1 2 1 3
        2 1 4 3)", 1, 2, 1, 3, R"(
        . . . 4
        2 . 3 4
        3 s1 2 3
        2 2 4 3)", 400},
    {"SquareMakesADrum", R"(
        1 1 2 3
        1 3 4 2
        2 1 4 3)", 1, 2, 1, 1, R"(
        . . 2 3
        . b1 4 2
        2 3 4 3)", 320},
    {"SquareTakesAFifthTile", R"(
        2 1 1 1
        3 4 1 2
        4 1 3 3)", 1, 2, 1, 1, R"(
        2 . . .
        3 b1 . 2
        4 4 3 3)", 400},
    {"RefusedWithoutAMatch", R"(
        1 2 3
        2 3 1
        3 1 2)", 0, 0, 1, 0, nullptr, 0},
    {"RefusedForEqualTiles", R"(
        1 1 2
        3 4 3
        2 1 1)", 0, 0, 1, 0, nullptr, 0},
    {"WildcardJoinsAnyColour", R"(
        2 3 * 4
        1 1 2 3
        4 2 3 4)", 2, 0, 2, 1, R"(
        . . . 4
        2 3 2 3
        4 2 3 4)", 80},
    {"WildcardJoinsNoTwoColours", R"(
        2 3 * 4
        1 4 2 3
        4 2 3 4)", 2, 0, 2, 1, nullptr, 0},
    {"BoxesMatchBoxesOnly", R"(
        2 3 x1 4
        x1 x1 2 3
        4 2 3 4)", 2, 0, 2, 1, R"(
        . . . 4
        2 3 2 3
        4 2 3 4)", 120},
    {"FiveBoxesGoTogether", R"(
        2 3 x1 4 2
        x1 x1 2 x1 x1
        4 2 3 4 4)", 2, 0, 2, 1, R"(
        . . . . .
        2 3 2 4 2
        4 2 3 4 4)", 220},
    {"BoxesInASquareGoTogether", R"(
        x1 x1 4 3
        x1 2 x1 4
        4 3 2 3)", 2, 1, 1, 1, R"(
        . . . 3
        . 4 2 4
        4 3 2 3)", 200},
    {"BoxesMatchNoTiles", R"(
        2 3 x1 4
        1 1 2 3
        4 2 3 4)", 2, 0, 2, 1, nullptr, 0},
    {"LineBombSweepsItsRow", R"(
        2 3 1 4 2
        1 h1 2 1 3
        4 2 3 4 4)", 2, 0, 2, 1, R"(
        . . 2 . .
        2 3 v1 4 2
        4 2 3 4 4)", 280},
    {"SweepTurnsALineBombOfItsDirection", R"(
        2 3 1 4 2
        1 h1 2 3 h4
        4 2 3 4 2)", 2, 0, 2, 1, R"(
        . . . . .
        2 3 2 . .
        4 2 3 4 4)", 160},
    {"SquareBombTakesNine", R"(
        4 3 1 4 2
        1 s1 2 3 4
        4 2 3 4 2
        2 3 4 2 3)", 2, 0, 2, 1, R"(
        . . . . 2
        . . . 4 4
        . . 3 4 2
        2 3 4 2 3)", 200},
    {"DoubleSquareGoesOffTwice", R"(
        4 3 1 4 2
        1 d1 2 3 4
        4 2 3 4 2
        2 3 4 2 3
        3 4 2 3 4)", 2, 0, 2, 1, R"(
        . . . . .
        . . . . 4
        . . . 4 2
        . 2 4 2 3
        3 4 2 3 4)", 400},
    {"SweepStopsAtABlocker", R"(
        4 3 1 4 2 3
        1 h1 2 3 p 4
        4 2 3 4 2 2)", 2, 0, 2, 1, R"(
        . . . . . 3
        4 3 2 4 2 4
        4 2 3 4 2 2)", 120},
    {"TwoLinesCross", R"(
        4 3 2 4 2
        3 h1 v2 3 4
        4 2 3 4 2
        2 3 4 2 3)", 1, 1, 2, 1, R"(
        . . . . .
        4 . . . 2
        4 3 4 4 2
        2 3 2 2 3)", 160},
    {"TwoSquaresTakeTwentyFive", R"(
        4 3 2 4 2 3
        3 s1 s2 3 4 2
        4 2 3 4 2 3
        2 3 4 2 3 2
        3 2 4 3 2 4)", 1, 1, 2, 1, R"(
        . . . . . .
        . . . . . .
        . . . . . 2
        . . . 3 3 2
        3 2 4 3 2 4)", 400},
    {"LineAndSquareTakeThreeRowsAndColumns", R"(
        4 3 2 4 2 3
        3 4 2 3 4 2
        4 2 h3 s4 2 3
        2 3 2 4 3 2
        3 2 4 3 2 4)", 2, 2, 3, 2, R"(
        . . . . . .
        . . . . . .
        . . . . . .
        4 . . . . .
        3 2 3 . 3 4)", 480},
    {"ColourBombTakesAColour", R"(
        4 3 2 4 2
        3 c 1 3 1
        4 1 3 4 2
        1 3 4 2 1)", 1, 1, 2, 1, R"(
        . . . . .
        . . . 3 4
        4 . 2 4 2
        4 3 4 2 2)", 240},
    {"ColourBombForTapsTakesAColourToo", R"(
        4 3 2 4 2
        3 C 1 3 1
        4 1 3 4 2
        1 3 4 2 1)", 1, 1, 2, 1, R"(
        . . . . .
        . . . 3 4
        4 . 2 4 2
        4 3 4 2 2)", 240},
    {"ColourBombMakesLines", R"(
        4 3 2 4 2
        3 c h1 3 1
        4 2 3 4 2
        2 3 4 2 3)", 1, 1, 2, 1, R"(
        . . . . .
        4 3 2 4 2
        4 2 3 4 2
        2 3 4 2 3)", 220},
    {"TwoColourBombsTakeAll", R"(
        4 3 2 4 2
        3 c c 3 1
        4 2 3 4 2
        2 3 4 2 3)", 1, 1, 2, 1, R"(
        . . . . .
        . . . . .
        . . . . .
        . . . . .)", 400},
    {"DrumsFly", R"(
        4 3 2 4 2
        3 b1 b2 3 1
        4 2 3 4 2
        2 3 4 2 3)", 1, 1, 2, 1, R"(
        . . . . .
        . . . . .
        . . 2 2 1
        2 3 3 4 3)", 400},
    {"DrumCarriesLines", R"(
        4 3 2 4 2 4
        3 b1 h2 3 1 3
        4 2 3 4 2 3
        2 3 4 2 3 1)", 1, 1, 2, 1, R"(
        . . . . . .
        . . . . . .
        . . . . . .
        . . . . . .)", 1160},
    {"FishFlies", R"(
        4 3 2 4 2
        3 f 1 3 1
        4 2 3 4 2
        2 3 4 2 3)", 1, 1, 2, 1, R"(
        4 3 . 4 .
        3 1 2 3 1
        4 2 3 4 2
        2 3 4 2 3)", 40},
    {"TwoFishFlyToThree", R"(
        4 3 2 4 2
        3 f f 3 1
        4 2 3 4 2
        2 3 4 2 3)", 1, 1, 2, 1, R"(
        . . . 4 .
        4 . 2 3 1
        4 3 3 4 2
        2 3 4 2 3)", 100},
    {"FishCarriesALine", R"(
        4 3 2 4 2
        3 f h1 3 1
        4 2 3 4 2
        2 3 4 2 3)", 1, 1, 2, 1, R"(
        . . . . .
        3 . . 3 1
        4 2 3 4 2
        2 3 4 2 3)", 260},
    {"ColourBombMakesFish", R"(
        4 3 2 4 2
        3 c f 3 1
        4 2 3 4 2
        2 3 4 2 3)", 1, 1, 2, 1, R"(
        . . . . .
        . . . . .
        4 . . . .
        4 3 4 4 3)", 280},
    {"BlockerOpensLayerByLayer", R"(
        2 3 1 4
        1 1 2 3
        q p r 4)", 2, 0, 2, 1, R"(
        . . . 4
        2 . 2 3
        p 3 q 4)", 120},
    {"ColourBlockerWantsItsColour", R"(
        2 3 1 4
        1 1 2 3
        k1 k2 k1 4)", 2, 0, 2, 1, R"(
        . . . .
        . 3 4 3
        2 k2 2 4)", 100},
    {"BackerLosesOneLayer", R"(
        2 3 1 4
        1_2 1_ 2 3
        4 2 3 4)", 2, 0, 2, 1, R"(
        . . . 4
        2_ 3 2 3
        4 2 3 4)", 100},
    {"ColourBackerWantsItsColour", R"(
        2 3 1 4
        1^1 1^2 2 3
        4 l1^1 3 4)", 2, 0, 2, 1, R"(
        . . . 4
        2 3^2 2 3
        4 k1^1 3 4)", 100},
    {"CageIsOpenedByAMatch", R"(
        2 3 1 4
        1% 1 2 3
        4 2 3 4)", 2, 0, 2, 1, R"(
        2 . . 4
        1 3 2 3
        4 2 3 4)", 80},
    {"GlassBreaksBesideAMatch", R"(
        2 3 1 4
        1 1 2 3
        4& 1& 3 4)", 2, 0, 2, 1, R"(
        . . . 4
        2 3 2 3
        4 1 3 4)", 100},
    {"GlassPreventsAMatch", R"(
        2 3 1 4
        1 1& 2 3
        4 2 3 4)", 2, 0, 2, 1, nullptr, 0},
    {"CarpetSpreadsWithAMatch", R"(
        2 3 1 4
        1~ 1 2 3
        4 2 3 4)", 2, 0, 2, 1, R"(
        . . . 4
        2~ 3~ 2~ 3
        4 2 3 4)", 60},
    {"CarpetSpreadsWithABlast", R"(
        2 3 1 4 2
        1 h1~ 2 3 4
        4 2 3 4 3)", 2, 0, 2, 1, R"(
        . . . . .
        2~ 3~ 2~ 4~ 2~
        4 2 3 4 3)", 120},
    {"TilesSlideBesideAWall", R"(
        1 1 2 4
        2 3 1 2
        3 # 4 3
        4 . 2 4)", 2, 0, 2, 1, R"(
        . . . 4
        . 3 2 2
        2 # 4 3
        4 3 2 4)", 60},
    {"TilesFallThroughHoles", R"(
        1 1 2
        2 3 1
        . 4 .
        3 . 3)", 2, 0, 2, 1, R"(
        . . .
        . . .
        2 3 2
        3 4 3)", 60},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(All, Moves, testing::ValuesIn(kMoves), [](const auto& each) { return each.param.name; });

} // namespace
