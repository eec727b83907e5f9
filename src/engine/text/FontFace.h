// One font file, read by FreeType and shaped by HarfBuzz.
#pragma once
#include "engine/text/DistanceField.h"

#include <memory>
#include <string>
#include <vector>

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

// Faces are shared by the fonts that name their file, and kept once they are open.
class FontFace {
public:
    // Looks in the game's own fonts, in the installed packages and in the system's fonts. None, with one line in the log, for a
    // file that is missing or broken.
    static const FontFace* Open(const std::string& file);
    // Begins with it on another thread.
    static void OpenAhead(const std::string& file);

    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    bool HasCharacter(char32_t character) const;
    // Measures in units of the font, of which an em has GetUnitsPerEm.
    hb_font_t* GetShaper() const { return m_shaper; }
    float GetUnitsPerEm() const { return m_unitsPerEm; }
    float GetCapHeight() const { return m_capHeight; } // in ems

    // The glyph as closed contours of short lines, in texels of a distance field. Empty for a space.
    void ReadOutline(uint32_t glyph, std::vector<OutlineLine>& outline) const;

private:
    FontFace(FT_FaceRec_* face, hb_font_t* shaper);

    FT_FaceRec_* m_face;
    hb_font_t* m_shaper;
    float m_unitsPerEm;
    float m_capHeight;
};

} // namespace engine
