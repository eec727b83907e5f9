/*
 * Opens a book while the game loads, and closes it when loading is done. StartLoading chooses the
 * page, triggers the animation and keeps the callback until OpenAnimationFinished makes the call.
 * Hide may first wait for a tap, then announces the closing and waits for its end; the tap and the
 * animation's event only change flags that these routines poll each frame. The second class passes
 * its calls on to this screen until the first Hide is through, destroys it and uses the next
 * screen from then on.
 */
#include "diary/SplashScreenDiary.h"

#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Screen.h"
#include "framework/GeneralHelpers.h"
#include "services/AudioHandler.h"

namespace game {

namespace {

constexpr float kFade = 0.5f;
constexpr const char* kAnimation = "animation";
constexpr int kFramesAfterwards = 2;

} // namespace

void SplashScreenDiary::Describe(engine::Describer<SplashScreenDiary>& type) {
    type.Base<LoadingScreenController>()
        .Field<&SplashScreenDiary::m_diaryAnimator>("m_diaryAnimator")
        .Field<&SplashScreenDiary::m_diaryCameraController>("m_diaryCameraController")
        .Field<&SplashScreenDiary::m_pageCameraController>("m_pageCameraController")
        .Field<&SplashScreenDiary::m_coverCameraController>("m_coverCameraController")
        .Field<&SplashScreenDiary::m_book>("m_book")
        .Field<&SplashScreenDiary::m_cover>("m_cover")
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

void SplashScreenDiary::WhenEnabled() {
    FitToScreen();
    engine::Screen::OnChanged().Add(engine::Bind<&SplashScreenDiary::FitToScreen>(this));
}

void SplashScreenDiary::WhenDisabled() {
    engine::Screen::OnChanged().Remove(engine::Bind<&SplashScreenDiary::FitToScreen>(this));
    // Disabling is an end and not a pause: the book is destroyed, and enabling this object again
    // does not bring it back.
    if (m_book)
        engine::Destroy(m_book.Get());
}

// The book is as wide as the screen, its cover and page too; their pictures are drawn anew.
void SplashScreenDiary::FitToScreen() {
    constexpr engine::Vector2 kCover(1080, 1920), kPage(1032, 1852);
    constexpr float kUnit = 0.001f;
    const engine::Vector2 screen = engine::Screen::GetSize();
    // The screen's shape measured against the cover's: 1080 by 1920 gives 1, 1080 by 2400 gives
    // 0.8, and 1536 by 2048 gives about 1.33.
    const float width = screen.x / screen.y * kCover.y / kCover.x;
    if (m_diaryAnimator)
        m_diaryAnimator->GetTransform().SetLocalScale({width, 1, 1});
    const auto fit = [&](engine::RectTransform& canvas, engine::Vector2 size) {
        // Size and scale change against each other, so the height in the scene stays the same
        // while the width follows the screen. For the cover at width 0.8, the canvas is 1080 by
        // 2400 at scale 0.0008; at 1.33 it is 1440 by 1920 at 0.001. Both are 1.92 high.
        const float zoom = std::min(width, 1.f); // on narrow screens all is smaller
        canvas.SetSize({size.x * width / zoom, size.y / zoom});
        canvas.SetLocalScale(engine::Vector3(kUnit * zoom));
    };
    if (m_cover)
        fit(*m_cover, kCover);
    if (m_quotePage)
        fit(m_quotePage->GetRect(), kPage);
    for (const engine::Ref<RenderTextureController>& each :
         {m_coverCameraController, m_pageCameraController, m_diaryCameraController})
        if (each) {
            // This has to follow the fitting above, so that the new pictures are taken at the new
            // sizes.
            each->SetEnabled(false);
            each->SetEnabled(true);
        }
}

void SplashScreenDiary::StartLoading(const engine::Delegate<>& callback) {
    // Stored before the trigger, because OpenAnimationFinished may already run at the end of this
    // method.
    m_startLoadingCallback = callback;
    // The order matters: SelectPage runs whenever there is a quote page, even if there is no tap
    // text to show. A tap is waited for only when all three hold.
    m_shouldTapToContinue = m_quotePage && m_quotePage->SelectPage() && m_tapToContinue;
    m_diaryAnimator->SetTrigger("Open");
    // Drawn after SelectPage, so that the texture has the page just chosen.
    if (m_pageCameraController)
        m_pageCameraController->UpdateTexture();
    if (m_diaryCameraController)
        m_diaryCameraController->AddRequest(kAnimation);
    AudioHandler::Play(m_openAudio);
    if (m_diaryAnimator->HasEnded("Opening")) // there is no such animation
        OpenAnimationFinished();
}

void SplashScreenDiary::OpenAnimationFinished() {
    if (m_diaryCameraController)
        m_diaryCameraController->RequestForFrames(kAnimation, kFramesAfterwards);
    // The member is emptied before the call is made, so a callback that is stored during the call
    // is not wiped afterwards.
    std::exchange(m_startLoadingCallback, nullptr)();
}

engine::Routine SplashScreenDiary::Hide() {
    if (!IsVisible())
        co_return;
    if (m_shouldTapToContinue)
        co_yield WaitForTap();
    GeneralHelpers::EnableObject(m_loadingInfo.Get(), false);
    OnSplashScreenDiaryClose.Raise();
    if (m_diaryCameraController) { // what is behind the book is seen from now on
        m_diaryCameraController->Camera()->clearColour = {0, 0, 0, 0};
        m_diaryCameraController->AddRequest(kAnimation);
    }
    m_diaryAnimator->SetTrigger("Close");
    AudioHandler::Play(m_openAudio);
    // Three things end the wait: the event of the animation, this object being disabled, or the
    // animator's own report. The flag is not set back, so the wait serves for one closing.
    while (!m_hasClosed && IsVisible() && !m_diaryAnimator->HasEnded("Closing"))
        co_yield engine::NextFrame();
}

engine::Routine SplashScreenDiary::WaitForTap() {
    co_yield Fade(m_loadingInfo, 1, 0, kFade);
    GeneralHelpers::EnableObject(m_tapToContinue.Get(), true);
    co_yield Fade(m_tapToContinue, 0, 1, kFade);
    // A tap during the second fade is not lost: it has already cleared the flag, and this loop
    // ends at once.
    while (m_shouldTapToContinue)
        co_yield engine::NextFrame();
    GeneralHelpers::EnableObject(m_tapToContinue.Get(), false);
}

// The group is held by value because the routine runs on after the call returns, and it is tested
// on each turn in case it goes away meanwhile. Unscaled time keeps the fade going when game time
// is slowed or stopped. The clamp makes it land exactly on the end value: 0.52 of 0.5 seconds
// counts as 1. A duration of 0 leaves the alpha untouched.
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
        // Asked again because the diary may have gone during the wait. Clearing the reference is
        // what sends later calls to m_next.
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
