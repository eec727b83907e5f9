// Step content for levels: lights pieces and buttons, shows the move to make, allows nothing else, and waits for it.
#pragma once
#include "framework/InstantMessageSystem.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "match3/rules/MatchHint.h"
#include "match3/rules/MatchInput.h"
#include "tutorials/FtueAdaptiveContent.h"

namespace game {

class BoardManager;
class BoardRenderer;
class BoosterChoicePopup;
class DanceBucket;
class DanceBucketManager;
class FtueScoringInterface;
class Match3Objective;
class OffBoardBoosterButton;
class OffBoardBoosterManager;
struct ObjectiveScoringResults;

class GameAdaptiveContent final : public FtueAdaptiveContent {
public:
    static void Describe(engine::Describer<GameAdaptiveContent>& type);

    void ShowMessage(std::string term) override;
    void ShowFemaleSpeechBubble(std::string text) override;

    // ---- Lights, until the step is over: GameHighlights.cpp
    // What the expected move matches, and with the flag what that opens; the second one also where the move begins.
    void HighlightEndTileAction(bool showAffectedTiles);
    void HighlightAllTileAction(bool showAffectedTiles);
    void HighlightBombAffectAreas();
    void HighlightColumn(int column);
    void HighlightRow(int row);
    void HighlightTileType(TileType type);
    void HighlightTiles(TileColour colour);
    void HighlightAllTiles();
    void HighlightObjectives();
    void HighlightObjective(bool showArrow);
    void HighlightMovesRemaining(bool showArrow);

    // ---- Pointers
    void ShowTileDimmer();
    void HideTileDimmer();
    void ShowCircleDimmerOnTile(std::string tileCoord); // "3,4"
    void ShowDragPointer();
    void ShowDoubleTap();
    void KeepInputBlockerForNextStep();

    // ---- The expected move. Any other one ends the tutorial.
    void SetHintCoordForSwap(); // the best one that the board knows
    void LimitMatch3Input(MatchInput::Match3InputLimit inputLimit);
    void WaitForSwap();
    void WaitForAnySwap();
    void WaitForDoubleTap();
    void WaitForDiagonal();
    void WaitForHint(MatchHint::HintType hintType); // until such a move is there
    void WaitForHintActionOrSkip();
    void WaitForOffBoardBooster();

    // ---- The level
    void WaitForBoard() { m_isAboutBoard = true; } // whenever something hides it, until the step ends
    void OverrideScoringInterface(engine::Ref<FtueScoringInterface> scoring);
    void FinishOnAllObjectivesComplete();
    void FinishOnDanceSequenceComplete();
    void FinishOnObjectiveCompleted();
    void SendPostMatch3Analytics();
    void HideRemainingMovesPanel();
    void EnableSettingsButton(bool enable);
    void ShowSettingsButton(bool enable);

    // ---- Dance steps
    void HighlightBuckets(int count);
    void FocusOnDanceActiveBucket();
    void FinishWithoutTarget(); // the player was quicker
    void FocusOnDanceBucket(int index);
    void FocusOnDanceBucketWithArrow(int index);
    void FinishStateOnDanceBucketFill(int bucketIndex);
    void FinishStateOnDanceBucketUsed(int bucketIndex);
    void EnableDanceBuckets(bool enable);

    // ---- The bar of boosters
    void EnableBoosterButtons(bool enable); // until the step is over
    void HideAllBoosterButtons();
    void EnableBoosterButton(OffBoardBoosterType booster);
    void DisableBoosterButton(OffBoardBoosterType booster);
    void HideBoosterText(OffBoardBoosterType booster);
    // A copy above the dimmer that only finishes the step.
    void MakeBoosterButtonCopy(OffBoardBoosterType booster);
    // Darkens everything but the bar, until the step is over.
    void HideDimmerBehindBoosters(bool enable);
    void FinishStateOnDressBoosterFill();
    void FinishStateOnDressBoosterFull();

    // ---- Boosters before the first move
    void WaitForBoosterPopupToAppear();
    void OverrideBoosterButton(OffBoardBoosterType type);
    void OverrideBoosterContinueButton();

protected:
    void Initialize() override;
    bool WaitForProcessBetweenActions() override;
    void RunOnEnterEvents() override;
    void CleanUpOnExit() override;

private:
    using Cells = std::vector<TileCoord>;

    void SetExpectedMove(TileCoord start, TileCoord end);
    void SwapMade(int x1, int y1, int x2, int y2);
    void WrongInput();
    void StopWaitingForMove();
    void HintFound(const std::vector<MatchHint::HintType>& kinds);
    void ObjectiveAcquired();
    void ShowResults(const ObjectiveScoringResults& results, bool success);

    DanceBucketManager* GetBuckets() const;
    DanceBucket* FindBucket(int index) const;
    void Focus(DanceBucket& bucket);
    void AwaitBucket(int index, std::string_view message);
    bool BucketMessage(const InstantMessageSystem::Parameters* parameters);

    engine::Ref<OffBoardBoosterManager> GetBoosterBar() const;
    engine::Ref<OffBoardBoosterButton> FindBoosterButton(OffBoardBoosterType booster) const;
    void SetBoosterInteractable(OffBoardBoosterType booster, bool interactable);
    BoosterChoicePopup* FindBoosterPopup() const;
    static void EnableBoosterChoices(BoosterChoicePopup& popup, bool enable);
    void BoosterPicked(OffBoardBoosterType type);
    void GiftTaken();

    // GameHighlights.cpp
    BoardRenderer* GetBoardRenderer() const;
    const Match3Objective* GetObjective() const;
    Variables GetVariables() const;
    void HighlightMove(bool withStart, bool showAffectedTiles);
    void AddMatch(Cells& cells, TileCoord cell) const;
    void AddAffected(Cells& cells) const;
    void HighlightCells(const Cells& cells, bool withUncover);
    void FrameCells(Cells& cells) const;
    template <class Test>
    Cells FindCells(Test&& test) const;

    engine::Vector2 m_startTile{-1, -1}; // of the expected move, if the level always begins with it
    engine::Vector2 m_endTile{-1, -1};
    engine::Ref<FtueScoringInterface> m_scoringInterface;

    engine::Ref<BoardManager> m_boardManager;
    TileCoord m_start{-1, -1}; // of the expected move
    TileCoord m_end{-1, -1};
    std::vector<MatchHint::HintType> m_hintTypesRequired;
    InputMoveType m_moveType = InputMoveType::Tap; // of the hint
    bool m_isAboutBoard = false;
    bool m_disabledBuckets = false;
    bool m_disabledBar = false;
    bool m_disabledBoosterButtons = false; // of the popup
    bool m_waitForBoosterPopup = false;
    int m_expectedBucket = -1;
};

} // namespace game
