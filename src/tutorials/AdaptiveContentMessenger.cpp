/*
 * Passes the current tutorial step on to the step content of the scenes that are there. Each
 * controller files its contents by binding and remembers the bindings it last entered, so that the
 * same contents can be told when those steps are over. The messenger listens for the menu, a level
 * and the diary's update, and enters or leaves the matching controller. A change of step comes in
 * through EnterNewState and reaches just the controllers that are active.
 */
#include "tutorials/AdaptiveContentMessenger.h"

#include "framework/InstantMessageSystem.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LevelStory.h"
#include "menu/MenuController.h"
#include "tutorials/AdaptiveContentBase.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"

#include <algorithm>
#include <ranges>

namespace game {

using engine::Bind;

void FtueSceneController::Describe(engine::Describer<FtueSceneController>& type) {
    type.Base<Component>();
}

void FtueSceneController::WhenCreated() {
    for (AdaptiveContentBase* const content : GetObject().GetComponentsInChildren<AdaptiveContentBase>(true))
        Add(*content);
}

// A content is filed once for each of its bindings, and several contents may share one binding.
// Duplicates aren't filtered: a content that is added twice is also found twice.
void FtueSceneController::Add(AdaptiveContentBase& content) {
    for (const std::string& binding : content.GetBindings())
        m_adaptiveContents.emplace(binding, &content);
}

// The content is filed even when false comes back, so a later step can still find it. The test
// uses the remembered bindings, not the manager's present ones, and a match gets OnStart even when
// it is one of the analytic steps.
bool FtueSceneController::Register(AdaptiveContentBase& content) {
    Add(content);
    const auto isCurrent = [this](const std::string& binding) {
        return std::ranges::find(m_cachedFtueState, binding) != m_cachedFtueState.end() ||
               std::ranges::find(m_ftueAnalyticIds, binding) != m_ftueAnalyticIds.end();
    };
    if (!m_activeInScene || std::ranges::none_of(content.GetBindings(), isCurrent))
        return false;
    content.OnStart();
    return true;
}

void FtueSceneController::Unregister(const AdaptiveContentBase& content) {
    std::erase_if(m_adaptiveContents, [&](const auto& each) { return each.second.GetId() == content.GetId(); });
}

// The result is a list of its own, so contents may register or unregister during the calls made on
// it without upsetting a loop over the map. Empty references are left out.
std::vector<AdaptiveContentBase*> FtueSceneController::FindContents(const std::vector<std::string>& bindings) const {
    std::vector<AdaptiveContentBase*> contents;
    for (const std::string& binding : bindings)
        for (auto [each, end] = m_adaptiveContents.equal_range(binding); each != end; ++each)
            if (each->second)
                contents.push_back(each->second.Get());
    return contents;
}

// With no tutorial running the controller still becomes active, with empty lists, so that
// EnterNewState reaches it once there is one.
void FtueSceneController::RememberSteps() {
    m_activeInScene = true;
    m_cachedFtueState.clear();
    m_ftueAnalyticIds.clear();
    const FtueManager* const manager = FtueManager::Instance();
    if (!manager || !manager->GetCurrentTutorial())
        return;
    m_cachedFtueState = {manager->GetCurrentTutorialBinding()};
    m_ftueAnalyticIds = manager->GetActiveAnalyticSteps();
}

void FtueSceneController::OnSceneEnter() {
    RememberSteps();
    for (AdaptiveContentBase* const content : FindContents(m_cachedFtueState))
        content->OnStart();
    // The analytic steps get no start events here, unlike the main step above.
    for (AdaptiveContentBase* const content : FindContents(m_ftueAnalyticIds))
        content->OnEnterState();
}

void FtueSceneController::EnterNewState() {
    // Leaving works from the remembered bindings, so it has to come before RememberSteps
    // overwrites them. It also clears the active flag, which RememberSteps sets again.
    ExitOldState();
    RememberSteps();
    for (const auto* const bindings : {&m_cachedFtueState, &m_ftueAnalyticIds})
        for (AdaptiveContentBase* const content : FindContents(*bindings))
            content->OnEnterState();
}

void FtueSceneController::ExitOldState() {
    // Cleared first, so that content which registers while the others are leaving isn't started
    // for a step that is ending.
    m_activeInScene = false;
    // Within each of the two lists the contents leave in the reverse of the order in which they
    // are entered.
    for (const auto* const bindings : {&m_cachedFtueState, &m_ftueAnalyticIds})
        for (AdaptiveContentBase* const content : FindContents(*bindings) | std::views::reverse)
            content->OnExitState();
}

void AdaptiveContentMessenger::Describe(engine::Describer<AdaptiveContentMessenger>& type) {
    type.Base<Component>()
        .Field<&AdaptiveContentMessenger::m_control>("m_control")
        .Field<&AdaptiveContentMessenger::m_menu>("m_menu")
        .Field<&AdaptiveContentMessenger::m_game>("m_game")
        .Field<&AdaptiveContentMessenger::m_diary>("m_diary");
}

void AdaptiveContentMessenger::WhenStarted() {
    if (m_control)
        m_control->OnSceneEnter();
    Listen(true);
    if (MenuController::Instance()) // they were loaded together
        MenuEntered();
}

void AdaptiveContentMessenger::Unregister(const AdaptiveContentBase& content) {
    if (m_control)
        m_control->Unregister(content);
}

void AdaptiveContentMessenger::WhenDestroyed() {
    Listen(false);
}

void AdaptiveContentMessenger::Listen(bool on) {
    const auto join = [on](auto& event, auto listener) { on ? event.Add(listener) : event.Remove(listener); };
    join(MenuController::OnInstantiated(), Bind<&AdaptiveContentMessenger::MenuEntered>(this));
    join(BoardManager::OnMatch3Started, Bind<&AdaptiveContentMessenger::LevelEntered>(this));
    if (on)
        InstantMessageSystem::AddListener(LevelStory::TODAY_UPDATED, Bind<&AdaptiveContentMessenger::DiaryUpdated>(this));
    else
        InstantMessageSystem::RemoveListener(LevelStory::TODAY_UPDATED, Bind<&AdaptiveContentMessenger::DiaryUpdated>(this));
}

void AdaptiveContentMessenger::MenuEntered() {
    CachedBoardManager = nullptr;
    for (const engine::Ref<FtueSceneController>& before : {m_game, m_menu}) // the menu may begin anew
        if (before)
            before->ExitOldState();
    // This belongs between leaving and entering: after OnSceneEnter it could also clear what the
    // new start events have set up through the helper.
    CleanUp();
    if (m_menu)
        m_menu->OnSceneEnter();
}

void AdaptiveContentMessenger::LevelEntered(BoardManager& level) {
    CachedBoardManager = &level;
    if (m_menu)
        m_menu->ExitOldState();
    CleanUp();
    if (m_game)
        m_game->OnSceneEnter();
}

// What pointed at the scene before has lost its meaning.
void AdaptiveContentMessenger::CleanUp() {
    const FtueManager* const manager = FtueManager::Instance();
    if (FtueHelper* const helper = manager ? manager->GetHelper() : nullptr)
        helper->CleanUp(true);
}

bool AdaptiveContentMessenger::DiaryUpdated() {
    if (m_diary)
        m_diary->OnSceneEnter();
    return true;
}

// Controllers that are not active are passed over, because OnSceneEnter reads the current step
// anew when their turn comes.
void AdaptiveContentMessenger::EnterNewState() {
    for (const engine::Ref<FtueSceneController>& controller : {m_control, m_menu, m_game, m_diary})
        if (controller && controller->IsActiveInScene())
            controller->EnterNewState();
}

} // namespace game
