// A hint that comes when it is asked for, and sinks back after a while.
#pragma once
#include "engine/canvas/CanvasGroup.h"

namespace game {

class IdleFader final : public engine::Component {
public:
    static void Describe(engine::Describer<IdleFader>& type);
    void WhenStarted() override { m_currentFadeAlpha = m_minFadeOutAlpha; }
    void EachFrame() override;

    void FadeIn();

private:
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    float m_fadePerSecond = 4;
    float m_maxFadeInAlpha = 1;
    float m_minFadeOutAlpha = 0;
    float m_fadeOutDelay = 2;

    bool m_fadeIn = false;
    float m_currentFadeAlpha = 0;
    float m_currentFadeOutDelay = 0;
};

} // namespace game
