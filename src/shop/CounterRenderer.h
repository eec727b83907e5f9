// A number that counts to where it is to be.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/core/Component.h"
#include "engine/text/Text.h"

namespace game {

class CounterRenderer final : public engine::Component {
public:
    static void Describe(engine::Describer<CounterRenderer>& type);
    void EachFrame() override;

    int32_t TargetValue = 0;
    bool HoldAtCurrent = false; // nothing changes what is shown

    // Shows the target now.
    void InitText();
    // Counts to that value first and rests there for a moment.
    void SetPeakValue(int32_t peak);
    int32_t GetCurrentValue() const { return m_currentValue; }
    bool AtTargetValue() const { return m_goal == TargetValue && m_currentValue == TargetValue; }

private:
    void UpdateValue();
    void StartCounting(int32_t goal);
    void Count();
    void Show(int32_t value);
    engine::Routine LeavePeak();

    engine::Ref<engine::Text> m_text;
    bool m_instant = false;
    engine::AnimationCurve m_countingCurve;
    float m_minCountingTime = 0.3f; // seconds
    float m_maxCountingTime = 0.9f; // of counts as large as the next or larger
    float m_maxCountingAmount = 1000;
    float m_holdAtPeakTime = 0.25f;

    int32_t m_startingValue = 0;
    int32_t m_currentValue = 0;
    int32_t m_goal = 0; // of the count that is running
    float m_countingTime = 0;
    int32_t m_peakValue = 0;
    bool m_headToPeak = false;
    bool m_isLeavingPeak = false;
    bool m_hasShown = false;
};

} // namespace game
