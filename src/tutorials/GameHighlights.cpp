// What steps in a level light above the dimmer.
#include "match3/play/BoardManager.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/ObjectiveScoringInterface.h"
#include "match3/rules/ObjectiveType.h"
#include "match3/view/BoardLayout.h"
#include "match3/view/BoardRenderer.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/GameAdaptiveContent.h"

#include <algorithm>

namespace game {

namespace {

// The four side neighbours, without diagonals. AddAffected steps from a matched cell to these when
// it looks for pieces that the match reaches.
constexpr TileCoord kSides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

bool Contains(const std::vector<TileCoord>& cells, TileCoord cell) {
    return std::ranges::find(cells, cell) != cells.end();
}

// The cast cuts off the fraction, so a piece drawn at (3.7, 2.2) counts as lying in cell (3, 2).
TileCoord GetCell(engine::Vector2 place) {
    return {int(place.x), int(place.y)};
}

} // namespace

BoardRenderer* GameAdaptiveContent::GetBoardRenderer() const {
    const engine::Ref<BoardView> view = m_boardManager ? m_boardManager->GetBoardView() : nullptr;
    return view ? view->GetComponent<BoardRenderer>() : nullptr;
}

// Only the campaign's levels have one.
const Match3Objective* GameAdaptiveContent::GetObjective() const {
    const engine::Ref<ScoringInterface> scoring = m_boardManager ? m_boardManager->GetScoringInterface() : nullptr;
    // A dynamic_cast of a null pointer gives null, so a missing scoring and a scoring of another
    // kind both end as "no objective" here.
    const auto* const campaign = dynamic_cast<const ObjectiveScoringInterface*>(scoring.Get());
    const engine::Ref<Match3ObjectiveSet> objectives = campaign ? campaign->GetObjectiveSet() : nullptr;
    return objectives ? objectives->GetObjective() : nullptr;
}

// The pairs come out in the order of m_variables, and kinds other than the two below add nothing.
// Without an objective the list is empty even if variables were asked for, so callers can't count
// on finding a name in it.
FtueAdaptiveContent::Variables GameAdaptiveContent::GetVariables() const {
    Variables variables;
    const Match3Objective* const objective = m_variables.empty() ? nullptr : GetObjective();
    if (!objective)
        return variables;
    for (const FtueVariableType kind : m_variables) {
        if (kind == FtueVariableType::ObjectivesRemaining)
            variables.emplace_back("COUNT", std::to_string(objective->GetLeftToDo()));
        else if (kind == FtueVariableType::ObjectiveImage)
            variables.emplace_back("OBJECTIVE", objective->ObjectiveType->m_spriteTerm);
    }
    return variables;
}

// Goes through the board row by row and keeps the cells that pass the test. The test runs just for
// coordinates within Width and Height and just when there is a board manager, so the lambdas
// passed in may use m_boardManager without a check of their own.
template <class Test>
GameAdaptiveContent::Cells GameAdaptiveContent::FindCells(Test&& test) const {
    Cells cells;
    if (!m_boardManager)
        return cells;
    const Board& board = m_boardManager->GetBoard();
    for (int y = 0; y < board.Height(); ++y)
        for (int x = 0; x < board.Width(); ++x)
            if (test(TileCoord{x, y}, *board.Tiles().SafeGet(x, y)))
                cells.push_back({x, y});
    return cells;
}

// Works from what is drawn, not from the board: it goes through the active renderers and lights
// those whose cell is in the list. Cells off the board or with nothing drawn in them therefore do
// no harm, and neither do duplicates, since the list is only asked whether it contains a cell.
void GameAdaptiveContent::HighlightCells(const Cells& cells, bool withUncover) {
    const BoardRenderer* const view = GetBoardRenderer();
    if (!view)
        return;
    for (const engine::Ref<TileRenderer>& tile : view->GetActiveRenderTiles()) {
        const TileType type = tile->GetProperties().m_tileType;
        // A large piece is looked up by the single coordinate of its renderer, so that cell has to
        // be in the list for the piece to light up, whatever other cells it covers.
        const bool isUncover = type == TileType::Uncover || type == TileType::Uncover2x2 || type == TileType::Uncover3x3;
        if (Contains(cells, GetCell(tile->GetBoardCoord())) && (withUncover || !isUncover))
            LightAll(&tile->GetObject());
    }
    for (const engine::Ref<EdgingPanel>& check : view->GetActiveChecks())
        if (Contains(cells, GetCell(check->GetBoardCoord())))
            Light(check.Get());
}

// Leaves out a match that the other tile of the swap forms back at the start cell;
// HighlightAllTileAction includes it.
void GameAdaptiveContent::HighlightEndTileAction(bool showAffectedTiles) {
    HighlightMove(false, showAffectedTiles);
}

void GameAdaptiveContent::HighlightAllTileAction(bool showAffectedTiles) {
    HighlightMove(true, showAffectedTiles);
}

// Tries the move, gathers the cells it would match, widens them to a rectangle, adds what the
// match affects and lights the result. Without a start tile nothing happens; without an end tile
// the start cell alone is framed and lit.
void GameAdaptiveContent::HighlightMove(bool withStart, bool showAffectedTiles) {
    Tile* const start = m_boardManager ? m_boardManager->GetTile(m_start.X, m_start.Y) : nullptr;
    Tile* const end = m_boardManager ? m_boardManager->GetTile(m_end.X, m_end.Y) : nullptr;
    if (!start)
        return;
    // Starting with one cell also keeps the list from being empty in FrameCells, where minmax
    // needs at least one element.
    Cells cells{m_start};
    if (end) {
        // Both AddMatch calls have to stay within the lifetime of this object, because they scan
        // the board as the swap leaves it.
        const SimulatedSwap swap(*start, *end);
        cells.push_back(m_end);
        AddMatch(cells, m_end);
        if (withStart)
            AddMatch(cells, m_start);
    }
    FrameCells(cells);
    // Has to follow FrameCells, which rebuilds the list from its extremes: affected cells added
    // earlier would stretch the frame. It also means that AddAffected starts from the cells of the
    // whole rectangle.
    if (showAffectedTiles)
        AddAffected(cells);
    HighlightCells(cells, showAffectedTiles);
}

// The whole rectangle is lit, so that the move is seen with what lies around it.
void GameAdaptiveContent::FrameCells(Cells& cells) const {
    // The extremes are taken as copies, so they outlive the clear below. For (2, 4), (3, 4), (4,
    // 4) and (4, 3) the corners become (2, 3) and (4, 4), and the list is refilled with the six
    // cells between them.
    const auto [left, right] = std::ranges::minmax(cells, {}, &TileCoord::X);
    const auto [top, bottom] = std::ranges::minmax(cells, {}, &TileCoord::Y);
    const TileCoord first{left.X, top.Y}, last{right.X, bottom.Y};
    cells.clear();
    for (int y = first.Y; y <= last.Y; ++y)
        for (int x = first.X; x <= last.X; ++x)
            cells.push_back({x, y});
    FtueHelper* const helper = GetHelper();
    // The list is complete by now, so the caller can light the cells even when no frame can be
    // drawn.
    if (!helper || !BoardLayout::BoardTransform)
        return;
    const engine::RectTransform& panel = *BoardLayout::BoardTransform;
    // Takes a board position to the screen and from there into the panel's own space, in which the
    // frame is given.
    const auto getPlace = [&panel](int x, int y) {
        return engine::Vector2(panel.InverseTransformPoint({BoardLayout::ToScreen(panel, {float(x), float(y)}), 0}));
    };
    // A coordinate names the near corner of a cell, so the far edge lies one further: columns 2 to
    // 4 need a frame from 2 to 5.
    helper->ShowFrame(panel, getPlace(first.X, first.Y), getPlace(last.X + 1, last.Y + 1));
}

// The lines of three and more through the cell, else the squares that it completes.
void GameAdaptiveContent::AddMatch(Cells& cells, TileCoord cell) const {
    const Board& board = m_boardManager->GetBoard();
    // Dereferenced without a check, so the cell must be on the board. HighlightMove sees to that
    // by asking for the tiles at both cells first.
    const Tile& tile = *board.Tiles().SafeGet(cell.X, cell.Y);
    if (!tile.Properties())
        return;
    int longest = 0;
    // One direction for each axis is enough, as the scan counts both behind and ahead of the tile.
    // With behind 1, ahead 2, a step of (1, 0) and the cell at column 4, columns 3 to 6 are added.
    for (const InputMoveType direction : {InputMoveType::Down, InputMoveType::Right}) {
        const LineScanResult line = MatchRules::ScanLine(board, tile, direction);
        if (line.GetLength() < 3)
            continue;
        longest = std::max(longest, line.GetLength());
        // Starting from (0, 0), the neighbour's coordinates are themselves the offset from one
        // cell to the next.
        const TileCoord step = MatchRules::GetX2Y2(0, 0, direction);
        for (int i = -line.behind; i <= line.ahead; ++i)
            cells.push_back({cell.X + i * step.X, cell.Y + i * step.Y});
    }
    // A line of four or more settles the match. After a line of exactly three, or none, the
    // squares are still looked at.
    if (longest > 3)
        return;
    // The cell can be a corner of four different 2x2 squares. For cell (4, 4) and corner (1, -1)
    // the other three are (5, 4), (4, 3) and (5, 3).
    for (const TileCoord corner : {TileCoord{1, 1}, TileCoord{1, -1}, TileCoord{-1, 1}, TileCoord{-1, -1}}) {
        const TileCoord others[] = {
            {cell.X + corner.X, cell.Y}, {cell.X, cell.Y + corner.Y}, {cell.X + corner.X, cell.Y + corner.Y}};
        // A match code of zero never makes a square; without this test, neighbours that all have
        // zero would count as equal. Cells beyond the edge come back as null and fail too.
        const bool isSquare = tile.GetMatchCode() && std::ranges::all_of(others, [&](TileCoord other) {
                                  const Tile* const piece = board.Tiles().SafeGet(other.X, other.Y);
                                  return piece && piece->GetMatchCode() == tile.GetMatchCode();
                              });
        if (isSquare)
            cells.insert(cells.end(), std::begin(others), std::end(others));
    }
}

// What matches beside it set free, and what lies below.
void GameAdaptiveContent::AddAffected(Cells& cells) const {
    const Match3Objective* const objective = GetObjective();
    const std::string id = objective ? objective->ObjectiveType->m_idString : "";
    if (id != "HC" && id != "UN" && id != "YY")
        return;
    Board& board = m_boardManager->GetBoard();
    // A copy, because cells grows below. Reading the growing list instead would let added cells
    // count as matched and spread the light further, and appending while looping over it would
    // invalidate the iterators.
    const Cells matched = cells;
    for (const Tile& piece : board.UncoverTiles()) {
        if (id != "UN" || !piece.Properties())
            continue;
        Cells covered;
        // Shape values 0, 1 and 2 give sides of 1, 2 and 3. A piece of side 2 at (3, 5) covers (3,
        // 5), (4, 5), (3, 6) and (4, 6).
        const int size = int(piece.Properties()->m_shape) + 1;
        for (int i = 0; i < size * size; ++i)
            covered.push_back({piece.X() + i % size, piece.Y() + i / size});
        // One matched cell under the piece is enough to add its whole area. The predicate searches
        // cells anew for each element, so appending to the same vector in between is fine.
        if (std::ranges::any_of(covered, [&](TileCoord cell) { return Contains(matched, cell); }))
            std::ranges::copy_if(covered, std::back_inserter(cells), [&](TileCoord cell) { return !Contains(cells, cell); });
    }
    // Each id has its own target beside the match: UN looks for cages in the foreground layer, HC
    // for cages among the tiles, and YY for yin-yang pieces among the tiles.
    const Match3BoardLayer layer = id == "UN" ? Match3BoardLayer::Foreground : Match3BoardLayer::Tiles;
    const TileType wanted = id == "YY" ? TileType::YinYang : TileType::Cage;
    for (const TileCoord cell : matched)
        for (const TileCoord side : kSides) {
            const TileCoord beside{cell.X + side.X, cell.Y + side.Y};
            const Tile* const tile = board.SafeGetTileOnLayer(beside.X, beside.Y, layer);
            if (tile && tile->Type() == wanted)
                cells.push_back(beside);
        }
}

void GameAdaptiveContent::HighlightBombAffectAreas() {
    const Tile* const bomb = m_boardManager ? m_boardManager->GetTile(m_start.X, m_start.Y) : nullptr;
    if (!bomb)
        return;
    const TileType type = bomb->Type();
    HighlightCells(FindCells([&](TileCoord cell, const Tile&) {
                       const int dx = std::abs(cell.X - m_start.X), dy = std::abs(cell.Y - m_start.Y);
                       // The bomb's own cell is lit for every type. A square bomb at (4, 4) adds
                       // columns 3 to 5 of rows 3 to 5, and a line bomb its column or row. At the
                       // edge the area is simply smaller, as FindCells offers no cells beyond it.
                       return (dx == 0 && dy == 0) || (type == TileType::SquareBomb && dx <= 1 && dy <= 1) ||
                              (type == TileType::VerticalLineBomb && dx == 0) ||
                              (type == TileType::HorizontalLineBomb && dy == 0);
                   }),
                   false);
}

void GameAdaptiveContent::HighlightColumn(int column) {
    HighlightCells(FindCells([column](TileCoord cell, const Tile&) { return cell.X == column; }), false);
}

void GameAdaptiveContent::HighlightRow(int row) {
    HighlightCells(FindCells([row](TileCoord cell, const Tile&) { return cell.Y == row; }), false);
}

void GameAdaptiveContent::HighlightAllTiles() {
    HighlightCells(FindCells([](TileCoord, const Tile&) { return true; }), false);
}

void GameAdaptiveContent::HighlightTileType(TileType type) {
    // These two types are looked up in the background layer; searching the tiles above them would
    // find whatever piece covers the cell.
    const bool liesBelow = type == TileType::Carpet || type == TileType::YinYangTrack;
    HighlightCells(FindCells([&](TileCoord cell, const Tile& tile) {
                       const Tile* const under = m_boardManager->GetBoard().BackgroundTiles().SafeGet(cell.X, cell.Y);
                       return (liesBelow ? under->Type() : tile.Type()) == type;
                   }),
                   false);
}

// Picks renderers directly instead of going through cells, so other things in the same cell stay
// dimmed, and so does a piece of this colour whose type is not the plain Tile.
void GameAdaptiveContent::HighlightTiles(TileColour colour) {
    if (const BoardRenderer* const view = GetBoardRenderer())
        for (const engine::Ref<TileRenderer>& tile : view->GetActiveRenderTiles())
            if (tile->GetProperties().m_tileType == TileType::Tile && tile->GetTileColour() == colour)
                LightAll(&tile->GetObject());
}

void GameAdaptiveContent::HighlightObjectives() {
    const Match3Objective* const objective = GetObjective();
    const BoardRenderer* const view = GetBoardRenderer();
    if (!objective || !view)
        return;
    Cells cells;
    for (const engine::Ref<TileRenderer>& tile : view->GetActiveRenderTiles())
        if (objective->ObjectiveType->IsSuitable(tile->GetCountedPiece(false)))
            cells.push_back(GetCell(tile->GetBoardCoord()));
    // Uncover pieces are included, because the pieces to be collected may be just those.
    HighlightCells(cells, true);
    FtueHelper* const helper = GetHelper();
    if (!helper || !BoardLayout::BoardTransform || cells.empty())
        return;
    // Averages the centres of the cells, hence the half added to each coordinate: (2, 3) and (4,
    // 3) give (3.5, 3.5). A cell listed twice weighs double. The check for an empty list above
    // keeps the division from being by zero.
    engine::Vector2 middle(0, 0);
    for (const TileCoord cell : cells)
        middle += engine::Vector2(float(cell.X) + 0.5f, float(cell.Y) + 0.5f) / float(cells.size());
    helper->LookAt(BoardLayout::ToScreen(*BoardLayout::BoardTransform, middle));
}

void GameAdaptiveContent::HighlightObjective(bool showArrow) {
    constexpr float kFromLowerLeft = -257;
    // The objective serves only as a test that the level has one; the panel itself is found
    // through the component in the scene.
    const auto* const objectives = GetObjective() ? engine::FindComponentOfType<Match3ObjectiveSet>() : nullptr;
    engine::SceneObject* const panel = objectives ? objectives->GetRootObject().Get() : nullptr;
    LightAll(panel);
    if (FtueHelper* const helper = GetHelper(); helper && panel && panel->FindRect() && showArrow)
        helper->ShowPointingArrow(*panel->FindRect(), kFromLowerLeft, false);
}

void GameAdaptiveContent::HighlightMovesRemaining(bool showArrow) {
    constexpr float kFromLowerRight = 257;
    // The counter comes from the board manager, so unlike HighlightObjective this doesn't depend
    // on the level having an objective.
    const engine::Ref<Match3MovesCounter> counter = m_boardManager ? m_boardManager->GetMovesCounter() : nullptr;
    engine::SceneObject* const panel = counter ? counter->GetRootObject().Get() : nullptr;
    LightAll(panel);
    if (FtueHelper* const helper = GetHelper(); helper && panel && panel->FindRect() && showArrow)
        helper->ShowPointingArrow(*panel->FindRect(), kFromLowerRight, true);
}

} // namespace game
