/*
 * Turns places on the screen into places on a rectangle and puts ray casters in order. With a
 * camera, a ray is brought into the rectangle's space and met with its plane at z 0. GetPlaceOn
 * takes the camera from the press, so a drag keeps its camera even when the pointer moves over
 * something else.
 */
#include "engine/canvas/RayCaster.h"

#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"

#include <tuple>

namespace engine {

std::optional<Vector2> ScreenToLocal(const RectTransform& rect, Vector2 position, const Camera* camera) {
    if (!camera)
        return rect.InverseTransformPoint(Vector3(position, 0));
    const Camera::Ray ray = camera->ScreenToRay(position);
    const Vector3 origin = rect.InverseTransformPoint(ray.origin);
    // The difference of two transformed points leaves out the rectangle's own position and keeps
    // direction and scale.
    const Vector3 way = rect.InverseTransformPoint(ray.origin + ray.direction) - origin;
    // From z 10 with a way of -2 the plane is 5 steps off. A parallel ray gets -1 and is refused
    // like a plane behind the camera.
    const float distance = way.z == 0 ? -1 : -origin.z / way.z;
    if (distance < 0)
        return std::nullopt;
    return origin + way * distance;
}

std::optional<Vector2> GetPlaceOn(const RectTransform& rect, const PointerEvent& event) {
    const RayCaster* caster = event.pressHit.caster.Get();
    return ScreenToLocal(rect, event.position, caster ? caster->GetCamera() : nullptr);
}

RayCaster::RayCaster() {
    static uint32_t created = 0;
    m_creationOrder = ++created;
}

bool RayCaster::LiesBelow(const RayCaster& other) const {
    // Priority decides first; the creation order only breaks ties, with the later one on top.
    return std::tuple(GetPriority(), m_creationOrder) < std::tuple(other.GetPriority(), other.m_creationOrder);
}

} // namespace engine
