/*
 * Looks for a character along a chain of font files, opening a file only when the search gets that
 * far. What was opened, or failed to open, is kept in mutable members, so even const calls change
 * a Font.
 */
#include "engine/text/Font.h"

#include "engine/text/FontFace.h"
#include "engine/text/Letters.h"

namespace engine {

Font::Font(std::vector<std::string> files, std::string boldName) : m_files(std::move(files)), m_boldName(std::move(boldName)) {}

const Font& Font::GetDefault() {
    static auto* font = new Asset<Font>("Bold");
    static const Font none({}, {});
    return *font ? **font : none;
}

const FontFace* Font::FindFace(char32_t character) const {
    const FontFace* first = nullptr;
    for (size_t i = 0; i < m_files.size(); ++i) {
        // A file that can't be opened leaves a null entry, so m_faces keeps the indices of m_files
        // and the file is not tried again.
        if (i == m_faces.size())
            m_faces.push_back(FontFace::Open(m_files[i]));
        if (!m_faces[i])
            continue;
        if (m_faces[i]->HasCharacter(character))
            return m_faces[i];
        first = first ? first : m_faces[i];
    }
    return first;
}

bool Font::Draws(std::string_view character) const {
    const char32_t letter = GetLetter(character);
    const FontFace* const face = letter ? FindFace(letter) : nullptr;
    return face && face->HasCharacter(letter);
}

const Font& Font::GetBold() const {
    if (m_boldName.empty())
        return *this;
    if (!m_bold)
        m_bold = Asset<Font>(m_boldName);
    // With the name cleared, later calls return early and ask for no asset.
    if (!m_bold)
        m_boldName.clear(); // it is logged
    return m_bold ? *m_bold : *this;
}

} // namespace engine
