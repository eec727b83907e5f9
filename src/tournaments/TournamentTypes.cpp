#include "tournaments/TournamentTypes.h"

namespace game {

void RegisterTournamentTypes() {}

} // namespace game
