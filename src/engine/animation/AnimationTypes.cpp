#include "engine/animation/AnimationTypes.h"

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/ParticleGraphic.h"
#include "engine/animation/TrailGraphic.h"
#include "engine/canvas/Control.h"
#include "engine/core/Frame.h"
#include "engine/data/Content.h"

namespace engine {

namespace {

void SetTrigger(SceneObject& object, std::string_view trigger, bool isSet) {
    if (auto* animator = object.GetComponent<Animator>())
        isSet ? animator->SetTrigger(trigger) : animator->ResetTrigger(trigger);
}

} // namespace

void RegisterAnimationTypes() {
    RegisterTypes<Animator, StateBehaviour, ParticleSystem, ParticleGraphic, TrailGraphic>();
    RegisterContent<AnimationClip, "animations/clips">();
    RegisterContent<AnimatorController, "animations">();
    RegisterContent<ParticleSettings, "effects">();
    AddFrameStep(FrameStep::Animators, &StepAnimators);
    Control::SetTriggerSetter(&SetTrigger);
}

} // namespace engine
