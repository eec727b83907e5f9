// Leads the player from level to level while there is no menu to choose from: the first level of the story without a result is next.
#pragma once
#include "engine/core/Component.h"

namespace game {

class LevelRoad final : public engine::Component {
public:
    static void Describe(engine::Describer<LevelRoad>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    engine::Routine Run();
    bool OnLevelOver();

    bool m_levelIsOver = false;
};

} // namespace game
