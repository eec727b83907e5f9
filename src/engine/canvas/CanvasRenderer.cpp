/*
 * Hands the graphics of visible canvases to batchers: all overlays share one, while each world
 * canvas is drawn by itself. Before that, FindCover looks for a large opaque image, so that what
 * lies wholly behind it can be skipped. AddGraphics then runs once for each material order, adds
 * the graphics of that order and returns the next higher one, with INT_MAX for none. The cover is
 * passed by reference through these runs, which must visit the canvases from back to front, as the
 * search did.
 */
#include "engine/canvas/CanvasRenderer.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Mask.h"
#include "engine/core/RectTransform.h"
#include "engine/display/AtlasPage.h"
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

// The item stays with its graphic and is used again in later frames.
BatchItem& MakeOnce(std::unique_ptr<BatchItem>& item) {
    if (!item)
        item = std::make_unique<BatchItem>();
    return *item;
}

// The area of a mask, from the space of its root canvas to that of the batcher.
Rect Move(const Rect& area, const Matrix4& canvas) {
    // Reads the scale from the diagonal, so it fits only matrices that don't turn. With scale 2
    // and an offset of 5, an area at x 10 with width 30 moves to x 25 with width 60.
    const Vector2 low = canvas * Vector4(area.x, area.y, 0, 1);
    return {low.x, low.y, area.width * canvas[0].x, area.height * canvas[1].y};
}

