/*
 * Shows one of several variants of a piece of scenery and animates the change from one to another.
 * Started sets are kept in a global list, where SwitchToItem finds them by task ID. A request is
 * held in m_switch while RunSwitch scales the old variants out and the new one in; it ends with
 * onSuccess, or with onFailure if AbandonSwitch cuts it short. The saved choice is applied at the
 * start and after a profile was loaded, but waits while m_switch is set. A switch doesn't save
 * anything: that is left to SaveChoice.
 */
#include "dance/UpgradableScenerySet.h"

#include "dance/AnimControlMain.h"
#include "dance/EnvironmentEffect.h"
#include "engine/core/Clock.h"
#include "engine/core/Transform.h"
#include "engine/display/MeshRenderer.h"
#include "engine/display/Model.h"
#include "fashion/CharacterCameraController.h"
#include "framework/CoroutineUtils.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"

#include <algorithm>

namespace game {

using engine::Routine;
using engine::Vector3;

namespace {
// In the order in which they began.
std::vector<UpgradableScenerySet*> g_upgradeSets;

// Width and depth share one curve and height has its own, so a piece can stretch or squash. With a
// base of (2, 3, 2), an xz value of 0.5 and a y value of 1.2, the result is (1, 3.6, 1).
Vector3 Scaled(Vector3 base, const engine::AnimationCurve& xz, const engine::AnimationCurve& y, float time) {
    const float width = xz.Evaluate(time);
    return {base.x * width, base.y * y.Evaluate(time), base.z * width};
}
} // namespace

void SceneryUpgradeAnimSettings::Describe(engine::Describer<SceneryUpgradeAnimSettings>& type) {
    type.Field<&SceneryUpgradeAnimSettings::m_scaleInTime>("m_scaleInTime")
        .Field<&SceneryUpgradeAnimSettings::m_scaleInXZ>("m_scaleInXZ")
        .Field<&SceneryUpgradeAnimSettings::m_scaleInY>("m_scaleInY")
        .Field<&SceneryUpgradeAnimSettings::m_scaleOutTime>("m_scaleOutTime")
        .Field<&SceneryUpgradeAnimSettings::m_scaleOutXZ>("m_scaleOutXZ")
        .Field<&SceneryUpgradeAnimSettings::m_scaleOutY>("m_scaleOutY");
}
void UpgradableSceneryItem::Describe(engine::Describer<UpgradableSceneryItem>& type) {
    type.Field<&UpgradableSceneryItem::m_taskChoiceID>("m_taskChoiceID")
        .Field<&UpgradableSceneryItem::m_objectInScene>("m_objectInScene")
        .Field<&UpgradableSceneryItem::m_thumbnail>("m_thumbnail")
        .Field<&UpgradableSceneryItem::m_materialSwaps>("m_materialSwaps")
        .Field<&UpgradableSceneryItem::m_animSettings>("m_animSettings")
        .Field<&UpgradableSceneryItem::m_quickAnimSettings>("m_quickAnimSettings")
        .Field<&UpgradableSceneryItem::m_whenNew>("m_whenNew");
}
void UpgradableSceneryItem::MaterialSwap::Describe(engine::Describer<MaterialSwap>& type) {
    type.Field<&MaterialSwap::m_object>("m_object").Field<&MaterialSwap::m_replacementMaterials>("m_replacementMaterials");
}
void UpgradableSceneryItem::ReadAhead() const {
    if (auto* const model = m_objectInScene ? m_objectInScene->GetComponent<engine::ModelObject>() : nullptr)
        model->ReadAhead();
}
void UpgradableScenerySet::Describe(engine::Describer<UpgradableScenerySet>& type) {
    type.Base<Component>()
        .Field<&UpgradableScenerySet::m_taskID>("m_taskID")
        .Field<&UpgradableScenerySet::m_currentItem>("m_currentItem")
        .Field<&UpgradableScenerySet::m_coverObject>("m_coverObject")
        .Field<&UpgradableScenerySet::m_preSwapSeconds>("m_preSwapSeconds")
        .Field<&UpgradableScenerySet::m_postSwapSeconds>("m_postSwapSeconds")
        .Field<&UpgradableScenerySet::m_cameraPosition>("m_cameraPosition")
        .Field<&UpgradableScenerySet::m_moveCharactersOut>("m_moveCharactersOut")
        .Field<&UpgradableScenerySet::m_items>("m_items")
        .AfterLoad<&UpgradableScenerySet::ReadAhead>();
}

// The variant that will be seen, while the scene is still being made.
void UpgradableScenerySet::ReadAhead() {
    // An index of -1 becomes a huge number in size_t and fails the same comparison as one past the
    // end.
    if (const auto index = size_t(FindSavedItem()); index < m_items.size())
        m_items[index].ReadAhead();
}

// Keeps the index from the scene data, since m_currentItem is overwritten by saved choices and by
// switches.
void UpgradableScenerySet::WhenCreated() {
    m_defaultItem = m_currentItem;
}

void UpgradableScenerySet::WhenStarted() {
    // The scales must be read before any animation runs: each later scale is computed from them,
    // and each animation ends by restoring them.
    for (UpgradableSceneryItem& item : m_items)
        if (item.m_objectInScene)
            item.m_baseScale = item.m_objectInScene->GetTransform().GetLocalScale();
    g_upgradeSets.push_back(this);
    ShowSavedItem();
    if (PlayerManager* const manager = PlayerManager::Instance())
        manager->AddOnLoadCallback(engine::Bind<&UpgradableScenerySet::ProfileLoaded>(this));
}

// Only marks the set as outdated if a switch is running; ShowSavedItem is called again when that
// ends.
void UpgradableScenerySet::ProfileLoaded() {
    m_isOutdated = true;
    ShowSavedItem();
}

// A change that the player is watching ends first.
void UpgradableScenerySet::ShowSavedItem() {
    // The order of the two tests matters: during a switch the exchange isn't reached, so the mark
    // survives for the call at the end.
    if (m_switch || !std::exchange(m_isOutdated, false))
        return;
    // FindSavedItem falls back to m_currentItem. Without this reset, a profile with no choice
    // would keep the variant shown for the previous one.
    m_currentItem = m_defaultItem;
    m_currentItem = FindSavedItem();
    EnableCurrentItem();
}

// The current one for players who have made no choice.
int UpgradableScenerySet::FindSavedItem() const {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const int saved = profile ? FindItem(profile->PlayerSavedChoices.GetChoice(m_taskID)) : -1;
    return saved >= 0 ? saved : m_currentItem;
}

// Abandoning clears m_switch, which would otherwise keep a waiting profile change from being
// shown.
void UpgradableScenerySet::WhenDisabled() {
    AbandonSwitch();
    ShowSavedItem();
}
void UpgradableScenerySet::WhenDestroyed() {
    // The list holds plain pointers, so a set must leave it before it is gone.
    std::erase(g_upgradeSets, this);
}

// If several sets have the same task ID, the one that started first is found.
UpgradableScenerySet* UpgradableScenerySet::GetSet(std::string_view taskID) {
    const auto set = std::ranges::find(g_upgradeSets, taskID, &UpgradableScenerySet::m_taskID);
    return set == g_upgradeSets.end() ? nullptr : *set;
}

int UpgradableScenerySet::FindItem(std::string_view choiceID) const {
    const auto item = std::ranges::find(m_items, choiceID, &UpgradableSceneryItem::m_taskChoiceID);
    return item == m_items.end() ? -1 : int(item - m_items.begin());
}
const UpgradableSceneryItem* UpgradableScenerySet::GetItem(std::string_view choiceID) const {
    const int index = FindItem(choiceID);
    return index < 0 ? nullptr : &m_items[size_t(index)];
}
const UpgradableSceneryItem* UpgradableScenerySet::CurrentItem() const {
    // The cast also turns a negative index into one that is out of range, so null is returned for
    // it.
    return size_t(m_currentItem) < m_items.size() ? &m_items[size_t(m_currentItem)] : nullptr;
}
std::string_view UpgradableScenerySet::CurrentChoice() const {
    const UpgradableSceneryItem* const item = CurrentItem();
    return item ? std::string_view(item->m_taskChoiceID) : std::string_view();
}
std::string_view UpgradableScenerySet::Default() const {
    return size_t(m_defaultItem) < m_items.size() ? std::string_view(m_items[size_t(m_defaultItem)].m_taskChoiceID)
                                                  : std::string_view();
}

void UpgradableScenerySet::SaveChoice(std::string_view taskID, std::string_view choiceID) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    profile->PlayerSavedChoices.SetChoice(taskID, choiceID);
    PlayerManager::SavePlayerProfile();
}

