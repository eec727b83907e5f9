/*
 * Makes the components of the cups known to the engine in one call: the page, its managers, the
 * leaderboards, the friends' part and what is shown in a level. A new component of this kind
 * belongs in the same list.
 */
#include "tournaments/TournamentTypes.h"

#include "engine/data/Content.h"
#include "tournaments/TournamentDanceDisplay.h"
#include "tournaments/TournamentInfoPopup.h"
#include "tournaments/TournamentMatch3Results.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/TournamentTicketsManager.h"
#include "tournaments/TournamentUIManager.h"
#include "tournaments/friends/FacebookBotsManager.h"
#include "tournaments/friends/FacebookLeaderboard.h"
#include "tournaments/friends/FacebookLeaderboardPopup.h"
#include "tournaments/leaderboards/TournamentLeaderboard.h"
#include "tournaments/level/TournamentObjectivePanel.h"
#include "tournaments/level/TournamentObjectiveSetRenderer.h"
#include "tournaments/level/TournamentScoringInterface.h"

namespace game {

void RegisterTournamentTypes() {
    engine::RegisterTypes<FacebookBotsManager, FacebookLeaderboard, FacebookLeaderboardPopup, LeaderboardPlayer,
                          TournamentDanceDisplay, TournamentInfoPopup, TournamentLeaderboard, TournamentMatch3Results,
                          TournamentObjectivePanel, TournamentObjectiveSetRenderer, TournamentPlayer, TournamentScoringInterface,
                          TournamentScreen, TournamentTicketsManager, TournamentUIManager>();
    // The setup of the fake players is registered as a table, apart from the components above, so
    // it must not move into their list.
    engine::RegisterTable<FakePlayersFacebookLeaderboardSetup>();
}

} // namespace game
