// Whether the game may remind the player while it is in the background.
#pragma once
#include "saves/SavedMembers.h"

namespace game {

struct NotificationSettings final : SavedMembers<NotificationSettings> {
    static void Describe(engine::Describer<NotificationSettings>& type);

    static constexpr int32_t REQUEST_POPUP_N_TIMES = 3;

    bool AllowNotifications = false;
    int32_t RequestNMoreTimes = REQUEST_POPUP_N_TIMES; // how often the player may still be asked before a longer pause
    std::string RequestAgainOnDate;                    // the end of that pause, as "2024,3,5"; empty for none
};

} // namespace game