// onFailure is copied into the request, not moved, because it is still needed here if SwitchTo
// refuses. A refused request is never stored, so the call isn't made twice.
void UpgradableScenerySet::SwitchToItem(std::string_view taskID, std::string_view choiceID, bool quick,
                                        engine::Delegate<> onSuccess, engine::Delegate<> onFailure) {
    UpgradableScenerySet* const set = GetSet(taskID);
    if (!set || !set->SwitchTo(choiceID, {std::move(onSuccess), onFailure, quick}))
        onFailure();
}

// A request for an unknown variant or on an inactive set is refused before anything changes, so a
// switch that is already running goes on.
bool UpgradableScenerySet::SwitchTo(std::string_view choiceID, Switch request) {
    const int index = FindItem(choiceID);
    if (index < 0 || !IsActiveAndEnabled())
        return false;
    // Must come before m_currentItem changes: it completes the earlier switch to its own variant
    // and reports its failure.
    AbandonSwitch();
    // Stays -1 for a quick switch or if the variant is already current. BeginEffect then names no
    // old object to the spawner.
    int previous = -1;
    if (index != m_currentItem && !request.quick) {
        previous = m_currentItem;
        AudioHandler::Play("ui_BRX_scenery_upgrade");
    }
    m_currentItem = index;
    if (const engine::SceneObject* const variant = CurrentItem()->m_objectInScene.Get())
        if (auto* const model = variant->GetComponent<engine::ModelObject>())
            model->MakeShown(); // the effect begins on its surface
    const bool quick = request.quick;
    // Stored before the routine starts, as RunSwitch takes the callbacks from here at its end.
    m_switch = std::move(request);
    StartRoutine(RunSwitch(quick, previous));
    return true;
}

