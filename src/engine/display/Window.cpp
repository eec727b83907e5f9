/*
 * Opens the one window with its OpenGL ES 3 context, passes the system's events on to InputQueue
 * and Application, and shows the finished frames at a steady pace. RunWindowLoop reads events,
 * runs a frame and shows it, over and over. All of it shares one State, made at first use. A
 * hidden window draws into a RenderTexture instead, and whether that exists decides about sizes,
 * pictures and whether Show has anything to swap.
 */
#include "engine/display/Window.h"

#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/display/Batcher.h"
#include "engine/display/FramePace.h"
#include "engine/display/GpuTimer.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/InputQueue.h"
#include "engine/display/RenderTexture.h"
#include "engine/display/SceneShaders.h"
#include "engine/display/Screen.h"
#include "engine/display/SpriteLibrary.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <algorithm>
#include <memory>
#include <optional>
#include <thread>
#include <utility>
#include <vector>

namespace engine {

namespace {

struct State {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::unique_ptr<RenderTexture> hiddenScreen;
    // A finger keeps its number while it is down, whatever the others do.
    std::vector<SDL_FingerID> fingers; // their places are the pointers' numbers; 0 for a free one
    bool isInBackground = false;
    FramePace pace;
    // When the last swap returned; WaitForDisplay counts from there.
    std::chrono::nanoseconds lastShown{0};
    bool readsText = false;
    Rect textPlace;
    bool drawsOnlyWhenAsked = false;
    // Show clears it, so each request stands for one picture.
    bool pictureWanted = false;
    GLsync lastFrame = nullptr; // are set when the card has drawn them
    GLsync frameBefore = nullptr;
};
State& TheState() {
    // Not deleted, so it can still be used while other static objects are destroyed at exit.
    static auto* state = new State;
    return *state;
}

// Left to itself, SDL plays unseen on a machine without a display.
bool HasDisplay() {
    // SDL has to be initialised by now: before that there is no current driver and the name is
    // null. A driver that was asked for by the hint counts as a display, whichever it is.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return SDL_GetHint(SDL_HINT_VIDEODRIVER) || (driver != "offscreen" && driver != "dummy");
}

bool Fail(const char* what) {
    // Logged before closing, since further SDL calls may replace the error text.
    LogError(std::string(what) + ": " + SDL_GetError());
    Window::Close();
    return false;
}

// Nine tenths of the room that the system's bars leave: the window has a title too.
SDL_Point ChooseSize(const WindowSettings& settings) {
    if (settings.width > 0)
        return {settings.width, settings.height};
    SDL_Rect room{0, 0, 0, 0};
    if (settings.isHidden || SDL_GetDisplayUsableBounds(0, &room) != 0 || room.h <= 0)
        return {540, 960};
    // Upright, 9 to 16, bounded by height and by width: a room of 1920 x 1040 gives 526 x 936, and
    // a narrow one of 400 x 1000 gives 399 x 711.
    const int height = std::min(room.h * 9 / 10, room.w * 16 / 9);
    return {height * 9 / 16, height};
}

// Without smooth edges of its own: they would cost six times the memory, pictures have soft ones, and the 3D world brings its
// own.
bool CreateContext(const WindowSettings& settings, SDL_Point size) {
    State& state = TheState();
    // SDL looks at these when it creates the window and the context, so they come first.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    const Uint32 shape = settings.isHidden       ? SDL_WINDOW_HIDDEN
                         : settings.isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP
                                                 : SDL_WINDOW_RESIZABLE;
    state.window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                    SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | shape);
    state.context = state.window ? SDL_GL_CreateContext(state.window) : nullptr;
    return state.context;
}

Vector2 GetPixelSize() {
    const State& state = TheState();
    if (state.hiddenScreen)
        return {state.hiddenScreen->GetWidth(), state.hiddenScreen->GetHeight()};
    int width = 0, height = 0;
    // In pixels, which can be more than the window's size in points on dense displays.
    SDL_GL_GetDrawableSize(state.window, &width, &height);
    return {width, height};
}

void RefreshScreen() {
    const Vector2 size = GetPixelSize();
    if (size.x < 1 || size.y < 1) // put away; its screens stay as they are
        return;
    float dotsPerInch = 0;
    // Some systems don't know their density; the value then falls back to 400.
    if (SDL_GetDisplayDPI(0, &dotsPerInch, nullptr, nullptr) != 0 || dotsPerInch <= 0)
        dotsPerInch = 400;
    SDL_DisplayMode mode{};
    // The index is negative on failure, and the first display is taken instead. If the mode can't
    // be read either, the rate stays 0.
    SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(TheState().window), 0), &mode);
    TheState().pace.displayRate = mode.refresh_rate;
    GraphicsDevice::SetScreenSize(size);
    Screen::Set(size, {}, dotsPerInch);
}

