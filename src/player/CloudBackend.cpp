/*
 * Holds the backend in use, and a default one that has no server. A sync of the default runs as a
 * routine of the player manager, which is told of the failure half a second later.
 */
#include "player/CloudBackend.h"

#include "engine/core/Clock.h"
#include "player/PlayerManager.h"

namespace game {

namespace {

class NoServer final : public CloudBackend {
public:
    bool IsInitialised() const override { return true; }
    bool IsConnectedToNetwork() const override { return true; }
    bool ValidateProfile(PlayerProfile&) override { return true; }

    bool CloudSync(bool) override {
        PlayerManager* const manager = PlayerManager::Instance();
        // Without a manager nothing could run the routine. Refusing a second sync keeps the stored
        // result that of a single one.
        if (!manager || IsCloudLoadingOrSaving())
            return false;
        m_sync = manager->StartRoutine(Fail(*manager, engine::Clock::GetRealTime()));
        return true;
    }
    bool IsCloudLoadingOrSaving() const override { return m_sync.IsRunning(); }
    CloudSyncResult GetLastCloudSyncResult() const override { return m_lastResult; }

private:
    engine::Routine Fail(PlayerManager& manager, double startTime) {
        co_yield engine::RealSeconds(0.5);
        // Stored before the call, so that the manager already finds this failure when it asks for
        // the last result.
        m_lastResult = {startTime, ECloudSyncResult::Failed, true};
        manager.OnCloudLoadingComplete(ECloudSyncResult::Failed, nullptr);
    }

    engine::RoutineHandle m_sync;
    CloudSyncResult m_lastResult;
};

CloudBackend* g_backend = nullptr;

} // namespace

CloudBackend& CloudBackend::Get() {
    static auto* none = new NoServer;
    return g_backend ? *g_backend : *none;
}
void CloudBackend::Set(CloudBackend* backend) {
    g_backend = backend;
}

} // namespace game
