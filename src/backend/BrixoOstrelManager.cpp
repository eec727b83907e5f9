/*
 * Holds the connection to the backend and the player's identity there, runs calls as jobs, and
 * lets one cloud sync run at a time. Initialise reads the app key, waits for a profile and takes
 * over its keys; until then CloudSync refuses to start. A sync runs in BrixoOstrelCloudSave, and
 * its result is either used at once or shown to the player, whose choice comes back through
 * ApplyCloudSync. Both ways end in UseCloudSyncResult, which hands the loaded profile to the
 * PlayerManager. m_cloudLoadState guards all this, and is set and cleared without a wait in
 * between check and change.
 */
#include "backend/BrixoOstrelManager.h"

#include "backend/BackendServices.h"
#include "backend/BrixoOstrelCloudSave.h"
#include "backend/NetUtil.h"
#include "backend/OstrelID.h"
#include "backend/OstrelSettings.h"
#include "backend/TournamentDefinitionCache.h"
#include "engine/core/Log.h"
#include "engine/data/BuildFacts.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "saves/Base64.h"

#include <fmt/format.h>

namespace game {

using engine::Routine;

namespace {

// A key that can't be read is logged and no more, so that Initialise still gets to its end.
void ReadAppKey(rest::OstrelAuthenticator& authenticator) {
    try {
        authenticator.AddSigningInfo(OstrelSettings::Get().ReadAppIdentity());
    } catch (const std::exception& exception) {
        engine::LogException("The game plays without its backend", exception);
    }
}

} // namespace

void BrixoOstrelManager::Describe(engine::Describer<BrixoOstrelManager>& type) {
    type.Base<engine::Component>();
}

// The last result starts as an empty outcome and not as null, because it is read without a check
// before any sync has run.
BrixoOstrelManager::BrixoOstrelManager() :
    m_connection(std::make_shared<BackendConnection>(OstrelSettings::Get().URL)),
    m_tournamentDefinitionCache(std::make_shared<TournamentDefinitionCache>()),
    m_lastCloudSyncResult(std::make_shared<CloudSyncOutcome>()) {}

BrixoOstrelManager::~BrixoOstrelManager() = default;

void BrixoOstrelManager::WhenCreated() {
    CloudBackend::Set(this);
    engine::CrashFacts::Set("OstrelEnv", OstrelSettings::Get().Environment);
    RefreshUserAgent();
    StartRoutine(Initialise());
}

// Jobs share the connection and may outlive this object, so it is closed here and not left to the
// destructor.
void BrixoOstrelManager::WhenDestroyed() {
    CloudBackend::Set(nullptr);
    m_connection->Close();
}

void BrixoOstrelManager::EachFrame() {
    m_connection->RunActions();
}

// The identity must be in place before m_isInitialised is set. A sync that came earlier would take
// a known player for a new one and go to CloudSync_NoOstrelID.
Routine BrixoOstrelManager::Initialise() {
    if (!OstrelSettings::Get().URL.empty())
        co_yield RunCall(std::make_shared<OstrelRequestOutcome>(), [connection = m_connection](rest::DefaultApi&) {
            ReadAppKey(connection->Client.Authenticator);
            return RequestErrorCode::OK;
        });
    while (!PlayerManager::CurrentProfile())
        co_yield engine::EndOfFrame();
    InitSettingsFromPlayerProfile(*PlayerManager::CurrentProfile());
    PingServer();
    m_isInitialised = true;
}

// Wakes the line up; nobody needs the answer.
void BrixoOstrelManager::PingServer() const {
    const std::string& url = OstrelSettings::Get().URL;
    // Nothing is sent before the player has agreed to the terms.
    if (!url.empty() && BackendServices::Get().HasAgreedToTerms())
        engine::SendHttp({.url = url, .headers = {{"User-Agent", GetUserAgent()}}, .timeOut = 10});
}

bool BrixoOstrelManager::IsConnectedToNetwork() const {
    return NetUtil::IsConnectedToNetwork();
}

// Version 1.4.0 with the tag "beta" gives "1.4.0-beta"; without a tag there is no dash.
std::string BrixoOstrelManager::GetAppVersionString() const {
    const std::string tag = BackendServices::Get().GetAppVersionTag();
    return std::string(engine::BuildFacts::GetVersion()) + (tag.empty() ? "" : "-" + tag);
}

std::string BrixoOstrelManager::GetUserAgent() const {
    return fmt::format("brixo-quibs/{} ({})", GetAppVersionString(), engine::BuildFacts::GetPlatform());
}

// The header keeps the finished text, so a changed version tag needs another call.
void BrixoOstrelManager::RefreshUserAgent() {
    m_connection->Client.AddDefaultHeader("User-Agent", GetUserAgent());
    engine::CrashFacts::Set("OstrelUserAgent", GetUserAgent());
}

// The id "abc" signs as "player abc". The name is what the authenticator is asked for later, so
// several players' keys can be told apart.
rest::SigningInfo BrixoOstrelManager::CreateSigningInfo(const std::string& ostrelID, const std::string& token,
                                                        const rest::KeyPair& keys) {
    return {"player " + ostrelID, token, keys.PrivateKey, keys.PublicKey};
}

// Changes who the calls speak for, but not the profile; StoreSettingsInPlayerProfile does that.
void BrixoOstrelManager::SetPlayerToken(const std::string& ostrelID, rest::SigningInfo key) {
    // Has to read the name before the key is moved away below.
    m_identity = {ostrelID, key.OnBehalfOf};
    m_connection->Client.Authenticator.AddSigningInfo(std::move(key));
    engine::CrashFacts::Set("OstrelID", ostrelID);
    if (m_initialiseAnalytics)
        BackendServices::Get().BeginAnalytics(ostrelID);
}

// Keys that are missing or can't be decoded leave the identity as it was. That is so for an id
// made on the device, which has to be registered first.
void BrixoOstrelManager::InitSettingsFromPlayerProfile(PlayerProfile& profile) {
    const std::string privateKey = DecodeBase64(profile.OstrelPrivateKey.Get()).value_or("");
    const std::string publicKey = DecodeBase64(profile.OstrelPublicKey).value_or("");
    if (privateKey.empty() || publicKey.empty())
        return;
    SetPlayerToken(profile.OstrelID,
                   CreateSigningInfo(profile.OstrelID, profile.OstrelSessionToken.Get(), {privateKey, publicKey}));
    profile.OstrelEnvironment = OstrelSettings::Get().Environment;
}

// The way back from InitSettingsFromPlayerProfile. Without a key for the present identity the
// profile stays as it is.
void BrixoOstrelManager::StoreSettingsInPlayerProfile(PlayerProfile& profile) const {
    const auto key = m_connection->Client.Authenticator.GetSigningInfo(m_identity.OnBehalfOf);
    if (!key)
        return;
    profile.OstrelEnvironment = OstrelSettings::Get().Environment;
    profile.OstrelID = m_identity.OstrelID;
    profile.OstrelPublicKey = EncodeBase64(key->PublicKey);
    profile.OstrelPrivateKey.Set(EncodeBase64(key->PrivateKey));
    profile.OstrelSessionToken.Set(key->Token);
}

// A profile without an id fits everywhere. One with an id but no environment counts as "dev": it
// passes in "dev", where the name is then filled in, and is refused elsewhere.
bool BrixoOstrelManager::ValidateProfile(PlayerProfile& profile) {
    if (profile.OstrelID.empty())
        return true;
    const std::string& environment = OstrelSettings::Get().Environment;
    if ((profile.OstrelEnvironment.empty() ? "dev" : profile.OstrelEnvironment) != environment)
        return false;
    profile.OstrelEnvironment = environment;
    return true;
}

// Leaves the public key empty, which is how BrixoOstrelCloudSave::CloudSync knows that the id
// still has to be registered. The caller must save the profile.
void BrixoOstrelManager::CreateOfflineOstrelID(PlayerProfile& profile) const {
    if (!profile.OstrelPublicKey.empty() || !profile.OstrelID.empty())
        return;
    const std::string& environment = OstrelSettings::Get().Environment;
    profile.OstrelID = OstrelID::Generate(environment).Encode();
    profile.OstrelEnvironment = environment;
    profile.OstrelPrivateKey = {};
    profile.OstrelSessionToken = {};
    if (m_initialiseAnalytics)
        BackendServices::Get().BeginAnalytics(profile.OstrelID);
    BackendServices::Get().ReportNewPlayer();
}

void BrixoOstrelManager::InitialiseAnalytics() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    if (profile->OstrelID.empty()) {
        CreateOfflineOstrelID(*profile);
        PlayerManager::SavePlayerProfile();
    }
    // Set only after CreateOfflineOstrelID, which would otherwise begin the analytics as well.
    m_initialiseAnalytics = true;
    BackendServices::Get().BeginAnalytics(profile->OstrelID);
}

