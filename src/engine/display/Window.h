// The game's window and the loop that runs the game in it.
#pragma once
#include "engine/display/Picture.h"

#include <string>

namespace engine {

struct WindowSettings {
    std::string title = "Game";
    int width = 0; // in pixels; 0 for a phone's shape in the size that the display has room for
    int height = 0;
    bool isHidden = false; // draws the same pictures for screenshots and tests, without a display
    bool isFullScreen = false;
};

// There is at most one. While it is open the game draws; without it the same game runs unseen.
class Window {
public:
    // False, with the reason in the log, on a device that can't show the game.
    static bool Open(const WindowSettings& settings);
    static void Close();
    static bool IsOpen();
    static bool IsHidden();
    static void SetSize(int width, int height);
    // About that many frames a second, but no more than the display shows. 60 unless it was set.
    static void SetFrameRate(int framesPerSecond);

    // Passes on what happened: to the InputQueue, the Screen and the notices of the Application.
    static void ReadEvents();
    // Whether the frame that is running gets a picture. A hidden window can leave out those that nobody asks for.
    static bool IsDrawing();
    static void DrawOnlyWhenAsked();
    static void AskForPicture();
    // Shows the frame that has been drawn.
    static void Show();
    // What has been drawn since the last Show.
    static Picture TakePicture();
};

// Runs the game until it quits or, if there is a number, for that many frames: events, a frame, its picture.
void RunWindowLoop(int frames = 0);

} // namespace engine
