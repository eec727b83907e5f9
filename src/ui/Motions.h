// Small motions that scene data gives to single objects. What needs several steps is an animation.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/canvas/Image.h"
#include "engine/core/Transform.h"

#include <vector>

namespace game {

class Rotator final : public engine::Component {
public:
    static void Describe(engine::Describer<Rotator>& type);
    void EachFrame() override;

private:
    engine::Vector3 m_rotation{0, 0, 0}; // degrees a second
};

// A sign that something is going on: turns a picture in steps that frames of any length leave alike.
class Spinner final : public engine::Component {
public:
    static void Describe(engine::Describer<Spinner>& type);
    void EachFrame() override;

private:
    float m_speed = 1;
};

// Goes to and fro along its curves.
class UIBounce final : public engine::Component {
public:
    static void Describe(engine::Describer<UIBounce>& type);
    void EachFrame() override;

private:
    float m_speed = 1;
    engine::AnimationCurve m_horizontalControl;
    engine::AnimationCurve m_verticalControl;
};

// Swells when it is told to, and calms down.
class ScalePulser final : public engine::Component {
public:
    static void Describe(engine::Describer<ScalePulser>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFixedStep() override;

    void Pulse() { m_amount = 1; }
    bool Done() const { return m_amount == 0; }

private:
    engine::Vector3 m_pulseScale{2, 2, 2};
    float m_decayRate = 0.9f; // what a step of 1/50 s leaves
    float m_amount = 0;
    engine::Vector3 m_originalScale{1, 1, 1};
};

// Runs through all colours and back.
class HueShifter final : public engine::Component {
public:
    static void Describe(engine::Describer<HueShifter>& type);
    void EachFixedStep() override;

private:
    float m_speed = 1;
};

// Shows one sprite after the other; each shrinks away and the next one grows.
class SpriteCycler final : public engine::Component {
public:
    static void Describe(engine::Describer<SpriteCycler>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

private:
    enum class Phase { In, Hold, Out };
    void Enter(Phase phase);
    void ScaleTo(float part);

    std::vector<engine::Asset<engine::Sprite>> m_sprites;
    float m_inDuration = 0.5f;
    float m_holdDuration = 1;
    float m_outDuration = 0.2f;
    engine::Ref<engine::Transform> m_scaleTarget; // its own transform unless set
    engine::Ref<engine::Image> m_imageTarget;     // its own image unless set

    Phase m_phase = Phase::Hold;
    float m_timer = 0;
    size_t m_index = 0;
    engine::Vector3 m_originalScale{1, 1, 1};
};

} // namespace game