Routine BrixoOstrelManager::RunCall(std::shared_ptr<OstrelRequestOutcome> outcome, ServerCallJob::Call call) {
    return RunBasicJob(std::make_shared<ServerCallJob>(m_connection, std::move(outcome), std::move(call)));
}

// Gives up when the patience is over, but only if the job agrees; while GiveUp says no, the
// routine goes on waiting for the answer.
Routine BrixoOstrelManager::RunCallForPlayer(std::shared_ptr<OstrelRequestOutcome> outcome, ServerCallJob::Call call,
                                             Patience patience) {
    const auto job = std::make_shared<ServerCallJob>(m_connection, std::move(outcome), std::move(call));
    ScheduleNewJob(job);
    do // as with all calls, the answer is there in the next frame at the earliest
        co_yield engine::NextFrame();
    while (!job->IsDone() && !(patience.IsOver() && job->GiveUp()));
}

Routine BrixoOstrelManager::RunBasicJob(std::shared_ptr<Job> job) {
    ScheduleNewJob(job);
    co_yield engine::Wait(job);
}

struct BrixoOstrelManager::JobWaiter {
    // Takes both by value, so that the routine keeps the job and the callback while it waits.
    static Routine Wait(std::shared_ptr<Job> job, engine::Delegate<> callback) {
        co_yield engine::Wait(job);
        callback();
    }
};

