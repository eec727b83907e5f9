// The curtain in front of the dancers. It stays closed as long as anybody who closed it has not opened it again.
#pragma once
#include "engine/core/Component.h"

namespace game {

class WardrobeCurtain final : public engine::Component {
public:
    enum class State { Disabled, Enabling, Enabled, Disabling };
    static void Describe(engine::Describer<WardrobeCurtain>& type);
    void WhenDisabled() override;

    // Ends when it is closed.
    engine::Routine EnableCurtain();
    // With waiting it ends when the curtain has opened, else at once.
    engine::Routine DisableCurtain(bool waitForDisable);
    // The animations call this at their ends.
    void AnimationEvent();

    State CurrentState() const { return m_state; }
    bool Animating() const { return m_state == State::Enabling || m_state == State::Disabling; }
    bool IsVisible() const { return m_state != State::Disabled; }
    bool IsOpeningOrDisabled() const { return m_state == State::Disabling || m_state == State::Disabled; }

private:
    void Play(State state, std::string_view trigger);

    State m_state = State::Disabled;
    int m_enableCount = 0; // who closed it and has not opened it yet
};

} // namespace game
