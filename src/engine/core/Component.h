// Base of everything that gives an object behaviour.
//
// A component is created and enabled when its object becomes active, started before its first frame, then called once a frame for
// each of the Each... calls that it overrides; those it does not override cost nothing. Overrides must be public.
#pragma once
#include "engine/core/Delegate.h"
#include "engine/core/Routine.h"

#include <string>
#include <vector>

namespace engine {

class RectTransform;
class SceneObject;
class Transform;
class Type;
template <class T>
class Describer;

class Component : public Object {
public:
    static void Describe(Describer<Component>& type);
    ~Component() override;

    SceneObject& GetObject() const { return *m_object; }
    Transform& GetTransform() const;
    // The object's rectangle. Throws when it has none: types that can't do without say so in their Describe.
    RectTransform& GetRect() const;
    const std::string& GetName() const; // the object's
    std::string GetPath() const;        // "/Root/Child (Button)", for messages
    const Type& GetType() const { return *m_type; }

    // The component's own switch, apart from its object's.
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const;

    // Components of the same object, of this type or derived from it; none when there is no such.
    template <class T>
    T* GetComponent() const;
    template <class T>
    T* GetComponentInParent() const; // this object first
    template <class T>
    T* GetComponentInChildren(bool withInactive = false) const; // this object first

    // Runs the first step at once. The routine ends when it returns, is stopped, or the object is deactivated or destroyed.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();
    // Calls it after that many seconds of game time, unless the component's object was deactivated or destroyed before.
    void CallLater(double seconds, Delegate<> call);

    virtual void WhenCreated() {}
    virtual void WhenEnabled() {}
    virtual void WhenStarted() {}
    virtual void EachFrame() {}
    virtual void EachLateFrame() {}
    virtual void EachFixedStep() {}
    virtual void WhenDisabled() {}
    virtual void WhenDestroyed() {} // only for components that were created

private:
    friend class SceneObject;
    friend class World;

    SceneObject* m_object = nullptr;
    const Type* m_type = nullptr;
    uint32_t m_instanceIndex = 0;              // in the type's list
    uint32_t m_frameIndex[3] = {~0u, ~0u, ~0u}; // in the lists of per-frame calls
    bool m_enabled = true;
    bool m_created = false;
    bool m_live = false; // "enabled" was called, "disabled" not yet
    bool m_started = false;
    bool m_startQueued = false;
};

namespace detail {
// Which per-frame calls T overrides, as bits: frame, late frame, fixed step.
template <class T>
constexpr uint8_t FrameCallsOf() {
    using Inherited = void (Component::*)();
    return uint8_t(!std::is_same_v<decltype(&T::EachFrame), Inherited>) |
           uint8_t(!std::is_same_v<decltype(&T::EachLateFrame), Inherited>) << 1 |
           uint8_t(!std::is_same_v<decltype(&T::EachFixedStep), Inherited>) << 2;
}
} // namespace detail

} // namespace engine

#include "engine/core/Describe.h"
#include "engine/core/SceneObject.h"

namespace engine {
template <class T>
T* Component::GetComponent() const {
    return m_object->GetComponent<T>();
}
template <class T>
T* Component::GetComponentInParent() const {
    return m_object->GetComponentInParent<T>();
}
template <class T>
T* Component::GetComponentInChildren(bool withInactive) const {
    return m_object->GetComponentInChildren<T>(withInactive);
}
} // namespace engine
