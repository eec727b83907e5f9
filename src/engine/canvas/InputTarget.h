// Base of everything that the player can touch, drag or type into.
//
// An event goes to the object under the pointer if one of its components overrides the call for it, else to the nearest object
// above that has one. All components of that object that override the call get it. Overrides must be public.
#pragma once
#include "engine/canvas/PointerEvent.h"
#include "engine/core/Component.h"
#include "engine/display/InputQueue.h"

namespace engine {

class PointerEvents;

class InputTarget : public Component {
public:
    static void Describe(Describer<InputTarget>& type) { type.Base<Component>(); }

    virtual void WhenPointerDown(PointerEvent&) {}
    virtual void WhenPointerUp(PointerEvent&) {}
    virtual void WhenPointerEntered(PointerEvent&) {} // it, or something below it
    virtual void WhenPointerLeft(PointerEvent&) {}
    // Down and up on the same object. A drag that another object took is no click.
    virtual void WhenClicked(PointerEvent&) {}
    virtual void WhenDragPrepared(PointerEvent&) {} // the finger came down and has not moved yet
    virtual void WhenDragBegan(PointerEvent&) {}
    virtual void WhenDragged(PointerEvent&) {}
    virtual void WhenDragEnded(PointerEvent&) {} // after the click, if there is one
    virtual void WhenScrolled(PointerEvent&) {}
    // The selected object gets what is typed. It was touched last, or selected by code.
    virtual void WhenSelected(PointerEvent&) {}
    virtual void WhenDeselected(PointerEvent&) {}
    virtual void WhenTyped(const std::string& /*text*/) {}
    // True keeps the key from everybody else.
    virtual bool WhenKeyPressed(const KeyInput&) { return false; }

    // Makes the call for that kind of event; for handing events on.
    void Handle(PointerKind kind, PointerEvent& event);
    // Whether events of that kind stop here.
    virtual bool Takes(PointerKind kind) const { return GetType().GetOverrides() >> int(kind) & 1; }

    template <class T>
    static constexpr uint32_t FindOverrides() {
        return IsOverride(&T::WhenPointerDown, PointerKind::Down) | IsOverride(&T::WhenPointerUp, PointerKind::Up) |
               IsOverride(&T::WhenPointerEntered, PointerKind::Enter) | IsOverride(&T::WhenPointerLeft, PointerKind::Exit) |
               IsOverride(&T::WhenClicked, PointerKind::Click) | IsOverride(&T::WhenDragPrepared, PointerKind::PrepareDrag) |
               IsOverride(&T::WhenDragBegan, PointerKind::BeginDrag) | IsOverride(&T::WhenDragged, PointerKind::Drag) |
               IsOverride(&T::WhenDragEnded, PointerKind::EndDrag) | IsOverride(&T::WhenScrolled, PointerKind::Scroll) |
               IsOverride(&T::WhenSelected, PointerKind::Select) | IsOverride(&T::WhenDeselected, PointerKind::Deselect);
    }

private:
    // The type of a member's address names the class that wrote it.
    template <class Writer>
    static constexpr uint32_t IsOverride(void (Writer::*)(PointerEvent&), PointerKind kind) {
        const bool isBase = std::is_same_v<Writer, InputTarget> || std::is_same_v<Writer, PointerEvents>;
        return isBase ? 0 : 1u << int(kind);
    }
};

} // namespace engine
