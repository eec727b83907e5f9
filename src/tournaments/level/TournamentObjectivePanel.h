// The card that opens a cup's level: what brings points, in words and pictures.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/Template.h"

#include <vector>

namespace engine {
class Text;
} // namespace engine

namespace game {

class TournamentObjectiveSet;

class TournamentObjectivePanel final : public engine::Component {
public:
    static void Describe(engine::Describer<TournamentObjectivePanel>& type);

    void SetupBannerText(const TournamentObjectiveSet& objectives);
    // With their pictures.
    void SetupObjectives(const TournamentObjectiveSet& objectives);
    void Clear();

private:
    engine::Asset<engine::Template> m_templateObjective;
    engine::Ref<engine::Text> m_levelIDBannerText; // of other modes
    engine::Ref<engine::Text> m_objectivesBannerText;
    engine::Ref<engine::SceneObject> m_objectiveHolder;

    std::vector<engine::Ref<engine::SceneObject>> m_objectives;
};

} // namespace game
