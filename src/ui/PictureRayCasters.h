// Taps on a picture of a 3D scene reach what the picture shows, and those on a 3D page reach the buttons drawn on it.
#pragma once
#include "engine/canvas/Image.h"
#include "engine/canvas/RayCaster.h"
#include "engine/display/Camera.h"
#include "engine/display/Mesh.h"
#include "engine/display/MeshRays.h"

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

// Above a mesh that pointers can hit.
class MeshCollider : public engine::Component {
public:
    struct Hit {
        engine::Ref<MeshCollider> collider;
        float distance = 0; // from the camera
        size_t part = 0; // of the mesh
        engine::Vector2 uv{0, 0};
    };
    static void Describe(engine::Describer<MeshCollider>& type);

    std::optional<Hit> Cast(const engine::Camera::Ray& ray);
    virtual void ProcessHit(const Hit& hit, engine::RayCaster& caster, engine::PointerEvent& event,
                            std::vector<engine::PointerHit>& hits);
    // The mesh has taken on another form: it is looked at anew before the next tap.
    void Reset() { m_rays = nullptr; }

private:
    engine::Asset<engine::Mesh> m_targetMesh; // as it stands
    std::unique_ptr<engine::MeshRays> m_rays;
};

// One of the mesh's materials shows a canvas that a camera draws into a texture.
class SkinnedMeshCollider final : public MeshCollider {
public:
    static void Describe(engine::Describer<SkinnedMeshCollider>& type);
    void ProcessHit(const Hit& hit, engine::RayCaster& caster, engine::PointerEvent& event,
                    std::vector<engine::PointerHit>& hits) override;

private:
    int m_specialMaterialIndex = 0;
    engine::Ref<engine::RayCaster> m_targetRaycaster; // of the canvas
};

// Beside the camera of a 3D scene: finds the meshes under a pointer, nearest first.
class PhysicsRaycastForwarder final : public engine::RayCaster {
public:
    static void Describe(engine::Describer<PhysicsRaycastForwarder>& type);
    void CastRay(engine::PointerEvent& event, std::vector<engine::PointerHit>& hits) override;
    engine::Camera* GetCamera() const override { return GetComponent<engine::Camera>(); }
};

} // namespace game
