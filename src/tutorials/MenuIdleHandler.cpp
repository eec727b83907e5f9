/*
 * Counts how long the player leaves the menu alone and then puts a finger on the play button. Each
 * frame it first checks that the step could be shown at all, then either clears the count or adds
 * to it, and shows the finger once the limit is reached.
 */
#include "tutorials/MenuIdleHandler.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "ui/PopupManager.h"

namespace game {

void MenuIdleHandler::Describe(engine::Describer<MenuIdleHandler>& type) {
    type.Base<Component>()
        .Field<&MenuIdleHandler::m_idleTimeAddition>("m_idleTimeAddition")
        .Field<&MenuIdleHandler::m_playButton>("m_playButton");
}

float MenuIdleHandler::GetMaxIdleTime() const {
    // With the default of 8 seconds, 5 completed levels make 13; without a tracker the addition
    // stands alone.
    return m_idleTimeAddition + float(DiaryManager::ProgressTracker() ? DiaryManager::ProgressTracker()->CompletedLevels() : 0);
}

void MenuIdleHandler::EachFrame() {
    FtueHelper* const helper = FtueHelper::Instance();
    // A running tutorial leaves the count as it is: it is neither raised nor cleared.
    if (!helper || !m_playButton || FtueManager::IsRunning())
        return;
    const bool isWaited = m_playButton->GetObject().IsActiveInHierarchy() && !PopupManager::IsAnyOpen() &&
                          DiaryManager::IsInState(DiaryManager::EDiaryManagerState::ReadyToPlayLevel);
    if (engine::Input::WasPressed() || !isWaited) {
        m_currentIdleTime = 0;
        // The flag is true only for a finger shown from here, so one that something else put up is
        // not hidden.
        if (std::exchange(m_showingFtueFinger, false))
            helper->HideFinger();
        return;
    }
    m_currentIdleTime += engine::Clock::GetDeltaTime();
    if (m_showingFtueFinger || m_currentIdleTime < GetMaxIdleTime())
        return;
    // Setting the flag afterwards keeps this from being called again every frame.
    helper->ShowFingerOnRect(*m_playButton, false);
    m_showingFtueFinger = true;
}

} // namespace game
