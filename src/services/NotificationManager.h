// Reminds the player of the game while it is in the background, if the player agreed.
#pragma once
#include "framework/Singleton.h"
#include "framework/TimeUtil.h"

#include <vector>

namespace game {

enum class ENotificationType {
    Active,  // comes at its time
    Passive, // not at night
};

class NotificationManager final : public SceneSingleton<NotificationManager> {
public:
    static void Describe(engine::Describer<NotificationManager>& type);
    void WhenCreated() override;

    // Asks the player whether the game may tell when the next free box is ready, unless that was asked often enough.
    static void RequestPermission_FreeBox(int64_t secondsBetweenFreeGifts);
    // The player's answer. After three refusals nobody asks for two weeks.
    static void OnNotificationRequestOKPressed();
    static void OnNotificationRequestPopupClosed();

    // At 0 seconds it cancels the notification of that id. Others that come close push it back.
    void AddNotification(ENotificationType type, int64_t secondsFromNow, const std::string& id, const std::string& messageTerm);
    void ScheduleNotifications();

    // For the developer menu.
    void RevokeNotificationsPermission();
    void SetPermissionsPopupTryAgainDateToToday();
    void AddTestNotification(); // in 10 s
    void RemoveTestNotification();
    void DebugShowPermissionPopup() { RequestPermission_FreeBox(3 * 60 * 60); }

private:
    void OnPause(bool paused);
    void ScheduleFreeBox();
    void ScheduleLivesFull();
    void ScheduleTournaments();
    int64_t UpdateNotificationTime(ENotificationType type, int64_t secondsFromNow);

    std::vector<LocalDateTime> m_notificationTimes; // of those scheduled in this pause
};

} // namespace game
