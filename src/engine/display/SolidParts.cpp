/*
 * Lays rectangles into the depth buffer without touching colour, so what is drawn behind them
 * later fails the depth test. MakeVertices turns the collected parts into four corners each, and
 * Draw uploads those when they differ from the last upload.
 */
#include "engine/display/SolidParts.h"

#include "engine/display/AtlasPage.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Shader.h"
#include "engine/display/VertexLayout.h"

#include <GLES3/gl3.h>

namespace engine {

namespace {

// The z is written after the matrix, so the view moves the corners but does not decide their
// depth.
constexpr std::string_view kVertexShader = R"(
layout(location = 0) in vec3 a_position;
uniform mat4 u_matrix;
void main() {
    gl_Position = u_matrix * vec4(a_position.xy, 0, 1);
    gl_Position.z = a_position.z;
}
)";
constexpr std::string_view kFragmentShader = R"(
out vec4 o_colour;
void main() {
    o_colour = vec4(0);
}
)";

} // namespace

// False when there are none: a picture that is still being read hides nothing.
bool SolidParts::MakeVertices() {
    m_vertices.clear();
    for (const Part& part : m_parts) {
        if (!AtlasPage::Expect(part.texture))
            continue;
        // A later picture gets a smaller depth: first vertex 4 gives 1 - 4.5 / 65536, first vertex
        // 8 gives 1 - 8.5 / 65536. The half keeps it between two whole steps.
        const float depth = 1 - (float(part.firstVertex) + 0.5f) * kDepthStep;
        const Rect& area = part.area;
        for (const Vector2 corner : {Vector2(area.x, area.y), Vector2(area.x, area.Top()), Vector2(area.Right(), area.Top()),
                                     Vector2(area.Right(), area.y)})
            m_vertices.emplace_back(corner, depth);
    }
    return !m_vertices.empty();
}

void SolidParts::Draw(const Matrix4& view) {
    GraphicsDevice::Clear(nullptr, true); // the world has left its own depth, which would hide the UI
    static auto* const shader = new Shader(kVertexShader, kFragmentShader);
    if (!MakeVertices() || !shader->Use())
        return;
    const bool isNew = !m_vertexArray;
    glBindVertexArray(m_vertexArray.Make());
    // A new vertex array has no buffers yet, so it is filled even if the corners are the same as
    // before.
    if (isNew || m_vertices != m_uploaded) {
        std::vector<uint32_t> indices;
        for (uint32_t first = 0; first < m_vertices.size(); first += 4)
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3})
                indices.push_back(first + corner);
        GraphicsDevice::UploadIndices(m_indexBuffer.Make(), indices.data(), indices.size() * sizeof(uint32_t), true);
        GraphicsDevice::UploadVertices(m_vertexBuffer.Make(), m_vertices.data(), m_vertices.size() * sizeof(Vector3), true);
        m_uploaded = m_vertices;
    }
    // Comes after the upload, as the layout remembers the vertex buffer that is bound at this
    // moment.
    if (isNew)
        DefineVertex(sizeof(Vector3), {{3, GL_FLOAT, 0}});
    GraphicsDevice::SetState({.writesDepth = true, .writesColour = false});
    shader->Set(Uniform::Matrix, view);
    GraphicsDevice::DrawTriangles(0, m_vertices.size() / 4 * 6);
    glBindVertexArray(0);
}

} // namespace engine
