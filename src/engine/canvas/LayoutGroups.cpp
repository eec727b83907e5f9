/*
 * Works out how much room rows, columns and grids need and places their children in the room they
 * really have. GetNeed reports upwards, ArrangeChildren hands down, and both handle one axis a
 * call. They use the same helpers for child sizes and columns, so what is asked for and what is
 * given agree. Positions count from the left or the top, inside the padding.
 */
#include "engine/canvas/LayoutGroups.h"

#include <algorithm>

namespace engine {

void Padding::Describe(Describer<Padding>& type) {
    type.Field<&Padding::left>("left").Field<&Padding::right>("right").Field<&Padding::top>("top").Field<&Padding::bottom>(
        "bottom");
}

void LayoutGroup::Describe(Describer<LayoutGroup>& type) {
    type.Base<LayoutRule>().Field<&LayoutGroup::m_padding>("padding").Field<&LayoutGroup::m_alignment>("alignment");
}

float LayoutGroup::GetPadding(Axis axis) const {
    return axis == Axis::Horizontal ? m_padding.left + m_padding.right : m_padding.top + m_padding.bottom;
}

float LayoutGroup::GetInnerSize(Axis axis) const {
    return GetRect().GetSize()[int(axis)] - GetPadding(axis);
}

float LayoutGroup::GetAlignment(Axis axis) const {
    // The alignments are numbered row by row, three to a row. LowerCentre is 7: 7 % 3 = 1 gives
    // 0.5 across, 7 / 3 = 2 gives 1 down.
    const int place = int(m_alignment);
    return float(axis == Axis::Horizontal ? place % 3 : place / 3) / 2;
}

float LayoutGroup::GetStart(Axis axis, float size) const {
    const float before = axis == Axis::Horizontal ? m_padding.left : m_padding.top;
    // With 10 of padding on the left, an inner width of 200 and a centred size of 100, the start
    // is 10 + 100 * 0.5 = 60. Content larger than the room gives a negative rest and sticks out by
    // the alignment.
    return before + (GetInnerSize(axis) - size) * GetAlignment(axis);
}

void LayoutGroup::Place(const SceneObject& child, Axis axis, float start, float size) {
    child.FindRect()->SetInsetAndSize(axis == Axis::Horizontal ? Edge::Left : Edge::Top, start, size);
}

void LineGroup::Describe(Describer<LineGroup>& type) {
    type.Base<LayoutGroup>()
        .Field<&LineGroup::m_spacing>("spacing")
        .Field<&LineGroup::m_controlsWidth>("controlsWidth")
        .Field<&LineGroup::m_controlsHeight>("controlsHeight")
        .Field<&LineGroup::m_expandsWidth>("expandsWidth")
        .Field<&LineGroup::m_expandsHeight>("expandsHeight");
}

// A child whose size isn't controlled counts with its present one as both minimum and preferred,
// so it never shrinks.
LayoutSize LineGroup::GetChildSize(const SceneObject& child, Axis axis) const {
    LayoutSize size;
    if (Controls(axis))
        size = GetLayoutSize(child, axis);
    else
        size.minimum = size.preferred = child.FindRect()->GetSize()[int(axis)];
    // Expanding gives each child a weight of at least 1; a larger one of its own is kept.
    if (Expands(axis))
        size.flexible = std::max(size.flexible, 1.f);
    return size;
}

LayoutSize LineGroup::GetNeed(Axis axis) const {
    LayoutSize need;
    int count = 0;
    VisitChildren([&](const SceneObject& child) {
        const LayoutSize size = GetChildSize(child, axis);
        // Along the line the children's needs add up; across it the largest decides.
        if (axis == m_direction)
            need = {need.minimum + size.minimum, need.preferred + size.preferred, need.flexible + size.flexible};
        else
            need = {std::max(need.minimum, size.minimum), std::max(need.preferred, size.preferred),
                    std::max(need.flexible, size.flexible)};
        ++count;
    });
    // Spacing lies only between children: three of them with 10 give 20. The max keeps an empty
    // group from subtracting one.
    const float around = GetPadding(axis) + (axis == m_direction ? m_spacing * float(std::max(0, count - 1)) : 0);
    need.minimum += around;
    need.preferred += around;
    return need;
}

void LineGroup::ArrangeChildren(Axis axis) {
    axis == m_direction ? ArrangeAlong(axis) : ArrangeAcross(axis);
}

void LineGroup::ArrangeAlong(Axis axis) {
    const LayoutSize need = GetNeed(axis);
    const float size = GetRect().GetSize()[int(axis)];
    // How far the group is from its minimum to its preferred size; every child is set equally far
    // between its own two. At 150 between 100 and 200 that is half way.
    const float shrink = InverseLerp(need.minimum, need.preferred, size);
    // What one flexible unit gets: a size of 260 with 200 preferred and 3 units gives 20 each.
    const float share = need.flexible > 0 ? std::max(0.f, size - need.preferred) / need.flexible : 0;
    // Flexible children use up all the room, so nothing is left to align. Otherwise the line is
    // aligned as a whole.
    const float used = share > 0 ? size : std::min(size, need.preferred);
    float place = GetStart(axis, used - GetPadding(axis));
    VisitChildren([&](const SceneObject& child) {
        const LayoutSize wanted = GetChildSize(child, axis);
        const float room = Lerp(wanted.minimum, wanted.preferred, shrink) + wanted.flexible * share;
        const float given = Controls(axis) ? room : wanted.preferred;
        // A child that keeps its own size is aligned within its room: 80 in 120, centred, begins
        // 20 further on. The next place moves on by the room, not by the child.
        Place(child, axis, place + (room - given) * GetAlignment(axis), given);
        place += room + m_spacing;
    });
}

void LineGroup::ArrangeAcross(Axis axis) {
    const float inner = GetInnerSize(axis);
    VisitChildren([&](const SceneObject& child) {
        const LayoutSize wanted = GetChildSize(child, axis);
        float given = wanted.preferred;
        // A flexible child fills the inner size, others stop at their preferred one. With 200
        // inside and 120 preferred that is 200 or 120. Neither goes below the minimum, even if the
        // child then sticks out.
        if (Controls(axis))
            given = wanted.flexible > 0 ? std::max(inner, wanted.minimum) : std::clamp(inner, wanted.minimum, wanted.preferred);
        Place(child, axis, GetStart(axis, given), given);
    });
}

void GridGroup::Describe(Describer<GridGroup>& type) {
    type.Base<LayoutGroup>()
        .Field<&GridGroup::m_cellSize>("cellSize")
        .Field<&GridGroup::m_spacing>("spacing")
        .Field<&GridGroup::m_constraint>("constraint")
        .Field<&GridGroup::m_constraintCount>("constraintCount")
        .Field<&GridGroup::m_expandsHeight>("expandsHeight");
}

int GridGroup::CountChildren() const {
    int count = 0;
    VisitChildren([&](const SceneObject&) { ++count; });
    return count;
}

// At least 1 in every case, as the callers divide by it.
int GridGroup::GetColumns(int children) const {
    const int count = std::max(1, m_constraintCount);
    if (m_constraint == Constraint::Columns)
        return count;
    // Rounds up: 7 children in 3 rows need (7 + 2) / 3 = 3 columns.
    if (m_constraint == Constraint::Rows)
        return std::max(1, (children + count - 1) / count);
    const float step = m_cellSize.x + m_spacing.x;
    // The last column needs no spacing after it, so one is added to the width: 320 with cells of
    // 100 and spacing of 10 gives 330 / 110 = 3. The small addition keeps rounding errors from
    // costing a column.
    return step > 0 ? std::max(1, int((GetInnerSize(Axis::Horizontal) + m_spacing.x + 0.001f) / step)) : 1;
}

LayoutSize GridGroup::GetNeed(Axis axis) const {
    const int i = int(axis);
    const int children = CountChildren();
    const int columns = GetColumns(children);
    // The number of rows may follow from the present width, so this height holds only once the
    // width is set.
    const int cells = axis == Axis::Horizontal ? columns : (children + columns - 1) / columns;
    const float size = GetPadding(axis) + float(cells) * (m_cellSize[i] + m_spacing[i]) - (cells ? m_spacing[i] : 0);
    // As many columns as fit: one is enough.
    const bool isFree = axis == Axis::Horizontal && m_constraint == Constraint::None;
    const bool isFlexible = axis == Axis::Vertical && m_expandsHeight;
    return {isFree ? GetPadding(axis) + m_cellSize.x : size, size, isFlexible ? 1.f : 0.f};
}

void GridGroup::ArrangeChildren(Axis axis) {
    const int i = int(axis);
    const int children = CountChildren();
    const int columns = GetColumns(children);
    // Counts only columns that are filled, so a few children in a wide grid are aligned as a
    // block.
    const int used = axis == Axis::Horizontal ? std::min(columns, children) : (children + columns - 1) / columns;
    float step = m_cellSize[i] + m_spacing[i];
    if (axis == Axis::Vertical && m_expandsHeight && used > 0)
        step = std::max(step, (GetInnerSize(axis) + m_spacing.y) / float(used));
    const float start = GetStart(axis, float(used) * step - m_spacing[i]);
    int index = 0;
    VisitChildren([&](const SceneObject& child) {
        const int cell = axis == Axis::Horizontal ? index % columns : index / columns;
        Place(child, axis, start + float(cell) * step, step - m_spacing[i]);
        ++index;
    });
}

} // namespace engine
