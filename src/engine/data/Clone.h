// Copies of objects with everything below them.
//
// The copy has the described members of the original's components, also those that changed while the game ran, and the calls that
// scene data wired; listeners that code added stay with the original. What pointed to a part of the original points to the same
// part of the copy. Types that keep a member in two forms name a "before store" and an "after load" operation.
#pragma once
#include "engine/core/Component.h"

namespace engine {

// Below the parent, at the end of its children, or at the top of the active scene. The copy keeps its place relative to the
// parent and has the original's own active flag: it is created and enabled before the call returns if that makes it active.
SceneObject& Clone(SceneObject& original, SceneObject* parent = nullptr);
// The same with the flag off: set the copy up, then activate it.
SceneObject& CloneInactive(SceneObject& original, SceneObject* parent = nullptr);

// Copies the component's object and gives the copy's component.
template <class T>
    requires std::is_base_of_v<Component, T>
T& Clone(T& original, SceneObject* parent = nullptr) {
    return *Clone(original.GetObject(), parent).template GetComponent<T>();
}

// For the reading of scenes: puts the inactive copy at the top of that scene.
SceneObject& CloneInactive(SceneObject& original, Scene& scene);

} // namespace engine
