/*
 * Shows one row of tabs at a time and remembers the way back through earlier rows. SetupTabs does
 * the work for every change of row: it reuses or makes Tab objects, has SetupTab fill each from
 * the row's data, raises the rows' events and may choose a tab. A chosen Tab raises its own event,
 * which can lead to ChangeState and so fill the same Tab objects anew. Locks, marks and visibility
 * come from UnlockServices and WardrobeController, and RefreshTabNotificationIcons renews them
 * without changing the row.
 */
#include "fashion/TabManager.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Toggle.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/WardrobeController.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/SimplePopupCreator.h"

namespace game {

using engine::Colour;

void Tab::Setup() {
    if (!m_toggle)
        return;
    // Tabs are reused, so the listener of the last use goes first; switching the toggle off then
    // can't reach Changed, which is added again only afterwards.
    m_toggle->OnChanged().RemoveListeners();
    m_toggle->SetEnabled(true);
    SetOn(false, false);
    if (!m_toggle->GetGroup())
        m_toggle->SetGroup(GetComponentInParent<engine::ToggleGroup>());
    m_toggle->OnChanged().Add(engine::Bind<&Tab::Changed>(this));
    Unlock();
}

void Tab::SetOn(bool isOn, bool triggerActive) {
    GeneralHelpers::Enable(m_highlight.Get(), isOn);
    if (m_toggle)
        m_toggle->SetOn(isOn, triggerActive);
    if (m_image)
        m_image->SetColour(isOn ? m_highlightedColour : m_defaultColour);
}

void Tab::SetImage(const Colour& colour, const engine::Asset<engine::Sprite>& sprite) {
    GeneralHelpers::Enable(m_imageObject.Get(), colour.a > 0);
    if (m_image)
        m_image->SetSprite(sprite);
}

void Tab::Changed(bool isOn) {
    // Blurs all open tabs, this one too, so its own highlight colour has to be set after that.
    if (TabManager* const tabs = isOn ? TabManager::Instance() : nullptr)
        tabs->BlurTabs();
    GeneralHelpers::Enable(m_highlight.Get(), isOn);
    if (isOn && m_image)
        m_image->SetColour(m_highlightedColour);
    // The copy keeps the event alive while it runs, since SetupTab may replace m_event meanwhile.
    engine::DesignerEvent<> event = m_event; // it may bring other tabs here
    if (isOn)
        event.Raise();
}

void Tab::BlurIcon() {
    if (m_image)
        m_image->SetColour(m_defaultColour);
}

bool Tab::GetOn() const {
    return m_toggle && m_toggle->IsOn();
}

engine::Toggle* Tab::GetToggle() const {
    return m_toggle.Get();
}

void Tab::Unlock() {
    m_locked = false;
    GeneralHelpers::Enable(m_lockedMark.Get(), false);
    if (m_lockedButton)
        m_lockedButton->SetEnabled(false);
}

// A button takes the toggle's place: it tells when the tab will open.
void Tab::SetLocked(std::string chapterId) {
    m_locked = true;
    GeneralHelpers::Enable(m_lockedMark.Get(), true);
    m_lockedChapter = std::move(chapterId);
    if (m_toggle)
        m_toggle->SetEnabled(false);
    // Made at the first lock and then only switched on and off, so ExplainLock is added just once.
    if (!m_lockedButton) {
        m_lockedButton = &GetObject().AddComponent<engine::Button>();
        m_lockedButton->OnClick().Add(engine::Bind<&Tab::ExplainLock>(this));
    }
    m_lockedButton->SetEnabled(true);
    if (m_image)
        m_image->SetColour(m_disabledIconColour);
}

void Tab::ExplainLock() {
    SimplePopupCreator popup;
    const std::string text = m_lockedChapter.empty() ? "<COMING_SOON>" : "<CHAPTER_UNLOCK_CATEGORY>";
    popup.SetupPopupForType("<LOCKED>", text, {}, SimplePopupCreator::PopupType::JustText);
    popup.SetVariables({{"CHAPTER", m_lockedChapter}});
    popup.CreatePopup();
}

void Tab::EnableNotificationIcon(bool on) {
    GeneralHelpers::Enable(m_notificationIcon.Get(), on);
}

void TabManager::WhenStarted() {
    // The first row appears without events and with no tab chosen.
    SetupTabs(m_currentState, -1, false, false, false);
}

void TabManager::ChangeState(TabState state) {
    // Choosing the current row again does nothing. A row without data gets -1, which chooses no
    // tab.
    if (state != m_currentState)
        SetupTabs(state, m_events.contains(state) ? m_events.at(state).m_defaultTab : -1, true, false, true);
}

void TabManager::PreviousState(bool clicked) {
    // The last entry is the row on show, so going back takes two. From Default, Shoes the Shoes
    // entry goes and Default is shown.
    if (!clicked || m_previousStates.size() < 2)
        return;
    m_previousStates.pop_back();
    SetupTabs(m_previousStates.back(), -1, false, true, true);
}

void TabManager::ClearPreviousStates() {
    // Goes back step by step instead of emptying the list, so the rows on the way raise their
    // events too.
    while (m_previousStates.size() > 1)
        PreviousState(true);
}

void TabManager::RefreshTabNotificationIcons() {
    const auto found = m_events.find(m_currentState);
    // m_tabs may be longer than this row, as tabs left from a longer one are kept hidden.
    for (size_t i = 0; found != m_events.end() && i < std::min(m_tabs.size(), found->second.m_tabs.size()); ++i) {
        Tab* const tab = m_tabs[i].Get();
        // Setup lifts the lock, and SetupTab below puts it back if it still holds. Setup also
        // switches the toggle off, so tabs that aren't locked are spared it and a chosen one stays
        // chosen.
        if (tab && tab->IsLocked()) // it may be open by now
            tab->Setup();
        if (tab)
            SetupTab(*tab, found->second.m_tabs[i]);
    }
}

void TabManager::BlurTabs() {
    // Locked tabs keep the colour that SetLocked gave them.
    for (const engine::Ref<Tab>& tab : m_tabs)
        if (tab && !tab->IsLocked())
            tab->BlurIcon();
}

void TabManager::SetupTabs(TabState newState, int setIndexActive, bool triggerActive, bool previous, bool triggerEvents) {
    // Must come before the loop, because SetupTab reads m_currentState to find what its tab leads
    // to.
    const TabState old = std::exchange(m_currentState, newState);
    // On the way back the row is already the last entry; adding it again would make the back
    // button lead to the same row.
    if (!previous && (m_previousStates.empty() || m_previousStates.back() != newState))
        m_previousStates.push_back(newState);
    GeneralHelpers::Enable(m_backButton.Get(), m_previousStates.size() > 1);
    const auto found = m_events.find(newState);
    const size_t count = found == m_events.end() ? 0 : found->second.m_tabs.size();
    // Runs to the greater of the two counts: with 4 tabs and a row of 6 it makes 2 more, with 6
    // tabs and a row of 3 it hides the last 3.
    for (size_t i = 0; i < std::max(count, m_tabs.size()); ++i) {
        if (i == m_tabs.size())
            m_tabs.emplace_back(&m_tab->InstantiateAs<Tab>(m_tabContainer.Get()));
        Tab& tab = *m_tabs[i];
        tab.Setup();
        tab.GetObject().SetActive(i < count);
        if (i < count)
            SetupTab(tab, found->second.m_tabs[i]);
    }
    // The old row's event is raised before the new one's, when the new tabs are already in place.
    if (triggerEvents && m_events.contains(old))
        m_events.at(old).m_tabsDisabled.Raise();
    if (triggerEvents && found != m_events.end())
        found->second.m_tabsEnabled.Raise();
    // Comes last, so that the tab has its listener and event by now. A number outside the row
    // chooses nothing.
    if (setIndexActive >= 0 && size_t(setIndexActive) < count)
        m_tabs[size_t(setIndexActive)]->SetOn(true, triggerActive);
}

void TabManager::SetupTab(Tab& tab, const TabActions& actions) {
    const WardrobeController* const wardrobe = WardrobeController::Instance();
    const bool isHis = actions.m_hisSprite && wardrobe && !wardrobe->GetIfFemaleCustomization();
    tab.SetImage(actions.m_colour, isHis ? actions.m_hisSprite : actions.m_sprite);
    tab.SetEvent(actions.m_event);
    // Must follow Setup, which lifts every lock and resets the colour.
    if (std::optional<std::string> lock = FindLock(actions.m_chapterType))
        tab.SetLocked(std::move(*lock));
    const std::vector<Kind> kinds = FindKinds(m_currentState, actions.m_subType);
    const auto isNew = [&](const Kind& kind) { return wardrobe->ShouldShowItemTypeNotification(kind.first, kind.second); };
    const auto hasItems = [&](const Kind& kind) { return wardrobe->HasItems(kind.first, kind.second); };
    // Both lambdas use wardrobe unchecked, so each any_of has to stay behind its test for null.
    tab.EnableNotificationIcon(wardrobe && std::ranges::any_of(kinds, isNew));
    tab.GetObject().SetActive(!wardrobe || kinds.empty() || std::ranges::any_of(kinds, hasItems)); // he wears no makeup
}

std::optional<std::string> TabManager::FindLock(const std::string& chapterType) {
    UnlockServices& unlocks = UnlockServices::Get();
    const auto chapter = chapterType.empty() ? std::nullopt : unlocks.GetLock(chapterType);
    // No chapter means no lock, and a chapter whose locked items may be seen leaves the tab open
    // as well.
    if (!chapter || unlocks.IsLockedItemVisible(*chapter))
        return std::nullopt;
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    // This type stays closed whatever the player owns. Without a profile or a catalogue there is
    // nothing that could open the tab either.
    if (chapterType == "notsoftlaunch" || !profile || !handler)
        return chapter;
    const CatalogueManager& catalogue = handler->GetCatalogueManager();
    for (const CatalogueItemOutfit& outfit : catalogue.m_catalogueData.m_outfit) {
        if (!outfit.HasChapterTypeRestriction() || !outfit.SuitableForChapterType(chapterType))
            continue;
        const auto info = catalogue.GetUnlockInfo(&outfit);
        // A single outfit of the type is enough to open the tab, if the player owns it or a daily
        // reward gives it.
        if (profile->CheckIfOwnItem(outfit.m_itemID) || (info && info->m_lockType == LockType::DailyReward))
            return std::nullopt;
    }
    return chapter;
}

std::vector<TabManager::Kind> TabManager::FindKinds(TabState state, const std::string& subType) {
    if (subType.empty())
        return {};
    switch (state) {
    case TabState::Default:
        // These two names stand for several item types at once, so they are caught before the rest
        // are parsed as one ItemType.
        if (subType == "_Accessories")
            return {{ItemType::Earrings, {}}, {ItemType::MasksGlasses, {}}, {ItemType::Neck, {}}, {ItemType::Wrist, {}}};
        if (subType == "Hair")
            return {{ItemType::Hair, {}}, {ItemType::HairColour, {}}};
        [[fallthrough]];
    case TabState::Accessories:
        return {{ParseEnum<ItemType>(subType), {}}};
    case TabState::Shoes:
        return {{ItemType::Shoes, ParseEnum<ShoeType>(subType)}};
    case TabState::Head:
        return {{ItemType::Head, ParseEnum<HeadType>(subType)}};
    case TabState::Outfit:
        return {{ItemType::Outfit, ParseEnum<OutfitType>(subType)}};
    case TabState::Makeup:
        return {{ItemType::Makeup, ParseEnum<MakeupType>(subType)}};
    case TabState::Hair:
        // The item type serves as its own subtype here.
        if (subType == "_HairColour")
            return {{ItemType::HairColour, ItemType::HairColour}};
        return {{ItemType::Hair, ParseEnum<HairType>(subType)}};
    }
    return {};
}

// m_lockedButton is left out because SetLocked makes it when it is first needed.
void Tab::Describe(engine::Describer<Tab>& type) {
    type.Base<Component>()
        .Field<&Tab::m_toggle>("m_toggle")
        .Field<&Tab::m_imageObject>("m_imageObject")
        .Field<&Tab::m_highlight>("m_highlight")
        .Field<&Tab::m_notificationIcon>("m_notificationIcon")
        .Field<&Tab::m_lockedMark>("m_lockedMark")
        .Field<&Tab::m_highlightedColour>("m_highlightedColour")
        .Field<&Tab::m_defaultColour>("m_defaultColour")
        .Field<&Tab::m_disabledIconColour>("m_disabledIconColour")
        .Field<&Tab::m_image>("m_image");
}
void TabManager::TabActions::Describe(engine::Describer<TabActions>& type) {
    type.Field<&TabActions::m_sprite>("m_sprite")
        .Field<&TabActions::m_hisSprite>("m_hisSprite")
        .Field<&TabActions::m_colour>("m_colour")
        .Field<&TabActions::m_subType>("m_subType")
        .Field<&TabActions::m_event>("m_event")
        .Field<&TabActions::m_chapterType>("m_chapterType");
}
void TabManager::TabVariant::Describe(engine::Describer<TabVariant>& type) {
    type.Field<&TabVariant::m_tabs>("m_tabs")
        .Field<&TabVariant::m_tabsEnabled>("m_tabsEnabled")
        .Field<&TabVariant::m_tabsDisabled>("m_tabsDisabled")
        .Field<&TabVariant::m_defaultTab>("m_defaultTab");
}
// m_tabs and m_previousStates are left out: SetupTabs builds them while the game runs.
void TabManager::Describe(engine::Describer<TabManager>& type) {
    type.Base<Component>()
        .Field<&TabManager::m_tab>("m_tab")
        .Field<&TabManager::m_tabContainer>("m_tabContainer")
        .Field<&TabManager::m_backButton>("m_backButton")
        .Field<&TabManager::m_events>("m_events")
        .Field<&TabManager::m_currentState>("m_currentState")
        .Action("ChangeState", &TabManager::ChangeState)
        .Action("PreviousState", &TabManager::PreviousState)
        .Action("ClearPreviousStates", &TabManager::ClearPreviousStates);
}

} // namespace game
