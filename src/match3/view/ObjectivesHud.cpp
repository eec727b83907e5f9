/*
 * Connects the events of tiles and boosters with the goals on the screen. ObjectivesChanged builds
 * a row for each star objective and a Goal entry for each objective in it; later events ask the
 * objective set which objective they touch and look up its renderer in those entries. Progress
 * comes back the other way: when a renderer's shown count reaches zero, CompleteTickAppears tells
 * the set, and a row whose star objective is completed by that is marked as achieved.
 */
#include "match3/view/ObjectivesHud.h"

#include "engine/canvas/Image.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/Match3ScoreBarRenderer.h"
#include "match3/view/ObjectiveRenderer.h"
#include "match3/view/StarObjectiveRenderer.h"
#include "match3/view/TileRenderer.h"

namespace game {

using engine::Bind;

void ObjectivesHud::Describe(engine::Describer<ObjectivesHud>& type) {
    type.Base<Component>()
        .Field<&ObjectivesHud::m_objectiveSet>("m_objectiveSet")
        .Field<&ObjectivesHud::m_scoreBarRenderer>("m_scoreBarRenderer")
        .Field<&ObjectivesHud::m_referenceStarObjectiveRenderer>("m_referenceStarObjectiveRenderer")
        .Field<&ObjectivesHud::m_rowsParent>("m_rowsParent");
}

void ObjectivesHud::WhenCreated() {
    if (m_objectiveSet)
        Listen(true);
}

void ObjectivesHud::WhenDestroyed() {
    // The tile, booster and tick events are static and do not belong to this object, so handlers
    // bound to it have to be taken off before it goes.
    Listen(false);
}

void ObjectivesHud::Listen(bool on) {
    // Adding and removing share one list, so a handler entered below is also removed on
    // destruction.
    const auto set = [on](auto& event, auto call) { on ? event.Add(call) : event.Remove(call); };
    set(TileRenderer::TileRemoved, Bind<&ObjectivesHud::TileRemoved>(this));
    set(TileRenderer::TileSpawned, Bind<&ObjectivesHud::TileSpawned>(this));
    set(TileRenderer::FloatyScored, Bind<&ObjectivesHud::FloatyScored>(this));
    set(ObjectiveRenderer::CompleteTickAppears, Bind<&ObjectivesHud::CompleteTickAppears>(this));
    set(OffBoardBoosterManager::OnBoosterTriggered, Bind<&ObjectivesHud::BoosterTriggered>(this));
    if (!m_objectiveSet)
        return;
    set(m_objectiveSet->ObjectivesChanged, Bind<&ObjectivesHud::ObjectivesChanged>(this));
    set(m_objectiveSet->RenderedScoreChanged, Bind<&ObjectivesHud::RenderedScoreChanged>(this));
}

void ObjectivesHud::ObjectivesChanged() {
    // Rows and goals are rebuilt together: the goals point into the set's objectives and at
    // renderers inside the rows, so old entries must not outlast either.
    for (const auto& row : m_rows)
        engine::Destroy(&row->GetObject());
    m_rows.clear();
    m_goals.clear();
    for (Match3StarObjective& starObjective : m_objectiveSet->GetStarObjectives()) {
        auto* const row = &m_referenceStarObjectiveRenderer->InstantiateAs<StarObjectiveRenderer>(m_rowsParent.Get());
        row->SetNoofStars(starObjective.NoofStars);
        row->ShowStarImage(m_objectiveSet->ShowsStarImages());
        m_rows.push_back(row);
        for (Match3Objective& objective : starObjective.Objectives) {
            ObjectiveRenderer& renderer = row->AddObjective();
            renderer.Setup(*objective.ObjectiveType, objective.TargetCount);
            // The row was pushed just before, so its index is the size less one: goals of the
            // second star objective get 1. CompleteTickAppears uses the same index for m_rows and
            // for the set's star objectives, so both must keep the same order.
            m_goals.push_back({&objective, &renderer, m_rows.size() - 1});
        }
    }
    if (m_scoreBarRenderer)
        m_scoreBarRenderer->Setup(m_objectiveSet->GetStarScoreValues(), true);
}

void ObjectivesHud::RenderedScoreChanged(int score) {
    if (m_scoreBarRenderer)
        m_scoreBarRenderer->SetScore(score);
}

void ObjectivesHud::TileRemoved(TileRenderer& renderer, bool scoring) {
    // Once SuperQuibTimeBegun is set, removed tiles no longer reach the goals, while spawned ones
    // still do.
    if (scoring && !BoardProperties::SuperQuibTimeBegun)
        Count(renderer, false);
}

void ObjectivesHud::TileSpawned(TileRenderer& renderer, bool scoring) {
    if (scoring)
        Count(renderer, true);
}

void ObjectivesHud::FloatyScored(TileRenderer&, int points) {
    m_objectiveSet->AddRenderedScore(points);
}

void ObjectivesHud::Count(TileRenderer& renderer, bool spawned) {
    // The set decides which objective the piece belongs to and by how much. The shown count
    // changes only when the flight lands.
    const auto [objective, amount] = m_objectiveSet->TileRendererEvent(renderer.GetCountedPiece(spawned));
    ObjectiveRenderer* const goal = objective ? FindRenderer(*objective) : nullptr;
    if (goal)
        goal->BeginTileFlight(renderer, amount);
}

void ObjectivesHud::BoosterTriggered(OffBoardBoosterType type) {
    // Only the booster type is filled in; the other members of the piece keep their defaults.
    const auto [objective, amount] = m_objectiveSet->TileRendererEvent({.m_boosterType = int(type)});
    ObjectiveRenderer* const goal = objective ? FindRenderer(*objective) : nullptr;
    const auto* const bar = engine::FindComponentOfType<OffBoardBoosterManager>();
    const engine::Ref<OffBoardBoosterButton> button = bar ? bar->GetBoosterButton(type) : nullptr;
    if (goal)
        goal->BeginBoosterFlight(button ? &button->GetImage()->GetRect() : nullptr, amount);
}

ObjectiveRenderer* ObjectivesHud::FindRenderer(const Match3Objective& objective) const {
    // Compares addresses, not contents, so two objectives with equal values stay distinct.
    const auto found = std::ranges::find(m_goals, &objective, &Goal::objective);
    return found == m_goals.end() ? nullptr : found->renderer.Get();
}

void ObjectivesHud::CompleteTickAppears(ObjectiveRenderer& renderer) {
    const auto goal = std::ranges::find(m_goals, &renderer, [](const Goal& each) { return each.renderer.Get(); });
    if (goal == m_goals.end())
        return;
    const Match3StarObjective& starObjective = m_objectiveSet->GetStarObjectives()[goal->row];
    // The flag is copied before the call and read again through the reference afterwards. Achieved
    // therefore runs only for the tick that turns it from false to true, not for a later tick in a
    // row that is already complete.
    const bool wasCompleted = starObjective.RendererCompleted;
    m_objectiveSet->CompleteTickAppears(*goal->objective);
    if (starObjective.RendererCompleted && !wasCompleted)
        m_rows[goal->row]->Achieved();
}

} // namespace game
