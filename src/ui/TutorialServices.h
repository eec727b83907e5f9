// What the features ask of the tutorials.
#pragma once
#include "engine/core/RectTransform.h"
#include "framework/Service.h"

namespace game {

// By itself there are none.
class TutorialServices : public Service<TutorialServices> {
public:
    virtual bool IsRunning() { return false; }
    // The cup that the player enters is the one that the tutorial is about.
    virtual bool ShouldEnterFtueTournament() { return false; }
    // Who has no ticket left may learn that one is given for free. False when that is known already.
    virtual bool TryStartFreeTournamentEntryFtue() { return false; }

    // A finger and a spotlight on what a player has overlooked. False when nobody can point.
    virtual bool PointAt(engine::RectTransform& /*place*/) { return false; }
    virtual void StopPointing() {}
};

} // namespace game
