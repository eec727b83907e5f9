// Fades a part of the UI when messages say so: "FADEOUT_ALL_UI" and "FADEIN_ALL_UI" around what the player shall only watch.
#pragma once
#include "engine/canvas/CanvasGroup.h"
#include "framework/InstantMessageSystem.h"

#include <vector>

namespace game {

class CanvasGroupFader final : public engine::Component {
public:
    // Sent along, it may ask for a fade at once.
    struct InstantMessageParameters final : InstantMessageSystem::Parameters {
        explicit InstantMessageParameters(bool instant) : Instant(instant) {}
        bool Instant;
    };
    static void Describe(engine::Describer<CanvasGroupFader>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    bool FadeOut(const InstantMessageSystem::Parameters* parameters);
    bool FadeIn(const InstantMessageSystem::Parameters* parameters);
    // From the beginning of a fade-out until a fade-in has ended.
    bool FadingOrFadedOut() const { return m_fadingOrFadedOut; }

private:
    void FadeTo(float alpha, bool isOut, const InstantMessageSystem::Parameters* parameters);
    engine::Routine Fade();

    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    std::vector<std::string> m_fadeOutMessages;
    std::vector<std::string> m_fadeInMessages;
    float m_fadeInTime = 0.25f;
    float m_fadeOutTime = 0.25f;

    float m_currentAlpha = 1;
    float m_targetAlpha = 1;
    float m_originalAlpha = 1;
    bool m_originalInteractable = true;
    bool m_originalActive = true;
    bool m_isOut = false; // as it was told last
    bool m_fadingOrFadedOut = false;
};

} // namespace game
