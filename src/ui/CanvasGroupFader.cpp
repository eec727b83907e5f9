/*
 * Moves the alpha of a canvas group towards zero or back to its first value when one of the
 * configured messages arrives. Both directions meet in FadeTo, which either starts the Fade
 * routine or jumps to the end. The current alpha outlives each routine, so a fade that is
 * interrupted turns round from where it stands.
 */
#include "ui/CanvasGroupFader.h"

#include "engine/core/Clock.h"

namespace game {

using engine::Bind;

void CanvasGroupFader::Describe(engine::Describer<CanvasGroupFader>& type) {
    type.Base<Component>()
        .Field<&CanvasGroupFader::m_canvasGroup>("m_canvasGroup")
        .Field<&CanvasGroupFader::m_fadeOutMessages>("m_fadeOutMessages")
        .Field<&CanvasGroupFader::m_fadeInMessages>("m_fadeInMessages")
        .Field<&CanvasGroupFader::m_fadeInTime>("m_fadeInTime")
        .Field<&CanvasGroupFader::m_fadeOutTime>("m_fadeOutTime");
}

void CanvasGroupFader::WhenCreated() {
    if (!m_canvasGroup)
        m_canvasGroup = GetComponent<engine::CanvasGroup>();
    if (!m_canvasGroup)
        return;
    m_originalActive = m_canvasGroup->GetObject().IsActiveSelf();
    m_originalInteractable = m_canvasGroup->IsInteractable();
    // The alpha to return to is read only here, so one that was caught in the middle of a fade
    // cannot become the original.
    m_currentAlpha = m_targetAlpha = m_originalAlpha = m_canvasGroup->GetAlpha();
    for (const std::string& key : m_fadeOutMessages)
        InstantMessageSystem::AddListener(key, Bind<&CanvasGroupFader::FadeOut>(this));
    for (const std::string& key : m_fadeInMessages)
        InstantMessageSystem::AddListener(key, Bind<&CanvasGroupFader::FadeIn>(this));
}

void CanvasGroupFader::WhenDestroyed() {
    for (const std::string& key : m_fadeOutMessages)
        InstantMessageSystem::RemoveListener(key, Bind<&CanvasGroupFader::FadeOut>(this));
    for (const std::string& key : m_fadeInMessages)
        InstantMessageSystem::RemoveListener(key, Bind<&CanvasGroupFader::FadeIn>(this));
}

bool CanvasGroupFader::FadeOut(const InstantMessageSystem::Parameters* parameters) {
    if (!m_canvasGroup)
        return true;
    // Whether the object is active is noted anew at each fade-out, unlike alpha and
    // interactability, which FadeIn restores as they were at creation.
    m_originalActive = m_canvasGroup->GetObject().IsActiveSelf();
    m_canvasGroup->SetInteractable(false);
    FadeTo(0, true, parameters);
    return true;
}

bool CanvasGroupFader::FadeIn(const InstantMessageSystem::Parameters* parameters) {
    if (!m_canvasGroup)
        return true;
    m_canvasGroup->GetObject().SetActive(m_originalActive);
    m_canvasGroup->SetInteractable(m_originalInteractable);
    FadeTo(m_originalAlpha, false, parameters);
    return true;
}

void CanvasGroupFader::FadeTo(float alpha, bool isOut, const InstantMessageSystem::Parameters* parameters) {
    // Two routines at once would pull the alpha both ways.
    StopAllRoutines();
    m_targetAlpha = alpha;
    m_isOut = isOut;
    m_fadingOrFadedOut = true;
    const auto* const wish = dynamic_cast<const InstantMessageParameters*>(parameters);
    // Without parameters, or with those of another type, the cast gives null and the fade is
    // gradual. An inactive object gets the final alpha at once instead of a routine.
    if ((!wish || !wish->Instant) && GetObject().IsActiveInHierarchy()) {
        StartRoutine(Fade());
        return;
    }
    m_currentAlpha = alpha;
    m_canvasGroup->SetAlpha(alpha);
    m_fadingOrFadedOut = isOut;
}

engine::Routine CanvasGroupFader::Fade() {
    while (m_currentAlpha != m_targetAlpha) {
        const float time = m_currentAlpha < m_targetAlpha ? m_fadeInTime : m_fadeOutTime;
        // The times are for the whole way from 0 to 1: at 0.25 s, going from 0.5 to 0 takes 0.125
        // s. A time of zero covers everything in one step.
        const float step = time > 0 ? engine::Clock::GetDeltaTime() / time : 1;
        m_currentAlpha = engine::MoveTowards(m_currentAlpha, m_targetAlpha, step);
        m_canvasGroup->SetAlpha(m_currentAlpha);
        // No wait after the last step, so the flag below changes in the same frame.
        if (m_currentAlpha != m_targetAlpha)
            co_yield engine::NextFrame();
    }
    m_fadingOrFadedOut = m_isOut;
}

} // namespace game
