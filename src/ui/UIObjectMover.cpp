/*
 * Moves, scales and fades an object by the share of its time that has passed, one step for each
 * call of Update.
 */
#include "ui/UIObjectMover.h"

#include "engine/core/Clock.h"
#include "engine/core/Transform.h"
#include "engine/text/Text.h"

namespace game {

bool UIObjectMover::Update() {
    m_progress = std::min(m_progress + engine::Clock::GetDeltaTime(), m_duration);
    const bool hasArrived = m_progress >= m_duration;
    // Time has run on all the same, so the owner still learns when the flight is over.
    if (!m_object)
        return hasArrived;
    // Setting 1 directly also avoids a division by a duration of zero.
    const float time = hasArrived ? 1 : m_progress / m_duration;
    engine::Transform& transform = m_object->GetTransform();
    if (m_scaleCurve.HasKeys())
        transform.SetLocalScale(m_baseScale * m_scaleCurve.Evaluate(time));
    if (m_text)
        m_text->SetColour(m_text->GetColour().WithAlpha(1 - time));
    transform.SetPosition(engine::Vector3(engine::LerpUnclamped(m_start, m_end, m_completionCurve.Evaluate(time, time)), 0));
    return hasArrived;
}

} // namespace game
