// What the player did since the last frame, as the window saw it. Tests and scripted runs push their own.
#pragma once
#include "engine/core/Maths.h"

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

namespace engine {

// A finger or the mouse. Fingers count from 0 in the order of touching; the mouse is finger 0 with its left button.
struct PointerInput {
    enum class Kind : uint8_t { Moved, Pressed, Released, Cancelled, Scrolled };

    Kind kind = Kind::Moved;
    int pointer = 0;
    Vector2 position{0, 0}; // in pixels, 0,0 at the lower left of the screen
    Vector2 scroll{0, 0};   // in notches of the wheel, up and right are positive
};

enum class Key : uint8_t {
    Back, // Escape on a desktop
    Enter,
    Tab,
    Space,
    Backspace,
    Delete,
    Home,
    End,
    Left,
    Right,
    Up,
    Down,
    Digit0, // the others follow in order
    Digit9 = Digit0 + 9,
    A, // the others follow in order
    Z = A + 25,
    F1, // the others follow in order
    F12 = F1 + 11,
};

// The key of 'A' to 'Z' or '0' to '9'.
constexpr Key KeyOf(char character) {
    return character <= '9' ? Key(int(Key::Digit0) + character - '0') : Key(int(Key::A) + character - 'A');
}

struct KeyInput {
    Key key = Key::Back;
    bool isDown = true;
    bool isRepeat = false;
};

// Text for the input field that has the focus, in UTF-8.
struct TextInput {
    std::string text;
};

using InputEvent = std::variant<PointerInput, KeyInput, TextInput>;

struct InputQueue {
    static void Push(InputEvent event);
    // Everything since the last call, in order. The list is valid until the next call.
    static const std::vector<InputEvent>& Take();

    // Whether text is wanted: the window then shows the on-screen keyboard, if the device has one.
    static bool WantsText();
    static void SetWantsText(bool wants);
    // Where it appears, in pixels: what the device opens to help with the typing stands beside it.
    static const Rect& GetTextPlace();
    static void SetTextPlace(const Rect& place);
};

} // namespace engine
