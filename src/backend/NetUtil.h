// Whether the device has a network. The popup for failed calls is in ui/NetworkErrorPopup.h.
#pragma once

namespace game {

struct NetUtil {
    // For the main thread. True during the first minute; later the device's own answer, asked anew about once a second.
    static bool IsConnectedToNetwork(bool bypassCache = false);
};

} // namespace game
