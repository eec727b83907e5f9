// Where the cells of the board lie on the screen. All that shows the board is placed here.
#pragma once
#include "engine/core/RectTransform.h"

namespace game {

// Cells are counted from the upper left; a place may lie between them. The board lies in the middle of a panel of
// BoardProperties::BoardPanelWidth by BoardPanelHeight cells.
struct BoardLayout {
    // The panel. Whatever is placed needs a parent that covers it.
    static inline engine::Ref<engine::RectTransform> BoardTransform;

    static engine::Vector2 GetCellSize();
    // Puts a rectangle on a cell. The size is in cells too and reaches to the right and down.
    static void Place(engine::RectTransform& rect, engine::Vector2 cell, engine::Vector2 size = {1, 1});
    // The place of a point of the screen.
    static engine::Vector2 FromScreen(const engine::RectTransform& panel, engine::Vector2 point);
    static engine::Vector2 ToScreen(const engine::RectTransform& panel, engine::Vector2 place);
    // How far the upper edge of a row lies below the panel's.
    static float GetRowInset(float row);
};

} // namespace game
