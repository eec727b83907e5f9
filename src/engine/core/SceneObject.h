// The things a scene is made of: named objects in a tree, each with a place and components.
#pragma once
#include "engine/core/Object.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Component;
class RectTransform;
class Scene;
class Transform;
class Type;
template <class T>
class Describer;
template <class T>
const Type& TypeOf();

class SceneObject final : public Object {
public:
    static void Describe(Describer<SceneObject>& type);

    // A new active object: below the parent, or at the top of the active scene. With a parent that has a rectangle it gets one
    // too.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    static SceneObject& CreateWithRect(std::string name, SceneObject* parent = nullptr);
    // An object that is not active yet, to be set up first.
    static SceneObject& CreateInactive(std::string name, SceneObject* parent, bool withRect);
    static SceneObject& CreateInactive(std::string name, Scene& scene, bool withRect); // at the top of that scene

    const std::string& GetName() const { return m_name; }
    void SetName(std::string name);
    const std::string& GetTag() const { return m_tag; }
    void SetTag(std::string tag);
    // Cameras choose what they draw by layer, 0 to 31.
    int GetLayer() const { return m_layer; }
    void SetLayer(int layer) { m_layer = layer; }

    // The object's own switch. It is active in the hierarchy when those above are on too.
    bool IsActiveSelf() const { return m_active; }
    bool IsActiveInHierarchy() const { return m_activeInHierarchy; }
    // How often it became active: tells a component that was switched off whether the object was away meanwhile.
    uint32_t GetActivationCount() const { return m_activationCount; }
    // Created, enabled and disabled calls run before this returns.
    void SetActive(bool active);

    Transform& GetTransform() const { return *m_transform; }
    RectTransform* FindRect() const; // none for an object in 3D space
    Scene& GetScene() const { return *m_scene; }

    SceneObject* GetParent() const { return m_parent; }
    // In drawing order: later ones lie on top.
    std::span<SceneObject* const> GetChildren() const { return m_children; }
    size_t GetChildCount() const { return m_children.size(); }
    SceneObject& GetChild(size_t index) const { return *m_children[index]; }
    bool IsBelow(const SceneObject& other) const; // or the same
    // Moves it to the end of the new parent's children; none puts it at the top of its scene.
    void SetParent(SceneObject* parent, bool keepWorldPlace = true);
    // Only for objects at the top of a scene.
    void MoveToScene(Scene& scene);
    size_t GetSiblingIndex() const;
    void SetSiblingIndex(size_t index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(~size_t(0)); }
    // "Child/Label": the object at that path below this one, active or not; none when a step is missing.
    SceneObject* FindChild(std::string_view path) const;
    // The first object of that name anywhere below this one, active or not: for bones.
    SceneObject* FindBelow(std::string_view name) const;
    // "/Root/Child/Label", for messages.
    std::string GetPath() const;

    template <class T>
    T& AddComponent() {
        return static_cast<T&>(AddComponent(TypeOf<T>()));
    }
    Component& AddComponent(const Type& type);
    std::span<Component* const> GetComponents() const { return m_components; }

    template <class T>
    T* GetComponent() const {
        return static_cast<T*>(FindComponent(TypeOf<T>()));
    }
    template <class T>
    T* GetComponentInParent() const {
        for (const SceneObject* object = this; object; object = object->m_parent)
            if (T* found = object->GetComponent<T>())
                return found;
        return nullptr;
    }
    template <class T>
    T* GetComponentInChildren(bool withInactive = false) const {
        std::vector<Component*> found;
        CollectComponents(TypeOf<T>(), withInactive, true, found);
        return found.empty() ? nullptr : static_cast<T*>(found.front());
    }
    // Of this object and all below, parents first.
    template <class T>
    std::vector<T*> GetComponentsInChildren(bool withInactive = false) const {
        std::vector<Component*> found;
        CollectComponents(TypeOf<T>(), withInactive, false, found);
        std::vector<T*> result;
        for (Component* component : found)
            result.push_back(static_cast<T*>(component));
        return result;
    }
    Component* FindComponent(const Type& type) const;

private:
    friend class Component;
    friend class Scene;
    friend SceneObject* FindObjectByName(std::string_view name);
    friend class World;
    friend struct RoutineScheduler;

    SceneObject(std::string name, Scene& scene);
    ~SceneObject() override;
    static SceneObject& Make(std::string name, Scene& scene, SceneObject* parent, bool withRect);
    std::vector<SceneObject*>& Siblings() const;
    void CollectComponents(const Type& type, bool withInactive, bool onlyFirst, std::vector<Component*>& found) const;
    void SetScene(Scene& scene);
    void LeaveTree();
    // For what is destroyed but still in use: the objects and the scene around it may go first.
    void LeaveSurroundings();
    void JoinName();
    void LeaveName();

    std::string m_name;
    std::string m_tag;
    Scene* m_scene;
    SceneObject* m_parent = nullptr;
    Transform* m_transform = nullptr;
    std::vector<SceneObject*> m_children;
    std::vector<Component*> m_components;
    SceneObject* m_nextOfName = nullptr; // the engine finds objects by name through these lists
    SceneObject* m_previousOfName = nullptr;
    int m_layer = 0;
    uint32_t m_routineCount = 0;  // that run on its components
    uint32_t m_functionCount = 0; // resumable functions of its components, wherever they run: they need its memory
    uint32_t m_activationCount = 0;
    bool m_hasRect = false;
    bool m_active = true;
    bool m_activeInHierarchy = false;
};

// Destroys it at the end of the frame. References read as none at once, and no call but "disabled" and "destroyed" reaches it.
void Destroy(SceneObject* object);
void Destroy(Component* component);
// The same before the call returns.
void DestroyNow(SceneObject* object);
void DestroyNow(Component* component);

// Changes whenever an object or component joins, leaves, moves within the tree or is switched on or off: for lists made from the
// tree.
uint32_t GetTreeVersion();

// Scene-wide searches, over all loaded scenes. They are indexed: no walk through the tree.
SceneObject* FindObjectByName(std::string_view name); // active ones only
SceneObject* FindObjectByTag(std::string_view tag);   // active ones only
Component* FindComponentOfType(const Type& type, bool withInactive = false);
std::vector<Component*> FindComponentsOfType(const Type& type, bool withInactive = false);
template <class T>
T* FindComponentOfType(bool withInactive = false) {
    return static_cast<T*>(FindComponentOfType(TypeOf<T>(), withInactive));
}

} // namespace engine
