/*
 * Records where the mover has been and draws a ribbon through those places. Each late frame ages
 * the points, drops an old one and may add a new one; Build then turns the list into a strip with
 * two vertices a point. Points are kept in the space of the mover's parent, so they stay put while
 * the object flies on, and Build brings them back into the object's own space.
 */
#include "engine/animation/TrailGraphic.h"

#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "engine/display/SoftEdge.h"
#include "engine/display/Sprite.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

void TrailGraphic::Describe(Describer<TrailGraphic>& type) {
    type.Base<Graphic>()
        .Field<&TrailGraphic::m_sprite>("sprite")
        .Field<&TrailGraphic::m_gradient>("gradient")
        .Field<&TrailGraphic::m_widthFraction>("widthFraction")
        .Field<&TrailGraphic::m_minDistance>("minDistance")
        .Field<&TrailGraphic::m_maxPoints>("maxPoints")
        .Field<&TrailGraphic::m_lifetime>("lifetime");
}

void TrailGraphic::WhenCreated() {
    SetTakesPointer(false);
}

void TrailGraphic::WhenEnabled() {
    // Otherwise the ribbon would stretch from where the object was last active to where it is now.
    m_points.clear();
    m_isCompleting = false;
    MarkChanged();
}

Vector2 TrailGraphic::GetPlace() const {
    return Vector2(GetMover().GetLocalPosition());
}

bool TrailGraphic::Complete() {
    m_isCompleting = true;
    return m_points.empty();
}

float TrailGraphic::GetHalfWidth() const {
    return GetRect().GetWidth() * 0.5f * m_widthFraction;
}

void TrailGraphic::EachLateFrame() {
    if (m_points.empty() && m_isCompleting)
        return;
    MarkChanged();
    RecordPoints();
}

void TrailGraphic::RecordPoints() {
    if (m_points.empty()) {
        if (!m_isCompleting)
            m_points.push_back({GetPlace(), 0});
        return;
    }
    for (Point& point : m_points)
        point.age += Clock::GetDeltaTime();
    // The oldest is in front, and at most one fades out a call. An object at rest loses its ribbon
    // this way, since no new points come in.
    if (m_points.front().age >= m_lifetime)
        m_points.erase(m_points.begin());
    if (m_isCompleting || m_points.empty() || glm::distance(GetPlace(), m_points.back().place) <= m_minDistance)
        return;
    if (int(m_points.size()) >= m_maxPoints)
        m_points.erase(m_points.begin());
    m_points.push_back({GetPlace(), 0});
}

void TrailGraphic::Build(CanvasMesh& mesh) {
    const size_t count = m_points.size();
    if (count < 2)
        return;
    const Transform& transform = GetTransform();
    // Undoes the object's own rotation and scale, as the mesh is given in its own space but the
    // points are not.
    const Quaternion back = glm::inverse(transform.GetLocalRotation());
    const Vector3 scale = transform.GetLocalScale();
    const auto toOwnSpace = [&](Vector2 place) { // an object shrunk to nothing has no space of its own
        const Vector3 turned = back * Vector3(place - GetPlace(), 0);
        return Vector2(scale.x != 0 ? turned.x / scale.x : 0, scale.y != 0 ? turned.y / scale.y : 0);
    };
    const float halfWidth = GetHalfWidth();
    const Rect uv = m_sprite ? m_sprite->uv : Rect{0, 0, 1, 1};

    mesh.Begin(m_sprite ? m_sprite->texture.Get() : nullptr);
    for (size_t i = 0; i < count; ++i) {
        const Vector2 place = toOwnSpace(m_points[i].place);
        // The direction at a point runs from its older neighbour to its newer one, which mitres
        // the corners; the two ends use themselves for the missing neighbour. For (0,0), (10,0),
        // (10,10) the middle one points along (10,10).
        const Vector2 forward =
            toOwnSpace(m_points[std::min(i + 1, count - 1)].place) - toOwnSpace(m_points[i ? i - 1 : 0].place);
        const float length = glm::length(forward);
        const Vector2 side = length > 0 ? Vector2(-forward.y, forward.x) * (halfWidth / length) : Vector2(0, 0);
        const uint32_t colour = PackColour(m_gradient.Evaluate(m_points[i].age / std::max(m_lifetime, 1e-3f)) * GetColour());
        // The oldest point gets the right end of the picture and the newest the left: with three
        // points, 1, 0.5 and 0 of its width.
        const float u = uv.x + uv.width * (1 - float(i) / float(count - 1));
        const uint32_t vertex = mesh.AddVertex({.position = Vector3(place - side, 0), .uv = {u, uv.y}, .colour = colour});
        mesh.AddVertex({.position = Vector3(place + side, 0), .uv = {u, uv.Top()}, .colour = colour});
        if (i == 0)
            continue;
        mesh.AddTriangle(vertex - 2, vertex - 1, vertex);
        mesh.AddTriangle(vertex - 1, vertex, vertex + 1);
    }
    // Even vertices lie on the right of the way and odd ones on the left. The two sides run in
    // opposite directions, so that the outside is on the same hand for both.
    for (uint32_t right = 0; right + 2 < count * 2; right += 2) {
        AddSoftEdge(mesh, right + 2, right);
        AddSoftEdge(mesh, right + 1, right + 3);
    }
}

} // namespace engine
