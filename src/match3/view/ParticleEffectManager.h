// Sparks and sequins of the board: copies of effect templates that are used again and again.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Hash.h"
#include "engine/data/Template.h"
#include "match3/rules/TileColour.h"

#include <unordered_map>
#include <vector>

namespace engine {
class ParticleSystem;
}

namespace game {

// At the top of an effect's template.
class ParticleEffect final : public engine::Component {
public:
    static void Describe(engine::Describer<ParticleEffect>& type);

    // Tints it like a tile of that colour.
    void SetColour(TileColour colour);
    // Whoever moves it along holds it until it ends: after that the copy serves others.
    void SetHolder(const engine::Component& holder) { m_holder = &holder; }
    bool IsHeldBy(const engine::Component& component) const { return m_holder == &component; }

private:
    friend class ParticleEffectManager;
    using Pool = std::vector<engine::Ref<ParticleEffect>>;

    engine::Routine Run();
    void Return();

    std::vector<engine::Ref<engine::ParticleSystem>> m_particleSystemsToTint;
    float m_lifetime = 3; // seconds; 0: until it is stopped
    Pool* m_freePool = nullptr;
    const engine::Component* m_holder = nullptr; // only compared
};

class ParticleEffectManager final : public engine::Component {
public:
    static void Describe(engine::Describer<ParticleEffectManager>& type);
    void WhenCreated() override;

    static constexpr uint32_t SquareBombID = engine::HashName("SquareBomb");
    static constexpr uint32_t BigSquareBombID = engine::HashName("BigSquareBomb");

    // Starts the effect whose name has that hash; its caller places it. None for an unknown one.
    ParticleEffect* SpawnEffect(uint32_t id);
    // The variant for a tile colour, from 0 on, where the effect has variants.
    ParticleEffect* SpawnEffect(uint32_t id, int variant);
    // Before its time. One that has ended already is ignored.
    void StopEffect(ParticleEffect* effect);

private:
    struct ReferenceEffect {
        static void Describe(engine::Describer<ReferenceEffect>& type);

        std::string m_effectName;
        std::vector<engine::Asset<engine::Template>> m_objects; // one, or one for each tile colour
        engine::Ref<engine::SceneObject> m_parentTransform;
        std::vector<ParticleEffect::Pool> m_freePools; // one for each of these
    };
    using Lookup = std::unordered_map<uint32_t, ReferenceEffect*>;

    static Lookup MakeLookup(std::vector<ReferenceEffect>& effects);
    static ParticleEffect* Start(ReferenceEffect& effect, size_t variant);

    std::vector<ReferenceEffect> m_referenceEffects;
    std::vector<ReferenceEffect> m_referenceEffectCollections;
    Lookup m_lookup;
    Lookup m_lookupCollection;
};

} // namespace game
