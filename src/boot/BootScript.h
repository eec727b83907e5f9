// What happens between the splash screen and the menu, step by step: account, cloud, settings, content. No step can fail: each
// lasts until it has an answer, or until the player has waited long enough for the network.
#pragma once
#include "framework/Singleton.h"
#include "player/CloudBackend.h"
#include "services/SceneController.h"

#include <optional>
#include <string>

namespace game {

class BootScript final : public SceneSingleton<BootScript> {
public:
    static void Describe(engine::Describer<BootScript>& type);
    void WhenStarted() override;

    bool IsBusy() const { return m_busy; }
    // Empty before and after.
    const std::string& GetStage() const { return m_stage; }

    bool ManualFacebookLogin = false; // the player has just logged in

private:
    engine::Routine DoIt();
    engine::Routine ConnectBackend();
    engine::Routine SyncWithCloud();
    engine::Routine FindSegment();
    engine::Routine UpdateContent();
    engine::Routine ShowConnectProgress();
    // With a duration, in seconds, it is a part of the bar's first phase.
    void SetStage(std::string stage, float duration = 0);
    bool HasWaitedLongEnough() const;
    void OnFirstLoadCompleted(ECloudSyncResult result);
    void OnSegmentAppVerTagObtained(std::optional<std::string> tag);

    engine::Ref<SceneController> m_sceneController;

    bool m_busy = false;
    std::string m_stage;
    bool m_firstLoadCompleted = false;
    bool m_connectionTimingOut = false;
    bool m_obtainedSegmentAppVerTag = false;
    bool m_checkedForSegmentAppVerTag = false; // with or without a tag
    int m_connectStage = 0;
    float m_connectStageEstimatedDuration = 0;
    double m_begin = 0;      // in real time
    double m_fStartTime = 0; // of the stage
};

// The same for who must work without a start-up too.
struct BootScriptStatic {
    static bool IsBusy();
    static std::string GetStage();
    static engine::Routine Wait();
};

} // namespace game
