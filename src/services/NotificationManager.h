// Reminds the player of the game while it is in the background, if the player agreed.
#pragma once
#include "framework/Singleton.h"

namespace game {

class NotificationManager final : public SceneSingleton<NotificationManager> {
public:
    static void Describe(engine::Describer<NotificationManager>& type);

    // Asks the player whether the game may tell when the next free box is ready, unless that was asked often enough.
    static void RequestPermission_FreeBox(int64_t secondsBetweenFreeGifts);
};

} // namespace game
