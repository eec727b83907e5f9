/*
 * Turns events of the board, the boosters and the bonus phase into progress on objectives and
 * score. Initialise subscribes to these static events, and SetupObjectives builds the list they
 * are counted against. Each piece goes to the first objective that accepts it, and completion
 * climbs from objective to star objective to the whole set. The rendered count takes the same
 * path, but is driven by calls from the view and ends with CompleteTickAppears. The two counts
 * have separate values and flags, so the level can be won while the display is still catching up.
 */
#include "match3/play/Match3ObjectiveSet.h"

#include "engine/core/Hash.h"
#include "engine/core/RectTransform.h"
#include "framework/GeneralHelpers.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/ObjectiveSet.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/rules/Board.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/LevelServices.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

constexpr uint32_t kFinalObjectiveSound = engine::HashName("ui_BRX_match3_finalObjectiveComplete");

// Completes those whose objectives have all reached that state. True when all of them are complete.
bool CompleteStarObjectives(std::vector<Match3StarObjective>& starObjectives, bool Match3StarObjective::*completed,
                            bool Match3Objective::*reached) {
    // A completed group stays completed. A group without objectives counts as complete too, since
    // all_of is true for an empty range. The member pointers let the board's flags and the
    // rendered flags share this code.
    for (Match3StarObjective& each : starObjectives)
        each.*completed = each.*completed || std::ranges::all_of(each.Objectives, reached);
    return std::ranges::all_of(starObjectives, completed);
}

} // namespace

Match3Objective::Match3Objective(const game::ObjectiveType& type, int targetCount, int index) :
    ObjectiveType(&type), TargetCount(targetCount), Index(index) {
    // An objective that counts down starts with everything still to do, and the others start at
    // zero.
    if (CountsDown())
        m_boardValue = m_renderValue = targetCount;
}

bool Match3Objective::CountsDown() const {
    return ObjectiveType->m_collectionType == ObjectiveCollectionType::TrackAndDestroyAll;
}
// With a target of 10 and a board value of 3, counting up leaves 7 to do, while counting down
// leaves 3.
int Match3Objective::GetLeftToDo() const {
    return CountsDown() ? m_boardValue : TargetCount - m_boardValue;
}
int Match3Objective::GetShownLeftToDo() const {
    return CountsDown() ? m_renderValue : TargetCount - m_renderValue;
}

// Clamping keeps large pieces from overshooting: at 9 of 10, a piece worth 3 gives 10, and a
// countdown at 1 gives 0. Spawned pieces raise a countdown, which has no upper limit and may pass
// its target.
int Match3Objective::Count(int value, const CountedPiece& piece) const {
    if (!CountsDown())
        return std::min(TargetCount, value + piece.m_value);
    return std::max(0, value + (piece.m_spawned ? piece.m_value : -piece.m_value));
}

bool Match3Objective::TileEvent(const CountedPiece& piece) {
    // Returning false lets the set offer the piece to the next objective. One that has nothing
    // left refuses everything, so a later spawn cannot open it again.
    if (GetLeftToDo() == 0 || !ObjectiveType->IsSuitable(piece))
        return false;
    m_boardValue = Count(m_boardValue, piece);
    if (GetLeftToDo() == 0) {
        // The flag is set before the event, so listeners already find the objective completed.
        Completed = true;
        ObjectiveCompleted.Raise(this);
    }
    return true;
}

int Match3Objective::TileRendererEvent(const CountedPiece& piece) {
    if (GetShownLeftToDo() == 0 || !ObjectiveType->IsSuitable(piece))
        return 0;
    m_renderValue = Count(m_renderValue, piece);
    // A spawned piece worth 2 returns -2 on a countdown, as there is now more to do. Zero is kept
    // for pieces that were not counted.
    return CountsDown() && piece.m_spawned ? -piece.m_value : piece.m_value;
}

void Match3ObjectiveSet::Describe(engine::Describer<Match3ObjectiveSet>& type) {
    type.Base<Component>()
        .Field<&Match3ObjectiveSet::m_rootObject>("m_rootObject")
        .Field<&Match3ObjectiveSet::m_scoreBar>("m_scoreBar")
        .Field<&Match3ObjectiveSet::m_coinSource>("m_coinSource");
}
void Match3ObjectiveSet::WhenDestroyed() {
    // The events are static and outlive this component, so its listeners must go before it does.
    if (m_initialised)
        Listen(false);
}

