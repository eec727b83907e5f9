// Keeps rows of a list in sight: while one is scrolled away, a copy of it sticks to the edge where it went.
#pragma once
#include "engine/core/RectTransform.h"
#include "engine/data/Template.h"

#include <vector>

namespace game {

class StickyScrollbarEntries final : public engine::Component {
public:
    static void Describe(engine::Describer<StickyScrollbarEntries>& type);
    void EachLateFrame() override;

    // Measures the view, once it has its size.
    void Initialise();
    // Those added first stick nearest to the top. The copy, inactive while its row can be seen; none without a row.
    engine::SceneObject* AddStickyEntry(engine::SceneObject* row);
    void Clear();

private:
    struct StickyEntry {
        engine::Ref<engine::RectTransform> OrigEntry;
        engine::Ref<engine::RectTransform> NewEntry;
        float MinYOffset = 0; // room for the others at the lower edge
        float MaxYOffset = 0; // and at the upper one
        float Height = 0;     // in the world
    };
    void Place(const StickyEntry& entry) const;

    engine::Ref<engine::RectTransform> m_viewport;
    engine::Asset<engine::Template> m_separator; // comes below the copy that makes so many
    int m_separatorIndex = 0;

    std::vector<StickyEntry> m_stickyEntries;
    float m_minViewportY = 0;
    float m_maxViewportY = 0;
    bool m_initialised = false;
};

} // namespace game
