/*
 * Keeps a stopwatch for each part of the start-up, in an array indexed by the enumerator, and
 * sends the times together with the download counters as one event. A timer has to be started
 * before it is stopped, and the event carries what the stops have stored by then.
 */
#include "services/BootMetrics.h"

#include "engine/core/Clock.h"
#include "services/AnalyticsManager.h"

namespace game {

BootMetrics& BootMetrics::Instance() {
    static BootMetrics instance;
    return instance;
}

void BootMetrics::StartTimer(EBootMetricTimer timer) {
    m_timers[size_t(timer)].startTime = engine::Clock::GetRealTime();
}

void BootMetrics::StopTimer(EBootMetricTimer timer) {
    TTimer& each = m_timers[size_t(timer)];
    each.time = each.startTime > 0 ? float(engine::Clock::GetRealTime() - each.startTime) : 0;
}

void BootMetrics::SendAnalytic() const {
    // In the order of EBootMetricTimer, because the loop pairs names and times by index.
    static constexpr std::array<const char*, size_t(EBootMetricTimer::Count)> kNames = {
        "preButtonTime", "cloudSyncTime", "segmentationTime", "gUCheckTime", "gUDownloadTime", "gUApplyTime"};
    AnalyticEvent event("bootMetrics");
    for (size_t i = 0; i < kNames.size(); ++i)
        event.Add(kNames[i], double(m_timers[i].time));
    event.Add("gUIterations", m_gameUpdateIter);
    event.Add("downloadedFiles", m_downloadedFiles);
    event.Add("downloadedBytes", m_downloadedBytes);
    AnalyticsManager::SendEvent(event);
}

} // namespace game
