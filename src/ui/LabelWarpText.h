// Bends a text along a curve, as on a banner.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/text/Text.h"

namespace game {

// Beside the text.
class LabelWarpText final : public engine::Component {
public:
    static void Describe(engine::Describer<LabelWarpText>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    void WrapText(engine::CanvasMesh& mesh, std::span<const engine::TextMesh::Quad> quads);

    engine::AnimationCurve m_vertexCurve{
        {{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}}; // height by the place from left to right
    float m_curveScale = 1;
};

} // namespace game
