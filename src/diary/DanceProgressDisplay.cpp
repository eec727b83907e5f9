/*
 * Fills the progress screen with a row for each dance and plays the unlocking of new steps.
 * UpdateDanceProgress starts a routine that waits for the data, splits the profile's list of new
 * steps and lets the rows take their own out of it. The rows lock these steps and remember their
 * animators. AnimateUnlock then releases them and empties the list in the profile, so that an
 * unlocking is shown once. It runs at the end of the routine when the menu is at this screen, or
 * as an action called from outside.
 */
#include "diary/DanceProgressDisplay.h"

#include "diary/DiaryDanceStepDisplay.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/ScrollView.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CatalogueManager.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "framework/MakeTerm.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "ui/I2Tags.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

engine::Asset<engine::Sprite> GetThumbnail(std::string_view name) {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    return catalogue ? catalogue->GetCatalogueManager().m_thumbnailManager.GetThumbnail(name) : engine::Asset<engine::Sprite>();
}

engine::SceneObject* GetSlot(const engine::Ref<engine::Image>& picture) {
    return picture ? picture->GetObject().GetParent() : nullptr;
}

} // namespace

void DanceUnlocksDisplay::Describe(engine::Describer<DanceUnlocksDisplay>& type) {
    type.Base<Component>()
        .Field<&DanceUnlocksDisplay::m_danceStepImages>("m_danceStepImages")
        .Field<&DanceUnlocksDisplay::m_danceStepAnimators>("m_danceStepAnimators")
        .Field<&DanceUnlocksDisplay::m_danceLogoImage>("m_danceLogoImage")
        .Field<&DanceUnlocksDisplay::m_reachHigherLevelContainer>("m_reachHigherLevelContainer")
        .Field<&DanceUnlocksDisplay::m_reachHigherLevelText>("m_reachHigherLevelText");
}

void DanceUnlocksDisplay::Setup(const DanceDefinition& dance, std::vector<std::string>& newSteps) {
    if (m_danceLogoImage)
        m_danceLogoImage->SetSprite(GetThumbnail(dance.icon));
    // Rows are set up again at each update. Steps that still wait are in the profile's list as
    // well, so ShowSteps collects them anew and none is held twice.
    m_animatorsToPreviewUnlock.clear();
    const DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    const int firstLevel = unlocks ? unlocks->FirstLevelForDance(dance.danceType) : -1;
    // Compares with the level that comes next: for a dance from level 5, 3 levels won give 4 < 5
    // and the row names the level, while 4 won give 5 < 5 and it shows the steps. Without unlock
    // data the -1 is below any next level, so the steps are shown.
    const bool isLater = progress && progress->CompletedLevels() + 1 < firstLevel;
    GeneralHelpers::Enable(m_reachHigherLevelContainer.Get(), isLater);
    if (isLater)
        ShowFirstLevel(dance.danceType, firstLevel);
    else
        ShowSteps(dance.danceType, newSteps);
}

void DanceUnlocksDisplay::ShowFirstLevel(DanceType dance, int level) {
    // The row may have shown steps before, as when another dance stood at its index, so its slots
    // have to be cleared.
    for (const auto& picture : m_danceStepImages)
        GeneralHelpers::Enable(GetSlot(picture), false);
    if (!m_reachHigherLevelText)
        return;
    I2Tags& tags = I2Tags::Of(*m_reachHigherLevelText);
    tags.SetVariable("LEVEL", int64_t(level));
    tags.SetVariable("DANCE_TYPE", MakeTerm("DANCE_", GetEnumName(dance)));
    m_reachHigherLevelText->SetText("<DIARY_UNLOCK_DANCE>");
}

void DanceUnlocksDisplay::ShowSteps(DanceType dance, std::vector<std::string>& newSteps) {
    const std::vector<const DanceStepDefinition*> steps = DanceStepManager::Instance().GetSteps(dance);
    for (size_t i = 0; i < m_danceStepImages.size(); ++i) {
        // Switches the whole slot, not just the picture in it: with 3 steps and 5 pictures, the
        // slots at 3 and 4 disappear.
        GeneralHelpers::Enable(GetSlot(m_danceStepImages[i]), i < steps.size());
        if (i >= steps.size() || !m_danceStepImages[i])
            continue;
        auto* const display = GetSlot(m_danceStepImages[i])->GetComponent<DiaryDanceStepDisplay>();
        const bool isLearnt = display && display->Setup(*steps[i]);
        const engine::Ref<engine::Animator> animator =
            i < m_danceStepAnimators.size() ? m_danceStepAnimators[i] : engine::Ref<engine::Animator>();
        // Removes every entry with this id, so a step that was noted twice still unlocks once.
        const bool isNew = std::erase(newSteps, steps[i]->id) > 0;
        // A learnt step that isn't new keeps its look. One that isn't learnt is locked and stays
        // so. A new one is locked too, though the player has it already, so that the unlocking has
        // a state to start from.
        if (!animator || (!isNew && isLearnt))
            continue;
        animator->SetTrigger(LOCKED_TRIGGER);
        if (isNew)
            m_animatorsToPreviewUnlock.push_back(animator);
    }
}

