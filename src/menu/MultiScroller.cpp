/*
 * Decides at the start of a drag whether it belongs to the list or to the menu. For a sideways
 * drag it switches the list's ScrollView off and passes the start, the moves and the end to a
 * receiver. m_scrollMenu carries that choice through the drag, until its end or the disabling of
 * this component clears it.
 */
#include "menu/MultiScroller.h"

#include "engine/canvas/ScrollView.h"
#include "framework/GeneralHelpers.h"
#include "menu/MenuDragController.h"

#include <cmath>

namespace game {

void MultiScroller::Describe(engine::Describer<MultiScroller>& type) {
    type.Base<InputTarget>().Field<&MultiScroller::m_horizEventTrigger>("m_horizEventTrigger");
}

void MultiScroller::WhenCreated() {
    const auto* const list = GetComponent<engine::ScrollView>();
    // A list that itself scrolls sideways needs those drags, so this component steps aside.
    if (list && list->Scrolls(engine::Axis::Horizontal))
        SetEnabled(false);
}

engine::PointerEvents* MultiScroller::FindReceiver() const {
    return m_horizEventTrigger ? m_horizEventTrigger.Get() : MenuDragController::Instance();
}

// The list stands still while its drag is handed on.
void MultiScroller::ReleaseList() {
    // Only a drag that was handed on switches the list on again, so disabling this component at
    // another time leaves the list as it was.
    if (std::exchange(m_scrollMenu, false))
        GeneralHelpers::Enable(GetComponent<engine::ScrollView>(), true);
}

void MultiScroller::WhenDragBegan(engine::PointerEvent& event) {
    if (m_scrollMenu)
        return; // another finger leads
    const engine::Vector2 way = event.position - event.pressPosition;
    // 30 across and 10 down goes to the menu; 20 and 20 stays with the list.
    m_scrollMenu = m_enableorizontalScroll && std::abs(way.x) > std::abs(way.y);
    if (!m_scrollMenu)
        return;
    GeneralHelpers::Enable(GetComponent<engine::ScrollView>(), false);
    if (engine::PointerEvents* const receiver = FindReceiver())
        receiver->WhenDragBegan(event);
}

void MultiScroller::WhenDragged(engine::PointerEvent& event) {
    if (engine::PointerEvents* const receiver = m_scrollMenu ? FindReceiver() : nullptr)
        receiver->WhenDragged(event);
}

void MultiScroller::WhenDragEnded(engine::PointerEvent& event) {
    if (!m_scrollMenu)
        return;
    ReleaseList();
    if (engine::PointerEvents* const receiver = FindReceiver())
        receiver->WhenDragEnded(event);
}

} // namespace game
