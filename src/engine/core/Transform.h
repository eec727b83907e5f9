// Where an object is: place, rotation and scale, relative to its parent.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace engine {

// Every object has exactly one. Rotations are in degrees where they are given as angles (turned about z, then x, then y).
class Transform : public Component {
public:
    static void Describe(Describer<Transform>& type);

    Vector3 GetLocalPosition() const;
    void SetLocalPosition(Vector3 position);
    Quaternion GetLocalRotation() const { return m_rotation; }
    void SetLocalRotation(Quaternion rotation);
    Vector3 GetLocalAngles() const;
    void SetLocalAngles(Vector3 degrees);
    Vector3 GetLocalScale() const { return m_scale; }
    void SetLocalScale(Vector3 scale);

    Vector3 GetPosition() const;
    void SetPosition(Vector3 position);
    Quaternion GetRotation() const;
    void SetRotation(Quaternion rotation);
    Vector3 GetWorldScale() const; // exact only without skewed parents

    const Matrix4& GetWorldMatrix() const;
    Vector3 TransformPoint(Vector3 local) const;
    Vector3 TransformDirection(Vector3 local) const; // rotation only
    Vector3 InverseTransformPoint(Vector3 world) const;
    Vector3 GetForward() const { return TransformDirection({0, 0, 1}); }
    Vector3 GetUp() const { return TransformDirection({0, 1, 0}); }
    Vector3 GetRight() const { return TransformDirection({1, 0, 0}); }
    // Turns the object's z axis towards a point.
    void LookAt(Vector3 point, Vector3 up = {0, 1, 0});

    // Takes over the other's place, and its size, relative to the parent. Both must be of the same type.
    virtual void CopyPlace(const Transform& other);

    // Changes whenever the place in the world may have changed.
    uint32_t GetVersion() const { return m_version; }

protected:
    void MarkMoved();
    // A rectangle's place follows from its parent's size.
    virtual void RefreshPlace() const {}
    virtual void PlaceWasSet() {}
    mutable Vector3 m_position{0, 0, 0};

private:
    friend class SceneObject;
    Transform* GetParentTransform() const;

    Quaternion m_rotation{1, 0, 0, 0};
    Vector3 m_scale{1, 1, 1};
    mutable Matrix4 m_world{1};
    mutable bool m_worldIsOld = true; // then it is old for everything below too
    uint32_t m_version = 1;
};

} // namespace engine