// Jumps to the end state of a running switch without its animation, then reports failure. With no
// switch running it only stops the routines.
void UpgradableScenerySet::AbandonSwitch() {
    StopAllRoutines();
    if (!m_switch)
        return;
    // Taken out first, so that the set no longer counts as switching when onFailure is called.
    const Switch abandoned = *std::exchange(m_switch, std::nullopt);
    // The stopped routines may have left pieces at any size between two frames.
    for (const UpgradableSceneryItem& item : m_items)
        if (item.m_objectInScene)
            item.m_objectInScene->GetTransform().SetLocalScale(item.m_baseScale);
    EnableCurrentItem();
    // Undoes what only the slow form of RunSwitch does: the cover, the faded UI and the dancers
    // who stepped aside.
    if (!abandoned.quick) {
        GeneralHelpers::Enable(m_coverObject.Get(), false);
        InstantMessageSystem::SendMessage("FADEIN_ALL_UI");
        if (AnimControlMain* const dancers = AnimControlMain::Instance())
            dancers->SceneryUpgradeMoveOnscreen();
    }
    abandoned.onFailure();
}

// Returns how many seconds RunSwitch must wait before the effect: 0 if the camera can leave at
// once, or 0.8 if the dancers have to go first.
float UpgradableScenerySet::LookAt() {
    constexpr float kHeadStart = 0.8f; // then they are out of the way when the camera comes by
    AnimControlMain* const dancers = AnimControlMain::Instance();
    if (!m_moveCharactersOut || !dancers || dancers->MakesRoom()) {
        MoveCamera();
        return 0;
    }
    dancers->SceneryUpgradeMoveOffscreen();
    CallLater(kHeadStart, engine::Bind<&UpgradableScenerySet::MoveCamera>(this));
    return kHeadStart;
}

