// Analytics through an engagement service. What happens before the service has started waits for it.
#pragma once
#include "services/AnalyticsManager.h"
#include "services/EngagementSdk.h"

#include <vector>

namespace game {

// Beside an EngagementSdk.
class EngagementAnalyticsManager final : public AnalyticsManager {
public:
    static void Describe(engine::Describer<EngagementAnalyticsManager>& type);
    void WhenCreated() override;

    bool Begin(const std::string& userID) override;
    void NewSession() override;
    void SendNewPlayerEvent() override;
    void QuitSDK() override;

private:
    void Record(const AnalyticEvent& event) override;
    void RecordEconomy(const EconomyEvent& event) override;
    void RecordQueued();
    void OnPause(bool paused);

    void BeginBootTimeSegmentCheck();
    void SegmentAnswered(const engine::Json& response);
    void AdProviderAnswered(const engine::Json& response);
    void ProcessNotification(const std::string& text);
    void DeeplinkAnswered(const engine::Json& response, std::pair<std::string, std::string> promotion);

    int m_newSessionTime = 900; // seconds in the background
    bool m_firstFocusPassed = false;
    std::vector<AnalyticEvent> m_queue;
    std::vector<AnalyticEvent> m_ftueQueue; // steps of the tutorial that players begin with
    engine::Ref<EngagementSdk> m_sdk;
};

} // namespace game
