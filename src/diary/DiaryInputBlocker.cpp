/*
 * Keeps one set of flags for all shields and tells them by message when blocking begins or ends;
 * each shield then switches its own graphic in Apply.
 */
#include "diary/DiaryInputBlocker.h"

#include "diary/DiaryManager.h"
#include "engine/core/Log.h"
#include "framework/InstantMessageSystem.h"

namespace game {

void DiaryInputBlocker::Describe(engine::Describer<DiaryInputBlocker>& type) {
    type.Base<Component>().Field<&DiaryInputBlocker::m_inputBlocker>("m_inputBlocker");
}

void DiaryInputBlocker::SetState(int state) {
    // Only the step between no flag and some flag is news: from 1 to 3 and on to 2 nothing is
    // sent, from 2 to 0 it is.
    const bool wasBlocking = IsBlocking();
    ms_state = state;
    if (IsBlocking() != wasBlocking)
        InstantMessageSystem::SendMessage(INPUT_BLOCKER_UPDATE);
}

void DiaryInputBlocker::WhenStarted() {
    InstantMessageSystem::AddListener(INPUT_BLOCKER_UPDATE, engine::Bind<&DiaryInputBlocker::Apply>(this));
    // Flags may have been set before this shield could listen.
    Apply();
    if (!DiaryManager::Instance())
        engine::LogError("Nobody tells the story in this menu");
}

void DiaryInputBlocker::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(INPUT_BLOCKER_UPDATE, engine::Bind<&DiaryInputBlocker::Apply>(this));
}

bool DiaryInputBlocker::Apply() {
    const bool isTold = DiaryManager::Instance(); // nobody else would ever let go
    if (m_inputBlocker)
        m_inputBlocker->SetEnabled(IsBlocking() && isTold);
    return false; // there may be other shields
}

} // namespace game
