/*
 * Shows a particle system in space by rebuilding one mesh late in the frame. AddParticles fills
 * m_quads with squares turned to the main camera, and their corners are then copied into the mesh
 * that WhenCreated made. Everything in the mesh is in the object's own space, so camera directions
 * and world particles go through the inverse of its matrix.
 */
#include "engine/animation/ParticleRenderer.h"

#include "engine/animation/ParticleMesh.h"
#include "engine/core/Transform.h"
#include "engine/display/Camera.h"
#include "engine/display/ColourSpace.h"
#include "engine/display/Sprite.h"

#include <glm/geometric.hpp>
#include <glm/gtc/matrix_inverse.hpp>

namespace engine {

namespace {

constexpr int kOrder = 20; // in front of glass and haze

Asset<Material> MakeMaterial(const ParticleSettings& settings) {
    const auto material = std::make_shared<Material>("Unlit");
    material->blend = Material::Blend::Cover;
    material->isTwoSided = true;
    material->order = kOrder;
    if (settings.sprite)
        material->SetTexture("_MainTex", settings.sprite->texture);
    return Asset<Material>(material);
}

// Red is in the lowest byte and alpha in the highest, which has to match PackColour.
Colour Unpack(uint32_t colour) {
    const auto channel = [colour](int shift) { return float(colour >> shift & 255) / 255; };
    return {channel(0), channel(8), channel(16), channel(24)};
}

} // namespace

void ParticleRenderer::Describe(Describer<ParticleRenderer>& type) {
    type.Base<MeshRenderer>();
}

void ParticleRenderer::WhenCreated() {
    m_system = GetComponent<ParticleSystem>();
    const auto mesh = std::make_shared<Mesh>();
    mesh->parts.resize(1);
    SetMesh(Asset<Mesh>(mesh));
    if (!m_system)
        return;
    const ParticleSettings& settings = m_system->GetSettings();
    // A square takes six indices, three for each of its two triangles.
    mesh->parts[0].reserve(size_t(settings.maxParticles) * 6);
    SetMaterials({settings.material ? settings.material : MakeMaterial(settings)});
}

void ParticleRenderer::EachLateFrame() {
    const Camera* const camera = Camera::GetMain();
    if (!m_system || !camera)
        return;
    Mesh& mesh = *GetMesh();
    // Skips the work only when the mesh is empty too, so that the frame after the last particle
    // still clears it.
    if (m_system->GetParticles().empty() && mesh.positions.empty())
        return;
    const Matrix4 fromWorld = glm::affineInverse(GetTransform().GetWorldMatrix());
    // The 0 leaves the object's position out of a direction, and normalizing takes out its scale,
    // since AddParticles expects directions of length 1.
    const auto turn = [&](Vector3 direction) {
        return glm::normalize(Vector3(fromWorld * Vector4(camera->GetTransform().TransformDirection(direction), 0)));
    };
    const bool isLocal = m_system->GetSettings().space == ParticleSettings::Space::Local;
    m_quads.Clear();
    AddParticles(*m_system, isLocal ? Matrix4(1) : fromWorld, turn({-1, 0, 0}), turn({0, 1, 0}), {1, 1, 1, 1}, m_quads);

    // Clearing keeps the memory of the lists for the next frame.
    mesh.positions.clear();
    mesh.colours.clear();
    mesh.uvs[0].clear();
    for (const CanvasVertex& vertex : m_quads.GetVertices()) {
        mesh.positions.push_back(vertex.position);
        mesh.colours.push_back(ToLinear(Unpack(vertex.colour)));
        mesh.uvs[0].push_back(vertex.uv);
    }
    mesh.parts[0] = m_quads.GetIndices();
    mesh.MarkChanged();
}

} // namespace engine
