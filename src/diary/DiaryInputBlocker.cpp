#include "diary/DiaryInputBlocker.h"

#include "framework/InstantMessageSystem.h"

namespace game {

void DiaryInputBlocker::Describe(engine::Describer<DiaryInputBlocker>& type) {
    type.Base<Component>().Field<&DiaryInputBlocker::m_inputBlocker>("m_inputBlocker");
}

void DiaryInputBlocker::SetState(int state) {
    const bool wasBlocking = IsBlocking();
    ms_state = state;
    if (IsBlocking() != wasBlocking)
        InstantMessageSystem::SendMessage(INPUT_BLOCKER_UPDATE);
}

void DiaryInputBlocker::WhenStarted() {
    InstantMessageSystem::AddListener(INPUT_BLOCKER_UPDATE, engine::Bind<&DiaryInputBlocker::Apply>(this));
    Apply();
}

void DiaryInputBlocker::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(INPUT_BLOCKER_UPDATE, engine::Bind<&DiaryInputBlocker::Apply>(this));
}

bool DiaryInputBlocker::Apply() {
    if (m_inputBlocker)
        m_inputBlocker->SetEnabled(IsBlocking());
    return false; // there may be other shields
}

} // namespace game
