// How levels are made: layouts, pools, generated levels, and the board at the start.
#include "LevelFiles.h"
#include "match3/levels/BoardDatabase.h"
#include "match3/levels/BoardSetup.h"
#include "match3/rules/BoardProperties.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

using game::BoardDatabase;
using game::BoardProperties;
using game::RecipePool;
using game::TileType;

namespace {

// The tests describe boards, threats and recipes as short strings, generate a level from them, and
// compare the result as text again. Draw and GetEntries turn what the generator holds into that
// text, while ExpectRefusal checks both the failed result and the reason in the log.
class Levels : public test::LevelFiles {
protected:
    // The grid of a generated layer, a character a cell.
    static std::string Draw(const game::Array2D<TileType>& layer, const std::map<TileType, char>& letters) {
        // Rows are joined by "|", so a layer of two rows and three columns reads "...|p.p". A type
        // that has no letter becomes "?", unless it is None, so that an unexpected piece spoils
        // the comparison instead of passing as an empty cell.
        std::string text;
        for (int i = 0; i < layer.Size(); ++i) {
            const auto letter = letters.find(layer.Get(i));
            text += i && i % layer.Width() == 0 ? "|" : "";
            text += letter == letters.end() ? layer.Get(i) == TileType::None ? '.' : '?' : letter->second;
        }
        return text;
    }
    // A spawner at column 0 of row 1 reads "?01". A portal reads as its letter, its start and its
    // end, so "A01>20" leads from column 0, row 1 to column 2, row 0. Exits stand among the
    // portals and have -1, -1 as their end.
    std::string GetEntries() const {
        std::string text;
        for (const game::TileSpawner& spawner : generator.Spawners())
            text += fmt::format("?{}{} ", spawner.X, spawner.Y);
        for (const game::TilePortal& portal : generator.Portals())
            text += fmt::format("{}{}{}>{}{} ", portal.Id, portal.XFrom, portal.YFrom, portal.XTo, portal.YTo);
        return text;
    }
    // That it is refused, and that the log says why.
    void ExpectRefusal(bool made, std::string_view reason) {
        EXPECT_FALSE(made);
        ExpectInLog(reason);
    }
    void ExpectInLog(std::string_view reason) {
        const std::vector<std::string> log = TakeLog();
        EXPECT_TRUE(std::ranges::any_of(log, [=](const std::string& line) { return line.find(reason) != line.npos; }))
            << "No \"" << reason << "\" in " << fmt::format("{}", log);
    }
};

constexpr const char* kAnything = R"(<Objectives objectives="T1:9"/>)";
// Children that a test passes take the place of kAnything, so such a recipe has no written
// objectives unless the test gives them as well.
std::string Recipe(std::string_view attributes, std::string_view children = kAnything) {
    return fmt::format("<Recipe layoutName=\"Board\" {}>{}</Recipe>", attributes, children);
}
// The threat refers to a layout named "Threat", which the tests add with AddLayout before they
// generate. The objective is put in again here because the list of threats replaces the default
// children.
std::string WithThreat(std::string_view type, std::string_view more = {}) {
    return Recipe("", fmt::format(R"(<Threats type="list" valueType="Threat"><Threat type="{}" layout="Threat" {}/></Threats>{})",
                                  type, more, kAnything));
}

// --- Layouts ---

TEST_F(Levels, LayoutsArePaddedAndKeepTheirSpaces) {
    // The first row is six characters wide. "xxx" and the two spaces are filled up to six with
    // spaces on their left, while the row of eight is not cut. The names of the elements play no
    // part, as the root and the rows show.
    const auto layout =
        BoardDatabase::Load("<Any BaseMoves=' 7 '><Rows><a>/ xx /</a><b>xxx</b><c>  </c><d>xxxxxxxx</d></Rows></Any>", "");
    ASSERT_TRUE(layout);
    EXPECT_EQ(layout->Rows, (std::vector<std::string>{"/ xx /", "   xxx", "      ", "xxxxxxxx"}));
    EXPECT_EQ(layout->BaseMoves, 7);
    EXPECT_FALSE(layout->Entries);
    // The way through XML and back keeps the rows but not the moves: the 7 is gone and BaseMoves
    // reads -1.
    const auto copy = BoardDatabase::Load(BoardDatabase::LayoutToXML(*layout), "");
    EXPECT_EQ(copy->Rows, layout->Rows);
    EXPECT_EQ(copy->BaseMoves, -1);
}

TEST_F(Levels, UselessLayoutsAreRefused) {
    const std::string row(33, 'x');
    const std::pair<std::string, const char*> cases[] = {
        {"<Layout><Rows><a>xxx</a>", "Bad.xml"},
        {"<Layout/>", "no rows"},
        {"<Layout><Rows><a> </a><a>xxx</a></Rows></Layout>", "no rows"},
        {"<Layout><Rows><a>" + row + "</a></Rows></Layout>", "33 x 1"},
        {"<!DOCTYPE a [<!ENTITY b \"xxx\">]><Layout><Rows><a>&b;</a></Rows></Layout>", ""},
    };
    for (const auto& [text, reason] : cases) {
        SCOPED_TRACE(text);
        const auto layout = BoardDatabase::Load(text, "Bad.xml");
        // Both outcomes are fine for the case with the entity: a refusal, or a row that still
        // holds the bare text "&b;". Only a row with "xxx" put in its place would fail.
        if (layout)
            EXPECT_EQ(layout->Rows[0], "&b;"); // nothing is put in for entities
        else
            ExpectRefusal(layout.has_value(), reason);
    }
    ExpectRefusal(BoardDatabase::LoadLevel("Nowhere").has_value(), "Nowhere.XML");
}

// --- Pools ---

TEST_F(Levels, PoolsHaveTheirDefaults) {
    // The 5 belongs to a pool that has not been loaded. Load sets the field to 0 when the
    // attribute is missing, so the two defaults differ and both are checked.
    RecipePool pool;
    EXPECT_EQ(pool.m_bombsForLevelCompletion, 5);
    ASSERT_TRUE(pool.Load(
        R"(<a colVarInc="1.2,3"><Recipes type="list" valueType="R"><R/><Other/><R stars="1, 2,3"/></Recipes></a>)", "P"));
    EXPECT_EQ(pool.m_bombsForLevelCompletion, 0);
    EXPECT_EQ(pool.m_movesSparePerBomb, 1);
    EXPECT_EQ(pool.m_colourVarianceIncreaseMax, 3);
    // Of the three children only the two named R, as valueType says, become recipes. Other is
    // passed over and not counted either, which is why the last one gets the ID "P-2" and not
    // "P-3".
    ASSERT_EQ(pool.m_recipes.size(), 2u);
    EXPECT_EQ(pool.m_recipes[0].m_noofColours, 5);
    EXPECT_EQ(pool.m_recipes[0].m_objectives[0].m_noofSubObjectives, 3);
    EXPECT_EQ(pool.m_recipes[1].m_starScoreValues, (std::vector{1, 2, 3}));
    EXPECT_EQ(pool.m_recipes[1].m_levelIDForScoring, "P-2");
}

TEST_F(Levels, RecipesReadTheirColoursAndStars) {
    // The recipe is returned by value since the pool ends with the lambda.
    const auto load = [](std::string_view recipe) {
        RecipePool pool;
        EXPECT_TRUE(pool.Load(fmt::format("<a><Recipes type='list' valueType='R'>{}</Recipes></a>", recipe), "P"));
        return pool.m_recipes.at(0);
    };
    // The list of four indices outranks colours='6'. The 0 and the 9 both turn into 1, and the
    // repeated 3 stays.
    const RecipePool::Recipe four = load("<R colours='6'><Colours indices='3,3,0,9'/></R>");
    EXPECT_EQ(four.m_noofColours, 4);
    EXPECT_EQ(four.m_colourIndices, (std::vector{3, 3, 1, 1}));
    // The two entries of distrib outrank the four indices in turn, although the second is no
    // number.
    EXPECT_EQ(load("<R colours='6'><Colours indices='3,3,0,9' distrib='1,x'/></R>").m_noofColours, 2);

    // After the recipe come the number of objectives and the number of stars expected of its first
    // group. Five written objectives with colons count as five, but the ten entries without one
    // count as a single objective.
    const std::tuple<const char*, int, int> kStars[] = {
        {"<R obj='2111'/>", 3, 2},
        {"<R obj='4'/>", 0, 1},
        {"<R><Objectives objectives='a:1,b:2,c:3,d:4,e:5'/></R>", 5, 1},
        {"<R><Objectives objectives='1,2,3,4,5,6,7,8,9,0'/></R>", 1, 1},
    };
    for (const auto& [recipe, objectives, stars] : kStars) {
        SCOPED_TRACE(recipe);
        const game::PoolStarObjective group = load(recipe).m_objectives.at(0);
        EXPECT_EQ(group.m_noofSubObjectives, objectives);
        EXPECT_EQ(group.m_noofStars, stars);
    }

    // A stray letter in obj is only reported: the pool still loads, and the group has its two
    // objectives.
    EXPECT_EQ(load("<R obj='2x1'/>").m_objectives.at(0).m_noofSubObjectives, 2);
    ExpectInLog("digits alone");

    // The name is matched without regard to case, and its last digit is the health. A health of 3
    // is stored as 2 extra, the first point being there anyway.
    const auto threat = load("<R><Threats type='list' valueType='T'><T type='backer3'/></Threats></R>").m_threats.at(0);
    EXPECT_EQ(threat.m_threatType, TileType::Backer);
    EXPECT_EQ(threat.m_extraHealth, 2);
}

TEST_F(Levels, MalformedPoolsAreRefused) {
    // One bad recipe makes the whole pool fail to load. The second value is a piece of the log
    // line, mostly the text that could not be read.
    const std::pair<const char*, const char*> cases[] = {
        {"<R stars='1,many'/>", "many"},
        {"<R><Colours indices='1,2.5'/></R>", "2.5"},
        {"<R obj='9999999999'/>", "too many objectives"},
        {"<R><Threats type='list' valueType='T'><T type='99'/></Threats></R>", "threat"},
        {"<R>", "P.XML"},
    };
    for (const auto& [recipe, reason] : cases) {
        SCOPED_TRACE(recipe);
        RecipePool pool;
        ExpectRefusal(pool.Load(fmt::format("<a><Recipes type='list' valueType='R'>{}</Recipes></a>", recipe), "P"), reason);
    }
    ExpectRefusal(game::RecipePoolCache::LoadFromPoolName("Nowhere") != nullptr, "Nowhere.XML");
}

TEST_F(Levels, PoolsAreSharedWhileTheyAreUsed) {
    AddFile("LevelPools/Some.XML", "<a/>");
    // The pointer is kept in a variable on purpose: the second load must find the pool while
    // somebody still holds it, and so give back the same object and not an equal one.
    const auto pool = game::RecipePoolCache::LoadFromPoolName("Some");
    EXPECT_EQ(game::RecipePoolCache::LoadFromPoolName("Some"), pool);
    EXPECT_TRUE(game::RecipePoolCache::LoadFromPoolName("")->m_recipes.empty());
}

// --- Spawners, portals and exits ---

TEST_F(Levels, TilesComeInAtTheTopAndWeightsLeaveBelow) {
    // Each case has the rows, the entries and the expected text. In the first, the top row has no
    // cells, so both spawners go to row 1. The exits sit at the lowest cell of each column: row 2
    // in column 0, but row 1 in column 1, whose row 2 is empty.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"..,xx,x.", "", "?01 ?11 X02>-1-1 X11>-1-1 "}, // the first row with room
        {"xx,xx", "? ,-", "?00 -11>-1-1 "},             // a drawn exit is the only one; short rows stand on the right
        {"xx,xx", "?|A|.?", "?00 ?10 A00>-1-1 "},       // the row once more, for cells with several codes
        {"x.x,x.x", "?.a,A..", "?00 A01>20 X21>-1-1 "}, // a portal takes the place of the exit
        {"xxx,xxx,xxx", "?a?,..A", "?00 ?20 A21>10 X02>-1-1 X12>-1-1 X22>-1-1 "}, // nothing slides below a spawner
    };
    for (const auto& [rows, entries, expected] : cases) {
        SCOPED_TRACE(expected);
        AddLayout("Board", rows, entries);
        ASSERT_TRUE(Generate(Recipe("")));
        EXPECT_EQ(GetEntries(), expected);
    }
}

