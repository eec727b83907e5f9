// A dimmer with a hole that closes in on something within a second.
#pragma once
#include "engine/core/Component.h"

namespace game {

class DimmerZoomIn final : public engine::Component {
public:
    static void Describe(engine::Describer<DimmerZoomIn>& type);
    void EachFrame() override;

    // Without the zoom it is there at once.
    void ShowDimmer(bool zoomIn);

private:
    float m_startLocalScale = 1; // where it ends
    float m_zoomInSpeed = 0;     // in scales a second
    bool m_zoomIn = false;
};

} // namespace game
