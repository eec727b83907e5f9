/*
 * Turns text into a board and back, so that tests state a position and its outcome in one
 * notation. The constructor fills the static tables and settings of BoardProperties, which Place
 * and the rules read, so it has to run before SetBoard. SetBoard splits the text into cells and
 * hands each to Place; GetBoard writes them out again through the same two letter tables. Statics
 * outlive a test, so the constructor sets them anew and the destructor undoes what a test may have
 * left in others.
 */
#include "TextBoard.h"

#include "engine/display/Sprite.h"
#include "match3/levels/LevelTypes.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/LevelServices.h"
#include "match3/rules/MatchCascade.h"
#include "match3/rules/MatchInput.h"
#include "match3/rules/SpreaderTiles.h"

#include <sstream>

namespace test {

using game::BoardProperties;
using game::Tile;
using game::TileType;

namespace {

// Tables of these are searched both ways and the first hit wins, so a letter or a type may stand
// only once in a table. Digits and '.' can't be letters of tiles, because Place looks for them
// first.
struct Letter {
    char letter;
    TileType type;
};
// A colour may follow; a plain tile is nothing but its colour.
constexpr Letter kTiles[] = {
    {'h', TileType::HorizontalLineBomb},
    {'v', TileType::VerticalLineBomb},
    {'s', TileType::SquareBomb},
    {'b', TileType::Big2x2Bomb},
    {'c', TileType::ColourBomb},
    {'f', TileType::Fish},
    {'d', TileType::DoubleDetonationSquareBomb},
    {'e', TileType::DoubleDetonationSquareBomb2},
    {'H', TileType::ClickHorizontalLineBomb},
    {'C', TileType::ClickColourBomb},
    {'S', TileType::ClickSquareBomb},
    {'*', TileType::Wildcard},
    {'x', TileType::Box},
    {'t', TileType::TickingBomb},
    {'p', TileType::Blocker1},
    {'q', TileType::Blocker2},
    {'r', TileType::Blocker3},
    {'P', TileType::StaticBlocker1},
    {'k', TileType::ColourBlocker1},
    {'l', TileType::ColourBlocker2},
    {'w', TileType::Weight},
    {'W', TileType::BigWeight},
    {'o', TileType::Balloon},
    {'m', TileType::Spreader},
    {'y', TileType::YinYang},
    {'#', TileType::SolidWall},
    {'/', TileType::Void},
};
// Pieces of the other layers, with their colour, or else their health unless it is 1.
constexpr Letter kLayers[] = {
    {'_', TileType::Backer},       {'^', TileType::ColourBacker}, {'~', TileType::Carpet},
    {'=', TileType::YinYangTrack}, {'%', TileType::Cage},         {'&', TileType::GlassTileBlocker},
};

template <size_t N>
TileType FindType(const Letter (&letters)[N], char letter) {
    for (const Letter& each : letters)
        if (each.letter == letter)
            return each.type;
    return TileType::None;
}
template <size_t N>
char FindLetter(const Letter (&letters)[N], TileType type) {
    for (const Letter& each : letters)
        if (each.type == type)
            return each.letter;
    // A type without a letter still prints, but such a cell can't be read back, as '?' is in
    // neither table.
    return '?';
}

// Takes the leading digits off the text and leaves the rest to the caller: "12%" gives 12 and
// leaves "%". Without a digit nothing is taken and the fallback comes back.
int TakeNumber(std::string_view& text, int otherwise) {
    int number = otherwise;
    // The fallback must not mix with the digits: "2" with a fallback of 1 would become 12.
    if (!text.empty() && isdigit(text[0]))
        number = 0;
    for (; !text.empty() && isdigit(text[0]); text.remove_prefix(1))
        number = number * 10 + text[0] - '0';
    return number;
}

// Reads the tile first and then its layers, so "1=5%" is a plain tile of colour 1, a track with 5
// behind it and a cage with 1 in front. The cell must not be empty.
void Place(game::Board& board, int x, int y, std::string_view cell) {
    const auto place = [&](Tile& tile, TileType type) {
        tile.SetProperties(BoardProperties::ReferenceTiles->GetProperties(type));
        ASSERT_TRUE(tile.Properties()) << "Nobody knows " << cell;
    };
    Tile& tile = *board.Tiles().Get(x, y);
    // A digit stays in the cell, since it is the colour read below. A '.' sets no properties and
    // is dropped, so that layers can follow it, as in ".=5".
    if (cell[0] == '.' || isdigit(cell[0])) {
        if (cell[0] != '.')
            place(tile, TileType::Tile);
        else
            cell.remove_prefix(1);
    } else {
        place(tile, FindType(kTiles, cell[0]));
        cell.remove_prefix(1);
    }
    // Without a number the colour is 0, which GetBoard doesn't write.
    tile.SetColour(game::TileColour(TakeNumber(cell, 0)));
    while (!cell.empty()) {
        const TileType type = FindType(kLayers, cell[0]);
        cell.remove_prefix(1);
        // A cell has one piece in front and one behind, so a second letter for the same side
        // replaces the first.
        const bool isOver = type == TileType::Cage || type == TileType::GlassTileBlocker;
        Tile& piece = *(isOver ? board.ForegroundTiles() : board.BackgroundTiles()).Get(x, y);
        place(piece, type);
        const int number = TakeNumber(cell, 1);
        // The properties decide what the number means, so they have to be placed before this.
        if (piece.HasProperty(game::TileProperty::Coloured))
            piece.SetColour(game::TileColour(number));
        else
            piece.SetHealth(number, false);
        // The tile itself carries these statuses, so a cover alone would not hold it. Whether it
        // may match depends on the kind of cover.
        if (isOver) {
            tile.SetStatus(game::TileStatuses::HeldInPlace);
            tile.SetStatus(game::TileStatuses::MatchPrevented, piece.HasProperty(game::TileProperty::PreventsUnderlyingMatch));
        }
    }
}

// The rules need no pictures.
std::shared_ptr<void> LoadNoSprite(std::string_view) {
    return std::make_shared<engine::Sprite>();
}

} // namespace

Match3Game::Match3Game() {
    // Set before the tables load, so that any sprite they ask for is a blank one.
    engine::SetAssetLoader<engine::Sprite>(&LoadNoSprite);
    game::RegisterLevelTypes();
    BoardProperties::ReferenceTiles = engine::Asset<game::ReferenceTiles>("ReferenceTiles");
    BoardProperties::MergeResults = *engine::Asset<game::MergeResults>("MergeResults");
    // Works on the table just assigned, so it has to follow the line above.
    BoardProperties::MergeResults.Setup();
    BoardProperties::BoardLifeParameters = *engine::Asset<game::BoardLifeParameters>("BoardLifeParameters");
    // A fixed seed repeats the same draws in each test. ChooseColours below gets this generator,
    // so the seed comes first.
    BoardProperties::Randomiser = game::SeededRandom(1);
    // Emptied first, or threats added by an earlier test would stay in it.
    BoardProperties::ColourDistribution = {};
    BoardProperties::ColourDistribution.ChooseColours(BoardProperties::Randomiser, 5, std::vector{1, 2, 3, 4, 7}, {}, {});
    BoardProperties::BonusTileColour = game::TileColourNone;
    BoardProperties::BonusTileMaxCounter = 1;
    BoardProperties::BoosterObjectiveTargets.clear();
    BoardProperties::FallbackBoosterTargets.clear();
    BoardProperties::AllowDiagonalMatches = false;
    BoardProperties::SuperQuibTimeBegun = false;
    BoardProperties::FishCount = 1;
    game::MatchCascade::Setup();
}

Match3Game::~Match3Game() {
    // Tests hand their board to SpreaderTiles, and the board still exists here: members go only
    // after this body has run.
    game::SpreaderTiles::Shutdown();
    game::LevelServices::Set(nullptr);
    game::MatchInput::m_inputLimit = game::MatchInput::Match3InputLimit::None;
    game::MatchInput::OnSwapEvent.Clear();
}

// Needs at least one row that isn't blank, because the first row gives the width. A shorter row
// throws at at().
void Match3Game::SetBoard(std::string_view text) {
    std::vector<std::vector<std::string>> rows;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::vector<std::string> row{std::istream_iterator<std::string>(words), {}};
        // Blank lines don't count, so the text may begin or end with a line break.
        if (!row.empty())
            rows.push_back(std::move(row));
    }
    // Resize takes no size, so both have to be set before it.
    BoardProperties::BoardWidth = int(rows[0].size());
    BoardProperties::BoardHeight = int(rows.size());
    board = {};
    board.Resize();
    for (int y = 0; y < board.Height(); ++y)
        for (int x = 0; x < board.Width(); ++x)
            Place(board, x, y, rows[size_t(y)].at(size_t(x)));
}

