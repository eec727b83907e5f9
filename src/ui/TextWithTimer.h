// Texts that count down.
#pragma once
#include "engine/core/Component.h"

#include <cstdint>
#include <string>

namespace game {

class TextWithTimer final : public engine::Component {
public:
    enum class TimerType { None, Life, TournamentCooldown, TournamentDuration, EndOfDay };
    static void Describe(engine::Describer<TextWithTimer>& type);
    void EachFrame() override;

    // A text with the tag <COUNTDOWN>, or without.
    void SetText(std::string text);
    void SetType(TimerType type) { m_timerType = type; }
    // Called once, when no time is left.
    void SetOnTimerExpired(engine::Delegate<> callback) { m_onTimerExpired = std::move(callback); }
    // In seconds; 0 while nobody knows.
    int64_t GetRemainingTime() const;

    // Who knows how many seconds are left. Lives and tournaments tell it at start; the end of the day is known.
    static void SetSource(TimerType type, engine::Query<int64_t> secondsLeft);

private:
    void Write(int64_t secondsLeft);

    TimerType m_timerType = TimerType::None;
    std::string m_term = "<COUNTDOWN>";
    std::string m_countdownTerm = "COUNTDOWN";
    int64_t m_lastRemainingTime = -1;
    engine::Delegate<> m_onTimerExpired;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::TextWithTimer::TimerType> {
    static constexpr EnumerationValue values[] = {
        {"None", 0}, {"Life", 1}, {"TournamentCooldown", 2}, {"TournamentDuration", 3}, {"EndOfDay", 4}};
};
