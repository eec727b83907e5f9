// The floor under the tiles: a check square for each cell, the frame around the board, and where tiles may show.
#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/core/Asset.h"

#include <array>

namespace engine {
class Sprite;
}

namespace game {

// Something that stands on a cell.
class CellPiece {
public:
    engine::Vector2 GetBoardCoord() const { return m_boardCoords; }

protected:
    void Place(engine::RectTransform& rect, int x, int y);
    void Refresh(engine::RectTransform& rect) const;

private:
    engine::Vector2 m_boardCoords{0, 0};
};

// A cell over which stencilled tiles are seen.
class StencilRenderer final : public engine::Component, public CellPiece {
public:
    static void Describe(engine::Describer<StencilRenderer>& type) { type.Base<Component>(); }

    void SetXY(int x, int y) { Place(GetRect(), x, y); }
    void RefreshBoardPosition() { Refresh(GetRect()); }
};

// A cell's part of a frame that runs around cells of any shape, and what lies inside it.
//
// The frame is drawn from pieces that lie on the corner points of the grid, where four cells meet; each cell draws its quarter of
// the four pieces around it. So what one cell shows only depends on its neighbours, and everything meets without a seam.
class EdgingPanel final : public engine::Graphic, public CellPiece {
public:
    static void Describe(engine::Describer<EdgingPanel>& type);

    enum class Surrounding { Top, Left, Right, Bottom, TL, TR, BL, BR };
    using Surroundings = std::array<bool, 8>;

    void SetXY(int x, int y) { Place(GetRect(), x, y); }
    void RefreshBoardPosition() { Refresh(GetRect()); }

    // Whether the cell itself and those around it lie inside the frame.
    void Setup(bool isInside, const Surroundings& surroundings);
    // What lies on the cell, and the same with the floor around it, for corners where no frame has to be seen.
    void SetSprite(engine::Asset<engine::Sprite> sprite, engine::Asset<engine::Sprite> solid);

protected:
    void Build(engine::CanvasMesh& mesh) override;

private:
    bool IsInside(int dx, int dy) const;
    engine::Rect GetQuarter(int right, int below) const;
    bool AddCorner(engine::CanvasMesh& mesh, int right, int below) const;
    void AddFrame(engine::CanvasMesh& mesh, const bool (&cells)[4], int count, int right, int below) const;
    void AddQuarter(engine::CanvasMesh& mesh, const engine::Sprite* piece, int turns, int right, int below) const;

    engine::Asset<engine::Sprite> m_outer; // one cell inside, the lower right one
    engine::Asset<engine::Sprite> m_side;  // the lower two
    engine::Asset<engine::Sprite> m_inner; // all but the lower left one
    engine::Asset<engine::Sprite> m_full;
    engine::Asset<engine::Sprite> m_sprite;
    engine::Asset<engine::Sprite> m_solid;
    bool m_isInside = false;
    Surroundings m_surroundings{};
};

} // namespace game
