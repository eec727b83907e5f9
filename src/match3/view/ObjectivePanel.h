// What a level asks for, outside play: banners at its start, and lists of goals in popups.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/Template.h"
#include "match3/levels/ObjectiveSet.h"
#include "match3/rules/ObjectiveType.h"

#include <vector>

namespace engine {
class Text;
}

namespace game {

class BoardGenerator;
class Match3ObjectiveSet;
class StarObjectiveRenderer;

class ObjectivePanel final : public engine::Component {
public:
    static void Describe(engine::Describer<ObjectivePanel>& type);
    void WhenEnabled() override;

    // The level's number and its first goal.
    void SetupBannerText(const BoardGenerator& level);
    // A row for each star objective. After a lost level only what was missing, in red.
    void SetupObjectives(const ObjectiveSet& objectives, Match3ObjectiveSet* failed = nullptr);
    void ShowStarImages(bool show);
    // What the first of the objectives asks for, in the words that its type has for this banner.
    static void DescribeGoal(engine::Text& text, const ObjectiveSet& objectives, std::string ObjectiveType::*banner);

private:
    void ClearClones();

    engine::Asset<engine::Template> m_referenceStarObjectiveRenderer;
    engine::Ref<engine::SceneObject> m_rowsParent;
    std::vector<engine::Ref<engine::Text>> m_levelIDBannerTexts;
    engine::Ref<engine::Text> m_objectivesBannerText;
    bool m_showsMissing = false; // by itself, of the level that is open

    std::vector<engine::Ref<StarObjectiveRenderer>> m_starObjectiveRenderers;
};

} // namespace game
