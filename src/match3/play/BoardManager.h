// Drives a level: sets it up, turns the player's drags and taps into moves, resolves each move step by step while the view plays,
// and ends the level. It also announces everything that happens in a level.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "match3/play/LevelRecord.h"
#include "match3/rules/Board.h"
#include "match3/rules/MatchHint.h"
#include "match3/rules/MatchList.h"
#include "player/PurchaseResult.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace game {

class BoardGenerator;
class BoardView;
class LevelBuckets;
class LevelServices;
class LevelSounds;
class Match3MovesCounter;
class OffBoardBoosterManager;
class ScoringInterface;
class SuperQuibTime;
struct DressBoosterData;

class BoardManager final : public engine::Component {
public:
    static void Describe(engine::Describer<BoardManager>& type);
    BoardManager();
    ~BoardManager() override;
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

    enum class BoardStateType {
        Idle,
        Swapping,
        ComboSwapping,
        Vanishing,
        Falling,
        ForceScan,
        TileClicked,
        NextBoarding,
        Disabled,
        Shuffling,
        RestartBoarding,
        ForceScanAfterEvents,
        SuperQuibTimeDetonate,
        SuperQuibTimeWait,
        SuperQuibTimeAnimationWait,
        DetonateBoosterBombsAfterEvents,
        TickingThreats,
    };
    enum class ControlEnableReason { Manager, Editor, Booster };
    // Given to a listener that decides when the level goes on.
    using ShowResultsHandler = engine::Delegate<>;
    using DetonateBombsHandler = engine::Delegate<>;

    static constexpr std::string_view START_KEY = "Match3SceneStart";
    static constexpr std::string_view RESTART_KEY = "Restart_Match3_Level";

    // The level to play. Whoever loads the scene "Game" sets it first.
    static inline std::shared_ptr<BoardGenerator> Generator;

    static inline engine::Event<BoardManager&> OnMatch3Started; // once a scene, after the first set-up
    static inline engine::Event<> OnLevelStart;                 // after each set-up
    static inline engine::Event<> OnFirstMoveMade;
    static inline engine::Event<> OnMoveMade; // before the counter goes down
    static inline engine::Event<> OnDiagonalMoveMade;
    static inline engine::Event<const std::vector<MatchList::TemplateMatch>&> OnMatchesMade;
    static inline engine::Event<bool> OnBoardBecomesStable; // false: a move disturbs it
    static inline engine::Event<> OnNoMovesShuffle;
    static inline engine::Event<> OnOutOfMoves;
    static inline engine::Event<bool> OnExtraMovesShown;         // in a tournament
    static inline engine::Event<int, bool> OnExtraMovesAccepted; // amount, for an advert
    static inline engine::Event<ShowResultsHandler> OnShowResultsBegin;
    static inline engine::Event<bool> OnLevelEnd; // won
    static inline engine::Event<> OnLevelRestart;
    static inline engine::Event<DetonateBombsHandler> OnSuperQuibTimeReadyToDetonate;
    static inline engine::Event<int> OnSuperQuibTimeEnd; // stars
    static inline engine::Event<> OnOffBoardBoosterTriggered;

    BoardStateType GetBoardState() const { return m_boardState; }
    Board& GetBoard() { return m_board; }
    Tile* GetTile(int x, int y) const { return m_board.Tiles().SafeGet(x, y); } // none outside the board
    engine::Ref<Match3MovesCounter> GetMovesCounter() const { return m_movesCounter; }
    engine::Ref<ScoringInterface> GetScoringInterface() const { return m_match3ScoringInterface; }
    engine::Ref<BoardView> GetBoardView() const { return m_boardRenderer; }
    engine::Ref<LevelSounds> GetSounds() const { return m_sounds; }
    engine::Ref<LevelBuckets> GetBuckets() const { return m_bucketManager; }
    engine::Ref<OffBoardBoosterManager> GetBoosterManager(); // the bar of boosters
    // Where the booster that fires now flies from, and whether its flights are straight.
    engine::Ref<engine::RectTransform> GetBoosterOrigin() const { return m_boosterOrigin; }
    bool OrientsFliers() const { return m_orientFliers; }
    int GetMovesMade() const { return m_movesMade; }
    const MatchHint::HintScore& GetCurrentHint() const { return m_matchHint.GetCurrentHint(); }
    void EnableHints(bool enable) { m_matchHint.EnableHints(enable); }

    // Whether the player's fingers move tiles. The intro of a level switches them on when it ends.
    void EnableControls(bool enable, ControlEnableReason reason);
    bool AreControlsEnabled() const { return m_controlsEnabled; }
    void HandleBoardDrag(int x1, int y1, int x2, int y2);
    void HandleBoardClick(int x, int y);
    // Fires a booster. The index is the place of an ordered one in its abilities; its holder keeps it.
    void TriggerDressBooster(const DressBoosterData& booster, int bucketIndex, int& orderedIndex, engine::RectTransform* origin);
    // Uses a booster of the bar on a piece. It costs no move. False when nothing happens: a move is being played, or the piece
    // can't be harmed or has a tap of its own.
    bool TriggerOffBoardBooster(int x, int y, ComboOutcome outcome);
    void ConvertTileType(int x, int y, TileType type, TileColour colour);
    // For this level umbrellas fire two fish.
    void DoubleUmbrella();