TEST_F(Levels, EntriesThatMakeNoSenseAreLeftOut) {
    // A mark in a fourth column, a mark in a fourth row, and an end "a" without its "A".
    // Generation succeeds each time; just the bad mark is dropped, while the spawner at 00 and the
    // exits of the three columns remain.
    for (const auto& [entries, reason] :
         {std::pair("?..?", "outside the board"), {"?..,...,...,a..", "outside the board"}, {"?.a", "no entry"}}) {
        SCOPED_TRACE(entries);
        AddLayout("Board", "xxx,xxx,xxx", entries);
        ASSERT_TRUE(Generate(Recipe("")));
        EXPECT_EQ(GetEntries(), "?00 X02>-1-1 X12>-1-1 X22>-1-1 ");
        ExpectInLog(reason);
    }
    // The first portal leads from the bottom of column 1 back to its top. The second runs from 21
    // to 10, as one in the test before does, but here column 2 has no spawner, so tiles can slide
    // over from column 1 and reach the portal again.
    for (const char* const entries : {"?a.,...,.A.", "?a.,..A,..."}) {
        SCOPED_TRACE(entries);
        AddLayout("Board", "xxx,xxx,xxx", entries);
        ExpectRefusal(Generate(Recipe("")), "for ever");
    }
}

// --- Threats ---

