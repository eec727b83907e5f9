/*
 * Lets code that holds no reference to the curtain close it, open it or run a routine behind it,
 * through the instance created last. Closing and opening also switch a spotlight; RunBehindCurtain
 * leaves it alone. Without a curtain, closing and opening end at once.
 */
#include "fashion/WardrobeCurtainManager.h"

#include "fashion/WardrobeCurtain.h"

namespace game {

void WardrobeCurtainManager::Describe(engine::Describer<WardrobeCurtainManager>& type) {
    type.Base<Component>()
        .Field<&WardrobeCurtainManager::m_curtain>("m_curtain")
        .Field<&WardrobeCurtainManager::m_spotlight>("m_spotlight");
}

void WardrobeCurtainManager::WhenCreated() {
    ms_instance = this;
    // Matches the Disabled state in which the curtain starts.
    if (m_curtain)
        m_curtain->GetObject().SetActive(false);
}

WardrobeCurtain* WardrobeCurtainManager::FindCurtain() {
    return ms_instance ? ms_instance->m_curtain.Get() : nullptr;
}

engine::Routine WardrobeCurtainManager::EnableCurtain(bool enableSpotlights) {
    const engine::Ref<WardrobeCurtain> curtain = FindCurtain();
    if (!curtain)
        co_return;
    co_yield curtain->EnableCurtain();
    // The curtain may be gone after the wait. A caller who wants no spotlights leaves the light as
    // it is while the curtain is closed, since another caller may have switched it on.
    const bool isOpen = !curtain || !curtain->IsVisible();
    if ((enableSpotlights || isOpen) && ms_instance && ms_instance->m_spotlight)
        ms_instance->m_spotlight->SetActive(enableSpotlights);
}

engine::Routine WardrobeCurtainManager::DisableCurtain(bool waitForDisable) {
    const engine::Ref<WardrobeCurtain> curtain = FindCurtain();
    if (!curtain)
        co_return;
    co_yield curtain->DisableCurtain(waitForDisable);
    // Still Enabled means that another caller keeps it closed, so the light stays.
    const bool isClosed = curtain && curtain->CurrentState() == WardrobeCurtain::State::Enabled;
    if (!isClosed && ms_instance && ms_instance->m_spotlight)
        ms_instance->m_spotlight->SetActive(false);
}

engine::Routine WardrobeCurtainManager::RunBehindCurtain(engine::Routine routine, bool waitForDisable) {
    const engine::Ref<WardrobeCurtain> curtain = FindCurtain();
    if (curtain)
        co_yield curtain->EnableCurtain();
    // Runs with or without a curtain.
    co_yield routine;
    if (curtain)
        co_yield curtain->DisableCurtain(waitForDisable);
}

bool WardrobeCurtainManager::IsVisible() {
    const WardrobeCurtain* const curtain = FindCurtain();
    return curtain && curtain->IsVisible();
}

bool WardrobeCurtainManager::IsOpeningOrDisabled() {
    const WardrobeCurtain* const curtain = FindCurtain();
    // No curtain counts as open.
    return !curtain || curtain->IsOpeningOrDisabled();
}

} // namespace game
