/*
 * Checks the helpers that look at a board without playing it: the search for hints, the change
 * between swapped and tapped bombs, and the rating of possible moves. Boards are written as text,
 * a row a line, and read back the same way to show that a search leaves no trace. Hints are worked
 * out in small steps, one call of HintCycle after another, so the fixture runs a whole search
 * before a test reads its result.
 */
#include "TextBoard.h"
#include "match3/levels/PostBoardAnalyzer.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/MatchHint.h"
#include "match3/rules/RulesModifier.h"

using game::MatchHint;
using game::TileType;
using enum MatchHint::HintType;

namespace {

using HintTypes = std::vector<MatchHint::HintType>;

// Counts the hints that tiles show.
class HintView final : public game::TileView {
public:
    int hints = 0;

private:
    void HandleTileEvent(game::TileEvent& event) override {
        // Adds 1 for a hint and 0 for other events. The view has to hand each event back to the
        // pool, whatever its type.
        hints += event.m_type == game::TileEvent::EventType::Hint;
        game::Tile::EventPool.FreeEvent(event);
    }
    void BombTimerChange(int) override {}
    void TileColourKnown() override {}
};

class Aids : public test::Match3Game {
protected:
    // One call for each tile, 12 on a board of 4 by 3, and none of them may report a hint yet. The
    // result is a reference into the fixture's hint, so another search can change it.
    const MatchHint::HintScore& Search() {
        hint.Begin();
        for (int i = 0; i < board.Tiles().Size(); ++i)
            EXPECT_FALSE(hint.HintCycle(board));
        return hint.GetCurrentHint();
    }

