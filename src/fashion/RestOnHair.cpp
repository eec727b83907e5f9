#include "fashion/RestOnHair.h"

#include "engine/display/MeshRays.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace game {

using engine::Vector3;

namespace {

constexpr float kMiddle = 0.115f;    // of the head, above its bone
constexpr float kChest = 0.085f;     // its middle, below the bone of the neck
constexpr float kEyes = 0.14f;       // what lies above them rests on the hair
constexpr float kReach = 0.5f;       // beyond all hair and cloth
constexpr float kGap = 0.004f;       // below the jewel
constexpr float kFree = 0.004f;      // what stands out that far, such as a feather, only follows the rest
constexpr float kLoose = 0.09f;      // what hangs that far from the head, such as a ponytail, falls over the jewel
constexpr float kSoftness = 0.0006f; // square of the distance over which the jewel bends

struct Push {
    Vector3 from;
    Vector3 way;
};

// How far what it lies on is above each point of the jewel.
std::vector<Push> FindPushes(const engine::Mesh& jewel, const engine::Mesh& below, const Vector3& middle) {
    const engine::MeshRays rays(below);
    std::vector<Push> pushes;
    for (const Vector3& place : jewel.positions) {
        const float height = glm::distance(place, middle);
        const Vector3 outwards = (place - middle) / height;
        const auto hit = rays.Cast(middle + outwards * kReach, -outwards, kReach);
        const float depth = hit ? kReach - hit->distance + kGap - height : 0;
        if (depth > -kFree && depth < kLoose)
            pushes.push_back({place, outwards * std::max(depth, 0.f)});
    }
    return pushes;
}

std::shared_ptr<engine::Mesh> LayOn(const engine::Mesh& jewel, const engine::Mesh& below, const Vector3& middle) {
    const std::vector<Push> pushes = FindPushes(jewel, below, middle);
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

} // namespace

std::shared_ptr<engine::Mesh> RestOnHair(const engine::Mesh& jewel, const engine::Mesh& hair) {
    const std::optional<Vector3> head = jewel.FindBone("head");
    if (!head || jewel.GetBounds().low.y < head->y + kEyes)
        return nullptr;
    return LayOn(jewel, hair, *head + Vector3(0, kMiddle, 0));
}

std::shared_ptr<engine::Mesh> RestOnDress(const engine::Mesh& necklace, const engine::Mesh& dress) {
    const std::optional<Vector3> neck = necklace.FindBone("neck");
    return neck ? LayOn(necklace, dress, *neck - Vector3(0, kChest, 0)) : nullptr;
}

} // namespace game
