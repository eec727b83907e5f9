/*
 * Pointer events come in at screen positions, are turned into cell units, and leave through
 * BoardInput as swaps, clicks or double clicks. A press stores where the pointer came down; each
 * later step of the drag is measured against that start until CheckForGoodDrag accepts one, and
 * the rest of the drag is then ignored. One pointer owns the drag at a time, and no tap counts
 * while it lasts. A tap on the board opens a short window in which a second one by the same
 * pointer can make a double tap.
 */
#include "match3/view/BoardRectTransformInput.h"

#include "match3/play/BoardInput.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/BoardLayout.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace game {

using engine::PointerEvent;
using engine::Vector2;

namespace {

bool IsOnBoard(int x, int y) {
    return x >= 0 && y >= 0 && x < BoardProperties::BoardWidth && y < BoardProperties::BoardHeight;
}

// Without a listener for the check, every diagonal passes here.
bool IsDiagonalAllowed(int x1, int y1, int x2, int y2) {
    return !BoardInput::PotentialDiagonalCheck || BoardInput::PotentialDiagonalCheck(x1, y1, x2, y2);
}

} // namespace

// Only the settings are registered; the state of a running gesture is not.
void BoardRectTransformInput::Describe(engine::Describer<BoardRectTransformInput>& type) {
    type.Base<PointerEvents>()
        .Field<&BoardRectTransformInput::m_doubleTapTime>("m_doubleTapTime")
        .Field<&BoardRectTransformInput::m_doubleTapTileDistance>("m_doubleTapTileDistance")
        .Field<&BoardRectTransformInput::m_minDrag>("m_minDrag")
        .Field<&BoardRectTransformInput::m_distanceInForHorizontal>("m_distanceInForHorizontal")
        .Field<&BoardRectTransformInput::m_boardTransform>("m_boardTransform");
}

// The result is in cells, so its floor is the cell: x = 2.7 lies in column 2.
Vector2 BoardRectTransformInput::ScalePoint(Vector2 screenPosition) const {
    return BoardLayout::FromScreen(m_boardTransform ? *m_boardTransform : GetRect(), screenPosition);
}

void BoardRectTransformInput::WhenPointerDown(PointerEvent& event) {
    PointerEvents::WhenPointerDown(event);
    // Taken at the press, so that a drag is measured from where the finger came down and not from
    // where the drag was noticed.
    m_dragStarts[event.pointer] = ScalePoint(event.position);
}

void BoardRectTransformInput::WhenDragBegan(PointerEvent& event) {
    PointerEvents::WhenDragBegan(event);
    // A second finger must neither take over the drag nor clear m_swappedThisDrag, or one gesture
    // could give two moves.
    if (m_dragging)
        return;
    m_dragging = true;
    m_swappedThisDrag = false;
    m_singlePointerId = event.pointer;
}

void BoardRectTransformInput::WhenDragged(PointerEvent& event) {
    PointerEvents::WhenDragged(event);
    // Asked again at each step until it answers true, which then blocks it for the rest of this
    // drag.
    if (m_dragging && event.pointer == m_singlePointerId && !m_swappedThisDrag)
        m_swappedThisDrag = CheckForGoodDrag(m_dragStarts[event.pointer], ScalePoint(event.position));
}

void BoardRectTransformInput::WhenDragEnded(PointerEvent& event) {
    PointerEvents::WhenDragEnded(event);
    if (event.pointer == m_singlePointerId)
        m_dragging = false;
}

// The click comes before the end of the drag.
void BoardRectTransformInput::WhenClicked(PointerEvent& event) {
    PointerEvents::WhenClicked(event);
    // m_dragging still stands when the owner lifts its finger, so its release is no tap. The
    // event's own flag covers a second finger whose drag was ignored above.
    if (!m_dragging && !event.isDragging)
        CheckForGoodClick(ScalePoint(event.position), event.pointer);
}

