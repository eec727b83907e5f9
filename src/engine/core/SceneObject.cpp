/*
 * Builds and changes the tree of objects and answers searches in it. An object in the tree stands
 * in one sibling list, its parent's children or the roots of its scene, and Siblings picks which
 * from m_parent and m_scene; so an object leaves the old list before these fields change and joins
 * the new one after. Beside the tree, lists by name hash, tag and component type serve the
 * scene-wide searches. Whether objects are active after a change is left to World.
 */
#include "engine/core/SceneObject.h"

#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Scene.h"
#include "engine/core/World.h"

#include <algorithm>
#include <cassert>

namespace engine {

namespace {
// The heads of the lists of objects whose names have the same hash.
std::unordered_map<uint32_t, SceneObject*>& Names() {
    static auto* names = new std::unordered_map<uint32_t, SceneObject*>;
    return *names;
}

// Scenes keep few tagged objects; they are found by a walk over these.
std::vector<SceneObject*>& Tagged() {
    static auto* tagged = new std::vector<SceneObject*>;
    return *tagged;
}

// Goes through the instances of this very type, then through the derived types, as AddComponent
// lists a component under its own type only. The visitor is asked last: true ends the search,
// false goes on. With inactive ones included the scene must still be live, which keeps out the
// originals of templates.
template <class Visitor>
Component* FindInstance(const Type& type, bool withInactive, Visitor&& visit) {
    for (Object* object : type.GetInstances()) {
        auto* component = static_cast<Component*>(object);
        const SceneObject& owner = component->GetObject();
        if (component->Exists() && (withInactive ? owner.GetScene().IsLive() : owner.IsActiveInHierarchy()) && visit(component))
            return component;
    }
    for (const Type* derived : type.GetDerived())
        if (Component* found = FindInstance(*derived, withInactive, visit))
            return found;
    return nullptr;
}
} // namespace

void SceneObject::Describe(Describer<SceneObject>& type) {
    type.Property<&SceneObject::IsActiveSelf, &SceneObject::SetActive>("active")
        .Action("SetActive", &SceneObject::SetActive)
        .Action("SetAsFirstSibling", &SceneObject::SetAsFirstSibling)
        .Action("SetAsLastSibling", &SceneObject::SetAsLastSibling);
}

SceneObject::SceneObject(std::string name, Scene& scene) : m_name(std::move(name)), m_scene(&scene) {
    JoinName();
}

// Nothing here takes the object out of its sibling list, so the loop over the children isn't
// disturbed by their destructors. Whoever deletes a single object has to take it out of the tree
// first.
SceneObject::~SceneObject() {
    RoutineScheduler::Forget(*this);
    LeaveName();
    std::erase(Tagged(), this);
    for (Component* component : m_components)
        delete component;
    for (SceneObject* child : m_children)
        delete child;
}

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    SceneObject& object = CreateInactive(std::move(name), parent, parent && parent->FindRect());
    object.SetActive(true);
    return object;
}

SceneObject& SceneObject::CreateWithRect(std::string name, SceneObject* parent) {
    SceneObject& object = CreateInactive(std::move(name), parent, true);
    object.SetActive(true);
    return object;
}

SceneObject& SceneObject::CreateInactive(std::string name, SceneObject* parent, bool withRect) {
    return Make(std::move(name), parent ? parent->GetScene() : Scene::GetActive(), parent, withRect);
}

SceneObject& SceneObject::CreateInactive(std::string name, Scene& scene, bool withRect) {
    return Make(std::move(name), scene, nullptr, withRect);
}

// The order counts: m_parent is set before Siblings picks the list, and m_hasRect before
// AddComponent checks it. The transform is the first component added, which is how AddComponent
// knows to store it in m_transform.
SceneObject& SceneObject::Make(std::string name, Scene& scene, SceneObject* parent, bool withRect) {
    auto* object = new SceneObject(std::move(name), scene);
    object->m_active = false;
    object->m_parent = parent;
    object->Siblings().push_back(object);
    object->m_hasRect = withRect;
    object->AddComponent(withRect ? TypeOf<RectTransform>() : TypeOf<Transform>());
    return *object;
}

std::vector<SceneObject*>& SceneObject::Siblings() const {
    return m_parent ? m_parent->m_children : m_scene->m_roots;
}