    // The extra moves of the outfit arrive. Ends when they have.
    engine::Routine ShowInitialExtraMoves();
    // A gift of a tutorial: nothing happens unless one runs.
    void AddExtraFreeMoves(int moves);
    static inline engine::Query<bool> IsTutorialRunning;
    void HideRemainingMovesPanel();
    // The page of the results that an earlier round has left.
    void HideResults();
    // Cells have become walls or gaps, or no longer are.
    void BoardShapeChangedInEditor();

    void ForceBoardScan();
    void NextBoard();
    void RestartLevel();
    // Ends the level as lost and goes to the menu.
    void FailReturnToMenu();
    // Each true holds the flow back until a false: running out of moves, and the results.
    void PreventOutOfMoves(bool prevent);
    void PreventResultsFlow(bool prevent);
    // Moves were bought after running out, or after a win to go on for more stars.
    void RenewPaidMoves(PurchaseResult result);
    void PlayForStars(PurchaseResult result);
    // For tutorials: another mode takes over.
    void OverrideScoringInterface(ScoringInterface& scoring);

    // The seed of the next set-up instead of one by chance, to repeat a level.
    static inline std::optional<int> ReplaySeed;

private:
    void ChooseMode();
    bool SetupBoard();
    static void BeginRecord(int boardSeed);
    void LeaveUnplayable();
    void BeginAnew();
    bool IsSwapAllowed(int x1, int y1, int x2, int y2);
    bool IsDiagonalAllowed(int x1, int y1, int x2, int y2);
    bool IsPartOfBigPiece(int x, int y);

    bool CanGoOn() const;
    void BoardCycle();
    void NextStep();
    void ScanAfterMotion();
    void LetFall();
    void ForceScanBoard();
    void TriggerAndVanish(bool allBombs);
    void Vanish();
    void BoardBecomesStable();
    void EndMove();
    void ActOnThreats(TickThreatOutcome outcome);
    void WaitForMove();
    void BoardBecomesUnstable();
    void CheckForShuffle(BoardStateType whenMoveExists);
    bool DoShuffle();
    void ShowHints();
    bool OutOfMovesCheck();
    bool StartTileEvents();
    bool IsViewStill() const;
    void SpeedUp();
    void SetSpeedScale(float scale);
    void PlayCascadeAudio(bool multiMatch);

    bool AcceptsInput() const;
    void BeginMove(const LevelRecord::Action& move, BoardStateType state);
    void DetermineAutomatch() const;
    bool UseOnPiece(int x, int y, ComboOutcome outcome);
    bool ShuffleForPlayer();
    void DecreaseMoves();
    static void Record(const LevelRecord::Action& action);

    void AllObjectivesCompleted();
    void ObjectivesCompleteGoToResults();
    void ShowResults();
    static void IncrementSavedLevel();
    void AddMoves(PurchaseResult result, int adAmount, int paidAmount);
    bool OnRestartLevelMessage();

    bool OnBonusPhaseMessage();
    void WaitForBonusBombs();
    void DetonateBombs();
    void EndBonusPhase();

    engine::Ref<BoardView> m_boardRenderer; // none: a move resolves within a frame
    engine::Ref<LevelSounds> m_sounds;
    engine::Ref<SuperQuibTime> m_superQuibTime;
    engine::Ref<LevelBuckets> m_bucketManager;
    engine::Ref<Match3MovesCounter> m_movesCounter; // none: moves never run out
    engine::Ref<OffBoardBoosterManager> m_boosterManager;
    engine::Ref<ScoringInterface> m_campaignScoringInterface;
    engine::Ref<ScoringInterface> m_tournamentScoringInterface;

    Board m_board;
    MatchHint m_matchHint;
    std::unique_ptr<LevelServices> m_services;
    engine::Ref<engine::RectTransform> m_boosterOrigin;     // of the booster that was fired last
    bool m_orientFliers = false;                            // and how it flies
    engine::Ref<ScoringInterface> m_match3ScoringInterface; // of the mode being played
    BoardStateType m_boardState = BoardStateType::Idle;
    bool m_controlsEnabled = false;
    bool m_objectivesCompleted = false;
    bool m_resultsShown = false;
    bool m_inSuperQuibTime = false;
    bool m_playForStars = false;        // after a win the player bought moves to go on
    bool m_tickThreatsWhenIdle = false; // a move was made since the board last came to rest
    bool m_firstMoveMade = false;
    int m_movesMade = 0;
    int m_preventOutOfMoves = 0;
    int m_preventResultsFlow = 0;
    int m_cascadeAudioCounter = 0;
    float m_speedScale = 1;
    TileCoord m_movedByPlayer; // of the last swap: the cell it began on, and the other
    TileCoord m_swappedWithPlayer;
};

} // namespace game
