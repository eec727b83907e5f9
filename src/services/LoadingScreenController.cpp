#include "services/LoadingScreenController.h"

#include "engine/animation/Animator.h"

namespace game {

engine::Routine CurtainLoadingScreen::Show() {
    GetObject().SetActive(true);
    co_yield Play("Show");
}

engine::Routine CurtainLoadingScreen::Hide() {
    co_yield Play("Hide");
    GetObject().SetActive(false);
}

engine::Routine CurtainLoadingScreen::Play(std::string_view state) {
    engine::Animator& animator = *GetComponent<engine::Animator>();
    animator.Play(state);
    while (!animator.HasEnded(state))
        co_yield engine::NextFrame();
}

} // namespace game
