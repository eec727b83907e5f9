/*
 * Hands out copies of effect templates and takes them back for reuse. WhenCreated indexes the
 * effects by the hash of their name; SpawnEffect finds one, and Start takes a copy from that
 * variant's free pool or instantiates a new one. A copy returns to its pool when its lifetime runs
 * out or StopEffect is called, whichever comes first.
 */
#include "match3/view/ParticleEffectManager.h"

#include "engine/animation/ParticleSystem.h"
#include "match3/rules/BoardProperties.h"

namespace game {

void ParticleEffect::Describe(engine::Describer<ParticleEffect>& type) {
    type.Base<Component>()
        .Field<&ParticleEffect::m_particleSystemsToTint>("m_particleSystemsToTint")
        .Field<&ParticleEffect::m_lifetime>("m_lifetime");
}

void ParticleEffect::SetColour(TileColour colour) {
    const engine::Gradient tint({BoardProperties::BoardLifeParameters.GetTileColour(colour)});
    for (const auto& system : m_particleSystemsToTint)
        if (system)
            system->GetSettings().colours = tint;
}

engine::Routine ParticleEffect::Run() {
    co_yield engine::Seconds(m_lifetime);
    Return();
}

void ParticleEffect::Return() {
    // An inactive copy is already in its pool. Without this check a second return would enter it
    // twice, and two callers could be given the same copy.
    if (!GetObject().IsActiveSelf())
        return;
    // From here IsHeldBy is false for the former holder, which may still keep a reference to this
    // copy.
    m_holder = nullptr;
    m_freePool->push_back(this);
    GetObject().SetActive(false);
}

void ParticleEffectManager::Describe(engine::Describer<ParticleEffectManager>& type) {
    type.Base<Component>()
        .Field<&ParticleEffectManager::m_referenceEffects>("m_referenceEffects")
        .Field<&ParticleEffectManager::m_referenceEffectCollections>("m_referenceEffectCollections");
}

void ParticleEffectManager::ReferenceEffect::Describe(engine::Describer<ReferenceEffect>& type) {
    type.Field<&ReferenceEffect::m_effectName>("m_effectName")
        .Field<&ReferenceEffect::m_objects>("m_objects")
        .Field<&ReferenceEffect::m_parentTransform>("m_parentTransform");
}

void ParticleEffectManager::WhenCreated() {
    m_lookup = MakeLookup(m_referenceEffects);
    m_lookupCollection = MakeLookup(m_referenceEffectCollections);
}

ParticleEffectManager::Lookup ParticleEffectManager::MakeLookup(std::vector<ReferenceEffect>& effects) {
    Lookup lookup;
    for (ReferenceEffect& effect : effects) {
        // Sized once, before any copy exists: copies keep a pointer to their pool, and the lookup
        // points at the effects themselves, so neither vector may grow or move afterwards.
        effect.m_freePools.resize(effect.m_objects.size());
        // If two effects share a name, the later one replaces the earlier in the lookup.
        lookup[engine::HashName(effect.m_effectName)] = &effect;
    }
    return lookup;
}

ParticleEffect* ParticleEffectManager::SpawnEffect(uint32_t id) {
    const auto found = m_lookup.find(id);
    return found == m_lookup.end() ? nullptr : Start(*found->second, 0);
}

ParticleEffect* ParticleEffectManager::SpawnEffect(uint32_t id, int variant) {
    const auto found = m_lookupCollection.find(id);
    // Collections come first. An id found only among the plain effects starts its first object,
    // whatever the variant.
    return found == m_lookupCollection.end() ? SpawnEffect(id) : Start(*found->second, size_t(variant));
}

ParticleEffect* ParticleEffectManager::Start(ReferenceEffect& effect, size_t variant) {
    // A variant of -1 arrives here as a huge size_t and is refused by the same test as one past
    // the end.
    if (variant >= effect.m_objects.size() || !effect.m_objects[variant])
        return nullptr;
    ParticleEffect::Pool& pool = effect.m_freePools[variant];
    ParticleEffect* copy = nullptr;
    if (pool.empty()) {
        copy = effect.m_objects[variant]->Instantiate(effect.m_parentTransform.Get()).GetComponent<ParticleEffect>();
        if (!copy)
            return nullptr;
        copy->m_freePool = &pool;
    } else {
        copy = pool.back().Get();
        pool.pop_back();
        copy->GetObject().SetActive(true);
    }
    // With a lifetime of 0 no timer runs, and the copy stays out until StopEffect.
    if (copy->m_lifetime > 0)
        copy->StartRoutine(copy->Run());
    return copy;
}

void ParticleEffectManager::StopEffect(ParticleEffect* effect) {
    if (effect)
        effect->Return();
}

} // namespace game
