// Joins what the 3D world is made of: a few draw calls for a place, however many pieces of scenery it has.
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Maths.h"
#include "engine/core/Object.h"
#include "engine/display/Material.h"
#include "engine/display/MeshBuffers.h"

#include <memory>
#include <span>
#include <vector>

namespace engine {

class MeshRenderer;
class Texture;

// A draw call takes all that is drawn in the same way. Each piece keeps a matrix of its own, so it may move; only pieces that
// come, go or change their mesh have the triangles joined anew.
class MergedMeshes {
public:
    struct Piece {
        Ref<MeshRenderer> renderer;
        size_t lastBone; // the end of its bones among those of all pieces
    };
    // What all in a draw call have in common.
    struct Look {
        int layer;
        bool isSkinned;
        int order;
        Material::Blend blend;
        bool isTwoSided;
        std::string_view shader;
        const Texture* texture;
        auto operator<=>(const Look&) const = default;
    };
    struct Group {
        Look look;
        std::vector<Asset<Material>> materials; // the vertices tell which is theirs
        std::vector<Piece> pieces;
        std::vector<uint64_t> members; // sorted
        size_t triangleCount = 0;
        Vector3 middle{0, 0, 0}; // of its vertices
        MeshBuffers buffers;
    };

    // Once a frame, before drawing. What is near the eye then comes first, so that it hides the rest before that is painted.
    void Refresh(std::span<MeshRenderer* const> renderers, const Vector3& eye);
    const std::vector<std::unique_ptr<Group>>& GetGroups() const { return m_groups; }
    // Whether a group has it already.
    static bool Has(const MeshRenderer& renderer);
    // Stars by day, and lamps that are off: they are left out.
    static bool IsFaded(const Material& material);
    // The matrices of all pieces relative to the eye. What has gone since the last refresh shrinks to nothing.
    static void AddBoneRows(const Group& group, const Vector3& eye, std::vector<Vector4>& rows);

private:
    // A sub-mesh that is seen.
    struct Member {
        uint64_t id; // another one with another mesh or material
        Look look;
        const Material* material;
        size_t boneCount;
        size_t triangleCount;
        MeshRenderer* renderer;
        size_t part;
    };
    static Look GetLook(const Material& material, int layer, bool isSkinned);
    void Collect(std::span<MeshRenderer* const> renderers);
    void FindLoose();
    // As many from the first one on as a draw call can take.
    static std::span<const Member> FindGroup(std::span<const Member> members);
    // What one member brings into a group's mesh, which other threads put together.
    struct Source {
        const Mesh* mesh;
        size_t part;
        size_t boneCount;
        size_t firstBone;
        uint8_t surface;
        Matrix4 world;
    };
    static std::vector<Source> AddMembers(std::span<const Member> members, Group& group);
    static std::shared_ptr<const MeshBuffers::Packed> Join(const std::vector<Source>& sources, const Vector3& eye, Group& group);
    void JoinLoose(const Vector3& eye);

    uint64_t m_signature = 0; // of all members at the last refresh
    std::vector<Member> m_members;
    std::vector<Member> m_loose; // have no group yet
    std::vector<std::unique_ptr<Group>> m_groups;
};

} // namespace engine
