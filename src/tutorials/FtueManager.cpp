/*
 * Runs one tutorial at a time, as a pointer to its data and the index of its step. A tutorial
 * starts when the manager is created, when a profile arrives or when asked for by id;
 * CompletedStep then moves it on, and the adaptive content is told of the new state. Progress is
 * written to the player's profile, while m_tutorials lists what is still to be done. The content
 * may change the state while it is being told, so the current tutorial must be tested again after
 * EnterNewState.
 */
#include "tutorials/FtueManager.h"

#include "diary/DiaryLevelInfoManager.h"
#include "match3/play/BoardManager.h"
#include "menu/MenuController.h"
#include "menu/TopBarController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"
#include "tutorials/AdaptiveContentMessenger.h"
#include "tutorials/FtueHelper.h"

#include <algorithm>
#include <ranges>

namespace game {

namespace {

constexpr std::string_view kVersion = "4.0"; // of the tutorials, for analytics
constexpr const char* kTutorials = "FtueTutorialsData";

// Joins both ids with a hyphen, as in "Intro-Tap". CompletedAnalyticStep splits at the first
// hyphen, so a tutorial id must not contain one; a step id may.
std::string Bind(const TutorialData& tutorial, const TutorialData::Step& step) {
    return tutorial.TutorialId + "-" + step.Id;
}

bool Contains(const std::vector<std::string>& ids, std::string_view id) {
    return std::ranges::find(ids, id) != ids.end();
}

} // namespace

void FtueManager::Describe(engine::Describer<FtueManager>& type) {
    type.Base<Component>()
        .Field<&FtueManager::m_ftueTutorialsData>("m_ftueTutorialsData")
        .Field<&FtueManager::m_ftueDressData>("m_ftueDressData")
        .Action("SkipCurrentTutorial", &FtueManager::SkipCurrentTutorial)
        .Action("SkipWholeTutorial", &FtueManager::SkipWholeTutorial)
        .Action("SkipStartingTutorial", &FtueManager::SkipStartingTutorial);
}

void FtueManager::WhenCreated() {
    if (!RegisterInstance())
        return;
    // Set before the test of Enabled, so the board gets an answer from this manager even when
    // tutorials are switched off.
    BoardManager::IsTutorialRunning = engine::Bind<&FtueManager::HasTutorial>(this);
    if (!Enabled || !m_ftueTutorialsData)
        return;
    // Starts at most one: the first in the data whose requirements are met and which isn't
    // completed.
    for (const TutorialData& tutorial : m_ftueTutorialsData->Tutorials)
        if (tutorial.Trigger == TutorialTrigger::PreGame && TryStartTutorial(tutorial.TutorialId))
            break;
}

// The player manager has to exist by now, as its instance is used directly.
void FtueManager::WhenStarted() {
    if (Enabled && m_ftueTutorialsData)
        PlayerManager::Instance()->AddOnLoadCallback(engine::Bind<&FtueManager::OnPlayerProfileSync>(this));
}

void FtueManager::WhenDestroyed() {
    Listen(false);
}

FtueHelper* FtueManager::GetHelper() const {
    return m_ftueHelper.Get();
}

void FtueManager::SetFtueHelper(FtueHelper* helper) {
    m_ftueHelper = helper;
}

// The index is not tested here. Whoever sets m_currentTutorial must also set an index inside its
// steps.
const TutorialData::Step* FtueManager::GetCurrentStep() const {
    return m_currentTutorial ? &m_currentTutorial->Steps[size_t(m_currentStepIndex)] : nullptr;
}

std::string FtueManager::GetCurrentTutorialBinding() const {
    return m_currentTutorial ? Bind(*m_currentTutorial, *GetCurrentStep()) : std::string();
}

// Gives the analytic steps that directly follow the current one and stops at the first ordinary
// step. With A, b, c, D, where b and c are analytic, A yields b and c. MoveToNextStep later jumps
// over the same ones.
std::vector<std::string> FtueManager::GetActiveAnalyticSteps() const {
    std::vector<std::string> bindings;
    if (m_currentTutorial)
        for (const TutorialData::Step& step : m_currentTutorial->Steps | std::views::drop(m_currentStepIndex + 1) |
                                                  std::views::take_while(&TutorialData::Step::IsAnalytic))
            bindings.push_back(Bind(*m_currentTutorial, step));
    return bindings;
}

bool FtueManager::IsStartingTutorial(std::string_view id) const {
    const TutorialData* const first = m_ftueTutorialsData ? m_ftueTutorialsData->FindFirst(TutorialTrigger::Start) : nullptr;
    return first && first->TutorialId == id;
}

// Loads the data by name, not through m_ftueTutorialsData, and writes to the progress it is given.
// Without a starting tutorial that has steps, the progress stays as it is.
void FtueManager::BeginStartingTutorial(FtueProgress& progress) {
    const engine::Asset<FtueTutorialsData> data(kTutorials);
    const TutorialData* const first = data->FindFirst(TutorialTrigger::Start);
    if (!first || first->Steps.empty())
        return;
    progress.CurrentTutorialId = first->TutorialId;
    progress.CurrentStepId = first->Steps.front().Id;
}

bool FtueManager::IsInStartingTutorial(const FtueProgress& progress) {
    const engine::Asset<FtueTutorialsData> data(kTutorials);
    const TutorialData* const first = data->FindFirst(TutorialTrigger::Start);
    return first && first->TutorialId == progress.CurrentTutorialId;
}

bool FtueManager::HasCompleted(std::string_view id) const {
    return Contains(GetFtueProgress().CompletedTutorials, id);
}

// Without a profile the manager's own record stands in. SaveTutorialState doesn't write that one
// to any profile.
FtueProgress& FtueManager::GetFtueProgress() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? profile->FtueProgress : m_ownProgress;
}

