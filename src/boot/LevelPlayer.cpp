/*
 * Plays a match-3 level by pushing pointer input, so that the game reacts as it would to a finger.
 * Play looks at the whole situation anew in each round: first the popup with helpers, then whether
 * the board takes input, then a pause for a lesson, then a button or a move. FindPlaceToTap and
 * FindMove decide what to touch, and Touch turns a move into a press, a drag and a release.
 * Waiting is bounded, and a level that stands still ends in an exception.
 */
#include "boot/LevelPlayer.h"

#include "dance/DanceBucketRenderer.h"
#include "engine/canvas/InputScript.h"
#include "engine/core/Clock.h"
#include "engine/display/InputQueue.h"
#include "engine/display/Screen.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardInput.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/MoveChoice.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "match3/rules/MatchInput.h"
#include "match3/rules/MatchRules.h"
#include "match3/rules/SeededRandom.h"
#include "match3/view/BoardLayout.h"
#include "tournaments/level/TournamentObjectiveSet.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "ui/PopupManager.h"

#include <fmt/format.h>
#include <stdexcept>

namespace game {

using engine::Clock;
using engine::PointerInput;
using engine::Vector2;

namespace {

constexpr double kPatience = 30; // seconds for a level to begin, and for a move to come to rest
constexpr int kDragFrames = 6;
constexpr double kLook = 2; // seconds

const FtueHelper* GetLesson() {
    const FtueManager* const tutorials = FtueManager::Instance();
    return tutorials ? tutorials->GetHelper() : nullptr;
}

// Whoever is taught reads, and looks before each move. Empty without a lesson.
std::string DescribeLesson(const BoardManager& level) {
    const FtueHelper* const lesson = GetLesson();
    const std::string step = lesson ? FtueManager::Instance()->GetCurrentTutorialBinding() : "";
    // The text serves only for comparison: "STEP 3 true" becomes "STEP 4 true" after a move, which
    // counts as something new to look at.
    return step.empty() ? step : fmt::format("{} {} {}", step, level.GetMovesMade(), lesson->IsShowingMessage());
}

bool IsBoosterWaiting(BoardManager& level) {
    const engine::Ref<OffBoardBoosterManager> boosters = level.GetBoosterManager();
    return boosters && boosters->IsChoosingTarget();
}

// What a lesson or a full dance step wants to be pressed.
const engine::Button* FindWantedButton(const FtueHelper* lesson) {
    // The button of the lesson goes before those of the dance, as the lesson may wait for it
    // alone.
    if (const auto* const copy =
            lesson && lesson->GetButtonRoot() ? lesson->GetButtonRoot()->GetComponentInChildren<engine::Button>() : nullptr)
        return copy;
    for (engine::Component* const each : engine::FindComponentsOfType(engine::TypeOf<DanceBucketRenderer>()))
        if (const auto button = static_cast<DanceBucketRenderer*>(each)->GetButton(); button && button->CanBeUsed())
            return button.Get();
    return nullptr;
}

// In pixels.
Vector2 GetMiddle(const engine::RectTransform& rect) {
    return Vector2(rect.TransformPoint(engine::Vector3(rect.GetRect().Centre(), 0)));
}

// Helpers are chosen before the first move: what a lesson wants, otherwise none.
std::optional<Vector2> FindChoiceOfHelpers() {
    const auto* const choice = engine::FindComponentOfType<BoosterChoicePopup>();
    if (!choice)
        return {};
    const FtueHelper* const lesson = GetLesson();
    if (const engine::RectTransform* const wanted = lesson ? lesson->GetAwaitedPlace() : nullptr)
        return GetMiddle(*wanted);
    const engine::Ref<engine::Button> start = choice->ContinueButton();
    // While the button cannot be pressed yet there is no place, and the caller tries again in a
    // later frame.
    return start && start->IsActiveAndEnabled() && start->CanBeUsed() ? std::optional(GetMiddle(start->GetRect())) : std::nullopt;
}

// In pixels; none when the next touch is one of the board.
std::optional<Vector2> FindPlaceToTap(BoardManager& level) {
    // A booster that looks for its target needs a cell, so buttons and lessons are passed over
    // here and FindMove chooses where to tap.
    if (IsBoosterWaiting(level))
        return {};
    const FtueHelper* const lesson = GetLesson();
    if (lesson && lesson->IsAskingForTap())
        return engine::Screen::GetSize() * 0.5f;
    const engine::Button* const button = FindWantedButton(lesson);
    return button ? std::optional(GetMiddle(button->GetRect())) : std::nullopt;
}

// The middle of a cell, in pixels.
Vector2 FindCell(int x, int y) {
    return BoardLayout::ToScreen(*BoardLayout::BoardTransform, {float(x) + 0.5f, float(y) + 0.5f});
}

// A tutorial allows one move alone, or none while it prepares.
bool IsLimited() {
    return MatchInput::m_inputLimit == MatchInput::Match3InputLimit::SwapOnly;
}

// Equal ends mean that no move is set, so there is nothing to do yet. Otherwise the two cells are
// turned into a start and a direction, the form that Touch expects.
std::optional<LevelRecord::Action> GetAllowedMove() {
    const TileCoord from = MatchInput::m_startCoordinate, to = MatchInput::m_endCoordinate;
    if (from == to)
        return {};
    return LevelRecord::Action{.x = from.X, .y = from.Y, .move = MatchRules::GetMoveType(from.X, from.Y, to.X, to.Y)};
}

// In cups there is nothing to reach: points are given for some colours.
std::optional<LevelRecord::Action> ChooseGoodMove(BoardManager& level, SeededRandom& random) {
    if (auto* const objectives = engine::FindComponentOfType<Match3ObjectiveSet>())
        return ChooseMove(level, *objectives, random);
    const auto* const cup = dynamic_cast<const TournamentObjectiveSet*>(BoardManager::Generator->ObjectiveSet.get());
    return ChooseMove(level, cup ? cup->GetDressBoosters() : std::vector<TileColour>(), random);
}

// The limit of a lesson counts for swaps alone. With a booster waiting, a good move is looked up
// only for its cell, and its kind becomes a tap, so that Touch does not drag away from it.
std::optional<LevelRecord::Action> FindMove(BoardManager& level, SeededRandom& random) {
    const bool isForBooster = IsBoosterWaiting(level);
    std::optional<LevelRecord::Action> move = !isForBooster && IsLimited() ? GetAllowedMove() : ChooseGoodMove(level, random);
    if (move && isForBooster)
        move->move = InputMoveType::Tap;
    return move;
}

// A popup ends it too: the script answers.
bool HasEnded(BoardManager* level) {
    // The test for null must come first. A popup does not count as the end while a booster waits
    // for its target.
    return !level || level->GetBoardState() == BoardManager::BoardStateType::Disabled ||
           (!IsBoosterWaiting(*level) && PopupManager::GetActivePopup());
}

// Spreads the drag over frames, so that the board sees the finger travel: with 6 steps, frame 3
// lies halfway between the two cells. For a tap both ends are the same and the finger rests. The
// release follows the last movement in the same frame, and one more frame passes before the caller
// goes on.
engine::Routine Touch(LevelRecord::Action action) {
    const Vector2 from = FindCell(action.x, action.y);
    Vector2 to = from;
    if (action.move != InputMoveType::Tap) {
        const TileCoord cell = MatchRules::GetX2Y2(action.x, action.y, action.move);
        to = FindCell(cell.X, cell.Y);
    }
    engine::InputQueue::Push(PointerInput{PointerInput::Kind::Pressed, 0, from});
    for (int frame = 1; frame <= kDragFrames; ++frame) {
        co_yield engine::NextFrame();
        engine::InputQueue::Push(PointerInput{PointerInput::Kind::Moved, 0, engine::Lerp(from, to, float(frame) / kDragFrames)});
    }
    engine::InputQueue::Push(PointerInput{PointerInput::Kind::Released, 0, to});
    co_yield engine::NextFrame();
}

} // namespace

// An idle board is not enough: something must also listen for the end of a drag, and no popup may
// be open. Play lets a waiting booster through separately, since this may be false then.
bool LevelPlayer::IsLevelWaiting() {
    const auto* const level = engine::FindComponentOfType<BoardManager>();
    return level && level->GetBoardState() == BoardManager::BoardStateType::Idle && BoardInput::OnScaledEndDrag.HasListeners() &&
           !PopupManager::GetActivePopup();
}

engine::Routine LevelPlayer::Play() {
    // A fixed seed gives the choice of moves the same random numbers in each run of the script.
    SeededRandom random(1);
    bool hasBegun = false;
    std::string seen;
    // The clock starts anew only where something was achieved, at the end of the loop. Rounds that
    // merely wait, look or choose helpers use up the same 30 seconds.
    for (double waitingSince = Clock::GetGameTime(); Clock::GetGameTime() - waitingSince < kPatience;) {
        auto* const level = engine::FindComponentOfType<BoardManager>();
        // Before the first touch a missing or disabled board means that the level is still to
        // come; afterwards the same state means that it is over.
        if (hasBegun && HasEnded(level))
            co_return;
        if (const std::optional<Vector2> helpers = FindChoiceOfHelpers()) {
            co_yield engine::InputScript::Tap(*helpers);
            continue;
        }
        if (!level || !(IsBoosterWaiting(*level) || IsLevelWaiting())) {
            co_yield engine::NextFrame();
            continue;
        }
        // One pause for each change of the lesson. The round then starts over, because the level
        // and the lesson may have changed in the meantime.
        if (std::string lesson = DescribeLesson(*level); !lesson.empty() && lesson != seen) {
            seen = std::move(lesson);
            co_yield engine::Seconds(kLook);
            continue;
        }
        const std::optional<Vector2> place = FindPlaceToTap(*level);
        const std::optional<LevelRecord::Action> move = place ? std::nullopt : FindMove(*level, random);
        if (!place && !move) {
            co_yield engine::NextFrame();
            continue;
        }
        hasBegun = true;
        const int movesMade = level->GetMovesMade();
        // The level can disappear while the touch runs, so it is held by a reference that is
        // tested before the moves are read again.
        const engine::Ref<BoardManager> played(level);
        co_yield place ? engine::InputScript::Tap(*place) : Touch(*move);
        // A tap counts as progress at once, a move only if the count of moves rose or the board is
        // gone. If swaps are refused and the count stays at 4, patience runs out and the script
        // fails.
        if (place || !played || played->GetMovesMade() != movesMade)
            waitingSince = Clock::GetGameTime();
    }
    throw std::runtime_error("the level does not go on");
}

// Makes a single attempt without asking whether the board is ready; IsLevelWaiting tells a caller
// that. The frame count as seed lets a later attempt choose differently.
engine::Routine LevelPlayer::Move() {
    SeededRandom random{int32_t(Clock::GetFrameCount())}; // who has missed tries another one
    auto* const level = engine::FindComponentOfType<BoardManager>();
    if (const std::optional<LevelRecord::Action> move = level ? FindMove(*level, random) : std::nullopt)
        co_yield Touch(*move);
}

void RegisterLevelPlayer() {
    engine::InputScript::AddStep("level", &LevelPlayer::Play);
}

} // namespace game
