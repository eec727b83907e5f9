/*
 * Holds a text's words and style and does the costly work late, when its result is asked for.
 * Setters store values and raise flags: m_needsWords for the words, m_needsShaping for the glyphs,
 * while m_isArranged tells whether the lines still suit m_box. Build goes through GetLayout,
 * Refresh and GetShownText, and each stage works only if its flag asks for it. Whatever changes
 * the words must go through Localise, whatever changes the glyphs through MarkTextChanged.
 */
#include "engine/text/Text.h"

#include "engine/canvas/Layout.h"
#include "engine/data/Translations.h"

namespace engine {

namespace {
Text::Localiser g_localiser = nullptr;
}

void Text::Describe(Describer<Text>& type) {
    // The style comes first because SetStyle overwrites all of m_style and the colour; single
    // values set after it survive a copy.
    type.Base<Graphic>()
        .Property<&Text::GetStyle, &Text::SetStyle>("style", Marks::SetsOthers)
        .Property<&Text::GetColour, &Text::SetColour>("colour") // again: copies set members in this order
        .Property<&Text::GetText, &Text::SetText>("text")
        .Property<&Text::GetFont, &Text::SetFont>("font")
        .Property<&Text::GetSize, &Text::SetSize>("size")
        .Property<&Text::GetLineHeight, &Text::SetLineHeight>("lineHeight")
        .Property<&Text::GetOutline, &Text::SetOutline>("outline")
        .Property<&Text::GetOutlineColour, &Text::SetOutlineColour>("outlineColour")
        .Property<&Text::GetShadow, &Text::SetShadow>("shadow")
        .Property<&Text::GetShadowColour, &Text::SetShadowColour>("shadowColour")
        .Property<&Text::Shrinks, &Text::SetShrinks>("shrinks")
        .Property<&Text::GetSmallestScale, &Text::SetSmallestScale>("smallestScale")
        .Property<&Text::GetWrap, &Text::SetWrap>("wrap")
        .Property<&Text::GetAlign, &Text::SetAlign>("align")
        .Property<&Text::GetVerticalAlign, &Text::SetVerticalAlign>("verticalAlign")
        .Property<&Text::EndsWithDots, &Text::SetEndsWithDots>("endsWithDots")
        .Property<&Text::IsRichText, &Text::SetRichText>("richText")
        .Property<&Text::IsUpperCase, &Text::SetUpperCase>("upperCase")
        .Property<&Text::IsUnderlined, &Text::SetUnderlined>("underlined")
        .Property<&Text::IsStruck, &Text::SetStruck>("struck")
        .Property<&Text::GetVisibleCharacters, &Text::SetVisibleCharacters>("visibleCharacters")
        .Action("SetText", &Text::SetText)
        .Action("Localise", &Text::Localise);
}

Text::Text() {
    SetColour(m_style.colour);
}

void Text::SetText(std::string_view text) {
    if (m_text == text)
        return;
    m_text = text;
    Localise();
}

const std::string& Text::GetShownText() {
    // The flag falls before the localiser runs, so one that asks this text for its shown words
    // gets the former ones instead of recursing.
    if (std::exchange(m_needsWords, false)) {
        const bool hasTerms = m_options.readsTags && m_text.find('<') != std::string::npos;
        m_shown = !hasTerms ? m_text : g_localiser ? g_localiser(*this, m_text) : Translations::ReplaceTerms(m_text);
    }
    return m_shown;
}

// Overwrites values that were set singly before. A null style becomes the role but leaves the
// values as they are.
void Text::SetStyle(Asset<TextStyle> style) {
    m_role = std::move(style);
    if (!m_role)
        return;
    m_style = *m_role;
    SetColour(m_style.colour);
    MarkTextChanged();
}

void Text::SetRichText(bool isRich) {
    // Asks for new words, not just new glyphs, because terms are replaced only while tags are
    // read.
    if (std::exchange(m_options.readsTags, isRich) != isRich)
        Localise();
}

void Text::SetVisibleCharacters(int count) {
    // Glyphs and lines stay valid, so revealing a text step by step needs no new shaping.
    if (std::exchange(m_visibleCharacters, count) != count)
        MarkChanged();
}

int Text::GetCharacterCount() {
    Refresh();
    return int(m_layout.GetCharacterCount());
}

const TextLayout& Text::GetLayout() {
    const TextLayout::Box box{GetRect().GetRect(), m_align, m_verticalAlign, m_endsWithDots};
    // Has to come before the test below, since new glyphs clear m_isArranged.
    Refresh();
    if (!m_isArranged || !(m_box == box)) {
        m_isArranged = true;
        m_box = box;
        m_layout.Arrange(box);
    }
    return m_layout;
}

Vector2 Text::GetPreferredSize(float widthLimit) {
    Refresh();
    return m_layout.Measure(widthLimit);
}

void Text::SetMeshChange(MeshChange change) {
    m_meshChange = std::move(change);
    MarkChanged();
}

void Text::SetLocaliser(Localiser localiser) {
    g_localiser = localiser;
}

void Text::Localise() {
    m_needsWords = true;
    MarkTextChanged();
}

void Text::SetLanguage(std::string_view code) {
    SetTextLanguage(code);
    // Localise marks the shaping as well, so texts without terms also take up the new language's
    // glyph forms and line ends.
    for (Component* text : FindComponentsOfType(TypeOf<Text>(), true))
        static_cast<Text*>(text)->Localise();
}

void Text::MarkTextChanged() {
    m_needsShaping = true;
    MarkChanged();
    MarkLayout(GetObject());
}

void Text::Refresh() {
    if (!std::exchange(m_needsShaping, false))
        return;
    m_layout.SetText(GetShownText(), m_style, m_options);
    m_isArranged = false;
}

void Text::Build(CanvasMesh& mesh) {
    // A negative count counts as 0; cast directly, -1 would become a huge size.
    TextMesh::Build(GetLayout(), m_style, GetColour(), size_t(std::max(m_visibleCharacters, 0)), mesh, m_quads);
    if (m_meshChange)
        m_meshChange(mesh, m_quads);
}

} // namespace engine
