// Cuts away the part of a mesh that lies inside a clipping volume.
#pragma once
#include "engine/core/Routine.h"
#include "engine/display/Mesh.h"
#include "fashion/IClippingVolume.h"

#include <array>
#include <unordered_map>
#include <vector>

namespace game {

struct BoneWeightLerper {
    // Between two vertices: the four bones that count most, as one whole.
    static engine::Mesh::BoneWeights Lerp(const engine::Mesh::BoneWeights& a, const engine::Mesh::BoneWeights& b, float fraction);
};

// Triangles that cross the volume's surface are cut along it. From there the removal spreads to all that hangs together inside.
class MeshClipper {
public:
    enum class Islands { Stay, Go }; // what lies inside without touching a cut

    // Changes the mesh when it ends. It often asks whether to go on in this frame.
    static engine::Routine Clip(std::shared_ptr<engine::Mesh> mesh, std::shared_ptr<const IClippingVolume> volume,
                                Islands islands = Islands::Stay);

private:
    using Triangle = std::array<uint32_t, 3>;
    static constexpr int kNone = -1;
    struct EdgeClipResult {
        uint32_t outside;
        uint32_t inside;
        float frac; // of the way from outside to inside
    };
    struct EdgeInfo {
        bool inside = false;
        int firstTriangle = kNone; // a list: m_nextOnEdge goes on
    };

    MeshClipper(engine::Mesh& mesh, const IClippingVolume& volume, Islands islands);

    uint32_t VertID(uint32_t index);
    uint64_t GetEdgeID(uint32_t a, uint32_t b);
    int ClipEdge(uint32_t outside, uint32_t inside);
    EdgeInfo& AddEdge(uint32_t a, uint32_t b, bool inside);
    void AddTriangle(const Triangle& triangle);
    int ClipForward(uint32_t a, uint32_t b, int bc, uint32_t c, int cd, uint32_t d);

    bool IsInside(const engine::Vector3& place) const;
    void ClipTriangle(uint32_t p, uint32_t q, uint32_t r);
    void SpreadInside();
    void AddNewVerts();
    std::vector<std::vector<uint32_t>> FinalTris();

    engine::Mesh& m_mesh;
    const IClippingVolume& m_volume;
    const Islands m_islands;
    std::vector<engine::Vector3> m_newVerts; // those of the mesh, then those of the cuts
    std::vector<EdgeClipResult> m_cuts;      // for each vertex of a cut
    std::vector<Triangle> m_newTris;
    std::vector<size_t> m_partEnds;                  // in m_newTris, for each part of the mesh
    std::vector<int> m_nextOnEdge;                   // for each corner of a triangle, another triangle of that edge
    std::unordered_map<uint64_t, int> m_clipResults; // the vertex that cuts an edge on the way from one end to the other
    std::unordered_map<uint64_t, EdgeInfo> m_edges;

    // Vertices in one place are one, whatever their pictures say.
    struct PlaceHash {
        size_t operator()(const engine::Vector3& place) const;
    };
    std::unordered_map<engine::Vector3, uint32_t, PlaceHash> m_vertIDs;
    std::vector<int> m_vertIDsDirect;
};

} // namespace game