    MatchHint hint;
};

TEST_F(Aids, HintsShowTheBestMove) {
    // Scores add up over what a move does. A plain three gives 3, a line bomb made gives 15 and
    // one set off gives 6, so a three with a bomb in it gives 9 and a four with one gives 21. The
    // same three with a carpet under it gives 13.
    const struct {
        const char* board;
        int score;
        HintTypes types;
    } cases[] = {
        {"2 3 1 4\n1 1 2 3\n4 2 3 4", 3, {MatchThree}},
        {"2 3 1 4 3\n1 1 2 1 3\n4 2 3 4 2", 15, {CreateLineBomb}},
        {"2 3 1 4 3\n1 h1 2 1 3\n4 2 3 4 2", 21, {CreateLineBomb, TriggerLineBomb}},
        {"2 3 1 4 3 2\n1 1 2 1 1 3\n4 2 3 4 2 4", 20, {CreateColourBomb}},
        {"2 3 4 3\n1 1 2 1\n4 2 1% 4\n3 4 1 2", 15, {CreateSquareBomb}},
        {"1 1 2 3\n1 2 1 4\n4 3 4 2", 15, {CreatePartyPopper}},
        {"2 3 h1 4\n1 1 2 3\n4 2 3 4", 9, {MatchThree, TriggerLineBomb}},
        {"2 1 4\n3 1 2\nh1 4 3", 9, {MatchThree, TriggerLineBomb}},
        {"2 3 1 4\n1~ 1 2 3\n4 2 3 4", 13, {MatchThree}},
        {"c 2 3\n3 4 2", 10, {TriggerColour}},
        {"c c 3\n3 4 2", 50, {TriggerColourColourCombo}},
        {"v1 h2 3\n3 4 2", 25, {TriggerLineLineCombo}},
        {"H1 2 3\n3 4 2", 1, {CreateLineBomb}},
        {"1 2 3\n3 4 2", 0, {}},
    };
    for (const auto& each : cases) {
        SetBoard(each.board);
        const std::string before = GetBoard();
        const MatchHint::HintScore& best = Search();
        EXPECT_EQ(best.m_score, each.score) << each.board;
        EXPECT_EQ(best.m_hintTypes, each.types) << each.board;
        // The search must leave the board as it was, whatever moves it tried.
        EXPECT_EQ(GetBoard(), before);
    }
}

TEST_F(Aids, HintsPromiseNothingThatALevelLeavesOut) {
    const std::tuple<const char*, int, HintTypes> cases[] = {
        {"2 3 1 4 3 2\n1 1 2 1 1 3\n4 2 3 4 2 4", 15, {CreateLineBomb}},
        {"2 3 4 3\n1 1 2 1\n4 2 1% 4\n3 4 1 2", 6, {MatchThree, MatchThree}},
        {"2 3 1 4\n1 1 2 3\n3 1 1 4", 3, {MatchThree}},
    };
    for (const auto& [text, score, types] : cases) {
        SetBoard(text);
        // Shapes that are not in this list promise nothing. The five drops from 20 to 15 as a mere
        // four, and the corner drops from 15 to 3 + 3 for its row and its column.
        game::BoardProperties::MergeResults.Setup("H3,H4,V4");
        EXPECT_EQ(Search().m_score, score) << text;
        EXPECT_EQ(hint.GetCurrentHint().m_hintTypes, types) << text;
    }
}

TEST_F(Aids, HintsWaitAndComeAgain) {
    SetBoard("2 3 1 4\n1 1 2 3\n4 2 3 4");
    HintView views[2];
    // These two tiles are the ones that the best move swaps, and both have to show each hint.
    At(2, 0).SetView(&views[0]);
    At(2, 1).SetView(&views[1]);
    RunFrames(1, 0); // the search takes no time
    Search();
    const auto waitForHint = [&] {
        // Returns the number of frames until a hint, or 0 if none came in 999 of them.
        for (int frames = 1; frames < 1000; ++frames) {
            RunFrames(1, 0.1);
            if (hint.HintCycle(board))
                return frames;
        }
        return 0;
    };
    // At 0.1 a frame the first hint comes after about 5 and the next one about 3 later.
    EXPECT_NEAR(waitForHint(), 50, 1);
    EXPECT_NEAR(waitForHint(), 30, 1);
    EXPECT_EQ(views[0].hints, 2);
    EXPECT_EQ(views[1].hints, 2);
    hint.Idle();
    EXPECT_EQ(waitForHint(), 0);
    // Begin must not start the hints again while they are switched off.
    hint.EnableHints(false);
    hint.Begin();
    EXPECT_EQ(waitForHint(), 0);
}

TEST_F(Aids, BombsChangeToTapsAndBack) {
    // Ends with a line break because GetBoard writes one after each row, and the two are compared
    // as they are.
    const char* const bombs = "1 1 3 1\nh2 2 1 c\n3 s4 2 4\n";
    SetBoard(bombs);
    game::MergeResults& rules = game::BoardProperties::MergeResults;
    // Asks the rules anew at each call, as both changes below alter the rules as well as the
    // board.
    const auto makesFive = [&] {
        return rules.GetColourMergeResult(game::TileColour1, game::EMatchType::HorizontalLine, 5, TileType::Noof)->m_mergeResult;
    };
    game::RulesModifier::UseClickBombs(rules, board);
    EXPECT_EQ(At(0, 1).Type(), TileType::ClickHorizontalLineBomb);
    EXPECT_EQ(At(0, 1).Colour(), game::TileColour2);
    EXPECT_EQ(At(3, 1).Type(), TileType::ClickColourBomb);
    EXPECT_EQ(makesFive(), TileType::ClickColourBomb);
    game::RulesModifier::UseMatchBombs(rules, board);
    EXPECT_EQ(GetBoard(), bombs);
    EXPECT_EQ(makesFive(), TileType::ColourBomb);
}

TEST_F(Aids, TapsAreListedFromTheLowestRow) {
    SetBoard("1 H2 3\n3 4 s2\nS1 2 3");
    // Only the capital letters are tapped, so s2 is missing from the list. S1 at (0, 2) comes
    // before H2 at (1, 0).
    const auto moves = game::PostBoardAnalyzer(board).GetAllPossibleMoves();
    ASSERT_EQ(moves.size(), 2);
    EXPECT_EQ(moves[0].StartTile, (game::TileCoord{0, 2}));
    EXPECT_EQ(moves[1].StartTile, (game::TileCoord{1, 0}));
    EXPECT_EQ(moves[1].MoveType, game::BotHelpers::MoveType::Click);
}

TEST_F(Aids, MovesAreRatedByWhatTheyDo) {
    // The drag is the same in each case, from (2, 0) down to (2, 1). A row of three rates 3 even
    // with a square beside it, a square alone 8, and a drag without effect 0. Asking for the
    // colour doubles the rating, as from 8 to 16.
    const struct {
        const char* board;
        int rating;
        int ratingIfAskedFor; // for the colour of the first tile
    } cases[] = {
        {"2 3 1 4\n1 1 2 3\n4 2 3 4", 3, 6},  {"2 3 1 4\n1 1 c 3\n4 2 3 4", 11, 22}, {"2 3 1 4\n1 1 2 3\n1 1 3 4", 3, 6},
        {"2 3 1 4\n2 1 3 3\n4 1 1 4", 8, 16}, {"2 3 1 4\n3 4 2 3\n4 2 3 4", 0, 0},   {"2 3 1 4\n3 4 e2 3\n4 2 3 4", 0, 0},
    };
    for (const auto& each : cases) {
        SetBoard(each.board);
        const game::PostBoardAnalyzer analyzer(board);
        EXPECT_EQ(analyzer.GetDragOutcome({2, 0}, {2, 1}, {}), each.rating) << each.board;
        EXPECT_EQ(analyzer.GetDragOutcome({2, 0}, {2, 1}, std::vector{game::TileColour1}), each.ratingIfAskedFor) << each.board;
    }
}

} // namespace
