// Something that lies above the dimmer for a while, such as what the player is asked to touch.
#pragma once
#include "engine/core/Maths.h"
#include "engine/core/SceneObject.h"

namespace game {

struct LiftedObject {
    // Keeps its place and size on the screen.
    void Lift(engine::SceneObject& above);
    void PutBack();

    engine::Ref<engine::SceneObject> object;

private:
    engine::Ref<engine::SceneObject> m_parent; // none while it lies where it belongs
    size_t m_siblingIndex = 0;
    engine::Vector2 m_anchors[2];
    engine::Vector2 m_position;
    engine::Vector2 m_sizeDelta;
};

} // namespace game
