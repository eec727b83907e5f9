/*
 * Plays the finger's animation when the component is enabled, and for a drag also moves it from
 * start to end in a loop. Drag or DoubleTap must come before enabling, since WhenEnabled picks the
 * trigger from the state they leave. EachFrame takes a drag through three phases: it waits out the
 * clip, travels, then rests before starting over.
 */
#include "tutorials/FtuePointer.h"

#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/core/Transform.h"

namespace game {

using engine::Vector3;

namespace {

// None for two places that are the same.
Vector3 GetDirection(Vector3 from, Vector3 to) {
    const float distance = glm::distance(from, to);
    return distance > 0 ? (to - from) / distance : Vector3(0, 0, 0);
}

} // namespace

void FtuePointer::Describe(engine::Describer<FtuePointer>& type) {
    type.Base<Component>()
        .Field<&FtuePointer::m_animator>("m_animator")
        .Field<&FtuePointer::m_dragSpeed>("m_dragSpeed")
        .Field<&FtuePointer::m_delayBeforeRefresh>("m_delayBeforeRefresh");
}

void FtuePointer::Drag(Vector3 start, Vector3 end) {
    m_startPosition = start;
    m_endPosition = end;
    m_state = PointerState::Drag;
    GetTransform().SetPosition(start);
}

void FtuePointer::DoubleTap(Vector3 position) {
    m_startPosition = position;
    m_state = PointerState::DoubleTap;
}

void FtuePointer::WhenEnabled() {
    m_delay = m_delayBeforeRefresh;
    if (m_state == PointerState::Drag)
        StartDrag();
    else if (m_animator)
        m_animator->SetTrigger(m_state == PointerState::DoubleTap ? "doubleTap" : "singleTap");
}

void FtuePointer::StartDrag() {
    if (!m_animator)
        return;
    m_animator->SetTrigger("drag");
    StartRoutine(ShowCurrentClipLength());
}

engine::Routine FtuePointer::ShowCurrentClipLength() {
    // Waits so that the animator can act on the trigger before its current state is read.
    co_yield engine::EndOfFrame();
    const engine::AnimatorStateInfo state = m_animator->GetCurrentState();
    m_animationDelay = state.length * state.speed;
}

// The direction from the end to the finger opposes the drag until the finger passes the end.
// Dragging from x = 0 to 4, a finger at 3 gives 1 * -1, still on its way; at 5 it gives 1 * 1,
// arrived. Equal places give zero and count as arrived; z plays no part.
bool FtuePointer::HasArrived() const {
    const Vector3 way = GetDirection(m_startPosition, m_endPosition);
    const Vector3 beyond = GetDirection(m_endPosition, GetTransform().GetPosition());
    return way.x * beyond.x >= 0 && way.y * beyond.y >= 0;
}

void FtuePointer::EachFrame() {
    if (m_state != PointerState::Drag)
        return;
    const float elapsed = engine::Clock::GetDeltaTime();
    if (m_animationDelay > 0) {
        m_animationDelay -= elapsed;
    } else if (!HasArrived()) {
        const Vector3 step = GetDirection(m_startPosition, m_endPosition) * m_dragSpeed * elapsed;
        GetTransform().SetPosition(GetTransform().GetPosition() + step);
    } else if (m_delay > 0) {
        m_delay -= elapsed;
    } else {
        m_delay = m_delayBeforeRefresh;
        StartDrag();
        GetTransform().SetPosition(m_startPosition);
    }
}

} // namespace game
