/*
 * Moves the board between its place and a spot below it, and lets camera and HUD follow the same
 * value. Messages and level events mostly just set m_lerpState; EachFrame then walks m_lerpValue
 * towards 0 or 1 and passes it to Slide, the one place that touches the transform, the camera and
 * the HUD. The start of a scene or of a retry skips the walk and puts the board away at once. The
 * dancers change their animation on some of the same events.
 */
#include "match3/view/Match3Monitor.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "framework/InstantMessageSystem.h"
#include "match3/play/BoardManager.h"
#include "match3/view/ObjectivePanelAnimation.h"
#include "match3/view/StageCamera.h"

namespace game {

using engine::Bind;

void Match3Monitor::Describe(engine::Describer<Match3Monitor>& type) {
    type.Base<Component>()
        .Field<&Match3Monitor::m_boardTransform>("m_boardTransform")
        .Field<&Match3Monitor::m_camera>("m_camera")
        .Field<&Match3Monitor::m_hud>("m_hud")
        .Field<&Match3Monitor::m_dancers>("m_dancers")
        .Field<&Match3Monitor::m_boardAppearCurve>("m_boardAppearCurve")
        .Field<&Match3Monitor::m_slideTime>("m_slideTime")
        .Field<&Match3Monitor::m_boardOffScreenStartOfRetry>("m_boardOffScreenStartOfRetry");
}

void Match3Monitor::WhenCreated() {
    // Slide measures from this height, so it has to be read before a listener can move the board.
    m_boardOriginalY = m_boardTransform->GetAnchoredPosition().y;
    Listen(true);
}

void Match3Monitor::WhenDestroyed() {
    Listen(false);
}

// One list serves both adding and removing, so a listener entered here is also taken off again.
// Removal passes newly made bindings and relies on them matching those that were added.
void Match3Monitor::Listen(bool on) {
    const auto hear = [on](std::string_view key, const InstantMessageSystem::InstantMessageListener& listener) {
        on ? InstantMessageSystem::AddListener(key, listener) : InstantMessageSystem::RemoveListener(key, listener);
    };
    hear(BoardManager::START_KEY, Bind<&Match3Monitor::SceneStarts>(this));
    hear("BOARD_LERPIN", Bind<&Match3Monitor::SlideIn>(this));
    hear("BOARD_LERPIN_TO_MATCH3", Bind<&Match3Monitor::SlideInToPlay>(this));
    hear("BOARD_LERPOUT", Bind<&Match3Monitor::SlideOut>(this));
    hear("FORCE_SUPER_QUIB_DANCE", Bind<&Match3Monitor::Celebrate>(this));
    hear(ObjectivePanelAnimation::COMPLETED_MESSAGE, Bind<&Match3Monitor::OpeningEnds>(this));
    const auto join = [on](auto& event, auto listener) { on ? event.Add(listener) : event.Remove(listener); };
    join(BoardManager::OnLevelStart, Bind<&Match3Monitor::LevelStarts>(this));
    join(BoardManager::OnLevelEnd, Bind<&Match3Monitor::LevelEnds>(this));
    join(BoardManager::OnOutOfMoves, Bind<&Match3Monitor::MovesRunOut>(this));
    join(BoardManager::OnExtraMovesShown, Bind<&Match3Monitor::OfferIsShown>(this));
    join(BoardManager::OnExtraMovesAccepted, Bind<&Match3Monitor::PlayGoesOn>(this));
}

bool Match3Monitor::SceneStarts() {
    m_openingCompleted = false;
    m_lerpState = LerpState::OpeningBoardOffScreen;
    // No walk here: the board is gone at once, and as this state is not a scripted one, EachFrame
    // leaves it there until a message asks for a slide.
    Slide(1);
    return true;
}

void Match3Monitor::LevelStarts() {
    Dance("Waltz");
    // Tests the state left by what came before, so it must precede the assignment below. After
    // SceneStarts the board is already away; in other states, such as on a retry, it is put away
    // only if the flag asks for it.
    if (m_lerpState != LerpState::OpeningBoardOffScreen && m_boardOffScreenStartOfRetry)
        Slide(1);
    m_lerpState = LerpState::LevelStart;
}

void Match3Monitor::LevelEnds(bool) {
    m_openingCompleted = false;
}

// The dancers wait for what the player decides.
void Match3Monitor::MovesRunOut() {
    Dance("Idle");
}

// The dancers of a tournament have the screen to themselves while the player thinks about more moves.
void Match3Monitor::OfferIsShown(bool inTournament) {
    if (inTournament)
        SlideOut();
}

// After a win the board has made room for the results.
void Match3Monitor::PlayGoesOn(int /*moves*/, bool /*forAdvert*/) {
    m_openingCompleted = true;
    Dance("Waltz");
    SlideInToPlay();
}

bool Match3Monitor::OpeningEnds() {
    // An assignment, not a comparison: it sets the flag and returns true.
    return m_openingCompleted = true;
}

bool Match3Monitor::SlideIn() {
    // Only the direction changes. EachFrame goes on from the current m_lerpValue, so a slide that
    // is reversed halfway does not jump.
    m_lerpState = LerpState::ScriptedLerpIn;
    return true;
}

bool Match3Monitor::SlideInToPlay() {
    m_lerpState = LerpState::ScriptedLerpInToMatch3;
    return true;
}

bool Match3Monitor::SlideOut() {
    m_lerpState = LerpState::ScriptedLerpOut;
    return true;
}

bool Match3Monitor::Celebrate() {
    Dance("Victory");
    return true;
}

void Match3Monitor::Dance(std::string_view state) {
    for (const auto& dancer : m_dancers)
        if (dancer)
            dancer->CrossFade(state, 0.2f);
}

void Match3Monitor::EachFrame() {
    const bool isOut = m_lerpState == LerpState::ScriptedLerpOut;
    const bool isIn = m_lerpState == LerpState::ScriptedLerpIn || m_lerpState == LerpState::ScriptedLerpInToMatch3;
    if (!isOut && !isIn)
        return;
    const float target = isOut ? 1 : 0;
    // The full way takes m_slideTime seconds, and a part of it proportionally less. With a slide
    // time of 0.5 and frames of 0.02 seconds, each frame adds 0.04.
    Slide(engine::MoveTowards(m_lerpValue, target, engine::Clock::GetDeltaTime() / m_slideTime));
    // The exact comparison relies on MoveTowards ending on the target itself. Leaving the scripted
    // state is what stops the work in later frames.
    if (m_lerpValue == target)
        m_lerpState = m_lerpState == LerpState::ScriptedLerpInToMatch3 ? LerpState::Match3 : LerpState::Complete;
}

void Match3Monitor::Slide(float value) {
    constexpr float kWay = 1.4f; // in heights of the board's container
    m_lerpValue = value;
    // The curve shapes only what is seen; m_lerpValue stays linear, so the test for arrival does
    // not depend on the curve.
    const float weight = m_boardAppearCurve.Evaluate(value, value);
    // With a height of 1000 and a weight of 0.5 the board stands 700 below its original place.
    m_boardTransform->SetAnchoredPosition({0, m_boardOriginalY - kWay * m_boardTransform->GetHeight() * weight});
    if (m_camera)
        m_camera->SetFullScreen(weight);
    if (!m_hud)
        return;
    m_hud->SetAlpha(1 - weight);
    // The HUD takes input only when the board is fully home, not during a slide, even if it is
    // almost opaque by then.
    m_hud->SetTakesPointer(value == 0);
}

} // namespace game
