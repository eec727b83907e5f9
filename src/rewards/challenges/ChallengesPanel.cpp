/*
 * Draws a list of challenge cards and switches the exclamation marks that point to rewards waiting
 * to be claimed. Both components listen to the manager's static change events and fetch fresh
 * states each time one is raised, so neither keeps challenge data of its own. The panel listens
 * only while it is enabled, the marks from their start until they are destroyed. The marks and the
 * panel's scrolling rest on the same test, complete and not yet claimed.
 */
#include "rewards/challenges/ChallengesPanel.h"

#include "engine/canvas/ScrollView.h"
#include "framework/GeneralHelpers.h"
#include "framework/TimeUtil.h"
#include "menu/BottomBarController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/MenuScreenType.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

bool IsReady(const ChallengeState& state) {
    return state.IsComplete() && !state.Claimed;
}

// Claimed ones go last, complete ones first, then what is closest to its goal.
using Order = std::tuple<bool, float, int>;
Order GetOrder(const ChallengeState& state) {
    return Order(state.Claimed, -state.GetFraction(), -state.Challenge.SortingPriority);
}

// On his first day the player has enough to look at.
bool CanSeeExclaim() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // The pointer itself is the answer: no profile gives false, and a profile with the flag set
    // gives true without looking at the date again.
    if (!profile || profile->CanSeeChallengeExclaim)
        return profile;
    if (!TimeUtil::IsNewUtcDay(profile->StartDate))
        return false;
    profile->CanSeeChallengeExclaim = true;
    PlayerManager::SavePlayerProfile();
    return true;
}

bool ShowExclaim(const std::vector<ChallengeState>& states, engine::SceneObject* tab) {
    // Keep this order: CanSeeExclaim may set the flag and save the profile, and that should wait
    // until there is something to show.
    const bool show = std::ranges::any_of(states, IsReady) && CanSeeExclaim();
    GeneralHelpers::Enable(tab, show);
    return show;
}

} // namespace

void ChallengesPanel::Describe(engine::Describer<ChallengesPanel>& type) {
    type.Base<Component>()
        .Field<&ChallengesPanel::m_challengeDisplay>("m_challengeDisplay")
        .Field<&ChallengesPanel::m_contentHolder>("m_contentHolder")
        .Field<&ChallengesPanel::m_scrollRect>("m_scrollRect")
        .Field<&ChallengesPanel::m_icons>("m_icons")
        .Field<&ChallengesPanel::m_challengesType>("m_challengesType");
}

// FunEvents falls in with the daily list. Populate makes the same split, so change both together,
// or the panel listens for one list and shows the other.
engine::Event<>& ChallengesPanel::GetChangeEvent() const {
    return m_challengesType == ChallengesType::Achievements ? ChallengesManager::AchievementsChanged
                                                            : ChallengesManager::DailyChallengesChanged;
}

void ChallengesPanel::WhenEnabled() {
    GetChangeEvent().Add(Bind<&ChallengesPanel::Populate>(this));
    // Changes raised while the panel was disabled went unheard, so it catches up here.
    Populate();
}

void ChallengesPanel::WhenDisabled() {
    GetChangeEvent().Remove(Bind<&ChallengesPanel::Populate>(this));
}

void ChallengesPanel::Populate() {
    ChallengesManager* const manager = ChallengesManager::Instance();
    if (!manager)
        return;
    const auto states =
        m_challengesType == ChallengesType::Achievements ? manager->GetAchievements() : manager->GetDailyChallenges();
    // The map points into states, which therefore must stay alive and unchanged until the cards
    // are set up.
    std::multimap<Order, const ChallengeState*> sorted; // equal ones stay as they were
    for (const ChallengeState& state : states)
        sorted.emplace(GetOrder(state), &state);
    size_t count = 0;
    for (const auto& [order, state] : sorted) {
        ChallengeDisplay& display = GetDisplay(count++);
        display.GetObject().SetActive(true);
        display.SetupChallenge(*state, m_icons);
    }
    // Cards are kept for reuse: if five were shown and three are needed now, those at 3 and 4 are
    // hidden until the list grows again.
    for (size_t i = count; i < m_displays.size(); ++i)
        m_displays[i]->GetObject().SetActive(false);
    if (m_scrollRect && std::ranges::any_of(states, IsReady))
        m_scrollRect->SetVerticalPosition(1);
}

// Creates a card only when the index is just past the last one. A larger index would read outside
// the list, so callers must go up one by one from 0, as Populate does.
ChallengeDisplay& ChallengesPanel::GetDisplay(size_t index) {
    if (index == m_displays.size())
        m_displays.push_back(m_challengeDisplay->Instantiate(m_contentHolder.Get()).GetComponent<ChallengeDisplay>());
    return *m_displays[index];
}

void ChallengesExclaim::Describe(engine::Describer<ChallengesExclaim>& type) {
    type.Base<Component>()
        .Field<&ChallengesExclaim::m_dailyExclaim>("m_dailyExclaim")
        .Field<&ChallengesExclaim::m_achievementsExclaim>("m_achievementsExclaim");
}

void ChallengesExclaim::WhenStarted() {
    ChallengesManager::DailyChallengesChanged.Add(Bind<&ChallengesExclaim::ShowDailyChallenges>(this));
    ChallengesManager::AchievementsChanged.Add(Bind<&ChallengesExclaim::ShowAchievements>(this));
    ShowDailyChallenges();
    ShowAchievements();
}

void ChallengesExclaim::WhenDestroyed() {
    ChallengesManager::DailyChallengesChanged.Remove(Bind<&ChallengesExclaim::ShowDailyChallenges>(this));
    ChallengesManager::AchievementsChanged.Remove(Bind<&ChallengesExclaim::ShowAchievements>(this));
}

void ChallengesExclaim::ShowDailyChallenges() {
    if (ChallengesManager* const manager = ChallengesManager::Instance())
        ShowExclaim(manager->GetDailyChallenges(), m_dailyExclaim.Get()); // the hub has a button of their own
}

void ChallengesExclaim::ShowAchievements() {
    ChallengesManager* const manager = ChallengesManager::Instance();
    // Without a manager this is false and the bar is still told so, while the mark on the tab
    // stays as it was.
    const bool isReady = manager && ShowExclaim(manager->GetAchievements(), m_achievementsExclaim.Get());
    if (BottomBarController* const bar = BottomBarController::Instance())
        bar->EnableExclaim(int(MenuScreenType::Progress), isReady,
                           BottomBarController::NotificationEnvironment::Achievementspanel);
}

} // namespace game
