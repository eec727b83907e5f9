// What the device tells the game as a whole.
#pragma once
#include "engine/core/Event.h"

namespace engine {

struct Application {
    // Raised at the beginning of the frame after the device said so.
    static Event<bool>& OnPause();        // true when the game goes to the background, false when it comes back
    static Event<bool>& OnFocusChanged(); // true when it has the focus again
    static Event<>& OnQuit();             // the last call before the program ends

    // The main loop ends after this frame.
    static void Quit();
    static bool IsQuitting();
    // What the game's heap has free goes back to the device: worth it when much was let go. Takes some milliseconds.
    static void ReturnFreeMemory();

    // For the window and for tests: queues the notice for the next frame.
    static void NotifyPause(bool paused);
    static void NotifyFocus(bool focused);

private:
    friend void RunFrame(double seconds);
    friend void DestroyEverything();
    static void RaiseNotices();
    static void Reset();
};

} // namespace engine
