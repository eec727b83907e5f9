/*
 * Tests a clipping volume built from a mesh of separate closed boxes, asking it for points inside
 * and for the distance at which a ray enters. Two boxes face outwards and one is inside out, which
 * must count as no volume at all.
 */
#include "engine/display/Mesh.h"
#include "fashion/PlaneClippingVolume.h"

#include <gtest/gtest.h>

using engine::Vector3;

namespace {

// Its corners are numbered by their bits: x, y, z. Pictures have each side apart.
void AddBox(engine::Mesh& mesh, const Vector3& low, const Vector3& high, bool isInsideOut = false) {
    // Corner 5 is binary 101: high x, low y, high z. Each row runs round its side so that the
    // triangles face outwards.
    static constexpr uint32_t kSides[6][4] = {{0, 4, 6, 2}, {1, 3, 7, 5}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 2, 3, 1}, {4, 5, 7, 6}};
    mesh.parts.resize(1);
    for (const auto& side : kSides) {
        const uint32_t first = uint32_t(mesh.positions.size());
        for (const uint32_t corner : side)
            mesh.positions.push_back({corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z});
        // 3 - i turns 0, 1, 2 into 3, 2, 1, which reverses the winding.
        for (const uint32_t i : {0, 1, 2, 0, 2, 3})
            mesh.parts[0].push_back(first + (isInsideOut ? 3 - i : i));
    }
    mesh.MarkChanged();
}

TEST(PlaneClipping, RaysEnterTheHullsFromOutside) {
    engine::Mesh mesh;
    AddBox(mesh, {1, 0, 0}, {2, 2, 2});
    AddBox(mesh, {5, 0, 0}, {6, 2, 2});
    AddBox(mesh, {8, 0, 0}, {9, 2, 2}, true);
    const game::PlaneClippingVolume volume(mesh);
    EXPECT_TRUE(volume.Contains({1.5f, 1, 1}));
    EXPECT_FALSE(volume.Contains({3, 1, 1}));
    EXPECT_FALSE(volume.Contains({8.5f, 1, 1}));

    struct Case {
        const char* name;
        Vector3 origin, direction;
        float longest;
        std::optional<float> distance;
    };
    // From x = 7 to the left, the second box is entered after 1 and the first after 5; 5 is
    // expected, so the order in the mesh decides, not the distance. From 5.5 to the right only the
    // box that is inside out lies ahead, and it gives nothing.
    const Case cases[] = {
        {"into the first", {0, 1, 1}, {1, 0, 0}, 10, 1},
        {"through the second: the first one counts", {7, 1, 1}, {-1, 0, 0}, 10, 5},
        {"out of the first into the second", {1.5f, 1, 1}, {1, 0, 0}, 10, 3.5f},
        {"only out", {5.5f, 1, 1}, {1, 0, 0}, 10, std::nullopt},
        {"too short", {0, 1, 1}, {1, 0, 0}, 0.5f, std::nullopt},
        {"past them", {0, 3, 1}, {1, 0, 0}, 10, std::nullopt},
        {"between them", {3, 3, 1}, {0, -1, 0}, 10, std::nullopt},
        {"along an edge", {0, 2, 1}, {1, 0, 0}, 10, 1},
    };
    for (const Case& test : cases)
        EXPECT_EQ(volume.Raycast(test.origin, test.direction, test.longest), test.distance) << test.name;
}

} // namespace
