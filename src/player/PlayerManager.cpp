/*
 * Owns the profile in play and moves it between device, cloud and game. WhenStarted loads it, and
 * until that ends there is none. Each profile, loaded, new or from the cloud, comes into play
 * through UsePlayerProfile, which upgrades it and tells the listeners. Requests to save or sync
 * mostly just set flags; EachLateFrame acts on them when nothing of the kind is running. Pausing
 * and quitting don't wait for a frame but save at once.
 */
#include "player/PlayerManager.h"

#include "engine/core/Log.h"
#include "engine/data/BuildFacts.h"
#include "framework/InstantMessageSystem.h"
#include "framework/SemVer.h"
#include "framework/TimeUtil.h"
#include "player/DiaryServices.h"
#include "player/PlayerProfile.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

using engine::Clock;

namespace {

constexpr double kLongestSyncWait = 30; // between automatic ones, in seconds

// Whether the backend knows the player.
bool IsRegistered(const PlayerProfile& profile) {
    return !profile.OstrelID.empty() && !profile.OstrelPublicKey.empty();
}

} // namespace

void PlayerManager::Describe(engine::Describer<PlayerManager>& type) {
    type.Base<engine::Component>();
}

void PlayerManager::WhenCreated() {
    engine::Application::OnPause().Add(engine::Bind<&PlayerManager::SaveBeforePause>(this));
    engine::Application::OnQuit().Add(engine::Bind<&PlayerManager::SaveNow>(this));
}

void PlayerManager::WhenStarted() {
    StartRoutine(LoadPlayerProfile());
}

engine::Routine PlayerManager::LoadPlayerProfile() {
    const std::shared_ptr<const LoadJob> load = m_dataSaver.LoadPlayerProfile();
    co_yield engine::Wait(load);
    std::shared_ptr<PlayerProfile> profile = load->GetProfile();
    if (load->HasLostProgress())
        m_progressNotice = ProgressNotice::OlderState;
    if (profile && !CloudBackend::Get().ValidateProfile(*profile)) {
        m_dataSaver.SetFileAside("it belongs to another backend");
        profile = nullptr;
    }
    // Without the public key the player counts as unregistered, so UpdateCloudSync contacts the
    // backend even without news. The OstrelID is kept.
    if (profile && !profile->OstrelPublicKey.empty() && profile->OstrelPrivateKey.Get().empty()) {
        engine::LogWarning("The player's private key is lost or of another device: the backend has to give a new one");
        profile->OstrelPublicKey.clear();
    }
    if (!profile) {
        profile = std::make_shared<PlayerProfile>();
        // With the current version in place, UpgradeProfile finds nothing to upgrade in a new
        // profile.
        profile->AppVersion = profile->LastAppVersion = engine::BuildFacts::GetVersion();
    }
    UsePlayerProfile(std::move(profile));
}

void PlayerManager::UsePlayerProfile(std::shared_ptr<PlayerProfile> profile) {
    std::swap(m_playerProfile, profile); // who keeps something of the old one may use it until told of the new one
    // Promises were made for the old profile and must not be booked on the new one. The upgrade
    // comes before the callbacks, so listeners see only the upgraded state.
    m_promises.clear();
    UpgradeProfile();
    m_callbacksForLoad.Raise();
    m_playerProfile->Inventory.UpdateCrashMetadata();
    InstantMessageSystem::SendMessage(Inventory::INVENTORY_CHANGED);
    InstantMessageSystem::SendMessage(SavedLevelScores::SAVED_SCORE_UPDATED);
}

// The callback stays registered and runs again at each change of profile. If one is already there
// it also runs now, so it doesn't matter who starts first.
void PlayerManager::AddOnLoadCallback(const engine::Delegate<>& callback) {
    m_callbacksForLoad.Add(callback);
    if (m_playerProfile)
        callback();
}

void PlayerManager::UpgradeProfile() {
    PlayerProfile& profile = *m_playerProfile;
    // Comes before the version check because diamonds are converted at each load, not only after
    // an update.
    ConvertDiamonds();
    if (profile.AppVersion == engine::BuildFacts::GetVersion())
        return;
    Transaction upgrade(TransactionType::AppUpgrade, TransactionEnvironment::Unknown);
    // As versions, 1.10.0 is later than 1.9.1, which a comparison of texts would get wrong. The
    // stars are taken away through the transaction, while the scores are simply replaced.
    if (SemVer::ParseOrZero(profile.AppVersion) < SemVer{1, 9, 1}) {
        profile.DiarySettings = {};
        profile.DiaryAnalyticsCampaignStep = 0;
        DiaryServices::Get().StartOver();
        profile.PlayerSavedChoices = {};
        if (const int32_t stars = profile.GetStars(); stars > 0)
            upgrade.items.emplace_back(PlayerProfile::ms_StarsID, 0, stars);
        profile.LevelScores.SetScores({});
    }
    profile.Inventory.ApplyTransaction(upgrade);
    profile.AppVersion = engine::BuildFacts::GetVersion();
    SavePlayerProfile();
}

