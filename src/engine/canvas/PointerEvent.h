// What a finger or the mouse does to the UI.
#pragma once
#include "engine/core/Maths.h"
#include "engine/core/Object.h"

namespace engine {

class RayCaster;
class SceneObject;

enum class PointerKind : uint8_t {
    Down,
    Up,
    Enter,
    Exit,
    Click,
    PrepareDrag,
    BeginDrag,
    Drag,
    EndDrag,
    Scroll,
    Select,
    Deselect
};

// Something under a pointer.
struct PointerHit {
    Ref<SceneObject> object;
    Ref<RayCaster> caster; // that found it; it knows the camera
    float distance = 0;    // from the camera; 0 on canvases that cover the screen
};

// Positions are pixels with 0,0 at the lower left of the screen.
struct PointerEvent {
    int pointer = 0; // the first finger and the mouse are 0
    Vector2 position{0, 0};
    Vector2 delta{0, 0}; // since the pointer's last event; at the end of a drag, its last step
    Vector2 pressPosition{0, 0};
    Vector2 scroll{0, 0}; // notches of the wheel
    int clickCount = 0;   // 2 for the second click of a double click
    bool isDragging = false;
    PointerHit hit;      // what lies under it now
    PointerHit pressHit; // what it went down on
};

} // namespace engine
