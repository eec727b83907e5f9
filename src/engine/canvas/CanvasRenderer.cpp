#include "engine/canvas/CanvasRenderer.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Mask.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Batcher.h"
#include "engine/display/Camera.h"
#include "engine/display/Screen.h"
#include "engine/display/Window.h"

#include <algorithm>
#include <climits>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/gtc/matrix_inverse.hpp>

namespace engine {

namespace {

// The area of a mask, from the space of its root canvas to that of the batcher.
Rect Move(const Rect& area, const Matrix4& canvas) {
    const Vector2 low = canvas * Vector4(area.x, area.y, 0, 1);
    return {low.x, low.y, area.width * canvas[0].x, area.height * canvas[1].y};
}

} // namespace

void CanvasRenderer::AddMask(Batcher& batcher, Graphic& graphic, const Matrix4& place) {
    if (!graphic.m_maskItem)
        graphic.m_maskItem = std::make_unique<BatchItem>();
    batcher.BeginMask(*graphic.m_maskItem, graphic.GetMesh(), place);
}

int CanvasRenderer::AddGraphics(Batcher& batcher, Canvas& canvas, int order, const Matrix4* fromWorld) {
    const auto getPlace = [&](const Component& component) {
        const Matrix4& world = component.GetTransform().GetWorldMatrix();
        return fromWorld ? *fromWorld * world : world;
    };
    int next = INT_MAX;
    const Matrix4 space = getPlace(canvas);
    const Mask* clip = nullptr;
    batcher.SetClip(nullptr);
    for (const DrawnGraphic& drawn : canvas.GetGraphics()) {
        Graphic& graphic = *drawn.graphic;
        const Material* material = drawn.role == DrawnGraphic::Role::Picture ? graphic.m_material.Get() : nullptr;
        // What a material lifts above the rest is lifted out of its masks too.
        const int ownOrder = material ? material->order : 0;
        if (ownOrder > order)
            next = std::min(next, ownOrder);
        if (ownOrder != order)
            continue;
        if (clip != drawn.clip) {
            clip = drawn.clip;
            const Rect area = clip ? Move(clip->GetArea(), space) : Rect();
            batcher.SetClip(clip ? &area : nullptr);
        }
        if (drawn.role == DrawnGraphic::Role::BeginMask) {
            AddMask(batcher, graphic, getPlace(graphic));
        } else if (drawn.role == DrawnGraphic::Role::EndMask) {
            batcher.EndMask();
        } else {
            Colour tint = graphic.m_tint;
            tint.a *= drawn.alpha;
            batcher.Add(graphic.m_batchItem, graphic.GetMesh(), getPlace(graphic), tint, material);
        }
    }
    return next;
}

void CanvasRenderer::DrawOverlays() {
    if (!Window::IsDrawing())
        return;
    static auto* batcher = new Batcher;
    const Vector2 size = Screen::GetSize();
    batcher->Begin(glm::ortho(0.f, size.x, 0.f, size.y, -10000.f, 10000.f), {0, 0, size.x, size.y});
    for (int order = 0; order != INT_MAX;) {
        int next = INT_MAX;
        for (Canvas* canvas : Canvas::GetVisible())
            if (canvas->GetSpace() == Canvas::Space::Overlay)
                next = std::min(next, AddGraphics(*batcher, *canvas, order));
        order = next;
    }
    batcher->Draw();
}

void CanvasRenderer::DrawInWorld(const Camera& camera, const Matrix4& view) {
    constexpr Rect kEverything{-1e9f, -1e9f, 2e9f, 2e9f};
    static auto* batcher = new Batcher;
    for (Canvas* canvas : Canvas::GetVisible()) {
        if (canvas->GetSpace() != Canvas::Space::World || !(camera.layers >> canvas->GetObject().GetLayer() & 1))
            continue;
        const Matrix4& place = canvas->GetTransform().GetWorldMatrix();
        const Matrix4 fromWorld = glm::affineInverse(place);
        batcher->Begin(view * place, kEverything);
        for (int order = 0; order != INT_MAX;)
            order = AddGraphics(*batcher, *canvas, order, &fromWorld);
        batcher->Draw();
    }
}

} // namespace engine
