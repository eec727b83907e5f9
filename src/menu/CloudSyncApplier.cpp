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
#include "services/AdvertManager.h"
#include "services/SceneController.h"
#include "services/friends/FacebookManager.h"
#include "ui/BoxOpener.h"
#include "ui/SimplePopupCreator.h"
#include "ui/TutorialServices.h"

namespace game {

using engine::Bind;
using engine::Routine;

namespace {

// Nobody sends it away: it goes when the game is ready.
SimplePopup* ShowNotice(const char* title, const char* text) {
    SimplePopupCreator popup;
    popup.SetupPopupForType(title, text, {}, SimplePopupCreator::PopupType::JustText);
    popup.TapOutsideCloses = false;
    popup.HasCloseButton = false;
    return popup.CreatePopup();
}

// Whether another save may take the place of this one: nothing has begun that would end in the other.
bool MayChangeSave(bool hasJustLoggedIn) {
    const WardrobeController* const wardrobe = WardrobeController::Instance();
    if (wardrobe && wardrobe->CheckIfItemsPendingPurchase()) // what she tries on would be gone
        return false;
    return DiaryServices::Get().MayProfileChange() && !SceneController::IsLoading() && !TutorialServices::Get().IsRunning() &&
           !PopupManager::IsShowingSpinner() && (hasJustLoggedIn || !PopupManager::IsAnyOpen()) && !BoxOpener::IsAnyActive() &&
           !AdvertManager::IsShowingAdvert();
}

} // namespace

void CloudSyncApplier::Describe(engine::Describer<CloudSyncApplier>& type) {
    type.Base<engine::Component>()
        .Field<&CloudSyncApplier::m_popupTemplate>("m_popupTemplate")
        .Field<&CloudSyncApplier::m_maxWaitTime>("m_maxWaitTime")
        .Action("StartCloudSync", &CloudSyncApplier::StartCloudSync);
}

void CloudSyncApplier::WhenCreated() {
    if (!RegisterInstance())
        return;
    InstantMessageSystem::AddListener(LOGIN_FROM_FACEBOOK, Bind<&CloudSyncApplier::OnLoginFacebook>(this));
    InstantMessageSystem::AddListener(FacebookManager::LOGIN_FAILED, Bind<&CloudSyncApplier::OnLoginFailed>(this));
}

void CloudSyncApplier::WhenStarted() {
    if (std::exchange(ms_hasBootFailed, false) && !ms_otherSave)
        ShowRetryPopup("<CLOUD_LOAD_FAILED_TITLE>", "<CLOUD_LOAD_FAILED_TEXT>");
}

// Its notices belong to the interface, which stays.
void CloudSyncApplier::WhenDestroyed() {
    EndWaiting();
}

void CloudSyncApplier::EachFrame() {
    const bool isAwaited = m_waitingForCloudSync && (m_result || ms_otherSave);
    if (isAwaited)
        EndWaiting();
    if (m_result) {
        ShowRelevantPopupForCloudSyncResult(std::exchange(m_result, nullptr));
    } else if (ms_otherSave && MayChangeSave(isAwaited)) {
        ShowRelevantPopupForCloudSyncResult(std::exchange(ms_otherSave, nullptr));
    } else if (m_waitingForCloudSync) {
        if (!NetUtil::IsConnectedToNetwork())
            ShowRetryPopup();
    } else if (m_waitForFacebookId) {
        m_currentWaitTime += engine::Clock::GetUnscaledDeltaTime();
        if (BackendServices::Get().GetSocialAccount())
            RunCloudSync();
        else if (m_currentWaitTime > m_maxWaitTime)
            ShowRetryPopup();
    }
}

bool CloudSyncApplier::OnLoginFacebook() {
    StartCloudSync();
    return true;
}

bool CloudSyncApplier::OnLoginFailed() {
    SimplePopupCreator popup;
    popup.SetupPopupForType("<CLOUD_SYNC_FAILED_TITLE>", "<CLOUD_SYNC_FAILED_TEXT>", {}, SimplePopupCreator::PopupType::JustText);
    popup.AddButtons({{"<TRY_AGAIN>", true, Bind<&FacebookManager::LoginFacebook>(FacebookManager::Instance())}});
    popup.CreatePopup();
    return true;
}

void CloudSyncApplier::StartCloudSync() {
    EndWaiting();
    m_createdPopup = ShowNotice("<CLOUD_SYNC_TITLE>", "<CLOUD_SYNC_TEXT>");
    m_waitForFacebookId = true;
    m_currentWaitTime = 0;
    if (BackendServices::Get().GetSocialAccount())
        RunCloudSync();
}

void CloudSyncApplier::RunCloudSync() {
    m_waitForFacebookId = false;
    m_waitingForCloudSync = true;
    m_result = ms_otherSave = nullptr;
    PlayerManager::SavePlayerProfile();
    PlayerManager::Instance()->CloudSync(true);
}

void CloudSyncApplier::EndWaiting() {
    m_waitForFacebookId = m_waitingForCloudSync = false;
    if (m_createdPopup)
        m_createdPopup->Close();
}

bool CloudSyncApplier::CloudSyncComplete(std::shared_ptr<CloudSyncOutcome> result) {
    CloudSyncApplier* const menu = Instance();
    if (result->m_loadedProfile || !result->m_otherProfiles.empty())
        KeepForMenu(std::move(result));
    else if (menu && (menu->m_waitingForCloudSync || result->m_result == ECloudSyncResult::Success_Saved))
        menu->m_result = std::move(result);
    else
        return false;
    return true;
}

void CloudSyncApplier::ShowRelevantPopupForCloudSyncResult(const std::shared_ptr<CloudSyncOutcome>& result) {
    if (result->m_result == ECloudSyncResult::Success_Loaded) {
        InstantMessageSystem::SendMessage(PlayerManager::BETTER_PROFILE_LOADED);
        ShowPlayerProfileFoundPopup(result);
        return;
    }
    if (result->m_result == ECloudSyncResult::Success_Saved)
        InstantMessageSystem::SendMessage(PlayerManager::PROFILE_SAVED);
    else
        ShowRetryPopup();
    StartRoutine(BrixoOstrelManager::Instance()->ApplyCloudSync(result, ""));
}

void CloudSyncApplier::ShowRetryPopup(const char* title, const char* text) {
    EndWaiting();
    SimplePopupCreator popup;
    popup.SetupPopupForType(title, text, {}, SimplePopupCreator::PopupType::JustText);
    popup.AddButtons({{"<TRY_AGAIN>", true, Bind<&CloudSyncApplier::StartCloudSync>(this)}});
    m_createdPopup = popup.CreatePopup();
}

void CloudSyncApplier::ShowPlayerProfileFoundPopup(const std::shared_ptr<CloudSyncOutcome>& result) {
    PopupManager* const popups = PopupManager::Instance();
    const engine::Asset<engine::Template> model(m_popupTemplate);
    if (result->m_otherProfiles.empty() || !popups || !model) {
        Choose(result, "");
        return;
    }
    auto& popup = model->InstantiateAs<CloudSyncApplierPopup>(popups->GetPopupsContainer());
    popup.SetPriority(popups->GetHighestPriority() + 10);
    popup.Setup(result);
    popup.GetObject().SetActive(true);
    m_takingPictures = StartRoutine(SetupImages(&popup));
}

void CloudSyncApplier::Choose(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse) {
    StartRoutine(ApplyChangesToGame(std::move(result), std::move(profileToUse)));
}

Routine CloudSyncApplier::ChangeSave(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse) {
    constexpr double kLongestWait = 20;
    const double start = engine::Clock::GetRealTime();
    while (m_takingPictures.IsRunning() && engine::Clock::GetRealTime() < start + kLongestWait)
        co_yield engine::NextFrame();
    co_yield BrixoOstrelManager::Instance()->ApplyCloudSync(std::move(result), std::move(profileToUse));
}

Routine CloudSyncApplier::ApplyChangesToGame(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse) {
    const engine::RoutineHandle change = StartRoutine(ChangeSave(result, std::move(profileToUse)));
    if (!SceneController::IsLoading()) // it takes longer than a moment
        m_createdPopup = ShowNotice("<CLOUD_SYNC_APPLY_CHANGES_TITLE>", "<CLOUD_SYNC_APPLY_CHANGES_TEXT>");
    co_yield change;
    co_yield engine::Seconds(1);
    EndWaiting();
    if (result->m_result == ECloudSyncResult::Failed) // the save that the player has chosen did not come
        ShowRetryPopup("<CLOUD_LOAD_FAILED_TITLE>", "<CLOUD_LOAD_FAILED_TEXT>");
}

// Each save shows its heroine as she is dressed in it.
Routine CloudSyncApplier::SetupImages(engine::Ref<CloudSyncApplierPopup> popup) {
    while (SceneController::IsLoading())
        co_yield engine::NextFrame();
    for (size_t i = 0; popup && i < popup->GetOptions().size(); ++i)
        co_yield CloudSyncApplierPopupOption::CaptureImage(popup->GetOptions()[i]);
    if (CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale())
        heroine->SetRendererCostume(heroine->GetPlayerCostume(), false);
}

} // namespace game
