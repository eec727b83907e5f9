// Parts of the menu that come only from a certain level of the story on.
#pragma once
#include "engine/core/Component.h"

namespace game {

// Stands once in the menu's scene and follows the story. What is registered stays with the program: who registers something
// unregisters when destroyed.
class AfterLevelHelper final : public engine::Component {
public:
    using Action = engine::Delegate<>;
    static void Describe(engine::Describer<AfterLevelHelper>& type);

    // Calls it once, as soon as the player has come to that level: now, if that is so already.
    static void RegisterOnPassedLevel(int level, const Action& action);
    static void UnregisterOnPassedDay(int level, const Action& action);

    void WhenCreated() override;
    void WhenDestroyed() override;

private:
    engine::Routine CheckCurrentLevel();
    bool TodayUpdated();
};

} // namespace game
