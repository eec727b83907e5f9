/*
 * Shows one tab's page at a time. The manager hides all tabs when created, then SelectFirst waits
 * for the player's progress and the canvas before it opens the default tab. Both this and the
 * player's taps go through SelectTab, which keeps m_currentTab in step with what is shown.
 */
#include "ui/GenericTab.h"

#include "framework/GeneralHelpers.h"
#include "player/DiaryServices.h"

namespace game {

void GenericTab::Describe(engine::Describer<GenericTab>& type) {
    type.Base<Component>().Field<&GenericTab::m_objects>("m_objects").Field<&GenericTab::m_components>("m_components");
}

void GenericTab::Show(bool isShown) {
    GeneralHelpers::Enable(m_objects, isShown);
    GeneralHelpers::Enable(m_components, isShown);
}

void GenericTabManager::Describe(engine::Describer<GenericTabManager>& type) {
    type.Base<Component>()
        .Field<&GenericTabManager::m_tabs>("m_tabs")
        .Field<&GenericTabManager::m_defaultTab>("m_defaultTab")
        .Field<&GenericTabManager::m_parentCanvas>("m_parentCanvas")
        .Field<&GenericTabManager::m_audio>("m_audio")
        .Action("UserSelectTab", &GenericTabManager::UserSelectTab);
}

void GenericTabManager::WhenCreated() {
    for (const engine::Ref<GenericTab>& tab : m_tabs)
        if (tab)
            tab->Deselect();
}

void GenericTabManager::WhenStarted() {
    StartRoutine(SelectFirst());
}

engine::Routine GenericTabManager::SelectFirst() {
    while (!DiaryServices::Get().HasProgress() || (m_parentCanvas && !m_parentCanvas->IsEnabled()))
        co_yield engine::NextFrame();
    // The player may have chosen a tab during the wait, and that choice stays.
    if (!m_currentTab)
        SelectTab(m_defaultTab.Get(), TabSelectReason::Startup);
}

void GenericTabManager::SelectTab(GenericTab* tab, TabSelectReason reason) {
    // Tapping the open tab again changes nothing and makes no sound.
    if (m_currentTab == tab)
        return;
    // The old tab is hidden before the new one is shown, so that an object listed in both ends up
    // visible.
    if (m_currentTab)
        m_currentTab->Deselect();
    m_currentTab = tab;
    // With no tab given, the old page is closed and none takes its place.
    if (tab)
        tab->Select();
    if (reason == TabSelectReason::UserInput && m_audio)
        m_audio->PlayAudioRequest();
}

} // namespace game