TEST_F(Levels, ThreatsLieInTheMiddleOfTheBoard) {
    // The offset is half the difference in size, cut towards zero. A single cell on five by three
    // lands at (5-1)/2 = 2 and (3-1)/2 = 1. In the third case the threat is larger than the board:
    // columns move by (3-5)/2 = -1 and rows by none, so ".1.2." shows as "p.p" and what lies
    // outside is dropped.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"xxxxx,xxxxx,xxxxx", "1", ".....|..p..|....."},
        {"xxxxx,xxxxx,xxxxx", "1..1", ".....|p..p.|....."}, // half a cell is no reason to move
        {"xxx,xxx", "1....,.1.2.,..../", "...|p.p"},
        {"x/x,.xx", "111,111", "p/p|#pp"},
    };
    for (const auto& [rows, threat, expected] : cases) {
        SCOPED_TRACE(threat);
        AddLayout("Board", rows);
        AddLayout("Threat", threat);
        ASSERT_TRUE(Generate(WithThreat("Blocker1")));
        // In the last case the threat covers every cell, yet the void stays a void and the empty
        // cell comes out as a solid wall.
        EXPECT_EQ(Draw(generator.Tiles, {{TileType::Blocker1, 'p'}, {TileType::Void, '/'}, {TileType::SolidWall, '#'}}),
                  expected);
    }
}