// Another profile may come at any time, with another step of another tutorial.
void FtueManager::OnPlayerProfileSync() {
    const FtueProgress& progress = PlayerManager::CurrentProfile()->FtueProgress;
    // Copied, because SkipCurrentTutorial below saves and thereby empties both ids in the profile.
    // StartStep would then get nothing to resume.
    const std::string tutorial = progress.CurrentTutorialId;
    const std::string step = progress.CurrentStepId;
    Listen(false);
    // Built anew from all the data and then reduced by what this profile has completed, since
    // another profile may have done less than the last. Tutorials without steps never get in.
    m_tutorials.clear();
    for (const TutorialData& each : m_ftueTutorialsData->Tutorials)
        if (!each.Steps.empty())
            m_tutorials.push_back(&each);
    for (const std::string& id : progress.CompletedTutorials)
        RemoveRemaining(id);

    const std::string_view running = m_currentTutorial ? std::string_view(m_currentTutorial->TutorialId) : std::string_view();
    const std::string_view runningStep = m_currentTutorial ? std::string_view(GetCurrentStep()->Id) : std::string_view();
    // Nothing completed and nothing begun means a new player.
    if (progress.CompletedTutorials.empty() && tutorial.empty()) {
        // Enters the starting tutorial without looking at requirements.
        StartDefaultFtue();
    } else if (running != tutorial || runningStep != step) {
        // The tutorial that runs belongs to the other progress, so it is dropped without being
        // marked as completed. If tutorial and step both match, this branch isn't reached and the
        // player notices nothing.
        if (m_currentTutorial)
            SkipCurrentTutorial(false);
        if (!tutorial.empty() && !step.empty())
            StartStep(tutorial, step);
    }
    if (FtueHelper* const helper = GetHelper())
        helper->HideBlockers();
    if (m_tutorials.empty())
        return;
    Listen(true);
    HookOpenMenu();
    // Emptied before the start, so the next profile to arrive doesn't start it again.
    if (!ms_wanted.empty())
        TryStartTutorial(std::exchange(ms_wanted, {}));
}

void FtueManager::StartDefaultFtue() {
    if (const TutorialData* const first = m_ftueTutorialsData->FindFirst(TutorialTrigger::Start))
        Enter(*first, 0);
}

