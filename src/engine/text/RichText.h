// Texts with tags, taken apart into characters and what the tags around each say:
//     <b> <i> <u> <s> <color=#F2564F> <alpha=#80> <size=120%> <voffset=0.2em> <link=id> <sprite name="coin"> <noparse> <br>
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Maths.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Sprite;

// How one character looks, as far as it differs from the text around.
struct CharacterLook {
    Colour colour; // the text's own unless hasColour; its alpha always counts
    bool hasColour = false;
    bool bold = false;
    bool italic = false;
    bool underlined = false;
    bool struck = false;
    float scale = 1;
    float raise = 0; // in ems of the text's size
    int link = -1;   // index into RichText::links
    int sprite = -1; // index into RichText::sprites

    bool operator==(const CharacterLook&) const = default;
};

struct RichText {
    struct Options {
        bool readsTags = true; // and \n, \t, a doubled backslash; off: every character shows as it is written
        bool upperCase = false;
        float size = 40; // what a size in pixels is compared with
        CharacterLook look = {};
    };
    // What is no tag stays as it is written.
    void Parse(std::string_view text, const Options& options);

    static constexpr char32_t kPicture = 0xFFFC; // stands for an inline sprite

    std::vector<char32_t> characters;
    std::vector<uint32_t> lookOf; // a character's index into looks
    std::vector<CharacterLook> looks;
    std::vector<std::string> links;
    std::vector<Asset<Sprite>> sprites;
};

// The language that texts are written in, as "en", "el" or "zh-Hans". It decides about capitals, line ends and the forms of
// glyphs.
const std::string& GetTextLanguage();
void SetTextLanguage(std::string_view code);
// Chinese, Japanese or Korean.
bool IsTextEastAsian();

} // namespace engine
