/*
 * Turns a tagged text into glyphs and places them in lines within a box. SetText parses and shapes
 * once into m_items, measured in ems, so that trying another scale or width only needs new line
 * breaks. Arrange then chooses the scale, breaks, balances, cuts and places m_lines; Measure runs
 * the same search on m_measuredLines and leaves the arranged lines alone. SetText comes first, and
 * Arrange must have run before GetBounds, GetCharacterRect or FindLink, which read m_lines and
 * m_scale.
 */
#include "engine/text/TextLayout.h"

#include "engine/display/Sprite.h"
#include "engine/text/FontFace.h"

#include <hb.h>
#include <limits>
#include <unicode/brkiter.h>
#include <unicode/uchar.h>

namespace engine {

namespace {

constexpr float kPictureHeight = 1.2f; // of an inline sprite, in ems
// Measured sizes come back as room after a multiplication and a division; without this margin,
// rounding could push the last word onto a new line.
constexpr float kTolerance = 1.001f;   // a text fits into the room that it asked for
constexpr float kUnlimited = std::numeric_limits<float>::infinity();

// Marks and invisible characters go with the letter before them, whatever font has them.
bool JoinsBefore(char32_t character) {
    if (character < 0x80)
        return false;
    // Nonspacing marks, enclosing marks and format characters: U+0301, the combining acute, is of
    // the first kind, U+200D, the zero width joiner, of the last.
    constexpr uint32_t kJoining = U_GC_MN_MASK | U_GC_ME_MASK | U_GC_CF_MASK;
    return U_MASK(u_charType(UChar32(character))) & kJoining;
}

// Han characters in an English text are shaped as "zh-Hans", in a Japanese one as "ja"; Greek
// letters in a Greek text as "el".
hb_language_t GetShapingLanguage(hb_script_t script) {
    // These characters look different in each language; within other languages they are Chinese.
    return hb_language_from_string(script == HB_SCRIPT_HAN && !IsTextEastAsian() ? "zh-Hans" : GetTextLanguage().c_str(), -1);
}

// Keeps one breaker and makes a new one only when the language changes. It is shared, so a caller
// must set its own text before asking.
icu::BreakIterator* GetLineBreaker() {
    static std::string language;
    static std::unique_ptr<icu::BreakIterator> breaker;
    if (!breaker || language != GetTextLanguage()) {
        language = GetTextLanguage();
        UErrorCode error = U_ZERO_ERROR;
        breaker.reset(icu::BreakIterator::createLineInstance(icu::Locale(language.c_str()), error));
    }
    return breaker.get();
}

} // namespace

void TextLayout::SetText(std::string_view text, const TextStyle& style, RichText::Options options) {
    m_style = style;
    // Sizes in pixels within tags are compared with the style's size, whatever the caller's
    // options held.
    options.size = style.size;
    m_text.Parse(text, options);
    // Empty means not looked up yet; BreakLines fills it when it first gets a limited width.
    m_breakBefore.clear();
    m_items.clear();
    Shape(style.font ? *style.font : Font::GetDefault());
}

// Splits the text into runs that share a face, scale and raise, and shapes each as a whole.
// Colours and links don't split a run, as they don't change the glyphs' places.
void TextLayout::Shape(const Font& font) {
    const FontFace* main = font.FindFace('H');
    m_capHeight = main ? main->GetCapHeight() : 0.7f;
    m_dot = main ? MakeItem(*main, '.') : Item{};

    const std::vector<char32_t>& characters = m_text.characters;
    for (uint32_t begin = 0; begin < characters.size();) {
        const FontFace* face = FindFace(font, begin);
        uint32_t end = begin + 1;
        if (characters[begin] == RichText::kPicture) {
            AddPicture(begin);
        } else if (!face) {
            // A newline or a character that no font draws still gets an item, without width, so
            // that BreakLines meets the newline.
            m_items.push_back({nullptr, 0, begin, 0, {0, 0}, 1});
        } else {
            // A mark stays in the run of its letter even if another font would draw it. Newlines
            // and pictures end the run, because FindFace gives none for them.
            while (end < characters.size() && ShapesTogether(begin, end) &&
                   (JoinsBefore(characters[end]) || FindFace(font, end) == face))
                ++end;
            ShapeRun(*face, begin, end);
        }
        begin = end;
    }
}

// None for what no font draws.
const FontFace* TextLayout::FindFace(const Font& font, uint32_t character) const {
    const char32_t code = m_text.characters[character];
    if (code == '\n' || code == RichText::kPicture)
        return nullptr;
    return (GetLook(character).bold ? font.GetBold() : font).FindFace(code);
}

// ShapeRun takes scale and raise from a run's first character, so both must be equal throughout
// the run.
bool TextLayout::ShapesTogether(uint32_t a, uint32_t b) const {
    return GetLook(a).scale == GetLook(b).scale && GetLook(a).raise == GetLook(b).raise;
}

TextLayout::Item TextLayout::MakeItem(const FontFace& face, char32_t character) {
    hb_codepoint_t glyph = 0;
    hb_font_get_nominal_glyph(face.GetShaper(), character, &glyph);
    // Font units become ems: an advance of 500 at 1000 units per em is 0.5.
    const float advance = float(hb_font_get_glyph_h_advance(face.GetShaper(), glyph)) / face.GetUnitsPerEm();
    return {&face, glyph, 0, advance, {0, 0}, 1};
}

void TextLayout::ShapeRun(const FontFace& face, uint32_t begin, uint32_t end) {
    static hb_buffer_t* buffer = hb_buffer_create();
    // Letters are coloured and revealed one by one.
    static constexpr hb_feature_t kFeatures[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text and the range within it, so it sees the neighbouring
    // characters, and clusters come back as indices into the whole text.
    hb_buffer_add_codepoints(buffer, reinterpret_cast<const hb_codepoint_t*>(m_text.characters.data()),
                             int(m_text.characters.size()), begin, int(end - begin));
    // The guess finds the script from the characters, which the choice of language below needs.
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_language(buffer, GetShapingLanguage(hb_buffer_get_script(buffer)));
    hb_shape(face.GetShaper(), buffer, kFeatures, 1);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    const CharacterLook& look = GetLook(begin);
    const float unit = look.scale / face.GetUnitsPerEm();
    for (unsigned i = 0; i < count; ++i) {
        const Vector2 offset(float(positions[i].x_offset) * unit, float(positions[i].y_offset) * unit + look.raise);
        // Glyphs of one character share its cluster, by which BreakLines later keeps them
        // together.
        m_items.push_back(
            {&face, infos[i].codepoint, infos[i].cluster, float(positions[i].x_advance) * unit, offset, look.scale});
    }
}

void TextLayout::AddPicture(uint32_t character) {
    const CharacterLook& look = GetLook(character);
    const Sprite& sprite = *m_text.sprites[size_t(look.sprite)];
    const float shape = sprite.size.y > 0 ? sprite.size.x / sprite.size.y : 1;
    const float height = kPictureHeight * look.scale;
    // Centres the picture on the capitals. With a cap height of 0.7 and scale 1 it is 1.2 high and
    // starts at (0.7 - 1.2) / 2 = -0.25, so it reaches 0.25 beyond them at both ends.
    const Vector2 offset(0, (m_capHeight * look.scale - height) / 2 + look.raise);
    m_items.push_back({nullptr, 0, character, height * shape, offset, height});
}

void TextLayout::FindBreaks() const {
    const std::vector<char32_t>& characters = m_text.characters;
    // The extra entry keeps this from being empty after a lookup, even if there is no breaker;
    // then no place allows a break.
    m_breakBefore.assign(characters.size() + 1, 0);
    icu::UnicodeString text;
    for (const char32_t character : characters)
        text.append(UChar32(character == RichText::kPicture ? U'A' : character)); // a picture stays with its number
    icu::BreakIterator* breaker = GetLineBreaker();
    if (!breaker)
        return;
    breaker->setText(text);
    int32_t place = 0;
    for (size_t i = 0; i < characters.size(); ++i) {
        m_breakBefore[i] = breaker->isBoundary(place);
        // ICU counts in UTF-16 units: in a letter, an emoji beyond U+FFFF and a letter, the
        // characters start at 0, 1 and 3.
        place += U16_LENGTH(UChar32(characters[i]));
    }
}

bool TextLayout::IsSpace(const Item& item) const {
    return u_isUWhiteSpace(UChar32(m_text.characters[item.character]));
}

// Fills lines greedily, with the width in ems, and returns false if a word had to be split. There
// is at least one line, even for an empty text, and a newline at the end leaves an empty last
// line.
bool TextLayout::BreakLines(float width, std::vector<Line>& lines) const {
    bool keepsWords = true;
    lines.clear();
    if (width < kUnlimited && m_breakBefore.empty())
        FindBreaks();
    uint32_t begin = 0, breakAt = 0;
    float pen = 0;
    for (uint32_t i = 0; i < m_items.size(); ++i) {
        const Item& item = m_items[i];
        if (m_text.characters[item.character] == '\n') {
            lines.push_back(MakeLine(begin, i));
            begin = breakAt = i + 1;
            pen = 0;
            continue;
        }
        // The first item of a line is taken whatever its width, so each line gets on by at least
        // one item.
        if (width < kUnlimited && i > begin) {
            if (m_breakBefore[item.character] && item.character != m_items[i - 1].character)
                breakAt = i;
            // Spaces may hang over the edge, as MakeLine doesn't count them at a line's end. With
            // items 1 wide and a width of 4, "ab cd" overflows at d (4 + 1 > 4) and breaks before
            // c.
            if (pen + item.advance > width && !IsSpace(item)) {
                keepsWords &= breakAt > begin;
                const uint32_t end = breakAt > begin ? breakAt : i;
                lines.push_back(MakeLine(begin, end));
                begin = breakAt = end;
                pen = 0;
                // Items between the break and this one already stand on the new line, like the c
                // in that example.
                for (uint32_t moved = begin; moved < i; ++moved)
                    pen += m_items[moved].advance;
            }
        }
        pen += item.advance;
    }
    lines.push_back(MakeLine(begin, uint32_t(m_items.size())));
    return keepsWords;
}

TextLayout::Line TextLayout::MakeLine(uint32_t begin, uint32_t end) const {
    Line line{begin, end, 0, 0, 0};
    // An empty line keeps the height of plain text; others follow their largest character, even if
    // that is smaller than 1.
    float pen = 0, scale = begin == end ? 1.f : 0.f;
    for (uint32_t i = begin; i < end; ++i) {
        const Item& item = m_items[i];
        pen += item.advance;
        if (!IsSpace(item))
            line.width = pen;
        scale = std::max(scale, GetLook(item.character).scale);
    }
    // Puts the capitals in the middle of the line: line height 1.2 and cap height 0.7 give 0.95
    // above the baseline and 0.25 below.
    line.above = (m_style.lineHeight + m_capHeight) / 2 * scale;
    line.below = (m_style.lineHeight - m_capHeight) / 2 * scale;
    return line;
}

Vector2 TextLayout::GetExtent(const std::vector<Line>& lines) const {
    Vector2 extent(0, 0);
    for (const Line& line : lines) {
        extent.x = std::max(extent.x, line.width);
        extent.y += line.above + line.below;
    }
    return extent;
}

// The distance to neighbouring lines does not count at the upper and the lower end.
float TextLayout::GetNeededHeight(const std::vector<Line>& lines) const {
    // With a line height of 1.2, two plain lines need 2.4 - 0.2 = 2.2 ems.
    return GetExtent(lines).y - std::max(m_style.lineHeight - 1, 0.f);
}

// Leaves the chosen breaks in lines and returns the scale that goes with them, between smallest
// and 1.
float TextLayout::Fit(Vector2 room, std::vector<Line>& lines) const {
    room *= kTolerance / m_style.size;
    const float smallest = m_style.shrinks ? std::min(m_style.smallestScale, 1.f) : 1;
    BreakLines(kUnlimited, lines);
    const float width = GetExtent(lines).x;
    if (m_style.wrap != TextWrap::Always || width <= room.x) {
        const float scale = std::min({1.f, room.x / width, room.y / GetNeededHeight(lines)});
        // Keeps the unwrapped lines if shrinking is enough, if wrapping is off, or if only the
        // height is short, which wrapping can't help. A width of 12 ems in a room of 10 gives 10 /
        // 12 = 0.83.
        if (scale >= smallest || m_style.wrap == TextWrap::Never || width * smallest <= room.x)
            return std::max(scale, smallest);
    }
    constexpr float kStep = 0.05f;
    for (float scale = 1;; scale -= kStep) {
        // Lands exactly on smallest, which ends the loop: for 0.88 the tries are 1, 0.95, 0.9 and
        // 0.88. That last one is taken even if words are split or the height is too small.
        scale = std::max(scale, smallest);
        const bool keepsWords = BreakLines(room.x / scale, lines);
        if (scale == smallest || (keepsWords && GetNeededHeight(lines) * scale <= room.y))
            return scale;
    }
}

Vector2 TextLayout::Measure(float widthLimit) const {
    if (m_text.characters.empty())
        return {0, 0};
    // No limit on the height, so a text shrinks here only for its width.
    const float scale = Fit({widthLimit, kUnlimited}, m_measuredLines);
    return GetExtent(m_measuredLines) * (m_style.size * scale);
}

void TextLayout::Arrange(const Box& box) {
    m_scale = Fit({box.rect.width, box.rect.height}, m_lines);
    // Balancing breaks the lines anew and would undo the dots, so it goes before CutToFit.
    if (box.align == TextAlign::Centre)
        BalanceLines();
    const float em = m_style.size * m_scale;
    if (box.endsWithDots)
        CutToFit(Vector2(box.rect.width, box.rect.height) / em);
    const float free = box.rect.height - GetExtent(m_lines).y * em;
    // The enumerator counts halves of the free room: a value of 1 leaves the same above and below.
    // If the text is too high, free is negative and it spills over the edges.
    float top = box.rect.Top() - free * float(box.verticalAlign) / 2;
    for (Line& line : m_lines) {
        line.start.x = box.rect.x + (box.rect.width - line.width * em) * float(box.align) / 2;
        // The start is on the baseline, and y grows upwards: at 40 pixels per em, 0.95 above puts
        // it 38 below the line's top.
        line.start.y = top - line.above * em;
        top -= (line.above + line.below) * em;
    }
}

// As many lines as before, in the narrowest room that does: no word stands alone in the last one.
void TextLayout::BalanceLines() {
    constexpr int kSteps = 5;
    if (m_lines.size() < 2)
        return;
    // Halves the range at each step. From a width of 10 it tries 7.5, then 6.25 if that did or
    // 8.75 if not; m_lines keeps the last breaks that did.
    float wide = GetExtent(m_lines).x, narrow = wide / 2;
    for (int step = 0; step < kSteps; ++step) {
        const float middle = (wide + narrow) / 2;
        const bool fits = BreakLines(middle, m_measuredLines) && m_measuredLines.size() == m_lines.size();
        if (fits)
            m_lines.swap(m_measuredLines);
        (fits ? wide : narrow) = middle;
    }
}

void TextLayout::CutToFit(Vector2 room) {
    room *= kTolerance;
    const size_t count = m_lines.size();
    while (m_lines.size() > 1 && GetNeededHeight(m_lines) > room.y)
        m_lines.pop_back();
    // After lines were dropped, the last one left gets dots even if it fits, to show that text is
    // missing.
    for (Line& line : m_lines)
        if (line.width > room.x || (m_lines.size() < count && &line == &m_lines.back()))
            Shorten(line, room.x);
}

void TextLayout::Shorten(Line& line, float width) {
    const float dots = m_dot.advance * kDots;
    // Drops items until the dots fit and follow no space: dots 0.75 wide in a room of 5 leave 4.25
    // for the text. In a very narrow room only the dots remain.
    while (line.end > line.begin && (line.width + dots > width || IsSpace(m_items[line.end - 1])))
        line = MakeLine(line.begin, line.end - 1);
    line.width += dots;
    line.hasDots = true;
}

TextLayout::Item TextLayout::GetDot(const Line& line) const {
    Item dot = m_dot;
    // A dot borrows the last character left on its line and so has that character's look.
    dot.character = line.end > line.begin ? m_items[line.end - 1].character : 0;
    return dot;
}

Rect TextLayout::GetBounds() const {
    if (m_text.characters.empty())
        return {};
    const float em = m_style.size * m_scale;
    // Starts inside out, so the first line sets all four edges.
    Vector2 low(kUnlimited), high(-kUnlimited);
    for (const Line& line : m_lines) {
        const Rect rect = line.GetRect(em);
        low = glm::min(low, Vector2(rect.x, rect.y));
        high = glm::max(high, Vector2(rect.Right(), rect.Top()));
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect TextLayout::GetCharacterRect(size_t character) const {
    const auto startsAfter = [&](const Line& line) {
        return line.begin >= m_items.size() || m_items[line.begin].character > character;
    };
    // Starts at the second line, so there is a line before whatever it finds.
    const auto next = std::find_if(m_lines.begin() + 1, m_lines.end(), startsAfter);
    const Line& line = next == m_lines.end() && character >= GetCharacterCount() ? m_lines.back() : next[-1];
    Rect rect = line.GetRect(m_style.size * m_scale);
    rect.width = 0;
    VisitGlyphs(line, [&](const Glyph& glyph) {
        // The last glyph at or before the character counts, so a mark without a glyph of its own
        // gets its letter's place.
        if (glyph.character > character)
            return;
        rect.x = glyph.origin.x;
        rect.width = glyph.advance;
    });
    if (character < GetCharacterCount() && m_text.characters[character] != '\n')
        return rect;
    // A newline has no width: its rectangle is the right edge of the glyph before it, as for a
    // caret.
    return {rect.Right(), rect.y, 0, rect.height};
}

const std::string* TextLayout::FindLink(Vector2 point) const {
    const std::string* found = nullptr;
    const float em = m_style.size * m_scale;
    for (const Line& line : m_lines) {
        const Rect rect = line.GetRect(em);
        // The lower edge belongs to the line and the upper one doesn't, so a point where two lines
        // touch is in one of them only.
        if (point.y < rect.y || point.y >= rect.Top())
            continue;
        VisitGlyphs(line, [&](const Glyph& glyph) {
            const int link = GetLook(glyph.character).link;
            // The id found belongs to m_text, so the pointer holds only until the next SetText.
            if (link >= 0 && point.x >= glyph.origin.x && point.x < glyph.origin.x + glyph.advance)
                found = &m_text.links[size_t(link)];
        });
    }
    return found;
}

} // namespace engine
