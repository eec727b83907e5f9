#include "services/LoadingScreenController.h"

#include "engine/animation/Animator.h"

namespace game {

void LoadingScreenController::Describe(engine::Describer<LoadingScreenController>& type) {
    type.Base<Component>();
}

engine::Routine LoadingScreenController::Show() {
    GetObject().SetActive(true);
    co_yield Play("Show");
}

engine::Routine LoadingScreenController::Hide() {
    co_yield Play("Hide");
    GetObject().SetActive(false);
}

engine::Routine LoadingScreenController::Play(std::string_view state) {
    engine::Animator& animator = *GetComponent<engine::Animator>();
    animator.Play(state);
    while (!animator.HasEnded(state))
        co_yield engine::NextFrame();
}

} // namespace game
