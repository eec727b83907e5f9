// Keeps the player's profile and the backend's copy of it in step, and finds the player on a new phone.
#pragma once
#include "backend/BrixoOstrelManager.h"
#include "backend/ServerReplies.h"

namespace game {

struct CloudSyncOutcome : CloudSyncResult {
    std::shared_ptr<PlayerProfile> m_loadedProfile;             // takes the place of the player's; none when that is the latest
    std::vector<LoginV1Output::CompareProfile> m_otherProfiles; // that belong to the same account
    std::optional<OstrelRequestOutcome> m_failureOutcome;       // of the call that failed, if one did
};

// One sync. It lives in the routine that runs it.
class BrixoOstrelCloudSave {
public:
    BrixoOstrelCloudSave(BrixoOstrelManager& manager, bool loginToOtherProfile);

    engine::Routine CloudSync(std::shared_ptr<CloudSyncOutcome> result);
    // The player has chosen: another profile, or the present one, which is then the active one for the player's accounts.
    engine::Routine SelectProfile(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse, bool activate);

    // The id that the device has made up for the player, or none.
    engine::Routine CreateProfile(std::string localID, std::shared_ptr<CreateProfileOutput> result);

private:
    using Result = std::shared_ptr<CloudSyncOutcome>;
    struct Upload;

    engine::Routine CloudSync_NoOstrelID(Result result);
    engine::Routine CloudSync_Load(Result result, std::shared_ptr<GetProfileOutput> stored, Identity identity);
    engine::Routine GetInventory(std::shared_ptr<GetInventoryOutput> result, Identity identity);
    engine::Routine CloudSync_HaveOstrelID(Result result);
    engine::Routine PrepareUpload(std::shared_ptr<Upload> upload);
    engine::Routine Login(std::shared_ptr<Upload> upload, std::shared_ptr<LoginV1Output> reply);
    static bool TakeReceipt(Upload& upload, const LoginV1Output& reply);
    engine::Routine RenewKey(Result result);
    engine::Routine Register(Result result);
    engine::Routine LoginViaExternalID(std::string profileToUse, std::shared_ptr<LoginViaExternalIDOutput> reply);
    engine::Routine UseStoredProfile(Result result, std::shared_ptr<LoginV1Output> reply);

    BrixoOstrelManager& m_manager;
    const bool m_loginToOtherProfile;
    const std::vector<ExternalIDStructure> m_externalIDs = BrixoOstrelManager::GetLocalExternalIDs();
};

} // namespace game
