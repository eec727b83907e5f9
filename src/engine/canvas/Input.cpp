/*
 * Works off the queued pointer, key and text events of a frame and turns them into calls on the
 * InputTarget components of scene objects. Input::Process takes the queue and hands each event to
 * the Process overload of its kind. A pointer event first finds what lies under its position, then
 * updates hovering, pressing, dragging and clicking, and reaches the components through
 * Input::Send. One State holds the pointers, the last hits, the selection and the flags behind
 * questions such as WasPressed.
 */
#include "engine/canvas/Input.h"

#include "engine/canvas/InputTarget.h"
#include "engine/canvas/RayCaster.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/display/Camera.h"
#include "engine/display/Screen.h"

#include <algorithm>
#include <bitset>
#include <map>

namespace engine {

namespace {

constexpr float kDragInches = 0.05f; // a finger that moves less rests
constexpr double kDoubleClickSeconds = 0.3;

// Stays in the map after the finger has left, because the next press needs lastClicked,
// lastClickTime and the click count to tell a double click.
struct Pointer {
    PointerEvent event;
    Vector2 lastStep{0, 0}; // of the drag
    bool isDown = false;
    std::vector<Ref<SceneObject>> hovered; // what lies under it, and all above that in the tree
    Ref<SceneObject> pressed;
    Ref<SceneObject> clickable;
    Ref<SceneObject> draggable;
    Ref<SceneObject> lastClicked;
    double lastClickTime = 0;
};

struct State {
    std::map<int, Pointer> pointers;
    std::vector<PointerHit> hits;
    std::vector<Ref<SceneObject>> hoveredBefore;
    Ref<SceneObject> selected;
    // One bit for each key value up to F12. A key with a greater value would make set and test
    // throw.
    std::bitset<size_t(Key::F12) + 1> keys;
    // There are two flags because frames and fixed steps do not come in pairs. Input::Process
    // clears this one and EndFixedStep the other, so a press in a frame without a fixed step still
    // waits for the next step.
    bool pressedInFrame = false;
    bool pressedForFixedStep = false;
};
// Never deleted, so it can still be used while other statics are destroyed at exit.
State& TheState() {
    static auto* state = new State;
    return *state;
}

// Calls visit for each component that can take input now. Whatever it does to the object, the others still get their turn.
template <class Visitor>
void VisitTargets(const SceneObject& object, Visitor&& visit) {
    static const Type& targetType = TypeOf<InputTarget>();
    // Counts by index and asks for the size each time, since a visitor may add or remove
    // components while the loop runs.
    for (size_t i = 0; i < object.GetComponents().size(); ++i) {
        Component* component = object.GetComponents()[i];
        // Tested right before each visit, so a component that an earlier one has just disabled is
        // skipped.
        if (!component->GetType().IsA(targetType) || !component->Exists() || !component->IsActiveAndEnabled())
            continue;
        try {
            visit(*static_cast<InputTarget*>(component));
        } catch (...) {
            LogCurrentException(component->GetPath());
        }
    }
}

// Climbs from the object to the root and stops at the first one with an active component that
// takes at least one of the kinds. A label inside a button so leads to the button. Null in gives
// null out.
SceneObject* FindTarget(SceneObject* object, std::initializer_list<PointerKind> kinds) {
    bool takes = false;
    for (; object; object = object->GetParent()) {
        VisitTargets(*object, [&](const InputTarget& target) {
            for (const PointerKind kind : kinds)
                takes |= target.Takes(kind);
        });
        if (takes)
            return object;
    }
    return nullptr;
}

// In pixels: at 160 dots per inch it is 8.
float GetDragDistance() {
    return Screen::GetDotsPerInch() * kDragInches;
}

// Tells only the difference between the old and the new chain of objects. When the pointer goes
// from A to B, both in panel P, the lists are {A, P} and {B, P}: A gets Exit, B gets Enter and P
// hears nothing. A null top empties the chain, so everything hovered gets Exit.
void Hover(Pointer& pointer, SceneObject* top) {
    std::vector<Ref<SceneObject>>& before = TheState().hoveredBefore;
    before.swap(pointer.hovered);
    pointer.hovered.clear();
    for (SceneObject* object = top; object; object = object->GetParent())
        pointer.hovered.push_back(object);
    const auto send = [&](const std::vector<Ref<SceneObject>>& to, const std::vector<Ref<SceneObject>>& butNot,
                          PointerKind kind) {
        for (const Ref<SceneObject>& object : to)
            if (std::find(butNot.begin(), butNot.end(), object) == butNot.end())
                Input::Send(object.Get(), kind, pointer.event);
    };
    send(before, pointer.hovered, PointerKind::Exit);
    send(pointer.hovered, before, PointerKind::Enter);
}

void MoveTo(Pointer& pointer, Vector2 position) {
    // The list also stays in State::hits, where IsClick reads it when this event is a release.
    const std::vector<PointerHit>& hits = Input::FindUnder(position);
    pointer.event.hit = hits.empty() ? PointerHit{} : hits.front();
    // Needs the old position, so it comes before the next line.
    pointer.event.delta = position - pointer.event.position;
    pointer.event.position = position;
}

// Settles who gets the rest of this press. The roles can fall to different objects: with a button
// in a scrolling list, the button is pressed and clickable while the list is draggable.
void Press(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    SceneObject* top = event.hit.object.Get();
    // The jump to where a finger lands is no movement.
    event.delta = {0, 0};
    event.pressPosition = event.position;
    event.pressHit = event.hit;
    pointer.isDown = true;
    Hover(pointer, top);
    pointer.pressed = FindTarget(top, {PointerKind::Down, PointerKind::Up});
    pointer.clickable = FindTarget(top, {PointerKind::Click});
    pointer.draggable = FindTarget(top, {PointerKind::BeginDrag, PointerKind::Drag, PointerKind::EndDrag});
    const bool isQuick = Clock::GetRealTime() - pointer.lastClickTime < kDoubleClickSeconds;
    // A second press within 0.3 seconds after the last click on the same object gives 2, a third
    // gives 3. A later press, or one elsewhere, starts again at 1.
    event.clickCount = isQuick && pointer.clickable && pointer.clickable == pointer.lastClicked ? event.clickCount + 1 : 1;
    // If nothing here takes Select this passes null, so a press beside everything clears the
    // selection.
    Input::Select(FindTarget(top, {PointerKind::Select}));
    Input::Send(pointer.pressed.Get(), PointerKind::Down, event);
    Input::Send(pointer.draggable.Get(), PointerKind::PrepareDrag, event);
}

void Drag(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    if (!pointer.isDown || !pointer.draggable || event.delta == Vector2(0, 0))
        return;
    if (!event.isDragging) {
        // Until the finger has gone far enough nothing is sent, and the press can still become a
        // click.
        if (glm::distance(event.position, event.pressPosition) <= GetDragDistance())
            return;
        event.isDragging = true;
        // Whoever drags takes the finger away from the others.
        if (!(pointer.pressed == pointer.draggable))
            Input::Send(std::exchange(pointer.pressed, nullptr).Get(), PointerKind::Up, event);
        // Without a clickable, IsClick fails at the release, so scrolling a list does not click
        // the row under the finger.
        if (!(pointer.clickable == pointer.draggable))
            pointer.clickable = nullptr;
        Input::Send(pointer.draggable.Get(), PointerKind::BeginDrag, event);
    }
    pointer.lastStep = event.delta;
    Input::Send(pointer.draggable.Get(), PointerKind::Drag, event);
}

// What has moved away under a resting finger is still clicked; what has been covered is not.
bool IsClick(const Pointer& pointer) {
    SceneObject* clickable = pointer.clickable.Get();
    if (!clickable)
        return false;
    if (FindTarget(pointer.event.hit.object.Get(), {PointerKind::Click}) == clickable)
        return true;
    // The finger is no longer over the clickable. That is forgiven only if the finger itself has
    // stayed near its place.
    if (glm::distance(pointer.event.position, pointer.event.pressPosition) > GetDragDistance())
        return false;
    const std::vector<PointerHit>& hits = TheState().hits;
    // If the clickable is still among the hits, something else lies in front of it and there is no
    // click. If it is gone from them, it has moved away and the click counts.
    return std::none_of(hits.begin(), hits.end(),
                        [&](const PointerHit& hit) { return hit.object && hit.object->IsBelow(*clickable); });
}

void Release(Pointer& pointer, bool isCancelled) {
    // Makes the call harmless for a pointer that is not down, as happens before each ordinary
    // press.
    if (!std::exchange(pointer.isDown, false))
        return;
    PointerEvent& event = pointer.event;
    // Decided before Up is sent, because a handler of Up may move or hide the object. A cancelled
    // press still gets Up and EndDrag, but no Click.
    const bool isClick = !isCancelled && IsClick(pointer);
    Input::Send(std::exchange(pointer.pressed, nullptr).Get(), PointerKind::Up, event);
    if (isClick) {
        pointer.lastClicked = pointer.clickable;
        pointer.lastClickTime = Clock::GetRealTime();
        Input::Send(pointer.clickable.Get(), PointerKind::Click, event);
    }
    if (event.isDragging) {
        event.delta = pointer.lastStep; // fingers mostly rest as they leave: this tells where they went
        Input::Send(pointer.draggable.Get(), PointerKind::EndDrag, event);
    }
    event.isDragging = false;
    Hover(pointer, nullptr);
}

void Process(const PointerInput& input) {
    Pointer& pointer = TheState().pointers[input.pointer];
    // Comes before MoveTo, so the late Up still carries the old position.
    if (input.kind == PointerInput::Kind::Pressed)
        Release(pointer, true); // nobody told how the press before it ended
    pointer.event.pointer = input.pointer;
    MoveTo(pointer, input.position);
    switch (input.kind) {
    case PointerInput::Kind::Moved:
        Hover(pointer, pointer.event.hit.object.Get());
        Drag(pointer);
        break;
    case PointerInput::Kind::Pressed:
        if (input.pointer == 0)
            TheState().pressedInFrame = TheState().pressedForFixedStep = true;
        Press(pointer);
        break;
    case PointerInput::Kind::Released:
        // The finger may leave at another place than its last move, so the remaining way is
        // dragged first. This can even begin the drag, and so rule out the click.
        Drag(pointer);
        Release(pointer, false);
        break;
    case PointerInput::Kind::Cancelled:
        Release(pointer, true);
        break;
    case PointerInput::Kind::Scrolled:
        pointer.event.scroll = input.scroll;
        Input::Send(Input::FindTarget(pointer.event.hit.object.Get(), PointerKind::Scroll), PointerKind::Scroll, pointer.event);
        break;
    }
}

// The selected object is asked first, and what it takes is not noted for WasKeyPressed. Repeats
// reach it too but are never noted.
void Process(const KeyInput& input) {
    if (!input.isDown)
        return;
    bool isTaken = false;
    if (const SceneObject* selected = Input::GetSelected())
        VisitTargets(*selected, [&](InputTarget& target) { isTaken |= target.WhenKeyPressed(input); });
    if (!isTaken && !input.isRepeat)
        TheState().keys.set(size_t(input.key));
}

void Process(const TextInput& input) {
    if (const SceneObject* selected = Input::GetSelected())
        VisitTargets(*selected, [&](InputTarget& target) { target.WhenTyped(input.text); });
}

} // namespace

bool Input::WasPressed() {
    return Clock::IsInFixedStep() ? TheState().pressedForFixedStep : TheState().pressedInFrame;
}

bool Input::IsHeld() {
    // Looks without the index operator, which would add a pointer just by asking.
    const auto found = TheState().pointers.find(0);
    return found != TheState().pointers.end() && found->second.isDown;
}

int Input::GetTouchCount() {
    const auto& pointers = TheState().pointers;
    return int(std::count_if(pointers.begin(), pointers.end(), [](const auto& entry) { return entry.second.isDown; }));
}

Vector2 Input::GetPosition() {
    const auto found = TheState().pointers.find(0);
    return found == TheState().pointers.end() ? Vector2(0, 0) : found->second.event.position;
}

bool Input::WasKeyPressed(Key key) {
    return TheState().keys.test(size_t(key));
}

const std::vector<PointerHit>& Input::FindUnder(Vector2 position) {
    std::vector<PointerHit>& hits = TheState().hits;
    hits.clear();
    std::vector<Component*> casters = FindComponentsOfType(TypeOf<RayCaster>());
    // What a camera draws into a texture is reached through the picture that shows the texture.
    std::erase_if(casters, [](const Component* caster) {
        const Camera* camera = static_cast<const RayCaster*>(caster)->GetCamera();
        return !caster->IsEnabled() || (camera && camera->GetTarget());
    });
    // Puts a caster before those that lie below it. The casters append their hits in this order,
    // so the first hit is the frontmost.
    std::sort(casters.begin(), casters.end(), [](const Component* a, const Component* b) {
        return static_cast<const RayCaster*>(b)->LiesBelow(*static_cast<const RayCaster*>(a));
    });
    PointerEvent event;
    event.position = position;
    for (Component* caster : casters)
        static_cast<RayCaster*>(caster)->CastRay(event, hits);
    return hits;
}

SceneObject* Input::GetSelected() {
    return TheState().selected.Get();
}

// The new selection is in place before Deselect goes out, since a handler may select something
// else. If A is left for B and A's handler selects C, the outer call finds C selected and sends B
// no Select.
void Input::Select(SceneObject* object) {
    if (TheState().selected == object)
        return;
    const Ref<SceneObject> before = std::exchange(TheState().selected, object);
    PointerEvent event;
    event.position = event.pressPosition = GetPosition();
    Send(before.Get(), PointerKind::Deselect, event);
    if (TheState().selected == object)
        Send(object, PointerKind::Select, event);
}

SceneObject* Input::FindTarget(SceneObject* object, PointerKind kind) {
    return engine::FindTarget(object, {kind});
}

void Input::Send(SceneObject* object, PointerKind kind, PointerEvent& event) {
    if (!object)
        return;
    VisitTargets(*object, [&](InputTarget& target) {
        if (target.Takes(kind))
            target.Handle(kind, event);
    });
}

void Input::Process() {
    State& state = TheState();
    // Cleared before the new events are read, so a press or key stays visible until the next call.
    state.pressedInFrame = false;
    state.keys.reset();
    for (const InputEvent& event : InputQueue::Take())
        std::visit([](const auto& input) { engine::Process(input); }, event);
}

void Input::EndFixedStep() {
    TheState().pressedForFixedStep = false;
}

} // namespace engine
