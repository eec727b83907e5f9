// The surfaces that the UI is drawn on.
#pragma once
#include "engine/canvas/RayCaster.h"

#include <span>

namespace engine {

class Graphic;
class Mask;

// One picture or text that a canvas shows, with what the objects above it say.
struct DrawnGraphic {
    enum class Role : uint8_t {
        Picture,
        BeginMask, // what follows shows only where this graphic does, up to its EndMask; it isn't drawn itself
        EndMask,
    };

    Graphic* graphic;
    const Mask* clip; // nothing shows outside its area; none: no limit
    float alpha;      // of the canvas groups above; the graphic's own colour and tint come on top
    Role role;
    uint8_t maskDepth; // how many masks of the kind BeginMask are open, its own included
    bool takesPointer;
};

// An overlay canvas covers the screen. It is laid out in units of the design: the reference size fits on every screen, and what a
// screen has beyond its shape is more room. In world space one unit is one pixel, with 0,0 at the lower left of the screen. So
// the places of pointers, world corners and rectangles on other overlay canvases fit together as they are.
//
// A canvas in the world is as large as its rectangle says. It is read from where its z axis points to.
//
// A canvas below another one is drawn in its place there and only serves to switch that part on and off.
class Canvas final : public RayCaster {
public:
    enum class Space : uint8_t { Overlay, World };
    static void Describe(Describer<Canvas>& type);

    Space GetSpace() const { return m_space; }
    void SetSpace(Space space);
    // Those with a higher number lie on top. Overlays lie on top of the others.
    int GetSortOrder() const { return m_sortOrder; }
    void SetSortOrder(int order);
    // Pixels of a unit.
    float GetScaleFactor() const;
    // Through which a canvas in the world is touched: the main one unless set.
    Camera* GetCamera() const override;
    // The topmost canvas above, or itself.
    Canvas& GetRoot();

    // The root canvases that are switched on, from back to front.
    static std::span<Canvas* const> GetVisible();
    // What a root canvas shows, from back to front. Valid until the tree changes.
    std::span<const DrawnGraphic> GetGraphics();

    // Tells that something changed in how graphics are shown: an order, an alpha, a mask.
    static void MarkChanged();
    static void FitAllToScreen();

    void WhenCreated() override;
    void CastRay(PointerEvent& event, std::vector<PointerHit>& hits) override;
    int GetPriority() const override;

private:
    struct Surroundings {
        const Mask* clip = nullptr;
        float alpha = 1;
        uint8_t maskDepth = 0;
        bool takesPointer = true;
    };
    bool IsRoot() const;
    void FitToScreen();
    void Collect(const SceneObject& object, Surroundings around);

    Vector2 m_referenceSize{1080, 1920};
    int m_sortOrder = 0;
    Space m_space = Space::Overlay;
    bool m_fitsScreen = false; // its place and scale are the screen's
    Ref<Camera> m_camera;
    uint32_t m_listVersion = 0;
    std::vector<DrawnGraphic> m_graphics;
    std::vector<Mask*> m_clips; // outer ones first
};

template <>
struct EnumerationNames<Canvas::Space> {
    static constexpr EnumerationValue values[] = {{"Overlay", 0}, {"World", 1}};
};

} // namespace engine
