/*
 * Handlers for messages and events pick a LerpState, and EachFrame moves the board as that state
 * asks. The way is kept in m_lerpValue, from 0 in place to 1 off the screen, and Slide turns it
 * into the position of the board, the view of the camera and the HUD. States change through
 * SetLerpState, which notices when a dance ends and lets DanceIsOver tell the goals and the
 * waiting results. Callbacks handed over by the board for bombs and results are kept here until
 * the dancers are ready for them.
 */
#include "dance/Match3Monitor.h"

#include "dance/AnimControlMain.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "framework/InstantMessageSystem.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/view/ObjectivePanelAnimation.h"
#include "match3/view/ObjectiveRenderer.h"
#include "match3/view/ObjectivesHud.h"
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
        .Field<&Match3Monitor::m_boardVanishCurve>("m_boardVanishCurve")
        .Field<&Match3Monitor::m_boardOffScreenStartOfRetry>("m_boardOffScreenStartOfRetry");
}

void Match3Monitor::WhenCreated() {
    // Read before listening begins, since Slide measures from this height and a message may call
    // for a slide at once.
    m_boardOriginalY = m_boardTransform->GetAnchoredPosition().y;
    Listen(true);
}

void Match3Monitor::WhenDestroyed() {
    Listen(false);
}

// Adding and removing share one list, so that whatever WhenCreated adds WhenDestroyed takes away.
// A new listener needs one line here.
void Match3Monitor::Listen(bool on) {
    const auto hear = [on](std::string_view key, const InstantMessageSystem::InstantMessageListener& listener) {
        on ? InstantMessageSystem::AddListener(key, listener) : InstantMessageSystem::RemoveListener(key, listener);
    };
    hear(BoardManager::START_KEY, Bind<&Match3Monitor::SceneStarts>(this));
    hear("BOARD_LERPIN", Bind<&Match3Monitor::SlideIn>(this));
    hear("BOARD_LERPIN_TO_MATCH3", Bind<&Match3Monitor::SlideInToPlay>(this));
    hear("BOARD_LERPOUT", Bind<&Match3Monitor::SlideOut>(this));
    hear("CHANGE_CHARCTERS_INTO_MATCH3", Bind<&Match3Monitor::ChangeCharacters>(this));
    hear("FORCE_SUPER_QUIB_DANCE", Bind<&Match3Monitor::Celebrate>(this));
    hear(ObjectivePanelAnimation::COMPLETED_MESSAGE, Bind<&Match3Monitor::OpeningEnds>(this));
    const auto join = [on](auto& event, auto listener) { on ? event.Add(listener) : event.Remove(listener); };
    join(BoardManager::OnLevelStart, Bind<&Match3Monitor::LevelStarts>(this));
    join(BoardManager::OnLevelEnd, Bind<&Match3Monitor::LevelEnds>(this));
    join(BoardManager::OnExtraMovesShown, Bind<&Match3Monitor::OfferIsShown>(this));
    join(BoardManager::OnExtraMovesAccepted, Bind<&Match3Monitor::PlayGoesOn>(this));
    join(BoardManager::OnShowResultsBegin, Bind<&Match3Monitor::ResultsBegin>(this));
    join(BoardManager::OnSuperQuibTimeReadyToDetonate, Bind<&Match3Monitor::BombsAreReady>(this));
    join(BoardManager::OnSuperQuibTimeEnd, Bind<&Match3Monitor::BonusEnds>(this));
    join(Tile::TileRemoved, Bind<&Match3Monitor::TileRemoved>(this));
    join(Match3Objective::ObjectiveCompleted, Bind<&Match3Monitor::ObjectiveCompleted>(this));
}

bool Match3Monitor::SceneStarts() {
    m_openingCompleted = false;
    // Set before the slide, because Slide chooses its curve by the state. EachFrame leaves the
    // board alone in this state, so it stays off the screen until a handler changes it.
    SetLerpState(LerpState::OpeningBoardOffScreen);
    Slide(1);
    return true;
}

