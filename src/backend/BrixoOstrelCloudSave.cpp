/*
 * Brings the profile on the device and the backend's copy of it together. A player without an
 * identity is looked up through external ids and gets the stored save, or else a new profile. A
 * known player goes through a loop of logins that share one Upload; they send the transaction log
 * in parts, and the save if it has changed. Each step reports in the CloudSyncOutcome, and a
 * loaded profile there only becomes the current one after this code is done. Steps wait across
 * frames, so the current profile is fetched anew after a wait.
 */
#include "backend/BrixoOstrelCloudSave.h"

#include "backend/BackendServices.h"
#include "engine/data/BuildFacts.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "saves/Base64.h"

namespace game {

using engine::Json;
using engine::Routine;
using rest::DefaultApi;

namespace {

// Drops the loaded profile too, so that nobody switches to half a result. A call without an
// outcome clears an earlier one, and the manager then permits no retry.
void Fail(CloudSyncOutcome& result, std::optional<OstrelRequestOutcome> outcome = {}) {
    result.m_result = ECloudSyncResult::Failed;
    result.m_loadedProfile = nullptr;
    result.m_failureOutcome = std::move(outcome);
}

RequestErrorCode ReadAs(bool isReadable) {
    return isReadable ? RequestErrorCode::OK : RequestErrorCode::ResponseParseFailure;
}

rest::UpdateProfileInput MakeUpdate(const SaveJob& save, const std::string& name) {
    BrixoOstrelUserProfile profile;
    profile.PlayerProfileData = EncodeBase64(save.GetBytes());
    profile.PlayerName = name;
    Json kv = Json::Object();
    for (const auto& [key, value] : profile.GetKeyValueStore())
        kv.Set(key, value);
    return {std::move(kv), true, true, 1};
}

// Fields that the backend leaves out become an empty level, 0 points and 0 stars.
std::vector<SavedLevelScores::LevelScoreWithID> ToScores(const std::vector<rest::LevelScore>& scores) {
    std::vector<SavedLevelScores::LevelScoreWithID> result;
    for (const rest::LevelScore& score : scores) {
        SavedLevelScores::LevelScoreWithID& each = result.emplace_back();
        each.Level = score.Level.value_or("");
        each.Score = score.Score.value_or(0);
        each.Stars = score.Stars.value_or(0);
    }
    return result;
}

// What the backend has, and on top of it what it has yet to hear of.
void UseInventory(PlayerProfile& profile, const rest::GetInventoryOutput& inventory) {
    if (inventory.Levelscores) // an answer without them must not take them away
        profile.LevelScores.SetScores(ToScores(*inventory.Levelscores));
    // Missing items count as an empty list here, so callers must turn down a cut answer first, by
    // IsUsable or the check in CloudSync_Load.
    profile.Inventory.SetInventory(&profile, inventory.Items.value_or(std::vector<rest::InventoryItem>()), true);
}

// A backend that has lost the player's things, or says so by mistake, must not take them away here as well.
bool IsUsable(const std::optional<rest::GetInventoryOutput>& inventory, const PlayerProfile& profile) {
    // One item is enough for any profile. With no items, or no list of them, the answer counts
    // only if the profile's inventory is still new.
    return inventory && ((inventory->Items && !inventory->Items->empty()) || profile.Inventory.IsNewProfile());
}

// A stored -1 means that the backend has no count. If the device then has 3 for the same id, the
// result is 3; for another id it stays -1, as one player's count says nothing of another's.
int32_t SelectIAPCount(const BrixoOstrelUserProfile& stored) {
    if (stored.IAPCount != -1)
        return stored.IAPCount;
    const PlayerProfile* const present = PlayerManager::CurrentProfile();
    return present && present->OstrelID == stored.m_ostrelUserId ? present->IAPCount : -1;
}

// Without a key only the id is set. Keys go in as Base64, because InitSettingsFromPlayerProfile
// decodes them when the profile comes into use.
void UseIdentity(PlayerProfile& profile, const std::string& ostrelID, const std::optional<rest::SigningInfo>& key) {
    profile.OstrelID = ostrelID;
    if (!key)
        return;
    profile.OstrelPublicKey = EncodeBase64(key->PublicKey);
    profile.OstrelPrivateKey.Set(EncodeBase64(key->PrivateKey));
    profile.OstrelSessionToken.Set(key->Token);
}

std::shared_ptr<PlayerProfile> MakeNewProfile() {
    auto profile = std::make_shared<PlayerProfile>();
    profile->AppVersion = engine::BuildFacts::GetVersion();
    return profile;
}

} // namespace

// What a login takes along.
struct BrixoOstrelCloudSave::Upload {
    bool isFirst = true;
    std::shared_ptr<LoginV1Output> newerSave; // the answer that told of one from another phone: it gets what was earned here
    rest::SetInventoryInput inventory;
    // The number of log entries in this login. TakeReceipt removes by this number, so that what is
    // earned while the login is under way stays for a later one.
    int32_t transactions = 0;
    std::shared_ptr<const SaveJob> save; // none while transactions are left for another login
    bool hasNews = false;                // else it isn't sent: a newer one would only keep other phones from going on
    std::string name;
    int32_t cloudSaveID = 0;
};

BrixoOstrelCloudSave::BrixoOstrelCloudSave(BrixoOstrelManager& manager, bool loginToOtherProfile) :
    m_manager(manager), m_loginToOtherProfile(loginToOtherProfile) {}

// Needs a current profile. Registering an id made on the device also sets the manager's identity,
// so the same sync goes on to CloudSync_HaveOstrelID and uploads the player's things.
Routine BrixoOstrelCloudSave::CloudSync(Result result) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile->OstrelID.empty() && profile->OstrelPublicKey.empty()) { // an id that the device made up
        co_yield Register(result);
        if (result->m_result == ECloudSyncResult::Failed)
            co_return;
    }
    if (m_manager.GetIdentity().OstrelID.empty())
        co_yield CloudSync_NoOstrelID(result);
    else
        co_yield CloudSync_HaveOstrelID(result);
}

