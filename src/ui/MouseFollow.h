// Something in the 3D world that follows the finger.
#pragma once
#include "engine/display/Camera.h"

namespace game {

class MouseFollow final : public engine::Component {
public:
    static void Describe(engine::Describer<MouseFollow>& type);
    void WhenEnabled() override;
    void EachFrame() override;

private:
    float m_speed = 15;
    float m_distanceFromCamera = 5;
    bool m_ignoreTimeScale = false;
    engine::Ref<engine::Camera> m_camera;           // the main one unless set
    engine::Asset<engine::Texture> m_renderTexture; // becomes as large as the screen
};

} // namespace game
