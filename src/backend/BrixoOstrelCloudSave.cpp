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

void UseInventory(PlayerProfile& profile, const rest::GetInventoryOutput& inventory, bool applyPending) {
    if (inventory.Levelscores) // an answer without them must not take them away
        profile.LevelScores.SetScores(ToScores(*inventory.Levelscores));
    profile.Inventory.SetInventory(&profile, inventory.Items.value_or(std::vector<rest::InventoryItem>()), applyPending);
}

// A backend that has lost the player's things, or says so by mistake, must not take them away here as well.
bool IsUsable(const std::optional<rest::GetInventoryOutput>& inventory, const PlayerProfile& profile) {
    return inventory && ((inventory->Items && !inventory->Items->empty()) || profile.Inventory.IsNewProfile());
}

int32_t SelectIAPCount(const BrixoOstrelUserProfile& stored) {
    if (stored.IAPCount != -1)
        return stored.IAPCount;
    const PlayerProfile* const present = PlayerManager::CurrentProfile();
    return present && present->OstrelID == stored.m_ostrelUserId ? present->IAPCount : -1;
}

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
    rest::SetInventoryInput inventory;
    int32_t transactions = 0;
    std::shared_ptr<const SaveJob> save; // none while transactions are left for another login
    std::string name;
    int32_t cloudSaveID = 0;
    bool isFirst = true;
};

BrixoOstrelCloudSave::BrixoOstrelCloudSave(BrixoOstrelManager& manager, bool loginToOtherProfile) :
    m_manager(manager), m_loginToOtherProfile(loginToOtherProfile) {}

Routine BrixoOstrelCloudSave::CloudSync(Result result) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile->OstrelID.empty() && profile->OstrelPublicKey.empty()) { // an id that the device made up
        const auto created = std::make_shared<CreateProfileOutput>();
        co_yield CreateProfile(profile->OstrelID, created);
        if (!created->m_requestOutcome.IsSuccess()) {
            Fail(*result, created->m_requestOutcome);
            co_return;
        }
        co_yield CloudSync_Save(result);
        if (result->m_result == ECloudSyncResult::Failed)
            co_return;
    }
    if (m_manager.GetIdentity().OstrelID.empty())
        co_yield CloudSync_NoOstrelID(result);
    else
        co_yield CloudSync_HaveOstrelID(result);
}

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
    m_manager.SetPlayerToken(id, BrixoOstrelManager::CreateSigningInfo(id, result->m_sessionToken, result->m_keys));
    m_manager.StoreSettingsInPlayerProfile(*profile);
    PlayerManager::SavePlayerProfile(); // whoever lost the key again would be a stranger
    if (localID != id)
        BackendServices::Get().ReportNewPlayer();
}