// Diamonds don't outlast a run: those of the last one become coins.
void PlayerManager::ConvertDiamonds() {
    // A count of 5 diamonds is taken away and 40 coins are given in the same transaction, so
    // neither happens without the other.
    constexpr int64_t kCoinsForDiamond = 8;
    const InventoryCounter had = m_playerProfile->Inventory.Get(PlayerProfile::ms_HardCurrencyID);
    const int64_t diamonds = had.Count();
    if (diamonds <= 0)
        return;
    Transaction transaction(TransactionType::AppUpgrade, TransactionEnvironment::Unknown);
    transaction.id = fmt::format("diamonds:{}:{}", had.gained, had.spent); // each of the player's phones does it: it counts once
    transaction.items.emplace_back(PlayerProfile::ms_HardCurrencyID, 0, diamonds);
    transaction.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, diamonds * kCoinsForDiamond);
    m_playerProfile->Inventory.ApplyTransaction(transaction);
}

void PlayerManager::InitialiseProfileIfNew(const std::vector<InventoryItem>& initialInventory) {
    if (!m_playerProfile || !m_playerProfile->Inventory.IsNewProfile())
        return;
    // The start date is set even if there is nothing to give.
    m_playerProfile->StartDate = TimeUtil::GetUnixTimestampNow();
    if (initialInventory.empty())
        return;
    Transaction transaction(TransactionType::InitialInventory, TransactionEnvironment::InitialInventory);
    // The id depends only on the player, so it is the same on each of the player's devices.
    // Without an OstrelID the transaction keeps the id it was made with.
    if (!m_playerProfile->OstrelID.empty())
        transaction.id = "initial:" + m_playerProfile->OstrelID;
    transaction.items = initialInventory;
    m_playerProfile->Inventory.ApplyTransaction(transaction);
}

// The first call also allows automatic syncs from then on. A later request without permission to
// switch doesn't withdraw an earlier one's.
void PlayerManager::CloudSync(bool maySwitchProfile) {
    m_allowCloudSync = true;
    m_cloudSyncRequested = true;
    m_nextCloudSyncCanSwitchProfile |= maySwitchProfile; // one request may wait for another's end
}

engine::Routine PlayerManager::CloudSync_Coroutine(std::shared_ptr<CloudSyncResult> result, bool isBounded) {
    constexpr double kLongestWait = 20;
    const double start = Clock::GetRealTime();
    CloudSync(false);
    while (IsCloudSaveInProgressOrPending() && (!isBounded || Clock::GetRealTime() < start + kLongestWait))
        co_yield engine::NextFrame();
    // A result from before this call says nothing about it. If the call came at 100 and the last
    // sync began at 90, the caller gets an empty result, as can happen when the 20 seconds run
    // out.
    const CloudSyncResult last = CloudBackend::Get().GetLastCloudSyncResult();
    *result = last.m_startTime < start ? CloudSyncResult() : last;
}

bool PlayerManager::IsCloudSaveInProgressOrPending() const {
    return m_cloudSyncRequested || CloudBackend::Get().IsCloudLoadingOrSaving();
}

// Each notice is handed out once; asking resets it.
PlayerManager::ProgressNotice PlayerManager::TakeProgressNotice() {
    return std::exchange(m_progressNotice, ProgressNotice::None);
}

// A failed save still counts as pending, because UpdateSave will ask for it again.
bool PlayerManager::IsLoadSaveInProgressOrPending() const {
    return !m_playerProfile || m_saveRequested || (m_save && !(m_save->IsDone() && m_save->HasSucceeded()));
}

// Gives up quietly after 3 seconds. Whether the save succeeded has to be asked with
// IsLoadSaveInProgressOrPending.
engine::Routine PlayerManager::SaveOnDevice() {
    constexpr double kLongestWait = 3;
    const double start = Clock::GetRealTime();
    SavePlayerProfile();
    while (IsLoadSaveInProgressOrPending() && Clock::GetRealTime() < start + kLongestWait)
        co_yield engine::NextFrame();
}

void PlayerManager::OnCloudLoadingComplete(ECloudSyncResult result, std::shared_ptr<PlayerProfile> loadedProfile) {
    if (result != ECloudSyncResult::Failed) {
        if (loadedProfile) {
            // Must happen before UsePlayerProfile, after which m_playerProfile is already the
            // loaded one.
            if (m_playerProfile)
                loadedProfile->FriendCache = m_playerProfile->FriendCache; // not part of the copy in the cloud
            UsePlayerProfile(std::move(loadedProfile));
        }
        SavePlayerProfile();
        m_initialCloudSyncComplete = true;
        InstantMessageSystem::SendMessage(OSTREL_ID_AVAILABLE);
    }
    // A backend that takes none of the transactions isn't asked all the time.
    const bool isInVain = result == ECloudSyncResult::Failed || !m_playerProfile || m_playerProfile->Inventory.AutoCloudSync();
    // The wait goes 0, 1, 2, 4, 8, 16, 30 seconds while syncs fail or leave news behind, and back
    // to 0 after one that leaves none.
    m_automaticSyncWait = isInVain ? std::clamp(m_automaticSyncWait * 2, 1.0, kLongestSyncWait) : 0;
    m_nextAutomaticSyncTime = Clock::GetRealTime() + m_automaticSyncWait;
    OnCloudLoadingCompleted.Raise(result);
}

