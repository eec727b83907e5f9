// Owner of the player's profile for the whole run: loads it, keeps it in step with the cloud and saves it. Nobody else does: they
// ask for a save, which happens late in the frame.
#pragma once
#include "framework/Singleton.h"
#include "player/CloudBackend.h"
#include "player/DataSaver.h"
#include "player/TransactionType.h"

#include <map>
#include <vector>

namespace game {

struct InventoryItem;
struct Transaction;

class PlayerManager final : public Singleton<PlayerManager> {
public:
    // Sent without parameters after every sync that succeeded.
    static constexpr std::string_view OSTREL_ID_AVAILABLE = "OstrelIDAvailable";
    // The same in a menu, when a sync has brought another profile, or saved the present one.
    static constexpr std::string_view BETTER_PROFILE_LOADED = "BETTER_PROFILE_LOADED";
    static constexpr std::string_view PROFILE_SAVED = "PROFILE_SAVED";

    static void Describe(engine::Describer<PlayerManager>& type);

    // None until the first load has ended. Another one may take its place whenever the cloud has a newer one.
    PlayerProfile* GetPlayerProfile() const { return m_playerProfile.get(); }
    // The same from anywhere; none also once the game is quitting.
    static PlayerProfile* CurrentProfile() {
        const PlayerManager* const manager = Instance();
        return manager ? manager->GetPlayerProfile() : nullptr;
    }
    DataSaver& GetDataSaver() { return m_dataSaver; }
    // For who keeps something of the profile: called at once when there is one, and again whenever another takes its place.
    void AddOnLoadCallback(const engine::Delegate<>& callback);
    static void SavePlayerProfile() {
        if (PlayerManager* const manager = Instance())
            manager->m_saveRequested = true;
    }
    bool IsLoadSaveInProgressOrPending() const;
    // Ends once the device has it as it is now: the backend never knows more, not even after the game is killed. A device that
    // can't save holds nobody up for long.
    engine::Routine SaveOnDevice();

    // For what the player has won and will be shown later: each save has it from now on, so that nobody loses it who leaves
    // before. The profile gets it once a transaction of that type is applied. There is one promise of each type.
    void Promise(const Transaction& transaction);
    void ForgetPromise(TransactionType type) { m_promises.erase(type); }
    // The player will be shown nothing of it: he gets it now.
    void KeepPromises();

    // What has happened to the progress that the player should know of.
    enum class ProgressNotice { None, CantSave, OlderState };
    bool HasProgressNotice() const { return m_progressNotice != ProgressNotice::None; }
    // Each is given once a run.
    ProgressNotice TakeProgressNotice();

    // Gives a new player the starting inventory. For once the cloud and the settings have been asked.
    void InitialiseProfileIfNew(const std::vector<InventoryItem>& initialInventory);

    // Asks for a sync, which starts late in a frame. Before the first request there are none; later also automatic ones: until
    // one has succeeded, and whenever the backend lacks something.
    void CloudSync(bool maySwitchProfile);
    // The same and waits for its end, for 20 seconds at most if so wished. The result is empty when there was no sync.
    engine::Routine CloudSync_Coroutine(std::shared_ptr<CloudSyncResult> result, bool isBounded);
    bool IsCloudSaveInProgressOrPending() const;
    // Raised at the end of each sync, and in each frame in which a requested one can't start for want of a network.
    engine::Event<ECloudSyncResult> OnCloudLoadingCompleted;
    // For the backend: a sync has ended, and may have brought a newer profile.
    void OnCloudLoadingComplete(ECloudSyncResult result, std::shared_ptr<PlayerProfile> loadedProfile);

    // Whether the backend knows the player. Only after a sync that succeeded.
    bool HaveOstrelID() const;
    bool HaveLocalOstrelID() const;

    void WhenCreated() override;
    void WhenStarted() override;
    void EachLateFrame() override;

private:
    engine::Routine LoadPlayerProfile();
    void UsePlayerProfile(std::shared_ptr<PlayerProfile> profile);
    void UpgradeProfile();
    void ConvertDiamonds();
    void UpdateCloudSync();
    void UpdateSave();
    void StartSave();
    void SaveBeforePause(bool isPaused);
    void SaveNow();

    DataSaver m_dataSaver;
    std::shared_ptr<PlayerProfile> m_playerProfile;
    engine::Event<> m_callbacksForLoad;

    std::map<TransactionType, std::shared_ptr<const Transaction>> m_promises;
    bool m_saveRequested = false;
    std::shared_ptr<const SaveJob> m_save; // the latest one, until its end is noticed
    double m_nextSaveTime = 0;
    ProgressNotice m_progressNotice = ProgressNotice::None;
    bool m_hasToldCantSave = false;

    bool m_allowCloudSync = false;
    bool m_cloudSyncRequested = false;
    bool m_nextCloudSyncCanSwitchProfile = false;
    bool m_initialCloudSyncComplete = false;
    double m_automaticSyncWait = 0; // grows while syncs fail or bring nothing
    double m_nextAutomaticSyncTime = 0;
};

} // namespace game
