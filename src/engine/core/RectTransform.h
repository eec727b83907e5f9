// The rectangle of an object in the UI, laid out relative to its parent's.
#pragma once
#include "engine/core/Transform.h"

#include <array>

namespace engine {

enum class Edge { Left, Right, Top, Bottom };
enum class Axis { Horizontal, Vertical };

// The anchors are places in the parent, from 0,0 at its lower left to 1,1 at its upper right. The rectangle spans from one anchor to the
// other, grown by the size delta; its pivot lies at the anchored position from the pivot's place between the anchors.
class RectTransform : public Transform {
public:
    static void Describe(Describer<RectTransform>& type);

    Vector2 GetAnchorMin() const { return m_anchorMin; }
    void SetAnchorMin(Vector2 anchor) { Set(m_anchorMin, anchor); }
    Vector2 GetAnchorMax() const { return m_anchorMax; }
    void SetAnchorMax(Vector2 anchor) { Set(m_anchorMax, anchor); }
    Vector2 GetPivot() const { return m_pivot; }
    void SetPivot(Vector2 pivot) { Set(m_pivot, pivot); }
    Vector2 GetAnchoredPosition() const { return m_anchoredPosition; }
    void SetAnchoredPosition(Vector2 position);
    Vector2 GetSizeDelta() const { return m_sizeDelta; }
    void SetSizeDelta(Vector2 delta) { Set(m_sizeDelta, delta); }

    // From the lower left anchor to the lower left corner, and the same at the upper right.
    Vector2 GetOffsetMin() const { return m_anchoredPosition - m_sizeDelta * m_pivot; }
    void SetOffsetMin(Vector2 offset);
    Vector2 GetOffsetMax() const { return m_anchoredPosition + m_sizeDelta * (Vector2(1, 1) - m_pivot); }
    void SetOffsetMax(Vector2 offset);

    Vector2 GetSize() const;
    float GetWidth() const { return GetSize().x; }
    float GetHeight() const { return GetSize().y; }
    // In its own space: the pivot is the origin.
    Rect GetRect() const;
    // Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> GetWorldCorners() const;

    // Gives it that size along one axis and leaves the anchors as they are.
    void SetSize(Axis axis, float size);
    void SetSize(Vector2 size);
    // Ties it to an edge of the parent: that far inside, that large.
    void SetInsetAndSize(Edge edge, float inset, float size);
    // Covers the parent.
    void Stretch();
    void CopyPlace(const Transform& other) override;

    // Changes whenever any rectangle's size may have changed.
    static uint32_t GetResizeVersion() { return ms_resizeVersion; }

private:
    void Set(Vector2& member, Vector2 value);
    void MarkResized();
    Vector2 GetParentSize() const;
    Vector2 GetAnchorPlace() const; // of the pivot without the anchored position, in the parent's space
    void RefreshPlace() const override;
    void PlaceWasSet() override;
    friend class SceneObject;

    inline static uint32_t ms_resizeVersion = 1;

    Vector2 m_anchorMin{0.5f, 0.5f};
    Vector2 m_anchorMax{0.5f, 0.5f};
    Vector2 m_pivot{0.5f, 0.5f};
    Vector2 m_anchoredPosition{0, 0};
    Vector2 m_sizeDelta{100, 100};
    mutable Vector2 m_size{0, 0};
    mutable bool m_sizeIsOld = true; // then it is old for everything below too
    mutable bool m_placeIsOld = true;
};

} // namespace engine
