// The score as a bar with a star at each score that earns one.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/Template.h"

#include <span>
#include <string>
#include <vector>

namespace engine {
class Sprite;
class Slider;
class Text;
} // namespace engine

namespace game {

class Match3ScoreBarRenderer final : public engine::Component {
public:
    static void Describe(engine::Describer<Match3ScoreBarRenderer>& type);
    void EachFixedStep() override;

    // The scores in rising order, at least one. With texts each star has its own; with a picture it shows that one.
    void Setup(std::vector<int> starScoreValues, bool showNumber, std::span<const std::string> starTexts = {},
               const engine::Asset<engine::Sprite>& starImage = {});
    // The number changes at once, the bar follows.
    void SetScore(int score);
    // The marker of a star that was reached.
    engine::SceneObject* GetStarObject(int index) const { return m_stars[size_t(index)].got.Get(); }
    // Points at the next star when moves have run out; false calms it.
    void BounceFirstUnfilledStar(bool bounce);

private:
    struct Star {
        engine::Ref<engine::SceneObject> off;
        engine::Ref<engine::SceneObject> got;
    };

    void MakeStars(std::span<const std::string> texts, const engine::Asset<engine::Sprite>& image);
    void SetStarPositions();
    void Reset();
    void ShowStar(size_t index, bool got);

    engine::Ref<engine::Slider> m_slider;
    engine::Ref<engine::Text> m_numberText;
    engine::Ref<engine::RectTransform> m_starsParent; // spans the bar
    engine::Asset<engine::Template> m_referenceOffStar;
    engine::Asset<engine::Template> m_referenceGotStar;
    float m_homingFraction = 0.2f; // of the way that is left, in a fixed step

    std::vector<Star> m_stars;
    std::vector<int> m_starScoreValues;
    int m_targetSliderScore = 0;
    int m_sliderScore = 0;
};

} // namespace game