Routine BrixoOstrelCloudSave::LoginViaExternalID(std::string profileToUse, std::shared_ptr<LoginViaExternalIDOutput> reply) {
    const auto accounts = ToServerFormat(m_externalIDs, &ExternalIDStructure::CreateServerFormatWithAuth);
    co_yield m_manager.Run(reply, [=](DefaultApi& api) {
        const rest::KeyPair keys = rest::KeyPair::Generate();
        const auto wanted = profileToUse.empty() ? std::nullopt : std::optional(profileToUse);
        if (!reply->TryParseInFromJSON(
                api.LoginViaExternalIDV2({accounts, keys.GetVerificationParams(), wanted}, rest::kAppToken)))
            return RequestErrorCode::ResponseParseFailure;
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
        if (!outcome.IsOutcome(RequestErrorCode::ProfileNotFound)) {
            Fail(*result, outcome);
            co_return;
        }
    }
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
    const bool isCut = !inventory->m_inventory.Items && !found.PlayerProfileData.empty(); // who has saved has things
    if (!inventory->m_requestOutcome.IsSuccess() || isCut) {
        Fail(*result, inventory->m_requestOutcome);
        co_return;
    }
    const std::shared_ptr<PlayerProfile> profile = load->GetProfile() ? load->GetProfile() : MakeNewProfile();
    profile->Name = found.PlayerName;
    profile->IAPCount = SelectIAPCount(found);
    profile->LastCloudSaveID = stored->m_cloudSaveID;
    UseIdentity(*profile, identity.OstrelID, m_manager.m_connection->Client.Authenticator.GetSigningInfo(identity.OnBehalfOf));
    UseInventory(*profile, inventory->m_inventory, false);
    result->m_result = ECloudSyncResult::Success_Loaded;
    result->m_loadedProfile = profile;
}

// Brings everything to a backend that has just heard of the player.
Routine BrixoOstrelCloudSave::CloudSync_Save(Result result) {
    const Identity identity = m_manager.GetIdentity();
    OstrelRequestOutcome accountsOutcome(RequestErrorCode::OK);
    if (!m_externalIDs.empty()) {
        const auto outcome = std::make_shared<OstrelRequestOutcome>();
        co_yield m_manager.SetExternalIDs(m_externalIDs, outcome);
        accountsOutcome = *outcome;
    }
    const auto flush = std::make_shared<BrixoOstrelManager::FlushTransactionLogResult>();
    co_yield m_manager.FlushTransactionLogInternal(flush, true);
    if (!accountsOutcome.IsSuccess() || !flush->Success) {
        Fail(*result, accountsOutcome.IsSuccess() ? std::nullopt : std::optional(accountsOutcome));
        co_return;
    }
    const auto inventory = std::make_shared<GetInventoryOutput>();
    co_yield GetInventory(inventory, identity);
    PlayerProfile& profile = *PlayerManager::CurrentProfile();
    if (!inventory->m_requestOutcome.IsSuccess() || !IsUsable(inventory->m_inventory, profile)) {
        Fail(*result, inventory->m_requestOutcome);
        co_return;
    }
    UseInventory(profile, inventory->m_inventory, true);
    co_yield UpdateProfile(result);
}

Routine BrixoOstrelCloudSave::UpdateProfile(Result result) {
    const Identity identity = m_manager.GetIdentity();
    PlayerProfile& profile = *PlayerManager::CurrentProfile();
    const std::shared_ptr<const SaveJob> save = PlayerManager::Instance()->GetDataSaver().SavePlayerProfile(profile, true);
    co_yield engine::Wait(save);
    if (!save->HasSucceeded()) {
        Fail(*result);
        co_return;
    }
    const auto reply = std::make_shared<UpdateProfileOutput>();
    const std::string name = profile.Name;
    co_yield m_manager.Run(reply, [=](DefaultApi& api) {
        return ReadAs(
            reply->TryParseInFromJSON(api.UpdateProfile(identity.OstrelID, MakeUpdate(*save, name), identity.OnBehalfOf)));
    });
    profile.LastCloudSaveID = reply->m_cloudSaveID;
    if (!reply->m_requestOutcome.IsSuccess()) {
        Fail(*result, reply->m_requestOutcome);
        co_return;
    }
    if (reply->m_ostrelUserProfile->IAPCount != -1)
        profile.IAPCount = reply->m_ostrelUserProfile->IAPCount;
    result->m_result = ECloudSyncResult::Success_Saved;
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
    upload->cloudSaveID = profile.LastCloudSaveID;
    upload->name = profile.Name;
    upload->inventory.More = false;
    if (profile.Inventory.TransactionLogLength() > 0)
        co_yield m_manager.PrepareTransactions(profile.Inventory,
                                               std::shared_ptr<rest::SetInventoryInput>(upload, &upload->inventory));
    upload->transactions = upload->inventory.Log ? int32_t(upload->inventory.Log->size()) : 0;
    if (*upload->inventory.More)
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
        if (upload->transactions > 0)
            input.SetInventory = upload->inventory;
        if (upload->save)
            input.UpdateProfile = MakeUpdate(*upload->save, upload->name);
        if (compares) {
            input.CompareIDs = compared;
            input.InventorySummary = {"coins", "danceProgressStars"};
        }
        return ReadAs(reply->TryParseInFromJSON(api.Login(identity.OnBehalfOf, input)));
    });
}

