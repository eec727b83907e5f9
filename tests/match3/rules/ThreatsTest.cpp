/*
 * Checks how special pieces fall, spread, meet and explode. A test draws a board as text, adds
 * exits, spawners or threats, runs single steps of MatchCascade by hand and compares the text
 * afterwards. Fall moves tiles until they rest, and TickThreats then lets threats act. With false
 * as its second argument, bombs don't count down and spreaders don't grow, but charged pieces
 * still move and balloons still appear.
 */
#include "TextBoard.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/MatchCascade.h"
#include "match3/rules/SpreaderTiles.h"

using game::BoardProperties;
using game::MatchCascade;
using game::TickThreatOutcome;
using game::TileType;

namespace {

class Threats : public test::Match3Game {
protected:
    // One line a row, so that a failure can be read.
    void ExpectBoard(std::string_view rows) const {
        // GetBoard ends the last row with a line break too, so one is added to those made from
        // '|'.
        std::string expected(rows);
        std::replace(expected.begin(), expected.end(), '|', '\n');
        EXPECT_EQ(GetBoard(), expected + '\n');
    }
    int64_t Count(TileType type) const {
        return std::count_if(board.Tiles().begin(), board.Tiles().end(),
                             [type](const game::Tile* tile) { return tile->Type() == type; });
    }
    // A max of 0 is no ban: the balloon of the last test comes with it.
    static void AddThreat(TileType type, float rate, int max = 0) {
        game::RecipeThreat threat;
        threat.m_threatType = type;
        threat.m_spawnRate = rate;
        threat.m_spawnMax = max;
        BoardProperties::ColourDistribution.AddThreat(threat, 1, rate, false);
    }
    bool Fall() { return MatchCascade::ProcessFalls(board, 0, false); }
};

TEST_F(Threats, WeightsLeaveThroughExits) {
    SetBoard("w\n4\n.");
    // The exit is the bottom cell. The 4 lands there and stays, so it lets only some kinds out and
    // keeps the weight waiting above it.
    board.Portals().push_back({'X', 0, 2});
    Fall();
    ExpectBoard(".|w|4");
    // Clears the way: the weight drops onto the exit and is gone within the same fall.
    At(0, 2).Reset();
    Fall();
    ExpectBoard(".|.|.");
}

TEST_F(Threats, PortalsPassTilesOn) {
    SetBoard("1 # .\n2 # .\n3 # .");
    // Leads from the bottom left cell to the top right one. The 3 goes first and lands lowest, so
    // the column keeps its order.
    board.Portals().push_back({'A', 0, 2, 2, 0});
    Fall();
    ExpectBoard(". # 1|. # 2|. # 3");
}

TEST_F(Threats, BigPiecesFallAsOne) {
    SetBoard(". . .\n1 . 2\n. . .\n. . 3");
    // Covers columns 0 and 1 of the two top rows and replaces the 1 there.
    board.CreateMergedObject(TileType::BigWeight, game::TileColourNone, 0, 0, 0, false);
    Fall();
    ExpectBoard(". . .|. . .|W W 2|W W 3");
    // The top left cell is the master, and the other cells link to it.
    EXPECT_TRUE(At(0, 2).LinkedTileMaster());
    EXPECT_EQ(At(1, 3).LinkedTile(), &At(0, 2));
    board.CreateMergedObject(TileType::BigWeight, game::TileColourNone, 2, 0, 0, false); // would stick out
    // Columns 2 and 3 don't fit on a board 3 wide: the call leaves one log entry and the board as
    // it was.
    EXPECT_EQ(TakeLog().size(), 1u);
    ExpectBoard(". . .|. . .|W W 2|W W 3");
}

TEST_F(Threats, ABigPieceThatSlidesTakesNoEmptyCellAlong) {
    SetBoard(". . . .\n. . . .\n. . # .\n# # # #");
    // The wall at column 2 stops a straight fall, so the piece can only get lower by sliding left,
    // to columns 0 and 1.
    board.CreateMergedObject(TileType::BigWeight, game::TileColourNone, 1, 0, 0, false);
    board.Spawners().push_back({3, 2});
    Fall();
    EXPECT_EQ(At(3, 2).Type(), TileType::Tile);
    EXPECT_FALSE(At(3, 2).HasStatus(game::TileStatuses::Fell)); // it appeared there: matches don't merge on it
}

TEST_F(Threats, BalloonsRiseThroughVoidsAndLeave) {
    SetBoard("1 .\n/ /\n. /\no o\n3 4");
    board.Portals().push_back({'-', 1, 0});
    Fall();
    // The left balloon rises one row and stops, because the 1 beyond the void is in its way. The
    // right one passes two voids, reaches the exit in the top row and leaves.
    ExpectBoard("1 .|/ /|o /|. .|3 4");
}

TEST_F(Threats, TickingBombsTakeTheBoardWithThem) {
    SetBoard("1 2 3\n2 t3 1\n3 1 2");
    // One turn is left, so the first tick with true ends the game, while the one with false
    // changes nothing.
    At(1, 1).SetBombTimer(1);
    EXPECT_EQ(MatchCascade::TickThreats(board, false), TickThreatOutcome::Nothing);
    EXPECT_EQ(MatchCascade::TickThreats(board, true), TickThreatOutcome::GameOver);
    ExpectBoard(". . .|. . .|. . .");
}

TEST_F(Threats, SpreadersGrowUnlessOneWasDestroyed) {
    SetBoard("m 1\np 2");
    // Takes the board as it stands, so it has to follow SetBoard.
    game::SpreaderTiles::Setup(board, true);
    EXPECT_EQ(MatchCascade::TickThreats(board, false), TickThreatOutcome::Nothing);
    EXPECT_EQ(MatchCascade::TickThreats(board, true), TickThreatOutcome::SpreaderSpread);
    // The blocker below was a neighbour too, but only the plain tile was taken.
    ExpectBoard("m m|p 2");
    At(0, 0).ReduceHealth(1);
    // The loss of a spreader holds back growth for one turn only; the next tick grows again.
    EXPECT_EQ(MatchCascade::TickThreats(board, true), TickThreatOutcome::Nothing);
    EXPECT_EQ(MatchCascade::TickThreats(board, true), TickThreatOutcome::SpreaderSpread);
    EXPECT_EQ(Count(TileType::Spreader), 2);
}

TEST_F(Threats, ChargedYinYangsMeet) {
    SetBoard("y=2 1=5 2=5 y=4\n3 4 3 1");
    // Pays for two steps. Each tick takes one and swaps the piece with the tile ahead, so the 1
    // and then the 2 move back by a cell.
    At(0, 0).AddValue(2);
    EXPECT_EQ(At(0, 0).Health(), 4); // looks charged
    EXPECT_EQ(MatchCascade::TickThreats(board, true), TickThreatOutcome::RescanRequired);
    ExpectBoard("1=2 y=5 2=5 y=4|3 4 3 1");
    board.ClearTileFlags(game::StatusBits(game::TileStatuses::MovedByPlayer));
    EXPECT_EQ(MatchCascade::TickThreats(board, false), TickThreatOutcome::RescanRequired);
    ExpectBoard("1=2 2=5 y=5 y=4|3 4 3 1");
    // Both steps are spent, so the piece waits next to its partner until it is charged again.
    EXPECT_EQ(At(2, 0).Health(), 1);
    board.ClearTileFlags(game::StatusBits(game::TileStatuses::MovedByPlayer));
    At(2, 0).AddValue(1);
    EXPECT_EQ(MatchCascade::TickThreats(board, false), TickThreatOutcome::VanishTestRequired);
    ExpectBoard("1=2 2=5 .=5 .=4|3 4 3 1");
    // The emptied cell must still know its place.
    EXPECT_EQ(At(2, 0).X(), 2);
}

TEST_F(Threats, AYinYangSetsOffTheBombInItsWay) {
    for (const char* const bomb : {"y=2 v1=5 y=4\n3 4 3", "y=2 v1=5% y=4\n3 4 3"}) {
        SetBoard(bomb);
        At(0, 0).AddValue(1);
        EXPECT_EQ(MatchCascade::TickThreats(board, true), TickThreatOutcome::BombTriggered);
        ExpectBoard("v1=2 y=5 y=4|3 4 3");
        MatchCascade::VanishMatches(board);
        // The blast clears column 1, where the bomb lay before the swap: the 4 goes, and the 3
        // under its new cell stays. The cage of the second board went with the swap.
        ExpectBoard(".=2 y=5 y=4|3 . 3");
    }
}

// Each on a track of its own. Both bombs are to clear their column, one after the other.
TEST_F(Threats, YinYangsSetOffOneBombAtATime) {
    SetBoard("y=2 v1=5 y=4 # y=2 v2=5 y=4\n3 4 3 # 4 3 4");
    At(0, 0).AddValue(1);
    At(4, 0).AddValue(1);
    EXPECT_EQ(MatchCascade::TickThreats(board, true), TickThreatOutcome::BombTriggered);
    ExpectBoard("v1=2 y=5 y=4 # y=2 v2=5 y=4|3 4 3 # 4 3 4");
    // Still charged, so a later tick can set off its bomb without a new charge.
    EXPECT_EQ(At(4, 0).Value(), 2);
    MatchCascade::VanishMatches(board);
    ExpectBoard(".=2 y=5 y=4 # y=2 v2=5 y=4|3 . 3 # 4 3 4");
    MatchCascade::PreCycle(board);
    EXPECT_EQ(MatchCascade::TickThreats(board, false), TickThreatOutcome::BombTriggered);
    MatchCascade::VanishMatches(board);
    ExpectBoard(".=2 .=5 .=4 # .=2 y=5 y=4|3 . 3 # 4 . 4"); // the first blast has charged its neighbour: that pair has met
}

TEST_F(Threats, AYinYangFreesTheTileInItsWay) {
    SetBoard("y=2 1=5% y=4\n3 4 3");
    At(0, 0).AddValue(1);
    EXPECT_EQ(MatchCascade::TickThreats(board, true), TickThreatOutcome::RescanRequired);
    ExpectBoard("1=2 y=5 y=4|3 4 3");
    // The status would otherwise travel with the tile and hold it without a cage.
    EXPECT_FALSE(At(0, 0).HasStatus(game::TileStatuses::HeldInPlace));
}

// Tracks that lead nowhere: off the board, into a cell without track, and in a circle.
TEST_F(Threats, BrokenTracksEndTheSearch) {
    for (const char* const track : {"y=4 1=5 2", "y=5 1=9 2", "y=2 1_3 2", "y=99 1=5 2"}) {
        SetBoard(track);
        At(0, 0).AddValue(1);
        EXPECT_EQ(MatchCascade::TickThreats(board, true), TickThreatOutcome::Nothing) << track;
        // The charge is spent though nothing moved; one that still waits has 2, as in the test of
        // two bombs.
        EXPECT_EQ(At(0, 0).Value(), 1);
    }
    SetBoard("y=8 1=9 y=8\n2=7 3=10 4=1");
    At(0, 0).AddValue(1);
    // The outcome doesn't matter here, only that the search comes back from a circle.
    MatchCascade::TickThreats(board, true);
}

TEST_F(Threats, ThreatsFallInByTheirRules) {
    SetBoard(". . . .\n. . . .\n. . . .");
    AddSpawners();
    game::ColourDistribution& colours = BoardProperties::ColourDistribution;
    AddThreat(TileType::Weight, 1, 2);
    Fall();
    EXPECT_EQ(Count(TileType::Weight), 1); // its kind allows one a turn
    // Renews the allowance of one a turn. The cell emptied next makes room for the second weight,
    // which is also the last under its max of 2.
    colours.EndTurn();
    At(3, 2).Reset();
    Fall();
    EXPECT_EQ(Count(TileType::Weight), 2);

    // Leaves only the two threats below in play.
    colours.m_threats.clear();
    AddThreat(TileType::OccupiedByShape, 1); // nobody has seen one: it never comes
    AddThreat(TileType::Balloon, 1);
    At(2, 2).Reset();
    Fall();
    EXPECT_EQ(Count(TileType::Balloon), 0); // it waits for the board to rest
    EXPECT_EQ(MatchCascade::TickThreats(board, false), TickThreatOutcome::RescanRequired);
    // The fall has filled the board again, so the balloon takes the place of a tile.
    EXPECT_EQ(Count(TileType::Balloon), 1);
}

} // namespace
