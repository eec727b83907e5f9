// What a change of scenes waits for and tells, of the features above.
#pragma once
#include "framework/Service.h"

#include <string>

namespace game {

// By itself nothing is waited for.
class SceneServices : public Service<SceneServices> {
public:
    // What the player sees after the start. Asked while the player's own file is known, and again when the account is.
    virtual std::string GetFirstScene() { return "Menu"; }
    // Where that is, if not where the player was last.
    virtual std::string GetFirstPlace() { return {}; }
    // The start-up sequence has not come to its end.
    virtual bool IsBooting() { return false; }
    // The dancers are still learning the steps of a dance.
    virtual bool IsLoadingDance() { return false; }
    // Everything else is there: clothes may be changed now. They are before the player sees the dancers.
    virtual void AllowCostumeSwaps() {}
    virtual bool IsSwappingCostumes() { return false; }
    // Another place is loaded: its cameras.
    virtual void EnvironmentChanged(const std::string& /*environment*/) {}
    // Just before the player sees the place: its time of day and weather.
    virtual void PrepareEnvironment() {}
    // The level can't be read: the player gets back to the menu.
    virtual void TurnBack() {}
};

} // namespace game
