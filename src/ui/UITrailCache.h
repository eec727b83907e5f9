// Ribbons that straight trails share: one for each gradient and span of ages.
#pragma once
#include "engine/animation/Gradient.h"
#include "engine/display/CanvasMesh.h"
#include "framework/Singleton.h"

#include <compare>
#include <map>

namespace game {

// The same for equal gradients.
int32_t HashCode(const engine::Gradient& gradient);

class UITrailCache final : public SceneSingleton<UITrailCache> {
public:
    static constexpr int TIME_STEPS = 64; // of a point's lifetime

    struct CacheKey {
        int32_t GradientHashCode = 0;
        int StartAge = 0; // in steps
        int EndAge = 0;
        auto operator<=>(const CacheKey&) const = default;
    };

    static void Describe(engine::Describer<UITrailCache>& type) { type.Base<Component>(); }

    // The ages are parts of the lifetime.
    static CacheKey GetKey(const engine::Gradient& gradient, float startAge, float endAge);
    // Holds until the next frame: then it may become the ribbon of another key.
    const engine::CanvasMesh& GetMesh(const CacheKey& key, const engine::Gradient& gradient);
    // 100 x 100, from the newest end at x = 0 to the oldest.
    static void GenerateMesh(engine::CanvasMesh& mesh, const CacheKey& key, const engine::Gradient& gradient);

private:
    struct CacheEntry {
        engine::CanvasMesh Mesh;
        uint64_t Frame = 0; // in which it was handed out last
    };
    std::map<CacheKey, CacheEntry> m_cache;
};

} // namespace game
