#include "engine/canvas/CanvasRenderer.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Mask.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Batcher.h"
#include "engine/display/Screen.h"
#include "engine/display/Window.h"

#include <algorithm>
#include <climits>
#include <glm/ext/matrix_clip_space.hpp>

namespace engine {

namespace {

// The area of a mask, from the space of its root canvas to pixels.
Rect ToPixels(const Rect& area, const Matrix4& canvas) {
    const Vector2 low = canvas * Vector4(area.x, area.y, 0, 1);
    return {low.x, low.y, area.width * canvas[0].x, area.height * canvas[1].y};
}

} // namespace

void CanvasRenderer::AddMask(Batcher& batcher, Graphic& graphic) {
    if (!graphic.m_maskItem)
        graphic.m_maskItem = std::make_unique<BatchItem>();
    batcher.BeginMask(*graphic.m_maskItem, graphic.GetMesh(), graphic.GetTransform().GetWorldMatrix());
}

int CanvasRenderer::AddGraphics(Batcher& batcher, Canvas& canvas, int order) {
    int next = INT_MAX;
    const Matrix4& space = canvas.GetTransform().GetWorldMatrix();
    const Mask* clip = nullptr;
    batcher.SetClip(nullptr);
    for (const DrawnGraphic& drawn : canvas.GetGraphics()) {
        // What a material lifts above the rest is lifted out of its masks too.
        if (drawn.role != DrawnGraphic::Role::Picture) {
            if (order == 0)
                drawn.role == DrawnGraphic::Role::BeginMask ? AddMask(batcher, *drawn.graphic) : batcher.EndMask();
            continue;
        }
        Graphic& graphic = *drawn.graphic;
        const Material* material = graphic.m_material.Get();
        const int ownOrder = material ? material->order : 0;
        if (ownOrder > order)
            next = std::min(next, ownOrder);
        if (ownOrder != order)
            continue;
        if (clip != drawn.clip) {
            clip = drawn.clip;
            const Rect area = clip ? ToPixels(clip->GetArea(), space) : Rect();
            batcher.SetClip(clip ? &area : nullptr);
        }
        Colour tint = graphic.m_tint;
        tint.a *= drawn.alpha;
        batcher.Add(graphic.m_batchItem, graphic.GetMesh(), graphic.GetTransform().GetWorldMatrix(), tint, material);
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

} // namespace engine
