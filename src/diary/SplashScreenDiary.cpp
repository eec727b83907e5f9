#include "diary/SplashScreenDiary.h"

#include "framework/GeneralHelpers.h"

namespace game {

void SplashScreenDiary::Describe(engine::Describer<SplashScreenDiary>& type) {
    type.Base<LoadingScreenController>()
        .Field<&SplashScreenDiary::m_diaryAnimator>("m_diaryAnimator")
        .Field<&SplashScreenDiary::m_loadingInfo>("m_loadingInfo")
        .Field<&SplashScreenDiary::m_quotePage>("m_quotePage")
        .Action("OpenAnimationFinished", &SplashScreenDiary::OpenAnimationFinished)
        .Action("PageTurnAnimationFinished", &SplashScreenDiary::PageTurnAnimationFinished)
        .Action("CloseAnimationFinished", &SplashScreenDiary::CloseAnimationFinished);
}

void SplashScreenDiary::StartLoading(const engine::Delegate<>& callback) {
    m_startLoadingCallback = callback;
    if (m_quotePage)
        m_quotePage->SelectPage();
    m_diaryAnimator->SetTrigger("Open");
    if (m_diaryAnimator->HasEnded("Opening")) // there is no such animation
        OpenAnimationFinished();
}

void SplashScreenDiary::OpenAnimationFinished() {
    std::exchange(m_startLoadingCallback, nullptr)();
}

engine::Routine SplashScreenDiary::Hide() {
    if (!IsVisible())
        co_return;
    GeneralHelpers::Enable(m_loadingInfo.Get(), false);
    m_diaryAnimator->SetTrigger("Close");
    while (!m_hasClosed && IsVisible() && !m_diaryAnimator->HasEnded("Closing"))
        co_yield engine::NextFrame();
}

void SplashScreenDiary::CloseAnimationFinished() {
    m_hasClosed = true;
    OnSplashScreenDiaryClose.Raise();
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
