/*
 * Shows a card that fades in, writes its title and then its subtitle, waits for a tap and fades
 * out. SetState is the one place that changes what is visible, while EachFrame measures time and
 * asks the texts whether they are written. The code compares states by their order in the enum, so
 * that order is part of the logic.
 */
#include "diary/DiaryTransitionScreen.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/core/Clock.h"
#include "framework/GeneralHelpers.h"

namespace game {

void DiaryTransitionScreen::Describe(engine::Describer<DiaryTransitionScreen>& type) {
    type.Base<Component>()
        .Field<&DiaryTransitionScreen::m_screen>("m_screen")
        .Field<&DiaryTransitionScreen::m_fade>("m_fade")
        .Field<&DiaryTransitionScreen::m_fadeInTime>("m_fadeInTime")
        .Field<&DiaryTransitionScreen::m_fadeOutTime>("m_fadeOutTime")
        .Field<&DiaryTransitionScreen::m_restTime>("m_restTime")
        .Field<&DiaryTransitionScreen::m_title>("m_title")
        .Field<&DiaryTransitionScreen::m_subtitle>("m_subtitle")
        .Field<&DiaryTransitionScreen::m_tapToContinue>("m_tapToContinue")
        .Field<&DiaryTransitionScreen::m_button>("m_button")
        .Action("ButtonClicked", &DiaryTransitionScreen::ButtonClicked);
}

// Without a day the texts are empty, but the card still runs and calls back. The callback and the
// alpha have to be stored before SetState, which already uses the alpha.
void DiaryTransitionScreen::ShowTransition(float startAlpha, engine::Delegate<> callback) {
    const DiaryDayWithProgress* const day =
        DiaryManager::ProgressTracker() ? DiaryManager::ProgressTracker()->LatestDayData() : nullptr;
    SetText(m_title.Get(), day ? day->config->TransitionTitle : std::string());
    SetText(m_subtitle.Get(), day ? day->config->TransitionSubtitle : std::string());
    m_callback = std::move(callback);
    m_fadeInAlpha = startAlpha;
    SetState(State::FadeIn);
}

// A term such as "DayTitle" becomes "<DayTitle>". An empty one gives an empty text instead of bare
// brackets.
void DiaryTransitionScreen::SetText(engine::Text* text, const std::string& term) {
    if (text)
        text->SetText(term.empty() ? std::string() : "<" + term + ">");
}

// Its letters come one by one in the state that is its own.
void DiaryTransitionScreen::ShowText(engine::Text* text, State from) {
    // Visible from its own state until the end of the fade-out.
    GeneralHelpers::EnableObject(text, m_state >= from && m_state != State::Finished);
    BrixoTeletypeFancy* const teletype = text ? text->GetComponent<BrixoTeletypeFancy>() : nullptr;
    // After a tap that cuts the writing short, the rest of the text appears at once.
    if (teletype && m_state > from)
        teletype->SkipTeletype();
}

// A missing text or one without a teletype counts as written, so that the card doesn't get stuck
// on it.
bool DiaryTransitionScreen::IsWritten(const engine::Text* text) {
    const BrixoTeletypeFancy* const teletype = text ? text->GetComponent<BrixoTeletypeFancy>() : nullptr;
    return !teletype || teletype->IsAllRevealed();
}

void DiaryTransitionScreen::SetState(State state) {
    m_state = state;
    m_stateTime = 0;
    GeneralHelpers::Enable(m_screen.Get(), state != State::Finished);
    ShowText(m_title.Get(), State::Title);
    ShowText(m_subtitle.Get(), State::Subtitle);
    GeneralHelpers::Enable(m_tapToContinue.Get(), state == State::TapToContinue);
    GeneralHelpers::Enable(m_button.Get(), state < State::FadeOut);
    SetAlpha(state == State::FadeIn || state == State::Finished ? m_fadeInAlpha : 1);
    // Comes last, when the card already shows its new state.
    if (state == State::FadeOut)
        m_callback();
}

void DiaryTransitionScreen::SetAlpha(float alpha) {
    if (m_fade)
        m_fade->SetAlpha(alpha);
}

void DiaryTransitionScreen::ButtonClicked() {
    // Taps during the fade-out change nothing, so they can't bring the callback a second time.
    if (m_state < State::FadeOut)
        SetState(State(int(m_state) + 1));
}

void DiaryTransitionScreen::EachFrame() {
    const auto advance = [&](float seconds) {
        // Counts in fractions of the whole: with 0.7 seconds, a frame of 0.07 adds 0.1. A duration
        // of zero is over at once.
        m_stateTime = seconds > 0 ? std::min(m_stateTime + engine::Clock::GetDeltaTime() / seconds, 1.f) : 1;
        return m_stateTime >= 1;
    };
    switch (m_state) {
    case State::FadeIn: {
        const bool isOver = advance(m_fadeInTime);
        // From a start alpha of 0.4, half the time gives 0.7. This has to come before SetState,
        // which sets the time back to zero.
        SetAlpha(engine::Lerp(m_fadeInAlpha, 1.f, m_stateTime));
        if (isOver)
            SetState(State::Title);
        break;
    }
    case State::Title:
        if (IsWritten(m_title.Get()))
            SetState(State::Subtitle);
        break;
    case State::Subtitle:
        if (IsWritten(m_subtitle.Get()))
            SetState(State::TapToContinue);
        break;
    case State::TapToContinue:
        // The test for zero must come first, as advance would call a duration of zero finished and
        // the card would go without a tap.
        if (m_restTime > 0 && advance(m_restTime))
            SetState(State::FadeOut);
        break;
    case State::FadeOut: {
        const bool isOver = advance(m_fadeOutTime);
        SetAlpha(1 - m_stateTime);
        if (isOver)
            SetState(State::Finished);
        break;
    }
    default:
        break;
    }
}

} // namespace game
