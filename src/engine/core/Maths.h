// Vectors, colours and the small functions on them. Right-handed, y up, models look along +z.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <glm/ext/matrix_float4x4.hpp>
#include <glm/ext/quaternion_float.hpp>
#include <glm/ext/vector_float2.hpp>
#include <glm/ext/vector_float3.hpp>
#include <glm/ext/vector_float4.hpp>

namespace engine {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix4 = glm::mat4;

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    bool operator==(const Colour&) const = default;
    Colour operator*(const Colour& other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
    Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    // From 0xRRGGBB.
    static constexpr Colour FromRgb(uint32_t rgb, float alpha = 1) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
};

// An axis-aligned rectangle: lower left corner and size.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    bool operator==(const Rect&) const = default;
    float Right() const { return x + width; }
    float Top() const { return y + height; }
    Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vector2 point) const { return point.x >= x && point.x < Right() && point.y >= y && point.y < Top(); }
};

constexpr float kPi = 3.14159265358979f;
constexpr float DegreesToRadians(float degrees) { return degrees * (kPi / 180); }
constexpr float RadiansToDegrees(float radians) { return radians * (180 / kPi); }

constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }

// From a to b; t beyond 0..1 goes beyond them.
template <class T>
T LerpUnclamped(const T& a, const T& b, float t) {
    return a + (b - a) * t;
}
// From a to b; t is held between 0 and 1.
template <class T>
T Lerp(const T& a, const T& b, float t) {
    return LerpUnclamped(a, b, Clamp01(t));
}
inline Colour Lerp(const Colour& a, const Colour& b, float t) {
    t = Clamp01(t);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}
// Where value lies between a and b, held between 0 and 1.
inline float InverseLerp(float a, float b, float value) { return a == b ? 0 : Clamp01((value - a) / (b - a)); }
inline float MoveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}
// Follows a goal without going beyond it, as on a well damped spring. The speed is the follower's own, kept from call to call.
inline float SmoothDamp(float from, float to, float& speed, float seconds, float step) {
    const float stiffness = 2 / std::max(seconds, 0.0001f);
    const float x = stiffness * step;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const float distance = from - to;
    const float push = (speed + stiffness * distance) * step;
    speed = (speed - stiffness * push) * decay;
    const float result = to + (distance + push) * decay;
    if ((to > from) != (result > to))
        return result;
    speed = 0;
    return to;
}
// 0 up to length and back again.
inline float PingPong(float t, float length) {
    const float cycle = t - std::floor(t / (length * 2)) * length * 2;
    return length - std::abs(cycle - length);
}
// The shortest way from one angle to the other, in degrees from -180 to 180.
inline float DeltaAngle(float from, float to) {
    const float turn = (to - from) - std::floor((to - from) / 360) * 360;
    return turn > 180 ? turn - 360 : turn;
}

} // namespace engine
