// Whether the device has a network. The popup for failed calls is in ui/NetworkErrorPopup.h.
#pragma once

namespace game {

// For the main thread, unless it says otherwise.
struct NetUtil {
    // True during the first minute; later the device's own answer.
    static bool IsConnectedToNetwork(bool bypassCache = false);
    // The device's own answer, asked anew about once a second.
    static bool HasNetwork(bool bypassCache = false);
    // How long to wait before another attempt, after waiting that long before the last one: a second, then more, at most half a
    // minute.
    static double GetBackOffTimeForDiary(double previous);

    // For developers: the game behaves as if the device were in flight mode. Any thread may ask.
    static bool DebugIsFakeNoInternet();
    static void DebugToggleFakeNoInternet();
};

} // namespace game