void BrixoOstrelManager::RunJobWithCallbackOnMainThread(std::shared_ptr<Job> job, engine::Delegate<> callback) {
    ScheduleNewJob(job);
    StartRoutine(JobWaiter::Wait(std::move(job), std::move(callback)));
}

// True means that a sync has begun, not that it went well. The state changes before the routine
// starts, so a second call in the same frame is refused.
bool BrixoOstrelManager::CloudSync(bool maySwitchProfile) {
    if (!m_isInitialised || IsCloudLoadingOrSaving() || !PlayerManager::CurrentProfile())
        return false;
    m_cloudLoadState = ECloudLoadSaveState::Syncing;
    StartRoutine(CloudSync_Coroutine(maySwitchProfile));
    return true;
}

// Copies only the CloudSyncResult part; the loaded profile and the list of others stay behind.
game::CloudSyncResult BrixoOstrelManager::GetLastCloudSyncResult() const {
    return *m_lastCloudSyncResult;
}

Routine BrixoOstrelManager::CloudSync_Coroutine(bool maySwitchProfile) {
    const auto result = std::make_shared<CloudSyncOutcome>();
    result->m_startTime = engine::Clock::GetRealTime();
    BrixoOstrelCloudSave cloudSave(*this, maySwitchProfile);
    co_yield cloudSave.CloudSync(result);
    result->m_mayRetry = result->m_failureOutcome && result->m_failureOutcome->IsRetryError();
    // Shared and not copied: if UseCloudSyncResult fails the result later on, that shows here too.
    m_lastCloudSyncResult = result;
    if (!BackendServices::Get().ShowCloudSyncResult(result)) {
        co_yield UseCloudSyncResult(result, false, "");
        co_return;
    }
    // The player may take long to choose, so the state is freed for other syncs meanwhile, and the
    // loaded profile isn't handed over yet.
    m_cloudLoadState = ECloudLoadSaveState::None;
    PlayerManager::Instance()->OnCloudLoadingComplete(result->m_result, nullptr); // another save may wait long for its moment
}

Routine BrixoOstrelManager::ApplyCloudSync(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse) {
    const std::string present = PlayerManager::CurrentProfile()->OstrelID;
    if (!profileToUse.empty() || (result->m_loadedProfile && result->m_loadedProfile->OstrelID != present))
        co_yield BackendServices::Get().BringScore();
    while (IsCloudLoadingOrSaving()) // what it still sends or receives belongs to the present profile
        co_yield engine::NextFrame();
    // Follows the loop without a wait, so no other sync can begin in between. UseCloudSyncResult
    // clears it.
    m_cloudLoadState = ECloudLoadSaveState::Syncing;
    co_yield StartRoutine(UseCloudSyncResult(std::move(result), true, std::move(profileToUse))); // the menu may go away
}

