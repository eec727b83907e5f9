#include "backend/NetUtil.h"

#include "backend/OstrelSettings.h"
#include "engine/core/Clock.h"
#include "engine/net/Http.h"

namespace game {

bool NetUtil::IsConnectedToNetwork(bool bypassCache) {
    constexpr double kTrustedTime = 60; // networks may need a moment after the device wakes
    return engine::Clock::GetGameTime() < kTrustedTime || HasNetwork(bypassCache);
}

bool NetUtil::HasNetwork(bool bypassCache) {
    constexpr int64_t kFramesToKeep = 60;
    static int64_t lastCheck = -100;
    static bool lastAnswer = true;
    const auto frame = int64_t(engine::Clock::GetFrameCount());
    if (bypassCache || frame - lastCheck > kFramesToKeep || frame < lastCheck) {
        lastAnswer = engine::IsNetworkReachable(OstrelSettings::Get().URL);
        lastCheck = frame;
    }
    return lastAnswer;
}

} // namespace game