void Match3Monitor::LevelStarts() {
    // An earlier attempt may have ended in mid-dance. Clearing m_isCelebrating also ends the wait
    // in FistBump, which then skips its outro.
    m_detonateBombsHandler = nullptr;
    m_isCelebrating = m_finalBoardMovement = false;
    m_pendingObjectives = 0;
    m_justCompletedObjectives.clear();
    if (m_animScript) {
        m_animScript->OnLevelStart();
        m_animScript->SetCharactersToMatch3();
    }
    // At the first start the board is off the screen already. A retry comes from another state and
    // puts it there in one step, if the setting wants it.
    if (m_lerpState != LerpState::OpeningBoardOffScreen && m_boardOffScreenStartOfRetry)
        Slide(1);
    SetLerpState(LerpState::LevelStart);
}

void Match3Monitor::LevelEnds(bool won) {
    m_openingCompleted = false;
    // A lost level goes straight to its results with 0 stars. After a bonus they come by way of
    // BonusEnds.
    if (!won)
        ShowResults(0);
}

// The dancers wait for what the player decides. Those of a tournament have the screen to themselves.
void Match3Monitor::OfferIsShown(bool inTournament) {
    if (inTournament) {
        // With 0 to hold, SpecialMove is left in the first frame that adds time to it, and the
        // flag set next leads to Complete: the board slides out and stays out.
        m_timeToHoldFullScreen = 0;
        m_finalBoardMovement = true;
        SetLerpState(LerpState::LerpToSpecial);
    } else if (m_animScript) {
        m_animScript->RequestFiveMoreMovesAnim();
    }
}

// After a win the board has made room for the results.
void Match3Monitor::PlayGoesOn(int /*moves*/, bool /*forAdvert*/) {
    // Set here as well as in OpeningEnds, because LevelEnds clears it and play resumes without a
    // new level start.
    m_openingCompleted = true;
    if (m_animScript)
        m_animScript->EndFiveMoreMovesAnim();
    SetLerpState(LerpState::LerpToMatch3);
}

bool Match3Monitor::OpeningEnds() {
    // The assignment yields true, which is the answer to the message. The state isn't touched: the
    // board waits for a slide message.
    return m_openingCompleted = true;
}

bool Match3Monitor::SlideIn() {
    SetLerpState(LerpState::ScriptedLerpIn);
    return true;
}

bool Match3Monitor::SlideInToPlay() {
    // Differs from SlideIn in where it ends: in Match3, where SlideIn ends in Complete.
    SetLerpState(LerpState::ScriptedLerpInToMatch3);
    return true;
}

bool Match3Monitor::SlideOut() {
    SetLerpState(LerpState::ScriptedLerpOut);
    return true;
}

bool Match3Monitor::ChangeCharacters() {
    if (m_animScript)
        m_animScript->SetCameraToMatch3();
    return true;
}

void Match3Monitor::TileRemoved(Tile& tile, bool scoring) {
    // The colour is the index into m_removedThisFrame, so it has to be below 12. Tiles that go
    // once the bonus has begun get no gesture.
    if (scoring && !SuperQuibTime::HasBegun() && tile.Colour() != TileColourNone)
        ++m_removedThisFrame[size_t(tile.Colour())];
}

// A frame's matches get one gesture: that of the colour of which most has gone.
void Match3Monitor::AnswerMatches() {
    // The first of equal counts wins: with 0, 3, 3 colour 1 is answered with a count of 3. If the
    // largest is 0, nothing has gone and there is nothing to reset.
    const auto most = std::ranges::max_element(m_removedThisFrame);
    if (!*most)
        return;
    if (m_animScript)
        m_animScript->PlayAnimationFromMatch3(int(most - m_removedThisFrame.begin()), *most, true);
    m_removedThisFrame.fill(0);
}

void Match3Monitor::ObjectiveCompleted(const Match3Objective* objective) {
    // Counted even if the HUD has no renderer for the goal, since the dance gets a step for it
    // anyway. The list holds just those that can be told of its end.
    ++m_pendingObjectives;
    const auto* const goals = GetComponent<ObjectivesHud>();
    if (ObjectiveRenderer* const goal = goals && objective ? goals->FindRenderer(*objective) : nullptr)
        m_justCompletedObjectives.emplace_back(goal);
}

