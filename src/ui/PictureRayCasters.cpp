#include "ui/PictureRayCasters.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"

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
    std::vector<engine::PointerHit> onCanvas;
    canvas->GetRoot().CastRay(event, onCanvas);
    if (onCanvas.empty() || !(onCanvas.front().object == &GetObject()))
        return; // something lies in front of it
    const engine::RectTransform& rect = GetRect();
    const std::optional<Vector2> place = engine::ScreenToLocal(rect, event.position, canvas->GetRoot().GetCamera());
    if (!place)
        return;
    const engine::Rect area = rect.GetRect(), uv = image->GetUv();
    const Vector2 part = (*place - Vector2(area.x, area.y)) / Vector2(area.width, area.height);
    CastThrough(*m_target, Vector2(uv.x, uv.y) + part * Vector2(uv.width, uv.height), event, hits);
}

void SkinnedMeshCollider::Describe(engine::Describer<SkinnedMeshCollider>& type) {
    type.Base<RayCaster>()
        .Field<&SkinnedMeshCollider::m_camera>("m_camera")
        .Field<&SkinnedMeshCollider::m_specialMaterialIndex>("m_specialMaterialIndex")
        .Field<&SkinnedMeshCollider::m_targetRaycaster>("m_targetRaycaster");
}

bool SkinnedMeshCollider::Refresh() {
    const auto* const source = GetComponentInChildren<engine::SkinnedMeshRenderer>();
    if (!m_rays && source) {
        m_targetMesh.reset(new engine::Mesh(source->BakeMesh()));
        m_rays = std::make_unique<engine::MeshRays>(*m_targetMesh);
    }
    return m_rays != nullptr;
}

void SkinnedMeshCollider::CastRay(engine::PointerEvent& event, std::vector<engine::PointerHit>& hits) {
    if (!m_camera || !m_targetRaycaster || !Refresh())
        return;
    const engine::Transform& place = GetComponentInChildren<engine::SkinnedMeshRenderer>()->GetTransform();
    const engine::Camera::Ray ray = m_camera->ScreenToRay(event.position);
    const Vector3 origin = place.InverseTransformPoint(ray.origin);
    const auto hit = m_rays->Cast(origin, place.InverseTransformPoint(ray.origin + ray.direction) - origin);
    uint32_t first = 0; // triangle of the material
    for (int part = 0; part < m_specialMaterialIndex && size_t(part) < m_targetMesh->parts.size(); ++part)
        first += uint32_t(m_targetMesh->parts[size_t(part)].size() / 3);
    const size_t part = size_t(m_specialMaterialIndex);
    if (!hit || part >= m_targetMesh->parts.size() || hit->triangle < first ||
        hit->triangle - first >= m_targetMesh->parts[part].size() / 3)
        return;
    const uint32_t* const corners = &m_targetMesh->parts[part][(hit->triangle - first) * 3];
    Vector2 uv(0, 0);
    for (int i = 0; i < 3; ++i)
        uv += m_targetMesh->uvs[0][corners[i]] * hit->weights[i];
    CastThrough(*m_targetRaycaster, uv, event, hits);
}

} // namespace game
