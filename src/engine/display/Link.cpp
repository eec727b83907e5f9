/*
 * Passes an address to the system if it begins with one of three prefixes, compared with case, and
 * tells whether that worked.
 */
#include "engine/display/Link.h"

#include "engine/core/Log.h"
#include "engine/display/Window.h"

#include <SDL.h>
#include <algorithm>
#include <string>

namespace engine {

bool OpenLink(std::string_view address) {
    constexpr std::string_view kAllowed[] = {"https://", "http://", "market://"};
    const bool isAllowed = std::ranges::any_of(kAllowed, [&](std::string_view kind) { return address.starts_with(kind); });
    // Without a visible window the address is only logged, which counts as success.
    if (isAllowed && (!Window::IsOpen() || Window::IsHidden())) {
        Log("Opens " + std::string(address));
        return true;
    }
    if (isAllowed && SDL_OpenURL(std::string(address).c_str()) == 0)
        return true;
    LogWarning("Can't open \"" + std::string(address) + "\"");
    return false;
}

} // namespace engine
