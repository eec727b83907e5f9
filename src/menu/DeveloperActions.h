// What the developers' menu can do to the player and the game.
#pragma once
#include "engine/core/Component.h"

#include <string>

namespace game {

class DeveloperActions final : public engine::Component {
public:
    static void Describe(engine::Describer<DeveloperActions>& type);

    void Give(std::string itemAndCount); // "coins 1000"; a negative number takes
    void SetTimeScale(float scale);
    void ForgetTerms(); // they are asked for at the next start
    void SkipTutorials();
    void ShowNextPresent();                    // of the calendar
    void ChangePlace(std::string environment); // "BG02"
};

} // namespace game
