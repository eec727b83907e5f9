// What analytics asks of the rest of the game.
#pragma once
#include "framework/Service.h"

#include <optional>
#include <string>

namespace game {

// By itself there is neither a tutorial nor a level.
class AnalyticsServices : public Service<AnalyticsServices> {
public:
    // The tutorial that every player begins with is on.
    virtual bool IsInStartingTutorial() { return false; }
    // "tutorial-step"; empty for none.
    virtual std::string GetTutorialStep() { return {}; }
    virtual std::optional<float> GetDifficulty() { return {}; }
};

} // namespace game
