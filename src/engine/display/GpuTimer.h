// How long the graphics card works on a frame, on devices that tell.
#pragma once

namespace engine {

struct GpuTimer {
    // Milliseconds of a frame that was drawn a moment ago; 0 while nothing new is known.
    static float Take();

    // The window's part: around all that is drawn in a frame, and when the device is gone.
    static void Begin();
    static void End();
    static void Forget();
};

} // namespace engine