void Match3ObjectiveSet::Initialise() {
    Show(true);
    // Initialise may run again for another level. Subscribing a second time could count each event
    // twice, so the flag set by Listen guards it.
    if (!m_initialised)
        Listen(true);
    m_totalScore = m_totalRenderedScore = 0;
    RenderedScoreChanged.Raise(0);
}

// One list serves for adding and removing, so that a listener joined here is also the one taken
// off.
void Match3ObjectiveSet::Listen(bool on) {
    const auto join = [on](auto& event, auto listener) { on ? event.Add(listener) : event.Remove(listener); };
    join(Tile::TileRemoved, Bind<&Match3ObjectiveSet::TileRemoved>(this));
    join(Board::OnSpawn, Bind<&Match3ObjectiveSet::TileSpawned>(this));
    join(Tile::FloatyScored, Bind<&Match3ObjectiveSet::FloatyScored>(this));
    join(SuperQuibTime::ExtraMovesScore, Bind<&Match3ObjectiveSet::ExtraMovesScored>(this));
    join(OffBoardBoosterManager::OnBoosterTriggered, Bind<&Match3ObjectiveSet::BoosterTriggered>(this));
    m_initialised = on;
}

void Match3ObjectiveSet::Show(bool on) {
    GeneralHelpers::Enable(m_rootObject.Get(), on);
    GeneralHelpers::Enable(m_scoreBar.Get(), on && GetTotalStars() > 0);
}
void Match3ObjectiveSet::ShowStarImages(bool on) {
    m_showsStarImages = on;
    ObjectivesChanged.Raise();
}

void Match3ObjectiveSet::SetupObjectives(const ObjectiveSet& objectives) {
    BoardGeneratorData::Load();
    // The objectives keep plain pointers to types found in this asset, so it has to be held for as
    // long as they exist.
    m_objectiveTypes = BoardGeneratorData::ObjectiveTypes;
    BoardProperties::BoosterObjectiveTargets.clear();
    BoardProperties::FallbackBoosterTargets = m_objectiveTypes->m_fallbackTargets;
    // This ends the life of all earlier objectives. Pointers from GetObjective or a ShownCount
    // must not be used afterwards, and ObjectivesChanged tells the view once the new list is
    // ready.
    m_starObjectives.clear();
    for (const ObjectiveSet::StarObjective& source : objectives.StarObjectives) {
        Match3StarObjective& starObjective = m_starObjectives.emplace_back();
        starObjective.NoofStars = source.m_noofStars;
        for (const ObjectiveSet::Objective& each : source.m_objectives)
            if (const ObjectiveType* const type = m_objectiveTypes->FindObjectiveType(each.m_objectiveType)) {
                // Each objective enters its type once, so a type wanted twice is listed twice.
                // TileEvent takes out one entry per completed objective.
                BoardProperties::BoosterObjectiveTargets.push_back(*type);
                // The size is read before the element is added, so indices start at 0. An unknown
                // type is skipped and leaves no gap.
                starObjective.Objectives.emplace_back(*type, each.m_count, int(starObjective.Objectives.size()));
            }
    }
    m_levelIDForScoring = objectives.LevelIDForScoring;
    m_starScoreValues = objectives.StarScoreValues;
    GeneralHelpers::Enable(m_scoreBar.Get(), GetTotalStars() > 0);
    ObjectivesChanged.Raise();
}