void SceneObject::JoinName() {
    SceneObject*& head = Names()[HashName(m_name)];
    m_previousOfName = nullptr;
    m_nextOfName = head;
    if (head)
        head->m_previousOfName = this;
    head = this;
}

// Without a previous one the object is the head, so the map entry moves on to the next, or to null
// if it was alone. The entry is looked up by m_name, so this must run before the name changes, as
// in SetName.
void SceneObject::LeaveName() {
    (m_previousOfName ? m_previousOfName->m_nextOfName : Names()[HashName(m_name)]) = m_nextOfName;
    if (m_nextOfName)
        m_nextOfName->m_previousOfName = m_previousOfName;
}

void SceneObject::SetName(std::string name) {
    LeaveName();
    m_name = std::move(name);
    JoinName();
}

void SceneObject::SetTag(std::string tag) {
    // Removed first, so an object is listed at most once; one with an empty tag isn't listed.
    std::erase(Tagged(), this);
    m_tag = std::move(tag);
    if (!m_tag.empty())
        Tagged().push_back(this);
}

void SceneObject::SetActive(bool active) {
    if (m_active == active)
        return;
    m_active = active;
    // Only an object that is active now, or whose surroundings are, can change in the hierarchy.
    // Below a switched-off parent just the flag is kept.
    const bool canChange = m_activeInHierarchy || (m_parent ? m_parent->m_activeInHierarchy : m_scene->IsLive());
    if (canChange)
        World::RefreshActivity(std::array{this});
}

RectTransform* SceneObject::FindRect() const {
    return m_hasRect ? static_cast<RectTransform*>(m_transform) : nullptr;
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* object = this; object; object = object->m_parent)
        if (object == &other)
            return true;
    return false;
}

void SceneObject::LeaveTree() {
    std::erase(Siblings(), this);
}

// Doesn't touch the sibling lists: the object points to the persistent scene without being among
// its roots, and all below it follows.
void SceneObject::LeaveSurroundings() {
    m_parent = nullptr;
    SetScene(Scene::GetPersistent());
}

void SceneObject::SetScene(Scene& scene) {
    m_scene = &scene;
    for (SceneObject* child : m_children)
        child->SetScene(scene);
}

// Reads the world place while the old parent still counts, then moves the object and sets the
// local values that give the same place under the new parent. Asking for the present parent does
// nothing, not even a move to the end. IsBelow counts the object itself, so it can't become its
// own parent.
void SceneObject::SetParent(SceneObject* parent, bool keepWorldPlace) {
    if (parent == m_parent)
        return;
    if (parent && parent->IsBelow(*this))
        return LogError("\"" + GetPath() + "\" can't move below itself");
    Transform& transform = GetTransform();
    const Vector3 position = transform.GetPosition();
    const Quaternion rotation = transform.GetRotation();
    const Vector3 scale = transform.GetWorldScale();

    LeaveTree();
    m_parent = parent;
    if (parent && &parent->GetScene() != m_scene)
        SetScene(parent->GetScene());
    Siblings().push_back(this);
    if (RectTransform* rect = FindRect())
        rect->MarkResized();
    // The cached world matrix came from the old parent, so it is out of date even if the local
    // values stay.
    transform.MarkMoved();

    if (keepWorldPlace) {
        transform.SetPosition(position);
        transform.SetRotation(rotation);
        const Vector3 above = parent ? parent->GetTransform().GetWorldScale() : Vector3(1, 1, 1);
        Vector3 local = transform.GetLocalScale();
        // A world scale of 2 below a parent of 4 gives 0.5. Where the parent's scale is 0 no local
        // value can restore the size, so the old one stays.
        for (int axis = 0; axis < 3; ++axis)
            if (above[axis] != 0)
                local[axis] = scale[axis] / above[axis];
        transform.SetLocalScale(local);
    }
    // Comes last, so that calls it runs see the new place.
    World::RefreshActivity(std::array{this});
}

void SceneObject::MoveToScene(Scene& scene) {
    assert(!m_parent);
    if (m_scene == &scene)
        return;
    LeaveTree();
    SetScene(scene);
    Siblings().push_back(this);
    World::RefreshActivity(std::array{this});
}

