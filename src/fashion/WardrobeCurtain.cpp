/*
 * Closes and opens the curtain on behalf of several callers. A count of closings not yet undone
 * decides whether it may open, and a state, moved on when an animation ends, says where it is. The
 * routines start animations through Play and check that state every frame.
 */
#include "fashion/WardrobeCurtain.h"

#include "engine/animation/Animator.h"
#include "services/SceneController.h"

namespace game {

namespace {

constexpr float kSpeedBehindLoadingScreen = 10;

float GetSpeed() {
    const SceneController* const scenes = SceneController::Instance();
    return scenes && scenes->LoadingScreenVisible() ? kSpeedBehindLoadingScreen : 1;
}

} // namespace

void WardrobeCurtain::Describe(engine::Describer<WardrobeCurtain>& type) {
    type.Base<Component>().Action("AnimationEvent", &WardrobeCurtain::AnimationEvent);
}

engine::Routine WardrobeCurtain::EnableCurtain() {
    // Counted before the wait, so that an opening still under way already knows of this caller.
    ++m_enableCount;
    while (Animating())
        co_yield engine::EndOfFrame();
    if (m_state != State::Disabled)
        co_return;
    GetObject().SetActive(true);
    Play(State::Enabling, "Appear");
    while (m_state == State::Enabling)
        co_yield engine::EndOfFrame();
}

engine::Routine WardrobeCurtain::DisableCurtain(bool waitForDisable) {
    // After two closings, the first opening takes the count from 2 to 1 and leaves the curtain
    // shut; the second reaches 0 and plays "Disappear".
    m_enableCount = std::max(0, m_enableCount - 1);
    while (Animating() || (waitForDisable && m_enableCount > 0))
        co_yield engine::EndOfFrame();
    if (m_state != State::Enabled || m_enableCount > 0)
        co_return;
    Play(State::Disabling, "Disappear");
    while (waitForDisable && m_state == State::Disabling)
        co_yield engine::EndOfFrame();
}

void WardrobeCurtain::Play(State state, std::string_view trigger) {
    m_state = state;
    auto* const animator = GetComponent<engine::Animator>();
    if (!animator || !GetObject().IsActiveInHierarchy())
        return AnimationEvent(); // nobody sees it, and no clip would ever end
    animator->SetSpeed(GetSpeed());
    animator->SetTrigger(trigger);
}

void WardrobeCurtain::AnimationEvent() {
    if (m_state == State::Enabling) {
        m_state = State::Enabled;
    } else if (m_state == State::Disabling) {
        m_state = State::Disabled;
        // If somebody closed it again meanwhile, the object stays active for the next "Appear".
        if (m_enableCount == 0)
            GetObject().SetActive(false);
    }
}

// A screen that is switched off in the middle takes its animations along.
void WardrobeCurtain::WhenDisabled() {
    // Otherwise routines waiting for the animation to end would keep waiting.
    if (Animating())
        AnimationEvent();
}

} // namespace game
