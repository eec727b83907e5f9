// What belongs to one style of dance: the root of the scene that is loaded with it.
#pragma once
#include "dance/Choreography.h"
#include "engine/animation/AnimatorController.h"

namespace game {

// Where the couple stands in that style.
class DanceStyleAnimationParameters final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceStyleAnimationParameters>& type);

    float m_startRotation = 0; // of the couple in levels and choreographies, in degrees
    engine::Vector3 m_maleMenuPosition;
    engine::Vector3 m_femaleMenuPosition;
    bool m_allowAnimatedCameras = false; // the camera may ride on a dancer
};

class DanceAnimContainer final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceAnimContainer>& type);

    engine::Asset<engine::AnimatorController> m_maleAnim;
    engine::Asset<engine::AnimatorController> m_femaleAnim;
    bool m_disableMaleCharacter = false; // it is danced without him
    bool m_disableFemaleCharacter = false;
    engine::Ref<Choreography> m_choreography;
    engine::Ref<Choreography> m_endOfDayChoreographyIntro;
    engine::Ref<Choreography> m_endOfDayChoreographyOutro;
    std::vector<engine::Ref<Choreography>> m_danceBucketUnlock; // by DanceStepDefinition::unlockChoreographyIndex
    engine::Ref<DanceStyleAnimationParameters> m_animParameters;
};

} // namespace game
