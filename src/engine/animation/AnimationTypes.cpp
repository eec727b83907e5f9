#include "engine/animation/AnimationTypes.h"

#include "engine/animation/Animator.h"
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

} // namespace

void RegisterAnimationTypes() {
    RegisterTypes<Animator, StateBehaviour>();
    SetAssetLoader<AnimationClip>(&Load<AnimationClip, "animations/clips">);
    SetAssetLoader<AnimatorController>(&Load<AnimatorController, "animations">);
    AddFrameStep(FrameStep::Animators, &StepAnimators);
}

} // namespace engine
