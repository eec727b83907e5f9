// Particles as triangles, for the UI and for cameras.
#pragma once
#include "engine/animation/ParticleSystem.h"
#include "engine/display/CanvasMesh.h"

namespace engine {

// Adds a square for each particle. The matrix leads from the particles' space to the mesh's, where the two directions, of length
// 1, are those of the picture: a camera gives its own, so that the squares face it.
void AddParticles(const ParticleSystem& system, const Matrix4& toMesh, Vector3 right, Vector3 up, const Colour& tint,
                  CanvasMesh& mesh);

} // namespace engine