// The keys are made for this one call, and reach the result only if the answer can be read and
// names an id.
Routine BrixoOstrelCloudSave::CreateProfile(std::string localID, std::shared_ptr<CreateProfileOutput> result) {
    co_yield m_manager.Run(result, [=](DefaultApi& api) {
        const rest::KeyPair keys = rest::KeyPair::Generate();
        const bool isReadable =
            result->TryParseInFromJSON(api.CreateProfile({{}, keys.GetVerificationParams(), localID}, rest::kAppToken)) &&
            !result->m_ostrelUserProfile->m_ostrelUserId.empty();
        if (isReadable)
            result->m_keys = keys;
        return ReadAs(isReadable);
    });
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!result->m_requestOutcome.IsSuccess() || !profile)
        co_return;
    const std::string& id = result->m_ostrelUserProfile->m_ostrelUserId;
    // This has to come first: StoreSettingsInPlayerProfile reads the key back from the
    // authenticator under the identity set here.
    m_manager.SetPlayerToken(id, BrixoOstrelManager::CreateSigningInfo(id, result->m_sessionToken, result->m_keys));
    m_manager.StoreSettingsInPlayerProfile(*profile);
    PlayerManager::SavePlayerProfile(); // whoever lost the key again would be a stranger
    // If the backend keeps the device's own id, CreateOfflineOstrelID has reported the player
    // already.
    if (localID != id)
        BackendServices::Get().ReportNewPlayer();
}

// An empty profileToUse leaves the choice of profile to the backend. Success adds a key to the
// authenticator but doesn't touch the manager's identity, so the present player can still sync
// afterwards; SelectProfile relies on that.
Routine BrixoOstrelCloudSave::LoginViaExternalID(std::string profileToUse, std::shared_ptr<LoginViaExternalIDOutput> reply) {
    const auto accounts = ToServerFormat(m_externalIDs, &ExternalIDStructure::CreateServerFormatWithAuth);
    co_yield m_manager.Run(reply, [=](DefaultApi& api) {
        const rest::KeyPair keys = rest::KeyPair::Generate();
        const auto wanted = profileToUse.empty() ? std::nullopt : std::optional(profileToUse);
        if (!reply->TryParseInFromJSON(
                api.LoginViaExternalIDV2({accounts, keys.GetVerificationParams(), wanted}, rest::kAppToken)))
            return RequestErrorCode::ResponseParseFailure;
        // This answer can be read, yet it gets an error code of its own: CloudSync_NoOstrelID and
        // RenewKey create a profile on it, but not on other failures.
        if (reply->m_unknownUser)
            return RequestErrorCode::ProfileNotFound;
        reply->NewSigningInfo =
            BrixoOstrelManager::CreateSigningInfo(reply->m_ostrelUserProfile->m_ostrelUserId, reply->m_sessionToken, keys);
        return RequestErrorCode::OK;
    });
    if (reply->m_requestOutcome.IsSuccess())
        m_manager.m_connection->Client.Authenticator.AddSigningInfo(reply->NewSigningInfo);
}

