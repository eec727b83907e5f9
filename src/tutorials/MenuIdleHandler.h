// Shows players who hesitate what to do next: a finger on the play button.
#pragma once
#include "engine/core/RectTransform.h"

namespace game {

class MenuIdleHandler final : public engine::Component {
public:
    static void Describe(engine::Describer<MenuIdleHandler>& type);
    void EachFrame() override;

private:
    // Those who have won more levels are left in peace for longer.
    float GetMaxIdleTime() const;

    float m_idleTimeAddition = 8; // seconds
    engine::Ref<engine::RectTransform> m_playButton;
    float m_currentIdleTime = 0;
    bool m_showingFtueFinger = false;
};

} // namespace game
