/*
 * Turns the command line into an Options, or into nothing if a part of it cannot be read. Parse
 * goes from left to right: a switch stands alone and sets its flag, while another name takes the
 * argument after it as its value and goes to Set. Set picks the field and, where text is not
 * enough, a parser that returns false for what it does not accept. The first false ends the work
 * with a line in the log, so fields that a failed parser has half filled never reach the caller.
 */
#include "app/game/Options.h"

#include "engine/core/Log.h"

#include <charconv>
#include <string_view>

namespace game {

namespace {

constexpr std::string_view kHelp = R"(The game. Without arguments it starts as a player sees it.
  --headless         runs without a window, as fast as it can, 60 frames to the second
  --scene NAME       opens content/scenes/NAME.json instead
  --level POOL:N     plays a level, such as Chapter1:3
  --tutorial NAME    with one of these: that tutorial may begin there, and no other
  --size WxH         size of the window or the picture in pixels
  --safe-area L,T,R,B  pixels at the left, top, right and bottom that a notch or a bar covers
  --seed N           chance repeats itself
  --frames N         ends after that many frames
  --input FILE       plays a script of taps and drags (see engine/canvas/InputScript.h)
  --screenshot FILE  saves the last frame as a PNG picture
  --stats            tells at the end what drawing the screen takes
  --data DIR         the player's folder
  --backend URL      plays with that backend, or with "none")";

// The whole text has to be the number: "12x" stops before the x and fails, as does an empty text.
// "-1" is refused for signed types by the last test and for unsigned ones by from_chars.
template <class Number>
bool ParseNumber(std::string_view text, Number& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() && number >= 0;
}

bool ParseSize(std::string_view text, Options& options) {
    static constexpr int kLargest = 8192;
    const size_t cross = text.find('x');
    // "540x960" gives 540 and 960. "1x2x3" fails, since "2x3" is no number. Zero is refused
    // because in Options it stands for a size that the display decides.
    return cross != std::string_view::npos && ParseNumber(text.substr(0, cross), options.width) &&
           ParseNumber(text.substr(cross + 1), options.height) && options.width > 0 && options.height > 0 &&
           options.width <= kLargest && options.height <= kLargest;
}

bool ParseSafeArea(std::string_view text, Options& options) {
    std::array<int, 4> margins{};
    for (int& margin : margins) {
        // Without another comma the rest of the text is the number. After "1,2,3" the fourth
        // margin finds an empty text and fails; a fifth number is left over and fails at the end.
        const size_t comma = std::min(text.find(','), text.size());
        if (!ParseNumber(text.substr(0, comma), margin))
            return false;
        text.remove_prefix(std::min(comma + 1, text.size()));
    }
    options.safeMargins = margins;
    return text.empty();
}

bool ParseLevel(std::string_view text, Options& options) {
    const size_t colon = text.find(':');
    if (colon == std::string_view::npos || !ParseNumber(text.substr(colon + 1), options.level))
        return false;
    options.levelPool = text.substr(0, colon);
    // A level is played in this scene, so --level also sets it. If --scene comes later on the
    // line, it replaces this.
    options.scene = "Game";
    return options.level > 0;
}

// Gives the flag to set, or null for a name that is not a switch; Parse then reads a value for it.
bool* FindSwitch(Options& options, std::string_view name) {
    if (name == "--help")
        return &options.wantsHelp;
    if (name == "--headless")
        return &options.headless;
    return name == "--stats" ? &options.wantsStats : nullptr;
}

// Returns false for an unknown name and for a bad value. A missing value arrives as an empty text,
// which the fields for text refuse.
bool Set(Options& options, std::string_view name, std::string_view value) {
    if (name == "--scene")
        return !(options.scene = value).empty();
    if (name == "--tutorial")
        return !(options.tutorial = value).empty();
    if (name == "--level")
        return ParseLevel(value, options);
    if (name == "--size")
        return ParseSize(value, options);
    if (name == "--safe-area")
        return ParseSafeArea(value, options);
    if (name == "--seed")
        return ParseNumber(value, options.seed.emplace());
    if (name == "--frames")
        return ParseNumber(value, options.frames);
    if (name == "--input")
        return !(options.input = value).empty();
    if (name == "--screenshot")
        return !(options.screenshot = value).empty();
    if (name == "--data")
        return !(options.data = value).empty();
    // "none" is kept as an empty text, which differs from no value at all: that leaves the build's
    // own backend. The second test lets this one empty text through.
    if (name == "--backend")
        return !(options.backend = value == "none" ? "" : value)->empty() || value == "none";
    return false;
}

} // namespace

void Options::PrintHelp() {
    engine::Log(kHelp);
}

std::optional<Options> Options::Parse(std::span<char* const> arguments) {
    Options options;
    // Argument 0 is the program itself.
    for (size_t i = 1; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        if (bool* const choice = FindSwitch(options, name)) {
            *choice = true;
            continue;
        }
        const std::string_view value = i + 1 < arguments.size() ? arguments[i + 1] : std::string_view();
        if (!Set(options, name, value)) {
            engine::LogError("\"" + std::string(name) + " " + std::string(value) + "\" makes no sense. --help tells what does.");
            return std::nullopt;
        }
        // Steps over the value that was just used.
        ++i;
    }
    return options;
}

} // namespace game
