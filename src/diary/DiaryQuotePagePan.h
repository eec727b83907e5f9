// Moves a page that is taller than its frame so that its picture stays in sight.
#pragma once
#include "engine/core/Component.h"

namespace game {

class DiaryQuotePagePan final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryQuotePagePan>& type);
    void EachLateFrame() override;

private:
    engine::Ref<engine::RectTransform> m_content;
    engine::Ref<engine::RectTransform> m_view;
    engine::Ref<engine::RectTransform> m_adjust; // shorter than the view
};

} // namespace game
