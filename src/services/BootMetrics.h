// How long the parts of the start-up take, for the makers.
#pragma once
#include <array>
#include <cstddef>
#include <cstdint>

namespace game {

enum class EBootMetricTimer { PreButtons, CloudSync, Segment, GameUpdateCheck, GameUpdateDownload, GameUpdateApply, Count };

class BootMetrics {
public:
    static BootMetrics& Instance();

    void StartTimer(EBootMetricTimer timer);
    void StopTimer(EBootMetricTimer timer); // 0 when it never started
    float GetTimer(EBootMetricTimer timer) const { return m_timers[size_t(timer)].time; }
    void ClearTimer(EBootMetricTimer timer) { m_timers[size_t(timer)] = {}; }
    void SendAnalytic() const;

    int32_t m_gameUpdateIter = 0;
    int32_t m_downloadedFiles = 0;
    int64_t m_downloadedBytes = 0;

private:
    struct TTimer {
        double startTime = 0; // in real time
        float time = 0;       // in seconds
    };
    std::array<TTimer, size_t(EBootMetricTimer::Count)> m_timers;
};

} // namespace game