void Match3Monitor::ResultsBegin(BoardManager::ShowResultsHandler showResults) {
    // Comes first, so that the dance ends in Complete and not back in play. Without extra moves
    // there is no dance, and the results are shown at once; otherwise their handler waits for
    // DanceIsOver.
    m_finalBoardMovement = true;
    if (m_extraMoves == 0)
        return showResults();
    m_showResultsHandler = std::move(showResults);
    DanceOnWholeScreen();
}

bool Match3Monitor::Celebrate() {
    // With extra moves the final dance takes the place of the celebration, and FistBump isn't
    // started.
    if (m_extraMoves != 0) {
        DanceOnWholeScreen();
        return true;
    }
    // Enters SpecialMove directly, without LerpToSpecial, so the board stays where it is while the
    // couple celebrates.
    SetLerpState(LerpState::SpecialMove);
    HoldForDance();
    if (m_animScript) {
        m_animScript->PlayQuibTimeAnim();
        m_isCelebrating = true;
        StartRoutine(FistBump());
    }
    return true;
}

void Match3Monitor::DanceOnWholeScreen() {
    SetLerpState(LerpState::LerpToSpecial);
    // Two pending goals and three extra moves give five animations. The extra moves are used up
    // here, so a later ResultsBegin doesn't dance again; the pending goals are left for
    // HoldForDance, which must come after.
    for (int left = m_pendingObjectives + std::exchange(m_extraMoves, 0); left > 0 && m_animScript; --left)
        m_animScript->AddAnimationFromMatch3Objective();
    HoldForDance();
}

void Match3Monitor::HoldForDance() {
    // Three goals hold for (3 - 1) * 3 + 1.5 = 7.5, one goal for 1.5. Without goals the value is
    // -1.5, and SpecialMove ends at its first check.
    m_timeToHoldFullScreen = float(std::exchange(m_pendingObjectives, 0) - 1) * 3 + 1.5f;
}

void Match3Monitor::BombsAreReady(BoardManager::DetonateBombsHandler detonate) {
    // During a celebration the bombs wait, and FistBump sets them off. Otherwise nobody would call
    // the handler later, so it runs now.
    if (m_isCelebrating)
        m_detonateBombsHandler = std::move(detonate);
    else
        detonate();
}

// After their victory dance the two set off the bombs of the bonus.
engine::Routine Match3Monitor::FistBump() {
    // Looks again in each frame, as a tap, the end of the board's action or a new level can end
    // the wait.
    for (float danced = 0; m_isCelebrating && !MaySetOffBombs(danced); danced += engine::Clock::GetDeltaTime())
        co_yield engine::NextFrame();
    if (m_animScript && m_isCelebrating)
        m_animScript->PlayQuibTimeOutroAnim(0);
    co_yield engine::Seconds(0.05); // their fists meet
    // Cleared before the handler runs, so that bombs reported from then on go off at once and
    // aren't stored with nobody left to fetch them.
    m_isCelebrating = false;
    std::exchange(m_detonateBombsHandler, nullptr)();
}

// Bombs that lie wait for one round of the dance, and less for a move that the couple was busy with. A tap sets them off.
bool Match3Monitor::MaySetOffBombs(float danced) const {
    constexpr float kRestOfMove = 1;
    // While the board still acts and no bombs have been reported, neither a tap nor the time
    // danced counts.
    if (!m_detonateBombsHandler && SuperQuibTime::ContainsBoardAction())
        return false;
    const auto heroine = m_animScript ? m_animScript->AnimFemale() : nullptr;
    if (!heroine || engine::Input::WasPressed())
        return true;
    // In a transition the next state counts, since the current one is being left. If that is a
    // victoryDance of length 4, the wait is 4; for another move it is kRestOfMove, 1.
    const engine::AnimatorStateInfo state = heroine->IsInTransition() ? heroine->GetNextState() : heroine->GetCurrentState();
    return danced >= (state.Is("victoryDance") ? state.length : kRestOfMove);
}

