// How texts look by their role on the screen: "Title", "Button", "Body" ... content/data/TextStyles.json has them all.
#pragma once
#include "engine/core/Describe.h"
#include "engine/text/Font.h"

namespace engine {

class Sprite;

enum class TextWrap : uint8_t {
    Never,
    WhenTooSmall, // only when the text does not fit into one line at its smallest size
    Always,
};

// Lengths are in canvas units.
struct TextStyle {
    static void Describe(Describer<TextStyle>& type);

    Asset<Font> font; // none: the default one
    float size = 40;
    float lineHeight = 1.36f; // in ems
    Colour colour = Colour::FromRgb(0x43213C);
    float outline = 0; // whole width at that size: half of it shows. It shrinks with the text
    Colour outlineColour = Colour::FromRgb(0x052B36);
    Vector2 shadow{0, 0}; // how far it is away; 0, 0 for none
    Colour shadowColour = Colour::FromRgb(0x041E28, 0.5f);
    bool shrinks = false;        // to fit into its rectangle
    float smallestScale = 0.75f; // how far
    TextWrap wrap = TextWrap::Always;
};

template <>
struct EnumerationNames<TextWrap> {
    static constexpr EnumerationValue values[] = {{"Never", 0}, {"WhenTooSmall", 1}, {"Always", 2}};
};

// The picture that a sprite tag means: by name, or by its index in content/data/TextSprites.json.
Asset<Sprite> FindTextSprite(std::string_view nameOrIndex);

} // namespace engine