// True when the gesture has made its move.
bool BoardRectTransformInput::CheckForGoodDrag(Vector2 start, Vector2 point) const {
    const Cell from{int(std::floor(start.x)), int(std::floor(start.y))};
    const Cell under{int(std::floor(point.x)), int(std::floor(point.y))};
    if (!IsOnBoard(from.x, from.y) || (under.x == from.x && under.y == from.y))
        return false;
    const Vector2 way = glm::abs(point - start);
    // A fast finger may already be several cells away; the clamp makes that a move to the
    // neighbour: from column 2 with the finger over column 5, the target is column 3.
    const Cell to{std::clamp(under.x, from.x - 1, from.x + 1), std::clamp(under.y, from.y - 1, from.y + 1)};
    const bool isAcross = way.x > way.y;
    if (isAcross ? to.x < 0 || to.x >= BoardProperties::BoardWidth || to.x == from.x || way.x <= m_minDrag
                 : to.y < 0 || to.y >= BoardProperties::BoardHeight || to.y == from.y || way.y <= m_minDrag)
        return false;
    // This comes before the test for holding back, so it can be called several times in one drag
    // with the same cells.
    BoardInput::PotentialSwapCheck(from.x, from.y, to.x, to.y); // who listens may want to know; the rules judge the move itself
    const bool isDiagonal = BoardProperties::AllowDiagonalMatches && IsDiagonalAllowed(from.x, from.y, to.x, to.y);
    if (BoardProperties::AllowDiagonalMatches && IsHeldBack(from, to, point))
        return false;
    // A diagonal that is not allowed is straightened along the longer way: from (2, 3) towards (3,
    // 4), mostly across, it becomes (3, 3).
    const Cell target = isDiagonal ? to : isAcross ? Cell{to.x, from.y} : Cell{from.x, to.y};
    BoardInput::OnScaledEndDrag.Raise(from.x, from.y, target.x, target.y);
    return true;
}

// A straight move waits while the finger could still turn into a diagonal one.
bool BoardRectTransformInput::IsHeldBack(Cell from, Cell to, Vector2 point) const {
    if (to.x != from.x && to.y != from.y)
        return false;
    const bool isAcross = to.x != from.x;
    const bool nearDiagonal =
        isAcross ? IsDiagonalAllowed(from.x, from.y, to.x, to.y + 1) || IsDiagonalAllowed(from.x, from.y, to.x, to.y - 1)
                 : IsDiagonalAllowed(from.x, from.y, to.x + 1, to.y) || IsDiagonalAllowed(from.x, from.y, to.x - 1, to.y);
    // How deep the finger is in the next cell, counted from the edge it came in by. Going right
    // into column 3, x = 3.2 is 0.2 deep and waits at a limit of 0.5; going left into column 1, x
    // = 1.3 is 1 - 0.3 = 0.7 deep and goes ahead.
    const float place = isAcross ? point.x - float(to.x) : point.y - float(to.y);
    const bool isForward = isAcross ? to.x > from.x : to.y > from.y;
    return nearDiagonal && (isForward ? place : 1 - place) < m_distanceInForHorizontal;
}

bool BoardRectTransformInput::CheckForGoodClick(Vector2 point, int pointer) {
    const Cell cell{int(std::floor(point.x)), int(std::floor(point.y))};
    if (!IsOnBoard(cell.x, cell.y))
        return false;
    if (IsDoubleTap(cell, point, pointer)) {
        // Closed first, so that a third quick tap counts as a first one again. If nobody listens
        // for double clicks, the tap goes on below as a plain click.
        m_doubleTapValid = false;
        if (BoardInput::OnScaledDoubleClick.HasListeners()) {
            BoardInput::OnScaledDoubleClick.Raise(cell.x, cell.y);
            return true;
        }
    }
    // Raised at once, without waiting for a second tap, so a double click has a plain click before
    // it.
    BoardInput::OnScaledClick.Raise(cell.x, cell.y);
    m_firstTap = point;
    m_tapPointerId = pointer;
    StartRoutine(DoubleTapValidator());
    return true;
}

bool BoardRectTransformInput::IsDoubleTap(Cell cell, Vector2 point, int pointer) const {
    if (!m_doubleTapValid || pointer != m_tapPointerId)
        return false;
    // A linked piece covers several cells, so nearness counts instead of the cell: taps at x = 2.9
    // and 3.1 in the same row are 0.2 apart and make a double tap here, but not below, where both
    // must be in one cell.
    if (BoardInput::LinkedTileCheck(cell.x, cell.y))
        return glm::distance(m_firstTap, point) < m_doubleTapTileDistance;
    return glm::floor(m_firstTap) == Vector2(cell.x, cell.y);
}

engine::Routine BoardRectTransformInput::DoubleTapValidator() {
    m_doubleTapValid = true;
    co_yield engine::Seconds(m_doubleTapTime);
    m_doubleTapValid = false;
}

} // namespace game
