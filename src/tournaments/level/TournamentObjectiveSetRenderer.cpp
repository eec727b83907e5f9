/*
 * Counts the scoring pieces of a cup's level twice: once as the board removes them and once as the
 * player sees them fly to their goal. SetupObjectives rebuilds the list, fills the shared booster
 * targets and subscribes to both removal events. The board count feeds the score, the multiplier
 * and the analytics, while the score bar follows the count that the objective renderers show.
 * ShowAllCollected brings the visible side level with the board.
 */
#include "tournaments/level/TournamentObjectiveSetRenderer.h"

#include "engine/canvas/Image.h"
#include "engine/core/Log.h"
#include "framework/GeneralHelpers.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/play/BoardManager.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/Match3ScoreBarRenderer.h"
#include "match3/view/ObjectiveRenderer.h"
#include "match3/view/TileRenderer.h"
#include "tournaments/level/TournamentObjectiveSet.h"
#include "ui/PopupManager.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <numeric>

namespace game {

using engine::Bind;

void TournamentObjectiveSetRenderer::Describe(engine::Describer<TournamentObjectiveSetRenderer>& type) {
    using Self = TournamentObjectiveSetRenderer;
    type.Base<Component>()
        .Field<&Self::m_templateObjective>("m_templateObjective")
        .Field<&Self::m_objectiveHolder>("m_objectiveHolder")
        .Field<&Self::m_scoreBarRenderer>("m_scoreBarRenderer")
        .Field<&Self::m_scoreBarUIWithoutBackground>("m_scoreBarUIWithoutBackground")
        .Field<&Self::m_waterImage>("m_waterImage");
}

void TournamentObjectiveSetRenderer::Listen(bool on) {
    // Keeps the subscription single: a second call with the same value would otherwise add the
    // handlers twice, and each piece would count double.
    if (on == m_isListening)
        return;
    m_isListening = on;
    const auto set = [on](auto& event, auto call) { on ? event.Add(call) : event.Remove(call); };
    set(Tile::TileRemoved, Bind<&TournamentObjectiveSetRenderer::TileRemoved>(this));
    set(TileRenderer::TileRemoved, Bind<&TournamentObjectiveSetRenderer::TileRendererRemoved>(this));
}

void TournamentObjectiveSetRenderer::SetupObjectives(const TournamentObjectiveSet& objectives) {
    // Clear also stops listening, so no piece is counted while the list is being rebuilt.
    // Listen(true) at the end takes up the events again.
    Clear();
    BoardGeneratorData::Load();
    // These targets are static and outlive this component. They are emptied first, or the boosters
    // would still aim at the objectives of the set before.
    BoardProperties::BoosterObjectiveTargets.clear();
    BoardProperties::FallbackBoosterTargets = BoardGeneratorData::ObjectiveTypes->m_fallbackTargets;
    for (const ObjectiveSet::Objective& objective : objectives.Objectives)
        AddObjective(objective);
    if (m_scoreBarRenderer)
        SetupScoreBar();
    Listen(true);
}

void TournamentObjectiveSetRenderer::AddObjective(const ObjectiveSet::Objective& objective) {
    const ObjectiveType* const kind = BoardGeneratorData::ObjectiveTypes->FindObjectiveType(objective.m_objectiveType);
    // An unknown type is logged and left out before anything is added, so each entry in the list
    // has a valid ObjectiveType and later code reads it without a test.
    if (!kind)
        return engine::LogError("Couldn't find objective type " + objective.m_objectiveType);
    TournamentObjective& added = m_objectives.emplace_back();
    added.Objective = objective;
    added.ObjectiveType = kind;
    // Without a template the objective still counts on the board, but has no picture and adds
    // nothing to the visible total.
    if (m_templateObjective) {
        added.Renderer = &m_templateObjective->InstantiateAs<ObjectiveRenderer>(m_objectiveHolder.Get());
        added.Renderer->Setup(*kind, objective.m_count);
        added.Renderer->OnTileArrives().Add(Bind<&TournamentObjectiveSetRenderer::OnTileArrivesAtObjective>(this));
    }
    if (m_waterImage && !kind->m_suitableTileColours.empty())
        m_waterImage->SetColour(BoardProperties::BoardLifeParameters.GetTileColour(kind->m_suitableTileColours.front()));
    BoardProperties::BoosterObjectiveTargets.push_back(*kind);
}

void TournamentObjectiveSetRenderer::SetupScoreBar() {
    // The thresholds are filled here alone. Without a score bar, or without a generator that has
    // them, GetMultiplierIndex stays at -1 and the factor at 1.
    m_multiplierThresholds = BoardManager::Generator ? BoardManager::Generator->TournamentMultiplierThresholds : std::nullopt;
    m_scoreBarRenderer->GetObject().SetActive(m_multiplierThresholds.has_value());
    if (!m_multiplierThresholds)
        return;
    std::vector<std::string> texts;
    // Two significant digits, without trailing zeros: 1.5 becomes "x1.5" and 2 becomes "x2".
    for (const float multiplier : m_multiplierThresholds->Multipliers)
        texts.push_back(fmt::format("x{:.2g}", multiplier));
    const auto sprite = m_objectives.empty() ? nullptr : m_objectives.front().ObjectiveType->m_sprite;
    m_scoreBarRenderer->Setup(m_multiplierThresholds->Thresholds, false, texts, sprite);
}

// The counts go with the list, so GetScore gives 0 afterwards. Read the score before calling this.
void TournamentObjectiveSetRenderer::Clear() {
    for (const TournamentObjective& objective : m_objectives)
        if (objective.Renderer)
            engine::Destroy(&objective.Renderer->GetObject());
    m_objectives.clear();
    Listen(false);
}

void TournamentObjectiveSetRenderer::Show(bool show) {
    GeneralHelpers::Enable(m_objectiveHolder.Get(), show);
    // Showing does not bring back a bar without thresholds, which SetupScoreBar has hidden.
    if (m_scoreBarRenderer)
        m_scoreBarRenderer->GetObject().SetActive(show && m_multiplierThresholds);
}

TournamentObjective* TournamentObjectiveSetRenderer::FindSuitable(const CountedPiece& piece) {
    // The first objective that suits the piece takes it, so a piece that fits two counts once, for
    // the earlier one. The pointer is good only until the list changes.
    const auto found = std::ranges::find_if(
        m_objectives, [&](const TournamentObjective& objective) { return objective.ObjectiveType->IsSuitable(piece); });
    return found == m_objectives.end() ? nullptr : &*found;
}

void TournamentObjectiveSetRenderer::TileRemoved(Tile& tile, bool scoring) {
    // Pieces removed without scoring are ignored. The board value rises at once, without waiting
    // for any flight, so the score is right even while pieces are still in the air.
    TournamentObjective* const objective = scoring ? FindSuitable(CountedPiece::Of(tile, false)) : nullptr;
    if (!objective)
        return;
    objective->m_boardValue += tile.Value();
    OnTileCountsForObjective.Raise(tile);
}

void TournamentObjectiveSetRenderer::TileRendererRemoved(TileRenderer& renderer, bool scoring) {
    TournamentObjective* const objective = scoring ? FindSuitable(renderer.GetCountedPiece(false)) : nullptr;
    if (!objective)
        return;
    objective->m_renderValue += renderer.GetValue();
    // The flight gets the value with a minus sign, whereas m_renderValue grows by it. The bar
    // moves only later, when the renderer reports the arrival through OnTileArrivesAtObjective.
    if (objective->Renderer)
        objective->Renderer->BeginTileFlight(renderer, -renderer.GetValue());
}

// The bar follows what has arrived.
void TournamentObjectiveSetRenderer::OnTileArrivesAtObjective() {
    if (m_scoreBarRenderer && m_multiplierThresholds)
        m_scoreBarRenderer->SetScore(GetVisualTilesCollected());
}

int TournamentObjectiveSetRenderer::GetVisualTilesCollected() const {
    return std::accumulate(m_objectives.begin(), m_objectives.end(), 0, [](int sum, const TournamentObjective& each) {
        // Adds up what the pictures show, not m_renderValue, which already includes pieces still
        // in flight.
        return sum + (each.Renderer ? each.Renderer->GetRenderedCount() : 0);
    });
}

void TournamentObjectiveSetRenderer::ShowAllCollected() {
    for (TournamentObjective& objective : m_objectives) {
        // Both visible counts take the board's value, and the bar is then refreshed by hand
        // because no arrival will do it.
        objective.m_renderValue = objective.m_boardValue;
        if (objective.Renderer)
            objective.Renderer->ShowCount(objective.m_boardValue);
    }
    OnTileArrivesAtObjective();
}

int TournamentObjectiveSetRenderer::GetTilesCollected() const {
    return std::accumulate(m_objectives.begin(), m_objectives.end(), 0,
                           [](int sum, const TournamentObjective& each) { return sum + each.m_boardValue; });
}

int TournamentObjectiveSetRenderer::GetMultiplierIndex() const {
    if (!m_multiplierThresholds)
        return -1;
    const std::vector<int>& thresholds = m_multiplierThresholds->Thresholds;
    const int collected = GetTilesCollected();
    // Finds the first threshold above the count and steps back one, so the thresholds must ascend.
    // With 10, 20 and 30, a count of 20 gives index 1, 5 gives -1, and 35 finds none above it and
    // gives 2.
    return int(std::ranges::find_if(thresholds, [collected](int each) { return each > collected; }) - thresholds.begin()) - 1;
}

float TournamentObjectiveSetRenderer::GetMultiplier() const {
    const int index = GetMultiplierIndex();
    // The index comes from the thresholds, so there must be a multiplier for each of them.
    return index < 0 ? 1 : m_multiplierThresholds->Multipliers[size_t(index)];
}

int64_t TournamentObjectiveSetRenderer::GetScore(bool withMultipliers) const {
    int64_t score = 0;
    // Each product is widened to 64 bits before it is multiplied, so a large count times large
    // points does not overflow an int.
    for (const TournamentObjective& objective : m_objectives)
        score += int64_t(objective.m_boardValue) * objective.Objective.m_points;
    if (!withMultipliers)
        return score;
    // Halves go to the even number, as where the score is counted before the player's eyes.
    score = std::llrint(double(score) * double(GetMultiplier()));
    // The bonus applies to a score that is already rounded, and the result is rounded again. With
    // 5 points, a factor of 1.5 and a bonus of 1.5, 7.5 becomes 8 and then 12; rounding once would
    // give 11.
    const float bonus = BoardManager::Generator ? BoardManager::Generator->Bonus.ScoreMultiplier : 1;
    return std::llrint(double(score) * double(bonus));
}

void TournamentObjectiveSetRenderer::MoveInFrontOfDimmer(bool inFront) {
    PopupManager* const popups = PopupManager::Instance();
    // Acts only on a change, so an object is not lifted twice in a row. Without a dimmer the flag
    // stays as it was, and a later call can try again.
    if (inFront == m_inFrontOfDimmer || !popups || !popups->GetDimmer())
        return;
    m_inFrontOfDimmer = inFront;
    // Both targets are set before the loop below, which lifts them or puts them back.
    m_liftedObjectives.object = m_objectiveHolder;
    m_liftedScoreBar.object = m_scoreBarUIWithoutBackground;
    if (m_scoreBarRenderer && m_multiplierThresholds)
        m_scoreBarRenderer->BounceFirstUnfilledStar(inFront);
    for (LiftedObject* const lifted : {&m_liftedObjectives, &m_liftedScoreBar})
        inFront ? lifted->Lift(popups->GetDimmer()->GetObject()) : lifted->PutBack();
}

void TournamentObjectiveSetRenderer::AddEndAnalytics(AnalyticEvent& event) const {
    for (size_t i = 0; i < m_objectives.size(); ++i) {
        const std::string name = "obj" + std::to_string(i + 1);
        event.Add(name + "Type", m_objectives[i].Objective.m_objectiveType)
            .Add(name + "Req", 0)
            .Add(name + "Ach", m_objectives[i].m_boardValue);
    }
    // The factor sent here is the one from the thresholds alone, while the score also includes the
    // generator's bonus.
    event.Add("scoreMultiplier", double(GetMultiplier())).Add("score", GetScore(true));
}

} // namespace game
