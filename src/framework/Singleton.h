// Components of which there is one, reached from everywhere.
#pragma once
#include "engine/core/Application.h"
#include "engine/core/Component.h"

namespace game {

namespace detail {
// The object that carries the components below, for the whole run.
engine::SceneObject& GetSingletonRoot();
} // namespace detail

// Base of a component that is made when it is first asked for and stays until the program ends:
//     class PlayerManager final : public Singleton<PlayerManager>
template <class T>
class Singleton : public engine::Component {
public:
    // None once the game is quitting and the component is gone.
    static T* Instance() {
        if (!ms_instance && !engine::Application::IsQuitting()) {
            engine::SceneObject& root = detail::GetSingletonRoot();
            T* component = root.GetComponent<T>();
            ms_instance = component ? component : &root.AddComponent<T>();
        }
        return ms_instance.Get();
    }

private:
    static inline engine::Ref<T> ms_instance;
};

// Base of a manager that scenes bring along. The first one counts for as long as it lives. It may be a popup or the like:
//     class NameEntryPopup final : public SceneSingleton<NameEntryPopup, Popup>
template <class T, class Base = engine::Component>
class SceneSingleton : public Base {
public:
    // The registered one or else the first active one of the loaded scenes; none when there is no such.
    static T* Instance() {
        if (!ms_instance)
            ms_instance = engine::FindComponentOfType<T>();
        return ms_instance.Get();
    }

    // An override begins with `if (!RegisterInstance()) return;`
    void WhenCreated() override {
        if (RegisterInstance())
            Base::WhenCreated();
    }

protected:
    // False when there is another one already: this one is then destroyed at the end of the frame.
    bool RegisterInstance() {
        if (!ms_instance)
            ms_instance = static_cast<T*>(this);
        if (ms_instance == static_cast<T*>(this))
            return true;
        engine::Destroy(static_cast<engine::Component*>(this));
        return false;
    }

private:
    static inline engine::Ref<T> ms_instance;
};

} // namespace game