TEST_F(Levels, CharactersNameSingleKinds) {
    AddLayout("Board", "xxxxxxxx,xxxxxxxx");
    // Each call replaces the layout named "Threat" and generates anew, so the generator afterwards
    // holds the level of the latest call. The track check further down relies on that.
    const auto draw = [&](std::string_view type, const char* threat, const std::map<TileType, char>& letters,
                          bool isBackground = false) {
        AddLayout("Threat", threat);
        EXPECT_TRUE(Generate(WithThreat(type)));
        return Draw(isBackground ? generator.Background : generator.Tiles, letters);
    };
    const std::map<TileType, char> bombs{{TileType::SquareBomb, 's'},       {TileType::Big2x2Bomb, 'b'},
                                         {TileType::ColourBomb, 'c'},       {TileType::HorizontalLineBomb, 'h'},
                                         {TileType::VerticalLineBomb, 'v'}, {TileType::Fish, 'f'}};
    // Digits 1 to 6 and the letters X, B, C, H, V and F name the same six bombs in the same order.
    // A 7 is a fish too.
    EXPECT_EQ(draw("Fish", "123456.7,XBCHVF..", bombs), "sbchvf.f|sbchvf..");
    const std::map<TileType, char> dancers{{TileType::YinYang, 'y'}, {TileType::YinYangTrack, '='}};
    // Only the ends marked 1 and 2 get a piece among the tiles. The track itself lies in the
    // background and runs under both of its ends.
    EXPECT_EQ(draw("YinYang", "1--7....,...L--2.", dancers), "y.......|......y.");
    EXPECT_EQ(Draw(generator.Background, dancers), "====....|...====.");
    const std::map<TileType, char> weights{{TileType::BigWeight, 'W'}, {TileType::OccupiedByShape, '+'}};
    // The weight at 00 covers 10, 01 and 11 as well, so the 1 at 10 finds its cell taken. The one
    // in column 7 would need a column 8.
    EXPECT_EQ(draw("BigWeight", "11.....1,........", weights), "W+......|++......"); // none over another, none over the edge
    EXPECT_EQ(draw("Backer", "1234.JLr,........", {{TileType::Backer, '_'}}, true), "____.___|........");
}

