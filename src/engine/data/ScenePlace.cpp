/*
 * Turns the short notation of a place into calls on a Transform or a RectTransform. Most values
 * follow one pattern: get the current value, let the JsonReader read over it, and set it only when
 * that succeeded. A rect is read in a fixed order, as margins depend on the anchors and a named
 * anchor also sets the pivot. Rotation and scale are shared by both kinds of places, and members
 * that neither knows are reported.
 */
#include "engine/data/ScenePlace.h"

#include "engine/core/RectTransform.h"
#include "engine/data/JsonFields.h"

#include <algorithm>
#include <fmt/format.h>

namespace engine {

namespace {

struct NamedAnchor {
    std::string_view name;
    Vector2 min;
    Vector2 max;
};
// The lower left corner of the parent is (0, 0) and the upper right one (1, 1). Where min and max
// differ on an axis, the rectangle stretches along it.
constexpr NamedAnchor kAnchors[] = {
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}}, {"left", {0, 0.5f}, {0, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}},        {"top", {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},       {"top-left", {0, 1}, {0, 1}},
    {"top-right", {1, 1}, {1, 1}},          {"bottom-left", {0, 0}, {0, 0}},
    {"bottom-right", {1, 0}, {1, 0}},       {"stretch", {0, 0}, {1, 1}},
    {"stretch-left", {0, 0}, {0, 1}},       {"stretch-right", {1, 0}, {1, 1}},
    {"stretch-top", {0, 1}, {1, 1}},        {"stretch-bottom", {0, 0}, {1, 0}},
    {"stretch-x", {0, 0.5f}, {1, 0.5f}},    {"stretch-y", {0.5f, 0}, {0.5f, 1}},
};

void SetAnchors(RectTransform& rect, Vector2 min, Vector2 max) {
    rect.SetAnchorMin(min);
    rect.SetAnchorMax(max);
    Vector2 delta = rect.GetSizeDelta();
    // A stretched axis loses its size delta, so the rectangle at first fits exactly between its
    // anchors. "stretch-top" goes from (0, 1) to (1, 1): the width delta becomes 0, the height
    // stays.
    for (int axis = 0; axis < 2; ++axis)
        if (min[axis] != max[axis])
            delta[axis] = 0;
    rect.SetSizeDelta(delta);
}

// By name, [x, y], or [[left, bottom], [right, top]]. A name also moves the pivot there, so that positions count from the edge.
void ReadAnchor(JsonReader& reader, const Json& json, RectTransform& rect) {
    if (json.IsText()) {
        const auto* found = std::find_if(std::begin(kAnchors), std::end(kAnchors),
                                         [&](const NamedAnchor& anchor) { return anchor.name == json.GetText(); });
        if (found == std::end(kAnchors))
            return reader.Report(json, fmt::format("there is no anchor \"{}\"", json.GetText()));
        SetAnchors(rect, found->min, found->max);
        // The middle between the anchors: (0, 1) for "top-left", (0, 0.5) for "stretch-left".
        // Anchors given as numbers leave the pivot alone.
        return rect.SetPivot((found->min + found->max) * 0.5f);
    }
    // For [x, y] the same list is read twice below, which makes min and max equal: a point, not a
    // stretch. Nothing is set unless both could be read.
    const bool isPair = json.GetItems().size() == 2 && json.GetItems()[0].IsList();
    Vector2 min(0, 0), max(0, 0);
    if (reader.Read(isPair ? json.GetItems()[0] : json, min) && reader.Read(isPair ? json.GetItems()[1] : json, max))
        SetAnchors(rect, min, max);
}

// 20, [horizontal, vertical] or [left, top, right, bottom]. They hold where the rectangle is stretched.
void ReadMargins(JsonReader& reader, const Json& json, RectTransform& rect) {
    const std::vector<Json>& items = json.GetItems();
    if (!json.IsNumber() && items.size() != 2 && items.size() != 4)
        return reader.Report(json, "margins are 20, [horizontal, vertical] or [left, top, right, bottom]");
    const auto margin = [&](size_t side) {
        // The remainder spreads short lists over the sides left, top, right, bottom, counted from
        // 0. With [10, 5] the sides 0 and 2 get 10, and 1 and 3 get 5. A plain number has no items
        // and serves all four.
        return float(items.empty() ? json.GetNumber() : items[side % items.size()].GetNumber());
    };
    const Vector2 lower(margin(0), margin(3)), upper(margin(2), margin(1));
    Vector2 offsetMin = rect.GetOffsetMin(), offsetMax = rect.GetOffsetMax();
    for (int axis = 0; axis < 2; ++axis) {
        if (rect.GetAnchorMin()[axis] == rect.GetAnchorMax()[axis])
            continue;
        offsetMin[axis] = lower[axis];
        // The upper offset counts from the upper anchor to the right and up, so a margin that goes
        // inward is negative here: 20 becomes -20.
        offsetMax[axis] = -upper[axis];
    }
    rect.SetOffsetMin(offsetMin);
    rect.SetOffsetMax(offsetMax);
}

void ReadSide(JsonReader& reader, const Json& json, RectTransform& rect, int axis) {
    // Starts from the present size, so that the other axis keeps its value.
    Vector2 delta = rect.GetSizeDelta();
    if (reader.Read(json, delta[axis]))
        rect.SetSizeDelta(delta);
}

// What both kinds of places have. False for another member.
bool ReadTurnOrScale(JsonReader& reader, std::string_view name, const Json& json, Transform& transform) {
    if (name == "rotation") {
        Vector3 angles = transform.GetLocalAngles();
        // A single number turns around z alone and keeps the other two angles.
        if (json.IsNumber() ? reader.Read(json, angles.z) : reader.Read(json, angles))
            transform.SetLocalAngles(angles);
        // Also true when the value could not be read: the name was right, so the caller must not
        // report an unknown member as well.
        return true;
    }
    if (name == "scale") {
        Vector3 scale = transform.GetLocalScale();
        if (json.IsNumber())
            scale = Vector3(float(json.GetNumber()));
        else if (!reader.Read(json, scale))
            return true;
        transform.SetLocalScale(scale);
        return true;
    }
    return false;
}

// Value is deduced from both functions, so the getter has to return exactly the type that the
// setter takes. A value that can't be read leaves the target as it was.
template <class Value, class Target>
void ReadInto(JsonReader& reader, const Json& json, Target& target, Value (Target::*get)() const, void (Target::*set)(Value)) {
    Value value = (target.*get)();
    if (reader.Read(json, value))
        (target.*set)(value);
}

} // namespace

