/*
 * Fills a countdown into a text. Each frame the component asks for the seconds left, from the
 * source registered for its type or from the clock for the end of the day, and rewrites the label
 * only when that number has changed. The sources are shared by all components.
 */
#include "ui/TextWithTimer.h"

#include "engine/text/Text.h"
#include "framework/TimeUtil.h"
#include "ui/I2Tags.h"
#include "ui/TimeToText.h"

#include <array>

namespace game {

namespace {

std::array<engine::Query<int64_t>, 5>& Sources() {
    // One slot for each TimerType, indexed by its value, so a new type needs a larger array.
    static std::array<engine::Query<int64_t>, 5> sources;
    return sources;
}

} // namespace

void TextWithTimer::Describe(engine::Describer<TextWithTimer>& type) {
    type.Base<Component>()
        .Field<&TextWithTimer::m_timerType>("m_timerType")
        .Field<&TextWithTimer::m_term>("m_term")
        .Field<&TextWithTimer::m_countdownTerm>("m_countdownTerm");
}

void TextWithTimer::SetText(std::string text) {
    m_term = std::move(text);
    // Remaining time is never below 0, so -1 forces a fresh write in the next frame of a running
    // timer.
    m_lastRemainingTime = -1;
    if (auto* label = GetComponent<engine::Text>())
        label->SetText(m_term);
}

void TextWithTimer::SetSource(TimerType type, engine::Query<int64_t> secondsLeft) {
    Sources()[size_t(type)] = std::move(secondsLeft);
}

int64_t TextWithTimer::GetRemainingTime() const {
    if (m_timerType == TimerType::EndOfDay)
        return std::max<int64_t>(TimeUtil::GetStartOfNextDay() - TimeUtil::ToUnixTimestamp(TimeUtil::UTCTime()), 0);
    return std::max<int64_t>(Sources()[size_t(m_timerType)](), 0);
}

void TextWithTimer::EachFrame() {
    if (m_timerType == TimerType::None)
        return;
    const int64_t left = GetRemainingTime();
    if (left != m_lastRemainingTime)
        Write(left);
    // Emptied before the call, so the callback runs once and may itself set a new one.
    if (left == 0)
        std::exchange(m_onTimerExpired, nullptr)();
}

void TextWithTimer::Write(int64_t secondsLeft) {
    m_lastRemainingTime = secondsLeft;
    auto* label = GetComponent<engine::Text>();
    if (!label)
        return;
    I2Tags::Of(*label).SetVariable(m_countdownTerm, TimeToText::GetTimeFromSeconds(secondsLeft));
    // Setting the term again, not the text shown, keeps the tag there for the next second.
    label->SetText(m_term);
}

} // namespace game