// The player is new here: another phone may have brought a profile to the backend already.
Routine BrixoOstrelCloudSave::CloudSync_NoOstrelID(Result result) {
    if (!m_externalIDs.empty()) {
        const auto login = std::make_shared<LoginViaExternalIDOutput>();
        co_yield LoginViaExternalID("", login);
        const OstrelRequestOutcome& outcome = login->m_requestOutcome;
        if (outcome.IsSuccess()) {
            co_yield CloudSync_Load(result, login,
                                    {login->m_ostrelUserProfile->m_ostrelUserId, login->NewSigningInfo.OnBehalfOf});
            co_return;
        }
        // After a lost connection, say, nobody knows whether the player has a profile. Creating
        // one then could give him a second.
        if (!outcome.IsOutcome(RequestErrorCode::ProfileNotFound)) {
            Fail(*result, outcome);
            co_return;
        }
    }
    // Nothing of the save is sent yet. The next sync finds the identity that CreateProfile has
    // set, and uploads.
    const auto created = std::make_shared<CreateProfileOutput>();
    co_yield CreateProfile("", created);
    if (created->m_requestOutcome.IsSuccess())
        result->m_result = ECloudSyncResult::Success_Saved;
    else
        Fail(*result, created->m_requestOutcome);
}

Routine BrixoOstrelCloudSave::CloudSync_Load(Result result, std::shared_ptr<GetProfileOutput> stored, Identity identity) {
    const BrixoOstrelUserProfile& found = *stored->m_ostrelUserProfile;
    const std::shared_ptr<const LoadJob> load =
        PlayerManager::Instance()->GetDataSaver().LoadPlayerProfileFromBase64Data(found.PlayerProfileData);
    co_yield engine::Wait(load);

    const auto inventory = std::make_shared<GetInventoryOutput>();
    co_yield GetInventory(inventory, identity);
    // Only a missing list next to stored save data counts as cut. An empty list passes, and so
    // does a missing one if there is no save data.
    const bool isCut = !inventory->m_inventory.Items && !found.PlayerProfileData.empty(); // who has saved has things
    if (!inventory->m_requestOutcome.IsSuccess() || isCut) {
        Fail(*result, inventory->m_requestOutcome);
        co_return;
    }
    // A save that can't be loaded doesn't end the login: a new profile takes its place, and gets
    // the name, count, identity and inventory below.
    const std::shared_ptr<PlayerProfile> profile = load->GetProfile() ? load->GetProfile() : MakeNewProfile();
    profile->Name = found.PlayerName;
    profile->IAPCount = SelectIAPCount(found);
    profile->LastCloudSaveID = stored->m_cloudSaveID;
    UseIdentity(*profile, identity.OstrelID, m_manager.m_connection->Client.Authenticator.GetSigningInfo(identity.OnBehalfOf));
    UseInventory(*profile, inventory->m_inventory);
    result->m_result = ECloudSyncResult::Success_Loaded;
    result->m_loadedProfile = profile;
}

Routine BrixoOstrelCloudSave::GetInventory(std::shared_ptr<GetInventoryOutput> result, Identity identity) {
    return m_manager.Run(result, [=](DefaultApi& api) {
        result->m_inventory = api.GetInventory(identity.OstrelID, identity.OnBehalfOf, true);
        return RequestErrorCode::OK;
    });
}

