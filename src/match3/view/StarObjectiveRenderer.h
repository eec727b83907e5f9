// The goals that are worth stars together: a row of their pictures, and as many stars.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/DesignerEvent.h"
#include "engine/data/Template.h"

#include <vector>

namespace engine {
class Image;
}

namespace game {

class ObjectiveRenderer;

class StarObjectiveRenderer final : public engine::Component {
public:
    static void Describe(engine::Describer<StarObjectiveRenderer>& type);
    void WhenEnabled() override { SetStarColour(m_incompleteStarColour); }

    // One more picture at the end of the row.
    ObjectiveRenderer& AddObjective();
    // At least one. Without a picture of a star the row shows none.
    void SetNoofStars(int count);
    void ShowStarImage(bool show);
    // All its goals are done.
    void Achieved();

private:
    void SetStarColour(const engine::Colour& colour);

    engine::Ref<engine::Image> m_star;
    engine::Ref<engine::SceneObject> m_objectivesPanel;
    engine::Asset<engine::Template> m_referenceObjectiveRenderer;
    engine::Colour m_incompleteStarColour;
    engine::Colour m_completeStarColour;
    engine::DesignerEvent<> m_completeEvent;
    std::vector<engine::Ref<engine::Image>> m_starClones;
};

} // namespace game
