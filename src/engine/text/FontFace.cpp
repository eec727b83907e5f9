/*
 * Opens font files with FreeType, wraps each in a HarfBuzz font for measuring, and turns glyphs
 * into lines for distance fields. OpenAhead starts reading a file on another thread and leaves a
 * future under its name. Open waits for that result or reads the file itself, then keeps the face
 * for later calls. ReadOutline sends the curves of a glyph through FreeType's callbacks into a
 * Flattener. The maps behind Open and OpenAhead have no lock, so both belong on one thread.
 */
#include "engine/text/FontFace.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <future>
#include <hb-ft.h>
#include <hb-ot.h>
#include <map>

namespace engine {

namespace {

// The first folder with the file wins, so the game's own fonts go before those of the system. With
// the error code, a folder that can't be read counts as one without the file instead of throwing.
std::filesystem::path FindFile(const std::string& file) {
    const std::filesystem::path& content = Folders::GetContent();
    for (const std::filesystem::path& folder :
         {content / "fonts", content.parent_path() / "node_modules", std::filesystem::path("/usr/share/fonts")}) {
        std::error_code ignored;
        if (std::filesystem::is_regular_file(folder / file, ignored))
            return folder / file;
    }
    return {};
}

// None for a broken one. Each has a library of its own, so that any thread may open it.
FT_Face ReadFace(const std::filesystem::path& path) {
    // The library has to outlive its face, so it is destroyed only on failure. That also frees a
    // face that did open but can't be scaled or has no em. The pixel size set here makes one em
    // kTexelsPerEm texels high, which is why outlines arrive in texels.
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    FT_Init_FreeType(&library);
    if (FT_New_Face(library, path.c_str(), 0, &face) == 0 && FT_IS_SCALABLE(face) && face->units_per_EM != 0 &&
        FT_Set_Pixel_Sizes(face, 0, DistanceField::kTexelsPerEm) == 0)
        return face;
    FT_Done_FreeType(library);
    return nullptr;
}

std::map<std::string, std::future<FT_Face>>& FacesAhead() {
    static auto* const faces = new std::map<std::string, std::future<FT_Face>>;
    return *faces;
}

// Collects an outline as lines. Curves are cut so finely that no texel sees the difference.
class Flattener {
public:
    explicit Flattener(std::vector<OutlineLine>& lines) : m_lines(lines) {}

    void MoveTo(Vector2 point) {
        // Ends the contour before. At the first call start and place are both the origin, so
        // nothing is added.
        Close();
        m_start = m_at = point;
    }
    void LineTo(Vector2 point) {
        // Leaves out lines without length, such as the closing one of a contour that already ended
        // at its start.
        if (point != m_at)
            m_lines.push_back({m_at, point});
        m_at = point;
    }
    void CurveTo(Vector2 control, Vector2 end) {
        const Vector2 start = m_at;
        // A quadratic strays from its chord by a quarter of this bend at most, and n steps divide
        // that by n squared. A bend of (1.2, 0) gives 0.3, ten times the tolerance; the root is
        // 3.16, so it takes 4 steps.
        const int steps = CountSteps(start - control * 2.f + end);
        for (int i = 1; i <= steps; ++i) {
            const float t = float(i) / float(steps), s = 1 - t;
            LineTo(start * (s * s) + control * (2 * s * t) + end * (t * t));
        }
    }
    void CurveTo(Vector2 first, Vector2 second, Vector2 end) {
        const Vector2 start = m_at;
        const Vector2 bends[] = {start - first * 2.f + second, first - second * 2.f + end};
        // With the same bend a cubic may stray three times as far as a quadratic. That asks for
        // 1.73 times the steps, and 2 covers it.
        const int steps = 2 * std::max(CountSteps(bends[0]), CountSteps(bends[1]));
        for (int i = 1; i <= steps; ++i) {
            const float t = float(i) / float(steps), s = 1 - t;
            LineTo(start * (s * s * s) + first * (3 * s * s * t) + second * (3 * s * t * t) + end * (t * t * t));
        }
    }
    void Close() { LineTo(m_start); }

private:
    static int CountSteps(Vector2 bend) {
        constexpr float kTolerance = 0.03f; // texels
        const float deviation = (std::abs(bend.x) + std::abs(bend.y)) / 4;
        return 1 + std::min(int(std::sqrt(deviation / kTolerance)), 30);
    }