void FtueManager::StartStep(std::string_view tutorialId, std::string_view stepId) {
    const TutorialData* const tutorial = m_ftueTutorialsData->Find(tutorialId);
    // Only a tutorial that keeps partial progress can be resumed. For others, or for an unknown
    // step, the index is -1 and nothing is entered.
    const int step = tutorial && tutorial->ShouldSavePartialProgress() ? tutorial->FindStep(stepId) : -1;
    if (step >= 0)
        Enter(*tutorial, step);
}

void FtueManager::Enter(const TutorialData& tutorial, int step) {
    m_currentTutorial = &tutorial;
    m_currentStepIndex = step;
    // Saved before the content hears of it, so the profile holds this step even if the content
    // moves on at once. The analytics afterwards report whatever step is current by then.
    SaveTutorialState();
    EnterNewState();
    SendStepAnalytics();
}

void FtueManager::EnterNewState() {
    if (AdaptiveContentMessenger* const messenger = AdaptiveContentMessenger::Instance())
        messenger->EnterNewState();
}

bool FtueManager::RegisterAdaptiveContent(AdaptiveContentBase& content) {
    AdaptiveContentMessenger* const messenger = AdaptiveContentMessenger::Instance();
    return messenger && messenger->RegisterAdaptiveContent(content);
}
void FtueManager::UnregisterAdaptiveContent(const AdaptiveContentBase& content) {
    if (AdaptiveContentMessenger* const messenger = AdaptiveContentMessenger::Instance())
        messenger->Unregister(content);
}

// True means that the tutorial runs now or was started, so asking for the running one neither
// restarts it nor fails. A different one that is running gets replaced.
bool FtueManager::TryStartTutorial(std::string_view id) {
    const TutorialData* const tutorial = m_ftueTutorialsData ? m_ftueTutorialsData->Find(id) : nullptr;
    if (!tutorial || tutorial == m_currentTutorial)
        return tutorial;
    const std::vector<std::string>& completed = GetFtueProgress().CompletedTutorials;
    // Every id in the comma-separated list must be completed. Empty parts are ignored, so "a,,b"
    // needs a and b. Blanks are not trimmed: "a, b" looks for " b".
    for (const auto part : std::views::split(tutorial->Requirements, ','))
        if (const std::string_view required(part.begin(), part.end()); !required.empty() && !Contains(completed, required))
            return false;
    if (Contains(completed, id))
        return false;
    StartTutorial(*tutorial);
    return true;
}

void FtueManager::StartTutorial(const TutorialData& tutorial) {
    // Drops a completion that hasn't been saved yet. CompletedStep therefore saves before it
    // starts the next tutorial.
    m_lastCompletedTutorial.clear();
    m_currentTutorial = &tutorial;
    m_currentStepIndex = 0;
    EnterNewState();
    // The content may have ended or replaced the tutorial during EnterNewState, and then there is
    // nothing left to save for this one. A first step that is analytic is neither saved nor sent
    // here.
    if (m_currentTutorial != &tutorial || tutorial.Steps.front().IsAnalytic)
        return;
    SaveTutorialState();
    SendStepAnalytics();
}

const TutorialData* FtueManager::TryStartFirst(const Filter& filter) {
    // Works on a copy: starting a tutorial can complete it at once, and RemoveRemaining would then
    // erase from the list during the loop.
    const std::vector<const TutorialData*> tutorials = m_tutorials;
    for (const TutorialData* const tutorial : tutorials)
        if (filter(*tutorial) && TryStartTutorial(tutorial->TutorialId))
            return tutorial;
    return nullptr;
}

void FtueManager::CompletedStep() {
    if (!m_currentTutorial)
        return;
    // Clear away the old step before the content builds the next one.
    if (FtueHelper* const helper = GetHelper())
        helper->CleanUp(false);
    // Keep hold of the data, because MoveToNextStep clears m_currentTutorial after the last step.
    const TutorialData& tutorial = *m_currentTutorial;
    MoveToNextStep();
    if (!m_currentTutorial) {
        if (FtueHelper* const helper = GetHelper())
            helper->ReturnWardrobeToPreviousParent();
        // Writes the completion first, so the next tutorial may name this one among its
        // requirements. The other way round, StartTutorial would clear it and it would be lost.
        SaveTutorialState();
        TryStartTutorial(tutorial.NextTutorial);
        RemoveRemaining(tutorial.TutorialId);
        return;
    }
    EnterNewState();
    SendStepAnalytics();
    // Tested again, as the content may have finished the tutorial meanwhile. Only key steps are
    // saved: if steps 0 and 3 are key steps and the player leaves at 5, the profile still says 3.
    if (m_currentTutorial && GetCurrentStep()->IsKeyStep)
        SaveTutorialState();
}

