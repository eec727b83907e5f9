// The layer that darkens what lies behind a popup, keeps taps from it, and closes the popup when it is tapped.
#pragma once
#include "engine/core/Component.h"

namespace engine {
class Button;
class Image;
} // namespace engine

namespace game {

class Dimmer final : public engine::Component {
public:
    static void Describe(engine::Describer<Dimmer>& type);

    struct State {
        bool blockerActive = false;    // taps stop here
        bool hidden = false;           // and nothing is seen of it
        bool tapOutsideCloses = false; // once it is fully there

        bool operator==(const State&) const = default;
    };
    void Fade(State state, bool instant);
    // How dark it gets from the next fade on, from 0 to 255, in place of its own darkness.
    void OverrideAlpha(bool overrides, float alpha);

private:
    engine::Colour GetOnColour() const { return m_overridingOnColour ? m_overrideOnColour : m_onColour; }
    engine::Routine Run(bool fadesIn);
    void Show(float lerpVal, const engine::Colour& onColour);
    void End(bool isShown);

    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Button> m_button;
    engine::Colour m_offColour{0, 0, 0, 0};
    engine::Colour m_onColour{0, 0, 0, 0.7f};
    float m_lerpTime = 0.15f;
    float m_lerpVal = 0;
    State m_state;
    bool m_hasNewDarkness = false;
    bool m_overridingOnColour = false;
    engine::Colour m_overrideOnColour{0, 0, 0, 0};
};

} // namespace game
