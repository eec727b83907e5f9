/*
 * Converts between board cells, insets in the panel and screen points. Everything goes through the
 * panel's size in cells and the border around the board, so FromScreen and ToScreen undo each
 * other for the same panel.
 */
#include "match3/view/BoardLayout.h"

#include "match3/rules/BoardProperties.h"

namespace game {

using engine::Vector2;

namespace {

Vector2 GetPanelSize() {
    return Vector2(BoardProperties::BoardPanelWidth, BoardProperties::BoardPanelHeight);
}

// From the panel's upper left corner to the board's, in cells.
Vector2 GetBorder() {
    // A panel 10 cells wide around a board of 8 leaves (10 - 8) * 0.5 = 1 cell on the left.
    return (GetPanelSize() - Vector2(BoardProperties::BoardWidth, BoardProperties::BoardHeight)) * 0.5f;
}

} // namespace

Vector2 BoardLayout::GetCellSize() {
    // Without a panel the size is zero, and Place then collapses its rectangle to nothing.
    return BoardTransform ? BoardTransform->GetSize() / GetPanelSize() : Vector2(0, 0);
}

void BoardLayout::Place(engine::RectTransform& rect, Vector2 cell, Vector2 size) {
    const Vector2 cellSize = GetCellSize();
    const Vector2 inset = (cell + GetBorder()) * cellSize;
    rect.SetInsetAndSize(engine::Edge::Left, inset.x, size.x * cellSize.x);
    rect.SetInsetAndSize(engine::Edge::Top, inset.y, size.y * cellSize.y);
}

Vector2 BoardLayout::FromScreen(const engine::RectTransform& panel, Vector2 point) {
    const Vector2 local = panel.InverseTransformPoint({point.x, point.y, 0});
    const engine::Rect area = panel.GetRect();
    // Local y grows upwards but rows count downwards, hence the distance from Top.
    const Vector2 share((local.x - area.x) / area.width, (area.Top() - local.y) / area.height);
    return share * GetPanelSize() - GetBorder();
}

Vector2 BoardLayout::ToScreen(const engine::RectTransform& panel, Vector2 place) {
    const Vector2 share = (place + GetBorder()) / GetPanelSize();
    const engine::Rect area = panel.GetRect();
    return panel.TransformPoint({area.x + share.x * area.width, area.Top() - share.y * area.height, 0});
}

float BoardLayout::GetRowInset(float row) {
    return (row + GetBorder().y) * GetCellSize().y;
}

} // namespace game
