// The search for matches. It reads a grid of words, one for each cell, that is made anew for every scan.
#include "match3/rules/BoardProperties.h"
#include "match3/rules/MatchList.h"

#include <bit>
#include <cstring>

namespace game {

namespace {

using Word = uint32_t; // the match code of a cell; 0 takes no part

constexpr Word kColour = TileProperties::kColourOfMatchCode;
constexpr Word kIsBox = TileProperties::kMatchesBoxes;
constexpr Word kWildcard = TileProperties::kMatchesAnyColour;
constexpr Word kTaken = 0x40; // by a match of this scan

// A row at once: comparing two gives a bit for each cell.
using Cells = uint8_t __attribute__((ext_vector_type(Board::kMaxSize)));
using CellBits = bool __attribute__((ext_vector_type(Board::kMaxSize)));
static_assert(Board::kMaxSize == 16, "A row of the board is one register");

Cells Load(const uint8_t* cells) {
    Cells result;
    std::memcpy(&result, cells, sizeof result);
    return result;
}
uint32_t ToBits(CellBits cells) {
    return std::bit_cast<uint16_t>(cells);
}

// Whether a run that began with one word goes on with another. Wildcards join any colour; the first real colour that they meet is
// resolved for the rest of the run.
bool Matches(Word first, Word other, Word& resolved) {
    const Word either = first | other;
    if (!(either & kWildcard) || !other || either & kTaken)
        return first == other;
    if (resolved)
        return other & kWildcard || other == resolved;
    if (!(first & other & kWildcard))
        resolved = first & kWildcard ? other : first;
    return true;
}

// The same, cells that are taken already included.
bool MatchesAlsoTaken(Word first, Word other, Word& resolved) {
    first &= ~kTaken;
    return other & kTaken ? first == (other & ~kTaken) : Matches(first, other, resolved);
}

class Scanner {
public:
    void Scan(const Board& board);
    std::vector<MatchList::TemplateMatch> m_matches;

private:
    // The grid has a rim of cells that match nothing.
    static constexpr int kStride = 2 * Board::kMaxSize;
    uint8_t& At(int x, int y) { return m_words[(y + 1) * kStride + x + 1]; }
    bool IsFree(int x, int y) { return At(x, y) && !(At(x, y) & kTaken); }
    // How many cells go on with a run, from the next one in a direction on.
    template <auto kGoesOn = Matches>
    int CountMatching(Word start, int x, int y, int dx, int dy, Word& resolved) {
        int count = 0;
        for (const uint8_t* cell = &At(x, y); kGoesOn(start, *(cell += dx + dy * kStride), resolved);)
            ++count;
        return count;
    }

    bool ReadBoard(const Board& board);
    void ScanRowsAndCrossings();
    void ScanColumns();
    void ScanSquaresAndLeftoverRows();
    void ScanLeftoverColumns();
    // Cells in which a line of three downwards may begin, column by column.
    template <class Visit>
    void ForEachColumnStart(Visit&& visit);

    void ScanRunAndCrossing(int x, int y);
    void ScanSquareOrLeftoverRow(int x, int y);
    bool MakeCross(int x, int y, int length, Word resolved);
    bool MakeLine(int x, int y, int dx, int dy, int length, Word colour);
    void MakeLeftover(int x, int y, int dx, int dy, int length, Word resolved);
    void MakeSquare(int x, int y, Word resolved);

    bool BeginMatch(Word colour, EMatchType type, int length);
    void AddTile(int x, int y);
    void ChooseMergeCell();

    int m_width = 0;
    int m_height = 0;
    const Array2D<Tile*>* m_tiles = nullptr;
    uint8_t m_words[(Board::kMaxSize + 2) * kStride] = {};
    // Of one row, a bit a cell.
    struct Bits {
        uint32_t right = 0; // may match the right neighbour, whatever is taken later on
        uint32_t below = 0;
        uint32_t rows = 0;    // may begin a line of three to the right
        uint32_t columns = 0; // the same downwards
        uint32_t squares = 0; // may be the top left of a 2x2 square
    };
    Bits m_bits[Board::kMaxSize + 2];
    uint32_t m_columns = 0; // those in which a line of three may begin

