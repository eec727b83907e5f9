// The engine's own view of all objects: who gets which call when. Games use SceneObject, Component and Scene.
#pragma once
#include "engine/core/Component.h"

#include <array>

namespace engine {

class Scene;

class World {
public:
    // Brings the activity of the object and all below it in line with the switches, and makes the calls that follow from that.
    static void RefreshActivity(std::span<SceneObject* const> roots);
    static void RefreshComponent(Component& component);

    static void MarkTreeChanged();

    static void StartNewComponents();
    enum class List { Frame, LateFrame, FixedStep };
    static void CallEach(List list);
    static void DestroyDoomed();

    static void Doom(SceneObject& object);
    static void Doom(Component& component);
    static void DestroyAtOnce(SceneObject& object);
    static void DestroyAtOnce(Component& component);
    // Keeps the memory until no call can be running in it.
    static void FreeLater(Scene& scene);
    static void FreeDestroyed();

private:
    static void CreateIfDue(Component& component);
    static void EnableIfDue(Component& component);
    static void DisableIfDue(Component& component);
    static void JoinFrames(Component& component);
    static void LeaveFrames(Component& component);
    static void FinishOff(SceneObject& object);
    static void FinishOff(Component& component);
    static void ForgetAll(SceneObject& object);
    static void Forget(Component& component);
    static bool IsInUse(const SceneObject& object);
};

} // namespace engine
