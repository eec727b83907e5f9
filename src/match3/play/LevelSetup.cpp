// How the level driver brings a level up, and what it leaves behind.
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/RectTransform.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/BoardSetup.h"
#include "match3/play/BoardInput.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/LevelStory.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/Match3ResultsStars.h"
#include "match3/play/ScoringInterface.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/LevelServices.h"
#include "match3/rules/MatchInput.h"
#include "match3/rules/SpreaderTiles.h"
#include "services/SceneController.h"

#include <limits>

namespace game {

using engine::Bind;

namespace {

// Lets the rules reach those who show the level.
class DriverServices final : public LevelServices {
public:
    // Keeps only a reference to the driver, which in turn owns this object; WhenDestroyed takes it
    // out of LevelServices before both are gone.
    explicit DriverServices(const BoardManager& level) : m_level(level) {}

    int EvaluateAutoMatch(float progress) override {
        return DynamicDifficulty::Instance ? DynamicDifficulty::Instance->EvaluateAutoMatch(progress) : 0;
    }
    void PlaySound(uint32_t id) override {
        // Sounds and view may be absent, as when a level is played without being shown. What the
        // rules ask for is then dropped, and play goes on.
        if (const auto sounds = m_level.GetSounds())
            sounds->PlayOnceThisFrame(id);
    }
    void FlyBooster(const DressBoosterAbility& ability, Tile& tile) override {
        if (const auto view = m_level.GetBoardView())
            view->FlyBooster(ability, tile, m_level.GetBoosterOrigin().Get(), m_level.OrientsFliers());
    }
    void ShowBubble(const Board& board, Tile& spreader) override {
        if (const auto view = m_level.GetBoardView())
            view->ShowBubble(board, spreader);
    }

private:
    const BoardManager& m_level;
};

} // namespace

void BoardManager::Describe(engine::Describer<BoardManager>& type) {
    type.Base<Component>()
        .StartsLast() // whoever listens to the beginning of a level is ready by then
        .Field<&BoardManager::m_matchHint>("m_matchHint")
        .Field<&BoardManager::m_boardRenderer>("m_boardRenderer")
        .Field<&BoardManager::m_sounds>("m_sounds")
        .Field<&BoardManager::m_superQuibTime>("m_superQuibTime")
        .Field<&BoardManager::m_bucketManager>("m_bucketManager")
        .Field<&BoardManager::m_movesCounter>("m_movesCounter")
        .Field<&BoardManager::m_campaignScoringInterface>("m_campaignScoringInterface")
        .Field<&BoardManager::m_tournamentScoringInterface>("m_tournamentScoringInterface")
        .Action("FailReturnToMenu", &BoardManager::FailReturnToMenu);
}
BoardManager::BoardManager() = default;
BoardManager::~BoardManager() = default;

void BoardManager::WhenStarted() {
    InstantMessageSystem::SendMessage(START_KEY);
    InstantMessageSystem::AddListener(SuperQuibTime::SUPERQUIBTIME_START_MESSAGE, Bind<&BoardManager::OnBonusPhaseMessage>(this));
    InstantMessageSystem::AddListener(RESTART_KEY, Bind<&BoardManager::OnRestartLevelMessage>(this));
    BoardProperties::BoardPanelWidth = BoardProperties::BoardPanelHeight = 9;
    BoardProperties::DiagonalFallsRequireHorizontalSpace = BoardProperties::AllowDiagonalMatches = false;
    BoardProperties::BoardLifeParameters = *engine::Asset<BoardLifeParameters>("BoardLifeParameters");
    // BoardInput keeps these checks in statics, so they belong to one driver at a time and stay
    // bound to it until WhenDestroyed clears them.
    BoardInput::PotentialSwapCheck = Bind<&BoardManager::IsSwapAllowed>(this);
    BoardInput::PotentialDiagonalCheck = Bind<&BoardManager::IsDiagonalAllowed>(this);
    BoardInput::LinkedTileCheck = Bind<&BoardManager::IsPartOfBigPiece>(this);
    // Set before the first SetupBoard, so that the rules find the services as soon as there is a
    // board.
    m_services = std::make_unique<DriverServices>(*this);
    LevelServices::Set(m_services.get());
    BoardGeneratorData::Load();
    // The setup has to be complete before ChooseMode reads the objectives. SetupBoard completes it
    // again, because BeginAnew gets there without passing through here.
    if (!Generator || !Generator->CompleteSetup(Generator->Bonus))
        return LeaveUnplayable();
    ChooseMode();
    if (m_boardRenderer)
        m_boardRenderer->Initialise();
    // OnMatch3Started is raised for the first attempt only, and after OnLevelStart, which
    // SetupBoard raises for every attempt.
    if (SetupBoard())
        OnMatch3Started.Raise(*this);
    else
        LeaveUnplayable();
}

void BoardManager::ChooseMode() {
    // The type of the objectives decides the mode: whatever is not an ObjectiveSet is played as a
    // tournament.
    const auto* const objectives = dynamic_cast<const ObjectiveSet*>(Generator->ObjectiveSet.get());
    const bool isTournament = !objectives;
    const DiaryLevelInfo* const diaryLevel = Generator->DiaryLevel();
    // Any level but the next one in the story counts as a replay: with 41 completed, level 42 is
    // played as Match3 and level 17 as ReplayMatch3. Without a diary level or a story it is no
    // replay, and a tournament goes before both.
    const bool isReplay =
        diaryLevel && LevelStory::Current && diaryLevel->DisplayedLevelNumber != LevelStory::Current->CompletedLevels() + 1;
    BoardProperties::Match3Mode = isTournament ? TransactionEnvironment::Tournament
                                  : isReplay   ? TransactionEnvironment::ReplayMatch3
                                               : TransactionEnvironment::Match3;
    BoardProperties::ShowFloatyScores = objectives && !objectives->StarScoreValues.empty();
    // Both scoring interfaces may be in the scene; the one of the other mode has its objects
    // disabled before the right one is handed on.
    const auto other = isTournament ? m_campaignScoringInterface : m_tournamentScoringInterface;
    if (other)
        other->DisableObjects();
    if (const auto scoring = isTournament ? m_tournamentScoringInterface : m_campaignScoringInterface)
        OverrideScoringInterface(*scoring);
}

// Also for another attempt and for the next level. False when there is nothing to play.
bool BoardManager::SetupBoard() {
    if (!m_match3ScoringInterface || !Generator->CompleteSetup(Generator->Bonus))
        return false;
    // A given ReplaySeed repeats a board; otherwise each attempt draws a new one, so beginning
    // again does not bring the same board back.
    const int boardSeed = ReplaySeed ? *ReplaySeed : engine::RandomRange(0, std::numeric_limits<int>::max());
    BeginRecord(boardSeed);
    // These properties are static and would carry over from the attempt before, so they are reset
    // before StartLevel fills the board.
    BoardProperties::PlayingGame = BoardProperties::BonusColourIncreasesTileValue = false;
    BoardProperties::FishCount = BoardProperties::ScoreMultiplier = 1;
    if (m_superQuibTime)
        m_superQuibTime->BreakOff();
    MatchList::Reset();
    // The driver's own state is reset only once there is a board. On false both callers go to
    // LeaveUnplayable, which disables the level.
    if (!BoardSetup::StartLevel(m_board, *Generator, boardSeed))
        return false;

    m_boardState = BoardStateType::Idle;
    m_objectivesCompleted = m_resultsShown = m_inSuperQuibTime = m_playForStars = m_tickThreatsWhenIdle = m_firstMoveMade = false;
    m_movesMade = m_cascadeAudioCounter = 0;
    SetSpeedScale(1);
    if (m_boardRenderer)
        m_boardRenderer->SetupFromBoard(m_board);
    if (m_movesCounter) {
        // The counter is cleared before it gets the moves of the current objectives, which may be
        // those of another level after BeginAnew.
        m_movesCounter->Reset();
        m_movesCounter->SetInitialMoves(Generator->ObjectiveSet->GetNoofMoves());
    }
    EnableControls(false, ControlEnableReason::Manager); // the intro's end gives them back, also when the level begins anew
    m_match3ScoringInterface->Initialise(*this);
    // Looked up only while none is known; what is found stays for later attempts.
    if (!m_bucketManager)
        m_bucketManager = engine::FindComponentOfType<LevelBuckets>(true);
    if (m_bucketManager)
        m_bucketManager->Initialise();
    Match3ResultsStars::ClearCompletedObjectives();
    HideResults();
    m_matchHint.Begin();
    // Raised last, so that listeners find board, moves, scoring and buckets already set up.
    OnLevelStart.Raise();
    return true;
}

// Gathers what is needed to repeat the attempt. It runs after CompleteSetup, as it reads the
// generator's recipe, and before StartLevel, so that the code is known even when the board can't
// be made.
void BoardManager::BeginRecord(int boardSeed) {
    LevelRecord record;
    record.pool = Generator->RecipePool()->m_name;
    record.recipeSeed = Generator->Recipe()->m_randSeed;
    record.boardSeed = boardSeed;
    record.bonusTileColour = BoardProperties::BonusTileColour;
    record.bonusTileMaxCounter = BoardProperties::BonusTileMaxCounter;
    record.dressBooster = BoardProperties::DressBoosterName;
    // Without a DynamicDifficulty the handicap keeps its default of 0.
    if (DynamicDifficulty::Instance)
        record.handicap = DynamicDifficulty::Instance->GetHandicap();
    record.bestColour = DynamicDifficulty::BestColour;
    record.wornColour = DynamicDifficulty::WornColour;
    record.extraMoves = Generator->Bonus.ExtraMoves;
    BoardGenerator::RecordCode = record.WriteHead();
    // A repeated seed is not logged again, but RecordCode is set in either case.
    if (!ReplaySeed)
        engine::Log("Level " + BoardGenerator::RecordCode + record.WriteOutfit());
}

void BoardManager::BeginAnew() {
    m_board.ResetBoard();
    // Must be asked before SetupBoard, which sets the state to Idle. In NextBoarding the generator
    // moves on to its next level; in any other state the same level is set up once more.
    if (m_boardState == BoardStateType::NextBoarding)
        Generator->NextLevel();
    if (!SetupBoard())
        LeaveUnplayable();
}

// Nothing was spent yet.
void BoardManager::LeaveUnplayable() {
    engine::LogError("This level can't be played");
    // Disabled is what HeadlessLevel::IsOver takes for the end, so the level is over even where no
    // SceneController can load the menu.
    m_boardState = BoardStateType::Disabled;
    if (SceneController* const scenes = SceneController::Instance())
        scenes->LoadScene("Menu");
    InstantMessageSystem::SendMessage(LevelStory::MATCH3_FAILED);
}

// Undoes what WhenStarted put into shared places. Listeners, input checks and services all point
// to this driver, and a call after its end would reach a destroyed object.
void BoardManager::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(SuperQuibTime::SUPERQUIBTIME_START_MESSAGE,
                                         Bind<&BoardManager::OnBonusPhaseMessage>(this));
    InstantMessageSystem::RemoveListener(RESTART_KEY, Bind<&BoardManager::OnRestartLevelMessage>(this));
    BoardInput::PotentialSwapCheck = BoardInput::PotentialDiagonalCheck = nullptr;
    BoardInput::LinkedTileCheck = nullptr;
    BoardProperties::PlayingGame = false;
    EnableControls(false, ControlEnableReason::Manager);
    LevelServices::Set(nullptr);
    SpreaderTiles::Shutdown();
    m_board.ResetBoard(); // those who show its tiles may live a little longer
}

// This and the next two answer the checks of BoardInput, which passes only cells; the driver adds
// its own board.
bool BoardManager::IsSwapAllowed(int x1, int y1, int x2, int y2) {
    return MatchInput::SwapCheck(m_board, x1, y1, x2, y2);
}
bool BoardManager::IsDiagonalAllowed(int x1, int y1, int x2, int y2) {
    return MatchInput::DiagonalCheck(m_board, x1, y1, x2, y2);
}
bool BoardManager::IsPartOfBigPiece(int x, int y) {
    const Tile* const tile = GetTile(x, y);
    // A cell without a tile counts as no part of a big piece.
    return tile && tile->LinkedTile();
}

} // namespace game
