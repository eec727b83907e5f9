// How the player turns the dancers in the wardrobe.
#pragma once
#include "engine/canvas/InputTarget.h"

namespace game {

// By a drag over the stage.
class WardrobeCameraControls final : public engine::InputTarget {
public:
    static void Describe(engine::Describer<WardrobeCameraControls>& type);
    void WhenDragged(engine::PointerEvent& event) override;

private:
    float m_rotationSpeed = 400; // degrees for a drag across the screen
};

// By a button that is held.
class CharacterRotationButton final : public engine::InputTarget {
public:
    static void Describe(engine::Describer<CharacterRotationButton>& type);
    void WhenPointerDown(engine::PointerEvent&) override { m_isPressed = true; }
    void WhenPointerUp(engine::PointerEvent&) override { m_isPressed = false; }
    void EachFrame() override;

private:
    bool m_left = false;
    float m_rotationSpeed = 100; // degrees a second
    bool m_isPressed = false;
};

} // namespace game
