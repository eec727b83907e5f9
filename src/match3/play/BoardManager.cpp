// The state machine, the player's moves and the end of a level. LevelSetup.cpp begins it.
#include "match3/play/BoardManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Hash.h"
#include "engine/core/RectTransform.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardInput.h"
#include "match3/play/BoardView.h"
#include "match3/play/LevelStory.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "match3/play/ScoringInterface.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/LevelServices.h"
#include "match3/rules/MatchBombs.h"
#include "match3/rules/MatchBoosters.h"
#include "match3/rules/MatchCascade.h"
#include "match3/rules/MatchInput.h"
#include "match3/rules/SpreaderTiles.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/SceneController.h"

#include <algorithm>
#include <utility>

namespace game {

using enum BoardManager::BoardStateType;
using engine::Bind;

namespace {

// Bounds the loop in EachFrame, so a very long cascade is spread over several frames instead of
// holding up one.
constexpr int kMostCyclesPerFrame = 1000; // without a view
constexpr int kMostShuffles = 100;        // then a board has no order with a move

constexpr uint32_t kMatchSound = engine::HashName("ui_BRX_match3_match");
constexpr uint32_t kMultiMatchSound = engine::HashName("ui_BRX_match3_multi");
constexpr uint32_t kShuffleSound = engine::HashName("ui_BRX_match3_powerup_shuffle");
constexpr uint32_t kCascadeSounds[] = {
    engine::HashName("ui_BRX_match3_match_1"), engine::HashName("ui_BRX_match3_match_2"),
    engine::HashName("ui_BRX_match3_match_3"), engine::HashName("ui_BRX_match3_match_4"),
    engine::HashName("ui_BRX_match3_match_5"), engine::HashName("ui_BRX_match3_match_6"),
    engine::HashName("ui_BRX_match3_match_7"), engine::HashName("ui_BRX_match3_match_8"),
};

} // namespace

// With a view there is one cycle per frame, because motion has to be seen. Without one nothing
// ever moves, so a whole cascade is normally settled within the frame.
void BoardManager::EachFrame() {
    SpreaderTiles::Update(m_board, engine::Clock::GetDeltaTime());
    if (m_boardRenderer)
        return BoardCycle();
    for (int i = 0; i < kMostCyclesPerFrame && CanGoOn(); ++i)
        BoardCycle();
}

// Whether another cycle would do something before the frame is over.
bool BoardManager::CanGoOn() const {
    // Waiting for the bonus is worth another cycle only once the bonus has finished; until then
    // the loop would spin without effect.
    if (m_boardState == SuperQuibTimeWait)
        return m_superQuibTime && m_superQuibTime->IsFinished();
    return m_boardState != Idle && m_boardState != Disabled && m_boardState != SuperQuibTimeAnimationWait;
}

void BoardManager::BoardCycle() {
    if (m_boardState == Idle)
        return ShowHints();
    // ForceScan and TileClicked act at once, even while tiles move. The states left to the default
    // wait until the view is still.
    switch (m_boardState) {
    case Disabled:
    case TickingThreats:
    case SuperQuibTimeAnimationWait:
        return;
    case ForceScan:
        return ForceScanBoard();
    case TileClicked:
        return TriggerAndVanish(false);
    case SuperQuibTimeWait:
        return WaitForBonusBombs();
    default:
        if (IsViewStill())
            NextStep();
    }
}

// The states that begin once everything stands still.
void BoardManager::NextStep() {
    switch (m_boardState) {
    case Swapping:
    case Falling:
        return ScanAfterMotion();
    // The two pieces have arrived by now. The cells remembered by HandleBoardDrag tell the combo
    // check which pair was swapped.
    case ComboSwapping:
        MatchCascade::PreCycle(m_board);
        MatchCascade::ScanForMatches(m_board);
        MatchCascade::BombComboCheck(m_board, m_movedByPlayer.X, m_movedByPlayer.Y, m_swappedWithPlayer.X, m_swappedWithPlayer.Y);
        return TriggerAndVanish(false);
    case Vanishing:
        return LetFall();
    case NextBoarding:
    case RestartBoarding:
        return BeginAnew();
    // Ends what DoShuffle began: the stencils it enabled go off, and the board passes through the
    // stable step again, which looks for threats and moves anew.
    case Shuffling:
        if (m_boardRenderer)
            m_boardRenderer->EnableVoidStencils(false);
        return BoardBecomesStable();
    // This state only waits for the view. The scan itself runs in the next cycle.
    case ForceScanAfterEvents:
        m_boardState = ForceScan;
        return;
    case SuperQuibTimeDetonate:
        MatchCascade::PreCycle(m_board);
        MatchList::PlayerSwappedMatchList = false;
        return TriggerAndVanish(true);
    case DetonateBoosterBombsAfterEvents:
        MatchCascade::PreCycle(m_board);
        MatchBoosters::DetonateBoosterBombs(m_board);
        return Vanish();
    default:
        return;
    }
}

void BoardManager::ScanAfterMotion() {
    const bool isSwap = m_boardState == Swapping;
    MatchCascade::PreCycle(m_board);
    // True only for the matches of the swap itself. It is cleared once they have been triggered,
    // so what falls afterwards does not count as the player's match.
    MatchList::PlayerSwappedMatchList = isSwap;
    const auto& matches = MatchCascade::ScanForMatches(m_board);
    // Adds 0 after a swap and 1 after a fall: the swap is handled at 0, the first fall at 1, the
    // second at 2. EndMove sets it back to 0.
    MatchList::CascadeCount += !isSwap;
    if (!matches.empty()) {
        SpeedUp();
        PlayCascadeAudio(matches.size() > 1);
        OnMatchesMade.Raise(matches);
    }
    // NoMatchActions is asked only when the scan found nothing.
    if (!matches.empty() || MatchCascade::NoMatchActions(m_board)) {
        TriggerAndVanish(m_inSuperQuibTime);
        MatchList::PlayerSwappedMatchList = false;
        return;
    }
    // In the bonus phase a board without matches is not finished yet: bombs that are left go off
    // first, and only when none does may the board become stable.
    if (m_inSuperQuibTime) {
        PlayCascadeAudio(false);
        if (MatchCascade::TriggerMatchedBombs(m_board, true)) {
            SpeedUp();
            return Vanish();
        }
    }
    BoardBecomesStable();
}

// One half of the cascade loop: Vanishing leads here, Falling leads to ScanAfterMotion, and a
// match there leads back to Vanishing. When nothing fell, ForceScan takes a last look before the
// board may rest.
void BoardManager::LetFall() {
    const bool anyFell = MatchCascade::ProcessFalls(m_board, m_movesMade, m_inSuperQuibTime);
    StartTileEvents();
    m_boardState = anyFell ? Falling : ForceScan;
}

// The way out of a cascade. Each step is run and its result kept before the three are tested
// together, because a single || expression would skip later steps as soon as one succeeded. Any
// result sends the board round through Vanishing and LetFall again; only a scan with none lets it
// come to rest.
void BoardManager::ForceScanBoard() {
    MatchCascade::PreCycle(m_board);
    const bool anyMatch = !MatchCascade::ScanForMatches(m_board).empty();
    const bool anyBomb = MatchCascade::TriggerMatchedBombs(m_board, m_inSuperQuibTime);
    MatchCascade::VanishMatches(m_board);
    const bool anyEvent = StartTileEvents();
    if (anyMatch || anyBomb || anyEvent)
        m_boardState = Vanishing;
    else
        BoardBecomesStable();
}

void BoardManager::TriggerAndVanish(bool allBombs) {
    MatchCascade::TriggerMatchedBombs(m_board, allBombs);
    Vanish();
}
// Sets the state last, so the next cycle waits for the view to finish showing the vanishing before
// LetFall moves anything.
void BoardManager::Vanish() {
    MatchCascade::VanishMatches(m_board);
    StartTileEvents();
    m_boardState = Vanishing;
}

// Every cascade ends here, but this need not be the end of activity: EndMove may start new motion
// because of threats, and in the bonus phase the board goes back to waiting until the bonus has
// finished. The end of that phase leaves early, without announcing a stable board.
void BoardManager::BoardBecomesStable() {
    BoardProperties::ColourDistribution.EndTurn();
    m_board.ClearTileFlags(StatusBits(TileStatuses::MovedByPlayer, TileStatuses::SwappedWithPlayer));
    if (!m_inSuperQuibTime)
        EndMove();
    else if (m_superQuibTime && m_superQuibTime->IsFinished())
        return EndBonusPhase();
    else
        m_boardState = SuperQuibTimeWait;
    OnBoardBecomesStable.Raise(true);
}

void BoardManager::EndMove() {
    SetSpeedScale(1);
    m_cascadeAudioCounter = 0;
    MatchList::CascadeCount = 0;
    // Taking the flag and clearing it makes threats count a move once. If a threat sets the board
    // moving again, this function runs a second time for the same move and passes false.
    const bool moveWasMade = std::exchange(m_tickThreatsWhenIdle, false);
    if (m_objectivesCompleted) {
        m_boardState = Idle;
        return ObjectivesCompleteGoToResults();
    }
    // While threats are handled the state is not Idle, so input is refused. Idle is set before
    // acting on the outcome because the branches there may replace it.
    m_boardState = TickingThreats;
    const TickThreatOutcome outcome = MatchCascade::TickThreats(m_board, moveWasMade);
    m_boardState = Idle;
    ActOnThreats(outcome);
}

// Only Nothing hands the board to the player or ends the level for lack of moves. The other
// outcomes choose a state that leads back to BoardBecomesStable, where threats are asked again.
void BoardManager::ActOnThreats(TickThreatOutcome outcome) {
    switch (outcome) {
    case TickThreatOutcome::SpreaderSpread:
        StartTileEvents();
        // The spreading may have taken the last possible move, so the board is checked at once. If
        // a move is left, the scan follows when the view is still.
        CheckForShuffle(ForceScanAfterEvents);
        return;
    case TickThreatOutcome::RescanRequired:
        StartTileEvents();
        m_boardState = ForceScanAfterEvents;
        return;
    case TickThreatOutcome::GameOver: // the blast has emptied cells
    case TickThreatOutcome::VanishTestRequired:
        StartTileEvents();
        m_boardState = Vanishing;
        return;
    // The bomb goes off like a tapped one: TileClicked triggers it in the next cycle without
    // waiting for motion to end.
    case TickThreatOutcome::BombTriggered:
        BoardBecomesUnstable();
        StartTileEvents();
        m_boardState = TileClicked;
        return;
    case TickThreatOutcome::Nothing:
        if (!OutOfMovesCheck())
            WaitForMove();
        return;
    }
}

// Hints begin first, since the check may replace Idle with Shuffling or Disabled.
void BoardManager::WaitForMove() {
    m_matchHint.Begin();
    CheckForShuffle(Idle);
}

void BoardManager::BoardBecomesUnstable() {
    if (m_boardRenderer)
        m_boardRenderer->AbortHints();
    m_matchHint.Idle();
    OnBoardBecomesStable.Raise(false);
}

void BoardManager::ShowHints() {
    if (m_controlsEnabled && m_matchHint.HintCycle(m_board))
        StartTileEvents();
}

// whenMoveExists is the state for a board that can be played. Otherwise the board is shuffled, and
// if no shuffle helps, the level fails.
void BoardManager::CheckForShuffle(BoardStateType whenMoveExists) {
    if (MatchRules::AnyMoveAvailable(m_board)) {
        m_boardState = whenMoveExists;
        return;
    }
    OnNoMovesShuffle.Raise();
    if (DoShuffle()) {
        StartTileEvents();
        return;
    }
    m_boardState = Disabled; // before the call, which may restart the level at once
    m_match3ScoringInterface->LevelFailure(Bind<&BoardManager::FailReturnToMenu>(this), Bind<&BoardManager::RestartLevel>(this));
}

// On some boards hardly any order has a move, on others none. What is refused leaves no trace, for no record tells of it.
bool BoardManager::DoShuffle() {
    const SeededRandom chance = BoardProperties::Randomiser;
    // Counts from 1 and tests after a failed try, so exactly kMostShuffles orders are tried before
    // giving up.
    for (int tries = 1; !MatchRules::ShuffleBoard(m_board); ++tries)
        if (tries == kMostShuffles) {
            BoardProperties::Randomiser = chance;
            return false;
        }
    LevelServices::Get().PlaySound(kShuffleSound);
    m_boardState = Shuffling;
    if (m_boardRenderer)
        m_boardRenderer->EnableVoidStencils(true);
    return true;
}

// Without a view this is false, so events alone never keep ForceScanBoard going round.
bool BoardManager::StartTileEvents() {
    return m_boardRenderer && m_boardRenderer->StartEvents();
}
bool BoardManager::IsViewStill() const {
    return !m_boardRenderer || !m_boardRenderer->AnyMovingTiles();
}

// The limit is tested before multiplying, so the scale can end above it: with a limit of 2 and an
// increase of 1.5 it goes 1, 1.5, 2.25 and then stays.
void BoardManager::SpeedUp() {
    if (m_speedScale < BoardProperties::BoardLifeParameters.m_cascadeSpeedLimit)
        SetSpeedScale(m_speedScale * BoardProperties::BoardLifeParameters.m_cascadeSpeedIncrease);
}
void BoardManager::SetSpeedScale(float scale) {
    m_speedScale = scale;
    if (m_boardRenderer)
        m_boardRenderer->SetSpeedScale(scale);
}

void BoardManager::PlayCascadeAudio(bool multiMatch) {
    // The sounds climb with each step and then stay on the last: counter 0 gives the first, 7 the
    // eighth, and 12 is cut to 7. EndMove starts the climb again.
    LevelServices::Get().PlaySound(
        kCascadeSounds[std::min<size_t>(size_t(m_cascadeAudioCounter++), std::size(kCascadeSounds) - 1)]);
    if (multiMatch)
        LevelServices::Get().PlaySound(kMultiMatchSound);
}

// Moves

void BoardManager::EnableControls(bool enable, ControlEnableReason reason) {
    // Asking twice for the same setting must not add the handlers twice.
    if (enable != m_controlsEnabled) {
        const engine::Delegate<int, int> click = Bind<&BoardManager::HandleBoardClick>(this);
        const engine::Delegate<int, int, int, int> drag = Bind<&BoardManager::HandleBoardDrag>(this);
        enable ? BoardInput::OnScaledClick.Add(click) : BoardInput::OnScaledClick.Remove(click);
        // The editor takes over taps only, so dragging pieces still plays while it is on.
        if (reason != ControlEnableReason::Editor)
            enable ? BoardInput::OnScaledEndDrag.Add(drag) : BoardInput::OnScaledEndDrag.Remove(drag);
        if (!enable)
            m_matchHint.Idle();
        else if (m_boardState == Idle)
            m_matchHint.Begin();
    }
    m_controlsEnabled = enable;
}

void BoardManager::HandleBoardDrag(int x1, int y1, int x2, int y2) {
    if (!AcceptsInput())
        return;
    if (MatchInput::CancelTapSelectedTiles(m_board))
        StartTileEvents();
    const LevelRecord::Action move{.x = x1, .y = y1, .move = MatchRules::GetMoveType(x1, y1, x2, y2)};
    if (x1 == x2 || y1 == y2) {
        const SwapType type = MatchInput::SwapTiles(m_board, x1, y1, x2, y2);
        if (type != SwapType::None) {
            // Kept for ComboSwapping, which needs both cells after the pieces have arrived.
            m_movedByPlayer = {x1, y1};
            m_swappedWithPlayer = {x2, y2};
            BeginMove(move, type == SwapType::BombCombo ? ComboSwapping : Swapping);
        }
    } else if (MatchInput::DiagonalCheck(m_board, x1, y1, x2, y2) && MatchInput::DiagonalTiles(m_board, x1, y1, x2, y2)) {
        // A diagonal move has no swap to wait for, so it goes straight to triggering.
        OnDiagonalMoveMade.Raise();
        BeginMove(move, TileClicked);
        LevelServices::Get().PlaySound(kMatchSound);
    }
    StartTileEvents(); // a refused swap shows too
}

void BoardManager::HandleBoardClick(int x, int y) {
    if (!AcceptsInput())
        return;
    MatchCascade::PreCycle(m_board);
    const ClickTileResult result = MatchInput::ClickTile(m_board, x, y);
    if (result == ClickTileResult::Nothing)
        return;
    const LevelRecord::Action tap{.x = x, .y = y};
    // A tap that only causes tile events is recorded but costs no move and leaves the board Idle.
    if (result == ClickTileResult::TileEvents)
        Record(tap);
    else
        BeginMove(tap, TileClicked);
    StartTileEvents();
}

bool BoardManager::AcceptsInput() const {
    return m_boardState == Idle && IsViewStill();
}

// The order matters. DetermineAutomatch must see the number of moves before this one, which
// DecreaseMoves then raises. The new state is set before DecreaseMoves calls its listeners, so
// they find the board busy and not Idle.
void BoardManager::BeginMove(const LevelRecord::Action& move, BoardStateType state) {
    Record(move);
    DetermineAutomatch();
    BoardBecomesUnstable();
    m_boardState = state;
    DecreaseMoves();
}

void BoardManager::DecreaseMoves() {
    // The exchange makes the first-move steps run once for as long as the flag stays set.
    if (!std::exchange(m_firstMoveMade, true)) {
        m_match3ScoringInterface->FirstMoveMade();
        BoardProperties::PlayingGame = true;
        OnFirstMoveMade.Raise();
    }
    OnMoveMade.Raise();
    if (m_movesCounter)
        m_movesCounter->DecreaseMoves(true);
    // EndMove picks this up when the cascade is over. Boosters do not come through here, so they
    // neither cost a move nor count as one for the threats.
    m_tickThreatsWhenIdle = true;
    ++m_movesMade;
}

void BoardManager::DetermineAutomatch() const {
    // Compares the moves made with the whole allowance: 25 moves in the set and 3 extra give 28.
    MatchCascade::DetermineAutomatch(m_movesMade, Generator->ObjectiveSet->GetNoofMoves() + Generator->Bonus.ExtraMoves);
}

void BoardManager::TriggerDressBooster(const DressBoosterData& booster, int bucketIndex, int& orderedIndex,
                                       engine::RectTransform* origin) {
    Record({.kind = LevelRecord::ActionKind::DressBooster, .number = bucketIndex});
    m_boosterOrigin = origin;
    m_orientFliers = booster.m_orientFliers;
    const bool anyBombs = MatchBoosters::ProcessBooster(m_board, booster, orderedIndex);
    DetermineAutomatch();
    BoardBecomesUnstable();
    StartTileEvents();
    // Once the bonus has begun there is no scan or detonation from here. The stable step decides
    // at once whether to go on waiting or to end the phase.
    if (SuperQuibTime::HasBegun()) {
        m_boardState = SuperQuibTimeWait;
        BoardBecomesStable();
    } else {
        m_boardState = anyBombs ? DetonateBoosterBombsAfterEvents : ForceScanAfterEvents;
    }
}

bool BoardManager::TriggerOffBoardBooster(int x, int y, ComboOutcome outcome) {
    // AcceptsInput must come first, because UseOnPiece already changes the board. Only a booster
    // that was really used is recorded.
    if (!AcceptsInput() || !UseOnPiece(x, y, outcome))
        return false;
    Record({.kind = LevelRecord::ActionKind::OffBoardBooster, .x = x, .y = y, .number = int(outcome)});
    DetermineAutomatch();
    BoardBecomesUnstable();
    StartTileEvents();
    OnOffBoardBoosterTriggered.Raise();
    return true;
}

bool BoardManager::UseOnPiece(int x, int y, ComboOutcome outcome) {
    const Tile* const tile = GetTile(x, y);
    // These pieces refuse every booster, the shuffle included, although it does not act on the
    // chosen piece alone.
    if (!tile || !tile->Properties() || tile->HasProperty(TileProperty::UnaffectedByBomb) || tile->TapWillDoSomething())
        return false;
    if (outcome == ComboOutcome::BoardShuffle)
        return ShuffleForPlayer();
    MatchInput::CancelTapSelectedTiles(m_board);
    MatchCascade::PreCycle(m_board);
    MatchBombs::TriggerOffboardBooster(m_board, outcome, x, y);
    m_boardState = TileClicked;
    return true;
}

bool BoardManager::ShuffleForPlayer() {
    // The selection is cancelled only after a successful shuffle, so a refused one leaves it as it
    // was.
    if (!DoShuffle())
        return false;
    MatchInput::CancelTapSelectedTiles(m_board);
    return true;
}

engine::Ref<OffBoardBoosterManager> BoardManager::GetBoosterManager() {
    if (!m_boosterManager)
        m_boosterManager = engine::FindComponentOfType<OffBoardBoosterManager>(true);
    return m_boosterManager;
}

void BoardManager::ConvertTileType(int x, int y, TileType type, TileColour colour) {
    Tile* const tile = GetTile(x, y);
    if (!tile || !tile->Properties())
        return;
    m_board.ImmediateConvert(*tile, type, colour);
    Record({.kind = LevelRecord::ActionKind::Convert, .x = x, .y = y, .type = type, .colour = colour});
}

void BoardManager::DoubleUmbrella() {
    BoardProperties::FishCount = 2;
    Record({.kind = LevelRecord::ActionKind::DoubleUmbrella});
}

void BoardManager::Record(const LevelRecord::Action& action) {
    // Actions are appended in the order in which they happen, so each place that changes the board
    // must record at the right moment.
    BoardGenerator::RecordCode += LevelRecord::Write(action);
}

engine::Routine BoardManager::ShowInitialExtraMoves() {
    if (m_movesCounter && Generator && Generator->Bonus.ExtraMoves > 0)
        co_yield m_movesCounter->SetExtraMoves(Generator->Bonus.ExtraMoves);
}

void BoardManager::AddExtraFreeMoves(int moves) {
    if (!IsTutorialRunning())
        return;
    if (m_movesCounter)
        m_movesCounter->RenewPaidMoves(moves);
    WaitForMove();
}

void BoardManager::HideResults() {
    if (m_match3ScoringInterface)
        m_match3ScoringInterface->HideResults();
}

void BoardManager::HideRemainingMovesPanel() {
    if (m_movesCounter)
        GeneralHelpers::Enable(m_movesCounter->GetRootObject().Get(), false);
}

void BoardManager::BoardShapeChangedInEditor() {
    if (m_boardRenderer)
        m_boardRenderer->BoardShapeChanged();
}

void BoardManager::ForceBoardScan() {
    // Only a resting board may be sent to scan; in any other state this would cut off the step in
    // progress.
    if (m_boardState == Idle)
        m_boardState = ForceScan;
}
void BoardManager::NextBoard() {
    m_boardState = NextBoarding;
}

// The end of the level

void BoardManager::OverrideScoringInterface(ScoringInterface& scoring) {
    // The old interface is unsubscribed first, or its completion would still end this level. Only
    // a pointer is kept, so the new one must live as long as it is used here.
    const engine::Delegate<> completed = Bind<&BoardManager::AllObjectivesCompleted>(this);
    if (m_match3ScoringInterface)
        m_match3ScoringInterface->AllObjectivesCompleted.Remove(completed);
    m_match3ScoringInterface = &scoring;
    scoring.AllObjectivesCompleted.Add(completed);
}

void BoardManager::AllObjectivesCompleted() {
    m_objectivesCompleted = true;
    // During a cascade only the flag is set, and EndMove goes to the results when the board has
    // settled. A board that is Idle or Disabled has no such step ahead, so it goes there now.
    if (m_preventResultsFlow <= 0 && (m_boardState == Idle || m_boardState == Disabled))
        ObjectivesCompleteGoToResults();
}

void BoardManager::PreventResultsFlow(bool prevent) {
    // A count and not a flag, because several callers may hold the results back. With two holders
    // it goes 2, 1, 0, and only the last release lets a completed level continue.
    m_preventResultsFlow += prevent ? 1 : -1;
    if (!prevent && m_preventResultsFlow == 0 && m_objectivesCompleted)
        AllObjectivesCompleted();
}
void BoardManager::PreventOutOfMoves(bool prevent) {
    m_preventOutOfMoves += prevent ? 1 : -1;
}

void BoardManager::ObjectivesCompleteGoToResults() {
    // The board stops even when the results are held back. The last release finds it Disabled,
    // which AllObjectivesCompleted accepts, and so comes here again.
    m_boardState = Disabled;
    if (m_preventResultsFlow > 0 || m_resultsShown)
        return;
    // A listener receives ShowResults as a delegate and takes over the duty to call it; without
    // one the results appear at once.
    if (OnShowResultsBegin.HasListeners())
        OnShowResultsBegin.Raise(Bind<&BoardManager::ShowResults>(this));
    else
        ShowResults();
}

// Whoever was asked may answer late, when the level has begun anew.
void BoardManager::ShowResults() {
    if (!m_objectivesCompleted || std::exchange(m_resultsShown, true))
        return;
    // Playing on for stars reaches the results a second time, and the level must not be counted
    // twice.
    if (!m_playForStars && LevelStory::Current)
        IncrementSavedLevel();
    if (BoardProperties::Match3Mode != TransactionEnvironment::Tournament && m_superQuibTime)
        m_superQuibTime->CalculateSuperQuibTimeCounts(*this);
    m_match3ScoringInterface->ShowResults(Bind<&BoardManager::PlayForStars>(this));
    OnLevelEnd.Raise(true);
}

// The next play makes a new level. Those past the end of the story are counted.
void BoardManager::IncrementSavedLevel() {
    Generator->SetupValid = false;
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile || !LevelStory::Current->EndOfDiary())
        return;
    const std::string chapter = LevelStory::Current->LatestDayID().ChapterID;
    // The count belongs to one chapter. The first such level of a new chapter resets it to 0 and
    // then makes it 1.
    if (profile->PaddingLevelsChapter != chapter) {
        profile->PaddingLevelsChapter = chapter;
        profile->PaddingLevelsPlayed = 0;
    }
    ++profile->PaddingLevelsPlayed;
    PlayerManager::SavePlayerProfile();
}

