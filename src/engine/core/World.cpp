/*
 * Decides when components get their created, enabled, started, per-frame, disabled and destroyed
 * calls. A change of activity creates and enables them and queues them for StartNewComponents,
 * which puts them on the lists that CallEach walks. Destroying takes three steps: Doom cuts
 * references and frame calls at once, DestroyDoomed makes the last calls and takes objects out of
 * the tree, and FreeDestroyed releases memory in which no function waits. All steps share one
 * State, and the calls they make may change it, so the loops here allow for lists that change
 * under them.
 */
#include "engine/core/World.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Transform.h"

#include <algorithm>

namespace engine {

namespace {

// Components that get one of the per-frame calls. It may change while it is walked: who leaves makes a hole, who joins waits for
// the next walk.
struct CallList {
    // A component's m_frameIndex holds its position here, so entries can't move without updating
    // it.
    std::vector<Component*> components;
    // Counts nested walks; only the outermost one may close the holes.
    int walking = 0;
    bool hasHoles = false;
};

// Destroyed, but a call may still be running in it.
struct Remains {
    Object* memory;
    SceneObject* object; // itself, or a component's; none for a scene
};

struct State {
    std::array<CallList, 3> calls;
    // Handles instead of pointers: a component destroyed before its start is found missing and
    // passed over.
    std::vector<Ref<Component>> toStart;
    std::vector<SceneObject*> doomedObjects;
    std::vector<Component*> doomedComponents;
    std::vector<Remains> remains;
    uint32_t treeVersion = 1;
};
State& TheState() {
    static auto* state = new State;
    return *state;
}

// An exception ends here with a log entry, so one failing component can't keep the others from
// their calls or leave a walk's count raised.
template <class Call>
void Guarded(const Component& component, Call&& call) {
    try {
        call();
    } catch (...) {
        LogCurrentException(component.GetPath());
    }
}

} // namespace

void World::MarkTreeChanged() {
    ++TheState().treeVersion;
}
uint32_t GetTreeVersion() {
    return TheState().treeVersion;
}

void World::CreateIfDue(Component& component) {
    if (component.m_created || !component.m_object->m_activeInHierarchy || !component.Exists())
        return;
    // Set before the call, so that a refresh from inside WhenCreated doesn't create it again.
    component.m_created = true;
    Guarded(component, [&] { component.WhenCreated(); });
}

void World::EnableIfDue(Component& component) {
    if (component.m_live || !component.m_created || !component.IsActiveAndEnabled() || !component.Exists())
        return;
    component.m_live = true;
    Guarded(component, [&] { component.WhenEnabled(); });
    // WhenEnabled may have led to its being disabled again; then it must neither start nor join
    // the frames.
    if (!component.m_live)
        return;
    // Only a component that hasn't started goes through the queue; one that has goes straight back
    // to its frame lists.
    if (component.m_started) {
        JoinFrames(component);
    } else if (!component.m_startQueued) {
        component.m_startQueued = true;
        TheState().toStart.push_back(&component);
    }
}

void World::DisableIfDue(Component& component) {
    // No longer existing counts like being switched off: FinishOff relies on this to get the
    // disabled call for a component whose switches are still on.
    if (!component.m_live || (component.IsActiveAndEnabled() && component.Exists()))
        return;
    component.m_live = false;
    LeaveFrames(component);
    Guarded(component, [&] { component.WhenDisabled(); });
}

void World::RefreshComponent(Component& component) {
    MarkTreeChanged();
    CreateIfDue(component);
    EnableIfDue(component);
    DisableIfDue(component);
}

void World::RefreshActivity(std::span<SceneObject* const> roots) {
    MarkTreeChanged();
    // First all switches, then the calls: each call sees the whole tree as it is going to be.
    std::vector<SceneObject*> changed;
    // Reversed, so that taking from the back visits roots and children in their own order, parents
    // before their children.
    std::vector<SceneObject*> open(roots.rbegin(), roots.rend());
    while (!open.empty()) {
        SceneObject* object = open.back();
        open.pop_back();
        const bool above = object->m_parent ? object->m_parent->m_activeInHierarchy : object->m_scene->IsLive();
        const bool active = above && object->m_active;
        // Activity below depends on what is above only through this object, so when it stays the
        // same the subtree is skipped.
        if (active == object->m_activeInHierarchy)
            continue;
        object->m_activeInHierarchy = active;
        object->m_activationCount += active;
        changed.push_back(object);
        open.insert(open.end(), object->m_children.rbegin(), object->m_children.rend());
    }
    for (SceneObject* object : changed)
        if (!object->m_activeInHierarchy)
            RoutineScheduler::StopAll(*object);
    // What a call destroys stays in memory to the end of the frame; components that it adds are created at once.
    std::vector<Component*> components;
    // Collected before the calls, because those may add or remove components of these objects.
    for (SceneObject* object : changed)
        components.insert(components.end(), object->m_components.begin(), object->m_components.end());
    // One kind of call goes round all collected components before the next begins: those due are
    // created before the first of them is enabled.
    for (auto call : {&CreateIfDue, &EnableIfDue, &DisableIfDue})
        for (Component* component : components)
            call(*component);
}

void World::StartNewComponents() {
    static constexpr int kMostRounds = 100; // components that start each other for ever go on next frame
    std::vector<Ref<Component>> last;
    for (int round = 0; round < kMostRounds; ++round) {
        std::vector<Ref<Component>> batch = std::exchange(TheState().toStart, {});
        // Components that start last wait until a round finds the queue empty; what they queue in
        // turn gets further rounds.
        const bool isLastRound = batch.empty();
        if (isLastRound)
            batch = std::exchange(last, {});
        if (batch.empty())
            return;
        for (const Ref<Component>& reference : batch) {
            Component* component = reference.Get();
            if (!component)
                continue;
            if (component->GetType().StartsLast() && !isLastRound) {
                last.push_back(reference);
                continue;
            }
            // Cleared even if it won't start now, so that the next enabling can queue it again.
            component->m_startQueued = false;
            if (!component->m_live || component->m_started)
                continue;
            component->m_started = true;
            Guarded(*component, [&] { component->WhenStarted(); });
            if (component->m_live && component->Exists())
                JoinFrames(*component);
        }
    }
}

void World::JoinFrames(Component& component) {
    const uint8_t calls = component.GetType().GetFrameCalls();
    for (size_t i = 0; calls >> i; ++i) {
        // Bit i stands for list i: calls of 5, binary 101, joins lists 0 and 2. An index of ~0u
        // means that it isn't in the list.
        if (!(calls >> i & 1) || component.m_frameIndex[i] != ~0u)
            continue;
        std::vector<Component*>& components = TheState().calls[i].components;
        component.m_frameIndex[i] = uint32_t(components.size());
        components.push_back(&component);
    }
}

void World::LeaveFrames(Component& component) {
    for (size_t i = 0; i < 3; ++i) {
        if (component.m_frameIndex[i] == ~0u)
            continue;
        CallList& list = TheState().calls[i];
        // Erasing would shift entries under a running walk and spoil the indices of others, so the
        // place is only emptied.
        list.components[component.m_frameIndex[i]] = nullptr;
        list.hasHoles = true;
        component.m_frameIndex[i] = ~0u;
    }
}

void World::CallEach(List which) {
    static constexpr void (Component::*kCalls[])() = {&Component::EachFrame, &Component::EachLateFrame,
                                                      &Component::EachFixedStep};
    const auto call = kCalls[int(which)];
    CallList& list = TheState().calls[size_t(which)];
    ++list.walking;
    // The count is taken once, so whoever joins meanwhile waits. Entries are read by index each
    // time, because joining may move the vector's memory.
    for (size_t i = 0, count = list.components.size(); i < count; ++i)
        if (Component* component = list.components[i])
            Guarded(*component, [&] { (component->*call)(); });
    if (--list.walking || !list.hasHoles)
        return;
    list.hasHoles = false;
    std::erase(list.components, nullptr);
    // Closing the holes moved components, so their stored positions are renewed.
    for (size_t i = 0; i < list.components.size(); ++i)
        list.components[i]->m_frameIndex[size_t(which)] = uint32_t(i);
}

void World::Forget(Component& component) {
    MarkTreeChanged();
    LeaveFrames(component);
    RoutineScheduler::StopAll(component);
    component.ForgetReferences();
}

// The clean-up of routines that end here may destroy more: the lists can change.
void World::ForgetAll(SceneObject& object) {
    object.ForgetReferences();
    for (size_t i = 0; i < object.m_components.size(); ++i)
        Forget(*object.m_components[i]);
    for (size_t i = 0; i < object.m_children.size(); ++i)
        ForgetAll(*object.m_children[i]);
}

void World::Doom(SceneObject& object) {
    if (!object.Exists())
        return;
    ForgetAll(object);
    TheState().doomedObjects.push_back(&object);
}

void World::Doom(Component& component) {
    if (!component.Exists())
        return;
    Forget(component);
    TheState().doomedComponents.push_back(&component);
}

// The last two calls. Whatever happened to it before, each comes at most once.
void World::FinishOff(Component& component) {
    if (component.Exists()) // it joined a dying object
        Forget(component);
    DisableIfDue(component);
    // The flag drops before the call, so a second pass, once through the parent and once for
    // itself, makes no second call.
    if (std::exchange(component.m_created, false))
        Guarded(component, [&] { component.WhenDestroyed(); });
}

void World::FinishOff(SceneObject& object) {
    object.ForgetReferences();
    for (size_t i = 0; i < object.m_components.size(); ++i)
        FinishOff(*object.m_components[i]);
    for (size_t i = 0; i < object.m_children.size(); ++i)
        FinishOff(*object.m_children[i]);
}

void World::DestroyAtOnce(SceneObject& object) {
    // Taken off the list so that DestroyDoomed doesn't meet it again. One that neither exists nor
    // was waiting here is already dealt with or goes with its parent, so nothing more is done.
    const bool wasDoomed = std::erase(TheState().doomedObjects, &object);
    if (object.Exists())
        ForgetAll(object);
    else if (!wasDoomed)
        return;
    FinishOff(object);
    object.LeaveTree();
    TheState().remains.push_back({&object, &object});
}

void World::DestroyAtOnce(Component& component) {
    const bool wasDoomed = std::erase(TheState().doomedComponents, &component);
    if (component.Exists())
        Forget(component);
    else if (!wasDoomed)
        return;
    FinishOff(component);
    std::erase(component.m_object->m_components, &component);
    TheState().remains.push_back({&component, component.m_object});
}

void World::DestroyDoomed() {
    State& state = TheState();
    // A "destroyed" call may doom more.
    while (!state.doomedComponents.empty() || !state.doomedObjects.empty()) {
        // DestroyAtOnce removes its own entry, which is what makes this loop advance. The front is
        // read afresh each time, since the calls may change both lists.
        if (!state.doomedComponents.empty())
            DestroyAtOnce(*state.doomedComponents.front());
        else
            DestroyAtOnce(*state.doomedObjects.front());
    }
}

void World::FreeLater(Scene& scene) {
    TheState().remains.push_back({&scene, nullptr});
}

// Whether a function of one of its components, or of those below, waits to go on.
bool World::IsInUse(const SceneObject& object) {
    return object.m_functionCount || std::any_of(object.m_children.begin(), object.m_children.end(),
                                                 [](const SceneObject* child) { return IsInUse(*child); });
}

void World::FreeDestroyed() {
    std::vector<Remains>& remains = TheState().remains;
    std::vector<Remains> inUse;
    while (!remains.empty()) { // what is freed may have held the last handle of a template
        // The batch is swapped out because deleting may add to remains, which would disturb a loop
        // over it.
        std::vector<Remains> batch = std::exchange(remains, {});
        for (const Remains& each : batch)
            if (each.memory == each.object)
                FinishOff(*each.object); // what joined it since
        // A component is judged by its object: while a function waits there or below, neither is
        // freed. A scene has no object and is freed in any case.
        const auto firstInUse = std::partition(batch.begin(), batch.end(),
                                               [](const Remains& each) { return !each.object || !IsInUse(*each.object); });
        inUse.insert(inUse.end(), firstInUse, batch.end());
        for (auto each = batch.begin(); each != firstInUse; ++each)
            delete each->memory;
    }
    for (const Remains& each : inUse)
        if (each.memory == each.object)
            each.object->LeaveSurroundings();
    remains = std::move(inUse);
}

} // namespace engine
