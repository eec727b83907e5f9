// Shows the goals and the score that Match3ObjectiveSet counts, as far as the player has seen them happen.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/Template.h"

#include <vector>

namespace game {

class Match3Objective;
class Match3ObjectiveSet;
class Match3ScoreBarRenderer;
class ObjectiveRenderer;
class StarObjectiveRenderer;
class TileRenderer;
enum class OffBoardBoosterType : int32_t;

class ObjectivesHud final : public engine::Component {
public:
    static void Describe(engine::Describer<ObjectivesHud>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    // None for an objective that is not on the screen.
    ObjectiveRenderer* FindRenderer(const Match3Objective& objective) const;

private:
    struct Goal {
        Match3Objective* objective;
        engine::Ref<ObjectiveRenderer> renderer;
        size_t row;
    };

    void Listen(bool on);
    void ObjectivesChanged();
    void RenderedScoreChanged(int score);
    void TileRemoved(TileRenderer& renderer, bool scoring);
    void TileSpawned(TileRenderer& renderer, bool scoring);
    void FloatyScored(TileRenderer& renderer, int points);
    void Count(TileRenderer& renderer, bool spawned);
    void BoosterTriggered(OffBoardBoosterType type);
    void CompleteTickAppears(ObjectiveRenderer& renderer);

    engine::Ref<Match3ObjectiveSet> m_objectiveSet;
    engine::Ref<Match3ScoreBarRenderer> m_scoreBarRenderer;
    engine::Asset<engine::Template> m_referenceStarObjectiveRenderer;
    engine::Ref<engine::SceneObject> m_rowsParent;

    std::vector<engine::Ref<StarObjectiveRenderer>> m_rows; // one for each star objective
    std::vector<Goal> m_goals;
};

} // namespace game
