/*
 * Runs actions once the player has reached their level. Registration is static and needs no
 * component: actions wait in g_waiting until CheckCurrentLevel finds the diary's tracker ready,
 * and TodayUpdated then runs those that are due and forgets them.
 */
#include "shop/AfterLevelHelper.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "framework/InstantMessageSystem.h"

#include <algorithm>
#include <map>

namespace game {

using engine::Bind;

namespace {

int g_currentLevel = 0; // the one to play next; 0 until the diary is known
std::multimap<int, AfterLevelHelper::Action> g_waiting;

} // namespace

void AfterLevelHelper::Describe(engine::Describer<AfterLevelHelper>& type) {
    type.Base<Component>();
}

void AfterLevelHelper::RegisterOnPassedLevel(int level, const Action& action) {
    if (g_currentLevel >= level)
        action();
    else
        g_waiting.emplace(level, action);
}

// Removes one entry, so an action registered twice stays once. One that has already run isn't
// found, and nothing happens.
void AfterLevelHelper::UnregisterOnPassedDay(int level, const Action& action) {
    const auto [first, last] = g_waiting.equal_range(level);
    const auto found = std::find_if(first, last, [&](const auto& entry) { return entry.second == action; });
    if (found != last)
        g_waiting.erase(found);
}

void AfterLevelHelper::WhenCreated() {
    StartRoutine(CheckCurrentLevel());
}

void AfterLevelHelper::WhenDestroyed() {
    // New registrations wait again until the level is known anew; g_waiting is kept.
    g_currentLevel = 0;
    InstantMessageSystem::RemoveListener(DiaryProgressTracker::TODAY_UPDATED, Bind<&AfterLevelHelper::TodayUpdated>(this));
}

engine::Routine AfterLevelHelper::CheckCurrentLevel() {
    while (!DiaryManager::ProgressTracker() || !DiaryManager::ProgressTracker()->Initialised())
        co_yield engine::NextFrame();
    InstantMessageSystem::AddListener(DiaryProgressTracker::TODAY_UPDATED, Bind<&AfterLevelHelper::TodayUpdated>(this));
    // Progress made before the listener was added would otherwise go unnoticed.
    TodayUpdated();
}

// The actions may register others.
bool AfterLevelHelper::TodayUpdated() {
    // With 4 levels completed this is 5: actions for 5 run, those for 6 wait.
    if (DiaryManager::ProgressTracker())
        g_currentLevel = DiaryManager::ProgressTracker()->CompletedLevels() + 1;
    const auto end = g_waiting.upper_bound(g_currentLevel);
    // Taken out before they run, since registering changes g_waiting. An action already in this
    // list can't be unregistered any more.
    const std::vector<std::pair<const int, Action>> due(g_waiting.begin(), end);
    g_waiting.erase(g_waiting.begin(), end);
    for (const auto& [level, action] : due)
        action();
    return true;
}

} // namespace game
