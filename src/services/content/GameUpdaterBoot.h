// Brings the content up to date at the start of the game, before anything reads it. The start never fails for it: with complete
// content on the device any trouble is passed over, and without it the game tries until there is some.
#pragma once
#include "engine/text/Text.h"
#include "framework/Singleton.h"
#include "services/GameUpdater.h"

namespace game {

class GameUpdaterBoot final : public SceneSingleton<GameUpdaterBoot> {
public:
    static void Describe(engine::Describer<GameUpdaterBoot>& type);

    enum class EState {
        NotBegun,
        WaitingForOstrelManager,
        WaitingForRetry,
        WaitingForInternetConnection,
        CheckingForUpdate,
        DownloadingUpdate,
        ApplyingUpdate,
        Done,
    };

    // Once; later calls do nothing. After trouble with the network, complete content does without a question to the server.
    void BeginBootTimeGameUpdate(bool skipIfPossible);
    // The game can go on. In a build without a server, at once.
    bool IsBootTimeGameUpdateComplete() const { return m_state == EState::Done; }
    // Complete content on the device is enough from now on. What has been downloaded stays for the next start.
    void StopWaitingForNetwork();

    void OpenURLAppInStore();

private:
    engine::Routine RunAttempts(bool skipIfPossible);
    engine::Routine Attempt(bool skipIfPossible);
    engine::Routine AfterCheck(GameUpdater::CheckResult check);
    engine::Routine Download(bool canBootApp);
    engine::Routine Apply(bool canBootApp);
    void Finish();
    engine::Routine ShowCheckingProgress();
    engine::Routine ShowDownloadProgress(std::shared_ptr<const GameUpdaterDownloadStatus> status);
    engine::Routine ShowApplyProgress(std::shared_ptr<const GameUpdaterApplyStatus> status);

    engine::Ref<engine::Text> m_appVersionText;
    engine::Ref<engine::SceneObject> m_forceAppUpdatePopup;
    EState m_state = EState::NotBegun;
    bool m_isAppTooOld = false;
};

} // namespace game
