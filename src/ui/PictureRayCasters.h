// Taps on a picture of a 3D scene reach what the picture shows, and those on a 3D page reach the buttons drawn on it.
#pragma once
#include "engine/canvas/Image.h"
#include "engine/canvas/RayCaster.h"
#include "engine/display/MeshRays.h"
#include "engine/display/SkinnedMeshRenderer.h"

#include <memory>

namespace game {

// Beside a RawImage that takes pointers.
class RawImageRaycastForwarder final : public engine::RayCaster {
public:
    static void Describe(engine::Describer<RawImageRaycastForwarder>& type);
    void CastRay(engine::PointerEvent& event, std::vector<engine::PointerHit>& hits) override;
    int GetPriority() const override;

private:
    engine::Ref<engine::RayCaster> m_target; // of the scene that the picture shows; it knows the scene's camera
};

// Beside a skinned mesh. One of its materials shows a canvas that a camera draws into a texture.
class SkinnedMeshCollider final : public engine::RayCaster {
public:
    static void Describe(engine::Describer<SkinnedMeshCollider>& type);
    void CastRay(engine::PointerEvent& event, std::vector<engine::PointerHit>& hits) override;
    engine::Camera* GetCamera() const override { return m_camera.Get(); }

    // The mesh has taken on another form: it is looked at anew before the next tap.
    void Reset() { m_rays = nullptr; }

private:
    bool Refresh();

    engine::Ref<engine::Camera> m_camera; // that shows the mesh
    int m_specialMaterialIndex = 0;
    engine::Ref<engine::RayCaster> m_targetRaycaster; // of the canvas

    std::unique_ptr<engine::Mesh> m_targetMesh; // as it stands
    std::unique_ptr<engine::MeshRays> m_rays;
};

} // namespace game
