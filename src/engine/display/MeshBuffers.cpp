/*
 * Packs vertices into compact records and sends them to the graphics card in two buffers under one
 * vertex array. What blend shapes move lies in one buffer and all the rest in the other, so a
 * changing face sends only the first. Meshes of one part can go through Pack on any thread and
 * then through Upload on the thread with the GL context; others are packed and uploaded in one
 * call. Draw relies on the ranges of indices that either Upload leaves in m_parts.
 */
#include "engine/display/MeshBuffers.h"

#include "engine/display/GraphicsDevice.h"
#include "engine/display/Mesh.h"
#include "engine/display/VertexLayout.h"

#include <GLES3/gl3.h>
#include <cstddef>
#include <utility>

namespace engine {

namespace {

// What blend shapes change. Faces do in every frame.
struct Form {
    Vector3 position;
    int8_t normal[4];
};
struct Look {
    uint16_t colour[4];
    Vector2 uv;
    uint8_t weights[4];
    uint8_t bones[4];
    uint8_t surface[4]; // only the first counts
};

// Rounds to the nearest, halves away from zero: 0.5 with 127 gives 63.5 and so 64, and -0.5 gives
// -64. For unsigned types the callers first raise negative values to 0, which would wrap around
// otherwise.
template <class Integer>
Integer Pack(float value, float most) {
    const float scaled = std::clamp(value, -1.f, 1.f) * most;
    return Integer(int(scaled + (scaled < 0 ? -0.5f : 0.5f))); // lround is a call, and faces need thousands in each frame
}

Form MakeForm(const Vector3& position, const Vector3& normal) {
    return {position, {Pack<int8_t>(normal.x, 127), Pack<int8_t>(normal.y, 127), Pack<int8_t>(normal.z, 127), 0}};
}

Look MakeLook(const Mesh& mesh, size_t i) {
    // What the mesh lacks stays at these values: white, and the full weight on bone 0.
    Look look{.colour = {65535, 65535, 65535, 65535}, .uv = {0, 0}, .weights = {255}, .bones = {}, .surface = {}};
    if (i < mesh.colours.size()) {
        const Colour& colour = mesh.colours[i];
        const float channels[4] = {colour.r, colour.g, colour.b, colour.a};
        for (int channel = 0; channel < 4; ++channel)
            look.colour[channel] = Pack<uint16_t>(std::max(channels[channel], 0.f), 65535);
    }
    if (i < mesh.uvs[0].size())
        look.uv = mesh.uvs[0][i];
    if (i < mesh.surfaces.size())
        look.surface[0] = mesh.surfaces[i];
    if (i < mesh.weights.size()) {
        // The first weight takes what rounding leaves, so that the sum is exactly 1.
        int left = 255;
        // Runs from 3 down to 0 and ends when the unsigned counter wraps around to a huge value.
        // The first weight comes last, when the others are known: for 0.5 and 0.5 the second
        // becomes 128 and the first 127, where rounding both would make 256.
        for (size_t bone = 3; bone < 4; --bone) {
            look.bones[bone] = mesh.weights[i].bones[bone];
            look.weights[bone] =
                bone ? Pack<uint8_t>(std::max(mesh.weights[i].weights[bone], 0.f), 255) : uint8_t(std::max(left, 0));
            left -= look.weights[bone];
        }
    }
    return look;
}

void DefineForm() {
    DefineVertex(sizeof(Form), {{3, GL_FLOAT, offsetof(Form, position)}, {3, GL_BYTE, offsetof(Form, normal)}});
}

void DefineLook() {
    DefineVertex(sizeof(Look),
                 {{4, GL_UNSIGNED_SHORT, offsetof(Look, colour)},
                  {2, GL_FLOAT, offsetof(Look, uv)},
                  {4, GL_UNSIGNED_BYTE, offsetof(Look, weights)},
                  {4, GL_UNSIGNED_BYTE, offsetof(Look, bones), true},
                  {1, GL_UNSIGNED_BYTE, offsetof(Look, surface), true}},
                 2);
}

void PackForms(std::span<const Vector3> positions, std::span<const Vector3> normals, std::vector<Form>& forms) {
    forms.resize(positions.size());
    for (size_t i = 0; i < positions.size(); ++i)
        forms[i] = MakeForm(positions[i], i < normals.size() ? normals[i] : Vector3(0, 0, 1));
}

void PackLooks(const Mesh& mesh, std::vector<Look>& looks) {
    looks.resize(mesh.positions.size());
    for (size_t i = 0; i < looks.size(); ++i)
        looks[i] = MakeLook(mesh, i);
}

} // namespace

struct MeshBuffers::Packed {
    std::vector<Form> forms;
    std::vector<Look> looks;
    std::vector<uint32_t> indices;
};

std::shared_ptr<const MeshBuffers::Packed> MeshBuffers::Pack(const Mesh& mesh) {
    const auto packed = std::make_shared<Packed>();
    PackForms(mesh.positions, mesh.normals, packed->forms);
    PackLooks(mesh, packed->looks);
    // Takes the first part only, so the mesh must have at least one.
    packed->indices = mesh.parts.front();
    return packed;
}

void MeshBuffers::Upload(const Packed& packed, uint32_t version) {
    m_version = version;
    m_parts = {{0, packed.indices.size()}};
    UploadForm(packed);
    UploadRest(packed, packed.indices);
}

void MeshBuffers::Upload(const Mesh& mesh, std::span<const Vector3> positions, std::span<const Vector3> normals,
                         uint32_t version) {
    if (Has(version))
        return;
    static Packed packed; // keeps its memory: particles are new in every frame
    // A caller with positions of its own gets only the form replaced once everything has been
    // uploaded. Assigning another mesh sets m_version to 0, which brings the rest along again.
    const bool hasRest = m_vertexArray && m_version && positions.data() != mesh.positions.data(); // only its form has changed
    m_version = version;
    PackForms(positions, normals, packed.forms);
    UploadForm(packed);
    if (hasRest)
        return;
    PackLooks(mesh, packed.looks);
    // A single part is uploaded straight from the mesh, without a copy. Several are put end to
    // end: parts of 300 and 60 indices begin at 0 and 300. The indices themselves stay as they
    // are, since all parts share the vertices.
    const bool isOne = mesh.parts.size() == 1;
    packed.indices.clear();
    m_parts.clear();
    size_t count = 0;
    for (const std::vector<uint32_t>& triangles : mesh.parts) {
        m_parts.push_back({count, triangles.size()});
        count += triangles.size();
        if (!isOne)
            packed.indices.insert(packed.indices.end(), triangles.begin(), triangles.end());
    }
    UploadRest(packed, isOne ? mesh.parts.front() : packed.indices);
}

void MeshBuffers::UploadForm(const Packed& packed) {
    // Asked before Make, which fills the handle. The vertex array remembers the layout and its
    // buffer, so defining it once is enough for later uploads to the same buffer.
    const bool isNew = !m_form;
    glBindVertexArray(m_vertexArray.Make());
    GraphicsDevice::UploadVertices(m_form.Make(), packed.forms.data(), packed.forms.size() * sizeof(Form), false);
    if (isNew)
        DefineForm();
    glBindVertexArray(0);
}

void MeshBuffers::UploadRest(const Packed& packed, std::span<const uint32_t> indices) {
    const bool isNew = !m_look;
    // Must be bound before the indices are uploaded, as the binding of an index buffer belongs to
    // the vertex array.
    glBindVertexArray(m_vertexArray.Make());
    GraphicsDevice::UploadIndices(m_indices.Make(), indices.data(), indices.size_bytes(), false);
    GraphicsDevice::UploadVertices(m_look.Make(), packed.looks.data(), packed.looks.size() * sizeof(Look), false);
    if (isNew)
        DefineLook();
    glBindVertexArray(0);
}

void MeshBuffers::Draw(size_t part) const {
    // Also covers buffers that nothing was uploaded to, as their m_parts is empty.
    if (part >= m_parts.size() || !m_parts[part].indexCount)
        return;
    glBindVertexArray(m_vertexArray.Get());
    GraphicsDevice::DrawTriangles(m_parts[part].firstIndex, m_parts[part].indexCount);
    glBindVertexArray(0);
}

} // namespace engine
