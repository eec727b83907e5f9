/*
 * Turns local place, rotation and scale into world values and back. The setters store local values
 * and call MarkMoved; the world matrix is worked out only when read, from the parent's matrix, and
 * cached until the next move. One rule holds it together: when a matrix is old, those of
 * everything below are old too. GetWorldMatrix keeps it by refreshing the parents first, MarkMoved
 * by passing the mark down.
 */
#include "engine/core/Transform.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtx/matrix_decompose.hpp>

namespace engine {

void Transform::Describe(Describer<Transform>& type) {
    type.Base<Component>()
        .Property<&Transform::GetLocalPosition, &Transform::SetLocalPosition>("position")
        .Property<&Transform::GetLocalAngles, &Transform::SetLocalAngles>("rotation")
        .Property<&Transform::GetLocalScale, &Transform::SetLocalScale>("scale");
}

Transform* Transform::GetParentTransform() const {
    SceneObject* parent = GetObject().GetParent();
    return parent ? &parent->GetTransform() : nullptr;
}

Vector3 Transform::GetLocalPosition() const {
    RefreshPlace();
    return m_position;
}

void Transform::SetLocalPosition(Vector3 position) {
    m_position = position;
    PlaceWasSet();
    MarkMoved();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    m_rotation = glm::normalize(rotation);
    MarkMoved();
}

// Angles are applied about z first, then x, then y.
Vector3 Transform::GetLocalAngles() const {
    const glm::mat3 m = glm::mat3_cast(m_rotation);
    // With the rotation built as y * x * z, column 2 is (sin y cos x, -sin x, cos y cos x), so x
    // comes back between -90 and 90.
    const float sinX = -m[2][1];
    if (std::abs(sinX) > 0.99999f) { // straight up or down: the turn about z is part of the one about y
        // Angles set as (90, 30, 10) read back as (90, 20, 0), which is the same rotation.
        const float y = std::atan2(-m[0][2], m[0][0]);
        return {RadiansToDegrees(std::copysign(kPi / 2, sinX)), RadiansToDegrees(y), 0};
    }
    return {RadiansToDegrees(std::asin(sinX)), RadiansToDegrees(std::atan2(m[2][0], m[2][2])),
            RadiansToDegrees(std::atan2(m[0][1], m[1][1]))};
}

void Transform::SetLocalAngles(Vector3 degrees) {
    const Quaternion x = glm::angleAxis(DegreesToRadians(degrees.x), Vector3(1, 0, 0));
    const Quaternion y = glm::angleAxis(DegreesToRadians(degrees.y), Vector3(0, 1, 0));
    const Quaternion z = glm::angleAxis(DegreesToRadians(degrees.z), Vector3(0, 0, 1));
    SetLocalRotation(y * x * z);
}

void Transform::SetLocalScale(Vector3 scale) {
    m_scale = scale;
    MarkMoved();
}

void Transform::CopyPlace(const Transform& other) {
    m_position = other.m_position;
    m_rotation = other.m_rotation;
    m_scale = other.m_scale;
    MarkMoved();
}

const Matrix4& Transform::GetWorldMatrix() const {
    if (!m_worldIsOld)
        return m_world;
    // Not m_position directly, as a derived type may have to work it out first in RefreshPlace.
    const Vector3 position = GetLocalPosition();
    Matrix4 local = glm::mat4_cast(m_rotation);
    local[0] *= m_scale.x;
    local[1] *= m_scale.y;
    local[2] *= m_scale.z;
    local[3] = Vector4(position, 1);
    const Transform* parent = GetParentTransform();
    m_world = parent ? parent->GetWorldMatrix() * local : local;
    m_worldIsOld = false;
    return m_world;
}

Vector3 Transform::GetPosition() const {
    return Vector3(GetWorldMatrix()[3]);
}

void Transform::SetPosition(Vector3 position) {
    const Transform* parent = GetParentTransform();
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

Quaternion Transform::GetRotation() const {
    const Transform* parent = GetParentTransform();
    return parent ? parent->GetRotation() * m_rotation : m_rotation;
}

void Transform::SetRotation(Quaternion rotation) {
    const Transform* parent = GetParentTransform();
    SetLocalRotation(parent ? glm::inverse(parent->GetRotation()) * rotation : rotation);
}

Vector3 Transform::GetWorldScale() const {
    const Matrix4& world = GetWorldMatrix();
    Vector3 scale(glm::length(Vector3(world[0])), glm::length(Vector3(world[1])), glm::length(Vector3(world[2])));
    // Lengths have no sign, so each negative scale up the chain flips its axis: -2 below -3 gives
    // 6, flipped twice.
    for (const Transform* transform = this; transform; transform = transform->GetParentTransform())
        for (int axis = 0; axis < 3; ++axis)
            if (transform->m_scale[axis] < 0)
                scale[axis] = -scale[axis];
    return scale;
}

Vector3 Transform::TransformPoint(Vector3 local) const {
    return Vector3(GetWorldMatrix() * Vector4(local, 1));
}
Vector3 Transform::TransformDirection(Vector3 local) const {
    return GetRotation() * local;
}
// Step by step, as what is shrunk to nothing has no inverse: along such an axis everything lies at 0.
Vector3 Transform::InverseTransformPoint(Vector3 world) const {
    const Transform* parent = GetParentTransform();
    const Vector3 above = parent ? parent->InverseTransformPoint(world) : world;
    // The conjugate is the inverse because SetLocalRotation keeps m_rotation at unit length. For
    // an unturned transform at x = 1 with scale 2, a point at 5 becomes (5 - 1) / 2 = 2.
    Vector3 local = glm::conjugate(m_rotation) * (above - GetLocalPosition());
    for (int axis = 0; axis < 3; ++axis)
        local[axis] = m_scale[axis] == 0 ? 0 : local[axis] / m_scale[axis];
    return local;
}

void Transform::LookAt(Vector3 point, Vector3 up) {
    const Vector3 forward = point - GetPosition();
    // A point on the spot gives no direction to turn to, so the rotation stays.
    if (glm::dot(forward, forward) < 1e-12f)
        return;
    const Vector3 z = glm::normalize(forward);
    Vector3 x = glm::cross(up, z);
    // Looking along up leaves no sideways axis; with the default up, the z axis steps in to give
    // one.
    x = glm::dot(x, x) < 1e-12f ? glm::normalize(glm::cross(Vector3(0, 0, 1), z)) : glm::normalize(x);
    SetRotation(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

// Counts up on each call but goes no further when the matrix is already old: all below is old as
// well, and the versions there stay put. So a version below shows later moves from above only if
// its world matrix has been read in between.
void Transform::MarkMoved() {
    ++m_version;
    if (m_worldIsOld)
        return;
    m_worldIsOld = true;
    for (SceneObject* child : GetObject().GetChildren())
        child->GetTransform().MarkMoved();
}

} // namespace engine