void FtueManager::MoveToNextStep() {
    const std::vector<TutorialData::Step>& steps = m_currentTutorial->Steps;
    // Passes over analytic steps, which are reported by CompletedAnalyticStep instead. From 0,
    // with 1 and 2 analytic, it stops at 3. If just analytic steps are left, the tutorial is
    // complete.
    do {
        ++m_currentStepIndex;
    } while (m_currentStepIndex < int(steps.size()) && steps[size_t(m_currentStepIndex)].IsAnalytic);
    if (m_currentStepIndex < int(steps.size()))
        return;
    // Remember the id before LeaveTutorial clears the pointer. SetFtueProgress turns it into a
    // completion.
    m_lastCompletedTutorial = m_currentTutorial->TutorialId;
    LeaveTutorial();
}

void FtueManager::CompletedAnalyticStep(std::string_view binding) {
    // For "Intro-Tap" the hyphen is at 5 and the step begins at 6. Without a hyphen both limits
    // become the length: all of it is the tutorial and the step is empty.
    const size_t middle = std::min(binding.find('-'), binding.size());
    const std::string_view step = binding.substr(std::min(middle + 1, binding.size()));
    const int index = m_currentTutorial ? m_currentTutorial->FindStep(step) : 0;
    // A step that isn't found is sent with index 0, not -1.
    SendFtueAnalytics(binding.substr(0, middle), step, std::max(index, 0));
}

// Stops the tutorial without saving; completed ones stay completed.
void FtueManager::ResetFtue() {
    CleanUpWholeTutorial();
    LeaveTutorial();
}

// Clears the state before telling the content, so the content finds no tutorial running.
void FtueManager::LeaveTutorial() {
    m_currentTutorial = nullptr;
    m_currentStepIndex = 0;
    EnterNewState();
}

void FtueManager::RemoveRemaining(std::string_view id) {
    const auto found = std::ranges::find(m_tutorials, id, &TutorialData::TutorialId);
    if (found != m_tutorials.end())
        m_tutorials.erase(found);
}

void FtueManager::SaveTutorialState() {
    // Writes the profile only if the progress really changed.
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile(); profile && SetFtueProgress(profile->FtueProgress))
        PlayerManager::SavePlayerProfile();
}

// True when something changed.
bool FtueManager::SetFtueProgress(FtueProgress& progress) {
    // Taken out whatever follows, so one completion is recorded at most once. An id that is in the
    // list already adds nothing.
    std::string completed = std::exchange(m_lastCompletedTutorial, {});
    const bool hasCompleted = !completed.empty() && !Contains(progress.CompletedTutorials, completed);
    if (hasCompleted)
        progress.CompletedTutorials.push_back(std::move(completed));
    // A tutorial that doesn't keep partial progress is stored as empty ids, and the next profile
    // sync won't resume it.
    const bool isKept = m_currentTutorial && m_currentTutorial->ShouldSavePartialProgress();
    const std::string tutorial = isKept ? m_currentTutorial->TutorialId : std::string();
    const std::string step = isKept ? GetCurrentStep()->Id : std::string();
    // Compare before overwriting, or a change could no longer be noticed.
    const bool hasMoved = progress.CurrentTutorialId != tutorial || progress.CurrentStepId != step;
    progress.CurrentTutorialId = tutorial;
    progress.CurrentStepId = step;
    return hasCompleted || hasMoved;
}