Routine BrixoOstrelCloudSave::CloudSync_HaveOstrelID(Result result) {
    constexpr int kUnauthorised = 401;
    bool hasTriedNewKey = false;
    for (bool isFirst = true;; isFirst = false) {
        const auto upload = std::make_shared<Upload>();
        upload->isFirst = isFirst;
        co_yield PrepareUpload(upload);
        const bool hasMore = *upload->inventory.More;
        if (hasMore ? upload->transactions == 0 : !upload->save->HasSucceeded()) {
            Fail(*result);
            co_return;
        }
        const auto reply = std::make_shared<LoginV1Output>();
        co_yield Login(upload, reply);
        if (!reply->m_requestOutcome.IsSuccess()) {
            const bool isUnknownKey = reply->m_requestOutcome.GetErrorCode() == kUnauthorised;
            if (isUnknownKey && isFirst && !std::exchange(hasTriedNewKey, true)) {
                co_yield RenewKey();
                continue;
            }
            if (isUnknownKey && m_isUnknownPlayer)
                co_yield RegisterAnew(result);
            else
                Fail(*result, reply->m_requestOutcome);
            co_return;
        }
        PlayerProfile& profile = *PlayerManager::CurrentProfile();
        const bool isAccepted = reply->m_csidMatched && !reply->m_inventoryError;
        if (isAccepted) {
            profile.Inventory.PopTransactionLog(upload->transactions);
            if (hasMore)
                continue;
        }
        m_manager.m_countersLackTransactions = !isAccepted;
        if (reply->m_csidMatched && reply->m_profile) {
            profile.LastCloudSaveID = reply->m_newCSID;
            if (reply->m_profile->IAPCount != -1)
                profile.IAPCount = reply->m_profile->IAPCount;
        }
        if (!reply->m_csidMatched && !m_loginToOtherProfile) // this phone goes on from where the other one is
            PlayerManager::Instance()->CloudSync(true);
        if (reply->m_getError || !IsUsable(reply->m_inventory, profile)) {
            Fail(*result);
        } else if (m_loginToOtherProfile && !isAccepted) { // another phone has gone on with the game
            co_yield UseStoredProfile(result, reply);
        } else {
            UseInventory(profile, *reply->m_inventory, isAccepted);
            result->m_result = m_loginToOtherProfile ? ECloudSyncResult::Success_Loaded : ECloudSyncResult::Success_Saved;
            result->m_otherProfiles = std::move(reply->m_otherProfiles);
        }
        co_return;
    }
}

// The backend no longer takes the player's key or token. With an account it gives new ones.
Routine BrixoOstrelCloudSave::RenewKey() {
    m_isUnknownPlayer = m_externalIDs.empty();
    if (m_isUnknownPlayer)
        co_return;
    const std::string id = m_manager.GetIdentity().OstrelID;
    const auto login = std::make_shared<LoginViaExternalIDOutput>();
    co_yield LoginViaExternalID(id, login);
    m_isUnknownPlayer = login->m_requestOutcome.IsOutcome(RequestErrorCode::ProfileNotFound);
    if (!login->m_requestOutcome.IsSuccess() || login->m_ostrelUserProfile->m_ostrelUserId != id)
        co_return; // the account may belong to another save, which must not get what this one has earned
    m_manager.SetPlayerToken(id, login->NewSigningInfo);
    m_manager.StoreSettingsInPlayerProfile(*PlayerManager::CurrentProfile());
    PlayerManager::SavePlayerProfile();
}

// The backend has lost the player, or has never had him right. It gets all that the device has.
Routine BrixoOstrelCloudSave::RegisterAnew(Result result) {
    const auto created = std::make_shared<CreateProfileOutput>();
    co_yield CreateProfile(m_manager.GetIdentity().OstrelID, created);
    if (!created->m_requestOutcome.IsSuccess()) {
        Fail(*result, created->m_requestOutcome);
        co_return;
    }
    PlayerProfile& profile = *PlayerManager::CurrentProfile();
    profile.LastCloudSaveID = 0;
    profile.Inventory.LogScores(profile.LevelScores);
    co_yield CloudSync_Save(result);
}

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
    const PlayerProfile& present = *PlayerManager::CurrentProfile();
    const Identity identity = m_manager.GetIdentity();
    profile->Name = reply->m_profile->PlayerName;
    profile->IAPCount = SelectIAPCount(*reply->m_profile);
    profile->LastCloudSaveID = reply->m_newCSID;
    UseIdentity(*profile, identity.OstrelID, m_manager.m_connection->Client.Authenticator.GetSigningInfo(identity.OnBehalfOf));
    profile->Inventory.SetSeenItems(present.Inventory);
    UseInventory(*profile, *reply->m_inventory, false);
    result->m_result = ECloudSyncResult::Success_Loaded;
    result->m_loadedProfile = profile;
    result->m_otherProfiles = std::move(reply->m_otherProfiles);
}

Routine BrixoOstrelCloudSave::SelectProfile(Result result, std::string profileToUse, bool activate) {
    if (profileToUse.empty()) {
        if (activate)
            co_yield m_manager.MarkActiveExternalID(m_externalIDs, std::make_shared<OstrelRequestOutcome>());
        co_return;
    }
    const auto present = std::make_shared<BrixoOstrelManager::FlushTransactionLogResult>();
    co_yield m_manager.SendPresentSave(present, true); // the player may come back to it
    if (!present->Success) {
        Fail(*result);
        co_return;
    }
    const auto login = std::make_shared<LoginViaExternalIDOutput>();
    co_yield LoginViaExternalID(profileToUse, login);
    if (login->m_requestOutcome.IsSuccess())
        co_yield CloudSync_Load(result, login, {login->m_ostrelUserProfile->m_ostrelUserId, login->NewSigningInfo.OnBehalfOf});
    else
        Fail(*result, login->m_requestOutcome);
}

} // namespace game