// Window places are points from the upper left; 0..1 for fingers.
Vector2 ToPixels(float x, float y, bool isFraction) {
    int width = 1, height = 1;
    SDL_GetWindowSize(TheState().window, &width, &height);
    const Vector2 place = isFraction ? Vector2(x, y) : Vector2(x / float(width), y / float(height));
    const Vector2 size = GetPixelSize();
    // Turns y around, as pixels count from the bottom. In a window of 540 x 960 points with 1080 x
    // 1920 pixels, the mouse at 135, 240 is at a quarter both ways and lands on 270, 1440.
    return {place.x * size.x, size.y - place.y * size.y};
}

// An input method's window stands there.
void TellTextPlace(const Rect& place) {
    int height = 1;
    SDL_GetWindowSize(TheState().window, nullptr, &height);
    const Vector2 size = GetPixelSize();
    // The way back from pixels to points: with 960 points for 1920 pixels it is 0.5, and a top
    // edge at pixel 200 lies (1920 - 200) * 0.5 = 860 points from the upper side.
    const float scale = float(height) / size.y;
    const SDL_Rect rect{int(place.x * scale), int((size.y - place.Top()) * scale), int(place.width * scale),
                        int(place.height * scale)};
    SDL_SetTextInputRect(&rect);
}

void PushMouse(PointerInput::Kind kind, int x, int y, Vector2 scroll = {0, 0}) {
    InputQueue::Push(PointerInput{kind, 0, ToPixels(float(x), float(y), false), scroll});
}

void PushFinger(const SDL_TouchFingerEvent& finger) {
    std::vector<SDL_FingerID>& fingers = TheState().fingers;
    // 0 marks a free place, so ids are stored one higher.
    auto place = std::find(fingers.begin(), fingers.end(), finger.fingerId + 1);
    if (place == fingers.end()) {
        // A finger whose press was not seen has no number, so its moves and its release are
        // dropped.
        if (finger.type != SDL_FINGERDOWN)
            return;
        // The lowest free number is used again. If fingers 0 and 1 are down and 0 is lifted, the
        // next one becomes 0 while the other stays 1.
        place = std::find(fingers.begin(), fingers.end(), 0);
        if (place == fingers.end())
            place = fingers.insert(place, 0);
        *place = finger.fingerId + 1;
    }
    const auto kind = finger.type == SDL_FINGERDOWN ? PointerInput::Kind::Pressed
                      : finger.type == SDL_FINGERUP ? PointerInput::Kind::Released
                                                    : PointerInput::Kind::Moved;
    InputQueue::Push(PointerInput{kind, int(place - fingers.begin()), ToPixels(finger.x, finger.y, true)});
    // Freed after the push, because the release still needs the number.
    if (finger.type == SDL_FINGERUP)
        *place = 0;
}

std::optional<Key> FindKey(SDL_Keycode code) {
    static constexpr std::pair<SDL_Keycode, Key> kKeys[] = {
        {SDLK_ESCAPE, Key::Back}, {SDLK_AC_BACK, Key::Back}, {SDLK_RETURN, Key::Enter},        {SDLK_KP_ENTER, Key::Enter},
        {SDLK_TAB, Key::Tab},     {SDLK_SPACE, Key::Space},  {SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete},
        {SDLK_HOME, Key::Home},   {SDLK_END, Key::End},      {SDLK_LEFT, Key::Left},           {SDLK_RIGHT, Key::Right},
        {SDLK_UP, Key::Up},       {SDLK_DOWN, Key::Down},
    };
    for (const auto& [from, to] : kKeys)
        if (from == code)
            return to;
    static constexpr struct {
        SDL_Keycode from, to;
        Key first;
    } kRanges[] = {{SDLK_0, SDLK_9, Key::Digit0}, {SDLK_a, SDLK_z, Key::A}, {SDLK_F1, SDLK_F12, Key::F1}};
    // Relies on Key listing digits, letters and function keys in the same unbroken order as SDL
    // does: SDLK_c is two after SDLK_a and becomes the second key after Key::A.
    for (const auto& range : kRanges)
        if (code >= range.from && code <= range.to)
            return Key(int(range.first) + code - range.from);
    return std::nullopt;
}

void PushKey(const SDL_KeyboardEvent& event) {
    // Keys without a counterpart are dropped here; what they type arrives apart from this, as
    // SDL_TEXTINPUT.
    if (const std::optional<Key> key = FindKey(event.keysym.sym))
        InputQueue::Push(KeyInput{*key, event.type == SDL_KEYDOWN, event.repeat != 0});
}