size_t SceneObject::GetSiblingIndex() const {
    const std::vector<SceneObject*>& siblings = Siblings();
    return size_t(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(size_t index) {
    std::vector<SceneObject*>& siblings = Siblings();
    const auto from = siblings.begin() + ptrdiff_t(GetSiblingIndex());
    // Capped at the last place, which is how SetAsLastSibling can pass the largest number. In A B
    // C D, moving B to 3 turns B C D into C D B; moving D to 1 turns it into D B C.
    const auto to = siblings.begin() + ptrdiff_t(std::min(index, siblings.size() - 1));
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    World::MarkTreeChanged();
}

// Takes the path one step at a time. If several children share the name, the next is tried when
// the rest of the path fails below the first.
SceneObject* SceneObject::FindChild(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (SceneObject* child : m_children) {
        if (child->m_name != name || !child->Exists())
            continue;
        if (slash == std::string_view::npos)
            return child;
        if (SceneObject* found = child->FindChild(path.substr(slash + 1)))
            return found;
    }
    return nullptr;
}

// Depth first: a deep match below one child wins over a direct child further on.
SceneObject* SceneObject::FindBelow(std::string_view name) const {
    for (SceneObject* child : m_children) {
        if (child->GetName() == name && child->Exists())
            return child;
        if (SceneObject* found = child->FindBelow(name))
            return found;
    }
    return nullptr;
}

std::string SceneObject::GetPath() const {
    return (m_parent ? m_parent->GetPath() : std::string()) + "/" + m_name;
}

Component& SceneObject::AddComponent(const Type& type) {
    auto* component = static_cast<Component*>(type.Create());
    assert(component && type.IsA(TypeOf<Component>()) && "Only component types that can be made without arguments");
    assert(!type.NeedsRect() || m_hasRect);
    component->m_object = this;
    component->m_type = &type;
    component->m_instanceIndex = uint32_t(type.GetInstances().size());
    type.GetInstances().push_back(component);
    if (!m_transform)
        m_transform = static_cast<Transform*>(component);
    m_components.push_back(component);
    // Comes last, once the component knows its object and stands in both lists.
    World::RefreshComponent(*component);
    return *component;
}

Component* SceneObject::FindComponent(const Type& type) const {
    for (Component* component : m_components)
        if (component->GetType().IsA(type) && component->Exists())
            return component;
    return nullptr;
}

// A switched-off object ends the walk down, as nothing below it is active. With onlyFirst, found
// must come in empty, since a filled list is the sign to stop.
void SceneObject::CollectComponents(const Type& type, bool withInactive, bool onlyFirst, std::vector<Component*>& found) const {
    if (!withInactive && !m_activeInHierarchy)
        return;
    for (Component* component : m_components) {
        if (!component->GetType().IsA(type) || !component->Exists())
            continue;
        found.push_back(component);
        if (onlyFirst)
            return;
    }
    for (const SceneObject* child : m_children) {
        child->CollectComponents(type, withInactive, onlyFirst, found);
        if (onlyFirst && !found.empty())
            return;
    }
}

void Destroy(SceneObject* object) {
    if (object)
        World::Doom(*object);
}
void Destroy(Component* component) {
    if (component)
        World::Doom(*component);
}
void DestroyNow(SceneObject* object) {
    if (object)
        World::DestroyAtOnce(*object);
}
void DestroyNow(Component* component) {
    if (component)
        World::DestroyAtOnce(*component);
}

// Walks the whole list and keeps the last match, so the object that has had the name longest is
// returned. Names are compared as well, because different ones can share a hash.
SceneObject* FindObjectByName(std::string_view name) {
    const auto found = Names().find(HashName(name));
    SceneObject* first = nullptr; // the list has the latest in front
    for (SceneObject* object = found == Names().end() ? nullptr : found->second; object; object = object->m_nextOfName)
        if (object->m_activeInHierarchy && object->Exists() && object->m_name == name)
            first = object;
    return first;
}

SceneObject* FindObjectByTag(std::string_view tag) {
    for (SceneObject* object : Tagged())
        if (object->GetTag() == tag && object->IsActiveInHierarchy() && object->Exists())
            return object;
    return nullptr;
}

Component* FindComponentOfType(const Type& type, bool withInactive) {
    return FindInstance(type, withInactive, [](Component*) { return true; });
}

std::vector<Component*> FindComponentsOfType(const Type& type, bool withInactive) {
    std::vector<Component*> found;
    // Returning false keeps the search going through all instances, so its own result is null and
    // found holds the matches.
    FindInstance(type, withInactive, [&](Component* component) {
        found.push_back(component);
        return false;
    });
    return found;
}

} // namespace engine