void Match3Monitor::BonusEnds(int stars) {
    if (m_animScript)
        m_animScript->PlayQuibTimeOutroAnim(stars);
    // The delay leaves the outro on the screen before the results sequence starts.
    CallLater(2, Bind<&Match3Monitor::ShowResults>(this, stars));
}

void Match3Monitor::ShowResults(int stars) {
    if (m_animScript)
        m_animScript->PlayResultsSequence(stars);
}

void Match3Monitor::EachFrame() {
    AnswerMatches();
    // Added before the switch, so a state entered in the last frame already has this frame's time
    // when it is checked.
    m_lerpStateTime += engine::Clock::GetDeltaTime();
    switch (m_lerpState) {
    case LerpState::ScriptedLerpIn:
    case LerpState::ScriptedLerpInToMatch3:
    case LerpState::LerpToMatch3:
        if (SlideTowards(0))
            SetLerpState(m_lerpState == LerpState::ScriptedLerpIn ? LerpState::Complete : LerpState::Match3);
        break;
    case LerpState::ScriptedLerpOut:
    case LerpState::LerpToSpecial:
        if (SlideTowards(1))
            SetLerpState(m_lerpState == LerpState::ScriptedLerpOut ? LerpState::Complete : LerpState::SpecialMove);
        break;
    case LerpState::SpecialMove:
        // The flag is read before SetLerpState runs, which clears it through DanceIsOver.
        if (m_lerpStateTime > m_timeToHoldFullScreen)
            SetLerpState(m_finalBoardMovement ? LerpState::Complete : LerpState::LerpToMatch3);
        break;
    default:
        break;
    }
}

void Match3Monitor::SetLerpState(LerpState state) {
    const auto isDance = [](LerpState each) { return each == LerpState::LerpToSpecial || each == LerpState::SpecialMove; };
    const bool wasDance = isDance(m_lerpState);
    m_lerpState = state;
    m_lerpStateTime = 0;
    // Going from LerpToSpecial to SpecialMove stays within the dance and ends nothing. The new
    // state is in place before the callbacks run, so one that sets another state isn't
    // overwritten.
    if (wasDance && !isDance(state))
        DanceIsOver();
}

// However it ended: the results don't wait for ever.
void Match3Monitor::DanceIsOver() {
    m_finalBoardMovement = false;
    // List and handler are taken out of their members before they are used. A callback that leads
    // back here finds them empty, and no goal or result is reported twice.
    for (const auto& goal : std::exchange(m_justCompletedObjectives, {}))
        if (goal)
            goal->OnDanceAnimationComplete();
    std::exchange(m_showResultsHandler, nullptr)();
}

bool Match3Monitor::SlideTowards(float value) {
    // The value moves by 1 per unit of the clock: from 0.4 to 1 takes 0.6. The test for equality
    // relies on MoveTowards stopping exactly at its target.
    Slide(engine::MoveTowards(m_lerpValue, value, engine::Clock::GetDeltaTime()));
    return m_lerpValue == value;
}

void Match3Monitor::Slide(float value) {
    constexpr float kWay = 1.4f; // in heights of the board's container
    m_lerpValue = value;
    const bool makesRoom = m_lerpState == LerpState::LerpToSpecial;
    const float weight = (makesRoom ? m_boardVanishCurve : m_boardAppearCurve).Evaluate(value, value);
    // With a height of 1000 and a weight of 0.5 the board lies 1.4 * 1000 * 0.5 = 700 below its
    // place. The transform is used untested and must be set; camera and HUD may be absent.
    m_boardTransform->SetAnchoredPosition({0, m_boardOriginalY - kWay * m_boardTransform->GetHeight() * weight});
    if (m_camera)
        m_camera->SetFullScreen(weight);
    if (!m_hud)
        return;
    // Full up to a weight of 2/3, then fading: 0.9 gives 0.3, and 1 gives 0.
    m_hud->SetAlpha(std::min(3 * (1 - weight), 1.f)); // the goals are home before the board
    m_hud->SetTakesPointer(value == 0);
}

} // namespace game
