#include "TextBoard.h"
#include "match3/model/BoardProperties.h"
#include "match3/model/BoardSimulator.h"

#include <map>

using game::Tile;

namespace {

// A board, a swap of two neighbours and the board at rest. Nothing falls in, so that what was removed stays empty at the top.
struct Move {
    const char* name;
    const char* before;
    int x1, y1, x2, y2;
    const char* after; // none when the swap is refused
    int score;

    friend void PrintTo(const Move& move, std::ostream* out) { *out << move.name; }
};

class Moves : public test::Match3Game, public testing::WithParamInterface<Move> {
protected:
    Moves() {
        ms_score = 0;
        Tile::FloatyScored.Add(engine::Bind<&CountScore>());
    }
    ~Moves() override { Tile::FloatyScored.Clear(); }
    static void CountScore(Tile&, int points) { ms_score += points; }
    static std::string Tidy(std::string_view text) {
        std::string tidy;
        for (const char each : text)
            if (each == '\n' ? !tidy.empty() && tidy.back() != '\n' : each != ' ' || (!tidy.empty() && !isspace(tidy.back())))
                tidy += each;
        if (!tidy.empty() && tidy.back() != '\n')
            tidy += '\n';
        return tidy;
    }
    static inline int ms_score = 0;
};

TEST_P(Moves, EndAsTheRulesSay) {
    const Move& move = GetParam();
    SetBoard(move.before);
    game::BoardSimulator simulator(board);
    EXPECT_EQ(simulator.Swap(move.x1, move.y1, move.x2, move.y2), move.after != nullptr);
    EXPECT_EQ(GetBoard(), Tidy(move.after ? move.after : move.before));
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
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(All, Moves, testing::ValuesIn(kMoves), [](const auto& each) { return each.param.name; });

} // namespace