std::string Match3Game::GetBoard() const {
    std::string text;
    for (int y = 0; y < board.Height(); ++y)
        for (int x = 0; x < board.Width(); ++x) {
            const Tile& tile = At(x, y);
            // A plain tile adds no letter: its colour alone tells it from an empty cell.
            if (!tile.Properties())
                text += '.';
            else if (tile.Type() != TileType::Tile)
                text += FindLetter(kTiles, tile.Type());
            if (tile.Colour() != game::TileColourNone)
                text += std::to_string(int(tile.Colour()));
            // The piece behind comes first, whatever order the text had: "3%_2" comes back as
            // "3_2%".
            for (const Tile* const piece : {board.BackgroundTiles().Get(x, y), board.ForegroundTiles().Get(x, y)})
                if (piece->Properties()) {
                    text += FindLetter(kLayers, piece->Type());
                    // A colour is written even if it is 1, so "^" comes back as "^1", while a
                    // health of 1 is left out.
                    if (piece->Colour() != game::TileColourNone)
                        text += std::to_string(int(piece->Colour()));
                    else if (piece->Health() != 1)
                        text += std::to_string(piece->Health());
                }
            text += x + 1 < board.Width() ? ' ' : '\n';
        }
    return text;
}

void Match3Game::ExpectWholeBoard() const {
    for (int y = 0; y < board.Height(); ++y)
        for (int x = 0; x < board.Width(); ++x) {
            const Tile& tile = At(x, y);
            // Tiles store their own position, which has to keep up with each move.
            ASSERT_TRUE(tile.X() == x && tile.Y() == y) << GetBoard();
            ASSERT_NE(tile.Colour(), game::NotYetColoured) << GetBoard();
            // A link to another type would mean a big piece torn apart.
            ASSERT_TRUE(!tile.LinkedTile() || tile.LinkedTile()->Type() == tile.Type()) << GetBoard();
        }
}

// Goes by the current width, so it has to follow SetBoard.
void Match3Game::AddSpawners() {
    for (int x = 0; x < board.Width(); ++x)
        board.Spawners().push_back({x, 0});
}

} // namespace test
