// Effects that several things in the UI start at once: up to five of them share the particles of one.
#pragma once
#include "engine/animation/ParticleSystem.h"
#include "engine/canvas/Graphic.h"
#include "engine/data/Template.h"
#include "framework/Singleton.h"

#include <compare>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace game {

class UIPoolingParticleSystem;

class UIParticleSystemPool final : public SceneSingleton<UIParticleSystemPool> {
public:
    static constexpr size_t kMostUsers = 5;

    struct Key {
        std::string ParticleSystemID;
        uint64_t SpawnFrame = 0;
        auto operator<=>(const Key&) const = default;
    };
    // One system and those who show it.
    struct Value {
        UIParticleSystemPool::Key Key;
        engine::Ref<engine::ParticleSystem> ParticleSystem;
        std::vector<engine::Ref<UIPoolingParticleSystem>> Users; // the system flies along with the first
        engine::CanvasMesh Mesh;
        engine::Asset<engine::Material> Material;
        float ReferenceAngle = 0; // in which the first one flies, in degrees

        // The particles have moved on.
        void Refresh();
    };

    static void Describe(engine::Describer<UIParticleSystemPool>& type);

    // None, and an error in the log, for an effect that the pool doesn't have.
    std::shared_ptr<Value> Spawn(const std::string& particleSystemId, uint64_t spawnFrame, UIPoolingParticleSystem& user);
    void Destroy(Value& value);

private:
    std::map<std::string, engine::Asset<engine::Template>> m_particleSystems; // with a ParticleSystem and a ParticleGraphic
    std::map<Key, std::shared_ptr<Value>> m_activeSystems;                    // that take more users
};

// Below what flies. It shows an effect of the pool as if it had one of its own.
class UIPoolingParticleSystem final : public engine::Graphic {
public:
    static void Describe(engine::Describer<UIPoolingParticleSystem>& type);
    void WhenCreated() override { SetTakesPointer(false); }
    void EachFrame() override;
    void EachLateFrame() override;
    void WhenDisabled() override;

protected:
    void Build(engine::CanvasMesh& mesh) override;

private:
    engine::Vector2 GetWay() const; // that its parent has flown since the start

    std::string m_particleSystem; // its name in the pool
    std::shared_ptr<UIParticleSystemPool::Value> m_pool;
    engine::Vector2 m_initialPosition{0, 0};
    bool m_isReference = false;
};

} // namespace game