// Also runs directly for quick switches. In a set that moves the dancers out, the camera then
// moves only if they have already made room.
void UpgradableScenerySet::MoveCamera() {
    if (const AnimControlMain* const dancers = AnimControlMain::Instance();
        dancers && m_moveCharactersOut && !dancers->MakesRoom()) // called back meanwhile
        return;
    if (CharacterCameraController* const camera = CharacterCameraController::Instance(); camera && m_cameraPosition)
        camera->MoveCamera(m_cameraPosition.Get());
}

// A quick switch does just the camera move and the scaling. The slow one also fades the UI, plays
// the effect and handles the dancers, and whatever it begins must be undone in AbandonSwitch too,
// since the routine can be stopped at each wait.
Routine UpgradableScenerySet::RunSwitch(bool quick, int previous) {
    if (quick) {
        MoveCamera();
    } else {
        InstantMessageSystem::SendMessage("FADEOUT_ALL_UI");
        co_yield engine::Seconds(LookAt());
        BeginEffect(previous);
        co_yield engine::Seconds(m_preSwapSeconds);
    }
    // The old pieces have gone before the new one is enabled, so the two animations don't overlap.
    co_yield ScaleOthersOut(quick);
    // A variant that was already visible isn't scaled in, such as one that differs from the last
    // only in its materials. The swaps are made inside this call either way.
    if (EnableCurrentItem())
        co_yield ScaleIn(m_currentItem, quick);
    if (!quick) {
        m_items[size_t(m_currentItem)].m_whenNew.Raise();
        co_yield engine::Seconds(m_postSwapSeconds);
        GeneralHelpers::Enable(m_coverObject.Get(), false);
        InstantMessageSystem::SendMessage("FADEIN_ALL_UI");
        AnimControlMain* const dancers = AnimControlMain::Instance();
        // Dancers who stepped aside come back; those who stayed react to the new piece instead.
        if (dancers && dancers->MakesRoom())
            dancers->SceneryUpgradeMoveOnscreen();
        else if (dancers)
            dancers->AdmireScenery();
    }
    // Cleared before the message and the callback, so that listeners find the switch finished.
    const Switch done = *std::exchange(m_switch, std::nullopt);
    InstantMessageSystem::SendMessage(ScenerySwapCompleteMessage);
    done.onSuccess();
    // Catches up with a profile that was loaded during the switch.
    ShowSavedItem();
}

// Without a cover object, the effect comes from a spawner on the parent object, if there is one.
// It is given the new piece and the old one.
void UpgradableScenerySet::BeginEffect(int previous) {
    if (!m_coverObject) {
        const engine::SceneObject* const place = GetObject().GetParent();
        if (auto* const spawner = place ? place->GetComponent<EnvironmentEffectSpawner>() : nullptr)
            spawner->SpawnEffect(CurrentItem()->m_objectInScene.Get(),
                                 previous < 0 ? nullptr : m_items[size_t(previous)].m_objectInScene.Get());
        return;
    }
    m_coverObject->SetActive(false); // begins its animation anew
    m_coverObject->SetActive(true);
}

// All end together.
Routine UpgradableScenerySet::ScaleOthersOut(bool quick) {
    // Variants may share one scene object. An item with the same object as the current one must
    // not be scaled out, or the new variant would vanish with it.
    const engine::SceneObject* const current = CurrentItem()->m_objectInScene.Get();
    std::vector<int> leaving;
    float total = 0;
    for (int i = 0; i < int(m_items.size()); ++i) {
        const UpgradableSceneryItem& item = m_items[size_t(i)];
        // Variants without usable settings are skipped here and disappear at once in
        // EnableCurrentItem.
        const SceneryUpgradeAnimSettings* const settings = item.AnimSettings(quick);
        if (!item.m_objectInScene || i == m_currentItem || item.m_objectInScene.Get() == current || !settings ||
            !settings->CanScaleOut())
            continue;
        // Hidden variants count towards the total as well, though only visible ones are animated.
        total = std::max(total, settings->m_scaleOutTime);
        if (item.m_objectInScene->IsActiveSelf())
            leaving.push_back(i);
    }
    std::vector<Routine> routines;
    for (const int item : leaving)
        routines.push_back(ScaleOut(item, quick, total));
    if (!routines.empty())
        co_yield CoroutineGroup::StartAndWaitForAll(this, std::move(routines));
}

