/*
 * Bends the mesh of the text beside it. While enabled it lends the text a callback, and the
 * callback moves and turns the four corners of each letter by a curve over the width of the text.
 */
#include "ui/LabelWarpText.h"

#include <cmath>

namespace game {

using engine::Vector2;

void LabelWarpText::Describe(engine::Describer<LabelWarpText>& type) {
    type.Base<Component>()
        .Field<&LabelWarpText::m_vertexCurve>("m_vertexCurve")
        .Field<&LabelWarpText::m_curveScale>("m_curveScale");
}

void LabelWarpText::WhenEnabled() {
    if (auto* const text = GetComponent<engine::Text>())
        text->SetMeshChange(engine::Bind<&LabelWarpText::WrapText>(this));
}

void LabelWarpText::WhenDisabled() {
    if (auto* const text = GetComponent<engine::Text>())
        text->SetMeshChange(nullptr);
}

// Each letter stands on the curve and turns with it.
void LabelWarpText::WrapText(engine::CanvasMesh& mesh, std::span<const engine::TextMesh::Quad> quads) {
    constexpr float kStep = 0.0001f;
    const engine::Rect bounds = GetComponent<engine::Text>()->GetLayout().GetBounds();
    // A text without width would make the division below fail.
    if (bounds.width <= 0)
        return;
    std::vector<engine::CanvasVertex>& vertices = mesh.EditVertices();
    for (const engine::TextMesh::Quad& quad : quads) {
        // From 0 at the left edge to 1 at the right.
        const float place = (quad.pivot.x - bounds.x) / bounds.width;
        const float height = m_vertexCurve.Evaluate(place) * m_curveScale;
        const float next = m_vertexCurve.Evaluate(place + kStep) * m_curveScale;
        // The slope between two close points gives the angle. At a width of 200 the run is 0.02,
        // so a rise of 0.02 turns the letter by 45 degrees.
        const float angle = std::atan2(next - height, bounds.width * kStep);
        const float cosine = std::cos(angle), sine = std::sin(angle);
        for (uint32_t i = quad.firstVertex; i < quad.firstVertex + 4; ++i) {
            // Turned about the letter's own pivot, then raised; the depth stays.
            const Vector2 arm = Vector2(vertices[i].position) - quad.pivot;
            const Vector2 turned(arm.x * cosine - arm.y * sine, arm.x * sine + arm.y * cosine);
            vertices[i].position = engine::Vector3(quad.pivot + turned + Vector2(0, height), vertices[i].position.z);
        }
    }
}

} // namespace game
