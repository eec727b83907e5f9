/*
 * Runs tutorial steps that take place inside a match-3 level. Describe binds actions to text
 * names; an action lights, blocks or overrides something on screen, or subscribes to a game event
 * that leads to FinishState when the player does what is wanted and to SkipFtue when the step
 * cannot go on. Move steps share m_start and m_end, so the action that sets the move has to run
 * before the one that waits for it. WaitForProcessBetweenActions holds things back while the board
 * is busy or covered. Flags record what was switched off, and CleanUpOnExit uses them to restore
 * it when the step ends.
 */
#include "tutorials/GameAdaptiveContent.h"

#include "dance/AnimControlMain.h"
#include "dance/DanceBucketManager.h"
#include "dance/DanceBucketRenderer.h"
#include "engine/animation/Animator.h"
#include "framework/GeneralHelpers.h"
#include "framework/NumberText.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/TileRenderer.h"
#include "tutorials/AdaptiveContentMessenger.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "tutorials/FtueScoringInterface.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopupCreator.h"

#include <algorithm>

namespace game {

using engine::Bind;
using Self = GameAdaptiveContent;

// Binds text names to three fields and to the actions. An action missing from this list cannot be
// reached by name, and changing a string changes the name under which it is found, even if the
// method keeps its own.
void GameAdaptiveContent::Describe(engine::Describer<GameAdaptiveContent>& type) {
    type.Base<FtueAdaptiveContent>()
        .Field<&Self::m_startTile>("m_startTile")
        .Field<&Self::m_endTile>("m_endTile")
        .Field<&Self::m_scoringInterface>("m_scoringInterface")
        .Action("HighlightEndTileAction", &Self::HighlightEndTileAction)
        .Action("HighlightAllTileAction", &Self::HighlightAllTileAction)
        .Action("HighlightBombAffectAreas", &Self::HighlightBombAffectAreas)
        .Action("HighlightColumn", &Self::HighlightColumn)
        .Action("HighlightRow", &Self::HighlightRow)
        .Action("HighlightTileType", &Self::HighlightTileType)
        .Action("HighlightTiles", &Self::HighlightTiles)
        .Action("HighlightAllTiles", &Self::HighlightAllTiles)
        .Action("HighlightObjectives", &Self::HighlightObjectives)
        .Action("HighlightObjective", &Self::HighlightObjective)
        .Action("HighlightMovesRemaining", &Self::HighlightMovesRemaining)
        .Action("ShowTileDimmer", &Self::ShowTileDimmer)
        .Action("HideTileDimmer", &Self::HideTileDimmer)
        .Action("ShowCircleDimmerOnTile", &Self::ShowCircleDimmerOnTile)
        .Action("ShowDragPointer", &Self::ShowDragPointer)
        .Action("ShowDoubleTap", &Self::ShowDoubleTap)
        .Action("KeepInputBlockerForNextStep", &Self::KeepInputBlockerForNextStep)
        .Action("SetHintCoordForSwap", &Self::SetHintCoordForSwap)
        .Action("LimitMatch3Input", &Self::LimitMatch3Input)
        .Action("WaitForSwap", &Self::WaitForSwap)
        .Action("WaitForAnySwap", &Self::WaitForAnySwap)
        .Action("WaitForDoubleTap", &Self::WaitForDoubleTap)
        .Action("WaitForDiagonal", &Self::WaitForDiagonal)
        .Action("WaitForHint", &Self::WaitForHint)
        .Action("WaitForHintActionOrSkip", &Self::WaitForHintActionOrSkip)
        .Action("WaitForOffBoardBooster", &Self::WaitForOffBoardBooster)
        .Action("WaitForBoard", &Self::WaitForBoard)
        .Action("OverrideScoringInterface", &Self::OverrideScoringInterface)
        .Action("FinishOnAllObjectivesComplete", &Self::FinishOnAllObjectivesComplete)
        .Action("FinishOnDanceSequenceComplete", &Self::FinishOnDanceSequenceComplete)
        .Action("FinishOnObjectiveCompleted", &Self::FinishOnObjectiveCompleted)
        .Action("SendPostMatch3Analytics", &Self::SendPostMatch3Analytics)
        .Action("HideRemainingMovesPanel", &Self::HideRemainingMovesPanel)
        .Action("EnableSettingsButton", &Self::EnableSettingsButton)
        .Action("ShowSettingsButton", &Self::ShowSettingsButton)
        .Action("HighlightBuckets", &Self::HighlightBuckets)
        .Action("FocusOnDanceActiveBucket", &Self::FocusOnDanceActiveBucket)
        .Action("FinishWithoutTarget", &Self::FinishWithoutTarget)
        .Action("FocusOnDanceBucket", &Self::FocusOnDanceBucket)
        .Action("FocusOnDanceBucketWithArrow", &Self::FocusOnDanceBucketWithArrow)
        .Action("FinishStateOnDanceBucketFill", &Self::FinishStateOnDanceBucketFill)
        .Action("FinishStateOnDanceBucketUsed", &Self::FinishStateOnDanceBucketUsed)
        .Action("EnableDanceBuckets", &Self::EnableDanceBuckets)
        .Action("EnableBoosterButtons", &Self::EnableBoosterButtons)
        .Action("HideAllBoosterButtons", &Self::HideAllBoosterButtons)
        .Action("EnableBoosterButton", &Self::EnableBoosterButton)
        .Action("DisableBoosterButton", &Self::DisableBoosterButton)
        .Action("HideBoosterText", &Self::HideBoosterText)
        .Action("MakeBoosterButtonCopy", &Self::MakeBoosterButtonCopy)
        .Action("HideDimmerBehindBoosters", &Self::HideDimmerBehindBoosters)
        .Action("FinishStateOnDressBoosterFill", &Self::FinishStateOnDressBoosterFill)
        .Action("FinishStateOnDressBoosterFull", &Self::FinishStateOnDressBoosterFull)
        .Action("WaitForBoosterPopupToAppear", &Self::WaitForBoosterPopupToAppear)
        .Action("OverrideBoosterButton", &Self::OverrideBoosterButton)
        .Action("OverrideBoosterContinueButton", &Self::OverrideBoosterContinueButton);
}

void GameAdaptiveContent::Initialize() {
    FtueAdaptiveContent::Initialize();
    // The board manager comes from a static cache and may be absent, which is why the methods
    // below test m_boardManager before using it. Nothing here refreshes it later, so the cache has
    // to be filled before Initialize runs.
    m_boardManager = AdaptiveContentMessenger::CachedBoardManager;
    if (FtueHelper* const helper = GetHelper(); helper && m_boardManager)
        helper->SetBoardManager(m_boardManager.Get());
}

// Gives the step its expected move from m_startTile and m_endTile. The fields are float vectors,
// so toCell cuts them to whole cells: (3.0, 4.0) becomes column 3, row 4. If the start is not a
// valid cell, a move set earlier stays as it is.
void GameAdaptiveContent::RunOnEnterEvents() {
    FtueAdaptiveContent::RunOnEnterEvents();
    const auto toCell = [](engine::Vector2 cell) { return TileCoord{int(cell.x), int(cell.y)}; };
    if (toCell(m_startTile).IsValid())
        SetExpectedMove(toCell(m_startTile), toCell(m_endTile));
}

// Nothing happens while a move is being played.
bool GameAdaptiveContent::WaitForProcessBetweenActions() {
    // Without a board manager the board counts as idle, so a step that runs outside a level is not
    // held up by this test.
    const bool isIdle = !m_boardManager || m_boardManager->GetBoardState() == BoardManager::BoardStateType::Idle;
    // Applies only after WaitForBoard. The board counts as lacking while it is not loaded, while
    // any popup is open, or while tiles still move although the state already says idle.
    const bool lacksBoard = m_isAboutBoard && (!FtueHelper::CheckIfBoardLoaded() || PopupManager::IsAnyOpen() ||
                                               (isIdle && TileRenderer::AnyMovingTiles()));
    const BoosterChoicePopup* const boosters = m_waitForBoosterPopup ? FindBoosterPopup() : nullptr;
    // The flag clears itself the first time the popup is seen active and does not come back if the
    // popup closes again. It is updated before the return, so this happens even when another
    // condition still holds the step back.
    m_waitForBoosterPopup = m_waitForBoosterPopup && !(boosters && boosters->GetObject().IsActiveInHierarchy());
    // True means keep waiting. The base class is asked last, and only when nothing here holds the
    // step back.
    return lacksBoard || m_waitForBoosterPopup || !isIdle || FtueAdaptiveContent::WaitForProcessBetweenActions();
}

// Undoes what the actions of this step did, without knowing which of them ran: bindings are
// removed whether or not they were made, while buttons are restored according to the flags. An
// action that adds a new subscription or switches something off needs its counterpart here, or the
// effect reaches into the next step.
void GameAdaptiveContent::CleanUpOnExit() {
    StopWaitingForMove();
    // Forgets the move, so that a later wait cannot compare the player's input with the cells of a
    // finished step.
    m_start = m_end = {-1, -1};
    MatchInput::OnDiagonalEvent.Remove(Bind<&Self::FinishState>(this));
    BoardManager::OnOffBoardBoosterTriggered.Remove(Bind<&Self::FinishState>(this));
    DressBoosterButton::OnDressBoosterFilling.Remove(Bind<&Self::FinishState>(this));
    DressBoosterButton::OnDressBoosterFull.Remove(Bind<&Self::FinishState>(this));
    ObjectiveScoringInterface::OnObjectiveScoringResults.Remove(Bind<&Self::ShowResults>(this));
    MatchHint::OnHintFound.Remove(Bind<&Self::HintFound>(this));
    // WaitForHint subscribes only when this list is empty, so it has to be emptied together with
    // removing the listener. Otherwise the next WaitForHint would add a type but never hear of it.
    m_hintTypesRequired.clear();
    Match3ObjectiveSet::OnObjectiveAcquired.Remove(Bind<&Self::ObjectiveAcquired>(this));
    for (const std::string_view message : {DanceBucket::BUCKET_FILLED_MESSAGE, DanceBucket::BUCKET_ACTIVATION_MESSAGE})
        InstantMessageSystem::RemoveListener(message, Bind<&Self::BucketMessage>(this));
    // Done without a flag, so the settings button is interactable after the step even if something
    // else had turned it off.
    EnableSettingsButton(true);
    if (m_disabledBuckets)
        EnableDanceBuckets(true);
    // EnableDanceBuckets(true) leaves the flag set, so it has to be cleared by hand.
    m_disabledBuckets = false;
    if (m_scoringInterface) {
        m_scoringInterface->AllObjectivesCompleted.Remove(Bind<&Self::FinishState>(this));
        m_scoringInterface->OnDanceSequenceComplete.Remove(Bind<&Self::FinishState>(this));
        m_scoringInterface->OnFinishState.Remove(Bind<&Self::FinishState>(this));
    }
    // The exchange clears the flag, because EnableBoosterButtons(true) only ever keeps or sets it.
    if (std::exchange(m_disabledBar, false))
        EnableBoosterButtons(true);
    HideDimmerBehindBoosters(false);
    if (const engine::Ref<OffBoardBoosterManager> bar = GetBoosterBar())
        bar->EnableNoConsume(false);
    // The popup is looked up first, and the flag is cleared only if it was found. While there is
    // no popup, m_disabledBoosterButtons keeps its value.
    if (BoosterChoicePopup* const boosters = FindBoosterPopup(); boosters && std::exchange(m_disabledBoosterButtons, false))
        EnableBoosterChoices(*boosters, true);
    m_isAboutBoard = m_waitForBoosterPopup = false;
    FtueAdaptiveContent::CleanUpOnExit();
}

// An empty term falls back to m_message, the text of the step itself. Values from GetVariables are
// wrapped one by one for the helper, and nothing is shown once the step is ending.
void GameAdaptiveContent::ShowMessage(std::string term) {
    StringVariableContextDictionary variables;
    for (const auto& [name, value] : GetVariables())
        variables.emplace(name, VariableContext(value));
    if (FtueHelper* const helper = GetHelper(); helper && !IsEnding())
        helper->ShowMessage(term.empty() ? m_message : term, variables);
}

void GameAdaptiveContent::ShowFemaleSpeechBubble(std::string text) {
    EnableForceNotDance(true);
    ShowSpeechBubble(false, text, GetVariables());
}

// ---- Pointers

void GameAdaptiveContent::ShowTileDimmer() {
    if (FtueHelper* const helper = GetHelper())
        helper->ShowMatch3Dimmer(false);
}

void GameAdaptiveContent::HideTileDimmer() {
    if (FtueHelper* const helper = GetHelper())
        helper->HideMatch3Dimmer();
}

// Takes one cell as text. "3,4" gives two parts and lights column 3, row 4; "3" or "3,4,5" has the
// wrong number of parts, leaves x and y empty and does nothing, as does a part that is not a
// number.
void GameAdaptiveContent::ShowCircleDimmerOnTile(std::string tileCoord) {
    const std::vector<std::string_view> parts = Split(tileCoord);
    const std::optional<int> x = parts.size() == 2 ? ParseInt(parts[0]) : std::nullopt;
    const std::optional<int> y = parts.size() == 2 ? ParseInt(parts[1]) : std::nullopt;
    if (FtueHelper* const helper = GetHelper(); helper && x && y)
        helper->ShowMatch3Dimmer(*x, *y);
}

// Passes no cells: the helper has them from SetExpectedMove, which therefore has to run first.
void GameAdaptiveContent::ShowDragPointer() {
    if (FtueHelper* const helper = GetHelper())
        helper->ShowDragPointer();
}

void GameAdaptiveContent::ShowDoubleTap() {
    if (FtueHelper* const helper = GetHelper())
        helper->ShowDoubleTap();
}

void GameAdaptiveContent::KeepInputBlockerForNextStep() {
    if (FtueHelper* const helper = GetHelper())
        helper->KeepInputBlockerForNextStep();
}

// ---- The expected move

// What the board allows, what the finger shows and what the step waits for are one and the same.
void GameAdaptiveContent::SetExpectedMove(TileCoord start, TileCoord end) {
    // The fields serve the checks in this class, while the static call hands the same cells to
    // FtueHelper. Set a move through this method and not through the fields, or the two drift
    // apart.
    m_start = start;
    m_end = end;
    FtueHelper::SetTileCoords(start, end);
}

void GameAdaptiveContent::SetHintCoordForSwap() {
    // A score of 0 is treated as no hint. The expected move and m_moveType then stay as they were.
    if (!m_boardManager || m_boardManager->GetCurrentHint().m_score == 0)
        return;
    const MatchHint::HintScore& hint = m_boardManager->GetCurrentHint();
    // Remembered for WaitForHintActionOrSkip, which uses it to decide whether a double tap is the
    // right answer or a wrong one.
    m_moveType = hint.m_move;
    const bool isTap = hint.m_move == InputMoveType::Tap;
    // A tap needs one cell, so its end is {-1, -1}. For a swap the second cell is worked out from
    // the hint's tile and the direction of its move.
    SetExpectedMove(hint.m_tile, isTap ? TileCoord{-1, -1} : MatchRules::GetX2Y2(hint.m_tile.X, hint.m_tile.Y, hint.m_move));
}

// Closes the other ways to act, the settings button and the booster bar, along with limiting the
// board. CleanUpOnExit opens both again, the bar by way of m_disabledBar.
void GameAdaptiveContent::LimitMatch3Input(MatchInput::Match3InputLimit inputLimit) {
    EnableSettingsButton(false);
    EnableBoosterButtons(false);
    FtueHelper::LimitMatch3Input(inputLimit);
}

void GameAdaptiveContent::WaitForSwap() {
    if (!m_boardManager)
        return;
    // The level may have changed since the step was written, so a swap that the board would not
    // accept skips the tutorial instead of waiting for something impossible. In this class
    // SkipFtue gets false when a step cannot be set up and true when the player did something
    // else.
    if (!MatchInput::SwapCheck(m_boardManager->GetBoard(), m_start.X, m_start.Y, m_end.X, m_end.Y))
        return SkipFtue(false);
    MatchInput::OnSwapEvent.Add(Bind<&Self::SwapMade>(this));
}

void GameAdaptiveContent::WaitForAnySwap() {
    // The zeros are the mark that SwapMade reads as any move. They also replace a move that
    // RunOnEnterEvents or a hint had set.
    SetExpectedMove({0, 0}, {0, 0});
    MatchInput::OnSwapEvent.Add(Bind<&Self::SwapMade>(this));
}

// A zero anywhere stands for any move.
void GameAdaptiveContent::SwapMade(int x1, int y1, int x2, int y2) {
    // Unsubscribes before the outcome is decided, so that one swap settles the step and a second
    // one cannot finish or skip it again.
    StopWaitingForMove();
    const bool isAny = !m_start.X || !m_start.Y || !m_end.X || !m_end.Y;
    // SameSwap compares the expected pair of cells with the played pair. With start {3, 4} and end
    // {4, 4} there is no zero, so the step finishes if SameSwap accepts the played cells and the
    // tutorial is skipped if it does not.
    isAny || MatchInput::SameSwap(m_start, m_end, x1, y1, x2, y2) ? FinishState() : SkipFtue(true);
}

void GameAdaptiveContent::WaitForDoubleTap() {
    Tile* const tile = m_boardManager ? m_boardManager->GetTile(m_start.X, m_start.Y) : nullptr;
    if (!m_boardManager)
        return;
    // A tile can be part of a linked group, and then its master is the one that knows whether a
    // tap has an effect. An empty cell or a tap without effect skips the tutorial, since the
    // awaited event would not make sense there.
    if (!tile || !tile->GetMasterOfLinkedTiles().TapWillDoSomething())
        return SkipFtue(false);
    MatchInput::OnDoubleTapEvent.Add(Bind<&Self::FinishState>(this));
}

void GameAdaptiveContent::WaitForDiagonal() {
    // Diagonal moves depend on a board setting as well as on the two cells. A missing board also
    // counts as invalid here and skips, whereas WaitForSwap and WaitForDoubleTap just return.
    const bool isValid = m_boardManager && BoardProperties::AllowDiagonalMatches &&
                         MatchInput::DiagonalCheck(m_boardManager->GetBoard(), m_start.X, m_start.Y, m_end.X, m_end.Y);
    if (!isValid)
        return SkipFtue(false);
    // StopWaitingForMove does not cover this event; CleanUpOnExit removes it.
    MatchInput::OnDiagonalEvent.Add(Bind<&Self::FinishState>(this));
}

// Can be called several times in one step to collect types. The first call subscribes and later
// ones only extend the list, so HintFound is bound once; finding any one of the types is enough to
// finish.
void GameAdaptiveContent::WaitForHint(MatchHint::HintType hintType) {
    if (m_hintTypesRequired.empty())
        MatchHint::OnHintFound.Add(Bind<&Self::HintFound>(this));
    m_hintTypesRequired.push_back(hintType);
}

void GameAdaptiveContent::HintFound(const std::vector<MatchHint::HintType>& kinds) {
    // Works on a copy, because finishing the step can lead to CleanUpOnExit, which clears the
    // member and would break a loop running over it.
    const std::vector<MatchHint::HintType> required = m_hintTypesRequired;
    for (const MatchHint::HintType kind : required)
        if (std::ranges::find(kinds, kind) != kinds.end())
            FinishState();
}

// Waits for the move that SetHintCoordForSwap chose, which therefore has to run first. Other input
// is caught as well: a booster from the bar skips the tutorial, and so does a double tap when the
// hint is a swap. Swaps go to SwapMade, which compares the cells.
void GameAdaptiveContent::WaitForHintActionOrSkip() {
    BoardManager::OnOffBoardBoosterTriggered.Add(Bind<&Self::WrongInput>(this));
    if (m_moveType == InputMoveType::Tap)
        MatchInput::OnDoubleTapEvent.Add(Bind<&Self::FinishState>(this));
    else
        MatchInput::OnDoubleTapEvent.Add(Bind<&Self::WrongInput>(this));
    MatchInput::OnSwapEvent.Add(Bind<&Self::SwapMade>(this));
}

void GameAdaptiveContent::WrongInput() {
    StopWaitingForMove();
    SkipFtue(true);
}

// Double taps may be bound to FinishState or to WrongInput, depending on the hint, so both are
// removed. The FinishState bindings for diagonals and for boosters of the bar stay until
// CleanUpOnExit.
void GameAdaptiveContent::StopWaitingForMove() {
    BoardManager::OnOffBoardBoosterTriggered.Remove(Bind<&Self::WrongInput>(this));
    MatchInput::OnDoubleTapEvent.Remove(Bind<&Self::FinishState>(this));
    MatchInput::OnDoubleTapEvent.Remove(Bind<&Self::WrongInput>(this));
    MatchInput::OnSwapEvent.Remove(Bind<&Self::SwapMade>(this));
}

void GameAdaptiveContent::WaitForOffBoardBooster() {
    BoardManager::OnOffBoardBoosterTriggered.Add(Bind<&Self::FinishState>(this));
}

// ---- The level

void GameAdaptiveContent::OverrideScoringInterface(engine::Ref<FtueScoringInterface> scoring) {
    FtueHelper* const helper = GetHelper();
    // Both are needed: the helper to install the scoring, and the scoring to report through
    // OnFinishState that the step is done.
    if (!helper || !scoring)
        return;
    helper->OverrideScoringInterface(*scoring);
    scoring->OnFinishState.Add(Bind<&Self::FinishState>(this));
}

void GameAdaptiveContent::FinishOnAllObjectivesComplete() {
    // With no scoring interface the event could never arrive, so the step finishes at once instead
    // of hanging. FinishOnDanceSequenceComplete does the same.
    if (!m_scoringInterface)
        return FinishState();
    m_scoringInterface->AllObjectivesCompleted.Add(Bind<&Self::FinishState>(this));
}

void GameAdaptiveContent::FinishOnDanceSequenceComplete() {
    if (!m_scoringInterface)
        return FinishState();
    m_scoringInterface->OnDanceSequenceComplete.Add(Bind<&Self::FinishState>(this));
}

void GameAdaptiveContent::FinishOnObjectiveCompleted() {
    Match3ObjectiveSet::OnObjectiveAcquired.Add(Bind<&Self::ObjectiveAcquired>(this));
}

void GameAdaptiveContent::ObjectiveAcquired() {
    // Removes itself first, so that acquiring another objective does not finish the step a second
    // time.
    Match3ObjectiveSet::OnObjectiveAcquired.Remove(Bind<&Self::ObjectiveAcquired>(this));
    FinishState();
}

// Only subscribes. The analytics step is sent from ShowResults once the scoring results arrive,
// and that also ends the tutorial step.
void GameAdaptiveContent::SendPostMatch3Analytics() {
    ObjectiveScoringInterface::OnObjectiveScoringResults.Add(Bind<&Self::ShowResults>(this));
}

void GameAdaptiveContent::ShowResults(const ObjectiveScoringResults& /*results*/, bool success) {
    // The outcome becomes part of the step name, so success and failure are recorded as two
    // different steps. Without a manager nothing is sent, but the step still finishes.
    if (FtueManager* const manager = GetManager())
        manager->CompletedAnalyticStep("PostMatch3Result-" + std::string(FormatBool(success)));
    FinishState();
}

void GameAdaptiveContent::HideRemainingMovesPanel() {
    if (m_boardManager)
        m_boardManager->HideRemainingMovesPanel();
}

// Changes whether the button reacts and leaves it visible; ShowSettingsButton turns the whole
// object on or off.
void GameAdaptiveContent::EnableSettingsButton(bool enable) {
    if (const FtueHelper* const helper = GetHelper(); helper && helper->GetSettingsButton())
        helper->GetSettingsButton()->SetInteractable(enable);
}

void GameAdaptiveContent::ShowSettingsButton(bool enable) {
    if (const FtueHelper* const helper = GetHelper(); helper && helper->GetSettingsButton())
        helper->GetSettingsButton()->GetObject().SetActive(enable);
}

// ---- Dance steps

DanceBucketManager* GameAdaptiveContent::GetBuckets() const {
    // Either link can be missing, the board manager or its buckets, and then the result is null.
    // Callers have to check it.
    const engine::Ref<LevelBuckets> buckets = m_boardManager ? m_boardManager->GetBuckets() : nullptr;
    return buckets ? buckets->GetComponent<DanceBucketManager>() : nullptr;
}

// Indexes start at 0: with four buckets 0 to 3 are found, while -1 and 4 give null. The sign is
// tested before the cast, since a negative int turned into size_t would become a huge number.
DanceBucket* GameAdaptiveContent::FindBucket(int index) const {
    const DanceBucketManager* const buckets = GetBuckets();
    const bool isThere = buckets && index >= 0 && size_t(index) < buckets->GetDanceBuckets().size();
    return isThere ? buckets->GetDanceBuckets()[size_t(index)].get() : nullptr;
}

void GameAdaptiveContent::Focus(DanceBucket& bucket) {
    FtueHelper* const helper = GetHelper();
    engine::Button* const button = bucket.Renderer() ? bucket.Renderer()->GetButton().Get() : nullptr;
    if (!helper || !button)
        return;
    // EnableDanceBuckets may have turned the button off, and a bucket that is not full has it off
    // too. It has to react here, because pressing it is what finishes the step.
    button->SetInteractable(true);
    helper->OverrideButton(*button, Bind<&Self::FinishState>(this));
    // Tells FinishWithoutTarget that there is something to press. After several calls it holds the
    // last button.
    m_buttonOverride = button;
    LightAll(&bucket.Renderer()->GetObject());
}

void GameAdaptiveContent::HighlightBuckets(int count) {
    if (!FindBucket(count))
        return;
    for (int i = 0; i < count; ++i)
        Focus(*FindBucket(i));
    // No button was turned off here, but Focus may have turned some on for buckets that are not
    // full. The flag makes CleanUpOnExit call EnableDanceBuckets(true), which sets each one back
    // to what its bucket allows.
    m_disabledBuckets = true;
}

void GameAdaptiveContent::FocusOnDanceActiveBucket() {
    const DanceBucketManager* const buckets = GetBuckets();
    // If no bucket is full, nothing is focused and the step goes on. FinishWithoutTarget, placed
    // after this action, then ends it.
    if (DanceBucket* const bucket = buckets ? buckets->FullBucket() : nullptr)
        Focus(*bucket);
}

void GameAdaptiveContent::FinishWithoutTarget() {
    if (!m_buttonOverride)
        FinishState();
}

void GameAdaptiveContent::FocusOnDanceBucket(int index) {
    DanceBucket* const bucket = FindBucket(index);
    if (!bucket)
        return SkipFtue(false);
    Focus(*bucket);
    m_disabledBuckets = true;
}

void GameAdaptiveContent::FocusOnDanceBucketWithArrow(int index) {
    constexpr float kFromUpperRight = 130;
    const DanceBucket* const bucket = FindBucket(index);
    FtueHelper* const helper = GetHelper();
    // A missing bucket only leaves out the arrow here; FocusOnDanceBucket below looks it up again
    // and skips the tutorial.
    if (helper && bucket && bucket->Renderer())
        helper->ShowPointingArrow(bucket->Renderer()->GetRect(), kFromUpperRight, true);
    FocusOnDanceBucket(index);
}

void GameAdaptiveContent::FinishStateOnDanceBucketFill(int bucketIndex) {
    AwaitBucket(bucketIndex, DanceBucket::BUCKET_FILLED_MESSAGE);
}

void GameAdaptiveContent::FinishStateOnDanceBucketUsed(int bucketIndex) {
    AwaitBucket(bucketIndex, DanceBucket::BUCKET_ACTIVATION_MESSAGE);
}

// Common part of waiting for a bucket to be filled or used. There is one m_expectedBucket for both
// messages, so a second call in the same step replaces the index of the first. For a bucket that
// does not exist nothing is subscribed.
void GameAdaptiveContent::AwaitBucket(int index, std::string_view message) {
    if (!FindBucket(index))
        return;
    m_expectedBucket = index;
    InstantMessageSystem::AddListener(message, Bind<&Self::BucketMessage>(this));
}

bool GameAdaptiveContent::BucketMessage(const InstantMessageSystem::Parameters* parameters) {
    const auto* const bucket = dynamic_cast<const DanceBucket::InstantMessageParameters*>(parameters);
    // Messages about other buckets are passed over: while 2 is expected, one for 1 changes nothing
    // and one for 2 finishes the step. A message whose parameters are not of the bucket type is
    // not compared and finishes it too.
    if (bucket && bucket->m_bucketIndex != m_expectedBucket)
        return true;
    // The listener stays until CleanUpOnExit, but no valid bucket index equals -1, so further
    // bucket messages are ignored until then.
    m_expectedBucket = -1;
    FinishState();
    return true;
}

// Only a full one may be pressed.
void GameAdaptiveContent::EnableDanceBuckets(bool enable) {
    if (const DanceBucketManager* const buckets = GetBuckets())
        for (const auto& bucket : buckets->GetDanceBuckets())
            if (bucket->Renderer() && bucket->Renderer()->GetButton())
                bucket->Renderer()->GetButton()->SetInteractable(enable && bucket->Full());
    // Once set, the flag survives a later call with true; only CleanUpOnExit clears it.
    m_disabledBuckets = m_disabledBuckets || !enable;
}

// ---- The bar of boosters

engine::Ref<OffBoardBoosterManager> GameAdaptiveContent::GetBoosterBar() const {
    return m_boardManager ? m_boardManager->GetBoosterManager() : nullptr;
}

engine::Ref<OffBoardBoosterButton> GameAdaptiveContent::FindBoosterButton(OffBoardBoosterType booster) const {
    const engine::Ref<OffBoardBoosterManager> bar = GetBoosterBar();
    return bar ? bar->GetBoosterButton(booster) : nullptr;
}

void GameAdaptiveContent::EnableBoosterButtons(bool enable) {
    if (const engine::Ref<OffBoardBoosterManager> bar = GetBoosterBar())
        for (const engine::Ref<OffBoardBoosterButton>& button : bar->GetButtons())
            button->GetButton()->SetEnabled(enable);
    // Notes that the bar was turned off at some point in the step, so that CleanUpOnExit knows to
    // turn it on again. Enabling it in between does not clear the note.
    m_disabledBar = m_disabledBar || !enable;
}

void GameAdaptiveContent::HideAllBoosterButtons() {
    if (const engine::Ref<OffBoardBoosterManager> bar = GetBoosterBar())
        for (const engine::Ref<OffBoardBoosterButton>& button : bar->GetButtons())
            button->GetObject().SetActive(false);
}

void GameAdaptiveContent::EnableBoosterButton(OffBoardBoosterType booster) {
    SetBoosterInteractable(booster, true);
}
void GameAdaptiveContent::DisableBoosterButton(OffBoardBoosterType booster) {
    SetBoosterInteractable(booster, false);
}
// Changes the interactable state of one button, while EnableBoosterButtons changes the enabled
// state of the whole bar. It leaves m_disabledBar alone, and a booster that the bar does not have
// is ignored.
void GameAdaptiveContent::SetBoosterInteractable(OffBoardBoosterType booster, bool interactable) {
    if (const engine::Ref<OffBoardBoosterButton> button = FindBoosterButton(booster))
        button->GetButton()->SetInteractable(interactable);
}

void GameAdaptiveContent::HideBoosterText(OffBoardBoosterType booster) {
    if (const engine::Ref<OffBoardBoosterButton> button = FindBoosterButton(booster))
        button->HideText();
}

void GameAdaptiveContent::MakeBoosterButtonCopy(OffBoardBoosterType booster) {
    const engine::Ref<OffBoardBoosterButton> button = FindBoosterButton(booster);
    // A missing button is passed on as null, which leaves the base class to deal with it.
    MakeCopyButtonTopCompletelyOverriding(button ? &button->GetObject() : nullptr);
}

// True turns the dimmer behind the bars on and false turns it off, which is why CleanUpOnExit
// passes false.
void GameAdaptiveContent::HideDimmerBehindBoosters(bool enable) {
    if (const engine::Ref<OffBoardBoosterManager> bar = GetBoosterBar())
        GeneralHelpers::Enable(bar->GetDimmerBehindBars().Get(), enable);
}

void GameAdaptiveContent::FinishStateOnDressBoosterFill() {
    DressBoosterButton::OnDressBoosterFilling.Add(Bind<&Self::FinishState>(this));
}
void GameAdaptiveContent::FinishStateOnDressBoosterFull() {
    DressBoosterButton::OnDressBoosterFull.Add(Bind<&Self::FinishState>(this));
}

// ---- Boosters before the first move

BoosterChoicePopup* GameAdaptiveContent::FindBoosterPopup() const {
    // Searches again on each call and keeps nothing. The popup it returns can be inactive, so
    // finding it does not mean the player sees it; WaitForProcessBetweenActions checks that
    // separately.
    return m_boardManager ? engine::FindComponentOfType<BoosterChoicePopup>(true) : nullptr;
}

// Switches the continue button and the choices together. The overriding actions call it with false
// and then enable the one button they want pressed, so the order of these two calls matters.
void GameAdaptiveContent::EnableBoosterChoices(BoosterChoicePopup& popup, bool enable) {
    if (popup.ContinueButton())
        popup.ContinueButton()->SetEnabled(enable);
    for (const engine::Ref<BoosterChoicePopupEntry>& choice : popup.GetBoosterChoices())
        if (choice)
            choice->GetComponent<engine::Button>()->SetEnabled(enable);
}

void GameAdaptiveContent::WaitForBoosterPopupToAppear() {
    // The popup has to exist already, even if it is still hidden. If there is none, waiting would
    // never end, so the tutorial is skipped.
    if (!FindBoosterPopup())
        return SkipFtue(false);
    m_waitForBoosterPopup = true;
}

void GameAdaptiveContent::OverrideBoosterButton(OffBoardBoosterType type) {
    BoosterChoicePopup* const popup = FindBoosterPopup();
    if (!popup)
        return SkipFtue(false);
    const auto& choices = popup->GetBoosterChoices();
    // Entries in the list can be empty, so each is tested before its type is read.
    const auto found =
        std::ranges::find_if(choices, [type](const auto& choice) { return choice && choice->BoosterType() == type; });
    if (found == choices.end())
        return SkipFtue(false);
    // Set before the buttons are turned off, so that CleanUpOnExit turns the choices and the
    // continue button on again.
    m_disabledBoosterButtons = true;
    EnableBoosterChoices(*popup, false);
    engine::Button& button = *(*found)->GetComponent<engine::Button>();
    button.SetEnabled(true);
    // Replaces the normal click, so a press runs BoosterPicked with this type instead of what the
    // entry would do by itself.
    ReplaceClickEvent(button, Bind<&Self::BoosterPicked>(this, type));
}

// The first one is a gift.
void GameAdaptiveContent::BoosterPicked(OffBoardBoosterType type) {
    // Without info for this type there is nothing to present, so the popup and the selection mark
    // are left out and only FinishState runs.
    if (const OffBoardBoosterInfo::BoosterInfo* const info = OffBoardBoosterInfo::Instance().GetInfo(type)) {
        SimplePopupCreator popup;
        popup.SetupPopupForType("<" + info->m_title + ">", "<" + info->m_description + ">", info->m_sprite,
                                SimplePopupCreator::PopupType::AmountUnderImage);
        // Neither a tap outside nor a close button dismisses the popup, which leaves its single
        // button, bound to GiftTaken.
        popup.TapOutsideCloses = popup.HasCloseButton = false;
        popup.AddButtons({{"<FREE>", true, Bind<&Self::GiftTaken>(this)}});
        popup.CreatePopup();
        // The entry's own click was replaced in OverrideBoosterButton, so the choice is marked as
        // selected by hand.
        if (BoosterChoicePopup* const choices = FindBoosterPopup())
            for (const engine::Ref<BoosterChoicePopupEntry>& choice : choices->GetBoosterChoices())
                if (choice && choice->BoosterType() == type)
                    choice->MarkSelected();
    }
    FinishState();
}

void GameAdaptiveContent::GiftTaken() {
    HideFingerPointer();
    FinishState();
}

void GameAdaptiveContent::OverrideBoosterContinueButton() {
    BoosterChoicePopup* const popup = FindBoosterPopup();
    if (!popup)
        return SkipFtue(false);
    if (!popup->ContinueButton())
        return;
    m_disabledBoosterButtons = true;
    EnableBoosterChoices(*popup, false);
    popup->ContinueButton()->SetEnabled(true);
    m_buttonOverride = popup->ContinueButton();
    // Adds to the click instead of replacing it, unlike OverrideBoosterButton, so the button's
    // existing listeners stay in place and the step finishes as well.
    m_buttonOverride->OnClick().Add(Bind<&Self::FinishState>(this));
    if (const engine::Ref<OffBoardBoosterManager> bar = GetBoosterBar())
        bar->EnableNoConsume(true);
}

} // namespace game
