// Takes a piece out of a mesh once, before it is first seen: all triangles whose middle lies in a box.
#pragma once
#include "engine/core/Component.h"

namespace engine {
class SkinnedMeshRenderer;
} // namespace engine

namespace game {

class CropSkinnedMesh final : public engine::Component {
public:
    static void Describe(engine::Describer<CropSkinnedMesh>& type);
    void WhenStarted() override;

private:
    engine::Ref<engine::SkinnedMeshRenderer> m_smr;
    engine::Ref<engine::SceneObject> m_clipCube; // its place and scale are the box, in the mesh's own space
};

// Makes the light run smoothly over the seam between two meshes: the second takes over normals of the first.
class CharacterNormalAlign final : public engine::Component {
public:
    static void Describe(engine::Describer<CharacterNormalAlign>& type);
    void WhenStarted() override { Align(); }

private:
    void Align();

    engine::Ref<engine::SkinnedMeshRenderer> m_smr_A;
    engine::Ref<engine::SkinnedMeshRenderer> m_smr_B;
    engine::Vector3 m_boundsMin{0, 0, 0}; // where the seam lies, in the space of the meshes
    engine::Vector3 m_boundsMax{0, 0, 0};
    float m_tolerance = 0; // how far apart one point may be in the two
};

} // namespace game