    Tile* m_matched[Board::kMaxSize * Board::kMaxSize] = {}; // the tiles of all matches
    size_t m_matchedCount = 0;
};

void Scanner::Scan(const Board& board) {
    m_matches.clear();
    m_matchedCount = 0;
    if (!ReadBoard(board))
        return;
    ScanRowsAndCrossings();
    ScanColumns();
    ScanSquaresAndLeftoverRows();
    ScanLeftoverColumns();
}

// False when no two neighbours match twice in a row: there can be neither a line nor a square.
bool Scanner::ReadBoard(const Board& board) {
    if (board.Width() != m_width || board.Height() != m_height) {
        std::fill(std::begin(m_words), std::end(m_words), 0);
        std::fill(std::begin(m_bits), std::end(m_bits), Bits());
    }
    m_width = board.Width();
    m_height = board.Height();
    m_tiles = &board.Tiles();

    auto tile = m_tiles->begin();
    for (int y = 0; y < m_height; ++y) {
        uint8_t* const row = &At(0, y);
        for (int x = 0; x < m_width; ++x, ++tile)
            row[x] = (*tile)->GetMatchCode();
    }
    uint32_t any = 0, columns = 0;
    Cells below = Load(&At(0, m_height));
    for (int y = m_height - 1; y >= 0; --y) {
        const Cells row = Load(&At(0, y)), right = Load(&At(1, y));
        const Cells wild = row & uint8_t(kWildcard);
        const auto mayMatch = [&](Cells other) {
            const Cells eitherIsWild = wild | (other & uint8_t(kWildcard));
            return ToBits(__builtin_convertvector((row == other) | ((eitherIsWild != 0) & (other != 0)), CellBits));
        };
        const uint32_t used = ToBits(__builtin_convertvector(row != 0, CellBits));
        const Bits& next = m_bits[y + 1];
        Bits& bits = m_bits[y];
        bits.right = used & mayMatch(right);
        bits.below = used & mayMatch(below);
        bits.rows = bits.right & bits.right >> 1;
        bits.columns = bits.below & next.below;
        bits.squares = bits.right & next.right & bits.below & bits.below >> 1;
        any |= bits.rows | bits.columns | bits.squares;
        columns |= bits.columns;
        below = row;
    }
    m_columns = columns;
    return any;
}

template <class Visit>
void ForEachBit(uint32_t bits, Visit&& visit) {
    for (; bits; bits &= bits - 1)
        visit(std::countr_zero(bits));
}

void Scanner::ScanRowsAndCrossings() {
    for (int y = 0; y < m_height; ++y)
        ForEachBit(m_bits[y].rows, [&](int x) {
            if (IsFree(x, y))
                ScanRunAndCrossing(x, y);
        });
}

void Scanner::ScanRunAndCrossing(int x, int y) {
    const MergeResults& rules = BoardProperties::MergeResults;
    const Word start = At(x, y);
    Word resolved = 0;
    const int length = 1 + CountMatching(start, x, y, 1, 0, resolved);
    if (length < 3)
        return;
    const Word colour = resolved ? resolved : start;
    if (start & kIsBox) {
        MakeLine(x, y, 1, 0, 3, colour);
        return;
    }
    if (length >= 5 && rules.IsH5Allowed() && MakeLine(x, y, 1, 0, length, colour))
        return;
    if (rules.IsCrossAllowed() && MakeCross(x, y, length, resolved))
        return;
    if (length >= 4)
        MakeLine(x, y, 1, 0, length, colour);
}

// The first column that crosses the run with three tiles or more. False when there is none.
bool Scanner::MakeCross(int x, int y, int length, Word runResolved) {
    const Word start = At(x, y);
    for (int column = x; column < x + length; ++column) {
        Word resolved = runResolved;
        const int top = y - CountMatching(start, column, y, 0, -1, resolved);
        const int bottom = y + CountMatching(start, column, y, 0, 1, resolved);
        const int height = bottom - top + 1;
        if (height < 3 || (height > 4 && BoardProperties::MergeResults.IsH5Allowed()))
            continue;
        if (!BeginMatch(runResolved ? runResolved : At(column, y), EMatchType::TOrCross, 0))
            return true;
        for (int i = x; i < x + length; ++i)
            AddTile(i, y);
        for (int i = top; i <= bottom; ++i)
            if (i != y)
                AddTile(column, i);
        m_matches.back().m_mergeX = column;
        m_matches.back().m_mergeY = y;
        return true;
    }
    return false;
}

template <class Visit>
void Scanner::ForEachColumnStart(Visit&& visit) {
    ForEachBit(m_columns, [&](int x) {
        for (int y = 0; y < m_height; ++y)
            if (m_bits[y].columns >> x & 1)
                visit(x, y);
    });
}

void Scanner::ScanColumns() {
    ForEachColumnStart([&](int x, int y) {
        if (!IsFree(x, y))
            return;
        const Word start = At(x, y);
        Word resolved = 0;
        const int length = 1 + CountMatching(start, x, y, 0, 1, resolved);
        const bool isBox = start & kIsBox;
        if (length >= (isBox ? 3 : 4))
            MakeLine(x, y, 0, 1, isBox ? 3 : length, resolved ? resolved : start);
    });
}

void Scanner::ScanSquaresAndLeftoverRows() {
    for (int y = 0; y < m_height; ++y)
        ForEachBit(m_bits[y].rows | m_bits[y].squares, [&](int x) { ScanSquareOrLeftoverRow(x, y); });
}

void Scanner::ScanSquareOrLeftoverRow(int x, int y) {
    Word resolved = 0;
    const int length = 1 + CountMatching<MatchesAlsoTaken>(At(x, y), x, y, 1, 0, resolved);
    if (BoardProperties::MergeResults.IsBox2Allowed() && IsFree(x, y)) {
        const auto isSquare = [&](int left) {
            const Word corner = At(left, y);
            return Matches(corner, At(left + 1, y), resolved) && Matches(corner, At(left, y + 1), resolved) &&
                   Matches(corner, At(left + 1, y + 1), resolved);
        };
        if (isSquare(x))
            return MakeSquare(x, y, resolved);
        if (length == 3 && IsFree(x + 1, y) && isSquare(x + 1))
            return MakeSquare(x + 1, y, resolved);
    }
    MakeLeftover(x, y, 1, 0, length, resolved);
}

void Scanner::ScanLeftoverColumns() {
    ForEachColumnStart([&](int x, int y) {
        Word resolved = 0;
        const int length = 1 + CountMatching<MatchesAlsoTaken>(At(x, y), x, y, 0, 1, resolved);
        MakeLeftover(x, y, 0, 1, length, resolved);
    });
}

bool Scanner::MakeLine(int x, int y, int dx, int dy, int length, Word colour) {
    if (!BeginMatch(colour, dx ? EMatchType::HorizontalLine : EMatchType::VerticalLine, length))
        return false;
    for (int i = 0; i < length; ++i)
        AddTile(x + i * dx, y + i * dy);
    ChooseMergeCell();
    return true;
}

// What earlier shapes left of a row or column vanishes without creating anything. Columns ask for the rule of rows as well.
void Scanner::MakeLeftover(int x, int y, int dx, int dy, int length, Word resolved) {
    int free = 0;
    for (int i = 0; i < length; ++i)
        free += IsFree(x + i * dx, y + i * dy);
    if (length < 3 || !free || !BeginMatch(resolved ? resolved : At(x, y), EMatchType::HorizontalLine, length))
        return;
    m_matches.back().m_create = TileType::None;
    for (int i = 0; i < length; ++i)
        if (IsFree(x + i * dx, y + i * dy))
            AddTile(x + i * dx, y + i * dy);
    ChooseMergeCell();
}

void Scanner::MakeSquare(int x, int y, Word resolved) {
    const Word corner = At(x, y);
    if (!BeginMatch(resolved ? resolved : corner, EMatchType::Box2, 0))
        return;
    AddTile(x, y);
    AddTile(x + 1, y);
    AddTile(x, y + 1);
    AddTile(x + 1, y + 1);
    ChooseMergeCell();
    static constexpr int kFifth[][2] = {{-1, 0}, {-1, 1}, {2, 0}, {2, 1}, {0, -1}, {1, -1}, {0, 2}, {1, 2}};
    for (const auto [dx, dy] : kFifth)
        if (Matches(corner, At(x + dx, y + dy), resolved))
            return AddTile(x + dx, y + dy);
}

// False when the rules of the level have nothing for such a shape.
bool Scanner::BeginMatch(Word colour, EMatchType type, int length) {
    const TileType kind = colour & kIsBox ? TileType::Box : TileType::Noof;
    const ColourMergeResult* rule =
        BoardProperties::MergeResults.GetColourMergeResult(TileColour(colour & kColour), type, length, kind);
    if (rule)
        m_matches.push_back({.m_create = rule->m_mergeResult, .m_tiles = {&m_matched[m_matchedCount], 0}});
    return rule;
}

void Scanner::AddTile(int x, int y) {
    Tile* const tile = m_tiles->Get(x, y);
    tile->SetStatus(TileStatuses::PreRemoval);
    At(x, y) |= kTaken;
    m_matched[m_matchedCount++] = tile;
    std::span<Tile* const>& tiles = m_matches.back().m_tiles;
    tiles = {tiles.data(), tiles.size() + 1};
}

// Where the player's tile went, else where its partner went, else on a tile that fell, else anywhere. It always takes one number.
void Scanner::ChooseMergeCell() {
    using enum TileStatuses;
    MatchList::TemplateMatch& match = m_matches.back();
    const auto fallen =
        int(std::count_if(match.m_tiles.begin(), match.m_tiles.end(), [](Tile* tile) { return tile->HasStatus(Fell); }));
    const int drawn = BoardProperties::Randomiser.Next(fallen ? fallen : int(match.m_tiles.size()));
    const Tile* chosen = match.m_tiles[fallen ? 0 : size_t(drawn)];
    bool isChosen = false;
    int rank = 0;
    for (const Tile* const tile : match.m_tiles) {
        const bool isDrawn = tile->HasStatus(Fell) && rank++ == drawn;
        if (tile->HasStatus(MovedByPlayer)) {
            chosen = tile;
            break;
        }
        if (tile->HasStatus(SwappedWithPlayer) || (isDrawn && !isChosen)) {
            chosen = tile;
            isChosen = true;
        }
    }
    match.m_mergeX = chosen->X();
    match.m_mergeY = chosen->Y();
}

Scanner g_scanner;

} // namespace

const std::vector<MatchList::TemplateMatch>& MatchList::BoardScan(const Board& board) {
    g_scanner.Scan(board);
    return g_scanner.m_matches;
}

const std::vector<MatchList::TemplateMatch>& MatchList::GetMatches() {
    return g_scanner.m_matches;
}
void MatchList::ForgetMatches() {
    g_scanner.m_matches.clear();
}

std::vector<TileColour> MatchList::ColoursOnBoard(const Board& board) {
    std::vector<TileColour> colours;
    for (const Tile* const tile : board.Tiles())
        if (std::find(colours.begin(), colours.end(), tile->Colour()) == colours.end())
            colours.push_back(tile->Colour());
    return colours;
}

} // namespace game
