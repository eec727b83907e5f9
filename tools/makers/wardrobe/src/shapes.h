// Signed distances: negative inside, positive outside. Everything that can be worn is a formula built from these.
#pragma once
#include "vec.h"

using Field = std::function<float(Vec)>;

struct Box {
    Vec low, high;
};

// Union and intersection whose seam is rounded over the width k.
inline float Join(float a, float b, float k) {
    const float h = std::max(k - std::fabs(a - b), 0.f) / k;
    return std::min(a, b) - h * h * k * .25f;
}
inline float Meet(float a, float b, float k) {
    return -Join(-a, -b, k);
}

inline float Sphere(Vec p, Vec centre, float radius) {
    return Length(p - centre) - radius;
}

inline float Ellipsoid(Vec p, Vec centre, Vec r) {
    const Vec q = p - centre, a{q.x / r.x, q.y / r.y, q.z / r.z}, b{a.x / r.x, a.y / r.y, a.z / r.z};
    const float k0 = Length(a), k1 = Length(b);
    return k1 < 1e-9f ? -std::min({r.x, r.y, r.z}) : k0 * (k0 - 1) / k1;
}

// A limb: two spheres and the cone that touches both.
inline float RoundCone(Vec p, Vec a, Vec b, float r1, float r2) {
    const Vec ba = b - a, pa = p - a;
    const float l2 = Dot(ba, ba), rr = r1 - r2, a2 = l2 - rr * rr, il2 = 1 / l2;
    const float y = Dot(pa, ba), z = y - l2;
    const Vec side = pa * l2 - ba * y;
    const float x2 = Dot(side, side), y2 = y * y * l2, z2 = z * z * l2;
    const float k = (rr > 0 ? 1 : rr < 0 ? -1 : 0) * rr * rr * x2;
    if ((z > 0 ? 1 : -1) * a2 * z2 > k)
        return std::sqrt(x2 + z2) * il2 - r2;
    if ((y > 0 ? 1 : -1) * a2 * y2 < k)
        return std::sqrt(x2 + y2) * il2 - r1;
    return (std::sqrt(x2 * a2 * il2) + y * rr) * il2 - r1;
}

// A ring around the axis "up" with an elliptical wire.
inline float Ring(Vec p, float radius, float thick, float high) {
    const float r = std::sqrt(p.x * p.x + p.z * p.z) - radius;
    const float q = std::sqrt(r * r / (thick * thick) + p.y * p.y / (high * high));
    return (q - 1) * std::min(thick, high);
}

// A ribbon bow in the x-y plane, about 0.11 wide, with hanging ends.
inline float Bow(Vec p) {
    const Vec a = Mirror(p);
    float loop = RoundCone({a.x, a.y - .05f * a.x, a.z * 1.8f}, {.008f, 0, 0}, {.036f, .002f, .004f}, .007f, .0205f);
    loop = Meet(loop, -Ellipsoid(a, {.041f, .001f, 0}, {.011f, .0065f, .05f}), .004f);
    const float end = RoundCone({a.x, a.y, a.z * 2.2f}, {.004f, -.004f, 0}, {.022f, -.056f, .004f}, .006f, .0110f);
    return std::min({loop, Meet(end, -.060f + .4f * std::fabs(a.x - .022f) - p.y, .004f),
                     Ellipsoid(p, {0, 0, .002f}, {.0105f, .0115f, .0105f})}) *
           .8f;
}

// A tapered strand along a smooth curve, the stuff hair and ribbons are made of.
class Strand {
public:
    Strand(const std::vector<Vec>& through, const std::vector<float>& radii, int pieces = 10) {
        const int spans = (int)through.size() - 1;
        for (int i = 0; i <= pieces; i++) {
            float t = (float)i / pieces * spans;
            const int k = std::min((int)t, spans - 1);
            t -= k;
            const Vec a = through[std::max(k - 1, 0)], b = through[k], c = through[k + 1], d = through[std::min(k + 2, spans)];
            m_points.push_back(
                (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * .5f);
            const float u = (float)i / pieces * (radii.size() - 1);
            const int j = std::min((int)u, (int)radii.size() - 2);
            m_radii.push_back(Lerp(radii[j], radii[j + 1], u - j));
            m_low = i ? Vec{std::min(m_low.x, m_points[i].x), std::min(m_low.y, m_points[i].y), std::min(m_low.z, m_points[i].z)}
                      : m_points[0];
            m_high =
                i ? Vec{std::max(m_high.x, m_points[i].x), std::max(m_high.y, m_points[i].y), std::max(m_high.z, m_points[i].z)}
                  : m_points[0];
            m_widest = std::max(m_widest, m_radii.back());
        }
    }
    float operator()(Vec p) const {
        // Far away the box around the strand is near enough and saves most of the work.
        const Vec out{std::max({m_low.x - p.x, p.x - m_high.x, 0.f}), std::max({m_low.y - p.y, p.y - m_high.y, 0.f}),
                      std::max({m_low.z - p.z, p.z - m_high.z, 0.f})};
        const float far = Length(out) - m_widest;
        if (far > .05f)
            return far;
        float d = 9;
        for (size_t i = 0; i + 1 < m_points.size(); i++)
            d = Join(d, RoundCone(p, m_points[i], m_points[i + 1], m_radii[i], m_radii[i + 1]), .004f);
        return d;
    }

private:
    std::vector<Vec> m_points;
    std::vector<float> m_radii;
    Vec m_low, m_high;
    float m_widest = 0;
};

inline Vec Gradient(const Field& f, Vec p, float step = .0012f) {
    return Normalize({f(p + Vec{step, 0, 0}) - f(p - Vec{step, 0, 0}), f(p + Vec{0, step, 0}) - f(p - Vec{0, step, 0}),
                      f(p + Vec{0, 0, step}) - f(p - Vec{0, 0, step})});
}
