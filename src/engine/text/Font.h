// Typefaces by name, as styles and scenes ask for them.
#pragma once
#include "engine/core/Asset.h"

#include <string>
#include <vector>

namespace engine {

class FontFace;

// A chain of font files: what one has no glyph for is taken from the next. content/data/Fonts.json names them.
class Font {
public:
    Font(std::vector<std::string> files, std::string boldName);

    // What texts use that name no font, or one that is missing.
    static const Font& GetDefault();

    // The first file that has the character, else the first that can be read. None when the whole chain is missing.
    const FontFace* FindFace(char32_t character) const;
    // Whether a reader sees anything of that character, which may have accents.
    bool Draws(std::string_view character) const;
    // What <b> switches to; itself when there is nothing heavier.
    const Font& GetBold() const;

private:
    std::vector<std::string> m_files;
    mutable std::string m_boldName;
    // Opened in order, and only as far as texts need them.
    mutable std::vector<const FontFace*> m_faces;
    mutable Asset<Font> m_bold;
};

} // namespace engine
