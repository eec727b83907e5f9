#include "dance/Match3Monitor.h"

#include "dance/AnimControlMain.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "framework/InstantMessageSystem.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/view/ObjectivePanelAnimation.h"
#include "match3/view/StageCamera.h"

#include <algorithm>

namespace game {

using engine::Bind;

void Match3Monitor::Describe(engine::Describer<Match3Monitor>& type) {
    type.Base<Component>()
        .Field<&Match3Monitor::m_boardTransform>("m_boardTransform")
        .Field<&Match3Monitor::m_camera>("m_camera")
        .Field<&Match3Monitor::m_hud>("m_hud")
        .Field<&Match3Monitor::m_animScript>("m_animScript")
        .Field<&Match3Monitor::m_boardAppearCurve>("m_boardAppearCurve")
        .Field<&Match3Monitor::m_slideTime>("m_slideTime")
        .Field<&Match3Monitor::m_boardOffScreenStartOfRetry>("m_boardOffScreenStartOfRetry");
}

void Match3Monitor::WhenCreated() {
    m_boardOriginalY = m_boardTransform->GetAnchoredPosition().y;
    Listen(true);
}

void Match3Monitor::WhenDestroyed() {
    Listen(false);
}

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
    join(BoardManager::OnSuperQuibTimeReadyToDetonate, Bind<&Match3Monitor::BombsAreReady>(this));
    join(BoardManager::OnSuperQuibTimeEnd, Bind<&Match3Monitor::BonusEnds>(this));
    join(Tile::TileRemoved, Bind<&Match3Monitor::TileRemoved>(this));
    join(Match3Objective::ObjectiveCompleted, Bind<&Match3Monitor::ObjectiveCompleted>(this));
}

bool Match3Monitor::SceneStarts() {
    m_openingCompleted = false;
    m_lerpState = LerpState::OpeningBoardOffScreen;
    Slide(1);
    return true;
}

void Match3Monitor::LevelStarts() {
    m_detonateBombsHandler = nullptr;
    m_isCelebrating = false;
    if (m_animScript) {
        m_animScript->OnLevelStart();
        m_animScript->SetCharactersToMatch3();
    }
    if (m_lerpState != LerpState::OpeningBoardOffScreen && m_boardOffScreenStartOfRetry)
        Slide(1);
    m_lerpState = LerpState::LevelStart;
}

void Match3Monitor::LevelEnds(bool won) {
    m_openingCompleted = false;
    if (!won)
        ShowResults(0);
}

// The dancers wait for what the player decides.
void Match3Monitor::MovesRunOut() {
    if (m_animScript)
        m_animScript->RequestFiveMoreMovesAnim();
}

// The dancers of a tournament have the screen to themselves while the player thinks about more moves.
void Match3Monitor::OfferIsShown(bool inTournament) {
    if (inTournament)
        SlideOut();
}

// After a win the board has made room for the results.
void Match3Monitor::PlayGoesOn(int /*moves*/, bool /*forAdvert*/) {
    m_openingCompleted = true;
    if (m_animScript)
        m_animScript->EndFiveMoreMovesAnim();
    SlideInToPlay();
}

bool Match3Monitor::OpeningEnds() {
    return m_openingCompleted = true;
}

bool Match3Monitor::SlideIn() {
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

void Match3Monitor::TileRemoved(Tile& tile, bool scoring) {
    if (scoring && !SuperQuibTime::HasBegun() && tile.Colour() != TileColourNone)
        ++m_removedThisFrame[size_t(tile.Colour())];
}

// A frame's matches get one gesture: that of the colour of which most has gone.
void Match3Monitor::AnswerMatches() {
    const auto most = std::ranges::max_element(m_removedThisFrame);
    if (!*most)
        return;
    if (m_animScript)
        m_animScript->PlayAnimationFromMatch3(int(most - m_removedThisFrame.begin()), *most, true);
    m_removedThisFrame.fill(0);
}

void Match3Monitor::ObjectiveCompleted() {
    if (m_animScript && !SuperQuibTime::HasBegun())
        m_animScript->AddAnimationFromMatch3Objective();
}

bool Match3Monitor::Celebrate() {
    if (m_animScript) {
        m_animScript->PlayQuibTimeAnim();
        m_isCelebrating = true;
        StartRoutine(FistBump());
    }
    return true;
}

void Match3Monitor::BombsAreReady(BoardManager::DetonateBombsHandler detonate) {
    if (m_isCelebrating)
        m_detonateBombsHandler = std::move(detonate);
    else
        detonate();
}

// After their victory dance the two set off the bombs of the bonus.
engine::Routine Match3Monitor::FistBump() {
    co_yield engine::EndOfFrame();
    if (const auto heroine = m_animScript ? m_animScript->AnimFemale() : nullptr)
        co_yield engine::Seconds((heroine->IsInTransition() ? heroine->GetNextState() : heroine->GetCurrentState()).length);
    while (!m_detonateBombsHandler && SuperQuibTime::ContainsBoardAction() && m_isCelebrating)
        co_yield engine::NextFrame();
    if (m_animScript && m_isCelebrating)
        m_animScript->PlayQuibTimeOutroAnim(0);
    co_yield engine::Seconds(0.25); // their fists meet
    m_isCelebrating = false;
    std::exchange(m_detonateBombsHandler, nullptr)();
}

void Match3Monitor::BonusEnds(int stars) {
    if (m_animScript)
        m_animScript->PlayQuibTimeOutroAnim(stars);
    CallLater(2, Bind<&Match3Monitor::ShowResults>(this, stars));
}

void Match3Monitor::ShowResults(int stars) {
    if (m_animScript)
        m_animScript->PlayResultsSequence(stars);
}

void Match3Monitor::EachFrame() {
    AnswerMatches();
    const bool isOut = m_lerpState == LerpState::ScriptedLerpOut;
    const bool isIn = m_lerpState == LerpState::ScriptedLerpIn || m_lerpState == LerpState::ScriptedLerpInToMatch3;
    if (!isOut && !isIn)
        return;
    const float target = isOut ? 1 : 0;
    Slide(engine::MoveTowards(m_lerpValue, target, engine::Clock::GetDeltaTime() / m_slideTime));
    if (m_lerpValue == target)
        m_lerpState = m_lerpState == LerpState::ScriptedLerpInToMatch3 ? LerpState::Match3 : LerpState::Complete;
}

void Match3Monitor::Slide(float value) {
    constexpr float kWay = 1.4f; // in heights of the board's container
    m_lerpValue = value;
    const float weight = m_boardAppearCurve.Evaluate(value, value);
    m_boardTransform->SetAnchoredPosition({0, m_boardOriginalY - kWay * m_boardTransform->GetHeight() * weight});
    if (m_camera)
        m_camera->SetFullScreen(weight);
    if (!m_hud)
        return;
    m_hud->SetAlpha(1 - weight);
    m_hud->SetTakesPointer(value == 0);
}

} // namespace game
