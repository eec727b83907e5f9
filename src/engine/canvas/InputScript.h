// A player made of text, for tests, pictures of screens and measurements. One step a line, each after the one before:
//
//     # opens the shop and pulls its list up
//     tap Menu/ShopButton       the middle of an object, as soon as it is there, rests and isn't covered
//     tap 540 960               a place, in units of the design from the lower left of the screen
//     drag Shop/List 0 600 0.3  from there, that far, in that many seconds
//     until ShopScreen          waits until the object is active; a number after it says for how many seconds at most
//     wait 1.5                  seconds
//     key Back                  Back, Enter, a letter or a digit
//     type Anna
//     shot shop.png             what the screen shows at the end of the frame
//     stats layers.png          logs what drawing the screen takes; the picture, which may be left out, is the darker the more
//                               often a pixel is drawn
//     call DevTools Give "coins 5"  an action of the object's components, with a text or without
//     quit                      ends the game
//
// The game adds steps of its own: see AddStep.
//
// Names with spaces stand in quotes. A path begins at any active object of the first name.
#pragma once
#include "engine/core/Maths.h"
#include "engine/core/Routine.h"

#include <chrono>
#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// How long a step waits: that many seconds of the game, and some of real time as well. Worker threads need those, however fast
// the game's own time passes.
class ScriptPatience {
public:
    static inline std::chrono::seconds TimeForWorkers{10}; // where they have nothing to do, none is needed

    explicit ScriptPatience(double seconds) : m_seconds(seconds) {}
    // Ask once a frame.
    bool IsOver();
    void Renew() { *this = ScriptPatience(m_seconds); }

private:
    double m_seconds;
    double m_waited = 0;
    std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
};

struct InputScript {
    // False, and nothing is played, when a line makes no sense. Problems are logged with their line.
    static bool Play(std::string_view text, std::string name);
    static bool PlayFile(const std::filesystem::path& file);
    static bool IsPlaying();
    // A step that the game adds, for what a player does at length: a line of that one word runs the routine. An exception out of
    // it ends the script as failed.
    static void AddStep(std::string_view name, Routine (*step)());
    // Whether the latest one gave up, as an object never came.
    static bool HasFailed();

    // As the steps "shot" and "tap", for steps that the game adds. The place is one in pixels, from the lower left.
    static void AskForPicture(std::string file);
    static Routine Tap(Vector2 place);

    // The engine's part: takes the picture that the script wants.
    static void TakePicture();
};

} // namespace engine