Routine BrixoOstrelCloudSave::PrepareUpload(std::shared_ptr<Upload> upload) {
    co_yield PlayerManager::Instance()->SaveOnDevice();
    const PlayerProfile& profile = *PlayerManager::CurrentProfile();
    // With a newer save known, the login must build on that save's id. The device's older one
    // would only be a mismatch again.
    upload->cloudSaveID = upload->newerSave ? upload->newerSave->m_newCSID : profile.LastCloudSaveID;
    upload->name = profile.Name;
    // Stands until the worker has filled in the real value. If the first pass never gets that far,
    // More without entries makes CloudSync_HaveOstrelID fail, where an empty log would have
    // passed.
    upload->inventory.More = true;
    const auto copy = std::make_shared<Inventory>(profile.Inventory); // which shares the transactions themselves
    // Tasks don't go to a save from another phone. Only the copy gives them up; the player's own
    // log is left alone.
    if (upload->newerSave)
        copy->TakeBackTasks();
    // Long logs take their time, so it happens on the worker.
    co_yield m_manager.RunCall(std::make_shared<OstrelRequestOutcome>(), [upload, copy](DefaultApi&) {
        upload->inventory = copy->PeekTransactionLog(copy->TransactionLogLength());
        return RequestErrorCode::OK;
    });
    upload->transactions = upload->inventory.Log ? int32_t(upload->inventory.Log->size()) : 0;
    upload->save = nullptr;
    // News must outlast the pass that found it: after the entries have gone, an empty log would
    // hide that the save has changed.
    upload->hasNews |= upload->transactions > 0 || upload->cloudSaveID == 0;
    // No save is made while entries are left for another login, or when the one from another phone
    // will be used.
    if (*upload->inventory.More || upload->newerSave)
        co_return;
    upload->save = PlayerManager::Instance()->GetDataSaver().SavePlayerProfile(*PlayerManager::CurrentProfile(), true);
    co_yield engine::Wait(upload->save);
}

Routine BrixoOstrelCloudSave::Login(std::shared_ptr<Upload> upload, std::shared_ptr<LoginV1Output> reply) {
    const Identity identity = m_manager.GetIdentity();
    const auto accounts = ToServerFormat(m_externalIDs, &ExternalIDStructure::CreateServerFormatWithAuth);
    const auto compared = ToServerFormat(m_externalIDs, &ExternalIDStructure::CreateServerFormat);
    const bool compares = m_loginToOtherProfile && !compared.empty();
    co_yield m_manager.Run(reply, [=](DefaultApi& api) {
        rest::LoginV1Input input;
        if (upload->isFirst)
            input.SetExternalIDs = {accounts, {}};
        input.Csid = upload->cloudSaveID;
        if (upload->transactions > 0 || upload->cloudSaveID == 0) // before the first save the backend lacks everything
            input.SetInventory = upload->inventory;
        if (upload->save && upload->hasNews)
            input.UpdateProfile = MakeUpdate(*upload->save, upload->name);
        // Asks as well for the other profiles of these accounts, which reach the result as
        // m_otherProfiles.
        if (compares) {
            input.CompareIDs = compared;
            input.InventorySummary = {"coins", "danceProgressStars"};
        }
        return ReadAs(reply->TryParseInFromJSON(api.Login(identity.OnBehalfOf, input)));
    });
}

