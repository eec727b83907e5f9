#include "diary/SplashScreenDiary.h"

#include "engine/core/Clock.h"
#include "framework/GeneralHelpers.h"
#include "services/AudioHandler.h"

namespace game {

namespace {

constexpr float kFade = 0.5f;

} // namespace

void SplashScreenDiary::Describe(engine::Describer<SplashScreenDiary>& type) {
    type.Base<LoadingScreenController>()
        .Field<&SplashScreenDiary::m_diaryAnimator>("m_diaryAnimator")
        .Field<&SplashScreenDiary::m_loadingInfo>("m_loadingInfo")
        .Field<&SplashScreenDiary::m_tapToContinue>("m_tapToContinue")
        .Field<&SplashScreenDiary::m_quotePage>("m_quotePage")
        .Field<&SplashScreenDiary::m_openAudio>("m_openAudio")
        .Field<&SplashScreenDiary::m_closeAudio>("m_closeAudio")
        .Action("DidTapToContinue", &SplashScreenDiary::DidTapToContinue)
        .Action("OpenAnimationFinished", &SplashScreenDiary::OpenAnimationFinished)
        .Action("PageTurnAnimationFinished", &SplashScreenDiary::PageTurnAnimationFinished)
        .Action("CloseAnimationFinished", &SplashScreenDiary::CloseAnimationFinished);
}

void SplashScreenDiary::StartLoading(const engine::Delegate<>& callback) {
    m_startLoadingCallback = callback;
    m_shouldTapToContinue = m_quotePage && m_quotePage->SelectPage() && m_tapToContinue;
    m_diaryAnimator->SetTrigger("Open");
    AudioHandler::Play(m_openAudio);
    if (m_diaryAnimator->HasEnded("Opening")) // there is no such animation
        OpenAnimationFinished();
}

void SplashScreenDiary::OpenAnimationFinished() {
    std::exchange(m_startLoadingCallback, nullptr)();
}

engine::Routine SplashScreenDiary::Hide() {
    if (!IsVisible())
        co_return;
    if (m_shouldTapToContinue)
        co_yield WaitForTap();
    GeneralHelpers::EnableObject(m_loadingInfo.Get(), false);
    OnSplashScreenDiaryClose.Raise();
    m_diaryAnimator->SetTrigger("Close");
    AudioHandler::Play(m_openAudio);
    while (!m_hasClosed && IsVisible() && !m_diaryAnimator->HasEnded("Closing"))
        co_yield engine::NextFrame();
}

engine::Routine SplashScreenDiary::WaitForTap() {
    co_yield Fade(m_loadingInfo, 1, 0, kFade);
    GeneralHelpers::EnableObject(m_tapToContinue.Get(), true);
    co_yield Fade(m_tapToContinue, 0, 1, kFade);
    while (m_shouldTapToContinue)
        co_yield engine::NextFrame();
    GeneralHelpers::EnableObject(m_tapToContinue.Get(), false);
}

engine::Routine SplashScreenDiary::Fade(engine::Ref<engine::CanvasGroup> group, float start, float end, float duration) {
    for (float passed = 0; group && passed < duration; co_yield engine::EndOfFrame()) {
        passed += engine::Clock::GetUnscaledDeltaTime();
        group->SetAlpha(engine::Lerp(start, end, engine::Clamp01(passed / duration)));
    }
}

void SplashScreenDiary::PageTurnAnimationFinished() {
    AudioHandler::Play(m_closeAudio);
}

void SplashScreenDiaryLoadScreen::Describe(engine::Describer<SplashScreenDiaryLoadScreen>& type) {
    type.Base<LoadingScreenController>()
        .Field<&SplashScreenDiaryLoadScreen::m_first>("m_first")
        .Field<&SplashScreenDiaryLoadScreen::m_next>("m_next");
}

void SplashScreenDiaryLoadScreen::StartLoading(const engine::Delegate<>& callback) {
    if (m_first)
        m_first->StartLoading(callback);
    else
        callback();
}

engine::Routine SplashScreenDiaryLoadScreen::Show() {
    if (m_first)
        co_yield m_first->Show();
    else if (m_next)
        co_yield m_next->Show();
}

engine::Routine SplashScreenDiaryLoadScreen::Hide() {
    if (m_first) {
        co_yield m_first->Hide();
        if (m_first)
            engine::Destroy(&m_first->GetObject());
        m_first = nullptr;
    } else if (m_next) {
        co_yield m_next->Hide();
    }
}

bool SplashScreenDiaryLoadScreen::IsVisible() const {
    return m_first ? m_first->IsVisible() : m_next && m_next->IsVisible();
}

} // namespace game
