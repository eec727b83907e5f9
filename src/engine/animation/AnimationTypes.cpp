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

template <class T, FolderName Folder>
std::shared_ptr<void> Load(std::string_view name) {
    auto file = ReadContent(Folder.name, name);
    if (!file)
        return nullptr;
    auto value = std::make_shared<T>();
    value->Read(file->reader, file->json);
    return value;
}

void SetTrigger(SceneObject& object, std::string_view trigger, bool isSet) {
    if (auto* animator = object.GetComponent<Animator>())
        isSet ? animator->SetTrigger(trigger) : animator->ResetTrigger(trigger);
}

} // namespace

void RegisterAnimationTypes() {
    RegisterTypes<Animator, StateBehaviour, ParticleSystem, ParticleGraphic, TrailGraphic>();
    SetAssetLoader<AnimationClip>(&Load<AnimationClip, "animations/clips">);
    SetAssetLoader<AnimatorController>(&Load<AnimatorController, "animations">);
    SetAssetLoader<ParticleSettings>(&LoadContent<ParticleSettings, "effects">);
    AddFrameStep(FrameStep::Animators, &StepAnimators);
    Control::SetTriggerSetter(&SetTrigger);
}

} // namespace engine
