#include "tournaments/TournamentTypes.h"

#include "tournaments/FacebookManager.h"
#include "tournaments/TournamentTicketsManager.h"
#include "tournaments/level/TournamentObjectiveSetRenderer.h"

namespace game {

void RegisterTournamentTypes() {
    engine::RegisterTypes<FacebookManager, InGameFacebookManager, TournamentTicketsManager>();
}

} // namespace game
