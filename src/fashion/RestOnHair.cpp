#include "fashion/RestOnHair.h"

#include "engine/display/MeshRays.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

namespace game {

using engine::Vector3;

namespace {

constexpr std::string_view kHeadBone = "head";
constexpr float kMiddle = 0.115f;    // of the head, above its bone
constexpr float kEyes = 0.14f;       // what lies above them rests on the hair
constexpr float kReach = 0.5f;       // beyond all hair
constexpr float kGap = 0.002f;       // between hair and jewel
constexpr float kFree = 0.004f;      // what stands out that far, such as a feather, only follows the rest
constexpr float kSoftness = 0.0006f; // square of the distance over which the jewel bends

std::optional<Vector3> FindHead(const engine::Mesh& mesh) {
    const auto bone = std::find(mesh.boneNames.begin(), mesh.boneNames.end(), kHeadBone);
    const auto index = size_t(bone - mesh.boneNames.begin());
    return index < mesh.bindPoses.size() ? std::optional(Vector3(glm::inverse(mesh.bindPoses[index])[3])) : std::nullopt;
}

struct Push {
    Vector3 from;
    Vector3 way;
};

// How far the hair is above each point of the jewel.
std::vector<Push> FindPushes(const engine::Mesh& jewel, const engine::Mesh& hair, const Vector3& middle) {
    const engine::MeshRays rays(hair);
    std::vector<Push> pushes;
    for (const Vector3& place : jewel.positions) {
        const float height = glm::distance(place, middle);
        const Vector3 outwards = (place - middle) / height;
        const auto hit = rays.Cast(middle + outwards * kReach, -outwards, kReach);
        const float depth = hit ? kReach - hit->distance + kGap - height : 0;
        if (depth > -kFree)
            pushes.push_back({place, outwards * std::max(depth, 0.f)});
    }
    return pushes;
}

} // namespace

std::shared_ptr<engine::Mesh> RestOnHair(const engine::Mesh& jewel, const engine::Mesh& hair) {
    const std::optional<Vector3> head = FindHead(jewel);
    if (!head || jewel.GetBounds().low.y < head->y + kEyes)
        return nullptr;
    const std::vector<Push> pushes = FindPushes(jewel, hair, *head + Vector3(0, kMiddle, 0));
    if (std::none_of(pushes.begin(), pushes.end(), [](const Push& push) { return glm::length(push.way) > kGap; }))
        return nullptr;
    auto result = std::make_shared<engine::Mesh>(jewel);
    for (Vector3& place : result->positions) {
        Vector3 way(0, 0, 0);
        float sum = 0;
        for (const Push& push : pushes) {
            const Vector3 between = push.from - place;
            const float nearness = 1 / (glm::dot(between, between) + kSoftness);
            way += push.way * (nearness * nearness);
            sum += nearness * nearness;
        }
        place += way / sum;
    }
    result->MarkChanged();
    return result;
}

} // namespace game
