// Pointer events for scene data: calls wired to each kind of event on an object.
#pragma once
#include "engine/canvas/InputTarget.h"
#include "engine/data/DesignerEvent.h"

namespace engine {

// Takes the kinds that have calls or listeners, and those that a derived component overrides. An override calls the base's first,
// which runs what is wired.
class PointerEvents : public InputTarget {
public:
    static void Describe(Describer<PointerEvents>& type);

    DesignerEvent<PointerEvent&>& GetEvent(PointerKind kind);
    // Takes all calls and listeners away.
    void Clear();

    bool Takes(PointerKind kind) const override;
    void WhenPointerDown(PointerEvent& event) override { m_down.Raise(event); }
    void WhenPointerUp(PointerEvent& event) override { m_up.Raise(event); }
    void WhenPointerEntered(PointerEvent& event) override { m_enter.Raise(event); }
    void WhenPointerLeft(PointerEvent& event) override { m_exit.Raise(event); }
    void WhenClicked(PointerEvent& event) override { m_click.Raise(event); }
    void WhenDragPrepared(PointerEvent& event) override { m_prepareDrag.Raise(event); }
    void WhenDragBegan(PointerEvent& event) override { m_beginDrag.Raise(event); }
    void WhenDragged(PointerEvent& event) override { m_drag.Raise(event); }
    void WhenDragEnded(PointerEvent& event) override { m_endDrag.Raise(event); }
    void WhenScrolled(PointerEvent& event) override { m_scroll.Raise(event); }
    void WhenSelected(PointerEvent& event) override { m_select.Raise(event); }
    void WhenDeselected(PointerEvent& event) override { m_deselect.Raise(event); }

private:
    DesignerEvent<PointerEvent&> m_down, m_up, m_enter, m_exit, m_click, m_prepareDrag, m_beginDrag, m_drag, m_endDrag, m_scroll,
        m_select, m_deselect;
};

} // namespace engine
