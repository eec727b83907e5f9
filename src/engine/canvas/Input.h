// What the player does right now, for code that asks. Components that are touched derive from InputTarget.
#pragma once
#include "engine/canvas/PointerEvent.h"
#include "engine/display/InputQueue.h"

#include <vector>

namespace engine {

struct Input {
    // The first finger, or the mouse, went down. It reads true in one update and in the next fixed step, whichever frame that is.
    static bool WasPressed();
    static bool IsHeld();
    static int GetTouchCount();
    // Of the first finger or the mouse, in pixels.
    static Vector2 GetPosition();
    // In this frame. Keys that an input field took are not seen.
    static bool WasKeyPressed(Key key);

    // What takes pointers at that place of the screen, from front to back. Valid until the next call.
    static const std::vector<PointerHit>& FindUnder(Vector2 position);

    // The object that gets what is typed, or none.
    static SceneObject* GetSelected();
    static void Select(SceneObject* object);

    // The nearest object, from this one upwards, that takes events of that kind; or none.
    static SceneObject* FindTarget(SceneObject* object, PointerKind kind);
    // Hands an event to all components of the object that take its kind.
    static void Send(SceneObject* object, PointerKind kind, PointerEvent& event);

    // The engine's part: works off what waits in the queue.
    static void Process();
    static void EndFixedStep();
};

} // namespace engine
