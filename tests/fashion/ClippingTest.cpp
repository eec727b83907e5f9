/*
 * Checks how clothes are cut and moved so that they don't show through one another, on meshes
 * small enough to work out by hand. Triangles are cut by a clipping volume that is one plain slab,
 * and the mesh passed in is changed in place. Jewels, necklaces and leg wear go through functions
 * that return a mesh for the piece that moved, or nothing where it stays as it is. Those meshes
 * carry bind poses that put their bones at known heights.
 */
#include "engine/display/Mesh.h"
#include "fashion/FitLegWear.h"
#include "fashion/MeshClipper.h"
#include "fashion/RestOnHair.h"
#include "support/TestGame.h"

#include <glm/geometric.hpp>
#include <gmock/gmock.h>

namespace {

using engine::Mesh;
using engine::Vector3;
using testing::ElementsAre;

// All that lies beyond x = 1, up to x = 9.
class Beyond final : public game::IClippingVolume {
    // Reports only entries into the slab, measured in lengths of direction. A ray from x = 0 along
    // (1, 0, 0) gets (1 - 0) / 1 = 1, one from x = 11 along (-1, 0, 0) gets (9 - 11) / -1 = 2.
    // Origins from 1 to 9 count as inside and get nothing. The early return also keeps direction.x
    // = 0 away from the division.
    std::optional<float> Raycast(const Vector3& origin, const Vector3& direction, float maxDistance) const override {
        const bool isLeft = origin.x < 1;
        if ((isLeft ? direction.x <= 0 : direction.x >= 0) || (!isLeft && origin.x <= 9))
            return std::nullopt;
        const float distance = ((isLeft ? 1.f : 9.f) - origin.x) / direction.x;
        return distance <= maxDistance ? std::optional(distance) : std::nullopt;
    }
};

std::shared_ptr<Mesh> MakeMesh(std::vector<Vector3> positions, std::vector<std::vector<uint32_t>> parts) {
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = std::move(positions);
    mesh->parts = std::move(parts);
    mesh->MarkChanged();
    return mesh;
}

class ClippingTest : public test::Game {
protected:
    static void Clip(const std::shared_ptr<Mesh>& mesh) {
        // Advanced in a tight loop without any frames between, so the mesh is finished when this
        // returns.
        const engine::Routine routine = game::MeshClipper::Clip(mesh, std::make_shared<Beyond>());
        while (routine.Advance()) {
        }
    }
};

TEST_F(ClippingTest, TrianglesEndAtTheVolume) {
    struct Case {
        const char* name;
        std::vector<Vector3> positions;
        std::vector<uint32_t> triangles;
        float area; // of what is left
    };
    // The second triangle keeps (0, 0), (1, 0), (1, 1), an area of 0.5. The third has an area of 2
    // and loses (1, 0), (2, 0), (1, 1), which leaves 1.5. In the last case the triangle 3, 5, 4
    // lies wholly in the slab and must go, so only the 0.5 of its neighbour is left.
    const Case cases[] = {
        {"outside", {{-1, 0, 0}, {0, 0, 0}, {0, 1, 0}}, {0, 1, 2}, 0.5f},
        {"one corner out", {{0, 0, 0}, {2, 0, 0}, {2, 2, 0}}, {0, 1, 2}, 0.5f},
        {"two corners out", {{0, 0, 0}, {2, 0, 0}, {0, 2, 0}}, {0, 1, 2}, 1.5f},
        {"what hangs on it", {{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {2, 0, 0}, {2, 2, 0}, {4, 1, 0}}, {0, 1, 2, 3, 5, 4}, 0.5f},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        const auto mesh = MakeMesh(test.positions, {test.triangles});
        Clip(mesh);
        const std::vector<uint32_t>& triangles = mesh->parts[0];
        float area = 0; // negative for triangles that were turned over
        // Adding to i, rather than subtracting from the unsigned size(), keeps this right for a
        // part with no triangles left.
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const Vector3 first = mesh->positions[triangles[i]];
            area += glm::cross(mesh->positions[triangles[i + 1]] - first, mesh->positions[triangles[i + 2]] - first).z / 2;
        }
        // Goes by the indices, so positions that no triangle uses are not judged.
        for (const uint32_t corner : triangles)
            EXPECT_LE(mesh->positions[corner].x, 1.0001f);
        EXPECT_NEAR(area, test.area, 0.001f);
    }
}

// A flower in the hair keeps its own colours.
TEST_F(ClippingTest, EachPartKeepsItsMaterial) {
    // The second part stays at x <= 0.5 and must come back with its own indices, so cutting the
    // first part may not renumber corners.
    const auto mesh =
        MakeMesh({{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 5, 0}, {0.5f, 5, 0}, {0, 6, 0}, {3, 0, 0}, {4, 0, 0}, {4, 1, 0}},
                 {{0, 1, 2}, {3, 4, 5}});
    Clip(mesh);
    ASSERT_EQ(mesh->parts.size(), 2u);
    EXPECT_EQ(mesh->parts[0].size(), 3u);
    EXPECT_THAT(mesh->parts[1], ElementsAre(3, 4, 5));
}

TEST_F(ClippingTest, JewelsAreLiftedOntoTheHair) {
    // A roof of hair at the height 1.6, above a head whose bone is at 1.3.
    const auto hair = MakeMesh({{-1, 1.6f, -1}, {-1, 1.6f, 1}, {1, 1.6f, 1}, {1, 1.6f, -1}}, {{0, 1, 2, 0, 2, 3}});
    // The bind pose shifts by -1.3, the height of the bone: 1.55 is 0.25 above it, 1.4 only 0.1.
    const auto makeJewel = [](float y) {
        const auto jewel = MakeMesh({{-0.02f, y, 0}, {0.02f, y, 0}, {0, y, 0.02f}}, {{0, 1, 2}});
        jewel->boneNames = {"head"};
        jewel->bindPoses = {engine::Matrix4(1)};
        jewel->bindPoses[0][3] = {0, -1.3f, 0, 1};
        return jewel;
    };
    const auto lifted = game::RestOnHair(*makeJewel(1.55f), *hair);
    ASSERT_TRUE(lifted);
    for (const Vector3& place : lifted->positions)
        EXPECT_NEAR(place.y, 1.602f, 0.002f);
    EXPECT_FALSE(game::RestOnHair(*makeJewel(1.62f), *hair)) << "lies on it already";
    EXPECT_FALSE(game::RestOnHair(*makeJewel(1.4f), *hair)) << "glasses";
}

TEST_F(ClippingTest, NecklacesLieOnTheDress) {
    // A flat sheet facing +z; the necklace starts 0.02 behind it.
    const auto dress = MakeMesh({{-1, 0, 0.1f}, {1, 0, 0.1f}, {1, 2, 0.1f}, {-1, 2, 0.1f}}, {{0, 1, 2, 0, 2, 3}});
    const auto necklace = MakeMesh({{-0.02f, 1.2f, 0.08f}, {0.02f, 1.2f, 0.08f}, {0, 1.22f, 0.08f}}, {{0, 1, 2}});
    necklace->boneNames = {"neck"};
    necklace->bindPoses = {engine::Matrix4(1)};
    necklace->bindPoses[0][3] = {0, -1.25f, 0, 1};
    const auto laid = game::RestOnDress(*necklace, *dress);
    ASSERT_TRUE(laid);
    for (const Vector3& place : laid->positions)
        EXPECT_GT(place.z, 0.1f);
}

// Something around the left leg, which stands at x = 0.1.
std::shared_ptr<Mesh> MakeTube(float radius, float low, float high, float turn) {
    constexpr uint32_t kSides = 12;
    std::vector<Vector3> positions;
    std::vector<uint32_t> triangles;
    for (uint32_t i = 0; i < kSides; ++i) {
        // turn is counted in sides: 0.5 shifts the corners by 15 of a side's 30 degrees.
        const float angle = (float(i) + turn) * 2 * engine::kPi / float(kSides);
        for (const float y : {low, high})
            positions.emplace_back(0.1f + radius * std::sin(angle), y, radius * std::cos(angle));
        const uint32_t next = (i + 1) % kSides;
        // Side i has its lower corner at 2 * i and its upper one at 2 * i + 1. In this order the
        // triangles face outwards.
        for (const uint32_t corner : {i * 2, next * 2, next * 2 + 1, i * 2, next * 2 + 1, i * 2 + 1})
            triangles.push_back(corner);
    }
    const auto tube = MakeMesh(std::move(positions), {std::move(triangles)});
    tube->boneNames = {"shin.L", "foot.L"};
    tube->bindPoses = {engine::Matrix4(1), engine::Matrix4(1)};
    tube->bindPoses[0][3] = {-0.1f, -0.5f, 0, 1};
    tube->bindPoses[1][3] = {-0.1f, -0.1f, 0, 1};
    return tube;
}

TEST_F(ClippingTest, WhatIsNarrowerGoesInside) {
    // Distance from the axis of the leg; taking the corner's own y leaves the height out of it.
    const auto reach = [](const Mesh& tube) { return glm::length(tube.positions[0] - Vector3(0.1f, tube.positions[0].y, 0)); };
    const auto boots = MakeTube(0.07f, 0.05f, 0.3f, 0.5f);
    // The boots are turned by half a side, so these corners meet the middle of their flat sides,
    // at 0.07 * cos(15°) = 0.0676. A radius of 0.068 would show there, although it is below 0.07.
    const game::LegWear tight = game::FitLegWear(*MakeTube(0.068f, 0.1f, 0.45f, 0), *boots);
    ASSERT_TRUE(tight.trousers);
    EXPECT_FALSE(tight.shoes);
    EXPECT_LT(reach(*tight.trousers), 0.06f);
    // The upper corner is above the boots, which end at 0.3, and keeps its height.
    EXPECT_FLOAT_EQ(tight.trousers->positions[1].y, 0.45f);

    // Now the trousers are the wider ones, so the boots are drawn in instead.
    const game::LegWear wide = game::FitLegWear(*MakeTube(0.075f, 0.04f, 0.6f, 0), *boots);
    ASSERT_TRUE(wide.shoes);
    EXPECT_FALSE(wide.trousers);
    EXPECT_LT(reach(*wide.shoes), 0.062f);

    const game::LegWear loose = game::FitLegWear(*MakeTube(0.12f, 0.04f, 0.6f, 0), *boots);
    EXPECT_FALSE(loose.trousers || loose.shoes);
}

} // namespace
