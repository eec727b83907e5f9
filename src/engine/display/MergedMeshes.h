// Joins what stands still in the 3D world: one draw call for each material instead of one for each piece of scenery.
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Maths.h"
#include "engine/display/Mesh.h"

#include <memory>
#include <span>
#include <vector>

namespace engine {

class Material;
class MeshRenderer;

// Renderers that have not moved for a while are merged; those that move again are taken out and stay out longer.
class MergedMeshes {
public:
    struct Group {
        Asset<Material> material;
        int layer;
        uint64_t signature; // of all members: who, where and what
        Vector3 origin;
        Vector3 middle; // of its triangles
        std::unique_ptr<Mesh> mesh;
    };

    // Once a frame, before drawing. What is near the eye then comes first, so that it hides the rest before that is painted.
    void Refresh(std::span<MeshRenderer* const> renderers, const Vector3& eye);
    const std::vector<Group>& GetGroups() const { return m_groups; }

private:
    struct Member {
        const Material* material;
        int layer;
        MeshRenderer* renderer;
        size_t part;
    };
    static uint64_t GetSignature(std::span<const Member> members);
    static void Merge(Group& group, std::span<const Member> members, const Vector3& eye);
    static void SortTriangles(Group& group, const Vector3& eye);

    uint64_t m_signature = 0; // of all members at the last refresh
    std::vector<Member> m_members;
    std::vector<Group> m_groups;
};

} // namespace engine
