// Finds what lies under a pointer.
#pragma once
#include "engine/canvas/PointerEvent.h"
#include "engine/core/Component.h"

#include <optional>
#include <vector>

namespace engine {

class Camera;
class RectTransform;

// Where that place of the screen lies on a rectangle, in the rectangle's space; none when the camera doesn't look there. Without
// a camera the rectangle belongs to a canvas that covers the screen.
std::optional<Vector2> ScreenToLocal(const RectTransform& rect, Vector2 position, const Camera* camera = nullptr);
// The same for a pointer, as the camera saw it that it was pressed through.
std::optional<Vector2> GetPlaceOn(const RectTransform& rect, const PointerEvent& event);

// Canvases look among their graphics. Others may look into the 3D scene, or into the scene that an image shows.
class RayCaster : public Component {
public:
    static void Describe(Describer<RayCaster>& type) { type.Base<Component>(); }

    // Adds what lies under the event's position, nearest first.
    virtual void CastRay(PointerEvent& event, std::vector<PointerHit>& hits) = 0;
    // The camera it looks through; none where the screen itself is looked at.
    virtual Camera* GetCamera() const { return nullptr; }
    // Those with a higher one are asked first; among equals, the one made last.
    virtual int GetPriority() const { return 0; }
    bool LiesBelow(const RayCaster& other) const;

protected:
    RayCaster();

private:
    uint32_t m_creationOrder;
};

} // namespace engine
