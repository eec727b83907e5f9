#include "backend/OstrelSettings.h"

namespace game {

namespace {
OstrelSettings& Settings() {
    static auto* settings = new OstrelSettings{.URL = GAME_BACKEND_URL};
    return *settings;
}
} // namespace

const OstrelSettings& OstrelSettings::Get() {
    return Settings();
}

void OstrelSettings::SetServer(std::string url) {
    if (!url.empty() && !url.ends_with('/'))
        url += '/';
    Settings().URL = std::move(url);
}

} // namespace game
