// Groups that place the rectangles below them: side by side, one below the other, in a grid.
#pragma once
#include "engine/canvas/Layout.h"

namespace engine {

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;

    bool operator==(const Padding&) const = default;
    static void Describe(Describer<Padding>& type);
};

// Where children lie in room that is left over.
enum class Alignment : uint8_t {
    UpperLeft,
    UpperCentre,
    UpperRight,
    MiddleLeft,
    MiddleCentre,
    MiddleRight,
    LowerLeft,
    LowerCentre,
    LowerRight,
};

class LayoutGroup : public LayoutRule {
public:
    static void Describe(Describer<LayoutGroup>& type);

    const Padding& GetPadding() const { return m_padding; }
    void SetPadding(const Padding& padding) { Set(m_padding, padding); }

protected:
    template <class T>
    void Set(T& member, const T& value) {
        if (member == value)
            return;
        member = value;
        MarkChanged();
    }
    float GetPadding(Axis axis) const; // of both sides
    float GetInnerSize(Axis axis) const;
    // Where something of that size begins, from the left or the top.
    float GetStart(Axis axis, float size) const;
    float GetAlignment(Axis axis) const; // 0 to 1
    static void Place(const SceneObject& child, Axis axis, float start, float size);

    Padding m_padding;
    Alignment m_alignment = Alignment::UpperLeft;
};

// Children in a row or a column, in their order in the tree.
class LineGroup : public LayoutGroup {
public:
    static void Describe(Describer<LineGroup>& type);

    float GetSpacing() const { return m_spacing; }
    void SetSpacing(float spacing) { Set(m_spacing, spacing); }
    LayoutSize GetNeed(Axis axis) const override;
    void ArrangeChildren(Axis axis) override;

protected:
    explicit LineGroup(Axis direction = Axis::Horizontal) : m_direction(direction) {}

private:
    void ArrangeAlong(Axis axis);
    void ArrangeAcross(Axis axis);
    LayoutSize GetChildSize(const SceneObject& child, Axis axis) const;
    bool Controls(Axis axis) const { return axis == Axis::Horizontal ? m_controlsWidth : m_controlsHeight; }
    bool Expands(Axis axis) const { return axis == Axis::Horizontal ? m_expandsWidth : m_expandsHeight; }

    Axis m_direction;
    float m_spacing = 0;
    // Whether the children get the sizes they ask for; otherwise they keep their own.
    bool m_controlsWidth = false;
    bool m_controlsHeight = false;
    // Whether room that is left over is shared out among all children.
    bool m_expandsWidth = false;
    bool m_expandsHeight = false;
};

class HorizontalGroup final : public LineGroup {
public:
    static void Describe(Describer<HorizontalGroup>& type) { type.Base<LineGroup>(); }
    HorizontalGroup() : LineGroup(Axis::Horizontal) {}
};

class VerticalGroup final : public LineGroup {
public:
    static void Describe(Describer<VerticalGroup>& type) { type.Base<LineGroup>(); }
    VerticalGroup() : LineGroup(Axis::Vertical) {}
};

// Children in cells of one size, row by row from the upper left. The rows may share height that is left over.
class GridGroup final : public LayoutGroup {
public:
    enum class Constraint : uint8_t { None, Columns, Rows }; // None: as many columns as fit
    static void Describe(Describer<GridGroup>& type);
    LayoutSize GetNeed(Axis axis) const override;
    void ArrangeChildren(Axis axis) override;

    Vector2 GetSpacing() const { return m_spacing; }
    void SetSpacing(Vector2 spacing) { Set(m_spacing, spacing); }
    Vector2 GetCellSize() const { return m_cellSize; }
    void SetCellSize(Vector2 size) { Set(m_cellSize, size); }
    int GetConstraintCount() const { return m_constraintCount; }

private:
    int CountChildren() const;
    int GetColumns(int children) const;

    Vector2 m_cellSize{100, 100};
    Vector2 m_spacing{0, 0};
    Constraint m_constraint = Constraint::None;
    int m_constraintCount = 2;
    bool m_expandsHeight = false;
};

template <>
struct EnumerationNames<Alignment> {
    static constexpr EnumerationValue values[] = {{"UpperLeft", 0},  {"UpperCentre", 1},  {"UpperRight", 2},
                                                  {"MiddleLeft", 3}, {"MiddleCentre", 4}, {"MiddleRight", 5},
                                                  {"LowerLeft", 6},  {"LowerCentre", 7},  {"LowerRight", 8}};
};
template <>
struct EnumerationNames<GridGroup::Constraint> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"Columns", 1}, {"Rows", 2}};
};

} // namespace engine
