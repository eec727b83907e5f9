// Moves something of the UI to another place, such as a reward to its counter. Its owner keeps it and calls it once a frame.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace engine {
class Text;
}

namespace game {

struct UIObjectMover {
    enum class Audio { None, Small }; // how the flight sounds: the owner plays it

    engine::Ref<engine::SceneObject> m_object;
    engine::Vector2 m_start{0, 0}; // in the world, as is the end
    engine::Vector2 m_end{0, 0};
    float m_duration = 1;
    engine::AnimationCurve m_completionCurve{}; // the part of the way by the part of the time; it may go beyond the end
    engine::AnimationCurve m_scaleCurve{};      // without keys the size stays
    engine::Vector3 m_baseScale{1, 1, 1};
    engine::Ref<engine::Text> m_text{}; // fades on the way
    Audio m_audio = Audio::None;
    float m_progress = 0; // seconds

    // True when it has arrived.
    bool Update();
};

} // namespace game
