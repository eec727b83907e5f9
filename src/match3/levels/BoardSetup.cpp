/*
 * Fills an empty board from a generated level. StartLevel first sets the shared rules and the
 * seeded Randomiser, because Populate draws from them. Populate then lays background, foreground
 * and solid kinds, colours the open cells until a move exists, and only after that hands out gifts
 * and adds spawners, portals and uncover pieces. Nearly all settings travel through the static
 * members of BoardProperties, so one level is set up at a time.
 */
#include "match3/levels/BoardSetup.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/MatchBoosters.h"
#include "match3/rules/MatchCascade.h"
#include "match3/rules/MatchFunctions.h"
#include "match3/rules/MatchRules.h"
#include "match3/rules/SpreaderTiles.h"

#include <fmt/format.h>

namespace game {

namespace {

using enum TileProperty;
using enum TileStatuses;

// Bounds the search for a colouring with a move, so that a hopeless layout ends in a shuffle and
// not in an endless loop.
constexpr int kMostColourings = 500;

// Null for a type that the table doesn't describe. SetupBackground and SolidBoardSpace take that
// as nothing to place.
const TileProperties* GetProperties(TileType type) {
    return BoardProperties::ReferenceTiles->GetProperties(type);
}

// Layouts give the health of a piece as a digit; other characters leave it as the kind has it.
void SetHealthFromSource(Tile& tile, char source) {
    if (tile.HasProperty(SpriteFromHealth) && source >= '0' && source <= '9')
        tile.SetHealth(source - '0', false);
}

// The picture of a track by its drawing.
int DetermineTrackSpriteIndex(const Array2D<char>& drawing, int x, int y) {
    // Tells whether the neighbour is drawn with a character that opens towards this cell. Above,
    // for example, these are '7', 'r' and '|', which all lead downwards.
    const auto leadsTo = [&](int dx, int dy, std::string_view characters) {
        return characters.find(drawing.SafeGet(x + dx, y + dy)) != characters.npos;
    };
    switch (drawing.Get(x, y)) {
    case '|':
        return 5;
    case 'L':
        return 6;
    case 'r':
        return 7;
    case '7':
        return 8;
    case 'J':
        return 9;
    case '1':
    case '2':
        // An end of the track is turned towards its neighbour: 0 up, 1 right, 2 down, 3 left. The
        // first match wins, and an end with no neighbour gets 4, the same as '-'.
        return leadsTo(0, -1, "7r|") ? 0 : leadsTo(1, 0, "-7J") ? 1 : leadsTo(0, 1, "JL|") ? 2 : leadsTo(-1, 0, "-Lr") ? 3 : 4;
    default:
        return 4;
    }
}

void SetupBackground(Board& board, const BoardGenerator& generator) {
    for (int i = 0; i < generator.Background.Size(); ++i) {
        const TileProperties* const properties = GetProperties(generator.Background.Get(i));
        if (!properties)
            continue;
        Tile& tile = *board.BackgroundTiles().Get(i);
        // The colour comes from the level's Randomiser, so each coloured background tile shifts
        // the later draws of the same seed.
        if (properties->HasProperty(Coloured))
            tile.SetColour(BoardProperties::ColourDistribution.RandomColour(BoardProperties::Randomiser));
        tile.SetProperties(properties);
        // The health of a track holds its picture, one higher than the index: 'L' has index 6 and
        // gets health 7. The digits '1' and '2' mark ends here, so they must not be read as
        // health.
        if (tile.Type() == TileType::YinYangTrack)
            tile.SetHealth(DetermineTrackSpriteIndex(generator.BackgroundSourceData, tile.X(), tile.Y()) + 1, false);
        else
            SetHealthFromSource(tile, generator.BackgroundSourceData.Get(i));
    }
}

void SetupForeground(Board& board, const BoardGenerator& generator) {
    for (int i = 0; i < generator.Foreground.Size(); ++i) {
        Tile& piece = *board.ForegroundTiles().Get(i);
        piece.SetProperties(GetProperties(generator.Foreground.Get(i)));
        SetHealthFromSource(piece, generator.ForegroundSourceData.Get(i));
        // The statuses go to the tile under the piece, at the same index of the main layer. They
        // have to be there before the search for a move.
        if (piece.HasProperty(HoldsTileInPlace))
            board.Tiles().Get(i)->SetStatus(HeldInPlace);
        if (piece.HasProperty(PreventsUnderlyingMatch))
            board.Tiles().Get(i)->SetStatus(MatchPrevented);
    }
}

// Lays the kinds that the generator has decided. Cells without properties are left open for
// ColourBoardSpace.
void SolidBoardSpace(Board& board, const BoardGenerator& generator) {
    for (int i = 0; i < generator.Tiles.Size(); ++i) {
        const TileProperties* const properties = GetProperties(generator.Tiles.Get(i));
        Tile& tile = *board.Tiles().Get(i);
        if (!properties)
            continue;
        if (properties->m_shape == TileShape::Square2x2)
            board.MakeSquare(tile.X(), tile.Y(), board.Tiles(), *properties, TileColourNone);
        else
            tile.SetProperties(properties);
        // A 2x2 piece spans several linked tiles, and each of them needs the status, not just the
        // one at this index.
        tile.ForEachLinkedTile([](Tile& member) { member.SetStatus(PreSpawn); });
    }
}

// The colour that the layout fixes: a slot of the level's colours.
TileColour GetFixedColour(char cell) {
    const auto& slots = BoardProperties::ColourDistribution.m_colours;
    // Digits and letters name the same slots: '3' and 'C' both give slot 2. A slot past the end
    // takes the last colour, so '7' in a level of five colours gives the fifth. There must be at
    // least one colour.
    const int slot = cell >= '1' && cell <= '7' ? cell - '1' : cell >= 'A' && cell <= 'G' ? cell - 'A' : -1;
    return slot < 0 ? TileColourNone : slots[std::min(size_t(slot), slots.size() - 1)].m_colour;
}

void PlaceColour(Tile& tile, TileColour colour, char source) {
    tile.SetColour(colour);
    tile.SetStatus(PreSpawn);
    // Coloured kinds that SolidBoardSpace has laid keep their kind; only an open cell becomes a
    // plain tile.
    if (!tile.Properties())
        tile.SetProperties(GetProperties(TileType::Tile));
    SetHealthFromSource(tile, source);
}

// Fixed colours first, so that the others make no lines with them.
void ColourBoardSpace(Board& board, const BoardGenerator& generator) {
    const auto getCell = [&](const Tile& tile) { return generator.Layout.Rows[size_t(tile.Y())][size_t(tile.X())]; };
    // The first pass sets the health of kinds without colour, clears the cells marked '0' and
    // places the fixed colours.
    for (int i = 0; i < board.Tiles().Size(); ++i) {
        Tile& tile = *board.Tiles().Get(i);
        const char source = generator.TilesSourceData.Get(i);
        if (tile.Properties() && !tile.HasProperty(Coloured))
            SetHealthFromSource(tile, source);
        else if (source == '0')
            tile.Reset(true);
        else if (const TileColour colour = GetFixedColour(getCell(tile)); colour != TileColourNone)
            PlaceColour(tile, colour, source);
    }
    for (int i = 0; i < board.Tiles().Size(); ++i) {
        Tile& tile = *board.Tiles().Get(i);
        const char source = generator.TilesSourceData.Get(i);
        const char cell = getCell(tile);
        // Passes over whatever the first pass has settled, and blanks. The rest get a colour
        // chosen with regard to the tiles around them.
        if ((tile.Properties() && !tile.HasProperty(Coloured)) || source == '0' || cell == ' ' || cell == '0' ||
            GetFixedColour(cell) != TileColourNone)
            continue;
        PlaceColour(tile, MatchFunctions::ChooseColour(board, tile.X(), tile.Y(), false), source);
    }
}

// Opens the plain tiles for another try. Other coloured kinds stay where they are and are coloured
// over by the next ColourBoardSpace.
void UncolourBoardSpace(Board& board) {
    for (Tile* const tile : board.Tiles())
        if (tile->Type() == TileType::Tile)
            tile->Reset(true);
}

// Each try goes on with the Randomiser where the last one stopped, so the free cells can come out
// differently while the seed still decides the result.
bool ColourUntilMoveExists(Board& board, const BoardGenerator& generator) {
    for (int i = 0; i < kMostColourings; ++i) {
        ColourBoardSpace(board, generator);
        if (MatchRules::AnyMoveAvailable(board))
            return true;
        UncolourBoardSpace(board);
    }
    // The last failed try has cleared the plain tiles, so they are coloured once more before the
    // shuffle, whose result decides whether the level can start.
    ColourBoardSpace(board, generator);
    return MatchRules::ShuffleBoard(board);
}

// Gifts may differ between two tries of the same level, so they don't take the level's numbers. The count is used up.
template <class Give>
void GiveAway(std::vector<Tile*> candidates, int& count, Give&& give) {
    // The count is the caller's own, so gifts that find no tile remain in it. The drawn entry is
    // overwritten by the last one and the list shortened, so no tile is drawn twice.
    for (; count > 0 && !candidates.empty(); --count) {
        Tile*& drawn = candidates[size_t(engine::RandomRange(0, int(candidates.size())))];
        give(*drawn);
        drawn = candidates.back();
        candidates.pop_back();
    }
}

void SetTimesTwo(Board& board) {
    std::vector<Tile*> candidates;
    // Tiles whose value is already above 1 are passed over, so none is raised twice.
    for (Tile* const tile : board.Tiles())
        if (tile->HasProperty(Coloured) && tile->Colour() == BoardProperties::TimesTwoColour && tile->Value() <= 1)
            candidates.push_back(tile);
    GiveAway(std::move(candidates), BoardProperties::TimesTwoCount, [](Tile& tile) { tile.AddValue(1); });
}

void SetExtraBoosters(Board& board) {
    constexpr TileType kKinds[] = {TileType::HorizontalLineBomb, TileType::VerticalLineBomb, TileType::SquareBomb,
                                   TileType::ColourBomb, TileType::Big2x2Bomb};
    if (BoardProperties::ExtraBoosters <= 0)
        return;
    GiveAway(BoardSetup::SelectRandomTilesToReceiveBoosters(board), BoardProperties::ExtraBoosters, [&](Tile& tile) {
        // The booster keeps the colour of the tile that it replaces.
        board.ImmediateConvert(tile, kKinds[engine::RandomRange(0, int(std::size(kKinds)))], tile.Colour());
    });
}

void SetupUncover(Board& board, const BoardGenerator& generator) {
    for (const BoardGenerator::UncoverReference& piece : generator.Uncover) {
        Tile& tile = board.UncoverTiles().emplace_back();
        tile.Reset();
        // Uncover pieces are a list beside the grid, so each one needs its position set by hand.
        tile.SetXY(piece.m_x, piece.m_y);
        tile.SetProperties(GetProperties(piece.m_type));
    }
}

bool Populate(Board& board, const BoardGenerator& generator) {
    // The size is written before Resize, which is given none itself.
    BoardProperties::BoardWidth = generator.Tiles.Width();
    BoardProperties::BoardHeight = generator.Tiles.Height();
    if (board.Width() != generator.Tiles.Width() || board.Height() != generator.Tiles.Height())
        board.Resize();
    SetupBackground(board, generator);
    SetupForeground(board, generator);
    SolidBoardSpace(board, generator);
    if (!ColourUntilMoveExists(board, generator)) {
        engine::LogError(fmt::format("{}: the layout allows no move", generator.Recipe()->m_layoutName));
        return false;
    }
    // Gifts come after the search for a move, so a layout that fails uses up none of the player's
    // counts.
    board.BeginStep();
    SetTimesTwo(board);
    SetExtraBoosters(board);
    board.Spawners() = generator.Spawners();
    board.Portals() = generator.Portals();
    SetupUncover(board, generator);
    return true;
}

} // namespace

// The colours, the merge results and the Randomiser must be set before Populate, which reads them.
bool BoardSetup::StartLevel(Board& board, const BoardGenerator& generator, int boardSeed) {
    const RecipePool::Recipe& recipe = *generator.Recipe();
    BoardProperties::ColourDistribution.StartGame();
    // Setup works on a copy in BoardProperties, so the shapes of one recipe don't change the
    // loaded table.
    BoardProperties::MergeResults = *engine::Asset<MergeResults>("MergeResults");
    BoardProperties::MergeResults.Setup(recipe.m_allowedShapes);
    // A fixed layout is filled with the generator's own seed, so every attempt begins with the
    // same tiles, whatever boardSeed is.
    BoardProperties::Randomiser = SeededRandom(recipe.m_fixedLayout ? generator.BoardPopulationRandomSeed : boardSeed);
    if (!Populate(board, generator))
        return false;
    if (recipe.m_fixedLayout) // only the first tiles are always the same
        BoardProperties::Randomiser = SeededRandom(boardSeed);
    const auto isSpreader = [](const RecipeThreat& threat) { return threat.m_threatType == TileType::Spreader; };
    SpreaderTiles::Setup(board, std::ranges::any_of(recipe.m_threats, isSpreader));
    MatchCascade::Setup();
    return true;
}

// Draws nothing itself: it returns all suitable tiles in board order, and SetExtraBoosters draws
// among them.
std::vector<Tile*> BoardSetup::SelectRandomTilesToReceiveBoosters(Board& board) {
    std::vector<Tile*> tiles;
    for (Tile* const tile : board.Tiles())
        if (tile->Type() == TileType::Tile && tile->HasProperty(Coloured) && !tile->TapWillDoSomething() &&
            MatchBoosters::TileSuitsAbility(board, *tile, nullptr, TileColourNone))
            tiles.push_back(tile);
    return tiles;
}

} // namespace game
