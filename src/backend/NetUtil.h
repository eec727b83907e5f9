// Whether the device has a network. The popup for failed calls is in ui/NetworkErrorPopup.h.
#pragma once

namespace game {

// For the main thread.
struct NetUtil {
    // True during the first minute; later the device's own answer.
    static bool IsConnectedToNetwork(bool bypassCache = false);
    // The device's own answer, asked anew about once a second.
    static bool HasNetwork(bool bypassCache = false);
};

} // namespace game
