/*
 * Draws a straight trail with a ribbon from the UITrailCache, which the parent object stretches
 * and turns. EachLateFrame records the points, asks for a new mesh when the key has changed, and
 * then shapes the parent. Build copies the shared ribbon and fits it to the sprite. A change of
 * length or direction alone therefore costs no new mesh.
 */
#include "ui/UILinearTrailRenderer.h"

#include "engine/core/RectTransform.h"
#include "engine/display/Sprite.h"

#include <glm/geometric.hpp>

namespace game {

void UILinearTrailRenderer::WhenEnabled() {
    TrailGraphic::WhenEnabled();
    m_trailCacheKey = {};
}

const engine::Transform& UILinearTrailRenderer::GetMover() const {
    const engine::SceneObject* const holder = GetObject().GetParent();
    return holder && holder->GetParent() ? holder->GetParent()->GetTransform() : GetTransform();
}

UITrailCache::CacheKey UILinearTrailRenderer::MakeKey() const {
    if (GetPoints().size() < 2)
        return UITrailCache::GetKey(GetGradient(), 0, 0);
    // The floor keeps a lifetime of zero from dividing by zero.
    const float lifetime = std::max(GetPointLifetime(), 1e-3f);
    return UITrailCache::GetKey(GetGradient(), GetPoints().back().age / lifetime, GetPoints().front().age / lifetime);
}

void UILinearTrailRenderer::EachLateFrame() {
    RecordPoints();
    if (const UITrailCache::CacheKey key = MakeKey(); key != m_trailCacheKey) {
        m_trailCacheKey = key;
        MarkChanged();
    }
    // A trail without a grandparent is its own mover, so this also makes sure that the parent used
    // below exists.
    if (GetPoints().size() < 2 || &GetMover() == &GetTransform())
        return;
    const engine::Vector2 way = GetPoints().back().place - GetPoints().front().place;
    engine::Transform& holder = GetObject().GetParent()->GetTransform();
    // The ribbon measures 100 x 100: a way of 250 and a half width of 10 give scales of 2.5 and
    // 0.2.
    holder.SetLocalScale({glm::length(way) / 100, GetHalfWidth() / 50, 1});
    const float turned = GetMover().GetLocalAngles().z; // where it flies
    // The ribbon runs from the newest point back to the oldest, hence the minus signs. The mover's
    // own turn is inherited, so it is taken off.
    holder.SetLocalAngles({0, 0, engine::RadiansToDegrees(std::atan2(-way.y, -way.x)) - turned});
}

void UILinearTrailRenderer::Build(engine::CanvasMesh& mesh) {
    UITrailCache* const cache = UITrailCache::Instance();
    if (!cache || GetPoints().size() < 2)
        return;
    const engine::CanvasMesh& ribbon = cache->GetMesh(m_trailCacheKey, GetGradient());
    const engine::Asset<engine::Sprite>& sprite = GetSprite();
    const engine::Rect uv = sprite ? sprite->uv : engine::Rect{0, 0, 1, 1};
    mesh.Begin(sprite ? sprite->texture.Get() : nullptr);
    for (engine::CanvasVertex vertex : ribbon.GetVertices()) {
        vertex.uv = {uv.x + uv.width * vertex.uv.x, uv.y + uv.height * vertex.uv.y};
        mesh.AddVertex(vertex);
    }
    const std::vector<uint32_t>& corners = ribbon.GetIndices();
    for (size_t i = 0; i < corners.size(); i += 3)
        mesh.AddTriangle(corners[i], corners[i + 1], corners[i + 2]);
}

} // namespace game