void ReadTransform(JsonReader& reader, const Json& json, Transform& transform) {
    for (const auto& [name, value] : json.GetMembers()) {
        if (name == "position")
            ReadInto(reader, value, transform, &Transform::GetLocalPosition, &Transform::SetLocalPosition);
        else if (!ReadTurnOrScale(reader, name, value, transform))
            reader.Report(value, fmt::format("a transform has no \"{}\"", name));
    }
}

void ReadRect(JsonReader& reader, const Json& json, RectTransform& rect) {
    if (json.IsText())
        return ReadAnchor(reader, json, rect);
    // The anchor and the pivot say what the other numbers mean.
    if (const Json* anchor = json.Find("anchor"))
        ReadAnchor(reader, *anchor, rect);
    // After the anchor, so that a pivot in the file wins over the one that an anchor's name
    // brings.
    if (const Json* pivot = json.Find("pivot"))
        ReadInto(reader, *pivot, rect, &RectTransform::GetPivot, &RectTransform::SetPivot);
    if (const Json* margins = json.Find("margins"))
        ReadMargins(reader, *margins, rect);
    // These come last, so a size or width is set after the margins, on top of what they gave.
    for (const auto& [name, value] : json.GetMembers()) {
        if (name == "anchor" || name == "pivot" || name == "margins")
            continue;
        if (name == "position")
            ReadInto(reader, value, rect, &RectTransform::GetAnchoredPosition, &RectTransform::SetAnchoredPosition);
        else if (name == "size")
            ReadInto(reader, value, rect, &RectTransform::GetSizeDelta, &RectTransform::SetSizeDelta);
        else if (name == "width" || name == "height")
            ReadSide(reader, value, rect, name == "width" ? 0 : 1);
        else if (!ReadTurnOrScale(reader, name, value, rect))
            reader.Report(value, fmt::format("a rect has no \"{}\"", name));
    }
}

} // namespace engine
