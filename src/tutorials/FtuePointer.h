// The finger of the tutorials: it taps, taps twice or draws over the screen, again and again.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace engine {
class Animator;
} // namespace engine

namespace game {

// A tap unless it is told something else before it is shown.
class FtuePointer final : public engine::Component {
public:
    static void Describe(engine::Describer<FtuePointer>& type);
    void WhenEnabled() override;
    void WhenDisabled() override { m_state = PointerState::SingleTap; }
    void EachFrame() override;

    void Drag(engine::Vector3 start, engine::Vector3 end);
    void DoubleTap(engine::Vector3 position);
    bool IsDragging() const { return m_state == PointerState::Drag; }

private:
    enum class PointerState { SingleTap, DoubleTap, Drag };
    void StartDrag();
    engine::Routine ShowCurrentClipLength();
    bool HasArrived() const;

    engine::Ref<engine::Animator> m_animator;
    float m_dragSpeed = 1; // units a second
    float m_delayBeforeRefresh = 0.5f;

    PointerState m_state = PointerState::SingleTap;
    engine::Vector3 m_startPosition{0, 0, 0};
    engine::Vector3 m_endPosition{0, 0, 0};
    float m_animationDelay = 0; // until the finger lies on the screen
    float m_delay = 0;          // at the end of a drag
};

} // namespace game
