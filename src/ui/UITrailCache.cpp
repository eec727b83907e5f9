/*
 * Builds ribbon meshes for straight trails and keeps them for reuse. GetKey reduces a gradient and
 * two ages to a coarse key, so that trails which look nearly alike share one mesh. GetMesh looks
 * that key up and has GenerateMesh fill an entry when there is none.
 */
#include "ui/UITrailCache.h"

#include "engine/core/Clock.h"

#include <bit>

namespace game {

namespace {

uint32_t Hash(std::initializer_list<float> values) {
    uint32_t hash = 2166136261u;
    for (const float value : values)
        hash = (hash ^ std::bit_cast<uint32_t>(value + 0.f)) * 16777619u; // -0 is 0
    return hash;
}

} // namespace

int32_t HashCode(const engine::Gradient& gradient) {
    uint32_t hash = uint32_t(gradient.GetMode());
    for (const auto& key : gradient.GetColourKeys())
        hash += Hash({key.colour.r, key.colour.g, key.colour.b, key.time});
    for (const auto& key : gradient.GetAlphaKeys())
        hash += Hash({key.alpha, key.time});
    return int32_t(hash);
}

UITrailCache::CacheKey UITrailCache::GetKey(const engine::Gradient& gradient, float startAge, float endAge) {
    // Rounds down: ages of 0.5 and 0.51 both become step 32. The clamp keeps steps between 0 and
    // 64.
    const auto toSteps = [](float age) { return int(engine::Clamp01(age) * TIME_STEPS); };
    return {HashCode(gradient), toSteps(startAge), toSteps(endAge)};
}

const engine::CanvasMesh& UITrailCache::GetMesh(const CacheKey& key, const engine::Gradient& gradient) {
    const uint64_t frame = engine::Clock::GetFrameCount();
    if (const auto found = m_cache.find(key); found != m_cache.end()) {
        found->second.Frame = frame;
        return found->second.Mesh;
    }
    const auto oldest = std::ranges::min_element(m_cache, {}, [](const auto& entry) { return entry.second.Frame; });
    CacheEntry entry;
    // Only an entry not handed out in this frame may be reused, since others may still be read.
    // The map thus grows no larger than the number of ribbons needed in the busiest frame. An
    // empty map gives end().
    if (oldest != m_cache.end() && oldest->second.Frame < frame) {
        entry = std::move(oldest->second);
        m_cache.erase(oldest);
    }
    entry.Frame = frame;
    GenerateMesh(entry.Mesh, key, gradient);
    return m_cache.emplace(key, std::move(entry)).first->second.Mesh;
}

void UITrailCache::GenerateMesh(engine::CanvasMesh& mesh, const CacheKey& key, const engine::Gradient& gradient) {
    constexpr uint32_t kParts = 8;
    mesh.Clear();
    // Eight parts need nine pairs of vertices. The first pair has none before it to join, so it
    // adds no triangles.
    for (uint32_t i = 0; i <= kParts; ++i) {
        const float way = float(i) / kParts;
        const float age = engine::Lerp(float(key.StartAge), float(key.EndAge), way) / TIME_STEPS;
        const uint32_t colour = engine::PackColour(gradient.Evaluate(age));
        const uint32_t vertex = mesh.AddVertex({.position = {100 * way, -50, 0}, .uv = {way, 0}, .colour = colour});
        mesh.AddVertex({.position = {100 * way, 50, 0}, .uv = {way, 1}, .colour = colour});
        if (i == 0)
            continue;
        mesh.AddTriangle(vertex - 2, vertex - 1, vertex);
        mesh.AddTriangle(vertex - 1, vertex, vertex + 1);
    }
}

} // namespace game
