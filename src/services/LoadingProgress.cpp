#include "services/LoadingProgress.h"

#include "engine/core/Maths.h"

namespace game {

void LoadingBarProgress::SetProgress(ELoadingBarPhase phase, float progress) {
    if (int(phase) < m_currentPhase)
        return;
    m_currentPhase = int(phase);
    m_currentPhaseProgress = engine::Clamp01(progress);
}

float LoadingBarProgress::GetOverallProgress() const {
    return (float(m_currentPhase) + m_currentPhaseProgress) / float(ELoadingBarPhase::Count);
}

} // namespace game
