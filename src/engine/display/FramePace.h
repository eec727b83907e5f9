// When frames are shown: each stays for a whole number of the display's refreshes, so that what moves does so evenly.
#pragma once
#include <chrono>

namespace engine {

struct FramePace {
    int frameRate = 60;  // wanted; displays of other rates come near it, rather above than far below
    int displayRate = 0; // refreshes a second; 0 when nobody knows

    // From one frame's appearance to the moment when the next may be handed over. The display does the rest of the waiting, or
    // all of it: this is also for those that never make the game wait.
    std::chrono::nanoseconds GetShortestTime() const;
};

} // namespace engine
