/*
 * Computes the matrices of a camera and converts points between the world, its viewport and the
 * pixels of the screen. The view matrix only turns, so the conversions take the camera's position
 * off before it and add it again on the way back. The screen methods go through the viewport ones
 * and GetPixelRect, and ScreenToRay is built on ScreenToWorld.
 */
#include "engine/display/Camera.h"

#include "engine/core/Transform.h"
#include "engine/display/SceneRenderer.h"
#include "engine/display/Screen.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

void Camera::Describe(Describer<Camera>& type) {
    type.Base<Component>()
        .Property<&Camera::GetFieldOfView, &Camera::SetFieldOfView>("fieldOfView")
        .Property<&Camera::GetViewport, &Camera::SetViewport>("viewport")
        .Property<&Camera::GetTarget, &Camera::SetTarget>("target")
        .Field<&Camera::m_aspect>("aspect")
        .Field<&Camera::isOrthographic>("isOrthographic")
        .Field<&Camera::orthographicHeight>("orthographicHeight")
        .Field<&Camera::nearDistance>("nearDistance")
        .Field<&Camera::farDistance>("farDistance")
        .Field<&Camera::depth>("depth")
        .Field<&Camera::layers>("layers")
        .Field<&Camera::clear>("clear")
        .Field<&Camera::clearColour>("clearColour");
}

Rect Camera::GetPixelRect() const {
    const Vector2 size = m_target ? Vector2(m_target->GetWidth(), m_target->GetHeight()) : Screen::GetSize();
    return {m_viewport.x * size.x, m_viewport.y * size.y, m_viewport.width * size.x, m_viewport.height * size.y};
}

float Camera::GetAspect() const {
    // An aspect of 0 or less counts as not set. A viewport without a size gives 1, which keeps the
    // projection from dividing by 0.
    if (m_aspect > 0)
        return m_aspect;
    const Rect pixels = GetPixelRect();
    return pixels.width > 0 && pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Matrix4 Camera::GetView() const {
    // The card looks along -z, with x to the right.
    const glm::mat3 turn = glm::mat3_cast(GetTransform().GetRotation());
    // The columns of turn are the object's axes. Negating two of them keeps the matrix a rotation,
    // where negating one would mirror the picture; transposing a rotation inverts it.
    return Matrix4(glm::transpose(glm::mat3(-turn[0], turn[1], -turn[2])));
}

Matrix4 Camera::GetProjection() const {
    if (!isOrthographic) {
        Matrix4 projection = glm::perspective(DegreesToRadians(m_fieldOfView), GetAspect(), nearDistance, farDistance);
        // This column is multiplied by z, and w is -z, so after the division a point straight
        // ahead lands at the offset: 0.5 shows it at 0.75 of the viewport's width.
        projection[2].x = -offset.x;
        projection[2].y = -offset.y;
        return projection;
    }
    const float height = orthographicHeight / 2;
    return glm::ortho(-height * GetAspect(), height * GetAspect(), -height, height, nearDistance, farDistance);
}

Vector3 Camera::WorldToViewport(const Vector3& world) const {
    const Vector4 seen = GetView() * Vector4(world - GetTransform().GetPosition(), 1);
    const Vector4 clip = GetProjection() * seen;
    // In perspective w is 0 for points level with the camera; dividing by 1 instead keeps the
    // result finite.
    const float divide = clip.w == 0 ? 1 : clip.w;
    return {(clip.x / divide + 1) / 2, (clip.y / divide + 1) / 2, -seen.z};
}

Vector3 Camera::ViewportToWorld(const Vector3& viewport) const {
    const Matrix4 projection = GetProjection();
    // Undoes the projection by hand. In perspective the view widens with the distance, so the
    // place is multiplied by it; an orthographic view is equally wide everywhere. With an
    // orthographicHeight of 10, projection[1].y is 0.2, and a viewport y of 1 gives 1 / 0.2 = 5
    // above the middle.
    const float reach = isOrthographic ? 1 : viewport.z;
    const Vector4 seen((viewport.x * 2 - 1 + projection[2].x) * reach / projection[0].x,
                       (viewport.y * 2 - 1 + projection[2].y) * reach / projection[1].y, -viewport.z, 0);
    return GetTransform().GetPosition() + Vector3(glm::transpose(GetView()) * seen);
}

Vector3 Camera::WorldToScreen(const Vector3& world) const {
    const Rect pixels = GetPixelRect();
    const Vector3 viewport = WorldToViewport(world);
    return {pixels.x + viewport.x * pixels.width, pixels.y + viewport.y * pixels.height, viewport.z};
}

Vector3 Camera::ScreenToWorld(const Vector3& screen) const {
    const Rect pixels = GetPixelRect();
    return ViewportToWorld({(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z});
}

Camera::Ray Camera::ScreenToRay(Vector2 screen) const {
    // Two points under the same pixel, one unit of depth apart, give the direction. This serves
    // both projections: in an orthographic view the origin moves with the pixel and the direction
    // stays. The ray begins at the near plane, not at the camera.
    const Vector3 origin = ScreenToWorld(Vector3(screen, nearDistance));
    return {origin, glm::normalize(ScreenToWorld(Vector3(screen, nearDistance + 1)) - origin)};
}

void Camera::Draw() const {
    SceneRenderer::Draw(*this);
}

Camera* Camera::GetMain() {
    // The order of the instances decides, not depth.
    for (Object* object : TypeOf<Camera>().GetInstances()) // asked in every frame: no list is made for it
        if (auto* camera = static_cast<Camera*>(object);
            camera->Exists() && camera->GetObject().IsActiveInHierarchy() && !camera->GetTarget())
            return camera;
    return nullptr;
}

} // namespace engine
