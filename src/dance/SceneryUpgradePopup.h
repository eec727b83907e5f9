// Lets the player choose between new pieces of scenery, each of which is tried out at once.
#pragma once
#include "player/SavedChoices.h"
#include "ui/Popup.h"

#include <vector>

namespace game {

class SceneryUpgradeManager final : public engine::Component {
public:
    static void Describe(engine::Describer<SceneryUpgradeManager>& type);

    // Each choice is the task of a set with a variant of it. Exactly one of the calls follows: with the choice that was made and
    // saved, or when the player closed the popup without one.
    static void ShowUpgradePopup(const std::vector<PlayerScenery>& choices, engine::Delegate<const PlayerScenery&> onSuccess,
                                 engine::Delegate<> onFailure);
};

} // namespace game
