// A trail for what flies straight: it costs next to nothing, as it shares its ribbon with others.
#pragma once
#include "engine/animation/TrailGraphic.h"
#include "ui/UITrailCache.h"

namespace game {

// Two levels below what flies; the object in between is turned and stretched. The scene needs a UITrailCache.
class UILinearTrailRenderer final : public engine::TrailGraphic {
public:
    static void Describe(engine::Describer<UILinearTrailRenderer>& type) { type.Base<TrailGraphic>(); }
    void WhenEnabled() override;
    void EachLateFrame() override;

protected:
    const engine::Transform& GetMover() const override;
    void Build(engine::CanvasMesh& mesh) override;

private:
    UITrailCache::CacheKey MakeKey() const;

    UITrailCache::CacheKey m_trailCacheKey; // of the ribbon that is seen
};

} // namespace game
