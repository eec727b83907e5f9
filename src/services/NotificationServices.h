// What reminders ask of the rest of the game.
#pragma once
#include "framework/Service.h"

#include <cstdint>
#include <optional>

namespace game {

// By itself there is nothing to remind of.
class NotificationServices : public Service<NotificationServices> {
public:
    struct ShopTimes {
        int dailyGiftTimer = -1; // minutes until the free gift; -1 when none is on its way
        int dailyDealTimer = 0;  // minutes until the next deal
        int64_t secondsBetweenDailyGifts = 0;
    };
    virtual std::optional<ShopTimes> GetShopTimes() { return {}; }
    virtual int64_t GetSecondsUntilLivesFull() { return 0; }
    virtual bool HasLives() { return true; } // else energy
    // Asks the player: the manager's OnNotificationRequestOKPressed and OnNotificationRequestPopupClosed hear of the answer.
    virtual void ShowRequestPopup(int64_t /*secondsBetweenFreeGifts*/) {}
};

} // namespace game
