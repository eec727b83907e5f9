// On what holds the menu's camera: a face that is looked at from near stays in the middle, however the dancer moves.
#pragma once
#include "engine/display/Camera.h"

namespace game {

class FaceInView final : public engine::Component {
public:
    static void Describe(engine::Describer<FaceInView>& type);
    void EachLateFrame() override;

private:
    // How far the face is beside the middle; 0 while nobody looks at it.
    float FindDistanceToMiddle() const;

    engine::Ref<engine::Camera> m_camera;
    float m_near = 2.4f; // metres
    float m_speed = 4;   // the part of the way that it makes good in a second, at first
    float m_offset = 0;
};

} // namespace game
