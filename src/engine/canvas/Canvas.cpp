/*
 * Turns the objects below a root canvas into a flat list of graphics from back to front, which
 * serves both drawing and pointer hits. This list and the one of visible canvases are kept until
 * the sum of the tree's version and g_changes differs, so whatever alters what is shown has to
 * raise one of the two. Root overlays are also fitted to the screen: when created, when their
 * space is set and whenever FitAllToScreen runs.
 */
#include "engine/canvas/Canvas.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Mask.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Scene.h"
#include "engine/display/Camera.h"
#include "engine/display/Screen.h"

#include <algorithm>

namespace engine {

namespace {
uint32_t g_changes = 0;

// Both counters only grow, so their sum tells whether one of them did.
uint32_t GetCurrentVersion() {
    return GetTreeVersion() + g_changes;
}
} // namespace

void Canvas::Describe(Describer<Canvas>& type) {
    type.Base<RayCaster>()
        .NeedsRect()
        .Field<&Canvas::m_referenceSize>("referenceSize")
        .Property<&Canvas::GetSpace, &Canvas::SetSpace>("space")
        .Property<&Canvas::GetSortOrder, &Canvas::SetSortOrder>("sortOrder")
        .Field<&Canvas::m_camera>("camera");
}

void Canvas::SetSpace(Space space) {
    m_space = space;
    // Takes back the scale that the screen gave it, which would make no sense in the world. If it
    // is still an overlay, FitToScreen sets it again.
    if (std::exchange(m_fitsScreen, false))
        GetTransform().SetLocalScale({1, 1, 1});
    MarkChanged();
    FitToScreen();
}

void Canvas::SetSortOrder(int order) {
    m_sortOrder = order;
    MarkChanged();
}

void Canvas::MarkChanged() {
    // One counter serves all canvases, so each of them collects its graphics anew at its next use.
    ++g_changes;
}

bool Canvas::IsRoot() const {
    const SceneObject* parent = GetObject().GetParent();
    return !parent || !parent->GetComponentInParent<Canvas>();
}

Canvas& Canvas::GetRoot() {
    Canvas* root = this;
    while (const SceneObject* parent = root->GetObject().GetParent()) {
        auto* above = parent->GetComponentInParent<Canvas>();
        if (!above)
            break;
        root = above;
    }
    return *root;
}

float Canvas::GetScaleFactor() const {
    return GetTransform().GetWorldScale().x;
}

void Canvas::WhenCreated() {
    Screen::SetFitter(&FitAllToScreen);
    FitToScreen();
}

void Canvas::FitToScreen() {
    // What is on top of a template may lie below another canvas once it is copied.
    if (m_space != Space::Overlay || !IsRoot() || &GetObject().GetScene() == &Scene::GetTemplates())
        return;
    m_fitsScreen = true;
    const Vector2 screen = Screen::GetSize();
    // The smaller ratio lets the whole reference size fit. For 1080 x 1920 on a screen of 1620 x
    // 3840 it is the smaller of 1.5 and 2, and the canvas becomes 1080 x 2560 units: the extra
    // height is room.
    const float scale = std::min(screen.x / m_referenceSize.x, screen.y / m_referenceSize.y);
    RectTransform& rect = GetRect();
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSize(screen / scale);
    rect.SetLocalScale({scale, scale, scale});
    rect.SetPosition({screen.x / 2, screen.y / 2, 0});
}

void Canvas::FitAllToScreen() {
    for (Object* canvas : TypeOf<Canvas>().GetInstances())
        static_cast<Canvas*>(canvas)->FitToScreen();
}

std::span<Canvas* const> Canvas::GetVisible() {
    // Refilled in place, so a span from an earlier call must not be held across changes.
    static auto* visible = new std::vector<Canvas*>;
    static uint32_t version = 0;
    if (version == GetCurrentVersion())
        return *visible;
    version = GetCurrentVersion();
    visible->clear();
    for (Object* object : TypeOf<Canvas>().GetInstances()) {
        auto* canvas = static_cast<Canvas*>(object);
        if (canvas->Exists() && canvas->IsActiveAndEnabled() && canvas->IsRoot())
            visible->push_back(canvas);
    }
    std::sort(visible->begin(), visible->end(), [](const Canvas* a, const Canvas* b) { return a->LiesBelow(*b); });
    return *visible;
}

int Canvas::GetPriority() const {
    constexpr int kAboveAllOthers = 1 << 24;
    // An overlay of order -5 gets 16777211 and still beats a world canvas of order 1000. This
    // holds as long as orders stay far below the bonus.
    return m_sortOrder + (m_space == Space::Overlay ? kAboveAllOthers : 0);
}

Camera* Canvas::GetCamera() const {
    if (m_space == Space::Overlay)
        return nullptr;
    return m_camera ? m_camera.Get() : Camera::GetMain();
}

void Canvas::CastRay(PointerEvent& event, std::vector<PointerHit>& hits) {
    const Camera* camera = GetCamera();
    const std::optional<Vector2> place = ScreenToLocal(GetRect(), event.position, camera);
    // Only the root answers, since its list already has the graphics of the canvases below it;
    // they would be hit twice otherwise.
    if (!IsRoot() || !place || (!camera && m_space == Space::World))
        return;
    const std::span<const DrawnGraphic> graphics = GetGraphics();
    // The list runs from back to front, so going backwards reports the foremost graphic first.
    for (size_t i = graphics.size(); i-- > 0;) {
        const DrawnGraphic& drawn = graphics[i];
        if (!drawn.takesPointer || drawn.role != DrawnGraphic::Role::Picture)
            continue;
        // Mask areas are in the space of this canvas, while the graphic is tested below in its own
        // space.
        if (drawn.clip && !drawn.clip->GetArea().Contains(*place))
            continue;
        const RectTransform& rect = drawn.graphic->GetRect();
        const std::optional<Vector2> point = ScreenToLocal(rect, event.position, camera);
        if (!point || !drawn.graphic->Contains(*point) || rect.GetWorldScale().x == 0) // else it would be everywhere
            continue;
        const float distance =
            camera ? glm::distance(rect.TransformPoint(Vector3(*point, 0)), camera->GetTransform().GetPosition()) : 0;
        hits.push_back({&drawn.graphic->GetObject(), this, distance});
    }
}

std::span<const DrawnGraphic> Canvas::GetGraphics() {
    if (m_listVersion != GetCurrentVersion()) {
        m_listVersion = GetCurrentVersion();
        m_graphics.clear();
        m_clips.clear();
        Collect(GetObject(), {});
    }
    // Done on every call, not only after a rebuild. Collect adds a mask before those of its
    // children, so outer areas are renewed first.
    for (Mask* mask : m_clips)
        mask->RefreshArea(GetRect());
    return m_graphics;
}

// The surroundings come by value: what an object adds holds for itself and its children, but not
// for its siblings.
void Canvas::Collect(const SceneObject& object, Surroundings around) {
    if (!object.IsActiveInHierarchy() || !object.Exists())
        return;
    static const Type& canvasType = TypeOf<Canvas>();
    static const Type& groupType = TypeOf<CanvasGroup>();
    static const Type& maskType = TypeOf<Mask>();
    static const Type& graphicType = TypeOf<Graphic>();

    Mask* mask = nullptr;
    Graphic* graphic = nullptr;
    for (Component* component : object.GetComponents()) {
        if (!component->Exists())
            continue;
        const Type& type = component->GetType();
        if (!component->IsEnabled()) {
            // A canvas that is switched off hides its whole branch. Other disabled components are
            // just passed over.
            if (&type == &canvasType)
                return;
        } else if (type.IsA(graphicType)) {
            graphic = static_cast<Graphic*>(component);
        } else if (&type == &groupType) {
            const auto* group = static_cast<CanvasGroup*>(component);
            // Groups multiply: 0.5 within 0.5 gives 0.25. For pointers, a single group that says
            // no is enough.
            around.alpha *= group->GetAlpha();
            around.takesPointer &= group->TakesPointer();
        } else if (&type == &maskType) {
            mask = static_cast<Mask*>(component);
        }
    }

    // Called only after all components have been seen, so a group on the same object affects its
    // graphic whatever their order.
    const auto add = [&](DrawnGraphic::Role role) {
        m_graphics.push_back(
            {graphic, around.clip, around.alpha, role, around.maskDepth, around.takesPointer && graphic->TakesPointer()});
    };
    const bool masksByPicture = mask && graphic && mask->GetShape() == Mask::Shape::Picture;
    if (mask) {
        // The mask remembers the one around it before it becomes the clip for its own graphic and
        // everything below.
        mask->SetOuter(around.clip);
        m_clips.push_back(mask);
        around.clip = mask;
    }
    if (masksByPicture) {
        // Raised before the entry is made, so that a mask counts itself: the outermost has depth
        // 1, one inside it has 2.
        ++around.maskDepth;
        add(DrawnGraphic::Role::BeginMask);
    }
    if (graphic && (!mask || mask->ShowsPicture()))
        add(DrawnGraphic::Role::Picture);
    for (const SceneObject* child : object.GetChildren())
        Collect(*child, around);
    // Comes after all children, so the pairs nest like brackets: BeginMask, the picture if it is
    // shown, the children, EndMask.
    if (masksByPicture)
        add(DrawnGraphic::Role::EndMask);
}

} // namespace engine
