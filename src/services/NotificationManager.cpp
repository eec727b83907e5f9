/*
 * When the application pauses, this works out when the free gift or deal, full lives and the
 * tournament are due and hands reminders to NotificationClient; when it resumes, they are all
 * cancelled. Reminders from the game's data go through AddNotification, where
 * UpdateNotificationTime keeps them apart by means of the times noted in m_notificationTimes. The
 * player's consent lives in the settings of the current profile. While it is missing, nothing is
 * scheduled on a pause, and a count of remaining requests together with a date decides whether the
 * popup may ask again.
 */
#include "services/NotificationManager.h"

#include "engine/core/Application.h"
#include "engine/data/Translations.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/NotificationClient.h"
#include "services/NotificationServices.h"

#include <algorithm>

namespace game {

using namespace std::chrono;

namespace {

constexpr days kPauseBetweenRequests(14);

// Null while there is no current profile, so callers check it. The pointer leads into that
// profile, so fetch it anew instead of keeping it.
NotificationSettings* GetSettings() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? &profile->NotificationSettings : nullptr;
}

year_month_day GetToday() {
    return year_month_day(floor<days>(TimeUtil::LocalTime()));
}

bool HasReachedRequestDate(const NotificationSettings& settings) {
    // A text that gives no date counts as not reached. The day itself counts as reached, because
    // whole days are compared with >=.
    const auto date = TimeUtil::FromShortDateString(settings.RequestAgainOnDate);
    return date && local_days(GetToday()) >= local_days(*date);
}

// More than a query: once the date is reached, it starts a new round of requests and saves the
// profile.
bool MayAsk(NotificationSettings& settings) {
    if (settings.RequestNMoreTimes > 0)
        return true;
    if (!HasReachedRequestDate(settings))
        return false;
    // The date goes and the count is refilled together, so the next calls are decided by the count
    // alone until it is used up again.
    settings.RequestAgainOnDate.clear();
    settings.RequestNMoreTimes = NotificationSettings::REQUEST_POPUP_N_TIMES;
    PlayerManager::SavePlayerProfile();
    return true;
}

// Nobody is woken: what falls into the night waits for the morning.
LocalDateTime MoveOutOfNight(LocalDateTime time) {
    constexpr hours morning(9);
    constexpr hours evening(22);
    const auto day = floor<days>(time);
    // 03:00 becomes 09:00 of the same day and 23:30 becomes 09:00 of the next. 09:00 itself stays,
    // while 22:00 sharp already moves.
    if (time - day < morning)
        return day + morning;
    return time - day >= evening ? LocalDateTime(day + days(1) + morning) : time;
}

} // namespace

void NotificationManager::Describe(engine::Describer<NotificationManager>& type) {
    type.Base<Component>()
        .Action("RevokeNotificationsPermission", &NotificationManager::RevokeNotificationsPermission)
        .Action("SetPermissionsPopupTryAgainDateToToday", &NotificationManager::SetPermissionsPopupTryAgainDateToToday)
        .Action("DebugShowPermissionPopup", &NotificationManager::DebugShowPermissionPopup)
        .Action("DebugScheduleNotifications", &NotificationManager::ScheduleNotifications)
        .Action("AddTestNotification", &NotificationManager::AddTestNotification)
        .Action("RemoveTestNotification", &NotificationManager::RemoveTestNotification);
}

void NotificationManager::WhenCreated() {
    // Only the registered instance listens; a second one would schedule everything twice.
    if (RegisterInstance())
        engine::Application::OnPause().Add(engine::Bind<&NotificationManager::OnPause>(this));
}

void NotificationManager::OnPause(bool paused) {
    if (paused)
        ScheduleNotifications();
    else
        NotificationClient::Get().CancelAll();
}

void NotificationManager::ScheduleNotifications() {
    // Times left from an earlier pause would push the new reminders back, so they go first, even
    // when the player allows none.
    m_notificationTimes.clear();
    const NotificationSettings* const settings = GetSettings();
    if (!settings || !settings->AllowNotifications)
        return;
    // The order gives precedence: a later entry moves out of the way of those already noted, never
    // the other way round.
    ScheduleFreeBox();
    ScheduleLivesFull();
    ScheduleTournaments();
}

void NotificationManager::AddTestNotification() {
    // Goes straight to the client, past consent, night and the gap between reminders.
    // RemoveTestNotification needs the same id.
    NotificationClient::Get().Add(10, "testid", 0, "Test Notification Title", "Test Notification Body Text", "Button text");
}
void NotificationManager::RemoveTestNotification() {
    NotificationClient::Get().Cancel("testid");
}

void NotificationManager::ScheduleFreeBox() {
    const auto times = NotificationServices::Get().GetShopTimes();
    if (!times)
        return;
    const bool hasGift = times->dailyGiftTimer >= 1;
    // Widened before the multiplication, so that the minutes can't overflow an int when they
    // become seconds.
    const int64_t seconds = int64_t(hasGift ? times->dailyGiftTimer : times->dailyDealTimer) * 60;
    // With a gift in 120 minutes, a deal in 200 and 10800 seconds between gifts, the reminder is
    // active. It turns passive if the deal comes in 121 minutes, since the two are less than 3
    // apart, or if the gift is 240 minutes away, since 14400 exceeds 10800.
    const bool isPassive =
        !hasGift || std::abs(times->dailyGiftTimer - times->dailyDealTimer) < 3 || seconds > times->secondsBetweenDailyGifts;
    if (seconds > 0)
        AddNotification(isPassive ? ENotificationType::Passive : ENotificationType::Active, seconds, "shop_freebox",
                        isPassive ? "NOTIFICATION_FREEBOX_PASSIVE_MSG" : "NOTIFICATION_FREEBOX_ACTIVE_MSG");
}

