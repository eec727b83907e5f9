// Turns what fingers do on the board's panel into moves and taps on cells. The rules are asked through BoardInput.
#pragma once
#include "engine/canvas/PointerEvents.h"

#include <unordered_map>

namespace game {

// A drag gives one move, as soon as it is clear where it goes. A finger that drags taps nothing.
class BoardRectTransformInput final : public engine::PointerEvents {
public:
    static void Describe(engine::Describer<BoardRectTransformInput>& type);

    void WhenPointerDown(engine::PointerEvent& event) override;
    void WhenClicked(engine::PointerEvent& event) override;
    void WhenDragBegan(engine::PointerEvent& event) override;
    void WhenDragged(engine::PointerEvent& event) override;
    void WhenDragEnded(engine::PointerEvent& event) override;
    void WhenDisabled() override { m_dragging = m_doubleTapValid = false; }

private:
    struct Cell {
        int x, y;
    };

    engine::Vector2 ScalePoint(engine::Vector2 screenPosition) const;
    bool CheckForGoodDrag(engine::Vector2 start, engine::Vector2 point) const;
    bool IsHeldBack(Cell from, Cell to, engine::Vector2 point) const;
    bool CheckForGoodClick(engine::Vector2 point, int pointer);
    bool IsDoubleTap(Cell cell, engine::Vector2 point, int pointer) const;
    engine::Routine DoubleTapValidator();

    float m_doubleTapTime = 0.5f;
    float m_doubleTapTileDistance = 0.5f; // for pieces of several cells; all distances are in cells
    float m_minDrag = 0.5f;
    float m_distanceInForHorizontal = 0.5f; // into the next cell, before a straight move is sure where a diagonal one is possible
    engine::Ref<engine::RectTransform> m_boardTransform; // the own one unless set

    bool m_dragging = false;
    bool m_swappedThisDrag = false;
    int m_singlePointerId = 0; // others may not drag meanwhile
    std::unordered_map<int, engine::Vector2> m_dragStarts;
    bool m_doubleTapValid = false;
    engine::Vector2 m_firstTap{0, 0};
    int m_tapPointerId = 0;
};

} // namespace game