Routine UpgradableScenerySet::ScaleOut(int index, bool quick, float total) {
    const UpgradableSceneryItem& item = m_items[size_t(index)];
    // Can be dereferenced because ScaleOthersOut picks only items that have settings.
    const SceneryUpgradeAnimSettings& settings = *item.AnimSettings(quick);
    // Shorter animations start later. With a total of 0.5 seconds, a piece that takes 0.3 waits
    // 0.2 first.
    co_yield engine::Seconds(total - settings.m_scaleOutTime);
    // t runs from 0 to 1 as a share of the duration, and the last step may go past 1. The object
    // is tested in each round because it may be destroyed between frames.
    for (float t = 0; item.m_objectInScene && t < 1; co_yield engine::EndOfFrame()) {
        t += engine::Clock::GetDeltaTime() / settings.m_scaleOutTime;
        item.m_objectInScene->GetTransform().SetLocalScale(
            Scaled(item.m_baseScale, settings.m_scaleOutXZ, settings.m_scaleOutY, t));
    }
    if (!item.m_objectInScene)
        co_return;
    // Hidden before its scale is restored, so it doesn't flash up at full size. It needs the full
    // scale for the next time it is shown.
    item.m_objectInScene->SetActive(false);
    item.m_objectInScene->GetTransform().SetLocalScale(item.m_baseScale);
}

// Without settings for scaling in, the piece simply stays at the full size at which it was
// enabled.
Routine UpgradableScenerySet::ScaleIn(int index, bool quick) {
    const UpgradableSceneryItem& item = m_items[size_t(index)];
    const SceneryUpgradeAnimSettings* const settings = item.AnimSettings(quick);
    if (!settings || !settings->CanScaleIn())
        co_return;
    for (float t = 0; item.m_objectInScene && t < 1; co_yield engine::EndOfFrame()) {
        t += engine::Clock::GetDeltaTime() / settings->m_scaleInTime;
        item.m_objectInScene->GetTransform().SetLocalScale(
            Scaled(item.m_baseScale, settings->m_scaleInXZ, settings->m_scaleInY, t));
    }
    // Sets the exact scale, whatever value the curves gave at the last step.
    if (item.m_objectInScene)
        item.m_objectInScene->GetTransform().SetLocalScale(item.m_baseScale);
}

// True when the current variant was hidden before.
bool UpgradableScenerySet::EnableCurrentItem() {
    const UpgradableSceneryItem* const current = CurrentItem();
    if (!current)
        return false;
    // Compares objects, not items, so that an object shared with the current variant stays
    // visible. If the current variant has no object, those of all the others are hidden.
    for (const UpgradableSceneryItem& item : m_items)
        if (item.m_objectInScene && item.m_objectInScene != current->m_objectInScene)
            item.m_objectInScene->SetActive(false);
    for (const UpgradableSceneryItem::MaterialSwap& swap : current->m_materialSwaps) {
        // The shorter list decides: with three materials on the object and two replacements, the
        // third material stays. A missing object gives 0.
        const size_t count =
            swap.m_object ? std::min(swap.m_object->GetMaterials().size(), swap.m_replacementMaterials.size()) : 0;
        for (size_t i = 0; i < count; ++i)
            swap.m_object->SetMaterial(i, swap.m_replacementMaterials[i]);
    }
    // The swaps above are already done at this point, so false doesn't mean that nothing changed.
    if (!current->m_objectInScene || current->m_objectInScene->IsActiveSelf())
        return false;
    current->m_objectInScene->SetActive(true);
    return true;
}

} // namespace game
