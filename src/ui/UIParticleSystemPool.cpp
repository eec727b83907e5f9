/*
 * Lets several UI objects draw the particles of one system. Each UIPoolingParticleSystem gets a
 * shared Value from Spawn, and those that ask for the same effect in the same frame get the same
 * one. The first user is the reference: it refreshes the shared mesh in EachLateFrame, while the
 * others turn and shift themselves to suit their own flight. Build copies that mesh for each of
 * them. When the reference is disabled, Destroy ends the particles for all.
 */
#include "ui/UIParticleSystemPool.h"

#include "engine/animation/ParticleGraphic.h"
#include "engine/animation/ParticleMesh.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/RectTransform.h"

#include <glm/geometric.hpp>
#include <glm/gtc/matrix_inverse.hpp>

namespace game {

void UIParticleSystemPool::Describe(engine::Describer<UIParticleSystemPool>& type) {
    type.Base<Component>().Field<&UIParticleSystemPool::m_particleSystems>("m_particleSystems");
}

std::shared_ptr<UIParticleSystemPool::Value> UIParticleSystemPool::Spawn(const std::string& particleSystemId, uint64_t spawnFrame,
                                                                         UIPoolingParticleSystem& user) {
    // The frame is part of the key, so that a later start gets fresh particles and doesn't join
    // others halfway.
    const Key key{particleSystemId, spawnFrame};
    std::shared_ptr<Value> value;
    if (const auto found = m_activeSystems.find(key); found != m_activeSystems.end()) {
        value = found->second;
    } else {
        const auto effect = m_particleSystems.find(particleSystemId);
        if (effect == m_particleSystems.end() || !effect->second) {
            engine::LogError("The pool has no particles \"" + particleSystemId + "\"");
            return nullptr;
        }
        // Placed below the parent of the first user, the system moves along with it.
        auto& system = effect->second->InstantiateAs<engine::ParticleSystem>(user.GetObject().GetParent());
        system.GetTransform().SetLocalPosition({0, 0, 0});
        value = std::make_shared<Value>();
        value->Key = key;
        value->ParticleSystem = &system;
        value->Material = system.GetSettings().material;
        if (auto* const graphic = system.GetComponent<engine::ParticleGraphic>()) {
            value->Material = graphic->GetMaterial();
            graphic->SetEnabled(false); // its users show it
        }
        m_activeSystems.emplace(key, value);
    }
    value->Users.push_back(&user);
    // A full value takes no more users, so a sixth in the same frame starts another value and
    // becomes its reference. The five keep theirs alive through their shared pointers.
    if (value->Users.size() == kMostUsers)
        m_activeSystems.erase(key);
    return value;
}

void UIParticleSystemPool::Destroy(Value& value) {
    // Once a full value has left the map, its key may belong to a newer one. Comparing the
    // addresses keeps that one in place.
    if (const auto found = m_activeSystems.find(value.Key); found != m_activeSystems.end() && found->second.get() == &value)
        m_activeSystems.erase(found);
    if (value.ParticleSystem)
        engine::Destroy(&value.ParticleSystem->GetObject());
    value.ParticleSystem = nullptr;
    // With the system gone this empties the mesh and marks the users for a redraw, so it has to
    // come before they are cleared.
    value.Refresh();
    value.Users.clear();
}

void UIParticleSystemPool::Value::Refresh() {
    const bool isVisible = ParticleSystem && !ParticleSystem->GetParticles().empty();
    // When the last particle has just died, the mesh still holds vertices, and one more pass
    // clears them.
    if (!isVisible && Mesh.GetVertices().empty())
        return;
    Mesh.Clear();
    if (isVisible) {
        const bool isLocal = ParticleSystem->GetSettings().space == engine::ParticleSettings::Space::Local;
        const engine::Matrix4& toWorld = ParticleSystem->GetTransform().GetWorldMatrix();
        // The mesh is kept in the system's own space: particles in world space are brought back by
        // the inverse matrix, local ones stay as they are.
        AddParticles(*ParticleSystem, isLocal ? engine::Matrix4(1) : glm::affineInverse(toWorld), {1, 0, 0}, {0, 1, 0}, {}, Mesh);
    }
    for (const engine::Ref<UIPoolingParticleSystem>& user : Users)
        if (user)
            user->MarkChanged();
}

void UIPoolingParticleSystem::Describe(engine::Describer<UIPoolingParticleSystem>& type) {
    type.Base<Graphic>().Field<&UIPoolingParticleSystem::m_particleSystem>("m_particleSystem");
}

void UIPoolingParticleSystem::EachFrame() {
    // Once there is a value the pool is left null, so the rest runs only until Spawn has been
    // called.
    UIParticleSystemPool* const pool = m_pool ? nullptr : UIParticleSystemPool::Instance();
    const engine::SceneObject* const parent = GetObject().GetParent();
    if (!pool || !parent)
        return;
    m_pool = pool->Spawn(m_particleSystem, engine::Clock::GetFrameCount(), *this);
    // Turned off, it doesn't ask again and fill the log with the same error each frame.
    if (!m_pool)
        return SetEnabled(false);
    m_isReference = m_pool->Users.size() == 1;
    m_initialPosition = engine::Vector2(parent->GetTransform().GetLocalPosition());
    SetMaterial(m_pool->Material);
}

engine::Vector2 UIPoolingParticleSystem::GetWay() const {
    return engine::Vector2(GetObject().GetParent()->GetTransform().GetLocalPosition()) - m_initialPosition;
}

// Each shows the particles as far along its own way as the first one is on its.
void UIPoolingParticleSystem::EachLateFrame() {
    if (!m_pool)
        return;
    if (m_isReference)
        m_pool->Refresh();
    const UIPoolingParticleSystem* const reference = m_pool->Users.empty() ? nullptr : m_pool->Users.front().Get();
    const engine::Vector2 way = GetWay();
    const float length = glm::length(way);
    if (!reference || length == 0)
        return;
    const float angle = engine::RadiansToDegrees(std::atan2(-way.x, way.y)); // from straight up
    if (m_isReference) {
        m_pool->ReferenceAngle = angle;
        return;
    }
    GetTransform().SetLocalAngles({0, 0, angle - m_pool->ReferenceAngle});
    // If the reference has flown 30 and this one 60, the factor is -0.5: the particles are drawn
    // 30 behind the parent, which is 30 along its way.
    GetTransform().SetLocalPosition({way * (glm::length(reference->GetWay()) / length - 1), 0});
}

void UIPoolingParticleSystem::WhenDisabled() {
    if (!m_pool)
        return;
    // Other users just let go of the value. The reference still holds it during Destroy and drops
    // it afterwards.
    if (UIParticleSystemPool* const pool = m_isReference ? UIParticleSystemPool::Instance() : nullptr)
        pool->Destroy(*m_pool);
    m_pool = nullptr;
    GetTransform().SetLocalAngles({0, 0, 0});
    GetTransform().SetLocalPosition({0, 0, 0});
}

void UIPoolingParticleSystem::Build(engine::CanvasMesh& mesh) {
    if (!m_pool)
        return;
    mesh = m_pool->Mesh;
    mesh.EditVertices(); // no two meshes share a version
}

} // namespace game
