#include "tournaments/TournamentUIManager.h"

#include "dance/DanceProgressManager.h"

namespace game {

bool TournamentUIManager::AreTournamentsUnlocked() {
    const DanceProgressManager* const ranks = DanceProgressManager::Instance();
    return ranks && ranks->IsProperRank(RankSettings::RankType::Rookie);
}

} // namespace game
