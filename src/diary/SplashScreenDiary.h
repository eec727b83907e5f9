// The diary that opens while the game starts: the first loading screen.
#pragma once
#include "diary/DiaryQuotePage.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Event.h"
#include "services/LoadingScreenController.h"
#include "ui/RenderTextureController.h"

namespace game {

// Two cameras draw its cover and its page into textures, a third one draws the book: each only while something changes. The
// book's animation tells when it has opened and closed.
class SplashScreenDiary final : public LoadingScreenController {
public:
    static void Describe(engine::Describer<SplashScreenDiary>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

    // It begins to close.
    static inline engine::Event<> OnSplashScreenDiaryClose;

    // Opens it. The call is made when it lies open.
    void StartLoading(const engine::Delegate<>& callback);
    // New players read the page in peace: it closes after their tap.
    void DidTapToContinue() { m_shouldTapToContinue = false; }
    engine::Routine Show() override { co_return; } // it is there from the start
    engine::Routine Hide() override;
    bool IsVisible() const override { return IsActiveAndEnabled(); }

private:
    void FitToScreen();
    void OpenAnimationFinished();
    void PageTurnAnimationFinished();
    void CloseAnimationFinished() { m_hasClosed = true; }
    engine::Routine WaitForTap();
    static engine::Routine Fade(engine::Ref<engine::CanvasGroup> group, float start, float end, float duration);

    engine::Ref<engine::Animator> m_diaryAnimator;
    engine::Ref<RenderTextureController> m_diaryCameraController;
    engine::Ref<RenderTextureController> m_pageCameraController;
    engine::Ref<RenderTextureController> m_coverCameraController;
    engine::Ref<engine::SceneObject> m_book; // with all cameras; it goes with this object
    engine::Ref<engine::RectTransform> m_cover;
    engine::Ref<engine::CanvasGroup> m_loadingInfo;
    engine::Ref<engine::CanvasGroup> m_tapToContinue;
    engine::Ref<DiaryQuotePage> m_quotePage;
    std::string m_openAudio = "ui_BRX_diary_open";
    std::string m_closeAudio = "ui_BRX_diary_close";

    engine::Delegate<> m_startLoadingCallback;
    bool m_shouldTapToContinue = false;
    bool m_hasClosed = false;
};

// Shows the diary until that has closed, and then another screen each time.
class SplashScreenDiaryLoadScreen final : public LoadingScreenController {
public:
    static void Describe(engine::Describer<SplashScreenDiaryLoadScreen>& type);

    void StartLoading(const engine::Delegate<>& callback);
    engine::Routine Show() override;
    engine::Routine Hide() override;
    bool IsVisible() const override;

private:
    engine::Ref<SplashScreenDiary> m_first;
    engine::Ref<LoadingScreenController> m_next;
};

} // namespace game
