/*
 * Passes a pointer on from one view into another. RawImageRaycastForwarder turns a point on its
 * picture into a place in the target's view. PhysicsRaycastForwarder sends a ray from its camera
 * at the mesh colliders and lets each one that was hit decide what to report; SkinnedMeshCollider
 * uses the uv of the hit to go on into a further caster. Both hand-overs run through CastThrough,
 * which lends the same event to the next caster, so that hits from each level end up in one list.
 */
#include "ui/PictureRayCasters.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/core/RectTransform.h"
#include "engine/display/SkinnedMeshRenderer.h"

#include <algorithm>

namespace game {

using engine::Vector2;
using engine::Vector3;

namespace {

// Looks with another camera, at a place of its view from 0,0 to 1,1.
void CastThrough(engine::RayCaster& caster, Vector2 place, engine::PointerEvent& event, std::vector<engine::PointerHit>& hits) {
    const engine::Camera* const camera = caster.GetCamera();
    if (!camera)
        return;
    const engine::Rect view = camera->GetPixelRect();
    // The event is shared, so its position is changed only for the nested cast and then put back;
    // later casters would otherwise look in the wrong place. With a view at 100,50 of 200 by 100,
    // the place 0.5,0.25 becomes 200,75.
    const Vector2 onScreen = std::exchange(event.position, {view.x + place.x * view.width, view.y + place.y * view.height});
    caster.CastRay(event, hits);
    event.position = onScreen;
}

} // namespace

void RawImageRaycastForwarder::Describe(engine::Describer<RawImageRaycastForwarder>& type) {
    type.Base<RayCaster>().Field<&RawImageRaycastForwarder::m_target>("m_target");
}

int RawImageRaycastForwarder::GetPriority() const {
    auto* const canvas = GetComponentInParent<engine::Canvas>();
    return canvas ? canvas->GetRoot().GetPriority() + 1 : 0; // asked before the canvas, which would say that the picture was hit
}

void RawImageRaycastForwarder::CastRay(engine::PointerEvent& event, std::vector<engine::PointerHit>& hits) {
    auto* const canvas = GetComponentInParent<engine::Canvas>();
    auto* const image = GetComponent<engine::RawImage>();
    if (!canvas || !image || !m_target)
        return;
    // The canvas is asked with a list of its own, so that this trial leaves nothing in the
    // caller's hits.
    std::vector<engine::PointerHit> onCanvas;
    canvas->GetRoot().CastRay(event, onCanvas);
    if (onCanvas.empty() || !(onCanvas.front().object == &GetObject()))
        return; // something lies in front of it
    const engine::RectTransform& rect = GetRect();
    const std::optional<Vector2> place = engine::ScreenToLocal(rect, event.position, canvas->GetRoot().GetCamera());
    if (!place)
        return;
    const engine::Rect area = rect.GetRect(), uv = image->GetUv();
    // First the share of the picture, then the share of the texture, as the picture may show only
    // a part of it. Across: 50 in an area from -100 with width 200 is 0.75; with uv from 0.5 and
    // width 0.5 that gives 0.875.
    const Vector2 part = (*place - Vector2(area.x, area.y)) / Vector2(area.width, area.height);
    CastThrough(*m_target, Vector2(uv.x, uv.y) + part * Vector2(uv.width, uv.height), event, hits);
}

void MeshCollider::Describe(engine::Describer<MeshCollider>& type) {
    type.Base<Component>();
}

std::optional<MeshCollider::Hit> MeshCollider::Cast(const engine::Camera::Ray& ray) {
    const auto* const source = GetComponentInChildren<engine::MeshRenderer>();
    if (!source)
        return std::nullopt;
    // A skinned mesh is baked in its present pose and kept, so later casts meet that same pose
    // until Reset is called. If there is no mesh, m_rays stays empty and the next cast tries
    // again.
    if (!m_rays) {
        const auto* const skinned = dynamic_cast<const engine::SkinnedMeshRenderer*>(source);
        m_targetMesh =
            skinned ? engine::Asset<engine::Mesh>(std::make_shared<engine::Mesh>(skinned->BakeMesh())) : source->GetMesh();
        if (!m_targetMesh)
            return std::nullopt;
        m_rays = std::make_unique<engine::MeshRays>(*m_targetMesh);
    }
    const engine::Transform& place = source->GetTransform();
    // The ray is brought into the mesh's own space instead of moving every corner out of it. The
    // direction is the difference of two transformed points, which drops the object's position but
    // keeps its turn and scale.
    const Vector3 origin = place.InverseTransformPoint(ray.origin);
    const auto found = m_rays->Cast(origin, place.InverseTransformPoint(ray.origin + ray.direction) - origin);
    if (!found)
        return std::nullopt;
    Hit hit{.collider = this, .distance = found->distance};
    // The triangle's number runs through all parts, so the sizes of earlier parts are taken off.
    // With parts of 10 and 4 triangles, number 11 is triangle 1 of part 1, and its corners start
    // at index 3.
    size_t triangle = found->triangle;
    for (; triangle >= m_targetMesh->parts[hit.part].size() / 3; ++hit.part)
        triangle -= m_targetMesh->parts[hit.part].size() / 3;
    const uint32_t* const corners = &m_targetMesh->parts[hit.part][triangle * 3];
    // Blends the uvs of the three corners by the weights of the hit point. A mesh without uvs
    // leaves 0,0.
    if (!m_targetMesh->uvs[0].empty())
        for (int i = 0; i < 3; ++i)
            hit.uv += m_targetMesh->uvs[0][corners[i]] * found->weights[i];
    return hit;
}

void MeshCollider::ProcessHit(const Hit& hit, engine::RayCaster& caster, engine::PointerEvent&,
                              std::vector<engine::PointerHit>& hits) {
    hits.push_back({&GetObject(), &caster, hit.distance});
}

void SkinnedMeshCollider::Describe(engine::Describer<SkinnedMeshCollider>& type) {
    type.Base<MeshCollider>()
        .Field<&SkinnedMeshCollider::m_specialMaterialIndex>("m_specialMaterialIndex")
        .Field<&SkinnedMeshCollider::m_targetRaycaster>("m_targetRaycaster");
}

void SkinnedMeshCollider::ProcessHit(const Hit& hit, engine::RayCaster&, engine::PointerEvent& event,
                                     std::vector<engine::PointerHit>& hits) {
    // A hit on another material adds nothing to the list, and meshes farther away still get their
    // turn.
    if (m_targetRaycaster && int(hit.part) == m_specialMaterialIndex)
        CastThrough(*m_targetRaycaster, hit.uv, event, hits);
}

void PhysicsRaycastForwarder::Describe(engine::Describer<PhysicsRaycastForwarder>& type) {
    type.Base<RayCaster>();
}

void PhysicsRaycastForwarder::CastRay(engine::PointerEvent& event, std::vector<engine::PointerHit>& hits) {
    const engine::Camera* const camera = GetCamera();
    if (!camera || !camera->GetPixelRect().Contains(event.position))
        return;
    const engine::Camera::Ray ray = camera->ScreenToRay(event.position);
    std::vector<MeshCollider::Hit> found;
    for (engine::Component* const each : engine::FindComponentsOfType(engine::TypeOf<MeshCollider>()))
        if (const auto hit = static_cast<MeshCollider*>(each)->Cast(ray))
            found.push_back(*hit);
    // Colliders are found in no useful order; sorting first makes them add their hits from near to
    // far.
    std::ranges::sort(found, {}, &MeshCollider::Hit::distance);
    for (const MeshCollider::Hit& hit : found)
        hit.collider->ProcessHit(hit, *this, event, hits);
}

} // namespace game
