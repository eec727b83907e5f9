// What the player sees of the 3D world, and where.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"
#include "engine/display/Texture.h"

#include <cstdint>

namespace engine {

// It looks along the z axis of its object. Cameras with a target draw first, then those on the screen, by depth.
class Camera final : public Component {
public:
    static void Describe(Describer<Camera>& type);

    // Seen from bottom to top, in degrees.
    float GetFieldOfView() const { return m_fieldOfView; }
    void SetFieldOfView(float degrees) { m_fieldOfView = degrees; }
    // Width of the view for a height of 1: that of the viewport, unless it was set.
    float GetAspect() const;
    void SetAspect(float aspect) { m_aspect = aspect; }
    // None for the screen.
    const Asset<Texture>& GetTarget() const { return m_target; }
    void SetTarget(Asset<Texture> target) { m_target = std::move(target); }
    // The part of the target that it fills, as fractions from the lower left.
    const Rect& GetViewport() const { return m_viewport; }
    void SetViewport(const Rect& viewport) { m_viewport = viewport; }
    Rect GetPixelRect() const;

    // From the world to pixels of the screen or fractions of the viewport; z is the distance from the camera, negative behind it.
    Vector3 WorldToScreen(const Vector3& world) const;
    Vector3 WorldToViewport(const Vector3& world) const;
    Vector3 ScreenToWorld(const Vector3& screen) const;
    Vector3 ViewportToWorld(const Vector3& viewport) const;
    struct Ray {
        Vector3 origin;
        Vector3 direction; // of length 1
    };
    Ray ScreenToRay(Vector2 screen) const;

    // Turns the world as seen from the camera's place, without moving it: exact however far from the origin that is.
    Matrix4 GetView() const;
    Matrix4 GetProjection() const;

    // Draws once, at once; cameras that are switched on draw by themselves.
    void Draw() const;
    // The first one on the screen; none when there is no such.
    static Camera* GetMain();

    // Where it shows what lies straight ahead: 0 in the middle, 1 at the edge. For perspective only.
    Vector2 offset{0, 0};
    bool isOrthographic = false;
    float orthographicHeight = 10; // seen from bottom to top
    float nearDistance = 0.1f;
    float farDistance = 100;
    float depth = 0;       // higher ones are drawn over lower ones
    bool rests = false;    // while all on the screen do, it shows what they saw last
    uint32_t layers = 1;   // of the objects that it shows, one bit each: those that have no other
    enum class Clear : uint8_t { Colour, Depth, Nothing } clear = Clear::Colour;
    Colour clearColour{0, 0, 0, 1}; // may be transparent, for a target

private:
    float m_fieldOfView = 40;
    float m_aspect = 0;
    Asset<Texture> m_target;
    Rect m_viewport{0, 0, 1, 1};
};

template <>
struct EnumerationNames<decltype(Camera::clear)> {
    static constexpr EnumerationValue values[] = {{"Colour", 0}, {"Depth", 1}, {"Nothing", 2}};
};

} // namespace engine
