// How the camera follows the couple in a level: it turns about them, comes closer and goes back, and never cuts off a head or a
// shoe.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

#include <vector>

namespace engine {
class Camera;
}

namespace game {

class DancersCamera {
public:
    static void Describe(engine::Describer<DancersCamera>& type);

    struct View {
        float distance = 0;
        float height = 0;
        float yaw = 0;   // in degrees
        float dolly = 0; // to the side
    };

    // Parts of the way that it makes in a second.
    struct Pace {
        float distance = 0.5f;
        float height = 0.5f;
        float yaw = 0.5f;
    };

    // Its place in the menu is where the scene has put it.
    void RememberMenuPlace();
    void SetToMenu();
    void JumpTo(const View& view);
    // What it turns about, instead of the middle of the stage, until it jumps somewhere else. It is there at once, or follows.
    void TurnAbout(engine::Vector3 place, bool follows);
    void EaseTo(const View& view) { m_target = view; }
    const View& GetView() const { return m_now; }
    View GetIdleView() const { return {m_cameraDistIdle, m_camHeightIdle}; }

    // Follows the middle of the couple from side to side once it leaves the middle of the stage.
    void FollowSideways(float offset);
    void Move(float seconds, const Pace& pace);
    // Rises, sinks or goes back until the heads, and the floor where the feet are, are in the picture.
    using Joints = std::vector<engine::Ref<engine::Transform>>;
    void KeepInView(const engine::Camera& camera, const Joints& heads, const Joints& toes);

    void Apply(const View& view);

private:
    engine::Ref<engine::Transform> m_camRotNode;  // turns and rises
    engine::Ref<engine::Transform> m_camDistNode; // below it: goes back
    float m_cameraDistIdle = 2.5f;
    float m_camHeightIdle = 0.6f;
    float m_coveredAbove = 0; // share of the picture's height that bars hide
    float m_ownDistance = 0;  // of the camera below the nodes, where views count it in
    float m_ownHeight = 0;

    engine::Vector3 m_centre{0, 0, 0};
    engine::Vector3 m_centreTarget{0, 0, 0};
    View m_menu;
    View m_now;
    View m_target;
};

} // namespace game
