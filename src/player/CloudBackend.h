// What the owner of the player's profile asks of the backend, which keeps a copy of it.
#pragma once

namespace game {

class PlayerProfile;

enum class ECloudSyncResult { Failed, Success_Loaded, Success_Saved };

struct CloudSyncResult {
    double m_startTime = -1; // in real time; -1 for none
    ECloudSyncResult m_result = ECloudSyncResult::Failed;
    bool m_mayRetry = false; // it failed for a reason that may pass
};

class CloudBackend {
public:
    virtual ~CloudBackend() = default;

    virtual bool IsInitialised() const = 0;
    virtual bool IsConnectedToNetwork() const = 0;
    // False for a profile with an identity of another backend.
    virtual bool ValidateProfile(PlayerProfile& profile) = 0;

    // False when none can start now. A started one ends with a call of PlayerManager::OnCloudLoadingComplete. It may log in to
    // another profile of the player's only when that is allowed.
    virtual bool CloudSync(bool maySwitchProfile) = 0;
    virtual bool IsCloudLoadingOrSaving() const = 0;
    virtual CloudSyncResult GetLastCloudSyncResult() const = 0;

    // By itself there is no server: each sync fails after a moment.
    static CloudBackend& Get();
    // None sets the default back.
    static void Set(CloudBackend* backend);
};

} // namespace game
