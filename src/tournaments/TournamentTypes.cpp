#include "tournaments/TournamentTypes.h"

#include "tournaments/TournamentTicketsManager.h"

namespace game {

void RegisterTournamentTypes() {
    engine::RegisterTypes<TournamentTicketsManager>();
}

} // namespace game
