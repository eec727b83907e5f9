// Shows the 3D world above the board. The UI must be see-through there.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace game {

// On the camera.
class StageCamera final : public engine::Component {
public:
    static void Describe(engine::Describer<StageCamera>& type);
    void EachLateFrame() override;

    // How the dancers are seen. 0: as on a stage, 1: on a screen that is all theirs.
    void SetFullScreen(float share) { m_fullScreen = share; }

private:
    struct View {
        static void Describe(engine::Describer<View>& type);

        float fieldOfView = 40;
        float tilt = 0;      // downwards, in degrees
        float narrowest = 0; // width for a height of 1 in which the dancers have room; narrower ones show them smaller
    };

    engine::Ref<engine::RectTransform> m_lip; // of the stage: the picture begins at its middle. None: it fills the screen
    View m_stageView;
    View m_fullScreenView;
    float m_fullScreen = 0;
};

} // namespace game
