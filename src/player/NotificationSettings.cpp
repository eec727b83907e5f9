/*
 * Names the three saved members; the strings belong to the save format and stay when a member is
 * renamed.
 */
#include "player/NotificationSettings.h"

namespace game {

void NotificationSettings::Describe(engine::Describer<NotificationSettings>& type) {
    type.Field<&NotificationSettings::AllowNotifications>("AllowNotifications")
        .Field<&NotificationSettings::RequestNMoreTimes>("RequestNMoreTimes")
        .Field<&NotificationSettings::RequestAgainOnDate>("RequestAgainOnDate");
}

} // namespace game
