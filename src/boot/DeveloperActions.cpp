/*
 * Carries out the commands of the developers' menu, each a method that Describe binds to a name
 * and that takes its argument as text or a number. Most look up a manager at the moment of the
 * call and do nothing if it is missing. Between calls the object remembers three things: the
 * chosen pool, the popup on show and the flying camera. ChooseNextPool has to pick a pool before
 * PlayForcedLevel does anything, and both count on GetPools returning the same order each time.
 */
#include "boot/DeveloperActions.h"

#include "backend/NetUtil.h"
#include "boot/StartAt.h"
#include "dance/AnimControlMain.h"
#include "dance/DanceBucketManager.h"
#include "dance/PlaceWeather.h"
#include "dance/TimeManager.h"
#include "dance/UpgradableScenerySet.h"
#include "engine/data/Preferences.h"
#include "engine/display/Camera.h"
#include "fashion/CharacterCameraController.h"
#include "framework/InstantMessageSystem.h"
#include "framework/ParseEnum.h"
#include "match3/levels/RecipePoolDatabase.h"
#include "match3/play/LifeManager.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "services/SceneController.h"
#include "services/TermsAndConditions.h"
#include "tutorials/FtueManager.h"
#include "ui/DevTools.h"
#include "ui/PopupManager.h"

#include <algorithm>
#include <cstdlib>

namespace game {

// Of the story, and those for tests.
static std::vector<std::string> GetPools() {
    // Chapter pools come first, then the test pools. m_pool is a position in this list plus one,
    // so changing the order changes which pool a stored number means.
    const engine::Asset<RecipePoolDatabase> database("RecipePoolDatabase");
    std::vector<std::string> pools;
    for (const auto& pool : database->m_chapterPools)
        pools.push_back(pool.m_storyPool);
    for (const auto& pool : database->m_testPools)
        pools.push_back(pool.m_levelPool);
    return pools;
}

// The names given here are plain strings, separate from the C++ names: renaming a method leaves
// its action name as it was. m_flyingCamera is the only field described, and ToggleFlight can't
// start a flight while it is unset.
void DeveloperActions::Describe(engine::Describer<DeveloperActions>& type) {
    type.Base<Component>()
        .Action("Give", &DeveloperActions::Give)
        .Action("WinLevels", &DeveloperActions::WinLevels)
        .Action("ForgetTerms", &DeveloperActions::ForgetTerms)
        .Action("SkipTutorials", &DeveloperActions::SkipTutorials)
        .Action("ShowNextPresent", &DeveloperActions::ShowNextPresent)
        .Action("ShowPopup", &DeveloperActions::ShowPopup)
        .Action("ToggleNetwork", &DeveloperActions::ToggleNetwork)
        .Action("ChooseNextPool", &DeveloperActions::ChooseNextPool)
        .Action("PlayForcedLevel", &DeveloperActions::PlayForcedLevel)
        .Action("ShowPlace", &DeveloperActions::ShowPlace)
        .Action("ShowScenery", &DeveloperActions::ShowScenery)
        .Action("LookAtScenery", &DeveloperActions::LookAtScenery)
        .Action("ShowNextScenery", &DeveloperActions::ShowNextScenery)
        .Action("ShowTimeOfDay", &DeveloperActions::ShowTimeOfDay)
        .Action("ShowWeather", &DeveloperActions::ShowWeather)
        .Action("ShowDance", &DeveloperActions::ShowDance)
        .Action("FillBuckets", &DeveloperActions::FillBuckets)
        .Action("ShowMove", &DeveloperActions::ShowMove)
        .Action("ToggleDanceKeys", &DeveloperActions::ToggleDanceKeys)
        .Action("TakePicture", &DeveloperActions::TakePicture)
        .Action("ToggleFlight", &DeveloperActions::ToggleFlight)
        .Field<&DeveloperActions::m_flyingCamera>("m_flyingCamera");
}

void DeveloperActions::Give(std::string itemAndCount) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const size_t space = itemAndCount.find(' ');
    if (!profile || space == std::string::npos)
        return;
    // atoi skips the space it starts on. "coins 1000" becomes the pair 1000 and 0, "coins -5" the
    // pair 0 and 5, so neither number is ever negative. Text that isn't a number counts as 0.
    const int count = std::atoi(itemAndCount.c_str() + space);
    Transaction gift(TransactionType::DevCheat, TransactionEnvironment::Unknown);
    gift.items.emplace_back(itemAndCount.substr(0, space), std::max(count, 0), std::max(-count, 0));
    profile->Inventory.ApplyTransaction(gift);
    // Comes after the transaction, so that the life count is worked out from the changed
    // inventory.
    if (LifeManager* const lives = LifeManager::Instance())
        lives->UpdateLifeCount();
}