int Match3ObjectiveSet::GetFilledStars(int scoreToCome) const {
    const int score = m_totalScore + scoreToCome;
    // With thresholds 100, 200 and 300, a score of 180 fills one star, and 30 still to come make
    // it two.
    return int(std::ranges::count_if(m_starScoreValues, [score](int threshold) { return score >= threshold; }));
}
Match3Objective* Match3ObjectiveSet::GetObjective() {
    return m_starObjectives.empty() || m_starObjectives[0].Objectives.empty() ? nullptr : &m_starObjectives[0].Objectives[0];
}
const Match3Objective* Match3ObjectiveSet::GetObjectiveThatLacksMost() const {
    const Match3Objective* most = nullptr;
    for (const Match3StarObjective& group : m_starObjectives)
        for (const Match3Objective& objective : group.Objectives)
            if (!objective.Completed && (!most || objective.GetLeftToDo() > most->GetLeftToDo()))
                most = &objective;
    return most;
}
bool Match3ObjectiveSet::IsStarObjectiveComplete(int index) const {
    // A negative index becomes a huge size_t and fails the range check, so it gives false like one
    // past the end.
    return size_t(index) < m_starObjectives.size() && m_starObjectives[size_t(index)].Completed;
}
int Match3ObjectiveSet::GetNoofStarsInStarObjective(int index) const {
    return size_t(index) < m_starObjectives.size() ? m_starObjectives[size_t(index)].NoofStars : 0;
}

void Match3ObjectiveSet::TileRemoved(const Tile& tile, bool scoring) {
    // Once the bonus phase has begun, removed tiles no longer advance objectives. Their points
    // still arrive through FloatyScored.
    if (scoring && !SuperQuibTime::HasBegun())
        TileEvent(CountedPiece::Of(tile, false), &tile);
}
void Match3ObjectiveSet::TileSpawned(Tile& tile, const TileSpawningInfo& info) {
    if (info.m_scoring)
        TileEvent(CountedPiece::Of(tile, true), &tile);
}
void Match3ObjectiveSet::FloatyScored(const Tile&, int amount) {
    // Only the real score rises here. The shown one follows when the view calls AddRenderedScore,
    // whereas ExtraMovesScored raises both together.
    m_totalScore += amount;
}
void Match3ObjectiveSet::ExtraMovesScored(int amount) {
    m_totalScore += amount;
    AddRenderedScore(amount);
}
void Match3ObjectiveSet::AddRenderedScore(int amount) {
    m_totalRenderedScore += amount;
    RenderedScoreChanged.Raise(m_totalRenderedScore);
}
void Match3ObjectiveSet::BoosterTriggered(OffBoardBoosterType type) {
    TileEvent({.m_boosterType = int(type)}, nullptr);
}

// A piece counts for the first objective that still wants it.
void Match3ObjectiveSet::TileEvent(const CountedPiece& piece, const Tile* tile) {
    for (Match3StarObjective& starObjective : m_starObjectives)
        for (Match3Objective& objective : starObjective.Objectives) {
            if (objective.Completed || !objective.TileEvent(piece))
                continue;
            if (tile)
                OnTileCountsForObjective.Raise(*tile);
            // The piece is used up. Only an objective that it has just completed needs the steps
            // below.
            if (!objective.Completed)
                return;
            auto& targets = BoardProperties::BoosterObjectiveTargets;
            // Boosters should no longer aim at what is done. Just one entry goes, so another open
            // objective of the same type keeps its own.
            if (const auto met = std::ranges::find(targets, objective.ObjectiveType->m_idString, &ObjectiveType::m_idString);
                met != targets.end())
                targets.erase(met);
            if (CompleteStarObjectives(m_starObjectives, &Match3StarObjective::Completed, &Match3Objective::Completed))
                AllObjectivesCompleted.Raise();
            return;
        }
}

Match3ObjectiveSet::ShownCount Match3ObjectiveSet::TileRendererEvent(const CountedPiece& piece) {
    for (Match3StarObjective& starObjective : m_starObjectives)
        for (Match3Objective& objective : starObjective.Objectives)
            if (const int amount = objective.RendererCompleted ? 0 : objective.TileRendererEvent(piece)) {
                OnObjectiveAcquired.Raise();
                return {&objective, amount};
            }
    return {};
}

void Match3ObjectiveSet::CompleteTickAppears(Match3Objective& objective) {
    // Reaching zero in the rendered count does not set this flag; the view does so by this call.
    // The last call completes the groups, plays the final sound and raises the event for all.
    objective.RendererCompleted = true;
    Match3Objective::ObjectiveRendererCompleted.Raise(&objective);
    if (!CompleteStarObjectives(m_starObjectives, &Match3StarObjective::RendererCompleted, &Match3Objective::RendererCompleted))
        return;
    LevelServices::Get().PlaySound(kFinalObjectiveSound);
    AllObjectiveRenderersCompleted.Raise();
}

} // namespace game