// The device took the context away while the game was in the background. Everything is uploaded anew when it is drawn next.
void ReopenDevice() {
    GraphicsDevice::Close();
    GraphicsDevice::Open(TheState().hiddenScreen.get(), GetPixelSize());
}

void SetInBackground(bool isInBackground) {
    // Minimising and going to the background can both be reported for one change, so the
    // application is told when the value really differs.
    if (std::exchange(TheState().isInBackground, isInBackground) != isInBackground)
        Application::NotifyPause(isInBackground);
}

void ReadWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
    case SDL_WINDOWEVENT_DISPLAY_CHANGED:
        RefreshScreen();
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        SetInBackground(true);
        break;
    case SDL_WINDOWEVENT_RESTORED:
        SetInBackground(false);
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        Application::NotifyFocus(true);
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        Application::NotifyFocus(false);
        break;
    default:
        break;
    }
}

void ReadEvent(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT:
        Application::Quit();
        break;
    case SDL_APP_DIDENTERBACKGROUND:
        SetInBackground(true);
        break;
    case SDL_APP_WILLENTERFOREGROUND:
        SetInBackground(false);
        break;
    case SDL_RENDER_DEVICE_RESET:
        ReopenDevice();
        break;
    case SDL_WINDOWEVENT:
        ReadWindowEvent(event.window);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        PushKey(event.key);
        break;
    case SDL_TEXTINPUT:
        InputQueue::Push(TextInput{event.text.text});
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
    case SDL_FINGERMOTION:
        PushFinger(event.tfinger);
        break;
    case SDL_MOUSEMOTION:
        // SDL also makes mouse events out of touches. They are left out here and at the buttons,
        // or each touch would count twice, as PushFinger has it already.
        if (event.motion.which != SDL_TOUCH_MOUSEID)
            PushMouse(PointerInput::Kind::Moved, event.motion.x, event.motion.y);
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
            PushMouse(event.type == SDL_MOUSEBUTTONDOWN ? PointerInput::Kind::Pressed : PointerInput::Kind::Released,
                      event.button.x, event.button.y);
        break;
    case SDL_MOUSEWHEEL:
        PushMouse(PointerInput::Kind::Scrolled, event.wheel.mouseX, event.wheel.mouseY,
                  {event.wheel.preciseX, event.wheel.preciseY});
        break;
    default:
        break;
    }
}

// The card draws meanwhile.
void WaitForDisplay() {
    const State& state = TheState();
    // Sends off what has been queued, so that the card works while this thread sleeps.
    glFlush();
    // Sleeps for what is left of the shortest frame time. Shown at 100 ms with a shortest time of
    // 16 ms, it sleeps 6 ms at 110; at 120 the rest is negative and it returns at once.
    std::this_thread::sleep_for(state.lastShown + state.pace.GetShortestTime() - GetTimeSource().GetMonotonic());
}

// Not every device holds the game back when it shows a frame. The card is never more than two frames behind.
void WaitForCard() {
    // In nanoseconds, so one second: a card that hangs can't stop the game for good.
    constexpr GLuint64 kLongest = 1'000'000'000;
    State& state = TheState();
    if (state.frameBefore) {
        glClientWaitSync(state.frameBefore, GL_SYNC_FLUSH_COMMANDS_BIT, kLongest);
        glDeleteSync(state.frameBefore);
    }
    // Each fence moves on by one place. The third call waits for the first frame, then keeps the
    // second as the one before and sets a new fence for the third.
    state.frameBefore = std::exchange(state.lastFrame, glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
}

} // namespace

bool Window::Open(const WindowSettings& settings) {
    // Opening again starts from nothing; the first time there is nothing to close.
    Close();
    ReadSpritesAhead(); // drivers take their time
    State& state = TheState();
    // Hints for the driver must be set before SDL_Init picks one.
    if (settings.isHidden)
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    if (SDL_Init(SDL_INIT_VIDEO) != 0)
        return Fail("No display");
    if (!HasDisplay()) {
        // Gives Fail its text, as SDL itself has no error to report here.
        SDL_SetError("the game runs without one when it is started with --headless");
        return Fail("No display");
    }
    const SDL_Point size = ChooseSize(settings);
    if (!CreateContext(settings, size))
        return Fail("No OpenGL ES 3");
    // Needs the current context. A hidden window does not wait for a display.
    SDL_GL_SetSwapInterval(settings.isHidden ? 0 : 1);
    if (settings.isHidden)
        state.hiddenScreen = std::make_unique<RenderTexture>(size.x, size.y);
    // The hidden screen has to exist by now, since the device and GetPixelSize both take it in
    // place of the window.
    GraphicsDevice::Open(state.hiddenScreen.get(), GetPixelSize());
    RefreshScreen();
    Batcher::BuildShaders(); // the first one takes drivers longest
    // Used once ahead of time, so that their preparation falls into the start and not into the
    // first frame that shows them.
    for (const char* const surface : {"Scenery", "Unlit"})
        FindSceneShader(surface, true).Use();
    return true;
}

