// Spells out the name of a dance step, letter by letter, when the couple dances it.
#pragma once
#include "engine/canvas/Image.h"
#include "match3/rules/TileColour.h"

namespace engine {
class Animator;
class Text;
} // namespace engine

namespace game {

struct DanceStepDefinition;

class BucketUsedBanner final : public engine::Component {
public:
    static void Describe(engine::Describer<BucketUsedBanner>& type);

    // It stays hidden until it is triggered.
    void Setup(const DanceStepDefinition& step, TileColour colour);
    void Trigger();

private:
    engine::Routine Reveal();

    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Image> m_tintImage;
    engine::Ref<engine::Image> m_tintImageBG;
    engine::Ref<engine::Text> m_moveNameText;
    float m_textRevealDelay = 0.1f; // as a part of the animation
    int m_framesPerCharReveal = 2;
};

} // namespace game
