// The device's display as the UI sees it.
#pragma once
#include "engine/core/Event.h"
#include "engine/core/Maths.h"

#include <array>

namespace engine {

// In pixels, with 0,0 at the lower left corner. Without a window it is 1080 x 1920.
struct Screen {
    static Vector2 GetSize();
    // The part that no notch, rounded corner or system bar covers.
    static Rect GetSafeArea();
    static float GetDotsPerInch();
    // Raised when one of them changed. Canvases fit already.
    static Event<>& OnChanged();
    // What has to fit before anybody hears of a change.
    static void SetFitter(void (*fit)());

    // What a notch and system bars cover at the left, top, right and bottom of every screen that is set without a safe area.
    static void SetSafeMargins(const std::array<int, 4>& margins);
    // For the window, the command line and tests. An empty safe area is the whole screen.
    static void Set(Vector2 size, const Rect& safeArea = {}, float dotsPerInch = 400);
};

} // namespace engine
