// Small helpers of the screens that show what the couple has learnt.
#pragma once
#include "engine/canvas/Image.h"
#include "engine/data/DesignerEvent.h"

namespace game {

struct DanceStepDefinition;

// The picture of a step, pale until it is learnt.
class DiaryDanceStepDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryDanceStepDisplay>& type);
    // True for a step that is learnt.
    bool Setup(const DanceStepDefinition& step);

private:
    engine::Ref<engine::Image> m_danceStepImage;
};

// Hands on that the animation of a new dance is over.
class DiaryDanceAnimationCallbacks final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryDanceAnimationCallbacks>& type);
    void StartAnimationFinished() { m_unlockingAnimationFinished.Raise(); }

private:
    engine::DesignerEvent<> m_unlockingAnimationFinished;
};

} // namespace game