Rect GetBounds(const CanvasMesh& mesh, const Matrix4& place) {
    // Starts inside out, so that the first vertex sets both corners. A mesh without vertices keeps
    // a negative size and counts as contained in any ordinary area.
    Vector2 low(1e9f), high(-1e9f);
    for (const CanvasVertex& vertex : mesh.GetVertices()) {
        const Vector2 point = place * Vector4(vertex.position, 1);
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Contains(const Rect& area, const Rect& part) {
    return area.x <= part.x && part.Right() <= area.Right() && area.y <= part.y && part.Top() <= area.Top();
}

} // namespace

template <class Visitor>
void CanvasRenderer::VisitOpaqueImages(Canvas& canvas, const Matrix4* fromWorld, Visitor&& visit) {
    constexpr float kRounding = 1e-4f;
    static const Type& imageType = TypeOf<Image>();
    for (const DrawnGraphic& drawn : canvas.GetGraphics()) {
        // A clip, a mask or a fade could let something behind show through. The type must be
        // exactly Image, as a derived one may draw differently.
        if (drawn.role != DrawnGraphic::Role::Picture || drawn.clip || drawn.maskDepth || drawn.alpha < 1 ||
            &drawn.graphic->GetType() != &imageType)
            continue;
        auto& image = static_cast<Image&>(*drawn.graphic);
        const Matrix4& world = image.GetTransform().GetWorldMatrix();
        const Matrix4& place = fromWorld ? *fromWorld * world : world;
        // Only an image that isn't turned fills an upright rectangle. The tolerance grows with the
        // scale: at scale 2, up to 0.0002 passes.
        const bool isUpright = place[0].x > 0 && place[1].y > 0 && std::abs(place[0].y) < place[0].x * kRounding &&
                               std::abs(place[1].x) < place[1].y * kRounding;
        // A material may change what is drawn, so such images don't count. The visitors take the
        // first section, hence the last check.
        if (isUpright && !image.m_material && image.m_colour.a * image.m_tint.a >= 1 && !image.GetMesh().GetSections().empty())
            visit(image, Move(image.GetMesh().GetSolid(), place));
    }
}

void CanvasRenderer::FindCover(Canvas& canvas, const Matrix4* fromWorld, Cover& cover) {
    constexpr float kSmallest = 400; // units each way: others hide little
    VisitOpaqueImages(canvas, fromWorld, [&](Image& image, const Rect& area) {
        const Vector2 size = image.GetRect().GetSize();
        // The largest area wins, and of equal ones the one further back. The texture is asked
        // about last, only for an image that would win.
        if (size.x >= kSmallest && size.y >= kSmallest && area.width * area.height > cover.area.width * cover.area.height &&
            AtlasPage::Expect(image.GetMesh().GetSections().front().texture))
            cover = {&image, area};
    });
}

void CanvasRenderer::FindCovers(std::vector<Rect>& covers) {
    // On a screen 1080 pixels wide this is 120.
    const float smallest = Screen::GetSize().x / 9; // each way: others hide little
    covers.clear();
    const auto add = [&](Image& image, const Rect& area) {
        // An area inside one already found would add nothing.
        const auto contains = [&](const Rect& cover) { return Contains(cover, area); };
        if (area.width >= smallest && area.height >= smallest && std::ranges::none_of(covers, contains) &&
            AtlasPage::Expect(image.GetMesh().GetSections().front().texture))
            covers.push_back(area);
    };
    for (Canvas* canvas : Canvas::GetVisible())
        if (canvas->GetSpace() == Canvas::Space::Overlay)
            VisitOpaqueImages(*canvas, nullptr, add);
}

bool CanvasRenderer::Cover::Hides(const CanvasMesh& mesh, const Matrix4& place) const {
    if (!graphic || !Contains(area, GetBounds(mesh, place)))
        return false;
    // A hidden mesh doesn't get to the batcher, so its textures are named to the atlas here.
    for (const CanvasMesh::Section& section : mesh.GetSections())
        AtlasPage::Expect(section.texture);
    return true;
}

void CanvasRenderer::AddMask(Batcher& batcher, Graphic& graphic, const Matrix4& place) {
    batcher.BeginMask(MakeOnce(graphic.m_maskItem), graphic.GetMesh(), place);
}

int CanvasRenderer::AddGraphics(Batcher& batcher, Canvas& canvas, int order, Cover& cover, const Matrix4* fromWorld) {
    const auto getPlace = [&](const Component& component) {
        const Matrix4& world = component.GetTransform().GetWorldMatrix();
        return fromWorld ? *fromWorld * world : world;
    };
    // With orders 0, 5 and 10 in use, the run for 0 returns 5, the one for 5 returns 10 and the
    // last returns INT_MAX.
    int next = INT_MAX;
    const Matrix4 space = getPlace(canvas);
    const Mask* clip = nullptr;
    // Brings the batcher in line with the empty clip above, since the canvas before may have left
    // its area set.
    batcher.SetClip(nullptr);
    for (const DrawnGraphic& drawn : canvas.GetGraphics()) {
        Graphic& graphic = *drawn.graphic;
        // The entries that begin and end masks count as order 0, whatever material their graphic
        // has.
        const Material* material = drawn.role == DrawnGraphic::Role::Picture ? graphic.m_material.Get() : nullptr;
        // What a material lifts above the rest is lifted out of its masks too.
        const int ownOrder = material ? material->order : 0;
        if (ownOrder > order)
            next = std::min(next, ownOrder);
        if (ownOrder != order)
            continue;
        if (clip != drawn.clip) {
            clip = drawn.clip;
            const Batcher::Clip area = clip ? Batcher::Clip{Move(clip->GetArea(), space), Move(clip->GetRound(), space),
                                                            clip->GetCorner() * Vector2(space[0].x, space[1].y)}
                                            : Batcher::Clip();
            batcher.SetClip(clip ? &area : nullptr);
        }
        if (drawn.role == DrawnGraphic::Role::BeginMask) {
            AddMask(batcher, graphic, getPlace(graphic));
        } else if (drawn.role == DrawnGraphic::Role::EndMask) {
            batcher.EndMask();
        } else {
            const CanvasMesh& mesh = graphic.GetMesh();
            const Matrix4& place = getPlace(graphic);
            // Checked before Hides, or the cover would hide itself. A cover has no material, so it
            // is met in the run for order 0, and graphics of higher orders are not hidden.
            if (&graphic == cover.graphic)
                cover = {}; // what follows lies in front of it
            if (cover.Hides(mesh, place))
                continue;
            Colour tint = graphic.m_tint;
            // Groups fade on top of the graphic's own tint: 0.8 under a group alpha of 0.5 gives
            // 0.4.
            tint.a *= drawn.alpha;
            batcher.Add(MakeOnce(graphic.m_batchItem), mesh, place, tint, material);
        }
    }
    return next;
}

void CanvasRenderer::DrawOverlays() {
    if (!Window::IsDrawing())
        return;
    static auto* batcher = new Batcher;
    const Vector2 size = Screen::GetSize();
    batcher->Begin(glm::ortho(0.f, size.x, 0.f, size.y, -10000.f, 10000.f), {0, 0, size.x, size.y}, true);
    Cover cover;
    // All overlays are searched before the first is drawn, so an image on a front canvas also
    // hides what canvases behind it show.
    for (Canvas* canvas : Canvas::GetVisible())
        if (canvas->GetSpace() == Canvas::Space::Overlay)
            FindCover(*canvas, nullptr, cover);
    // The orders are the outer loop: a material of order 5 on the rearmost overlay lies above
    // everything of order 0 on the foremost.
    for (int order = 0; order != INT_MAX;) {
        int next = INT_MAX;
        for (Canvas* canvas : Canvas::GetVisible())
            if (canvas->GetSpace() == Canvas::Space::Overlay)
                next = std::min(next, AddGraphics(*batcher, *canvas, order, cover));
        order = next;
    }
    batcher->Draw();
}

void CanvasRenderer::DrawInWorld(const Camera& camera, const Matrix4& view) {
    constexpr Rect kEverything{-1e9f, -1e9f, 2e9f, 2e9f};
    static auto* batcher = new Batcher;
    for (Canvas* canvas : Canvas::GetVisible()) {
        // Each layer is one bit: layer 3 is seen when the bit of value 8 is set.
        if (canvas->GetSpace() != Canvas::Space::World || !(camera.layers >> canvas->GetObject().GetLayer() & 1))
            continue;
        const Matrix4& place = canvas->GetTransform().GetWorldMatrix();
        // Places are taken back into the canvas's own space, where images count as upright even if
        // the canvas is turned in the world. The matrix given to Begin turns them back.
        const Matrix4 fromWorld = glm::affineInverse(place);
        batcher->Begin(view * place, kEverything);
        Cover cover;
        FindCover(*canvas, &fromWorld, cover);
        for (int order = 0; order != INT_MAX;)
            order = AddGraphics(*batcher, *canvas, order, cover, &fromWorld);
        // Drawn before the next canvas begins, as they all use the same batcher.
        batcher->Draw();
    }
}

} // namespace engine