TEST_F(Levels, BackersThatNoTileReachesAreLeftOut) {
    // Tiles enter at row 0 and can't pass the gap in row 1, so nothing refills the two rows below
    // it. Row 2 therefore loses its backers, while row 3 keeps them.
    AddLayout("Board", "xxxx,....,xxxx,xxxx", "????");
    AddLayout("Threat", "1111,1111,1111,1111");
    ASSERT_TRUE(Generate(WithThreat("Backer2")));
    // What lies on the ground has tiles above it from the start.
    EXPECT_EQ(Draw(generator.Background, {{TileType::Backer, '_'}}), "____|....|....|____");
    // The layout says 1 and the name Backer2 adds one more, which makes 2.
    EXPECT_EQ(generator.BackgroundSourceData.Get(0, 0), '2');
    EXPECT_EQ(generator.LevelComponents.substr(0, 3), "BK,");
}

TEST_F(Levels, UncoverPiecesNeedRoom) {
    // The number behind the colon is the type counted from TileType::Uncover as 1. The 2 at 00
    // also takes the cell on its right, so the one at 10 is left out, and the 2 in the last corner
    // has no cell beside it. The 3 doesn't fit either.
    AddLayout("Board", "xxxx,xx/x,xxxx,xxxx");
    AddLayout("Threat", "2211,2..1,3.2.,...2");
    ASSERT_TRUE(Generate(WithThreat("Uncover")));
    std::string pieces;
    for (const auto& piece : generator.Uncover)
        pieces += fmt::format("{}{}:{} ", piece.m_x, piece.m_y, int(piece.m_type) - int(TileType::Uncover) + 1);
    EXPECT_EQ(pieces, "00:2 20:1 30:1 01:2 31:1 22:2 ");
}

// --- Objectives ---

