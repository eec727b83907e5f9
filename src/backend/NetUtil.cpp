/*
 * Tells whether the device has a network, spaces out repeated attempts, and lets developers play
 * without the internet. The kept answer lives in plain function statics, so one thread must do the
 * asking; the flag of the pretence is atomic because other threads read it too. Switching the
 * pretence changes transport, reachability and kept answer together.
 */
#include "backend/NetUtil.h"

#include "backend/OstrelSettings.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/net/Http.h"

#include <algorithm>
#include <atomic>

namespace game {

namespace {

class NoInternet final : public engine::HttpTransport {
public:
    void Send(std::shared_ptr<engine::HttpOperation> operation) override {
        operation->Finish({.error = "a developer has taken the internet away"});
    }
    engine::HttpTransport* m_replaced = nullptr;
};

std::atomic<bool> g_isFakeNoInternet = false;

} // namespace

bool NetUtil::IsConnectedToNetwork(bool bypassCache) {
    constexpr double kTrustedTime = 60; // networks may need a moment after the device wakes
    const bool isTrusted = engine::Clock::GetGameTime() < kTrustedTime && !DebugIsFakeNoInternet();
    return isTrusted || HasNetwork(bypassCache);
}

bool NetUtil::HasNetwork(bool bypassCache) {
    constexpr int64_t kFramesToKeep = 60;
    static int64_t lastCheck = -100;
    static bool lastAnswer = true;
    const auto frame = int64_t(engine::Clock::GetFrameCount());
    // The first call asks at whatever frame it comes, as 0 - (-100) is already more than 60. A
    // frame number below the last one means that the counter has started again.
    if (bypassCache || frame - lastCheck > kFramesToKeep || frame < lastCheck) {
        lastAnswer = engine::IsNetworkReachable(OstrelSettings::Get().URL);
        lastCheck = frame;
    }
    return lastAnswer;
}

double NetUtil::GetBackOffTimeForDiary(double previous) {
    // From 0 the waits are 1, 2.5, 4.75 and so on up to 30.
    return std::min(previous * 1.5 + 1, 30.0);
}

bool NetUtil::DebugIsFakeNoInternet() {
    return g_isFakeNoInternet;
}

void NetUtil::DebugToggleFakeNoInternet() {
    static NoInternet none;
    const bool isGone = !g_isFakeNoInternet;
    if (isGone)
        none.m_replaced = engine::SetHttpTransport(&none);
    else
        engine::SetHttpTransport(none.m_replaced);
    engine::SetNetworkReachable(isGone ? std::optional(false) : std::nullopt);
    g_isFakeNoInternet = isGone;
    // Past the cache, or the old answer could hold for up to 60 frames more.
    HasNetwork(true);
    engine::Log(isGone ? "The internet is out of reach" : "The internet is back");
}

} // namespace game
