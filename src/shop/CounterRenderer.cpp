/*
 * Picks a goal every frame, the peak while one is set and otherwise TargetValue, and moves the
 * shown number towards it. A changed goal starts a count in one frame and moves it from the next.
 * Once a peak is reached, a routine rests there and then gives the way back to TargetValue. The
 * text is written in one place, Show, whichever path leads there.
 */
#include "shop/CounterRenderer.h"

#include "engine/core/Clock.h"

#include <cmath>

namespace game {

void CounterRenderer::Describe(engine::Describer<CounterRenderer>& type) {
    type.Base<Component>()
        .Field<&CounterRenderer::m_text>("m_text")
        .Field<&CounterRenderer::m_instant>("m_instant")
        .Field<&CounterRenderer::m_countingCurve>("m_countingCurve")
        .Field<&CounterRenderer::m_minCountingTime>("m_minCountingTime")
        .Field<&CounterRenderer::m_maxCountingTime>("m_maxCountingTime")
        .Field<&CounterRenderer::m_maxCountingAmount>("m_maxCountingAmount")
        .Field<&CounterRenderer::m_holdAtPeakTime>("m_holdAtPeakTime");
}

void CounterRenderer::EachFrame() {
    if (!HoldAtCurrent)
        UpdateValue();
}

void CounterRenderer::InitText() {
    m_headToPeak = false;
    m_goal = TargetValue;
    Show(TargetValue);
}

void CounterRenderer::SetPeakValue(int32_t peak) {
    m_peakValue = peak;
    m_headToPeak = true;
}

void CounterRenderer::UpdateValue() {
    const int32_t goal = m_headToPeak ? m_peakValue : TargetValue;
    if (goal != m_goal)
        StartCounting(goal);
    else if (m_currentValue != goal)
        Count();
    else if (m_headToPeak && !std::exchange(m_isLeavingPeak, true))
        StartRoutine(LeavePeak());
}

void CounterRenderer::StartCounting(int32_t goal) {
    // Compared with the previous goal, not with the number shown: at 3 on the way to 5, a new goal
    // of 6 jumps straight to 6.
    const bool isOneMore = goal == m_goal + 1;
    m_goal = goal;
    m_startingValue = m_currentValue;
    m_countingTime = 0;
    if (m_instant || isOneMore)
        Show(goal);
}

void CounterRenderer::Count() {
    m_countingTime += engine::Clock::GetDeltaTime();
    const float distance = std::abs(float(m_goal) - float(m_startingValue));
    // With the defaults a way of 500 takes 0.3 + 0.6 * 500 / 1000 = 0.6 seconds.
    const float duration = engine::Lerp(m_minCountingTime, m_maxCountingTime, distance / m_maxCountingAmount);
    if (m_countingTime >= duration)
        return Show(m_goal);
    const float t = m_countingTime / duration;
    const double way = double(m_countingCurve.Evaluate(t, t)) * (double(m_goal) - m_startingValue);
    Show(int32_t(std::nearbyint(m_startingValue + way)));
}

void CounterRenderer::Show(int32_t value) {
    // The very first call writes even a 0, which equals the initial value and would otherwise
    // leave the text as it was.
    if (std::exchange(m_currentValue, value) == value && m_hasShown)
        return;
    m_hasShown = true;
    if (m_text)
        m_text->SetText(std::to_string(m_currentValue));
}

engine::Routine CounterRenderer::LeavePeak() {
    co_yield engine::Seconds(double(m_holdAtPeakTime));
    m_headToPeak = m_isLeavingPeak = false;
}

} // namespace game