bool BoardManager::OutOfMovesCheck() {
    if (m_preventOutOfMoves > 0 || !m_movesCounter || !m_movesCounter->IsOutOfMoves())
        return false;
    BoardProperties::PlayingGame = false;
    OnOutOfMoves.Raise();
    // Set before the offer is shown, because its callbacks choose the next state. When no offer
    // can be shown the level fails right away.
    m_boardState = Disabled;
    if (m_match3ScoringInterface->ShowExtraMoves(Bind<&BoardManager::RenewPaidMoves>(this),
                                                 Bind<&BoardManager::FailReturnToMenu>(this),
                                                 Bind<&BoardManager::RestartLevel>(this)))
        OnExtraMovesShown.Raise(m_match3ScoringInterface->IsTournament());
    else
        FailReturnToMenu();
    return true;
}

void BoardManager::RenewPaidMoves(PurchaseResult result) {
    const IExtraMovesInfo* const info = m_match3ScoringInterface->GetExtraMovesInfo();
    // A cancelled purchase changes nothing, so the board stays as the offer left it.
    if (info && result != PurchaseResult::Cancelled)
        AddMoves(result, info->GetAdMovesAmount(), info->GetPaidMovesAmount());
}

void BoardManager::PlayForStars(PurchaseResult result) {
    const IExtraMovesInfo* const info = m_match3ScoringInterface->GetExtraMovesInfo();
    if (!info || result == PurchaseResult::Cancelled)
        return;
    // With these flags cleared, the level can be completed and show its results once more.
    // m_playForStars remembers that this is the second round.
    m_objectivesCompleted = m_resultsShown = m_inSuperQuibTime = false;
    m_playForStars = true;
    BoardProperties::ScoreMultiplier = 2;
    AddMoves(result, info->GetSoCloseAdMovesAmount(), info->GetSoClosePaidMovesAmount());
}

