/*
 * Ties the animation components to the rest of the engine: it registers their types, content
 * folders and frame steps, and gives Control a function for setting triggers. Bone motions get a
 * loader that picks one motion out of a model file. That loader keeps the model in a list shared
 * with CloseFiles, which empties it as a frame step.
 */
#include "engine/animation/AnimationTypes.h"

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/ParticleGraphic.h"
#include "engine/animation/ParticleRenderer.h"
#include "engine/animation/TrailGraphic.h"
#include "engine/canvas/Control.h"
#include "engine/core/Frame.h"
#include "engine/data/Content.h"
#include "engine/data/Files.h"
#include "engine/display/Model.h"

#include <algorithm>
#include <vector>

namespace engine {

namespace {

// An object without an Animator is passed over in silence.
void SetTrigger(SceneObject& object, std::string_view trigger, bool isSet) {
    if (auto* animator = object.GetComponent<Animator>())
        isSet ? animator->SetTrigger(trigger) : animator->ResetTrigger(trigger);
}

// The files of this frame. Whoever asks for one of a file's motions asks for the others next, and a file is slow to read.
std::vector<Asset<Model>>& GetOpenFiles() {
    static auto* const files = new std::vector<Asset<Model>>;
    return *files;
}
void CloseFiles() {
    GetOpenFiles().clear();
}

// "characters/woman/waltz": the motion "waltz" of the model "characters/woman".
std::shared_ptr<void> LoadBoneMotion(std::string_view name) {
    // Without a slash the model name is empty and the motion is the whole text, since npos + 1
    // wraps round to 0.
    const size_t slash = name.rfind('/');
    const Asset<Model> model(name.substr(0, slash == std::string_view::npos ? 0 : slash));
    if (!model)
        return nullptr;
    // A second motion of the same model finds it here already, so it is held once.
    if (std::ranges::find(GetOpenFiles(), model) == GetOpenFiles().end())
        GetOpenFiles().push_back(model);
    const auto motion = std::ranges::find(model->motions, name.substr(slash + 1), &Model::Motion::name);
    return motion == model->motions.end() ? nullptr : motion->motion;
}

} // namespace

void RegisterAnimationTypes() {
    SetAssetLoader<BoneMotion>(&LoadBoneMotion);
    RegisterTypes<Animator, StateBehaviour, ParticleSystem, ParticleGraphic, ParticleRenderer, TrailGraphic>();
    RegisterContent<AnimationClip, "animations/clips">();
    RegisterContent<AnimatorController, "animations">();
    RegisterContent<ParticleSettings, "effects">();
    AddFrameStep(FrameStep::Animators, &StepAnimators);
    AddFrameStep(FrameStep::Animators, &CloseFiles);
    Control::SetTriggerSetter(&SetTrigger);
}

} // namespace engine