bool DanceUnlocksDisplay::PlayUnlockAnimation() {
    AudioHandler::PlayOnceThisFrame("ui_BRX_diary_danceStep_unlock");
    for (const auto& animator : m_animatorsToPreviewUnlock)
        if (animator)
            animator->SetTrigger(UNLOCK_TRIGGER);
    // Empties the list while asking whether it held anything, so a second call finds nothing to
    // unlock and returns false.
    return !std::exchange(m_animatorsToPreviewUnlock, {}).empty();
}

void DanceProgressDisplay::Describe(engine::Describer<DanceProgressDisplay>& type) {
    type.Base<Component>()
        .Field<&DanceProgressDisplay::m_danceRow>("m_danceRow")
        .Field<&DanceProgressDisplay::m_danceContainer>("m_danceContainer")
        .Field<&DanceProgressDisplay::m_scrollRect>("m_scrollRect")
        .Action("AnimateUnlock", &DanceProgressDisplay::AnimateUnlock);
}

void DanceProgressDisplay::WhenEnabled() {
    InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, Bind<&DanceProgressDisplay::OnInventoryChanged>(this));
    UpdateDanceProgress();
}
void DanceProgressDisplay::WhenDisabled() {
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, Bind<&DanceProgressDisplay::OnInventoryChanged>(this));
}

bool DanceProgressDisplay::OnInventoryChanged() {
    UpdateDanceProgress();
    return false;
}

void DanceProgressDisplay::UpdateDanceProgress() {
    // An earlier ShowDances may still be waiting for data or for the menu. Without the stop, two
    // of them would fill the same rows and each could start the unlocking.
    StopAllRoutines();
    StartRoutine(ShowDances());
}

engine::Routine DanceProgressDisplay::ShowDances() {
    const auto isReady = [] {
        const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
        return DanceStepManager::Instance().Definitions && progress && progress->Initialised() && PlayerManager::CurrentProfile();
    };
    // The screen may be enabled before its data is there. What is waited for here is used without
    // further checks below, up to the next yield.
    while (!isReady())
        co_yield engine::NextFrame();
    std::vector<std::string> newSteps;
    for (const std::string_view step : Split(PlayerManager::CurrentProfile()->DanceUnlockNotification, ';'))
        if (!step.empty())
            newSteps.emplace_back(step);
    // Only raised here and lowered by AnimateUnlock, so an update that comes before the unlocking
    // was played doesn't lose it.
    m_hasUnlockedDance = m_hasUnlockedDance || !newSteps.empty();
    const std::vector<DanceDefinition>& dances = DanceStepManager::Instance().Definitions->danceDefinitions;
    for (size_t i = 0; i < dances.size(); ++i) {
        DanceUnlocksDisplay& row = GetRow(i);
        row.GetObject().SetActive(true); // before its animators are told anything
        row.Setup(dances[i], newSteps);
    }
    // Rows left over from a longer list are kept for later and hidden. They are at the end, which
    // is why AnimateUnlock may stop at the first inactive row.
    for (size_t i = dances.size(); i < m_instantiatedObjects.size(); ++i)
        m_instantiatedObjects[i]->GetObject().SetActive(false);
    co_yield engine::NextFrame(); // the rows get their places
    const engine::Ref<MenuController> menu = MenuController::Instance();
    while (menu && menu->IsLerping())
        co_yield engine::NextFrame();
    // On another screen the flag and the profile's list stay as they are, and the unlocking waits
    // for a later call.
    if (menu && menu->GetCurrentScreen() == int(MenuScreenType::Progress))
        AnimateUnlock();
}

// The index may be at most the number of rows. ShowDances counts up from 0, so a missing row is
// always the next one and is appended; the others are reused.
DanceUnlocksDisplay& DanceProgressDisplay::GetRow(size_t index) {
    if (index == m_instantiatedObjects.size())
        m_instantiatedObjects.push_back(&m_danceRow->InstantiateAs<DanceUnlocksDisplay>(m_danceContainer.Get()));
    return *m_instantiatedObjects[index];
}

void DanceProgressDisplay::AnimateUnlock() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // The order counts: while this display is inactive the flag isn't touched, and the unlocking
    // can still be played later.
    if (!IsActiveAndEnabled() || !std::exchange(m_hasUnlockedDance, false) || !profile)
        return;
    // Saved before the animations start, so leaving the screen in the middle doesn't bring them
    // back. With nothing to clear, no save is made.
    if (!profile->DanceUnlockNotification.empty()) {
        profile->DanceUnlockNotification.clear();
        PlayerManager::SavePlayerProfile();
    }
    DanceUnlocksDisplay* last = nullptr;
    for (const auto& row : m_instantiatedObjects) {
        if (!row || !row->GetObject().IsActiveInHierarchy())
            break;
        // PlayUnlockAnimation stands first so that it runs for each row. The last row with an
        // unlocking wins, or the first row if there was none: with unlockings in rows 1 and 3,
        // last goes from 0 to 1 to 3 and the view centres on 3.
        if (row->PlayUnlockAnimation() || !last)
            last = row.Get();
    }
    if (last && m_scrollRect)
        m_scrollRect->CentreOn(last->GetRect());
}

} // namespace game