void BoardManager::AddMoves(PurchaseResult result, int adAmount, int paidAmount) {
    const bool isForAdvert = result == PurchaseResult::WatchedAd;
    // Every result other than WatchedAd gets the paid amount; callers have already sorted out
    // Cancelled.
    const int amount = isForAdvert ? adAmount : paidAmount;
    OnExtraMovesAccepted.Raise(amount, isForAdvert);
    Record({.kind = LevelRecord::ActionKind::MoreMoves, .number = int(result)});
    if (m_movesCounter)
        m_movesCounter->RenewPaidMoves(amount);
    BoardProperties::PlayingGame = true;
    WaitForMove(); // the board may have none: it came to rest without being asked for one
}

void BoardManager::FailReturnToMenu() {
    m_boardState = Disabled;
    OnLevelEnd.Raise(false);
    m_match3ScoringInterface->FailReturnToMenu();
    if (SceneController* const scenes = SceneController::Instance())
        scenes->LoadScene("Menu");
    InstantMessageSystem::SendMessage(LevelStory::MATCH3_FAILED);
}

void BoardManager::RestartLevel() {
    OnLevelEnd.Raise(false);
    OnLevelRestart.Raise();
    // Only asks for the restart. BeginAnew runs in a later cycle, once the view is still.
    m_boardState = RestartBoarding;
}
bool BoardManager::OnRestartLevelMessage() {
    RestartLevel();
    return true;
}

