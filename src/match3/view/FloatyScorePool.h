// The points that rise from a tile.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/Template.h"

#include <vector>

namespace engine {
class Text;
}

namespace game {

class TileRenderer;

// At the top of the label's template. Its animation plays while it is shown.
class FloatyScoreLabel final : public engine::Component {
public:
    static void Describe(engine::Describer<FloatyScoreLabel>& type);

    // Shows the points in the colour of the tile, for a while.
    void Setup(int points, const TileRenderer& renderer, engine::Delegate<FloatyScoreLabel&> onComplete);

private:
    engine::Routine Run(engine::Delegate<FloatyScoreLabel&> onComplete);

    engine::Ref<engine::Text> m_numberText;
    float m_lifetime = 2;
};

class FloatyScorePool final : public engine::Component {
public:
    static void Describe(engine::Describer<FloatyScorePool>& type);

    FloatyScoreLabel* CreateFloatyScore(const TileRenderer& renderer, int points, engine::Vector3 position);

private:
    void MakeLabels();
    engine::Vector3 FindFreePlace(engine::Vector3 position) const;
    void ReturnFloatyToPool(FloatyScoreLabel& label) { m_floatyScorePool.push_back(&label); }

    engine::Asset<engine::Template> m_reference;
    engine::Ref<engine::SceneObject> m_inactiveParent; // of all labels
    int m_poolStartSize = 50;
    std::vector<engine::Ref<FloatyScoreLabel>> m_floatyScorePool;
};

} // namespace game
