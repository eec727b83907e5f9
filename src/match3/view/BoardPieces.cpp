/*
 * Places pieces on cells and draws the edging around an area of cells. EdgingPanel draws one cell
 * at a time: Build visits its four corners, and AddCorner looks at the cells that meet at each to
 * choose either a quarter of the solid sprite or a turned quarter of a frame piece. Neighbouring
 * panels complete each other's pieces, so their surroundings must agree.
 */
#include "match3/view/BoardPieces.h"

#include "engine/display/Sprite.h"
#include "match3/view/BoardLayout.h"

namespace game {

using engine::Rect;
using engine::Vector2;

void CellPiece::Place(engine::RectTransform& rect, int x, int y) {
    m_boardCoords = {x, y};
    Refresh(rect);
}

// Works out the rectangle again from the stored cell, for when the panel's size has changed.
void CellPiece::Refresh(engine::RectTransform& rect) const {
    BoardLayout::Place(rect, m_boardCoords);
}

void EdgingPanel::Describe(engine::Describer<EdgingPanel>& type) {
    type.Base<Graphic>()
        .Field<&EdgingPanel::m_outer>("m_outer")
        .Field<&EdgingPanel::m_side>("m_side")
        .Field<&EdgingPanel::m_inner>("m_inner")
        .Field<&EdgingPanel::m_full>("m_full");
}

void EdgingPanel::Setup(bool isInside, const Surroundings& surroundings) {
    m_isInside = isInside;
    m_surroundings = surroundings;
    MarkChanged();
}

void EdgingPanel::SetSprite(engine::Asset<engine::Sprite> sprite, engine::Asset<engine::Sprite> solid) {
    m_sprite = std::move(sprite);
    m_solid = std::move(solid);
    MarkChanged();
}

bool EdgingPanel::IsInside(int dx, int dy) const {
    using enum Surrounding;
    // Rows run from dy = -1, above, to dy = 1, below. The middle entry only fills the table, since
    // the cell itself is answered by m_isInside.
    constexpr Surrounding kPlaces[3][3] = {{TL, Top, TR}, {Left, Top, Right}, {BL, Bottom, BR}};
    return dx == 0 && dy == 0 ? m_isInside : m_surroundings[size_t(kPlaces[dy + 1][dx + 1])];
}

void EdgingPanel::Build(engine::CanvasMesh& mesh) {
    int solid = 0;
    for (int corner = 0; corner < 4; ++corner)
        solid += AddCorner(mesh, corner % 2, corner / 2);
    const Rect rect = GetRect().GetRect();
    // Only four solid quarters in an opaque colour let the mesh treat the whole cell as covered.
    if (solid == 4 && GetColour().a >= 1)
        mesh.SetSolid(rect);
    // The solid quarters already fill the cell, so the sprite is added only where at least one
    // corner is not solid.
    if (solid == 4 || !m_sprite)
        return;
    // The trim is measured in the sprite's own size. For a sprite 100 wide on a cell 50 wide the
    // scale is 0.5, so a trim starting at 10 starts 5 into the cell.
    const Vector2 scale = Vector2(rect.width, rect.height) / m_sprite->size;
    const Rect& trim = m_sprite->trim;
    mesh.Begin(m_sprite->texture.Get());
    mesh.AddQuad({rect.x + trim.x * scale.x, rect.y + trim.y * scale.y, trim.width * scale.x, trim.height * scale.y},
                 m_sprite->uv, engine::PackColour(GetColour()));
}

Rect EdgingPanel::GetQuarter(int right, int below) const {
    const Rect rect = GetRect().GetRect();
    const float width = rect.width / 2, height = rect.height / 2;
    return {right ? rect.x + width : rect.x, below ? rect.y : rect.y + height, width, height};
}

// The four cells that meet there, clockwise from the upper left one, say which piece it is and how often it is turned. True when
// nothing shows through.
bool EdgingPanel::AddCorner(engine::CanvasMesh& mesh, int right, int below) const {
    // This cell is one of the four: at the upper left corner it is cells[2], at the upper right
    // one cells[3].
    const bool cells[4] = {IsInside(right - 1, below - 1), IsInside(right, below - 1), IsInside(right, below),
                           IsInside(right - 1, below)};
    const int count = cells[0] + cells[1] + cells[2] + cells[3];
    if (count == 0)
        return false;
    const bool isRound = count == 1 || (count == 2 && cells[0] == cells[2]); // the frame reaches into the cell
    // An inside cell with a straight edge or an inner corner stays solid here; the frame for that
    // corner is then drawn by the outside cells that share it.
    if (!m_isInside || !m_solid || isRound) {
        AddFrame(mesh, cells, count, right, below);
        return false;
    }
    const Rect& uv = m_solid->uv;
    const float width = uv.width / 2, height = uv.height / 2;
    mesh.Begin(m_solid->texture.Get());
    mesh.AddQuad(GetQuarter(right, below), {right ? uv.x + width : uv.x, below ? uv.y : uv.y + height, width, height},
                 engine::PackColour(GetColour()));
    return true;
}

void EdgingPanel::AddFrame(engine::CanvasMesh& mesh, const bool (&cells)[4], int count, int right, int below) const {
    if (count == 4)
        return AddQuarter(mesh, m_full.Get(), 0, right, below);
    // Each of the two gets its own outer piece. With cells[0] and cells[2] set, these are turned
    // twice and not at all, just as the loop below would turn them for a single cell.
    if (count == 2 && cells[0] == cells[2]) { // two that only touch
        AddQuarter(mesh, m_outer.Get(), cells[0] ? 2 : 1, right, below);
        return AddQuarter(mesh, m_outer.Get(), cells[0] ? 0 : 3, right, below);
    }
    for (int turns = 0; turns < 4; ++turns) {
        // Reads the cells as if the piece were not turned. If only cells[3] is inside, isAt(2)
        // first holds at turns = 1, so the outer piece is turned once.
        const auto isAt = [&](int place) { return cells[(place + turns) % 4]; };
        if (count == 1 && isAt(2))
            return AddQuarter(mesh, m_outer.Get(), turns, right, below);
        if (count == 2 && isAt(2) && isAt(3))
            return AddQuarter(mesh, m_side.Get(), turns, right, below);
        if (count == 3 && !isAt(3))
            return AddQuarter(mesh, m_inner.Get(), turns, right, below);
    }
}

// The part of the piece that lies on this cell. The piece is as large as a cell and turned clockwise about the corner point.
void EdgingPanel::AddQuarter(engine::CanvasMesh& mesh, const engine::Sprite* piece, int turns, int right, int below) const {
    if (!piece)
        return;
    const Rect rect = GetRect().GetRect();
    const Rect quarter = GetQuarter(right, below);
    // The piece is centred on this corner, so the cell covers just one quarter of it.
    const Vector2 point(right ? rect.Right() : rect.x, below ? rect.y : rect.Top());
    engine::CanvasVertex corners[4];
    for (int i = 0; i < 4; ++i) {
        const Vector2 place(i < 2 ? quarter.x : quarter.Right(), i == 1 || i == 2 ? quarter.Top() : quarter.y);
        Vector2 onPiece = (place - point) / Vector2(rect.width, rect.height);
        // Turning the sampling place anticlockwise turns the picture clockwise. At the upper left
        // corner the cell's middle is (0.5, -0.5), the piece's lower right; one turn makes it
        // (0.5, 0.5), its upper right.
        for (int turn = 0; turn < turns; ++turn)
            onPiece = {-onPiece.y, onPiece.x};
        const Vector2 uv = onPiece + Vector2(0.5f, 0.5f);
        corners[i] = {.position = {place.x, place.y, 0},
                      .uv = {piece->uv.x + uv.x * piece->uv.width, piece->uv.y + uv.y * piece->uv.height},
                      .colour = engine::PackColour(GetColour())};
    }
    mesh.Begin(piece->texture.Get());
    mesh.AddQuad(corners);
}

} // namespace game
