/*
 * Moves the game between scenes and environments behind a loading screen. Each load or unload runs
 * as a routine that counts itself in m_currentlyLoading and first waits in StartLoading for the
 * screen to cover the view. EachFrame watches that count: at zero it starts a waiting destination,
 * then a change of environment, and finally DoGC, which hides the screen. m_state runs from Idle
 * through LoadScreenAppear, Loading, GarbageCollect and LoadScreenVanish back to Idle. Loaded
 * scenes are not activated until Enable or OpenAtOnce has set m_startedLoading.
 */
#include "services/SceneController.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Preferences.h"
#include "player/PlayerManager.h"
#include "services/AdjustQualitySettings.h"
#include "services/AssetBundleManager.h"
#include "services/LoadingProgress.h"
#include "services/QualityHelper.h"
#include "services/SceneServices.h"

#include <algorithm>

namespace game {

namespace {

// The prefix alone tells an environment from other scenes, so no other scene may have a name that
// starts with it.
bool IsEnvironment(std::string_view scene) {
    return scene.starts_with("BG");
}

} // namespace

// Counts a routine as long as it is under way. As a local of the routine it lowers the count on
// every way out. It can't be copied, since a copy would lower the count without having raised it.
class SceneController::Activity {
public:
    explicit Activity(SceneController& scenes) : m_count(scenes.m_currentlyLoading) { ++m_count; }
    ~Activity() { --m_count; }
    Activity(const Activity&) = delete;
    Activity& operator=(const Activity&) = delete;

private:
    int& m_count;
};

void SceneController::SceneDependencies::Describe(engine::Describer<SceneDependencies>& type) {
    type.Field<&SceneDependencies::m_scene>("m_scene").Field<&SceneDependencies::m_requiresReload>("m_requiresReload");
}

void SceneController::SceneRequirements::Describe(engine::Describer<SceneRequirements>& type) {
    type.Field<&SceneRequirements::m_scene>("m_scene")
        .Field<&SceneRequirements::m_alwaysRequired>("m_alwaysRequired")
        .Field<&SceneRequirements::m_devOnly>("m_devOnly")
        .Field<&SceneRequirements::m_isActive>("m_isActive")
        .Field<&SceneRequirements::m_sceneDependencies>("m_sceneDependencies");
}

void SceneController::Describe(engine::Describer<SceneController>& type) {
    type.Base<Component>()
        .Field<&SceneController::m_loadingCanvas>("m_loadingCanvas")
        .Field<&SceneController::m_sceneFade>("m_sceneFade")
        .Field<&SceneController::m_waitForBootScript>("m_waitForBootScript")
        .Field<&SceneController::m_scenes>("m_scenes")
        .Action("LoadScene", &SceneController::LoadScene);
}

void SceneController::WhenCreated() {
    if (!RegisterInstance())
        return;
    m_loadedEnvironment = engine::Preferences::GetText(PLAYER_PREFS_CURRENT_ENVIRONMENT);
    // A stored name that is no environment, or that m_scenes no longer offers to players, gives
    // way to the default.
    if (!IsEnvironment(m_loadedEnvironment) || !GetSceneRequirements(m_loadedEnvironment))
        m_loadedEnvironment = DEFAULT_ENVIRONMENT;
    // Wish and loaded environment start out equal; otherwise EachFrame would see a change to be
    // made.
    m_desiredEnvironment[size_t(EnvironmentRequestor::Diary)] = m_loadedEnvironment;
}

void SceneController::WhenStarted() {
    // Taken out as it is read, so it holds for one start only.
    if (const std::string first = std::exchange(ms_firstScene, {}); !first.empty())
        OpenAtOnce(first);
    else
        StartRoutine(Start());
}

engine::Routine SceneController::Start() {
    // The scenes can't be chosen before the bundles and a profile are there.
    while (!AssetBundleManager::Initialised() || !PlayerManager::CurrentProfile())
        co_yield engine::NextFrame();
    LoadAlwaysRequiredScenes();
    if (const std::string place = SceneServices::Get().GetFirstPlace(); !place.empty()) {
        ChangeEnvironment(place, EnvironmentRequestor::Diary);
        // No environment is loaded yet, so the new place is simply declared the loaded one and
        // DoLoadScene brings it directly, without a change. CurrentEnvironment is asked because
        // ChangeEnvironment may have refused the place.
        m_loadedEnvironment = CurrentEnvironment();
    }
    DoLoadScene(SceneServices::Get().GetFirstScene());
}

// The account may have brought another player than the one that the scene was for.
void SceneController::Enable() {
    // Releases the loads that LoadSceneAdditively has been holding back.
    m_startedLoading = true;
    std::string first = SceneServices::Get().GetFirstScene();
    if (m_destination.empty() || first == m_destination)
        return;
    if (engine::Scene* const unwanted = engine::Scene::Find(m_destination))
        engine::UnloadScene(*unwanted);
    // Goes through LoadScene so that the new scene waits its turn while others are still loading.
    LoadScene(std::move(first));
}

// Goes without loading screen, routines and count, so m_state stays Idle. Unlike
// LoadAlwaysRequiredScenes, it also brings the required scenes marked m_devOnly.
void SceneController::OpenAtOnce(const std::string& scene) {
    m_startedLoading = true;
    for (const SceneRequirements& entry : m_scenes)
        if (entry.m_alwaysRequired && !engine::Scene::Find(entry.m_scene))
            engine::LoadScene(entry.m_scene);
    // A scene without an entry for players gets no environment; the next DoLoadScene makes up for
    // it.
    m_hasEnvironment = GetSceneRequirements(scene);
    if (m_hasEnvironment)
        engine::LoadScene(m_loadedEnvironment);
    engine::LoadScene(scene);
    SceneServices::Get().AllowCostumeSwaps();
}

// Returns references that can be tested later, because a scene may be gone by the time a routine
// gets to it.
SceneController::Scenes SceneController::FindLoaded() {
    Scenes loaded;
    for (engine::Scene* const scene : engine::Scene::GetAll())
        if (scene->IsLive())
            loaded.emplace_back(scene);
    return loaded;
}

// Scenes marked m_devOnly count as unknown. The result points into m_scenes, which must not change
// while it is in use.
const SceneController::SceneRequirements* SceneController::GetSceneRequirements(std::string_view scene) const {
    const auto entry =
        std::ranges::find_if(m_scenes, [&](const SceneRequirements& each) { return each.m_scene == scene && !each.m_devOnly; });
    return entry == m_scenes.end() ? nullptr : &*entry;
}

void SceneController::LoadAlwaysRequiredScenes() {
    for (const SceneRequirements& entry : m_scenes)
        if (entry.m_alwaysRequired && !entry.m_devOnly && !engine::Scene::Find(entry.m_scene))
            BeginLoad(entry.m_scene, entry.m_isActive);
}

void SceneController::LoadScene(std::string scene) {
    if (!GetSceneRequirements(scene))
        return engine::LogError("There is no way to the scene \"" + scene + "\"");
    if (m_currentlyLoading == 0)
        return DoLoadScene(scene);
    // Only the last wish is kept: while A loads, asking for B and then C leaves C. Asking for A
    // again drops the wish, since A is coming anyway.
    m_nextDestination = scene == m_destination ? std::string() : std::move(scene);
}

// What is there now and not needed by the new scene goes; the scenes that this call begins to load are not looked at.
void SceneController::DoLoadScene(const std::string& scene) {
    // The progress of the previous journey would otherwise count in the new one.
    m_scenesLoading.clear();
    m_destination = scene;
    Scenes leaving = FindLoaded();
    std::erase_if(leaving, [this](const engine::Ref<engine::Scene>& each) { return IsEssential(*each); });
    std::vector<std::string> begun;
    // The environment comes along only the first time; from then on it stays loaded and
    // DoChangeEnvironment replaces it.
    for (const std::string& each : {std::exchange(m_hasEnvironment, true) ? std::string() : m_loadedEnvironment, scene})
        if (const SceneRequirements* const entry = GetSceneRequirements(each))
            LoadSceneAndRequirements(*entry, begun);
    if (!leaving.empty())
        StartRoutine(Unload(std::move(leaving)));
}

// Decides what survives a change of scene. A scene that GetSceneRequirements doesn't know has to
// go, unless it belongs to the dancers.
bool SceneController::IsEssential(const engine::Scene& scene) const {
    const std::string& name = scene.GetName();
    if (name.starts_with("AnimDataScene")) // the dancers look after these
        return true;
    const SceneRequirements* const entry = GetSceneRequirements(name);
    return entry && (entry->m_alwaysRequired || IsEnvironment(name));
}

// Scenes may need each other.
void SceneController::LoadSceneAndRequirements(const SceneRequirements& entry, std::vector<std::string>& begun) {
    if (std::ranges::find(begun, entry.m_scene) != begun.end())
        return;
    // Noted before the dependencies are followed. If A needs B and B needs A, the second visit to
    // A returns at once instead of going round for ever.
    begun.push_back(entry.m_scene);
    BeginLoad(entry.m_scene, false);
    for (const SceneDependencies& dependency : entry.m_sceneDependencies) {
        // Has an effect only if a live copy is there. The unload is started before the load of the
        // new copy.
        if (dependency.m_requiresReload)
            UnloadScene(dependency.m_scene);
        // A dependency without an entry is still loaded, but nothing is known of its own needs.
        if (const SceneRequirements* const next = GetSceneRequirements(dependency.m_scene))
            LoadSceneAndRequirements(*next, begun);
        else
            BeginLoad(dependency.m_scene, false);
    }
}

void SceneController::BeginLoad(const std::string& scene, bool makeActive) {
    StartRoutine(LoadSceneAdditively(scene, makeActive));
}

// The name is taken by value because the routine outlives the call that started it.
engine::Routine SceneController::LoadSceneAdditively(std::string scene, bool makeActive) {
    const Activity activity(*this);
    // Nothing is loaded before the screen covers the view.
    co_yield StartLoading();
    SetSceneLoadingProgress(scene, 0);
    const std::shared_ptr<engine::SceneLoad> load = engine::LoadScene(scene);
    load->AllowActivation(false);
    while (!load->IsDone()) {
        SetSceneLoadingProgress(scene, load->GetProgress());
        // Asked anew in each frame, so a load begun early finishes soon after Enable.
        load->AllowActivation(m_startedLoading);
        co_yield engine::NextFrame();
    }
    SetSceneLoadingProgress(scene, 1);
    if (const SceneRequirements* const entry = GetSceneRequirements(scene);
        entry && !entry->m_alwaysRequired && !IsEnvironment(scene))
        m_templates[scene] = load->TakeTemplates();
    // Remembered before m_destination is cleared, because the failure case below still needs it.
    const bool wasDestination = scene == m_destination;
    if (wasDestination)
        m_destination.clear();
    if (load->GetScene() && makeActive)
        engine::Scene::SetActive(*load->GetScene());
    // The first scene is excluded, or its own failure would request it again and again. The
    // request only waits in m_nextDestination, since this routine still counts as loading.
    if (!load->GetScene() && wasDestination && scene != FIRST_SCENE_TO_LOAD) {
        LoadScene(std::string(FIRST_SCENE_TO_LOAD)); // better than nothing on the screen
        SceneServices::Get().TurnBack();
    }
}

void SceneController::UnloadScene(std::string_view scene) {
    // A scene that is still on its way in is left alone.
    if (engine::Scene* const found = engine::Scene::Find(scene); found && found->IsLive())
        StartRoutine(Unload({found}));
}

// Behind the loading screen: the player does not see them go.
engine::Routine SceneController::Unload(Scenes scenes) {
    const Activity activity(*this);
    co_yield StartLoading();
    // The scenes go one after another, and one that vanished during the wait is passed over.
    for (const engine::Ref<engine::Scene>& scene : scenes)
        if (scene)
            co_yield engine::Wait(engine::UnloadScene(*scene));
}

// Many routines may wait here at once. The first to find Idle shows the screen, the others wait
// until it stands. During Loading or GarbageCollect the screen is already up and they pass
// straight through.
engine::Routine SceneController::StartLoading() {
    // A screen that is going has to be gone before it can be shown again.
    while (m_state == State::LoadScreenVanish)
        co_yield engine::EndOfFrame();
    if (m_state == State::Idle) {
        m_GarbageCollectionProgress = 0;
        m_state = State::LoadScreenAppear;
        if (LoadingScreenController* const canvas = GetLoadingCanvas())
            co_yield StartRoutine(canvas->Show()); // if that goes wrong, the load goes on without it
        m_state = State::Loading;
    }
    while (m_state == State::LoadScreenAppear)
        co_yield engine::EndOfFrame();
}

void SceneController::SetNextLoadingScreen(engine::Ref<LoadingScreenController> screen) {
    // Not changed in the middle of a journey. DoGC resets it after hiding, so the choice serves
    // one journey.
    if (m_state == State::Idle)
        m_nextLoadingCanvas = screen;
}

void SceneController::ShowFadeIn() {
    if (m_sceneFade)
        m_sceneFade->Transition(true);
}

bool SceneController::CurrentlyLoading() const {
    // A wish for another environment counts as loading even before EachFrame has acted on it.
    return m_currentlyLoading > 0 || CurrentEnvironment() != m_loadedEnvironment || m_state != State::Idle;
}

void SceneController::EachFrame() {
    if (!m_startedLoading)
        return;
    if (m_state != State::Idle)
        LoadingProgress::Get().SetProgress(ELoadingBarPhase::SceneLoading, GetSceneLoadingProgress());
    const bool isElsewhere = CurrentEnvironment() != m_loadedEnvironment;
    // Here the screen is raised for the environment alone; the change itself follows in a later
    // frame, once the state is Loading.
    if (m_state == State::Idle && isElsewhere)
        StartRoutine(StartLoading());
    // Comes before the check for readiness, so the screen doesn't open on a scene that is about to
    // be left.
    if (m_currentlyLoading == 0 && !m_nextDestination.empty())
        return DoLoadScene(std::exchange(m_nextDestination, {}));
    if (m_state != State::Loading || !IsReadyToShow())
        return;
    // The environment is changed before the screen may go. The loads that this starts raise the
    // count again, and a later frame gets past this point.
    if (isElsewhere) {
        StartRoutine(DoChangeEnvironment());
        return;
    }
    m_GarbageCollectionProgress = 0;
    // Set before the routine starts, so that the next frame doesn't start another.
    m_state = State::GarbageCollect;
    StartRoutine(DoGC());
    SceneServices::Get().PrepareEnvironment();
}

bool SceneController::IsReadyToShow() const {
    SceneServices& services = SceneServices::Get();
    if (m_currentlyLoading > 0 || !PlayerManager::CurrentProfile() || !QualityHelper::IsInitialised() ||
        (m_waitForBootScript && services.IsBooting()) || services.IsLoadingDance())
        return false;
    // Reached only when all else is ready. Swaps are allowed first and then waited for, so this
    // call does more than ask.
    services.AllowCostumeSwaps();
    return !services.IsSwappingCostumes();
}

// Its Activity keeps the count above zero, which holds EachFrame back from a second change while
// the old environment goes.
engine::Routine SceneController::DoChangeEnvironment() {
    const Activity activity(*this);
    for (const engine::Ref<engine::Scene>& scene : FindLoaded())
        if (scene && scene->GetName() == m_loadedEnvironment)
            co_yield engine::Wait(engine::UnloadScene(*scene));
    // Read after the unloading, so a wish that changed meanwhile is the one that gets loaded and
    // stored for the next start.
    m_loadedEnvironment = CurrentEnvironment();
    engine::Preferences::SetText(PLAYER_PREFS_CURRENT_ENVIRONMENT, m_loadedEnvironment);
    m_scenesLoading.clear();
    if (const SceneRequirements* const entry = GetSceneRequirements(m_loadedEnvironment)) {
        std::vector<std::string> begun;
        LoadSceneAndRequirements(*entry, begun);
    }
    SceneServices::Get().EnvironmentChanged(m_loadedEnvironment);
}

engine::Routine SceneController::DoGC() {
    if (auto* const quality = engine::FindComponentOfType<AdjustQualitySettings>())
        quality->AutoAdjustQuality();
    co_yield engine::NextFrame(); // this one has enough to do
    engine::Application::ReturnFreeMemory();
    // Fills the last share of the bar; the wait for the end of the frame follows before the screen
    // may go.
    m_GarbageCollectionProgress = 1;
    co_yield engine::EndOfFrame();
    if (m_currentlyLoading > 0) { // somebody went on at once: the screen stays for both
        m_state = State::Loading;
        co_return;
    }
    // From here until Idle, new loads wait in StartLoading instead of using a screen that is
    // leaving.
    m_state = State::LoadScreenVanish;
    if (LoadingScreenController* const canvas = GetLoadingCanvas())
        co_yield StartRoutine(canvas->Hide());
    m_nextLoadingCanvas = nullptr;
    m_state = State::Idle;
}

float SceneController::GetSceneLoadingProgress() const {
    if (m_scenesLoading.empty())
        return 0;
    // The clean-up counts as one more scene. Two scenes at 1 and 0.5 give 1.5 / 3 = 0.5; with both
    // done the bar stands at two thirds until DoGC adds its part.
    float sum = m_GarbageCollectionProgress;
    for (const SceneLoadingProgress& each : m_scenesLoading)
        sum += each.Progress;
    return sum / float(m_scenesLoading.size() + 1);
}

void SceneController::SetSceneLoadingProgress(const std::string& scene, float progress) {
    // One record for each name: loading a scene again sets its progress back and leaves the
    // divisor as it was.
    const auto record =
        std::ranges::find_if(m_scenesLoading, [&](const SceneLoadingProgress& each) { return each.SceneName == scene; });
    if (record != m_scenesLoading.end())
        record->Progress = progress;
    else
        m_scenesLoading.push_back({scene, progress});
}

void SceneController::ChangeEnvironment(const std::string& environment, EnvironmentRequestor requestor) {
    // An empty name withdraws the wish of this requestor. An unknown one is refused and the
    // earlier wish stays. The change itself is left to EachFrame.
    if (environment.empty() || (IsEnvironment(environment) && GetSceneRequirements(environment)))
        m_desiredEnvironment[size_t(requestor)] = environment;
    else
        engine::LogWarning("There is no place \"" + environment + "\"");
}

SceneController::EnvironmentRequestor SceneController::CurrentRequestor() const {
    // The last requestor with a wish wins: with wishes at 0 and 2, the one at 2 holds, and once it
    // is withdrawn, 0 holds again.
    for (size_t i = m_desiredEnvironment.size(); i-- > 0;)
        if (!m_desiredEnvironment[i].empty())
            return EnvironmentRequestor(i);
    return EnvironmentRequestor::Diary;
}

const std::string& SceneController::CurrentEnvironment() const {
    // Static because a reference is returned. Whoever needs the name beyond the next
    // ChangeEnvironment has to copy it, as m_loadedEnvironment does.
    static const std::string kDefault(DEFAULT_ENVIRONMENT);
    const std::string& wish = m_desiredEnvironment[size_t(CurrentRequestor())];
    return wish.empty() ? kDefault : wish;
}

void LoadScene::Describe(engine::Describer<LoadScene>& type) {
    type.Base<Component>().Action("LoadSceneByName", &LoadScene::LoadSceneByName);
}

void LoadScene::LoadSceneByName(std::string scene) {
    // Without a controller the request is dropped.
    if (SceneController* const scenes = SceneController::Instance())
        scenes->LoadScene(std::move(scene));
}

} // namespace game
