#include "tournaments/TournamentTypes.h"

#include "tournaments/FacebookManager.h"

namespace game {

void RegisterTournamentTypes() {
    engine::RegisterTypes<FacebookManager, InGameFacebookManager>();
}

} // namespace game
