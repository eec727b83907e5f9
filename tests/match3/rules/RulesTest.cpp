/*
 * Tests the rules one at a time, mostly below the level of a whole move: input, bombs, boosters,
 * shuffles, falls and the events that views receive. Many tests call a step such as VanishMatches
 * directly and leave out the falls, so holes stay where the tiles were and show exactly what was
 * hit. Settings are kept in static members of BoardProperties and MatchInput, so they hold for
 * every board in a test until they are changed. Where chance plays a part, a test sets the seed
 * itself and often repeats the case with many seeds.
 */
#include "TextBoard.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/BoardSimulator.h"
#include "match3/rules/LevelServices.h"
#include "match3/rules/MatchBombs.h"
#include "match3/rules/MatchBoosters.h"
#include "match3/rules/MatchCascade.h"
#include "match3/rules/MatchFunctions.h"
#include "match3/rules/MatchInput.h"

#include <gmock/gmock.h>
#include <set>

using game::BoardProperties;
using game::ClickTileResult;
using game::MatchCascade;
using game::MatchInput;
using game::MatchRules;
using game::SwapType;
using game::Tile;
using game::TileEvent;
using game::TileType;
using testing::ElementsAre;

namespace {

class Rules : public test::Match3Game {};

// A tutorial fixes both the kind of input and the cells. Each kind is tried with the wrong limit
// or the wrong cells first, and with the right ones last.
TEST_F(Rules, TutorialsAllowOneMove) {
    SetBoard("2 3 1 4\n1 1 2 3\n4 2 3 4");
    MatchInput::m_startCoordinate = {2, 0};
    MatchInput::m_endCoordinate = {2, 1};
    MatchInput::m_inputLimit = MatchInput::Match3InputLimit::TapOnly;
    EXPECT_EQ(MatchInput::SwapTiles(board, 2, 0, 2, 1), SwapType::None);
    MatchInput::m_inputLimit = MatchInput::Match3InputLimit::SwapOnly;
    EXPECT_EQ(MatchInput::SwapTiles(board, 0, 0, 0, 1), SwapType::None);
    // The allowed cells are (2, 0) and (2, 1), but the swap is accepted from either end.
    EXPECT_EQ(MatchInput::SwapTiles(board, 2, 1, 2, 0), SwapType::CreatesMatch);

    SetBoard("1 H1 3 H4\n3 1 4 2\n2 4 1 3");
    // The limit is still SwapOnly from above, which is why the first tap on the right cell does
    // nothing.
    MatchInput::m_startCoordinate = {1, 0};
    EXPECT_EQ(MatchInput::ClickTile(board, 1, 0), ClickTileResult::Nothing);
    MatchInput::m_inputLimit = MatchInput::Match3InputLimit::TapOnly;
    EXPECT_EQ(MatchInput::ClickTile(board, 3, 0), ClickTileResult::Nothing);
    EXPECT_EQ(MatchInput::ClickTile(board, 1, 0), ClickTileResult::TileEvents);
    EXPECT_FALSE(MatchInput::DiagonalTiles(board, 0, 0, 1, 1));
    MatchInput::m_startCoordinate = {0, 0};
    MatchInput::m_endCoordinate = {1, 1};
    MatchInput::m_inputLimit = MatchInput::Match3InputLimit::DiagonalOnly;
    EXPECT_FALSE(MatchInput::DiagonalTiles(board, 3, 0, 2, 1));
    EXPECT_TRUE(MatchInput::DiagonalTiles(board, 0, 0, 1, 1));
}

// The first tap on a piece only selects it. Here (0, 1) is selected, then (3, 1), so the next tap
// on (0, 1) selects again, and only the one after that sets it off and costs a move.
TEST_F(Rules, TheSecondTapSetsOff) {
    SetBoard("2 3 1 4\nH1 1 2 H3\n4 2 3 4");
    EXPECT_EQ(MatchInput::ClickTile(board, 1, 1), ClickTileResult::Nothing);
    EXPECT_EQ(MatchInput::ClickTile(board, 0, 1), ClickTileResult::TileEvents);
    EXPECT_EQ(MatchInput::ClickTile(board, 3, 1), ClickTileResult::TileEvents); // the selection moves on
    EXPECT_EQ(MatchInput::ClickTile(board, 0, 1), ClickTileResult::TileEvents);
    EXPECT_EQ(MatchInput::ClickTile(board, 0, 1), ClickTileResult::TileEventsAndMoveConsumed);
    MatchCascade::VanishMatches(board);
    // H1 clears its row and reaches H3, which goes off down its column. That is why the last place
    // of the rows above and below is empty too.
    EXPECT_EQ(GetBoard(), "2 3 1 .\n. . . .\n4 2 3 .\n");
}

TEST_F(Rules, DiagonalsGoWhereTheyAreAllowed) {
    SetBoard("1 2 3 4\n3 1 4 2\n2 4 1 3\n4 3 2 1");
    // The four 1s lie on the diagonal from the start, so only the setting decides whether they
    // count.
    EXPECT_FALSE(MatchInput::DiagonalCheck(board, 1, 1, 2, 2));
    BoardProperties::AllowDiagonalMatches = true;
    EXPECT_TRUE(MatchInput::DiagonalCheck(board, 1, 1, 2, 2));
    EXPECT_FALSE(MatchInput::DiagonalCheck(board, 1, 1, 2, 0));
    EXPECT_TRUE(MatchInput::DiagonalTiles(board, 1, 1, 2, 2));
    MatchCascade::VanishMatches(board);
    // The swipe names two cells, yet all four tiles of the line go.
    EXPECT_EQ(GetBoard(), ". 2 3 4\n3 . 4 2\n2 4 . 3\n4 3 2 .\n");
}

// A third 1 in the empty cell (2, 0) would complete the top row. One entry for that colour is
// struck for this match: {1, 3} leaves only 3, while {1, 1, 3} still holds a 1.
TEST_F(Rules, AColourThatALevelNamesTwiceIsStruckOncePerMatch) {
    const auto draw = [&](std::vector<int> colours) {
        SetBoard("1 1 . 2\n3 2 1 3\n2 3 4 2");
        BoardProperties::ColourDistribution.ChooseColours(BoardProperties::Randomiser, int(colours.size()), colours, {}, {});
        // A set keeps each colour once and in order. With 50 draws it is all but impossible to
        // miss one of two colours.
        std::set<game::TileColour> drawn;
        for (int i = 0; i < 50; ++i)
            drawn.insert(game::MatchFunctions::ChooseColour(board, 2, 0, true));
        return drawn;
    };
    EXPECT_THAT(draw({1, 3}), ElementsAre(game::TileColour3));
    EXPECT_THAT(draw({1, 1, 3}), ElementsAre(game::TileColour1, game::TileColour3));
}

TEST_F(Rules, AShuffleLeavesAMoveAndNoMatch) {
    const char* const stuck = "1 2 1 2 3\n3 4 3 4 1\n1 2 1 2 3\n3 4 3 4 1\nW . # 2 3\n. . # 1 2";
    std::string first;
    // Board and seed are set anew in both rounds, so the second shuffle has to give the same
    // result as the first.
    for (int i = 0; i < 2; ++i) {
        SetBoard(stuck);
        BoardProperties::Randomiser = game::SeededRandom(5);
        EXPECT_TRUE(MatchRules::ShuffleBoard(board));
        EXPECT_TRUE(game::MatchList::BoardScan(board).empty());
        EXPECT_TRUE(MatchRules::AnyMoveAvailable(board));
        if (i == 0)
            first = GetBoard();
        EXPECT_EQ(GetBoard(), first);
    }
    // Six colours with one tile each can never match, so the shuffle has to give up. Each tile
    // must then still lie where its own coordinates say.
    SetBoard("1 2 3\n4 5 6");
    EXPECT_FALSE(MatchRules::ShuffleBoard(board));
    for (const Tile* const tile : board.Tiles())
        EXPECT_EQ(tile, &At(tile->X(), tile->Y()));
}

// Shuffles a piece of two by two among single tiles, held for odd seeds and free for even ones.
// Its four tiles are linked in a ring, and the ring must still run through four neighbouring cells
// afterwards.
TEST_F(Rules, AShuffleKeepsBigPiecesWhole) {
    std::set<int> freePlaces, heldPlaces;
    for (int seed = 0; seed < 20; ++seed) {
        const bool isHeld = seed % 2;
        SetBoard("1 2 1 2 3\n3 4 3 4 1\n1 2 1 2 3\n3 4 3 4 1");
        const auto* const kind = BoardProperties::ReferenceTiles->GetProperties(TileType::ClickSquareBomb);
        board.MakeSquare(1, 1, board.Tiles(), *kind, game::TileColourNone);
        // Only the corner opposite the first cell is held, which must be enough to keep the whole
        // piece in its place.
        At(2, 2).SetStatus(game::TileStatuses::HeldInPlace, isHeld);
        BoardProperties::Randomiser = game::SeededRandom(seed);
        EXPECT_TRUE(MatchRules::ShuffleBoard(board));
        ExpectWholeBoard();
        // Starts at the master tile and follows the links: right, then the lower left, then the
        // lower right cell. The order counts, not just the four cells.
        const Tile* ring = *std::ranges::find_if(board.Tiles(), &Tile::LinkedTileMaster);
        const int x = ring->X(), y = ring->Y();
        for (const Tile* const tile : {&At(x, y), &At(x + 1, y), &At(x, y + 1), &At(x + 1, y + 1)}) {
            EXPECT_EQ(tile, ring);
            ring = ring->LinkedTile();
        }
        (isHeld ? heldPlaces : freePlaces).insert(10 * y + x);
    }
    EXPECT_GT(freePlaces.size(), 1u);
    EXPECT_THAT(heldPlaces, ElementsAre(11));
}

TEST_F(Rules, LevelsLeaveShapesOutAndChangeWhatTheyMake) {
    SetBoard("2 3 1 4 2\n1 1 2 1 3\n4 2 3 4 4");
    // Without H4 a row of four goes like a plain match, so the place holds the ordinary tile that
    // fell into it.
    BoardProperties::MergeResults.Setup("H3,Cross");
    game::BoardSimulator(board).Swap(2, 0, 2, 1);
    EXPECT_EQ(At(2, 1).Type(), TileType::Tile);

    SetBoard("2 3 1 4 2\n1 1 2 1 3\n4 2 3 4 4");
    BoardProperties::MergeResults.Setup("H3,H4");
    // A row of four makes a vertical line bomb by default, so changing that result changes what
    // this swap leaves.
    BoardProperties::MergeResults.ChangeResult(TileType::VerticalLineBomb, TileType::ClickSquareBomb);
    game::BoardSimulator(board).Swap(2, 0, 2, 1);
    EXPECT_EQ(At(2, 1).Type(), TileType::ClickSquareBomb);
}

// What the views are told, a word an event.
class Listener final : public game::TileView {
public:
    // Keeps only a pointer, so the string has to outlive the listener. Several listeners may write
    // into one string, which then shows the order between tiles.
    explicit Listener(std::string* heard) : m_heard(heard) {}
    void HandleTileEvent(TileEvent& event) override {
        static constexpr const char* kNames[] = {"None", "SwapTo", "MoveTo", "CantMoveTo", "Vanish",
                                                 "Wait", "Spawn",  "Merge",  "FallTo",     "ShuffleTo"};
        const auto type = size_t(event.m_type);
        // The names stand in the order of the event types, and a type beyond the ten names is
        // written as its number.
        const std::string name = type < std::size(kNames) ? kNames[type] : std::to_string(type);
        *m_heard += name + "(" + std::to_string(event.m_x) + "," + std::to_string(event.m_y) + ") ";
        Tile::EventPool.FreeEvent(event);
    }
    void BombTimerChange(int timer) override { *m_heard += "Timer(" + std::to_string(timer) + ") "; }
    void TileColourKnown() override { *m_heard += "Colour "; }

private:
    std::string* m_heard;
};

// A view belongs to a tile and not to a cell, so it goes along when the tile is swapped or falls.
// The tests on text therefore name the cells a tile goes to.
TEST_F(Rules, ViewsHearWhatTheirTilesDo) {
    SetBoard("2 3 1 4\n1 1 2 3\n4 2 3 4");
    std::string moved, partner, above, refused;
    Listener listeners[] = {Listener(&moved), Listener(&partner), Listener(&above), Listener(&refused)};
    At(2, 0).SetView(&listeners[0]);
    At(2, 1).SetView(&listeners[1]);
    At(0, 0).SetView(&listeners[2]);
    At(3, 2).SetView(&listeners[3]);
    game::BoardSimulator simulator(board);
    // Four and three do not match here, so the first swap is refused. It must reach only the tile
    // that was dragged.
    simulator.Swap(3, 2, 2, 2);
    simulator.Swap(2, 0, 2, 1);
    // The points for all three tiles, 60, are told to the one that the player moved.
    EXPECT_EQ(moved, "SwapTo(2,1) 26(0,0) 30(60,0) Vanish(0,0) "); // its health, its points
    EXPECT_EQ(partner, "SwapTo(2,0) FallTo(2,1) ");
    EXPECT_EQ(above, "FallTo(0,1) ");
    EXPECT_EQ(refused, "CantMoveTo(2,2) ");
}

// The first arm of a sweep shows before it touches what lies beside it, the second one after that.
TEST_F(Rules, ViewsHearASweepArmByArm) {
    SetBoard("y 3 H1 4 y\n1 2 3 1 2");
    std::string heard;
    Listener listener(&heard);
    // All three views write into one string, since the test is about the order between pieces.
    for (const int x : {0, 2, 4})
        At(x, 0).SetView(&listener);
    game::BoardSimulator(board).Tap(2, 0);
    // Both dancers at the ends are charged once by the arm that reaches them.
    const size_t first = heard.find("22("), second = heard.find("22(", first + 1);
    // The arms run one cell past the edge, to -1 on the left and to 5 on a board that is 5 wide.
    // Expected are the left arm, then both charges, then the right arm.
    EXPECT_LT(heard.find("11(-1,0)"), first) << heard;
    EXPECT_GT(heard.find("11(5,0)"), second) << heard;
}

// A copy can be played out to try a move: the first board stays as it was and its views hear
// nothing. Assigning the copy back takes over the result.
TEST_F(Rules, CopiesOfABoardGoTheirOwnWay) {
    SetBoard("2 3 1 4\n1 1 2 3\n4 2 W .\n3 2 . .");
    std::string heard;
    Listener listener(&heard);
    At(2, 0).SetView(&listener);
    const std::string before = GetBoard();
    game::Board copy = board;
    EXPECT_TRUE(game::BoardSimulator(copy).Swap(2, 0, 2, 1));
    EXPECT_EQ(GetBoard(), before);
    EXPECT_EQ(heard, "");
    board = copy;
    EXPECT_NE(GetBoard(), before);
}

// Stands in for the level's services and answers with a fixed number of tiles, whatever it is
// asked with.
class Help final : public game::LevelServices {
public:
    int EvaluateAutoMatch(float) override { return tiles; }
    int tiles = 0;
};

TEST_F(Rules, HelpLaysNewTilesOutAsMatches) {
    Help help;
    // The services get the address of a local object, so it is declared first and lives through
    // the whole loop.
    game::LevelServices::Set(&help);
    for (const int tiles : {0, 3}) {
        help.tiles = tiles;
        int matches = 0;
        for (int seed = 0; seed < 20; ++seed) {
            // Only the cell (0, 0) is open, and a 1 there would match the two beside it. Without
            // help that must not happen for any seed, with help it must happen for all 20.
            SetBoard(". 1 1 2 3\n3 2 4 3 4\n4 1 2 4 1");
            AddSpawners();
            BoardProperties::Randomiser = game::SeededRandom(seed);
            // Has to come before ProcessFalls, which drops the new tiles in as they were planned
            // here.
            MatchCascade::DetermineAutomatch(1, 10);
            EXPECT_TRUE(MatchCascade::ProcessFalls(board, 1, false));
            matches += !game::MatchList::BoardScan(board).empty();
        }
        EXPECT_EQ(matches, tiles ? 20 : 0);
    }
}

TEST_F(Rules, HelpUsesWhatLiesAroundNewTiles) {
    // The result must not depend on the seed, so each case has just one board that fits. In the
    // second, a new 1 completes its row with two old tiles, and two new 2s above it later meet the
    // 2 below: 3 + 3 tiles make the 6 asked for. In the last, 7 are asked for but there is room
    // for two.
    const struct {
        const char* before;
        int tiles;
        const char* after;
    } cases[] = {
        {". 1 1\n2 3 4", 3, "1 1 1\n2 3 4\n"},
        // The upper two drop onto a tile of their colour when the line is gone.
        {". 3 4\n. 4 3\n. 1 1\n2 3 4\n4 4 3", 6, "2 3 4\n2 4 3\n1 1 1\n2 3 4\n4 4 3\n"},
        {". #\n2 #", 2, "2 #\n2 #\n"}, // a pair at least
        {". #\n2 #", 7, "2 #\n2 #\n"},
    };
    Help help;
    game::LevelServices::Set(&help);
    for (const auto& each : cases)
        for (int seed = 0; seed < 10; ++seed) {
            help.tiles = each.tiles;
            SetBoard(each.before);
            // One spawner above the first column is enough, as all open places lie there.
            board.Spawners().push_back({0, 0});
            BoardProperties::Randomiser = game::SeededRandom(seed);
            MatchCascade::DetermineAutomatch(1, 10);
            MatchCascade::ProcessFalls(board, 1, false);
            EXPECT_EQ(GetBoard(), each.after);
        }
}

TEST_F(Rules, BoostersFireWhereTheirTargetsAre) {
    SetBoard("1 2 3 4\n2 p 4 3\n3 4 2 1\n1 3 4 2");
    game::DressBoosterData booster;
    booster.m_spitCount = 2;
    booster.m_ordered = true;
    booster.m_abilities.resize(2);
    // The blocker at (1, 1) has four neighbours and four shots are fired, so all of them turn to
    // colour 1 and nothing is left to chance.
    game::DressBoosterAbility& recolours = booster.m_abilities[0];
    recolours.m_fireAmount = 4;
    recolours.m_fireColour = {game::TileColour1};
    recolours.m_targets = {{TileType::Blocker1, game::DressAbilityPositioning::Adjacent}};
    // Puts one line bomb into the lowest row. It stays there until DetonateBoosterBombs is called
    // and then clears that row, wherever in it the bomb lies.
    game::DressBoosterAbility& sweeps = booster.m_abilities[1];
    sweeps.m_fireAmount = 1;
    sweeps.m_autodetonate = true;
    sweeps.m_fireColour = {game::TileColourNone};
    sweeps.m_fireType = {TileType::HorizontalLineBomb};
    sweeps.m_targets = {{TileType::None, game::DressAbilityPositioning::CloseToBottom}};

    int place = 0;
    EXPECT_TRUE(game::MatchBoosters::ProcessBooster(board, booster, place));
    EXPECT_EQ(place, 0);
    // A row takes 8 characters, so 24 cover the first three. The last row is left out because the
    // bomb may lie in any of its cells.
    EXPECT_EQ(GetBoard().substr(0, 24), "1 1 3 4\n1 p 1 3\n3 1 2 1\n");
    EXPECT_TRUE(game::MatchBoosters::DetonateBoosterBombs(board));
    MatchCascade::VanishMatches(board);
    EXPECT_EQ(GetBoard(), "1 1 3 4\n1 p 1 3\n3 1 2 1\n. . . .\n");
}

// Where a booster may fire when a blocker lies at the second cell of the second row; it never takes the blocker itself.
TEST_F(Rules, BoostersKnowEveryPlaceAroundATarget) {
    using enum game::DressAbilityPositioning;
    // Distance counts by the larger of the two steps: from (1, 1) the whole last column and the
    // whole last row are 4 away, and so all equally far. The centre of a board of 6 is the single
    // cell (3, 3).
    const struct {
        game::DressAbilityPositioning rule;
        const char* cells;
    } cases[] = {
        {Adjacent, ".#.... #.#... .#.... ...... ...... ......"},
        {Above, ".#.... ...... ...... ...... ...... ......"},
        {Below, "...... ...... .#.... ...... ...... ......"},
        {ToSide, "...... #.#... ...... ...... ...... ......"},
        {AnywhereAbove, ".#.... ...... ...... ...... ...... ......"},
        {AnywhereBelow, "...... ...... .#.... .#.... .#.... .#...."},
        {OnSameRow, "...... #.#### ...... ...... ...... ......"},
        {MaximiseDistance, ".....# .....# .....# .....# .....# ######"},
        {CloseToBottom, "...... ...... ...... ...... ...... ######"},
        {CloseToTop, "###### #.#### ...... ...... ...... ......"},
        {CloseToEdges, "##...# #....# ##...# ##...# ##...# ##...#"},
        {CloseToCentre, "...... ...... ...... ...#.. ...... ......"},
    };
    SetBoard("1 2 3 4 1 2\n2 p 4 1 2 3\n3 4 1 2 3 4\n4 1 2 3 4 1\n1 2 3 4 1 2\n2 3 4 1 2 3");
    for (const auto& each : cases) {
        game::DressBoosterAbility ability;
        // Although one shot is asked for, all cells that fit equally well come back, such as four
        // for Adjacent.
        ability.m_fireAmount = 1;
        ability.m_targets = {{TileType::Blocker1, each.rule}};
        std::string cells = "...... ...... ...... ...... ...... ......";
        for (const Tile* const tile : game::MatchBoosters::GatherTiles(board, ability, nullptr))
            cells[size_t(tile->X() + 7 * tile->Y())] = '#';
        EXPECT_EQ(cells, each.cells) << int(each.rule);
    }
}

// Better reasons first: the ability's own targets, then what the level falls back to, then any tile.
TEST_F(Rules, BoostersThatFindTooFewTargetsTakeOthers) {
    SetBoard("1 2 3 4\n2 p 4 3\n3 4 2 q\n1 3 4 2");
    BoardProperties::FallbackBoosterTargets = {{TileType::Blocker2, game::DressAbilityPositioning::Above}};
    game::DressBoosterAbility ability;
    ability.m_targets = {{TileType::Blocker1, game::DressAbilityPositioning::Below}};
    ability.m_fireAmount = 3;
    // Below p is (1, 2), and above q, from the fallback, is (3, 1). The third place may be any
    // tile, so it is not checked.
    const std::vector<Tile*> tiles = game::MatchBoosters::GatherTiles(board, ability, nullptr);
    ASSERT_EQ(tiles.size(), 3u);
    EXPECT_EQ(tiles[0], &At(1, 2));
    EXPECT_EQ(tiles[1], &At(3, 1));
    // Only (0, 0) and (0, 3) have this colour. The cell below p does not and drops out, while the
    // third shot falls back to the one above q.
    ability.m_replaceColour = game::TileColour1; // only while there are such tiles
    EXPECT_THAT(game::MatchBoosters::GatherTiles(board, ability, nullptr),
                testing::UnorderedElementsAre(&At(0, 0), &At(0, 3), &At(3, 1)));
}

// The goal asks for shots beside the blocker in the corner, far from where the fish starts. A hit
// on a neighbour opens it, so it must be gone for every seed.
TEST_F(Rules, FishFlyToWhatTheLevelAsksFor) {
    game::ObjectiveType blockers;
    blockers.m_boosterTargetting = {{TileType::Blocker1, game::DressAbilityPositioning::Adjacent}};
    BoardProperties::BoosterObjectiveTargets = {blockers};
    for (int seed = 0; seed < 10; ++seed) {
        SetBoard("4 3 2 4 2\n3 f 1 3 1\n4 2 3 4 2\np 3 4 2 3");
        BoardProperties::Randomiser = game::SeededRandom(seed);
        game::BoardSimulator(board).Swap(1, 1, 2, 1);
        EXPECT_EQ(GetBoard().find('p'), std::string::npos) << GetBoard();
    }
}

TEST_F(Rules, ATappedPieceGoesWithAllItsLayers) {
    SetBoard("2 3 r 4\n3 4 h2% 3\n4 2 3 4");
    // Elsewhere this blocker loses one layer with each hit, but a tap takes it away at once.
    // Nothing falls, so the bomb at (2, 1) is still there for the second tap.
    game::MatchBombs::TriggerTapBomb(board, game::ComboOutcome::SingleTileTap, 2, 0);
    MatchCascade::VanishMatches(board);
    EXPECT_EQ(GetBoard(), "2 3 . 4\n3 4 h2% 3\n4 2 3 4\n");
    game::MatchBombs::TriggerTapBomb(board, game::ComboOutcome::SingleTileTap, 2, 1); // a caged bomb is freed and goes off
    MatchCascade::VanishMatches(board);
    EXPECT_EQ(GetBoard(), "2 3 . 4\n. . . .\n4 2 3 4\n");
}

TEST_F(Rules, APieceThatMatchesMakeMayLieUnderACage) {
    SetBoard("1%2 1%2 1%2 1%2\n2 3 4 3");
    // Marks the tile where the new piece is to arise. The four already lie in a row, so no swap is
    // needed.
    At(1, 0).SetStatus(game::TileStatuses::MovedByPlayer);
    MatchCascade::ScanForMatches(board);
    MatchCascade::VanishMatches(board);
    // Each cage loses one of its two layers and its tile stays. The line bomb takes the place of
    // the marked tile and is still held by the cage that is left.
    EXPECT_EQ(GetBoard(), "1% v1% 1% 1%\n2 3 4 3\n");
    EXPECT_TRUE(At(1, 0).HasStatus(game::TileStatuses::HeldInPlace));
}

// Everything at once, with many seeds: no move may break the board or go on for ever.
TEST_F(Rules, RandomPlayKeepsTheBoardWhole) {
    // Between them the boards hold special pieces, layers, walls, holes and big pieces, so that
    // they meet in ways no single test lists. With four seeds each this makes twelve games.
    const std::string_view boards[] = {
        R"(1 2 3 4 7 1 2 3
           2 3 4 7 1 2 3 4
           3 4 x1 x2 x1 3 4 7
           4 7 1 2 3 4 7 1
           p q r 3 4 P q r
           1 2 3 4 7 1 2 3
           2 3 4 7 1 2 3 4)",
        R"(c f b1 h2 v3 s4 d1
           1_3 2_2 3 4% 7& 1 2
           2 3~ 4 7 1 2 3
           * 4 H1 S2 2 k3 4
           4 m 1 2 t3 4 7
           3 4 7 1 2 3 4
           1 2 3 4 7 1 2)",
        R"(1 2 3 # 7 1 2
           / 3 4 7 1 2 /
           3 2 . 1 2 3 4
           4 . . 2 3 w 7
           3 o 7 1 2 3 4
           y=2 4=5 7=5 1=5 y=4 3 4
           1 2 3 4 7 1 2)",
    };
    for (const std::string_view text : boards)
        for (int seed = 0; seed < 4; ++seed) {
            SetBoard(text);
            AddSpawners();
            for (int x = 0; x < board.Width(); ++x)
                board.Portals().push_back({'X', x, board.Height() - 1});
            BoardProperties::Randomiser = game::SeededRandom(seed);
            // The old threats go first and the new ones are added before StartGame, so that all of
            // them take part from the first move.
            BoardProperties::ColourDistribution.m_threats.clear();
            for (const TileType type : {TileType::Fish, TileType::Blocker2, TileType::Box, TileType::TickingBomb}) {
                game::RecipeThreat threat;
                threat.m_threatType = type;
                threat.m_spawnRate = 0.05f;
                BoardProperties::ColourDistribution.AddThreat(threat, 0, threat.m_spawnRate, false);
            }
            BoardProperties::ColourDistribution.StartGame();
            game::BoardSimulator simulator(board);
            // Ends after 300 moves, or earlier when no move can be found.
            for (int move = 0; move < 300 && simulator.PlayRandomMove(); ++move) {
                // The simulator stops a cascade at this number of steps, so reaching it means that
                // the board would not come to rest.
                ASSERT_LT(simulator.GetSteps(), game::BoardSimulator::kMostSteps);
                // Checked after each move, so that the game stops at the first one that breaks the
                // board and not many moves later.
                ASSERT_NO_FATAL_FAILURE(ExpectWholeBoard());
            }
            // A game that ends early for want of moves would prove little, so each has to get past
            // 50.
            EXPECT_GT(simulator.GetMovesMade(), 50) << GetBoard();
        }
}

} // namespace