void DeveloperActions::WinLevels(float count) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // The count is cut to a whole number: 2.9 wins Practice-1 and Practice-2. Zero, a negative
    // count or a missing profile ends the loop before its first round. Numbering starts at 1 on
    // each call, so a second call names the same levels again.
    for (int level = 1; profile && level <= int(count); ++level) {
        Transaction win(TransactionType::Match3CompleteReward, TransactionEnvironment::Match3Reward);
        win.levelScore.emplace();
        win.levelScore->Level = "Practice-" + std::to_string(level);
        win.levelScore->Score = win.levelScore->Stars = 3;
        profile->Inventory.ApplyTransaction(win);
    }
    // Sent once after the loop rather than for each win, so listeners see the final number of
    // stars.
    InstantMessageSystem::SendMessage(Inventory::STARS_UPDATED); // and with them perhaps the rank
}

void DeveloperActions::ForgetTerms() {
    engine::Preferences::SetInt(TermsAndConditions::TERMS_AND_CONDITIONS_KEY, 0);
}

void DeveloperActions::SkipTutorials() {
    if (FtueManager* const tutorials = FtueManager::Instance())
        tutorials->SkipWholeTutorial();
}

void DeveloperActions::ShowNextPresent() {
    if (DailyRewardsManager* const calendar = DailyRewardsManager::Instance())
        calendar->ShowNextDay();
}

void DeveloperActions::ShowPopup(std::string popup) {
    const PopupManager* const popups = PopupManager::Instance();
    // The old popup goes before the name is checked, which is why an empty name still takes it
    // away. m_popup isn't cleared afterwards; the test counts on a Ref being false once its object
    // is destroyed.
    if (m_popup)
        engine::Destroy(m_popup.Get());
    if (!popups || popup.empty())
        return;
    m_popup = &engine::Asset<engine::Template>(popup)->Instantiate(popups->GetPopupsContainer());
    m_popup->SetActive(true);
}

void DeveloperActions::ToggleNetwork() {
    NetUtil::DebugToggleFakeNoInternet();
}

void DeveloperActions::ChooseNextPool() {
    const std::vector<std::string> pools = GetPools();
    // One more than the number of pools, to leave room for 0, which means none. With three pools
    // the presses go 1, 2, 3, 0 and then 1 again.
    m_pool = (m_pool + 1) % (pools.size() + 1);
    DevTools* const tools = DevTools::Instance();
    // The choice is already made by now; a missing menu or line only means that it isn't
    // displayed. For 0 the line gets an empty text.
    if (engine::SceneObject* const line = tools ? tools->FindLine("ForcePool") : nullptr)
        tools->FillInPoolResponse(*line, m_pool ? pools[m_pool - 1] : "", line->GetName(), "Pool: ");
}

void DeveloperActions::PlayForcedLevel() {
    SceneController* const scenes = SceneController::Instance();
    if (!scenes || m_pool == 0)
        return;
    // The level is chosen before the scene loads, so that the choice is in place when "Game"
    // starts. The - 1 undoes the offset of m_pool, and the check for 0 above keeps it from going
    // below the first pool.
    ChooseLevel(GetPools()[m_pool - 1], DevTools::GetDevInt(DevTweakType::ForceRecipe));
    scenes->LoadScene("Game");
}

void DeveloperActions::ShowPlace(std::string environment) {
    SceneController* const scenes = SceneController::Instance();
    if (!scenes)
        return;
    // The environment is changed first, so the menu is loaded with the new place already
    // requested.
    scenes->ChangeEnvironment(environment, SceneController::EnvironmentRequestor::TournamentOrReplay);
    scenes->LoadScene("Menu");
}

static void SwitchScenery(const std::string& taskAndChoice, bool quick, const engine::Delegate<>& ended) {
    // "Curtain/Coral" is split at position 7 into "Curtain" and "Coral"; the slash belongs to
    // neither. The one delegate is passed for both callbacks.
    const size_t slash = std::min(taskAndChoice.find('/'), taskAndChoice.size() - 1);
    UpgradableScenerySet::SwitchToItem(taskAndChoice.substr(0, slash), taskAndChoice.substr(slash + 1), quick, ended, ended);
}
void DeveloperActions::ShowScenery(std::string taskAndChoice) {
    // Not quick, and MoveCameraBack is handed over to run when the switch has ended, so the camera
    // doesn't stay on the scenery.
    SwitchScenery(taskAndChoice, false, engine::Bind<&DeveloperActions::MoveCameraBack>(this));
}
void DeveloperActions::LookAtScenery(std::string taskAndChoice) {
    // The UI is faded out first so that it doesn't cover the scenery. The empty delegate leaves
    // the camera where the switch put it. Nothing here fades the UI in again; ToggleFlight sends
    // that message when a flight ends.
    InstantMessageSystem::SendMessage("FADEOUT_ALL_UI");
    SwitchScenery(taskAndChoice, true, {});
}
void DeveloperActions::MoveCameraBack() {
    // The cast gives the null a type, so the overload of MoveCamera is settled.
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        camera->MoveCamera(static_cast<const engine::Transform*>(nullptr));
}