void FtueManager::SendFtueAnalytics(std::string_view tutorial, std::string_view step, int stepIndex) {
    AnalyticsManager::SendEvent(AnalyticEvent("ftueStep")
                                    .Add("ftueTutorial", std::string(tutorial))
                                    .Add("ftueStep", std::string(step))
                                    .Add("ftueIndex", stepIndex)
                                    .Add("ftueVersion", std::string(kVersion)));
}

void FtueManager::SendStepAnalytics() const {
    // The index counts analytic steps too, so numbers may be missing between two ordinary ones.
    if (m_currentTutorial)
        SendFtueAnalytics(m_currentTutorial->TutorialId, GetCurrentStep()->Id, m_currentStepIndex);
}

// A tutorial may have hidden or locked these.
void FtueManager::RestoreMenu() {
    MenuController* const menu = MenuController::Instance();
    if (!menu)
        return;
    if (TopBarController* const topBar = TopBarController::Instance())
        topBar->ShowTopBar(true);
    menu->LockBottomBar(false);
    menu->EnableBars();
    if (DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance())
        levels->EnableDiaryPearls(true);
}

void FtueManager::CleanUpWholeTutorial() {
    FtueHelper* const helper = GetHelper();
    if (!helper)
        return;
    helper->CleanUp(true);
    helper->EnableSuperInputBlocker(false);
}

void FtueManager::SkipCurrentTutorial(bool saveTutorialAsCompleted) {
    // Screens and menu are restored even when no tutorial runs, since what one had locked may
    // still be so.
    if (FtueHelper* const helper = GetHelper())
        helper->RestoreScreens();
    RestoreMenu();
    if (!m_currentTutorial)
        return;
    if (saveTutorialAsCompleted) {
        m_lastCompletedTutorial = m_currentTutorial->TutorialId;
        RemoveRemaining(m_lastCompletedTutorial);
    }
    CleanUpWholeTutorial();
    LeaveTutorial();
    // Saved after leaving, so the profile names no current tutorial. Saved earlier, it would bring
    // the skipped one back at the next sync.
    SaveTutorialState();
}

// Keeps the list free of duplicates but doesn't save; that is up to the caller.
bool FtueManager::AddCompleted(std::string_view id) {
    std::vector<std::string>& completed = GetFtueProgress().CompletedTutorials;
    if (Contains(completed, id))
        return false;
    completed.emplace_back(id);
    return true;
}

void FtueManager::ShowOnly(std::string id, FtueProgress& progress) {
    const engine::Asset<FtueTutorialsData> data(kTutorials);
    progress = {};
    // With all others completed, the requirements of the wanted one are met, and
    // OnPlayerProfileSync starts it by id without waiting for its trigger.
    for (const TutorialData& tutorial : data->Tutorials)
        if (tutorial.TutorialId != id)
            progress.CompletedTutorials.push_back(tutorial.TutorialId);
    ms_wanted = std::move(id);
}

void FtueManager::SkipWholeTutorial() {
    for (const TutorialData* const tutorial : m_tutorials)
        AddCompleted(tutorial->TutorialId);
    m_tutorials.clear();
    CleanUpWholeTutorial();
    SkipCurrentTutorial(false);
    // Needed although SkipCurrentTutorial saves: that one looks only for changes made by
    // SetFtueProgress and doesn't see what AddCompleted has added.
    PlayerManager::SavePlayerProfile();
}

void FtueManager::SkipStartingTutorial() {
    // Chosen before the skip clears the current tutorial. From here the chain of NextTutorial is
    // followed until it ends or meets one that is no longer in m_tutorials.
    const TutorialData* tutorial = m_currentTutorial ? m_currentTutorial : m_ftueTutorialsData->FindFirst(TutorialTrigger::Start);
    SkipCurrentTutorial(false);
    // What is left gets shorter with each of them: a circle ends too.
    while (tutorial && std::ranges::find(m_tutorials, tutorial) != m_tutorials.end()) {
        AddCompleted(tutorial->TutorialId);
        RemoveRemaining(tutorial->TutorialId);
        tutorial = m_ftueTutorialsData->Find(tutorial->NextTutorial);
    }
    LeaveTutorial();
    PlayerManager::SavePlayerProfile();
}

} // namespace game
