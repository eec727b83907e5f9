#include "diary/DiaryPlacement.h"

#include "diary/DiaryHandler.h"
#include "framework/GeneralHelpers.h"
#include "services/AudioHandler.h"

namespace game {

void DiaryPlacement::Describe(engine::Describer<DiaryPlacement>& type) {
    type.Base<Component>()
        .Field<&DiaryPlacement::m_tapToContinue>("m_tapToContinue")
        .Field<&DiaryPlacement::m_tapToContinueButton>("m_tapToContinueButton")
        .Field<&DiaryPlacement::m_diaryHandler>("m_diaryHandler")
        .Field<&DiaryPlacement::m_toBeContinued>("m_toBeContinued")
        .Field<&DiaryPlacement::m_popup>("m_popup")
        .Field<&DiaryPlacement::m_diaryAnimator>("m_diaryAnimator")
        .Field<&DiaryPlacement::m_openAudio>("m_openAudio")
        .Field<&DiaryPlacement::m_closeAudio>("m_closeAudio")
        .Action("TappedToContinue", &DiaryPlacement::TappedToContinue)
        .Action("OpenAnimationFinished", &DiaryPlacement::OpenAnimationFinished)
        .Action("PageTurnAnimationFinished", &DiaryPlacement::PageTurnAnimationFinished)
        .Action("CloseAnimationFinished", &DiaryPlacement::CloseAnimationFinished);
}

void DiaryPlacement::WhenEnabled() {
    if (AllowEnable)
        ShowDiaryPage();
}

void DiaryPlacement::WhenDisabled() {
    if (m_diaryHandler)
        m_diaryHandler->EnableInputBlocker(false);
    UseTeletype = false;
}

void DiaryPlacement::ShowDiaryPage() {
    if (m_diaryHandler) {
        m_diaryHandler->EnableInputBlocker(true);
        if (!UseTeletype)
            m_diaryHandler->SkipTeletype();
    }
    GeneralHelpers::Enable(m_toBeContinued.Get(), EndOfDiary);
    GeneralHelpers::Enable(m_tapToContinue.Get(), false);
    GeneralHelpers::Enable(m_tapToContinueButton.Get(), false);
    if (m_diaryAnimator)
        m_diaryAnimator->SetTrigger("Open");
    AudioHandler::Play(m_openAudio);
}

void DiaryPlacement::OpenAnimationFinished() {
    GeneralHelpers::Enable(m_tapToContinueButton.Get(), true);
    if (UseTeletype && m_diaryHandler && !EndOfDiary)
        m_diaryHandler->BeginTeletype(engine::Bind<&DiaryPlacement::TeletypeFinished>(this));
    else
        TeletypeFinished();
}

void DiaryPlacement::TeletypeFinished() {
    GeneralHelpers::Enable(m_tapToContinue.Get(), true);
}

void DiaryPlacement::TappedToContinue() {
    const bool closes = IsPromptShown();
    DiaryTappedToContinue.Raise(!closes);
    GeneralHelpers::Enable(m_tapToContinue.Get(), !closes);
    if (!closes) {
        if (m_diaryHandler)
            m_diaryHandler->SkipTeletype();
        return;
    }
    GeneralHelpers::Enable(m_tapToContinueButton.Get(), false);
    if (m_diaryAnimator)
        m_diaryAnimator->SetTrigger("Close");
    AudioHandler::Play(m_openAudio);
}

void DiaryPlacement::PageTurnAnimationFinished() {
    AudioHandler::Play(m_closeAudio);
}

void DiaryPlacement::CloseAnimationFinished() {
    if (m_popup)
        m_popup->Close();
    if (m_diaryHandler)
        m_diaryHandler->EnableInputBlocker(false);
}

} // namespace game