// All that the backend gets of the player goes this way, and stays in the log until its answer.
Routine BrixoOstrelCloudSave::CloudSync_HaveOstrelID(Result result) {
    constexpr int kUnauthorised = 401;
    int refusals = 0;
    const auto upload = std::make_shared<Upload>();
    // Each pass is one login. If the log needs two, the first sends a part and TakeReceipt asks
    // for more; the second sends the rest together with the save, and ends the loop.
    for (;;) {
        co_yield PrepareUpload(upload);
        // More to come but no entries would go round forever. Otherwise a save that was begun must
        // have succeeded; having none is right when a newer one is known.
        if (*upload->inventory.More ? upload->transactions == 0 : upload->save && !upload->save->HasSucceeded()) {
            Fail(*result);
            co_return;
        }
        const auto reply = std::make_shared<LoginV1Output>();
        co_yield Login(upload, reply);
        if (!reply->m_requestOutcome.IsSuccess()) {
            // The first 401 is tried again, the second calls RenewKey, and a third, after a
            // renewed key, ends the sync because refusals is then 3. Once a receipt has come in, a
            // 401 fails at once.
            const bool isRefused = reply->m_requestOutcome.GetErrorCode() == kUnauthorised && upload->isFirst;
            if (isRefused && ++refusals == 1)
                continue; // anybody on the way there may have said so
            Fail(*result, reply->m_requestOutcome);
            if (isRefused && refusals == 2)
                co_yield RenewKey(result);
            if (result->m_result == ECloudSyncResult::Failed)
                co_return;
            continue;
        }
        PlayerProfile& profile = *PlayerManager::CurrentProfile();
        // With a newer save known, the device's profile keeps its old id: the new one belongs to
        // the save that UseStoredProfile loads.
        if (reply->m_csidMatched && reply->m_profile && !upload->newerSave) {
            profile.LastCloudSaveID = reply->m_newCSID;
            if (reply->m_profile->IAPCount != -1)
                profile.IAPCount = reply->m_profile->IAPCount;
        }
        // Only the backend can say what the player has, or that it can't: other answers come from somebody on the way there.
        const bool isUsable = IsUsable(reply->m_inventory, profile);
        // The receipt counts even if the backend couldn't read the inventory, since it may have
        // taken the entries all the same. Only then does the missing inventory fail the sync.
        if ((isUsable || reply->m_getError) && TakeReceipt(*upload, *reply))
            continue;
        if (!isUsable || reply->m_getError) {
            Fail(*result);
            co_return;
        }
        UseInventory(profile, *reply->m_inventory);
        result->m_result = m_loginToOtherProfile ? ECloudSyncResult::Success_Loaded : ECloudSyncResult::Success_Saved;
        result->m_otherProfiles = std::move(reply->m_otherProfiles);
        // The last inventory already contains what this device has just sent, so it also goes to
        // the save kept from an earlier answer. That save is used if the last answer brought no
        // profile.
        if (upload->newerSave) {
            upload->newerSave->m_inventory = reply->m_inventory;
            co_yield UseStoredProfile(result, reply->m_profile ? reply : upload->newerSave);
        }
        co_return;
    }
}

// Forgets what the backend has shown to have, and keeps what it says of a newer save. True: ask it once more.
bool BrixoOstrelCloudSave::TakeReceipt(Upload& upload, const LoginV1Output& reply) {
    upload.isFirst = false;
    Inventory& inventory = PlayerManager::CurrentProfile()->Inventory;
    if (reply.m_csidMatched && !reply.m_inventoryError) {
        // With a newer save, the entries were counted in a copy without tasks, and the second
        // argument differs accordingly.
        inventory.PopTransactionLog(upload.transactions, !upload.newerSave);
        if (!upload.save || upload.hasNews)
            return *upload.inventory.More;
        // The save was held back because nothing seemed new. If the backend has the same name and
        // bytes, one login was enough; if either differs, or no profile came, hasNews makes the
        // next login bring the save.
        upload.hasNews = !reply.m_profile || reply.m_profile->PlayerName != upload.name ||
                         reply.m_profile->PlayerProfileData != EncodeBase64(upload.save->GetBytes());
        return upload.hasNews;
    }
    // After a match with an inventory error the log stays whole for another sync. A second
    // mismatch doesn't replace the newer save that is already held.
    if (reply.m_csidMatched || upload.newerSave)
        return false;
    // The exchange marks the news on the way, so this repeat happens once at most.
    if (!reply.m_profile && !std::exchange(upload.hasNews, true))
        return true; // perhaps it tells only who brings a save
    upload.newerSave = std::make_shared<LoginV1Output>(reply);
    // One more login is needed only if the log has entries to give to the newer save.
    return reply.m_profile && inventory.TransactionLogLength() > 0;
}

