// Shows the 3D world within a rectangle of the UI, which must be see-through there.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace game {

// On the camera.
class StageCamera final : public engine::Component {
public:
    static void Describe(engine::Describer<StageCamera>& type);
    void EachLateFrame() override;

private:
    engine::Ref<engine::RectTransform> m_stage;
    engine::Rect m_area; // in pixels
};

} // namespace game
