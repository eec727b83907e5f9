/*
 * Keeps the list of reached stars, shows them in their row and flies them one by one to a target.
 * The list is static, so the row that fills it and the row that shows it can be different objects.
 * It must be filled before Initialise, which hands a copy to the FlyStars routine. That routine
 * times flight, fill and rest with Pass, and at its end hides the row and empties the list.
 */
#include "match3/play/Match3ResultsStars.h"

#include "engine/canvas/Image.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/BoardView.h"
#include "match3/play/Match3ObjectiveSet.h"

#include <algorithm>
#include <numeric>

namespace game {

void Match3ResultsStars::Describe(engine::Describer<Match3ResultsStars>& type) {
    type.Base<Component>()
        .Field<&Match3ResultsStars::m_rootObject>("m_rootObject")
        .Field<&Match3ResultsStars::m_starObjectives>("m_starObjectives")
        .Field<&Match3ResultsStars::m_incompleteStarColour>("m_incompleteStarColour")
        .Field<&Match3ResultsStars::m_completeStarColour>("m_completeStarColour")
        .Action("DebugSetCompletedObjectives", &Match3ResultsStars::DebugSetCompletedObjectives);
}

// The reached stars stand side by side, whichever goals they are for.
void Match3ResultsStars::SetCompletedObjectives(const Match3ObjectiveSet& objectives) {
    ms_completedStars.clear();
    // The next position is the length of the list so far: goal 0 with one star, goal 1 missed and
    // goal 2 with two stars give 0, 1, 2.
    for (int i = 0; i < int(m_starObjectives.size()); ++i)
        for (int star = 0; objectives.IsStarObjectiveComplete(i) && star < objectives.GetNoofStarsInStarObjective(i); ++star)
            ms_completedStars.push_back(int(ms_completedStars.size()));
}

int Match3ResultsStars::DebugSetCompletedObjectives(int count) {
    ms_completedStars.resize(size_t(std::clamp(count, 0, int(m_starObjectives.size()))));
    std::iota(ms_completedStars.begin(), ms_completedStars.end(), 0);
    // With a row of three, a count of 5 fills all three and returns 2; a count of -1 empties the
    // list and returns -1.
    return count - int(ms_completedStars.size());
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
        // Colours change only when nothing is hidden; a call that hides leaves each star's tint as
        // it was.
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
        .Field<&CompletedObjectives::m_targetStart>("m_targetStart")
        .Field<&CompletedObjectives::m_targetEnd>("m_targetEnd")
        .Field<&CompletedObjectives::m_resultsStars>("m_resultsStars")
        .Action("Initialise", &CompletedObjectives::Initialise);
}

void CompletedObjectives::Initialise() {
    // Set before the routine starts, so that IsBusy holds through the initial delay too.
    m_busy = true;
    if (m_resultsStars)
        m_resultsStars->ShowResults(true);
    ShowStarsPanel(true);
    StartRoutine(FlyStars(Match3ResultsStars::GetCompletedObjectives()));
}

void CompletedObjectives::ShowStarsPanel(bool show) {
    if (m_resultsStars)
        m_resultsStars->ShowPanel(show);
}

engine::RectTransform* CompletedObjectives::GetTarget() {
    // With one end that end is the target itself, and with none the result is null.
    if (!m_targetStart || !m_targetEnd)
        return m_targetStart ? m_targetStart.Get() : m_targetEnd.Get();
    if (!m_between)
        m_between = engine::SceneObject::CreateWithRect("Target", &GetObject()).FindRect();
    const engine::Vector3 start = m_targetStart->TransformPoint({0, 0, 0}), end = m_targetEnd->TransformPoint({0, 0, 0});
    // The point is placed anew at each call, so a changed lerp counts from the next star on.
    m_between->SetPosition(engine::Lerp(start, end, m_targetLerp));
    return m_between.Get();
}

// The list comes by value because the routine runs over many frames, while the static list may be
// cleared or refilled. An empty list still waits the initial delay, then hides the row. With the
// default times two stars take about 2.5 + 2.125 + 2.5 seconds.
engine::Routine CompletedObjectives::FlyStars(std::vector<int> stars) {
    co_yield Pass(m_initialDelay);
    for (size_t i = 0; i < stars.size(); ++i) {
        if (engine::Image* const star = m_resultsStars ? m_resultsStars->GetStarImage(stars[i]) : nullptr) {
            ObjectFlyer::Fly(m_flyerManager.Get(), &star->GetRect(), GetTarget(), {});
            star->SetEnabled(false);
        }
        // Both go back together, or the fill of the star before would still read as full during
        // this flight.
        m_flightProgress = m_fillProgress = 0;
        co_yield Pass(m_flightTime, &m_flightProgress);
        co_yield Pass(m_fillTime, &m_fillProgress);
        ObjectiveCompleted.Raise();
        co_yield Pass(i + 1 < stars.size() ? m_restTime : m_finishedDelay);
    }
    ShowStarsPanel(false);
    Match3ResultsStars::ClearCompletedObjectives();
    m_busy = false;
}

engine::Routine CompletedObjectives::Pass(float seconds, float* progress) const {
    float passed = 0;
    while (passed < seconds) {
        co_yield engine::NextFrame();
        // A pause lets frames go by without counting them. The sum can overshoot: steps of 0.4
        // towards 1 second end at 1.2, which GetPart caps at 1.
        passed += m_pause ? 0 : engine::Clock::GetDeltaTime();
        if (progress)
            *progress = passed;
    }
}

} // namespace game
