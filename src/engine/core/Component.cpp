/*
 * Gives a component its link to the object, the world and the routines, and passes nearly all work
 * on to them. Its own work is the switch, whose changes World is told of, and leaving its type's
 * list of instances when it is destroyed.
 */
#include "engine/core/Component.h"

#include "engine/core/Log.h"
#include "engine/core/RectTransform.h"
#include "engine/core/World.h"

#include <stdexcept>

namespace engine {

void Component::Describe(Describer<Component>& type) {
    type.Base<Object>().Property<&Component::IsEnabled, &Component::SetEnabled>("enabled").Action("SetEnabled",
                                                                                                  &Component::SetEnabled);
}

// Leaves the list without shifting it: the last instance moves into the gap and takes over its
// index. Of five with this one at 1, the one at 4 moves to 1. When this is the last itself, it is
// written onto its own place and then removed.
Component::~Component() {
    if (!m_type)
        return;
    std::vector<Object*>& instances = m_type->GetInstances();
    auto* last = static_cast<Component*>(instances.back());
    last->m_instanceIndex = m_instanceIndex;
    instances[m_instanceIndex] = last;
    instances.pop_back();
}

Transform& Component::GetTransform() const {
    return m_object->GetTransform();
}

RectTransform& Component::GetRect() const {
    if (RectTransform* rect = m_object->FindRect())
        return *rect;
    throw std::logic_error(GetPath() + " has no rectangle");
}

const std::string& Component::GetName() const {
    return m_object->GetName();
}
std::string Component::GetPath() const {
    return m_object->GetPath() + " (" + std::string(m_type->GetName()) + ")";
}

void Component::SetEnabled(bool enabled) {
    if (m_enabled == enabled)
        return;
    m_enabled = enabled;
    World::RefreshComponent(*this);
}

bool Component::IsActiveAndEnabled() const {
    return m_enabled && m_object->IsActiveInHierarchy();
}

RoutineHandle Component::StartRoutine(Routine routine) {
    return RoutineScheduler::Start(*this, std::move(routine));
}
void Component::StopAllRoutines() {
    RoutineScheduler::StopAll(*this);
}

namespace {
// Both parameters are taken by value, as they must live in the routine after CallLater has
// returned.
Routine WaitAndCall(double seconds, Delegate<> call) {
    co_yield Seconds(seconds);
    call();
}
} // namespace

void Component::CallLater(double seconds, Delegate<> call) {
    StartRoutine(WaitAndCall(seconds, std::move(call)));
}

void detail::StartActionRoutine(Object& target, Routine routine) {
    if (auto* component = dynamic_cast<Component*>(&target))
        component->StartRoutine(std::move(routine));
    else
        LogError("An action that goes on needs a component to run on");
}

} // namespace engine
