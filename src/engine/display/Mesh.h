// Shapes made of triangles, with everything about their vertices within reach of code.
#pragma once
#include "engine/core/Maths.h"
#include "engine/display/MeshBuffers.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// Lists other than the positions may be empty; those that are not have an entry for each vertex. Call MarkChanged after writing.
class Mesh {
public:
    struct BoneWeights {
        std::array<uint8_t, 4> bones{};
        std::array<float, 4> weights{}; // their sum is 1
    };
    // Another form of the mesh, as the differences of the vertices that it moves.
    struct BlendShape {
        std::string name;
        std::vector<uint32_t> vertices;
        std::vector<Vector3> positions;
        std::vector<Vector3> normals; // may be empty
    };

    std::vector<Vector3> positions;
    std::vector<Vector3> normals;
    std::vector<Vector4> tangents;
    std::vector<Colour> colours; // linear; what alpha means is up to the material
    std::array<std::vector<Vector2>, 4> uvs;
    std::vector<BoneWeights> weights;
    std::vector<uint8_t> surfaces;      // where several materials share a sub-mesh: which of them the vertex has
    std::vector<Matrix4> bindPoses;     // for each bone, from the mesh to the bone at rest
    std::vector<std::string> boneNames; // for each bone, that of its object
    std::vector<BlendShape> blendShapes;
    // Triangles of each sub-mesh, three vertices each. One material belongs to each.
    std::vector<std::vector<uint32_t>> parts;

    // Tells that it was written to. Indices out of range are taken out.
    void MarkChanged();
    uint32_t GetVersion() const { return m_version; }

    struct Bounds {
        Vector3 low{0, 0, 0};
        Vector3 high{0, 0, 0};
    };
    const Bounds& GetBounds() const { return m_bounds; }
    // Where a bone is at rest; none for one that the mesh does not hang on.
    std::optional<Vector3> FindBone(std::string_view name) const;

    // What the graphics card has of it, brought up to date.
    const MeshBuffers& GetBuffers();

private:
    uint32_t m_version = 0;
    Bounds m_bounds;
    MeshBuffers m_buffers;
};

} // namespace engine