void Window::Close() {
    State& state = TheState();
    if (state.context) {
        // What lives on the card is given up while its context still exists; the context goes
        // before its window. Fail comes here too, so each part may be absent.
        state.hiddenScreen.reset();
        GraphicsDevice::Close();
        GpuTimer::Forget();
        state.lastFrame = state.frameBefore = nullptr; // they go with the context
        SDL_GL_DeleteContext(std::exchange(state.context, nullptr));
    }
    if (state.window)
        SDL_DestroyWindow(std::exchange(state.window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::IsOpen() {
    return TheState().context;
}

bool Window::IsHidden() {
    return TheState().hiddenScreen != nullptr;
}

void Window::SetSize(int width, int height) {
    if (!IsOpen())
        return;
    if (TheState().hiddenScreen)
        TheState().hiddenScreen->SetSize(width, height);
    else
        SDL_SetWindowSize(TheState().window, width, height);
    // A hidden screen sends no window event about its new size, so the sizes are refreshed here.
    RefreshScreen();
}

void Window::SetFrameRate(int framesPerSecond) {
    TheState().pace.frameRate = framesPerSecond;
}

void Window::ReadEvents() {
    State& state = TheState();
    if (!IsOpen())
        return;
    // SDL is told when the wish changes, not in each frame.
    if (std::exchange(state.readsText, InputQueue::WantsText()) != InputQueue::WantsText())
        state.readsText ? SDL_StartTextInput() : SDL_StopTextInput();
    // The place is compared while text is read, so an unchanged one is not sent again.
    if (state.readsText && std::exchange(state.textPlace, InputQueue::GetTextPlace()) != InputQueue::GetTextPlace())
        TellTextPlace(state.textPlace);
    SDL_Event event;
    while (SDL_PollEvent(&event))
        ReadEvent(event);
}

bool Window::IsDrawing() {
    // An open window draws each frame until DrawOnlyWhenAsked is called; from then on it waits for
    // AskForPicture.
    return IsOpen() && (!TheState().drawsOnlyWhenAsked || TheState().pictureWanted);
}

void Window::DrawOnlyWhenAsked() {
    TheState().drawsOnlyWhenAsked = true;
}

void Window::AskForPicture() {
    TheState().pictureWanted = true;
}

void Window::Show() {
    State& state = TheState();
    state.pictureWanted = false;
    GraphicsDevice::EndFrame();
    // The frame is ended even so, but without a visible window there is nothing to swap or to wait
    // for.
    if (!IsOpen() || state.hiddenScreen)
        return;
    GpuTimer::End();
    WaitForDisplay();
    SDL_GL_SwapWindow(state.window);
    // Taken after the swap, which may itself have waited for the display.
    state.lastShown = GetTimeSource().GetMonotonic();
    WaitForCard();
}

Picture Window::TakePicture() {
    if (!IsOpen())
        return {};
    if (RenderTexture* screen = TheState().hiddenScreen.get()) {
        // Has to come before the pixels are read.
        screen->Finish();
        return screen->TakePicture();
    }
    const Vector2 size = GetPixelSize();
    Picture picture(int(size.x), int(size.y));
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    // The window's own alpha says nothing about the picture, so the fourth byte of each pixel is
    // made opaque.
    for (size_t i = 3; i < picture.pixels.size(); i += 4)
        picture.pixels[i] = 255;
    return picture;
}

void RunWindowLoop(int frames) {
    auto last = GetTimeSource().GetMonotonic();
    // 0 frames means until the application quits; with 3, the loop ends after frame 2 or sooner.
    for (int frame = 0; !Application::IsQuitting() && (frames == 0 || frame < frames); ++frame) {
        Window::ReadEvents();
        const auto now = GetTimeSource().GetMonotonic();
        // From the start of one frame to the start of the next, so drawing and waiting are
        // included. The first frame gets next to nothing.
        RunFrame(std::chrono::duration<double>(now - std::exchange(last, now)).count());
        // If the game is in the background after this, SDL_WaitEvent sleeps until something
        // happens. Given null, it leaves the event in the queue for the next ReadEvents, and the
        // time slept counts into the next frame.
        Window::Show();
        // In the background nothing goes on until the device calls.
        if (TheState().isInBackground)
            SDL_WaitEvent(nullptr);
    }
}

} // namespace engine