// The bonus phase

bool BoardManager::OnBonusPhaseMessage() {
    if (!m_superQuibTime)
        return false;
    m_inSuperQuibTime = true;
    // Set before the bonus begins, so the board is already waiting if the bonus finishes at once.
    m_boardState = SuperQuibTimeWait;
    m_superQuibTime->BeginSuperQuibTime(*this);
    return true;
}

void BoardManager::WaitForBonusBombs() {
    if (!m_superQuibTime || !m_superQuibTime->IsFinished())
        return;
    if (!OnSuperQuibTimeReadyToDetonate.HasListeners())
        return DetonateBombs();
    m_boardState = SuperQuibTimeAnimationWait; // before the call, which may detonate at once
    OnSuperQuibTimeReadyToDetonate.Raise(Bind<&BoardManager::DetonateBombs>(this));
}
void BoardManager::DetonateBombs() {
    // A listener may answer late or twice. Outside the two waiting states the call is ignored, so
    // it cannot disturb a detonation under way or a level begun anew.
    if (m_boardState == SuperQuibTimeWait || m_boardState == SuperQuibTimeAnimationWait)
        m_boardState = SuperQuibTimeDetonate;
}

void BoardManager::EndBonusPhase() {
    // Disabled comes before the message and the event, so whoever reacts to them finds a board
    // that has stopped.
    m_boardState = Disabled;
    InstantMessageSystem::SendMessage(SuperQuibTime::SUPERQUIBTIME_ENDED_MESSAGE);
    SetSpeedScale(1);
    OnSuperQuibTimeEnd.Raise(m_match3ScoringInterface->GetFilledStars());
}

} // namespace game
