/*
 * Leads the diary through its showing on the screen: opening, writing, waiting for a tap and
 * closing. Enabling the component starts it if AllowEnable is set, and from there the events of
 * the book's animation and the player's taps move it on. The prompt to continue doubles as the
 * state: while it is hidden a tap completes the text, and once it is shown a tap closes the book.
 * Two cameras draw the book and its page into pictures, and they are asked for frames only while
 * something changes.
 */
#include "diary/DiaryPlacement.h"

#include "diary/DiaryHandler.h"
#include "engine/display/MeshRenderer.h"
#include "framework/GeneralHelpers.h"
#include "services/AudioHandler.h"

namespace game {

namespace {

constexpr int kFramesBeforeShown = 2;
constexpr int kFramesAfterwards = 2;

} // namespace

void DiaryPlacement::Describe(engine::Describer<DiaryPlacement>& type) {
    type.Base<Component>()
        .Field<&DiaryPlacement::m_tapToContinue>("m_tapToContinue")
        .Field<&DiaryPlacement::m_tapToContinueButton>("m_tapToContinueButton")
        .Field<&DiaryPlacement::m_diaryHandler>("m_diaryHandler")
        .Field<&DiaryPlacement::m_toBeContinued>("m_toBeContinued")
        .Field<&DiaryPlacement::m_popup>("m_popup")
        .Field<&DiaryPlacement::m_diaryAnimator>("m_diaryAnimator")
        .Field<&DiaryPlacement::m_diaryCameraController>("m_diaryCameraController")
        .Field<&DiaryPlacement::m_pageCameraController>("m_pageCameraController")
        .Field<&DiaryPlacement::m_image>("m_image")
        .Field<&DiaryPlacement::m_coverMaterialIndex>("m_coverMaterialIndex")
        .Field<&DiaryPlacement::m_openAudio>("m_openAudio")
        .Field<&DiaryPlacement::m_closeAudio>("m_closeAudio")
        .Action("TappedToContinue", &DiaryPlacement::TappedToContinue)
        .Action("OpenAnimationFinished", &DiaryPlacement::OpenAnimationFinished)
        .Action("PageTurnAnimationFinished", &DiaryPlacement::PageTurnAnimationFinished)
        .Action("CloseAnimationFinished", &DiaryPlacement::CloseAnimationFinished);
}

void DiaryPlacement::WhenEnabled() {
    // AllowEnable and UseTeletype have to be set before the object is enabled, as the page is
    // shown from within this call.
    if (AllowEnable)
        ShowDiaryPage();
}

// The first pictures are not complete.
void DiaryPlacement::EachFrame() {
    // Counts only while the picture is hidden: frames 1 and 2 pass, and the third switches it on.
    if (m_image && !m_image->IsEnabled() && ++m_enableDelay > kFramesBeforeShown)
        m_image->SetEnabled(true);
}

void DiaryPlacement::EnableCameras(bool enable) {
    GeneralHelpers::EnableObject(m_diaryCameraController.Get(), enable);
    GeneralHelpers::EnableObject(m_pageCameraController.Get(), enable);
}

// While it moves the book is drawn in every frame, then until its picture is complete.
void DiaryPlacement::DrawBook(bool moves) {
    if (m_diaryCameraController)
        m_diaryCameraController->RequestForFrames("animation", moves ? 0 : kFramesAfterwards);
}

void DiaryPlacement::DrawPage(bool changes) {
    // The page has a camera and a key of its own, so it can rest while the book still moves.
    if (m_pageCameraController)
        m_pageCameraController->RequestForFrames("teletype", changes ? 0 : kFramesAfterwards);
}

void DiaryPlacement::WhenDisabled() {
    EnableCameras(false);
    // Released here too, because the diary may be disabled before its closing animation has ended,
    // and the input would stay blocked.
    if (m_diaryHandler)
        m_diaryHandler->EnableInputBlocker(false);
    // Writing out holds for one showing and has to be asked for again.
    UseTeletype = false;
}

void DiaryPlacement::PutOnCover() {
    auto* const book = m_diaryAnimator ? m_diaryAnimator->GetComponentInChildren<engine::MeshRenderer>(true) : nullptr;
    // Only the cover's slot is changed; the other materials of the mesh stay.
    if (book && CoverMaterial)
        book->SetMaterial(size_t(m_coverMaterialIndex), CoverMaterial);
}

void DiaryPlacement::ShowDiaryPage() {
    EnableCameras(true);
    PutOnCover();
    m_enableDelay = 0;
    // Hidden again at each showing, so the picture of the last time does not flash up before the
    // cameras have drawn.
    GeneralHelpers::Enable(m_image.Get(), false);
    DrawBook(true);
    // The page does not change while the book opens, so a few frames are enough for it.
    DrawPage(false);
    if (m_diaryHandler) {
        m_diaryHandler->EnableInputBlocker(true);
        // With nothing to write out, the full text must be there before the book opens. Otherwise
        // it stays hidden until the animation has finished.
        if (!UseTeletype)
            m_diaryHandler->SkipTeletype();
    }
    GeneralHelpers::Enable(m_toBeContinued.Get(), EndOfDiary);
    GeneralHelpers::Enable(m_tapToContinue.Get(), false);
    // No tap is taken while the book opens; OpenAnimationFinished gives the button back.
    GeneralHelpers::Enable(m_tapToContinueButton.Get(), false);
    if (m_diaryAnimator)
        m_diaryAnimator->SetTrigger("Open");
    AudioHandler::Play(m_openAudio);
}

void DiaryPlacement::OpenAnimationFinished() {
    DrawBook(false);
    // The button comes before the prompt, so a tap can already cut the writing short.
    GeneralHelpers::Enable(m_tapToContinueButton.Get(), true);
    if (!UseTeletype || !m_diaryHandler || EndOfDiary)
        return TeletypeFinished();
    DrawPage(true);
    // The page is seen through the book, so both have to be drawn while the text grows.
    DrawBook(true);
    m_diaryHandler->BeginTeletype(engine::Bind<&DiaryPlacement::TeletypeFinished>(this));
}

void DiaryPlacement::TeletypeFinished() {
    DrawPage(false);
    DrawBook(false);
    GeneralHelpers::Enable(m_tapToContinue.Get(), true);
}

void DiaryPlacement::TappedToContinue() {
    // Read before anything changes, since the prompt is switched a few lines below.
    const bool closes = IsPromptShown();
    DiaryTappedToContinue.Raise(!closes);
    GeneralHelpers::Enable(m_tapToContinue.Get(), !closes);
    if (!closes) {
        if (m_diaryHandler)
            m_diaryHandler->SkipTeletype();
        // A page that is skipped does not call back, so the end of the writing is handled here. It
        // also brings up the prompt, and the next tap closes.
        return TeletypeFinished();
    }
    DrawBook(true);
    // A second tap during the closing would otherwise start it again.
    GeneralHelpers::Enable(m_tapToContinueButton.Get(), false);
    if (m_diaryAnimator)
        m_diaryAnimator->SetTrigger("Close");
    AudioHandler::Play(m_openAudio);
}

void DiaryPlacement::PageTurnAnimationFinished() {
    DrawBook(false);
    AudioHandler::Play(m_closeAudio);
}

void DiaryPlacement::CloseAnimationFinished() {
    // The popup goes only now, so that the closing of the book can be seen to its end.
    if (m_popup)
        m_popup->Close();
    if (m_diaryHandler)
        m_diaryHandler->EnableInputBlocker(false);
}

} // namespace game