    std::vector<OutlineLine>& m_lines;
    Vector2 m_start{0, 0};
    Vector2 m_at{0, 0};
};

Vector2 ToPoint(const FT_Vector* point) {
    // FreeType counts in 64ths of a pixel: 96 is 1.5.
    return {float(point->x) / 64, float(point->y) / 64};
}
Flattener& ToFlattener(void* user) {
    return *static_cast<Flattener*>(user);
}

// Each callback returns 0 to go on; anything else would end the walk through the outline.
constexpr FT_Outline_Funcs kFlatten = {
    .move_to =
        [](const FT_Vector* to, void* user) {
            ToFlattener(user).MoveTo(ToPoint(to));
            return 0;
        },
    .line_to =
        [](const FT_Vector* to, void* user) {
            ToFlattener(user).LineTo(ToPoint(to));
            return 0;
        },
    .conic_to =
        [](const FT_Vector* control, const FT_Vector* to, void* user) {
            ToFlattener(user).CurveTo(ToPoint(control), ToPoint(to));
            return 0;
        },
    .cubic_to =
        [](const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* user) {
            ToFlattener(user).CurveTo(ToPoint(first), ToPoint(second), ToPoint(to));
            return 0;
        },
    .shift = 0,
    .delta = 0,
};

} // namespace

void FontFace::OpenAhead(const std::string& file) {
    const std::filesystem::path path = FindFile(file);
    // Only the first call for a name starts a read. A missing file gets an entry without a future,
    // and it is left to Open to log it.
    const auto [face, isNew] = FacesAhead().try_emplace(file);
    if (isNew && !path.empty())
        face->second = std::async(std::launch::async, &ReadFace, path);
}

const FontFace* FontFace::Open(const std::string& file) {
    static auto* faces = new std::map<std::string, std::unique_ptr<FontFace>>;
    const auto [entry, isNew] = faces->try_emplace(file);
    // A failed file keeps its null entry, so it is logged once and not read again.
    if (!isNew)
        return entry->second.get();
    const std::filesystem::path path = FindFile(file);
    if (path.empty()) {
        LogError("No font file \"" + file + "\"");
        return nullptr;
    }
    // Where there was no entry this adds one, so an OpenAhead that comes too late starts no second
    // read.
    std::future<FT_Face>& ahead = FacesAhead()[file];
    const FT_Face face = ahead.valid() ? ahead.get() : ReadFace(path);
    if (!face) {
        LogError("The font file \"" + file + "\" is broken");
        return nullptr;
    }
    // HarfBuzz takes its own reference to the FreeType face, and the font one to the tables, so
    // the local one can go.
    hb_face_t* tables = hb_ft_face_create_referenced(face);
    hb_font_t* shaper = hb_font_create(tables);
    hb_face_destroy(tables);
    entry->second.reset(new FontFace(face, shaper));
    return entry->second.get();
}

FontFace::FontFace(FT_FaceRec_* face, hb_font_t* shaper) : m_face(face), m_shaper(shaper), m_unitsPerEm(face->units_per_EM) {
    hb_position_t height = 0;
    // A new HarfBuzz font is scaled to its units per em, so the height comes in font units: 1400
    // of 2000 gives 0.7 em. Fonts that don't state it get an estimate.
    hb_ot_metrics_get_position_with_fallback(shaper, HB_OT_METRICS_TAG_CAP_HEIGHT, &height);
    m_capHeight = float(height) / m_unitsPerEm;
}

FontFace::~FontFace() {
    hb_font_destroy(m_shaper);
    FT_Done_Face(m_face);
}

bool FontFace::HasCharacter(char32_t character) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(m_shaper, character, &glyph);
}

void FontFace::ReadOutline(uint32_t glyph, std::vector<OutlineLine>& outline) const {
    outline.clear();
    // Hinting would bend the shape to the pixels of this one size, though the field is shown at
    // many. A glyph that fails to load ends like a space, with an empty outline.
    if (FT_Load_Glyph(m_face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        m_face->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return;
    Flattener flattener(outline);
    FT_Outline_Decompose(&m_face->glyph->outline, &kFlatten, &flattener);
    flattener.Close();
}

} // namespace engine
