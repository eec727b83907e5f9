#include "match3/play/ScoringInterface.h"

namespace game {

void ScoringInterface::Describe(engine::Describer<ScoringInterface>& type) {
    type.Base<Component>();
}

void ScoringInterface::OnAllObjectivesCompleted() {
    m_allObjectivesCompleted = true;
    AllObjectivesCompleted.Raise();
}

} // namespace game
