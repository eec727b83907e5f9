#include "dance/AnimControlDanceSequence.h"

namespace game {

void AnimControlDanceSequence::Describe(engine::Describer<AnimControlDanceSequence>& type) {
    type.Base<Component>().Field<&AnimControlDanceSequence::m_ID>("m_ID");
}

bool AnimControlDanceSequence::BeginDanceSequence(const Choreography*) {
    if (m_sequenceActive)
        return false;
    m_sequenceActive = true;
    CallLater(1, engine::Bind<&AnimControlDanceSequence::End>(this));
    return true;
}
void AnimControlDanceSequence::SkipSequence() {
    End();
}
void AnimControlDanceSequence::End() {
    if (!m_sequenceActive)
        return;
    m_sequenceActive = false;
    if (!m_ID.empty())
        InstantMessageSystem::SendMessage(GetFinishedInstantMessageKey(m_ID));
}

} // namespace game
