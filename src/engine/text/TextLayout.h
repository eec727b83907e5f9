// Sets a text in a rectangle: glyphs, lines, size. It needs no screen, so a text is as large in a test as on a phone.
#pragma once
#include "engine/text/RichText.h"
#include "engine/text/TextStyle.h"

#include <span>

namespace engine {

// How many halves of the free room lie before the text.
enum class TextAlign : uint8_t { Left, Centre, Right };
enum class TextVerticalAlign : uint8_t { Top, Middle, Bottom };

template <>
struct EnumerationNames<TextAlign> {
    static constexpr EnumerationValue values[] = {{"Left", 0}, {"Centre", 1}, {"Right", 2}};
};
template <>
struct EnumerationNames<TextVerticalAlign> {
    static constexpr EnumerationValue values[] = {{"Top", 0}, {"Middle", 1}, {"Bottom", 2}};
};

// Capitals stand in the middle of their line, and lines of one size at equal distances.
class TextLayout {
public:
    struct Box {
        Rect rect;
        TextAlign align = TextAlign::Left;
        TextVerticalAlign verticalAlign = TextVerticalAlign::Top;
        bool endsWithDots = false; // where it doesn't fit; otherwise it reaches beyond the rectangle

        bool operator==(const Box&) const = default;
    };
    struct Glyph {
        const FontFace* face; // none for an inline sprite
        uint32_t glyph;
        uint32_t character; // the first one that it shows
        Vector2 origin;     // on the baseline
        float advance;
        float size; // of an em
    };

    void SetText(std::string_view text, const TextStyle& style, RichText::Options options);
    // The room that it takes where it may be that wide.
    Vector2 Measure(float widthLimit) const;
    void Arrange(const Box& box);

    const RichText& GetText() const { return m_text; }
    const CharacterLook& GetLook(uint32_t character) const { return m_text.looks[m_text.lookOf[character]]; }
    // Of the characters that show, without tags.
    size_t GetCharacterCount() const { return m_text.characters.size(); }
    // How far it was shrunk to fit, up to 1.
    float GetScale() const { return m_scale; }
    size_t GetLineCount() const { return m_lines.size(); }
    Rect GetBounds() const;
    // As high as its line, from where the character begins to where it ends. The place behind the last one has no width.
    Rect GetCharacterRect(size_t character) const;
    // The id of the link at that point, or none.
    const std::string* FindLink(Vector2 point) const;

    template <class Visitor>
    void VisitGlyphs(Visitor&& visit) const {
        for (const Line& line : m_lines)
            VisitGlyphs(line, visit);
    }

private:
    static constexpr int kDots = 3;
    struct Item { // in ems of the text's size
        const FontFace* face;
        uint32_t glyph;
        uint32_t character;
        float advance;
        Vector2 offset;
        float scale;
    };
    struct Line {
        uint32_t begin, end; // its items
        float width;         // without spaces at the end
        float above, below;  // of the baseline, in ems
        bool hasDots = false;
        Vector2 start{0, 0}; // of the baseline

        Rect GetRect(float em) const { return {start.x, start.y - below * em, width * em, (above + below) * em}; }
    };

    template <class Visitor>
    void VisitGlyphs(const Line& line, Visitor&& visit) const {
        const float em = m_style.size * m_scale;
        Vector2 pen = line.start;
        const auto place = [&](const Item& item) {
            visit(Glyph{item.face, item.glyph, item.character, pen + item.offset * em, item.advance * em, item.scale * em});
            pen.x += item.advance * em;
        };
        for (uint32_t i = line.begin; i < line.end; ++i)
            place(m_items[i]);
        for (int i = 0; line.hasDots && i < kDots; ++i)
            place(GetDot(line));
    }

    void Shape(const Font& font);
    void ShapeRun(const FontFace& face, uint32_t begin, uint32_t end);
    void AddPicture(uint32_t character);
    const FontFace* FindFace(const Font& font, uint32_t character) const;
    bool ShapesTogether(uint32_t a, uint32_t b) const;
    static Item MakeItem(const FontFace& face, char32_t character);
    void FindBreaks() const;
    bool IsSpace(const Item& item) const;
    // False when a word had to be cut.
    bool BreakLines(float width, std::vector<Line>& lines) const;
    Line MakeLine(uint32_t begin, uint32_t end) const;
    Vector2 GetExtent(const std::vector<Line>& lines) const;
    float GetNeededHeight(const std::vector<Line>& lines) const;
    // Breaks lines for that room and gives the scale at which they fit.
    float Fit(Vector2 room, std::vector<Line>& lines) const;
    void BalanceLines();
    void CutToFit(Vector2 room);
    Item GetDot(const Line& line) const; // looks like the character before it
    void Shorten(Line& line, float width);

    RichText m_text;
    TextStyle m_style;
    float m_capHeight = 0;
    std::vector<Item> m_items;
    Item m_dot{};
    std::vector<Line> m_lines;
    float m_scale = 1;
    mutable std::vector<uint8_t> m_breakBefore; // a character; empty until a line has to be broken
    mutable std::vector<Line> m_measuredLines;
};

} // namespace engine
