// A text on a canvas.
#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/core/Delegate.h"
#include "engine/text/TextMesh.h"

#include <span>

namespace engine {

class Text final : public Graphic {
public:
    static void Describe(Describer<Text>& type);
    Text();

    // What was written. It may hold terms such as "<PLAY>", which the localiser turns into words, and the tags of RichText.h.
    const std::string& GetText() const { return m_text; }
    // The same text again costs nothing.
    void SetText(std::string_view text);
    // What is shown: localised, with its tags.
    const std::string& GetShownText();

    // Looks like all texts of that role. Single values may be set differently after it.
    void SetStyle(Asset<TextStyle> style);
    const Asset<TextStyle>& GetStyle() const { return m_role; }
    const Asset<Font>& GetFont() const { return m_style.font; }
    void SetFont(Asset<Font> font) { Set(m_style.font, std::move(font)); }
    float GetSize() const { return m_style.size; }
    void SetSize(float size) { Set(m_style.size, std::max(size, 1.f)); }
    float GetLineHeight() const { return m_style.lineHeight; }
    void SetLineHeight(float ems) { Set(m_style.lineHeight, ems); }
    float GetOutline() const { return m_style.outline; }
    void SetOutline(float width) { Set(m_style.outline, width); }
    const Colour& GetOutlineColour() const { return m_style.outlineColour; }
    void SetOutlineColour(const Colour& colour) { Set(m_style.outlineColour, colour); }
    Vector2 GetShadow() const { return m_style.shadow; }
    void SetShadow(Vector2 offset) { Set(m_style.shadow, offset); }
    const Colour& GetShadowColour() const { return m_style.shadowColour; }
    void SetShadowColour(const Colour& colour) { Set(m_style.shadowColour, colour); }
    bool Shrinks() const { return m_style.shrinks; }
    void SetShrinks(bool shrinks) { Set(m_style.shrinks, shrinks); }
    float GetSmallestScale() const { return m_style.smallestScale; }
    void SetSmallestScale(float scale) { Set(m_style.smallestScale, std::max(scale, 0.05f)); }
    TextWrap GetWrap() const { return m_style.wrap; }
    void SetWrap(TextWrap wrap) { Set(m_style.wrap, wrap); }

    TextAlign GetAlign() const { return m_align; }
    void SetAlign(TextAlign align) { Set(m_align, align); }
    TextVerticalAlign GetVerticalAlign() const { return m_verticalAlign; }
    void SetVerticalAlign(TextVerticalAlign align) { Set(m_verticalAlign, align); }
    // Whether a text that is too long ends with dots; otherwise it reaches beyond its rectangle.
    bool EndsWithDots() const { return m_endsWithDots; }
    void SetEndsWithDots(bool ends) { Set(m_endsWithDots, ends); }

    // Off: the text shows exactly as it is written, terms and tags included. For names that players chose.
    bool IsRichText() const { return m_options.readsTags; }
    void SetRichText(bool isRich);
    bool IsUpperCase() const { return m_options.upperCase; }
    void SetUpperCase(bool isUpper) { Set(m_options.upperCase, isUpper); }
    bool IsUnderlined() const { return m_options.look.underlined; }
    void SetUnderlined(bool isUnderlined) { Set(m_options.look.underlined, isUnderlined); }
    bool IsStruck() const { return m_options.look.struck; }
    void SetStruck(bool isStruck) { Set(m_options.look.struck, isStruck); }

    // Shows only that many characters; the others keep their room.
    int GetVisibleCharacters() const { return m_visibleCharacters; }
    void SetVisibleCharacters(int count);
    // Without tags; an inline sprite counts as one.
    int GetCharacterCount();

    // Where everything stands, in the space of the rectangle.
    const TextLayout& GetLayout();
    // The id of the link at a point of the rectangle's space, or none.
    const std::string* FindLink(Vector2 point) { return GetLayout().FindLink(point); }
    Vector2 GetPreferredSize(float widthLimit) override;

    // Called whenever the triangles were made: it may move them.
    using MeshChange = Delegate<CanvasMesh&, std::span<const TextMesh::Quad>>;
    void SetMeshChange(MeshChange change);

    // Turns what was written into what is shown, in the player's language; without one, terms are translated and that is all. Only
    // texts with a '<' are asked about.
    using Localiser = std::string (*)(const Text& text, std::string_view written);
    static void SetLocaliser(Localiser localiser);
    // Asks the localiser again, after something changed that the text speaks of.
    void Localise();
    // The same for all texts.
    static void SetLanguage(std::string_view code);

protected:
    void Build(CanvasMesh& mesh) override;

private:
    template <class T, class U>
    void Set(T& member, U&& value) {
        if (member == value)
            return;
        member = std::forward<U>(value);
        MarkTextChanged();
    }
    void MarkTextChanged();
    void Refresh();

    std::string m_text;
    std::string m_shown;
    Asset<TextStyle> m_role;
    TextStyle m_style;
    RichText::Options m_options;
    TextAlign m_align = TextAlign::Centre;
    TextVerticalAlign m_verticalAlign = TextVerticalAlign::Middle;
    bool m_endsWithDots = false;
    bool m_needsWords = false; // the localiser has to be asked
    bool m_needsShaping = false;
    bool m_isArranged = false; // in m_box
    int m_visibleCharacters = 99999;
    TextLayout m_layout;
    TextLayout::Box m_box;
    MeshChange m_meshChange;
    std::vector<TextMesh::Quad> m_quads;
};

} // namespace engine