bool PlayerManager::HaveOstrelID() const {
    return m_initialCloudSyncComplete && m_playerProfile && IsRegistered(*m_playerProfile);
}

// Asks for less than HaveOstrelID: a player whose public key was cleared after loading still has
// an id here.
bool PlayerManager::HaveLocalOstrelID() const {
    return m_initialCloudSyncComplete && m_playerProfile && !m_playerProfile->OstrelID.empty();
}

void PlayerManager::EachLateFrame() {
    if (m_playerProfile) {
        UpdateCloudSync();
        UpdateSave();
    }
    DiaryServices::Get().Update();
}

void PlayerManager::UpdateCloudSync() {
    CloudBackend& backend = CloudBackend::Get();
    if (!m_allowCloudSync || !backend.IsInitialised() || backend.IsCloudLoadingOrSaving())
        return;
    const bool isRegistered = IsRegistered(*m_playerProfile);
    const bool hasNews = !m_initialCloudSyncComplete || m_playerProfile->Inventory.AutoCloudSync();
    // An unregistered player is due as soon as the time has come. A registered one also needs news
    // and a diary that is ready for a level. An explicit request overrides all of this.
    const bool isDue = Clock::GetRealTime() >= m_nextAutomaticSyncTime &&
                       (!isRegistered || (DiaryServices::Get().IsReadyToPlayLevel() && hasNews));
    if (!m_cloudSyncRequested && !isDue)
        return;
    if (isRegistered && !m_nextCloudSyncCanSwitchProfile && !backend.IsConnectedToNetwork()) {
        if (m_cloudSyncRequested)
            OnCloudLoadingCompleted.Raise(ECloudSyncResult::Failed);
    } else if (backend.CloudSync(m_nextCloudSyncCanSwitchProfile)) {
        // Cleared only once the backend has accepted; otherwise the request stands and is tried
        // again in the next frame.
        m_cloudSyncRequested = m_nextCloudSyncCanSwitchProfile = false;
        m_nextAutomaticSyncTime = Clock::GetRealTime() + kLongestSyncWait; // unless this one is over earlier
    }
}

void PlayerManager::UpdateSave() {
    constexpr double kWaitAfterFailure = 10;
    // The finished save is dealt with first, so that a waiting request can start in the same
    // frame. After a failure the next try is 10 seconds away, and the player is told only of the
    // first.
    if (m_save && m_save->IsDone()) {
        if (!m_save->HasSucceeded()) {
            m_saveRequested = true;
            m_nextSaveTime = Clock::GetRealTime() + kWaitAfterFailure;
            if (!std::exchange(m_hasToldCantSave, true))
                m_progressNotice = ProgressNotice::CantSave;
        }
        m_save = nullptr;
    }
    if (m_saveRequested && !m_save && Clock::GetRealTime() >= m_nextSaveTime)
        StartSave();
}

// One promise is kept for each type, and a second one replaces the first. It goes into the saved
// copy but not into the profile in play until KeepPromises.
void PlayerManager::Promise(const Transaction& transaction) {
    m_promises[transaction.type] = std::make_shared<const Transaction>(transaction);
    SavePlayerProfile();
}

void PlayerManager::KeepPromises() {
    // The promises are taken out before they are applied, so a save that starts afterwards doesn't
    // book them a second time.
    for (const auto& [type, promise] : std::exchange(m_promises, {}))
        m_playerProfile->Inventory.ApplyTransaction(*promise);
}

void PlayerManager::StartSave() {
    // Cleared before saving, so that a change made while the save runs can ask for another.
    m_saveRequested = false;
    if (m_promises.empty()) {
        m_save = m_dataSaver.SavePlayerProfile(*m_playerProfile, false);
        return;
    }
    // Promises are booked on a copy. If the game ends before they are kept, the next load finds
    // them booked, while the running game doesn't show them yet.
    PlayerProfile kept = *m_playerProfile;
    for (const auto& [type, promise] : m_promises)
        kept.Inventory.Book(&kept, *promise);
    m_save = m_dataSaver.SavePlayerProfile(kept, false);
}

void PlayerManager::SaveBeforePause(bool isPaused) {
    if (isPaused)
        SaveNow();
}

// There may be no later moment to save.
void PlayerManager::SaveNow() {
    constexpr int kAttempts = 3;
    constexpr std::chrono::seconds kPatience{2}; // phones end a game that takes much longer
    for (int i = 0; i < kAttempts; ++i) {
        // Ignores the pause after a failed save, since frames may stop coming. Three rounds of 2
        // seconds make about 6 at the longest.
        if (m_playerProfile && m_saveRequested)
            StartSave();
        if (!m_dataSaver.FinishSaves(kPatience) || !m_save || m_save->HasSucceeded())
            return;
        // Makes the next round start a new save. After the last round the request remains, and
        // UpdateSave takes it up if the game goes on.
        m_saveRequested = true;
    }
}

} // namespace game
