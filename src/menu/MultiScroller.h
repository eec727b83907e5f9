// On a list in the menu that scrolls up and down: drags to the side move the menu instead.
#pragma once
#include "engine/canvas/PointerEvents.h"

namespace game {

class MultiScroller final : public engine::InputTarget {
public:
    static void Describe(engine::Describer<MultiScroller>& type);
    void WhenCreated() override;
    void WhenDisabled() override { ReleaseList(); }
    void WhenDragBegan(engine::PointerEvent& event) override;
    void WhenDragged(engine::PointerEvent& event) override;
    void WhenDragEnded(engine::PointerEvent& event) override;

    void EnableHorizontalScroll(bool enable) { m_enableorizontalScroll = enable; }

private:
    engine::PointerEvents* FindReceiver() const;
    void ReleaseList();

    engine::Ref<engine::PointerEvents> m_horizEventTrigger; // the menu's unless set
    bool m_enableorizontalScroll = true;
    bool m_scrollMenu = false; // the present drag is handed on
};

} // namespace game