TEST_F(Levels, WrittenObjectivesNameColourSlotsAndCountTheBoard) {
    AddLayout("Board", "xxxx,xxxx,xxxx");
    AddLayout("Threat", "1111,1..1");
    const auto make = [&](std::string_view objectives, std::string_view attributes = "") {
        EXPECT_TRUE(Generate(Recipe(attributes, fmt::format(R"(<Colours indices="3,5,7"/>
            <Threats type="list" valueType="Threat"><Threat type="Backer" layout="Threat"/><Threat type="Blocker2" layout="Threat"/></Threats>
            <Objectives objectives="{}"/>)",
                                                            objectives))));
        return GetObjectives();
    };
    // T2 is the second slot, which holds colour 5, and the star is replaced by the six backers on
    // the board. 5.25 and 3 make 8.25, rounded up to 9 moves.
    EXPECT_EQ(make("T2: 15, BK:*"), "T5:15 BK:6 in 9 moves"); // 15 x 0.35 and 6 x 0.5
    // T9 lies past the three slots and gives the last colour, 7. Twenty tiles cost 20 x 0.35 = 7
    // moves, less a tenth 6.3, which rounds up to 7 again.
    EXPECT_EQ(make("T9:10,T1:10"), "T7:10 T3:10 in 7 moves"); // two colours at once take a tenth less
    EXPECT_EQ(generator.ObjectiveSet->GetDressBoosters(), (std::vector{game::TileColour3, game::TileColour7}));
    // A count of 0 works like the star and takes the six blockers that the layout holds. The 25
    // moves replace the calculated number.
    EXPECT_EQ(make("BL:0", "overrideMoves='25'"), "BL:6 in 25 moves");
}

TEST_F(Levels, ImpossibleObjectivesAreRefused) {
    AddLayout("Board", "xxxx,xxxx,xxxx");
    // Each is the recipe's sole objective, so the level has nothing left to ask for. "BK:*" fails
    // here because no threat puts a backer on the board that could be counted.
    for (const char* objectives : {"T:5", "ZZ:5", "T1:some", "BK:*", "T1", "T1:-4", "T1:2000000000", ":"}) {
        SCOPED_TRACE(objectives);
        ExpectRefusal(Generate(Recipe("", fmt::format("<Objectives objectives='{}'/>", objectives))), "asks for nothing");
    }
    ExpectRefusal(Generate(Recipe("overrideMoves='-1'")), "no moves");
    ExpectRefusal(Generate(Recipe("colours='0'")), "two colours");
    // Three shares are written, but two of them are 0, which leaves a single colour in play.
    ExpectRefusal(Generate(Recipe("", R"(<Colours distrib="1,0,0"/>)")), "two colours");
    ExpectRefusal(Generate(""), "no recipes");
}

TEST_F(Levels, ObjectivesAreDrawnBySeed) {
    AddLayout("Board", "xxxxxx,xxxxxx,xxxxxx,xxxxxx");
    AddLayout("Threat", "11");
    // There are no written objectives here, so they are drawn. The expected texts depend on the
    // exact order of the random draws: one draw more or less in the generator changes them even if
    // the rules stay the same.
    const std::string weights =
        R"(<Threats type="list" valueType="T"><T type="Weight"/><T type="Backer" layout="Threat"/></Threats>)";
    ASSERT_TRUE(Generate(Recipe("randSeed='1'", weights)));
    const std::string first = GetObjectives();
    EXPECT_EQ(first, "T2:30 WS:3 BK:2 in 24 moves");
    ASSERT_TRUE(Generate(Recipe("randSeed='2'", weights)));
    EXPECT_NE(GetObjectives(), first);
    // Seed 1 comes back after seed 2 to show that nothing of the level before leaks into the draw.
    ASSERT_TRUE(Generate(Recipe("randSeed='1'", weights)));
    EXPECT_EQ(GetObjectives(), first);

    // More objectives than colours: some are asked for twice.
    ASSERT_TRUE(Generate(Recipe("randSeed='3' obj='61' colours='4'", "")));
    // Six objectives share four colours, so T4 and T2 appear twice, with different amounts.
    EXPECT_EQ(GetObjectives(), "T4:1 T1:3 T7:4 T2:7 T4:15 T2:25 in 14 moves");
    ASSERT_TRUE(Generate(Recipe("randSeed='3' obj='91' colours='2'", "")));
    // Nine are asked for, but with two colours only four come out, each colour twice.
    EXPECT_EQ(GetObjectives(), "T4:5 T2:8 T4:12 T2:22 in 15 moves");
}

