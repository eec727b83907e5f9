// A list that is pulled down beyond its top is asked for anew.
#pragma once
#include "engine/canvas/ScrollView.h"

namespace game {

// Beside the list.
class BumpToRefresh final : public engine::InputTarget {
public:
    static void Describe(engine::Describer<BumpToRefresh>& type);
    void WhenDragBegan(engine::PointerEvent& event) override;
    void WhenDragged(engine::PointerEvent& event) override;
    void WhenDragEnded(engine::PointerEvent& event) override;

private:
    // How far the content's top lies below that of the view, in heights of the view; negative when it is scrolled down.
    float GetPull() const;
    bool IsArmed();

    float m_StartThreshold = -0.1f; // a drag that scrolled further down before is none
    float m_EndThreshold = 0.3f;
    engine::Ref<engine::SceneObject> m_Indicator; // letting go now refreshes
    engine::DesignerEvent<> m_Event;
    float m_lowestPull = 0;
};

} // namespace game
