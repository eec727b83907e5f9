// Asks the player whether the game may tell when the next free hatbox is ready.
#pragma once
#include <cstdint>

namespace game {

struct NotificationRequest {
    static void Show(int64_t secondsBetweenFreeGifts);
};

} // namespace game
