// For developers: dancers of whom one sees at once whether a step suits all their clothes. The scene screens/Dancers has three
// couples.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

#include <string>
#include <vector>

namespace engine {
class Animator;
class Camera;
} // namespace engine

namespace game {

// The keys 1 to 7 dance a step, and Q, W, E, R and T a half one of the first couple. F holds all still for a moment, in another
// colour; G goes on at double speed; J brings the couples together again.
class AnimControl final : public engine::Component {
public:
    static void Describe(engine::Describer<AnimControl>& type);
    void EachFrame() override;

private:
    using Dancers = std::vector<engine::Ref<engine::Animator>>; // him and her, one couple after the other
    void Dance(const std::string& state, size_t dancers);
    void Freeze();
    void UnfreezeAnim() { m_animTargetSpeed = 1; }
    void AlignCouples();

    Dancers m_dancers;
    std::string m_step = "Static_";
    std::string m_halfStep = "Half_";
    engine::Ref<engine::Camera> m_camera;
    std::vector<engine::Colour> m_tileColours;
    float m_freezeTime = 1;
    float m_animSpeed = 1;
    float m_animTargetSpeed = 1;
};

// Stays beside a couple wherever it dances.
class DanceCamera final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceCamera>& type);
    void WhenStarted() override;
    void EachFrame() override;

private:
    void Ease(float part);

    engine::Ref<engine::Transform> m_male_root;
    engine::Ref<engine::Transform> m_camRoot;
    engine::Ref<engine::Transform> m_camArm; // below it
    float m_heightTarget = 1;
    float m_distTarget = 5;
    float m_rotAngleTarget = 0;     // in degrees
    engine::Vector3 m_now{0, 0, 0}; // angle, height and distance
};

} // namespace game
