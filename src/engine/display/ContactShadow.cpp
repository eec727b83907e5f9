/*
 * Lays a soft dark disc on the floor under each named object. WhenStarted makes a shadow object
 * for each name it finds and one skinned mesh that has these objects as its bones; EachLateFrame
 * then moves and shrinks the bones, and the discs follow. Characters with the same number of spots
 * share a mesh, and all share the material.
 */
#include "engine/display/ContactShadow.h"

#include "engine/core/Transform.h"
#include "engine/display/SkinnedMeshRenderer.h"

#include <cmath>
#include <map>

namespace engine {

namespace {

constexpr float kRadius = 0.6f;
constexpr float kHeight = 0.003f;  // above what the character stands on
constexpr float kVanishing = 0.8f; // the height of a foot that leaves no shadow
constexpr uint32_t kRings = 8;
constexpr uint32_t kSides = 16;

// A wide soft part and a small dark one, as light leaves them under a foot.
float GetDarkness(float distance) {
    const float square = distance * distance;
    // Each factor is the light that one part lets through, so they multiply: in the middle 0.70 *
    // 0.58 = 0.406 is left, a darkness of 0.594.
    const float light = (1 - 0.30f * std::exp(-square / 0.068f)) * (1 - 0.42f * std::exp(-square / 0.008f));
    // Fades to exactly 0 at the rim over the last quarter of the radius; at a distance of 0.525
    // the darkness is halved.
    const float edge = 1 - distance / kRadius;
    return (1 - light) * std::min(edge * 4, 1.f);
}

void AddSpot(Mesh& mesh, uint8_t bone) {
    const auto first = uint32_t(mesh.positions.size());
    std::vector<uint32_t>& triangles = mesh.parts.front();
    for (uint32_t ring = 0; ring <= kRings; ++ring)
        for (uint32_t side = 0; side < kSides; ++side) {
            // The power draws the rings inwards: ring 4 of 8 lies at about 0.23 instead of 0.3.
            // Ring 0 puts all its vertices in the centre.
            const float distance = kRadius * std::pow(float(ring) / kRings, 1.4f); // it changes most near the foot
            const float angle = 2 * kPi * float(side) / kSides;
            mesh.positions.push_back({distance * std::cos(angle), 0, distance * std::sin(angle)});
            mesh.colours.push_back({0.006f, 0, 0.002f, GetDarkness(distance)});
            mesh.weights.push_back({{bone}, {1}});
            const uint32_t next = (side + 1) % kSides;
            const uint32_t outer = first + ring * kSides;
            // Wraps below 0 for the first ring of the first spot, where it isn't used.
            const uint32_t inner = outer - kSides;
            if (ring)
                triangles.insert(triangles.end(),
                                 {inner + side, inner + next, outer + side, inner + next, outer + next, outer + side});
        }
}

// All spots of a character, each on a bone of its own: they take one draw call.
const Asset<Mesh>& GetSpotMesh(size_t count) {
    // The map is never deleted, and its entries don't move when others are added, so the returned
    // reference stays valid.
    static auto* meshes = new std::map<size_t, Asset<Mesh>>;
    Asset<Mesh>& spots = (*meshes)[count];
    if (!spots) {
        auto mesh = std::make_shared<Mesh>();
        mesh->parts.emplace_back();
        // Each disc is modelled around the origin of its bone, so the bind poses are identities.
        // The bone's number is kept in 8 bits, which allows 256 spots in a mesh.
        mesh->bindPoses.assign(count, Matrix4(1));
        for (size_t bone = 0; bone < count; ++bone)
            AddSpot(*mesh, uint8_t(bone));
        mesh->MarkChanged();
        spots = Asset<Mesh>(std::move(mesh));
    }
    return spots;
}

const Asset<Material>& GetSpotMaterial() {
    static const auto* shade = [] {
        auto material = std::make_shared<Material>("Unlit");
        material->blend = Material::Blend::Cover;
        return new Asset<Material>(std::move(material));
    }();
    return *shade;
}

} // namespace

void ContactShadow::Describe(Describer<ContactShadow>& type) {
    type.Base<Component>().Field<&ContactShadow::m_under>("under");
}

void ContactShadow::WhenStarted() {
    std::vector<Ref<SceneObject>> shadows;
    for (const std::string& name : m_under) {
        SceneObject* target = GetObject().FindBelow(name);
        if (!target)
            continue;
        // Made only for names that were found, so that the number of shadows, the discs in the
        // mesh and the order of the bones agree.
        SceneObject& shadow = SceneObject::Create("Shadow", &GetObject());
        m_spots.push_back({target, &shadow});
        shadows.emplace_back(&shadow);
    }
    if (shadows.empty())
        return;
    SceneObject& all = SceneObject::Create("Shadows", &GetObject());
    all.SetLayer(GetObject().GetLayer());
    auto& renderer = all.AddComponent<SkinnedMeshRenderer>();
    renderer.SetMesh(GetSpotMesh(shadows.size()));
    renderer.SetMaterials({GetSpotMaterial()});
    renderer.SetBones(std::move(shadows));
}

void ContactShadow::EachLateFrame() {
    for (const Spot& spot : m_spots) {
        if (!spot.target || !spot.shadow)
            continue;
        // In the space of this object, whose child the shadow is too, so y is the height above its
        // floor whatever bones lie between.
        const Vector3 place = GetTransform().InverseTransformPoint(spot.target->GetTransform().GetPosition());
        // A foot at 0.2 gives 1 - 0.25 = 0.75 of the full size; from 0.8 upwards the disc shrinks
        // to a point, and below the floor it stays whole.
        const float scale = 1 - Clamp01(place.y / kVanishing);
        spot.shadow->GetTransform().SetLocalPosition({place.x, kHeight, place.z});
        spot.shadow->GetTransform().SetLocalScale({scale, 1, scale});
    }
}

} // namespace engine
