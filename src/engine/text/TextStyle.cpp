/*
 * Ties the fields of a text style to their keys in the data, and finds the sprite that a tag in a
 * text names.
 */
#include "engine/text/TextStyle.h"

#include "engine/data/Json.h"
#include "engine/display/Sprite.h"
#include "engine/text/TextData.h"

#include <charconv>

namespace engine {

void TextStyle::Describe(Describer<TextStyle>& type) {
    type.Field<&TextStyle::font>("font")
        .Field<&TextStyle::size>("size")
        .Field<&TextStyle::lineHeight>("lineHeight")
        .Field<&TextStyle::colour>("colour")
        .Field<&TextStyle::outline>("outline")
        .Field<&TextStyle::outlineColour>("outlineColour")
        .Field<&TextStyle::shadow>("shadow")
        .Field<&TextStyle::shadowColour>("shadowColour")
        .Field<&TextStyle::shrinks>("shrinks")
        .Field<&TextStyle::smallestScale>("smallestScale")
        .Field<&TextStyle::wrap>("wrap");
}

Asset<Sprite> FindTextSprite(std::string_view nameOrIndex) {
    size_t index = 0;
    const char* end = nameOrIndex.data() + nameOrIndex.size();
    // Only a text that is a number to its end counts as an index: "12" is one, while "12a", "-1",
    // an empty text or a number too large for size_t is taken as a name. An index behind the list
    // gives none.
    if (const auto read = std::from_chars(nameOrIndex.data(), end, index); read.ec != std::errc() || read.ptr != end)
        return Asset<Sprite>(nameOrIndex);
    const std::vector<Json>& names = GetTextData("TextSprites").GetItems();
    return index < names.size() ? Asset<Sprite>(names[index].GetText()) : nullptr;
}

} // namespace engine
