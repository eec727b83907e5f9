#include "ui/StickyScrollbarEntries.h"

#include "engine/data/Clone.h"

namespace game {

using engine::RectTransform;
using engine::SceneObject;

namespace {

struct Span {
    float low, high;
};
Span FindHeight(const RectTransform& rect) {
    const auto corners = rect.GetWorldCorners();
    return {corners[0].y, corners[1].y};
}

} // namespace

void StickyScrollbarEntries::Describe(engine::Describer<StickyScrollbarEntries>& type) {
    type.Base<Component>()
        .Field<&StickyScrollbarEntries::m_viewport>("m_viewport")
        .Field<&StickyScrollbarEntries::m_separator>("m_separator")
        .Field<&StickyScrollbarEntries::m_separatorIndex>("m_separatorIndex");
}

void StickyScrollbarEntries::Initialise() {
    if (!m_viewport)
        return;
    const Span view = FindHeight(*m_viewport);
    // The limits are kept as plain numbers, so a viewport that moves or changes size has to be
    // measured again.
    m_minViewportY = view.low;
    m_maxViewportY = view.high;
    m_initialised = true;
}

SceneObject* StickyScrollbarEntries::AddStickyEntry(SceneObject* row) {
    RectTransform* const original = row ? row->FindRect() : nullptr;
    if (!original || !m_viewport)
        return nullptr;
    SceneObject& copy = engine::Clone(*row, &m_viewport->GetObject());
    copy.SetActive(false);
    copy.FindRect()->SetSize(original->GetSize());
    // The horizontal place set here remains, as Place changes only y.
    copy.FindRect()->SetPosition(original->GetPosition());
    const Span place = FindHeight(*original);
    StickyEntry entry{original, copy.FindRect(), 0, 0, place.high - place.low};
    // Each copy leaves room for later ones below it and earlier ones above it. Heights 10, 20 and
    // 30 give the second entry a MinYOffset of 30 and a MaxYOffset of 10.
    for (StickyEntry& other : m_stickyEntries) {
        other.MinYOffset += entry.Height;
        entry.MaxYOffset += other.Height;
    }
    m_stickyEntries.push_back(entry);
    // Counted from 1 after the entry was added, so 0 gives no separator. As a child of the copy it
    // appears and goes with it.
    if (m_separator && int(m_stickyEntries.size()) == m_separatorIndex)
        m_separator->Instantiate(&copy);
    return &copy;
}

void StickyScrollbarEntries::Clear() {
    for (const StickyEntry& entry : m_stickyEntries)
        if (entry.NewEntry)
            engine::Destroy(&entry.NewEntry->GetObject());
    m_stickyEntries.clear();
}

void StickyScrollbarEntries::EachLateFrame() {
    for (const StickyEntry& entry : m_stickyEntries)
        if (m_initialised && entry.OrigEntry && entry.NewEntry)
            Place(entry);
}

void StickyScrollbarEntries::Place(const StickyEntry& entry) const {
    const Span row = FindHeight(*entry.OrigEntry);
    const float pivot = entry.NewEntry->GetPivot().y;
    engine::Vector3 place = entry.NewEntry->GetPosition();
    // In a view from 0 to 100, offsets of 30 and 10 give limits of 30 and 90. A row of height 20
    // whose low edge is at 25 gets its copy at 30 + 20 * 0.5 = 40 with a centred pivot, covering
    // 30 to 50. If both limits are crossed, the lower one wins.
    const float lowest = m_minViewportY + entry.MinYOffset, highest = m_maxViewportY - entry.MaxYOffset;
    const bool isBelow = row.low < lowest;
    const bool isAbove = row.high > highest;
    if (isBelow)
        place.y = lowest + entry.Height * pivot;
    else if (isAbove)
        place.y = highest - entry.Height * (1 - pivot);
    if (isBelow || isAbove)
        entry.NewEntry->SetPosition(place);
    entry.NewEntry->GetObject().SetActive(isBelow || isAbove);
}

} // namespace game