void DeveloperActions::ShowNextScenery(std::string task) {
    const UpgradableScenerySet* const set = UpgradableScenerySet::GetSet(task);
    if (!set)
        return;
    const std::vector<UpgradableSceneryItem>& items = set->GetItems();
    // Goes round in a circle: with Red, Blue and Green, Blue leads to Green and Green back to Red.
    // A current choice that isn't in the list also leads to the first item. The result is joined
    // to "task/choice", the form SwitchScenery splits again.
    const auto current = std::ranges::find(items, set->CurrentChoice(), &UpgradableSceneryItem::m_taskChoiceID);
    ShowScenery(task + "/" + (current == items.end() || current + 1 == items.end() ? items.front() : current[1]).m_taskChoiceID);
}

void DeveloperActions::ShowTimeOfDay(std::string time) {
    // The empty text is turned into None here, so ParseEnum only gets to see a real name.
    if (TimeManager* const manager = TimeManager::Instance())
        manager->ShowTimeOfDay(time.empty() ? TimeOfDay::None : ParseEnum<TimeOfDay>(time));
}
void DeveloperActions::ShowWeather(std::string weather) {
    if (auto* const place = engine::FindComponentOfType<PlaceWeather>())
        place->Show(ParseEnum<Weather>(weather));
}

void DeveloperActions::ShowDance(std::string style) {
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->LoadDance(ParseEnum<DanceType>(style), AnimControlMain::DancePriority_DanceUnlock);
}

void DeveloperActions::FillBuckets() {
    if (const auto* const buckets = engine::FindComponentOfType<DanceBucketManager>())
        for (const auto& bucket : buckets->GetDanceBuckets())
            bucket->Fill();
}

void DeveloperActions::ShowMove(std::string moveAndNumber) {
    AnimControlMain* const dancers = AnimControlMain::Instance();
    // Without a space the whole text is the move, and atoi reads the empty rest as 0. "HalfStep 3"
    // gives "HalfStep" and 3, while "Bow" alone is the same as "Bow 0".
    const size_t space = std::min(moveAndNumber.find(' '), moveAndNumber.size());
    const std::string move = moveAndNumber.substr(0, space);
    const int number = std::atoi(moveAndNumber.c_str() + space);
    if (!dancers)
        return;
    // Both kinds of step share one call, and the last argument tells them apart. "Choreography"
    // needs a dance sequence component in addition to the dancers checked above; without it
    // nothing happens. Unknown names fall through all branches silently.
    if (move == "Step" || move == "HalfStep")
        dancers->PlayAnimationFromMatch3(number, 10, move == "HalfStep");
    else if (move == "Victory")
        dancers->PlayQuibTimeAnim();
    else if (move == "Bow")
        dancers->PlayQuibTimeOutroAnim(number);
    else if (move == "Result")
        dancers->PlayResultsSequence(number);
    else if (move == "LastMove")
        dancers->RequestFiveMoreMovesAnim();
    else if (auto* const dance = engine::FindComponentOfType<AnimControlDanceSequence>(); dance && move == "Choreography")
        dance->BeginDanceSequence(nullptr);
    else if (move == "Idle")
        dancers->SetCharactersToMatch3();
}

void DeveloperActions::ToggleDanceKeys() {
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->m_debugAnimTestKeys = !dancers->m_debugAnimTestKeys;
}

void DeveloperActions::TakePicture() {
    if (const AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->QuickCharacterScreenshot();
}

void DeveloperActions::ToggleFlight() {
    InstantMessageSystem::SendMessage(m_flight ? "FADEIN_ALL_UI" : "FADEOUT_ALL_UI");
    // m_flight tells whether this call ends a flight or begins one. It isn't reset by hand, so the
    // next call relies on the Ref being false after Destroy.
    if (m_flight)
        return engine::Destroy(m_flight.Get());
    // Fetched before the flying camera is created, so this can't turn out to be the new one.
    const engine::Camera* const camera = engine::Camera::GetMain();
    if (!camera || !m_flyingCamera)
        return;
    m_flight = &m_flyingCamera->Instantiate();
    // The camera may sit on a child of the template. It is used without a check, so the template
    // must contain one. Position, rotation and field of view are copied, so the flight begins with
    // exactly the view the player had.
    auto* const flying = m_flight->GetComponentInChildren<engine::Camera>();
    flying->GetTransform().SetPosition(camera->GetTransform().GetPosition());
    flying->GetTransform().SetRotation(camera->GetTransform().GetRotation());
    flying->SetFieldOfView(camera->GetFieldOfView());
}

} // namespace game
