/*
 * Takes the player from a wish to sync, through a notice, to the outcome of the sync.
 * CloudSyncComplete files each outcome it accepts: one with saves goes into the static
 * ms_otherSave, which outlives the menu, and another into m_result. EachFrame picks them up, and
 * also watches for the account and for a wait that lasts too long. m_awaited says what is being
 * waited for and decides which of these steps may happen. When the player has chosen a save,
 * Choose runs the change and reports a failure.
 */
#include "menu/CloudSyncApplier.h"

#include "backend/BackendServices.h"
#include "backend/BrixoOstrelCloudSave.h"
#include "backend/NetUtil.h"
#include "engine/core/Clock.h"
#include "engine/data/Template.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeController.h"
#include "framework/InstantMessageSystem.h"
#include "menu/CloudSyncApplierPopup.h"
#include "player/DiaryServices.h"
#include "player/PlayerManager.h"
#include "services/SceneController.h"
#include "services/friends/FacebookManager.h"
#include "ui/SimplePopupCreator.h"
#include "ui/TutorialServices.h"

namespace game {

using engine::Bind;
using engine::Routine;

namespace {

// Whether another save may take the place of this one: nothing has begun that would end in the other.
// Who waits for it may have signed in on some popup.
bool MayChangeSave(bool isAwaited) {
    const WardrobeController* const wardrobe = WardrobeController::Instance();
    // A pending wardrobe purchase blocks the change even when the player is waiting for it; of
    // these conditions, just the covered scene is waived for her.
    if (wardrobe && wardrobe->CheckIfItemsPendingPurchase()) // what she tries on would be gone
        return false;
    return DiaryServices::Get().MayProfileChange() && !TutorialServices::Get().IsRunning() &&
           (isAwaited || !PopupManager::IsSceneCovered());
}

} // namespace

void CloudSyncApplier::Describe(engine::Describer<CloudSyncApplier>& type) {
    type.Base<engine::Component>()
        .Field<&CloudSyncApplier::m_popupTemplate>("m_popupTemplate")
        .Field<&CloudSyncApplier::m_maxWaitTime>("m_maxWaitTime")
        .Action("StartCloudSync", &CloudSyncApplier::StartCloudSync);
}

void CloudSyncApplier::WhenCreated() {
    // An instance that fails to register must not listen, or it would answer a login as well.
    if (!RegisterInstance())
        return;
    InstantMessageSystem::AddListener(FacebookManager::LOGIN_TO_FACEBOOK, Bind<&CloudSyncApplier::OnLoginFacebook>(this));
    InstantMessageSystem::AddListener(FacebookManager::LOGIN_FAILED, Bind<&CloudSyncApplier::OnLoginFailed>(this));
}

void CloudSyncApplier::WhenStarted() {
    // The flag is cleared whether or not the popup shows, so a failed start is reported once at
    // most. If a save has arrived after all, there is nothing to retry.
    if (std::exchange(ms_hasBootFailed, false) && !ms_otherSave)
        ShowRetryPopup(true);
}

// Its notices belong to the interface, which stays.
void CloudSyncApplier::WhenDestroyed() {
    EndWaiting();
}

void CloudSyncApplier::EachFrame() {
    // While a chosen save is being applied, or the backend is still loading or saving, another
    // save has to wait, so that two changes do not overlap.
    const bool isOtherSaveReady =
        ms_otherSave && m_awaited != Awaited::ChosenSave && !BrixoOstrelManager::Instance()->IsCloudLoadingOrSaving();
    // This is read before EndWaiting closes the notice, because IsAwaited could no longer tell
    // afterwards, and MayChangeSave needs the answer.
    const bool isAwaited = (m_result || isOtherSaveReady) && m_awaited != Awaited::ChosenSave && IsAwaited();
    if (isAwaited)
        EndWaiting();
    // Outcomes are looked at before the time limit, so one that arrives at the last moment still
    // counts. The exchange empties the slot first, which keeps an outcome from being shown again
    // in the next frame.
    if (m_result)
        ShowRelevantPopupForCloudSyncResult(std::exchange(m_result, nullptr));
    else if (isOtherSaveReady && MayChangeSave(isAwaited))
        ShowRelevantPopupForCloudSyncResult(std::exchange(ms_otherSave, nullptr));
    else if (m_awaited == Awaited::Account && BackendServices::Get().GetSocialAccount())
        RunCloudSync();
    else if (IsInVain())
        ShowRetryPopup(m_awaited == Awaited::ChosenSave);
}

bool CloudSyncApplier::IsInVain() const {
    switch (m_awaited) {
    case Awaited::Account:
        // With a wait begun at 20 seconds and the default of 5, the account is given up after 25.
        // The other waits go by m_patience instead, and a lost network ends the wait for a sync at
        // once.
        return engine::Clock::GetRealTime() > m_waitStart + m_maxWaitTime;
    case Awaited::Sync:
        return m_patience.IsOver() || !NetUtil::IsConnectedToNetwork();
    case Awaited::ChosenSave:
        return m_patience.IsOver();
    case Awaited::Nothing:
        break;
    }
    return false;
}

bool CloudSyncApplier::OnLoginFacebook() {
    StartCloudSync();
    return true;
}

bool CloudSyncApplier::OnLoginFailed() {
    SimplePopupCreator popup;
    popup.SetupPopupForType("<CLOUD_SYNC_FAILED_TITLE>", "<CLOUD_SYNC_FAILED_TEXT>", {}, SimplePopupCreator::PopupType::JustText);
    // This button repeats the login itself, whereas the one in ShowRetryPopup starts the sync
    // again.
    popup.AddButtons({{"<TRY_AGAIN>", true, Bind<&FacebookManager::LoginFacebook>(FacebookManager::Instance())}});
    popup.CreatePopup();
    return true;
}

void CloudSyncApplier::StartCloudSync() {
    // The notice comes first because it sets m_waitStart, and CloudSyncComplete turns away a sync
    // that started earlier. If the account is not known yet, EachFrame calls RunCloudSync as soon
    // as it is.
    BeginWaiting(Awaited::Account, "<CLOUD_SYNC_TITLE>", "<CLOUD_SYNC_TEXT>");
    if (BackendServices::Get().GetSocialAccount())
        RunCloudSync();
}

void CloudSyncApplier::RunCloudSync() {
    m_awaited = Awaited::Sync;
    // Old outcomes are dropped before the sync starts; doing it afterwards could throw away one
    // that came during the call.
    m_result = ms_otherSave = nullptr;
    PlayerManager::SavePlayerProfile();
    PlayerManager::Instance()->CloudSync(true);
}

// Nobody sends the notice away: it goes when the game is ready, or has taken too long.
void CloudSyncApplier::BeginWaiting(Awaited awaited, const char* title, const char* text) {
    // This resets m_awaited to Nothing, so it must run before the new value is set.
    EndWaiting();
    m_awaited = awaited;
    m_patience = {};
    m_waitStart = engine::Clock::GetRealTime();
    SimplePopupCreator popup;
    popup.SetupPopupForType(title, text, {}, SimplePopupCreator::PopupType::JustText);
    popup.TapOutsideCloses = false;
    popup.HasCloseButton = false;
    m_createdPopup = popup.CreatePopup();
}

bool CloudSyncApplier::IsAwaited() const {
    // The reference is not cleared on closing, so the popup must also still be registered.
    return m_createdPopup && m_createdPopup->IsRegistered();
}

void CloudSyncApplier::EndWaiting() {
    m_awaited = Awaited::Nothing;
    if (m_createdPopup)
        m_createdPopup->Close();
}

bool CloudSyncApplier::CloudSyncComplete(std::shared_ptr<CloudSyncOutcome> result) {
    CloudSyncApplier* const menu = Instance();
    // A failure is of interest just while a sync is awaited, whereas a save that went through is
    // accepted even without an open notice. With a wait begun at 40 seconds, an outcome without
    // saves from a sync started at 38 returns false, and one from 41 can be taken.
    const bool hasFailed = result->m_result == ECloudSyncResult::Failed;
    if (result->m_loadedProfile || !result->m_otherProfiles.empty())
        KeepForMenu(std::move(result));
    else if (menu && result->m_startTime >= menu->m_waitStart && // else it was under way before the player asked
             (hasFailed ? menu->m_awaited == Awaited::Sync
                        : menu->IsAwaited() || result->m_result == ECloudSyncResult::Success_Saved))
        menu->m_result = std::move(result);
    else
        return false;
    return true;
}

void CloudSyncApplier::ShowRelevantPopupForCloudSyncResult(const std::shared_ptr<CloudSyncOutcome>& result) {
    if (result->m_result == ECloudSyncResult::Failed)
        return ShowRetryPopup(false);
    const bool isLoaded = result->m_result == ECloudSyncResult::Success_Loaded;
    InstantMessageSystem::SendMessage(isLoaded ? PlayerManager::BETTER_PROFILE_LOADED : PlayerManager::PROFILE_SAVED);
    if (isLoaded)
        ShowPlayerProfileFoundPopup(result);
}

void CloudSyncApplier::ShowRetryPopup(bool isSaveMissing) {
    // Setting m_awaited to Nothing stops IsInVain from opening this popup again every frame. The
    // new popup goes into m_createdPopup, so a success that comes late still counts as awaited and
    // closes it.
    EndWaiting();
    SimplePopupCreator popup;
    popup.SetupPopupForType(isSaveMissing ? "<CLOUD_LOAD_FAILED_TITLE>" : "<CLOUD_SYNC_FAILED_TITLE>",
                            isSaveMissing ? "<CLOUD_LOAD_FAILED_TEXT>" : "<CLOUD_SYNC_FAILED_TEXT>", {},
                            SimplePopupCreator::PopupType::JustText);
    popup.AddButtons({{"<TRY_AGAIN>", true, Bind<&CloudSyncApplier::StartCloudSync>(this)}});
    m_createdPopup = popup.CreatePopup();
}

void CloudSyncApplier::ShowPlayerProfileFoundPopup(const std::shared_ptr<CloudSyncOutcome>& result) {
    PopupManager* const popups = PopupManager::Instance();
    const engine::Asset<engine::Template> model(m_popupTemplate);
    // Without other profiles there is no question to ask, and without the popup manager or the
    // template there is no way to ask it. Either way the change goes ahead with an empty id.
    if (result->m_otherProfiles.empty() || !popups || !model) {
        ChangeSave(result, "");
        return;
    }
    auto& popup = model->InstantiateAs<CloudSyncApplierPopup>(popups->GetPopupsContainer());
    popup.SetPriority(popups->GetHighestPriority() + 10);
    popup.Setup(result);
    popup.GetObject().SetActive(true);
    StartRoutine(SetupImages(&popup));
}

// On its own: the menu goes away.
engine::RoutineHandle CloudSyncApplier::ChangeSave(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse) {
    BrixoOstrelManager& backend = *BrixoOstrelManager::Instance();
    return backend.StartRoutine(backend.ApplyCloudSync(std::move(result), std::move(profileToUse)));
}

void CloudSyncApplier::Choose(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse) {
    ms_otherSave = nullptr; // what came meanwhile asks the same
    BeginWaiting(Awaited::ChosenSave, "<CLOUD_SYNC_APPLY_CHANGES_TITLE>", "<CLOUD_SYNC_APPLY_CHANGES_TEXT>");
    StartRoutine(ApplyChangesToGame(std::move(result), std::move(profileToUse)));
}

Routine CloudSyncApplier::ApplyChangesToGame(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse) {
    co_yield engine::Seconds(1); // the notice can be read
    // The outcome is shared and not moved, because its m_result is read once the change is over.
    co_yield ChangeSave(result, std::move(profileToUse));
    // The wait may have run out meanwhile, or the player may have begun a new sync. The popup on
    // show then belongs to that, and this routine must leave it alone.
    if (m_awaited != Awaited::ChosenSave)
        co_return;
    if (result->m_result == ECloudSyncResult::Failed)
        ShowRetryPopup(true);
    else
        EndWaiting();
}

// Each save shows its heroine as she is dressed in it.
Routine CloudSyncApplier::SetupImages(engine::Ref<CloudSyncApplierPopup> popup) {
    while (SceneController::IsLoading())
        co_yield engine::NextFrame();
    // The pictures are taken one after the other because they share a single heroine, who changes
    // costume in between. The popup is checked on each round, as a choice may close it.
    for (size_t i = 0; popup && i < popup->GetOptions().size(); ++i)
        co_yield CloudSyncApplierPopupOption::CaptureImage(popup->GetOptions()[i]);
    // She gets the player's own costume back even if the popup closed halfway through.
    if (CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale())
        heroine->SetRendererCostume(heroine->GetPlayerCostume(), false);
}

} // namespace game