TEST_F(Levels, ThreatsFallInAsTheObjectivesNeedThem) {
    AddLayout("Board", "xxxx,xxxx,xxxx");
    AddLayout("Threat", "1111");
    // Generate leaves the threats that are to fall in behind in the static ColourDistribution, so
    // it must be read right after. The moves are fixed at 24 so that the rates don't change with
    // the objectives.
    const auto getSpawned = [&](const char* threat, const char* objectives) {
        EXPECT_TRUE(Generate(Recipe(
            "overrideMoves='24'", fmt::format("<Threats type='list' valueType='T'><T {}/></Threats><Objectives objectives='{}'/>",
                                              threat, objectives))));
        const auto& threats = BoardProperties::ColourDistribution.m_threats;
        return threats.empty() ? std::string("none")
                               : fmt::format("{} at {:.2f}{}", threats[0].m_numberToSpawn, threats[0].m_spawnRate,
                                             threats[0].m_isObjective ? "" : " for ever");
    };
    // Ten are asked for and four lie on the board, so six must fall in. With WS:4 the four on the
    // board are enough, and with T1:4 no weight is needed at all.
    EXPECT_EQ(getSpawned("type='Weight' layout='Threat'", "WS:10"), "6 at 0.30");
    EXPECT_EQ(getSpawned("type='Weight' layout='Threat'", "WS:4"), "none");
    EXPECT_EQ(getSpawned("type='Weight' layout='Threat'", "T1:4"), "none");
    // With a written rate the threat falls in although no objective asks for it, and it is marked
    // as not being an objective.
    EXPECT_EQ(getSpawned("type='Box' spawnrate='0.1'", "T1:4"), "12 at 0.10 for ever");
}

TEST_F(Levels, LargeBoardsNeedMoreTilesForTheSameMultiplier) {
    // No result and a result without thresholds both come back as an empty list, so the last check
    // accepts either.
    const auto getThresholds = [](std::vector<float> multipliers) {
        game::TournamentMultiplierThresholdParams params;
        params.TilesPower = 1.5f;
        params.EdgesPower = 0.5f;
        params.Scale = 0.1f;
        params.Offset = params.Rounding = 5;
        params.ReferenceNumMoves = 20;
        for (const float multiplier : multipliers)
            params.Multipliers.push_back({multiplier, 2});
        BoardDatabase::Layout layout;
        layout.Rows.assign(6, "xxxxxxxxxx");
        const auto result = game::TournamentMultiplierThresholds::Calculate(params, layout, 25);
        return result ? result->Thresholds : std::vector<int>();
    };
    EXPECT_EQ(getThresholds({1, 1.5f, 2}), (std::vector{20, 25, 35}));
    // 1.1 is so close to 1 that its threshold is lifted to 25, one rounding step of 5 above the
    // first.
    EXPECT_EQ(getThresholds({1, 1.1f, 2}), (std::vector{20, 25, 35})); // no two are the same
    EXPECT_TRUE(getThresholds({}).empty());
}

// --- The board at the start ---

TEST_F(Levels, LayoutsFixColoursAndEmptyCells) {
    // With the colours 4 and 7, the digit 1 means the first slot, 4, and the 3 lies past the last
    // slot and gives 7. Both the 0 and the space start empty. Only the first two rows are
    // compared, eight characters each with the line break.
    AddLayout("Board", "3A1x,0 /x,x..x", "????");
    ASSERT_TRUE(Start(Recipe("", "<Colours indices='4,7'/><Objectives objectives='T1:9'/>")));
    EXPECT_EQ(GetBoard().substr(0, 16), "7 4 4 7\n. . / 4\n");
}