// The backend no longer takes the player's key or token. With an account it gives new ones, unless it has lost him.
Routine BrixoOstrelCloudSave::RenewKey(Result result) {
    const std::string id = m_manager.GetIdentity().OstrelID;
    const auto login = std::make_shared<LoginViaExternalIDOutput>();
    if (!m_externalIDs.empty())
        co_yield LoginViaExternalID(id, login);
    if (m_externalIDs.empty() || login->m_requestOutcome.IsOutcome(RequestErrorCode::ProfileNotFound)) {
        co_yield Register(result);
        co_return;
    }
    if (!login->m_requestOutcome.IsSuccess() || login->m_ostrelUserProfile->m_ostrelUserId != id)
        co_return; // the account may belong to another save, which must not get what this one has earned
    m_manager.SetPlayerToken(id, login->NewSigningInfo);
    m_manager.StoreSettingsInPlayerProfile(*PlayerManager::CurrentProfile());
    PlayerManager::SavePlayerProfile();
    // Lifts the Failed that the caller has set beforehand, so its loop goes on with the new key.
    // The early return above leaves it standing.
    result->m_result = ECloudSyncResult::Success_Saved;
}

// Makes him known. The next login brings along all that the device has.
Routine BrixoOstrelCloudSave::Register(Result result) {
    const auto created = std::make_shared<CreateProfileOutput>();
    co_yield CreateProfile(PlayerManager::CurrentProfile()->OstrelID, created);
    if (!created->m_requestOutcome.IsSuccess()) {
        Fail(*result, created->m_requestOutcome);
        co_return;
    }
    PlayerProfile& profile = *PlayerManager::CurrentProfile();
    // With 0 the next login treats the profile as never saved, and sends inventory and save even
    // if the log is empty.
    profile.LastCloudSaveID = 0;
    profile.Inventory.LogScores(profile.LevelScores); // the backend may have had some, and lost them
    result->m_result = ECloudSyncResult::Success_Saved;
}

// Loads the other phone's save under the identity in use. Unlike CloudSync_Load it puts no new
// profile in place of an unreadable save, as the player still has the one on the device. The
// caller must have filled the reply's inventory.
Routine BrixoOstrelCloudSave::UseStoredProfile(Result result, std::shared_ptr<LoginV1Output> reply) {
    if (!reply->m_profile) {
        Fail(*result);
        co_return;
    }
    const std::shared_ptr<const LoadJob> load =
        PlayerManager::Instance()->GetDataSaver().LoadPlayerProfileFromBase64Data(reply->m_profile->PlayerProfileData);
    co_yield engine::Wait(load);
    const std::shared_ptr<PlayerProfile> profile = load->GetProfile();
    if (!profile) {
        Fail(*result);
        co_return;
    }
    const Identity identity = m_manager.GetIdentity();
    profile->Name = reply->m_profile->PlayerName;
    profile->IAPCount = SelectIAPCount(*reply->m_profile);
    profile->LastCloudSaveID = reply->m_newCSID;
    UseIdentity(*profile, identity.OstrelID, m_manager.m_connection->Client.Authenticator.GetSigningInfo(identity.OnBehalfOf));
    UseInventory(*profile, *reply->m_inventory);
    result->m_result = ECloudSyncResult::Success_Loaded;
    result->m_loadedProfile = profile;
}

Routine BrixoOstrelCloudSave::SelectProfile(Result result, std::string profileToUse, bool activate) {
    if (profileToUse.empty()) {
        if (activate) // nobody waits for the answer
            m_manager.StartRoutine(m_manager.MarkActiveExternalID(m_externalIDs, std::make_shared<OstrelRequestOutcome>()));
        co_return;
    }
    const auto login = std::make_shared<LoginViaExternalIDOutput>();
    // The chosen profile is loaded first, then the present one is synced under its own identity.
    // If either fails, Fail clears the loaded profile and no switch takes place.
    co_yield LoginViaExternalID(profileToUse, login);
    if (!login->m_requestOutcome.IsSuccess()) {
        Fail(*result, login->m_requestOutcome);
        co_return;
    }
    co_yield CloudSync_Load(result, login, {login->m_ostrelUserProfile->m_ostrelUserId, login->NewSigningInfo.OnBehalfOf});
    const auto present = std::make_shared<CloudSyncOutcome>();
    co_yield CloudSync(present); // the player may come back to it
    // Tasks stay in the log where a newer save makes them void.
    if (present->m_result == ECloudSyncResult::Failed ||
        (!present->m_loadedProfile && BrixoOstrelManager::IsTransactionFlushNeeded()))
        Fail(*result, present->m_failureOutcome);
}

} // namespace game
