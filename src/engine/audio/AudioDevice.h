// The way to the loudspeaker. Without it, or in tests, nothing is heard and all else goes on: sounds have their lengths and end.
#pragma once
#include <functional>

namespace engine {

class AudioDevice {
public:
    // False, and a warning in the log, when the machine has none. For main(); nobody else needs to ask.
    static bool Open();
    static void Close();
    static bool IsOpen();

    // Runs it on the audio thread, after what was given before. Only while the device is open.
    static void RunLater(std::function<void()> work);
};

} // namespace engine