void NotificationManager::ScheduleLivesFull() {
    NotificationServices& services = NotificationServices::Get();
    if (const int64_t seconds = services.GetSecondsUntilLivesFull(); seconds > 0)
        AddNotification(ENotificationType::Active, seconds, "lives_full",
                        services.HasLives() ? "NOTIFICATION_LIVES_FULL_MSG" : "NOTIFICATION_ENERGY_FULL_MSG");
}

void NotificationManager::ScheduleTournaments() {
    // The profile is not checked here: ScheduleNotifications has returned already if there is
    // none.
    const TournamentCachedData& tournament = PlayerManager::CurrentProfile()->TournamentCache;
    if (!tournament.Timestamp)
        return;
    // The cached durations count from the moment of the timestamp, so its age is taken off: 7200
    // seconds stored 1800 seconds ago leave 5400.
    const int64_t age = TimeUtil::GetUnixTimestampNow() - TimeUtil::ToUnixTimestamp(*tournament.Timestamp);
    const auto add = [&](int64_t seconds, const char* id, const char* message) {
        constexpr int64_t kLongest = 366 * 24 * 3600; // whatever the file says
        if (const int64_t left = std::min(seconds, kLongest) - age; left > 0)
            AddNotification(ENotificationType::Active, left, id, message);
    };
    add(tournament.TimeRemaining, "tournament_end", "NOTIFICATION_TOURNAMENT_END_MSG");
    add(tournament.CooldownTime, "tournament_cooldown", "NOTIFICATION_TOURNAMENT_COOLDOWN_MSG");
}

void NotificationManager::AddNotification(ENotificationType type, int64_t secondsFromNow, const std::string& id,
                                          const std::string& messageTerm) {
    // A negative time cancels as well. Neither case takes a place in m_notificationTimes.
    if (secondsFromNow <= 0)
        return NotificationClient::Get().Cancel(id);
    using engine::Translations;
    NotificationClient::Get().Add(UpdateNotificationTime(type, secondsFromNow), id, 0,
                                  std::string(Translations::Get("NOTIFICATION_TITLE")),
                                  std::string(Translations::Get(messageTerm)));
}

// Finds the first free moment, notes it and returns it as seconds from now. With others at 1000
// and 1400 seconds, a wish for 900 moves to 1300, then to 1700. Each move goes forward, so the
// loop comes to an end.
int64_t NotificationManager::UpdateNotificationTime(ENotificationType type, int64_t secondsFromNow) {
    constexpr seconds shortestGap(300);
    const LocalDateTime now = TimeUtil::LocalTime();
    LocalDateTime time = now + seconds(secondsFromNow);
    for (bool hasMoved = true; hasMoved;) {
        hasMoved = false;
        // Repeated in each pass, because the gap can push a passive reminder into the night: 21:59
        // next to another at 21:57 becomes 22:02, and then 09:00.
        if (type == ENotificationType::Passive)
            time = MoveOutOfNight(time);
        for (const LocalDateTime& other : m_notificationTimes)
            if (abs(duration_cast<seconds>(time - other)) < shortestGap) {
                time = other + shortestGap;
                hasMoved = true;
            }
    }
    m_notificationTimes.push_back(time);
    return duration_cast<seconds>(time - now).count();
}

void NotificationManager::RequestPermission_FreeBox(int64_t secondsBetweenFreeGifts) {
    NotificationSettings* const settings = GetSettings();
    // MayAsk comes last because it can change and save the settings, which must not happen when
    // the player has already agreed.
    if (settings && !settings->AllowNotifications && MayAsk(*settings))
        NotificationServices::Get().ShowRequestPopup(secondsBetweenFreeGifts);
}

void NotificationManager::OnNotificationRequestOKPressed() {
    if (NotificationSettings* const settings = GetSettings()) {
        settings->AllowNotifications = true;
        PlayerManager::SavePlayerProfile();
    }
}

void NotificationManager::OnNotificationRequestPopupClosed() {
    NotificationSettings* const settings = GetSettings();
    // After an OK the consent is already set, so closing the popup doesn't count as a refusal;
    // OnNotificationRequestOKPressed therefore has to come first. With 2 requests left, one
    // refusal returns here and the next goes on to set the date.
    if (!settings || settings->AllowNotifications || --settings->RequestNMoreTimes > 0)
        return;
    settings->RequestNMoreTimes = 0;
    // Days are added to a day count, not to the calendar fields, so months roll over: 25 January
    // gives 8 February.
    settings->RequestAgainOnDate = TimeUtil::ToShortDateString(year_month_day(local_days(GetToday()) + kPauseBetweenRequests));
    PlayerManager::SavePlayerProfile();
}

void NotificationManager::RevokeNotificationsPermission() {
    // Consent, count and date all return to their defaults.
    if (NotificationSettings* const settings = GetSettings()) {
        *settings = {};
        PlayerManager::SavePlayerProfile();
    }
}

void NotificationManager::SetPermissionsPopupTryAgainDateToToday() {
    if (NotificationSettings* const settings = GetSettings()) {
        // MayAsk looks at the date only once the count is used up; until then this changes nothing
        // for the player.
        settings->RequestAgainOnDate = TimeUtil::ToShortDateString(GetToday());
        PlayerManager::SavePlayerProfile();
    }
}

} // namespace game