// Without a menu the choice is kept for later and SelectProfile does nothing, as it gets no
// profile and no wish to activate one. The caller must have set the state to Syncing.
Routine BrixoOstrelManager::UseCloudSyncResult(std::shared_ptr<CloudSyncOutcome> result, bool hasMenu, std::string profileToUse) {
    if (result->m_result != ECloudSyncResult::Failed && !result->m_otherProfiles.empty()) {
        if (!hasMenu)
            BackendServices::Get().KeepForMenu(result);
        BrixoOstrelCloudSave cloudSave(*this, false);
        co_yield cloudSave.SelectProfile(result, profileToUse, hasMenu);
        // If the choice is no longer awaited, the loaded profile is dropped and the present one
        // stays.
        if (hasMenu && !BackendServices::Get().IsChoiceAwaited())
            result->m_loadedProfile = nullptr;
    }
    const std::shared_ptr<PlayerProfile>& loaded = result->m_loadedProfile;
    if (loaded && hasMenu)
        co_yield BackendServices::Get().HideMenu();
    if (loaded) {
        PlayerProfile& present = *PlayerManager::CurrentProfile();
        // For the same id, things and scores come from the present profile, which may have moved
        // on since the save was loaded. Tasks are taken back before the copy, else they would
        // reach the loaded profile.
        if (&present != loaded.get() && present.OstrelID == loaded->OstrelID) { // what the player has is the same in both
            present.Inventory.TakeBackTasks();
            loaded->Inventory = present.Inventory;
            loaded->LevelScores = present.LevelScores;
            loaded->TournamentCache = present.TournamentCache;
            loaded->LatestIapTime = present.LatestIapTime;
            int64_t& endlessHearts = loaded->LifeModificationData.InfiniteLifeEndTime;
            // The later end wins: 100 in the save and 160 on the device give 160.
            endlessHearts = std::max(endlessHearts, present.LifeModificationData.InfiniteLifeEndTime);
        }
        // The identity changes before the profile is handed over, so that calls made from then on
        // speak for the right player.
        InitSettingsFromPlayerProfile(*loaded);
    }
    m_cloudLoadState = ECloudLoadSaveState::None;
    PlayerManager::Instance()->OnCloudLoadingComplete(result->m_result, loaded);
    if (!loaded || !hasMenu)
        co_return;
    BackendServices::Get().KeepForMenu(nullptr); // what came meanwhile knows less than this save
    BackendServices::Get().OpenMenu();
}

bool BrixoOstrelManager::IsTransactionFlushNeeded() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile && profile->Inventory.TransactionLogLength() > 0;
}

// Success means that the entries present at the start have left the log. It stays false if the
// patience runs out or the manager isn't initialised.
Routine BrixoOstrelManager::FlushToServer(std::shared_ptr<FlushTransactionLogResult> result, Patience patience) {
    result->Success = m_isInitialised && !IsTransactionFlushNeeded();
    if (!m_isInitialised || result->Success)
        co_return;
    // The log has an entry here, as the check above has returned otherwise. With A and B in it, B
    // is watched: a C earned during the sync doesn't hold up the success.
    const std::string newest = PlayerManager::CurrentProfile()->Inventory.GetTransactionLog().back()->id;
    // Starts one sync at most. One that is already running is waited for first, and may do the
    // work; if B is still there after its own sync, the loop ends without success.
    for (bool hasBegun = false; !patience.IsOver(); co_yield engine::NextFrame()) {
        if (IsCloudLoadingOrSaving()) // perhaps for an older log
            continue;
        result->Success = !PlayerManager::CurrentProfile()->Inventory.IsInTransactionLog(newest) ||
                          (hasBegun && m_lastCloudSyncResult->m_loadedProfile); // a newer save: tasks stay there
        if (result->Success || std::exchange(hasBegun, true) || !CloudSync(false))
            break;
    }
}

} // namespace game
