#include "match3/play/Match3ResultsStars.h"

#include "engine/canvas/Image.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/BoardView.h"
#include "match3/play/Match3ObjectiveSet.h"

#include <algorithm>

namespace game {

void Match3ResultsStars::Describe(engine::Describer<Match3ResultsStars>& type) {
    type.Base<Component>()
        .Field<&Match3ResultsStars::m_rootObject>("m_rootObject")
        .Field<&Match3ResultsStars::m_starObjectives>("m_starObjectives")
        .Field<&Match3ResultsStars::m_incompleteStarColour>("m_incompleteStarColour")
        .Field<&Match3ResultsStars::m_completeStarColour>("m_completeStarColour");
}

// The reached stars stand side by side, whichever goals they are for.
void Match3ResultsStars::SetCompletedObjectives(const Match3ObjectiveSet& objectives) {
    ms_completedStars.clear();
    for (int i = 0; i < int(m_starObjectives.size()); ++i)
        for (int star = 0; objectives.IsStarObjectiveComplete(i) && star < objectives.GetNoofStarsInStarObjective(i); ++star)
            ms_completedStars.push_back(int(ms_completedStars.size()));
}

void Match3ResultsStars::ShowPanel(bool show) {
    GeneralHelpers::Enable(m_rootObject.Get(), show);
}

void Match3ResultsStars::ShowResults(bool hide) {
    for (int i = 0; i < int(m_starObjectives.size()); ++i) {
        engine::Image* const star = GetStarImage(i);
        if (!star)
            continue;
        const bool isReached = std::ranges::find(ms_completedStars, i) != ms_completedStars.end();
        star->SetEnabled(isReached || !hide);
        if (!hide)
            star->SetColour(isReached ? m_completeStarColour : m_incompleteStarColour);
    }
}

engine::Image* Match3ResultsStars::GetStarImage(int position) const {
    return size_t(position) < m_starObjectives.size() ? m_starObjectives[size_t(position)].Get() : nullptr;
}

void CompletedObjectives::Describe(engine::Describer<CompletedObjectives>& type) {
    type.Base<Component>()
        .Field<&CompletedObjectives::m_initialDelay>("m_initialDelay")
        .Field<&CompletedObjectives::m_flightTime>("m_flightTime")
        .Field<&CompletedObjectives::m_fillTime>("m_fillTime")
        .Field<&CompletedObjectives::m_restTime>("m_restTime")
        .Field<&CompletedObjectives::m_finishedDelay>("m_finishedDelay")
        .Field<&CompletedObjectives::m_flyerManager>("m_flyerManager")
        .Field<&CompletedObjectives::m_target>("m_target")
        .Field<&CompletedObjectives::m_resultsStars>("m_resultsStars");
}

void CompletedObjectives::Initialise() {
    m_busy = true;
    if (m_resultsStars) {
        m_resultsStars->ShowResults(true);
        m_resultsStars->ShowPanel(true);
    }
    StartRoutine(FlyStars(Match3ResultsStars::GetCompletedObjectives()));
}

engine::Routine CompletedObjectives::FlyStars(std::vector<int> stars) {
    co_yield Pass(m_initialDelay);
    for (size_t i = 0; i < stars.size(); ++i) {
        if (engine::Image* const star = m_resultsStars ? m_resultsStars->GetStarImage(stars[i]) : nullptr) {
            ObjectFlyer::Fly(m_flyerManager.Get(), &star->GetRect(), m_target.Get(), {});
            star->SetEnabled(false);
        }
        co_yield Pass(m_flightTime + m_fillTime);
        ObjectiveCompleted.Raise();
        co_yield Pass(i + 1 < stars.size() ? m_restTime : m_finishedDelay);
    }
    if (m_resultsStars)
        m_resultsStars->ShowPanel(false);
    Match3ResultsStars::ClearCompletedObjectives();
    m_busy = false;
}

engine::Routine CompletedObjectives::Pass(float seconds) const {
    for (float passed = 0; passed < seconds; passed += m_pause ? 0 : engine::Clock::GetDeltaTime())
        co_yield engine::NextFrame();
}

} // namespace game
