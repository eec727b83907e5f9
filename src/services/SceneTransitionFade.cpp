#include "services/SceneTransitionFade.h"

#include "engine/core/Clock.h"
#include "services/SceneController.h"

namespace game {

void SceneTransitionFade::Describe(engine::Describer<SceneTransitionFade>& type) {
    type.Base<Component>()
        .Field<&SceneTransitionFade::m_fadeSpeed>("m_fadeSpeed")
        .Field<&SceneTransitionFade::m_dimmer>("m_dimmer")
        .Action("Transition", &SceneTransitionFade::Transition);
}

void SceneTransitionFade::Transition(bool hideAtEnd) {
    if (!m_dimmer)
        return;
    StopAllRoutines();
    DoingTransition = true;
    m_dimmer->SetAlpha(0);
    m_dimmer->GetObject().SetActive(true);
    StartRoutine(Run(hideAtEnd));
}

engine::Routine SceneTransitionFade::Run(bool hideAtEnd) {
    while (m_dimmer->GetAlpha() < 1) {
        m_dimmer->SetAlpha(std::min(m_dimmer->GetAlpha() + m_fadeSpeed * engine::Clock::GetDeltaTime(), 1.f));
        co_yield engine::NextFrame();
    }
    while (!hideAtEnd && m_dimmer->GetAlpha() > 0) {
        if (!SceneController::IsLoading())
            m_dimmer->SetAlpha(std::max(m_dimmer->GetAlpha() - m_fadeSpeed * engine::Clock::GetDeltaTime(), 0.f));
        co_yield engine::NextFrame();
    }
    End();
}

void SceneTransitionFade::End() {
    DoingTransition = false;
    m_dimmer->GetObject().SetActive(false);
}

void SceneTransitionFade::WhenDisabled() {
    if (!m_dimmer)
        return;
    m_dimmer->SetAlpha(0);
    if (DoingTransition)
        End();
}

} // namespace game
