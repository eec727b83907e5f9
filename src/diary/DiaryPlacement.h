// The diary on the screen: it opens at the page of the day, and a tap closes it.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/display/Material.h"
#include "ui/Popup.h"
#include "ui/RenderTextureController.h"

namespace game {

class DiaryHandler;

class DiaryPlacement final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryPlacement>& type);

    // A tap: true when it only made the text appear, false when it closes the diary.
    static inline engine::Event<bool> DiaryTappedToContinue;
    // There is no further day.
    static inline bool EndOfDiary = false;
    // The book wears it the next time; none leaves it as it is.
    static inline engine::Asset<engine::Material> CoverMaterial;

    bool AllowEnable = false; // the diary is ready to be shown
    bool UseTeletype = false; // for the next time: the text is written out

    void TappedToContinue();
    // Told by the animation of the book.
    void OpenAnimationFinished();
    void PageTurnAnimationFinished();
    void CloseAnimationFinished();

    void WhenEnabled() override;
    void EachFrame() override;
    void WhenDisabled() override;

private:
    void ShowDiaryPage();
    void PutOnCover();
    void TeletypeFinished();
    void EnableCameras(bool enable);
    void DrawBook(bool moves);
    void DrawPage(bool changes);
    bool IsPromptShown() const { return m_tapToContinue && m_tapToContinue->IsActiveSelf(); }

    engine::Ref<engine::SceneObject> m_tapToContinue;
    engine::Ref<engine::Button> m_tapToContinueButton;
    engine::Ref<DiaryHandler> m_diaryHandler;
    engine::Ref<engine::SceneObject> m_toBeContinued;
    engine::Ref<Popup> m_popup;
    engine::Ref<engine::Animator> m_diaryAnimator;
    engine::Ref<RenderTextureController> m_diaryCameraController; // draws the book
    engine::Ref<RenderTextureController> m_pageCameraController;  // draws the page that lies in it
    engine::Ref<engine::RawImage> m_image;
    int m_coverMaterialIndex = 0; // of the book's mesh
    std::string m_openAudio = "ui_BRX_diary_open";
    std::string m_closeAudio = "ui_BRX_diary_close";

    int m_enableDelay = 0; // frames since the cameras are on
};

} // namespace game