TEST_F(Levels, PiecesTakeTheHealthThatTheLayoutGives) {
    AddLayout("Board", "xxxxx,xxxxx,xxxxx");
    AddLayout("Threat", "1-7..,..|..,..L-2");
    ASSERT_TRUE(Start(WithThreat("YinYang")));
    std::string track;
    for (const game::Tile* const tile : board.BackgroundTiles())
        track += tile->Properties() ? std::to_string(tile->Health()) : ".";
    // Along the track the health tells the shape of each part: "1-7" reads 2, 5, 9, the upright
    // piece 6, and "L-2" reads 7, 5, 4.
    EXPECT_EQ(track, "259....6....754");
    AddLayout("Threat", "12.3A");
    ASSERT_TRUE(Start(WithThreat("Backer2")));
    // The single row of the threat lies in row 1 of the three. Backer2 adds one to each digit, so
    // 1 gives 2 and 3 gives 4.
    EXPECT_EQ(board.BackgroundTiles().Get(0, 1)->Health(), 2);
    EXPECT_EQ(board.BackgroundTiles().Get(3, 1)->Health(), 4);
    EXPECT_EQ(board.BackgroundTiles().Get(4, 1)->Health(), 1); // no digit
}

TEST_F(Levels, SeedsRepeatALevel) {
    AddLayout("Board", "xxxx,xxxx,xxxx,xxxx");
    // The recipe's own seed stays at 7 throughout and only the second argument changes. It alters
    // the board, unless fixedLayout makes the recipe's seed decide alone.
    ASSERT_TRUE(Start(Recipe("randSeed='7'"), 1));
    const std::string first = GetBoard();
    EXPECT_EQ(first, "7 2 3 1\n1 3 7 4\n2 1 2 7\n7 4 1 1\n");
    ASSERT_TRUE(Start(Recipe("randSeed='7'"), 2));
    EXPECT_NE(GetBoard(), first);
    ASSERT_TRUE(Start(Recipe("randSeed='7' fixedLayout='true'"), 1));
    const std::string fixed = GetBoard();
    ASSERT_TRUE(Start(Recipe("randSeed='7' fixedLayout='true'"), 2));
    EXPECT_EQ(GetBoard(), fixed);
}

TEST_F(Levels, LayoutsWithoutAnyMoveAreRefused) {
    // The cells touch at their corners only, so there are no two neighbours to swap.
    AddLayout("Board", "x.x,.x.,x.x");
    ExpectRefusal(Start(Recipe("")), "no move");
}

TEST_F(Levels, GiftsAreUsedUpAsFarAsTheyFit) {
    AddLayout("Board", "1x2x,xxxx,xxxx,xxxx");
    const std::string recipe = Recipe("", R"(<Colours indices="4,7,1,2"/><Objectives objectives="T1:9"/>)");
    const auto count = [this](auto&& fits) { return int(std::ranges::count_if(board.Tiles(), fits)); };

    ASSERT_TRUE(Generate(recipe));
    // The number is what the level shall have, not an addition: asking for 3 twice still puts 3
    // bombs on the board, and starting the level uses them up.
    EXPECT_TRUE(generator.CompleteSetup({.RandomBoosters = 3}));
    EXPECT_TRUE(generator.CompleteSetup({.RandomBoosters = 3})); // no more for being asked again
    ASSERT_TRUE(game::BoardSetup::StartLevel(board, generator, 1));
    EXPECT_EQ(count([](const game::Tile* tile) { return tile->IsAnyBomb(); }), 3);
    EXPECT_EQ(BoardProperties::ExtraBoosters, 0);

    // 99 is far more than the 16 cells can take, so every tile of colour 4 is doubled and the rest
    // of the count stays for later. The 1 in the layout fixes a tile of that colour in the first
    // corner, so there is one to double.
    BoardProperties::TimesTwoColour = game::TileColour4;
    BoardProperties::TimesTwoCount = 99;
    BoardProperties::BonusTileMaxCounter = 2;
    board = {};
    ASSERT_TRUE(game::BoardSetup::StartLevel(board, generator, 1));
    const int doubled = count([](const game::Tile* tile) { return tile->Value() == 2; });
    EXPECT_EQ(doubled, count([](const game::Tile* tile) { return tile->Colour() == game::TileColour4; }));
    EXPECT_EQ(BoardProperties::TimesTwoCount, 99 - doubled);
}

} // namespace
