// What the client of the backend asks of the rest of the game.
#pragma once
#include "backend/ExternalIDStructure.h"
#include "engine/core/Routine.h"
#include "framework/Service.h"

#include <optional>

namespace game {

struct CloudSyncOutcome;

// By itself nobody is logged in anywhere, nothing is on the screen and nobody listens. The start of the game fills in the rest.
class BackendServices : public Service<BackendServices> {
public:
    // The account that the player is logged in to, if any.
    virtual std::optional<ExternalIDStructure> GetSocialAccount() { return {}; }
    // What only this phone has of the player goes to the backend, as far as the line lets it: another one's save is to take its
    // place.
    virtual engine::Routine BringScore() { co_return; }
    // False when that has taken so long that the player has gone on with the present save.
    virtual bool IsChoiceAwaited() { return true; }
    // Another save is to take the place of the present one. Ends once the player no longer sees the menu.
    virtual engine::Routine HideMenu() { co_return; }
    // It has, and the menu begins anew.
    virtual void OpenMenu() {}
    // True when the menu, or the next one, takes the result of a sync, to ask or tell the player first.
    virtual bool ShowCloudSyncResult(const std::shared_ptr<CloudSyncOutcome>& /*result*/) { return false; }
    // The player has a choice between several profiles, for when the menu opens.
    virtual void KeepForMenu(const std::shared_ptr<CloudSyncOutcome>& /*result*/) {}
    // The kind of tournament that fits the player's dance rank.
    virtual std::string GetTournamentDanceStarConfig() { return {}; }

    // Marks builds that get other answers than the rest; empty for none.
    virtual std::string GetAppVersionTag() { return {}; }
    virtual bool HasAgreedToTerms() { return false; }
    virtual void BeginAnalytics(const std::string& /*ostrelID*/) {}
    virtual void ReportNewPlayer() {}
};

} // namespace game
