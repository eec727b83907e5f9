/*
 * Walks the glyphs of an arranged layout once for each layer, shadow, outline and letters, and
 * appends textured quads for the visible characters to the mesh; inline sprites follow in a last
 * walk. The current layer is kept as state: it decides which colours and distances a quad carries
 * and whether it is moved. Underlines and strikes grow during the same walks and are drawn where
 * they break off or at the end. Each quad is also noted with its character and pivot, in the order
 * of drawing.
 */
#include "engine/text/TextMesh.h"

#include "engine/display/Sprite.h"
#include "engine/text/DistanceField.h"
#include "engine/text/GlyphPages.h"

namespace engine {

namespace {

constexpr float kSlant = 0.2f;
constexpr float kUnderline = -0.14f; // from the baseline, in ems
constexpr float kStrike = 0.3f;

// Shadows and outlines come first, so that no letter's outline lies on its neighbour.
class MeshBuilder {
public:
    // An outline of 8 at a scale of 0.75 leaves 8 / 2 * 0.75 = 3 units around the letters. Layout,
    // style and colour are kept as references and have to outlive the builder.
    MeshBuilder(const TextLayout& layout, const TextStyle& style, const Colour& colour, size_t visible, CanvasMesh& mesh,
                std::vector<TextMesh::Quad>& quads) :
        m_layout(layout),
        m_style(style), m_colour(colour), m_visible(visible), m_outline(style.outline / 2 * layout.GetScale()), m_mesh(mesh),
        m_quads(quads) {}

    void Run() {
        if (m_style.shadow != Vector2(0, 0))
            DrawLayer(Layer::Shadow);
        if (m_outline > 0)
            DrawLayer(Layer::Outline);
        DrawLayer(Layer::Letters);
        // Sprites lie over the letters and get neither shadow nor outline.
        if (!m_layout.GetText().sprites.empty())
            m_layout.VisitGlyphs([this](const TextLayout::Glyph& glyph) { DrawSprite(glyph); });
    }

private:
    enum class Layer { Shadow, Outline, Letters };

    // The colours and distances that the corners of a quad carry.
    struct Ink {
        uint32_t colour;
        uint32_t outlineColour;
        Vector2 edge;
    };

    // A line that is still growing. With a size of 0 there is none.
    struct Bar {
        float from, to;
        float baseline;
        float size;
        uint32_t character;
    };

    void DrawLayer(Layer layer) {
        m_layer = layer;
        Bar underline{}, strike{};
        m_layout.VisitGlyphs([&](const TextLayout::Glyph& glyph) {
            // This counts characters, not glyphs: one that shows two characters appears whole as
            // soon as its first may.
            if (glyph.character >= m_visible)
                return;
            if (glyph.face)
                DrawGlyph(glyph);
            const CharacterLook& look = m_layout.GetLook(glyph.character);
            Extend(underline, glyph, look.underlined, kUnderline);
            Extend(strike, glyph, look.struck, kStrike);
        });
        DrawBar(underline);
        DrawBar(strike);
    }

    // Characters that stand side by side and look alike share one bar. Spaces at its ends stay free.
    void Extend(Bar& bar, const TextLayout::Glyph& glyph, bool hasBar, float height) {
        // Returning here leaves the bar's end at the last letter. If a letter that looks alike
        // follows, it stretches the bar over the space between.
        if (glyph.advance <= 0 || m_layout.GetText().characters[glyph.character] == ' ')
            return;
        const CharacterLook& look = m_layout.GetLook(glyph.character);
        const float baseline = glyph.origin.y + height * glyph.size;
        // Another line of text differs in its baseline, so a bar never runs on from one to the
        // next. A glyph without a bar draws the old one and leaves an empty one.
        if (!hasBar || bar.size != glyph.size || bar.baseline != baseline || !(m_layout.GetLook(bar.character) == look)) {
            DrawBar(bar);
            bar = {glyph.origin.x, 0, baseline, hasBar ? glyph.size : 0, glyph.character};
        }
        bar.to = glyph.origin.x + glyph.advance;
    }

    void DrawBar(const Bar& bar) {
        if (bar.size <= 0 || bar.to <= bar.from)
            return;
        const GlyphPicture& picture = GetBarPicture();
        const Ink ink = GetInk(m_layout.GetLook(bar.character), bar.size);
        // The picture is split in its middle: its halves become the two ends, and the column
        // between them, with a uv width of 0, is stretched. The ends lie outside: where they are 4
        // wide, a bar from 10 to 50 covers 6 to 54.
        const float end = picture.place.width / 2 * bar.size;
        const float half = picture.uv.width / 2;
        const float y = bar.baseline + picture.place.y * bar.size;
        const float height = picture.place.height * bar.size;
        const Rect& uv = picture.uv;
        const uint32_t character = bar.character;
        const Vector2 pivot((bar.from + bar.to) / 2, bar.baseline);
        DrawQuad(*picture.page, {bar.from - end, y, end, height}, {uv.x, uv.y, half, uv.height}, ink, 0, character, pivot);
        DrawQuad(*picture.page, {bar.from, y, bar.to - bar.from, height}, {uv.x + half, uv.y, 0, uv.height}, ink, 0, character,
                 pivot);
        DrawQuad(*picture.page, {bar.to, y, end, height}, {uv.x + half, uv.y, half, uv.height}, ink, 0, character, pivot);
    }

    void DrawGlyph(const TextLayout::Glyph& glyph) {
        const CharacterLook& look = m_layout.GetLook(glyph.character);
        const GlyphPicture& picture = GetGlyphPicture(*glyph.face, glyph.glyph);
        if (!picture.page || look.colour.a <= 0)
            return;
        const Rect place{glyph.origin.x + picture.place.x * glyph.size, glyph.origin.y + picture.place.y * glyph.size,
                         picture.place.width * glyph.size, picture.place.height * glyph.size};
        const float slant = look.italic ? kSlant : 0;
        DrawQuad(*picture.page, place, picture.uv, GetInk(look, glyph.size), slant, glyph.character, GetPivot(glyph));
    }

    void DrawSprite(const TextLayout::Glyph& glyph) {
        const CharacterLook& look = m_layout.GetLook(glyph.character);
        if (glyph.face || look.sprite < 0 || glyph.character >= m_visible)
            return;
        const Sprite& sprite = *m_layout.GetText().sprites[size_t(look.sprite)];
        // The whole sprite, before trimming, gets the glyph's size as its height: 64 units at size
        // 32 give a scale of 0.5.
        const float scale = sprite.size.y > 0 ? glyph.size / sprite.size.y : 0;
        const Rect place{glyph.origin.x + sprite.trim.x * scale, glyph.origin.y + sprite.trim.y * scale,
                         sprite.trim.width * scale, sprite.trim.height * scale};
        m_mesh.Begin(sprite.texture.Get());
        m_quads.push_back({glyph.character, uint32_t(m_mesh.GetVertices().size()), GetPivot(glyph)});
        m_mesh.AddQuad(place, sprite.uv, PackColour({1, 1, 1, m_colour.a * look.colour.a}));
    }

    static Vector2 GetPivot(const TextLayout::Glyph& glyph) { return {glyph.origin.x + glyph.advance / 2, glyph.origin.y}; }

    void DrawQuad(const Texture& page, const Rect& place, const Rect& uv, const Ink& ink, float slant, uint32_t character,
                  Vector2 pivot) {
        const Vector2 offset = m_layer == Layer::Shadow ? m_style.shadow * m_layout.GetScale() : Vector2(0, 0);
        // Slanting goes by the height over the pivot: a corner 30 above it moves 6 to the right at
        // 0.2, one on the baseline stays, and one below moves to the left.
        const auto corner = [&](float x, float y, float u, float v) {
            return CanvasVertex{
                {x + slant * (y - pivot.y) + offset.x, y + offset.y, 0}, {u, v}, ink.colour, ink.outlineColour, ink.edge};
        };
        m_mesh.Begin(&page, CanvasMesh::Fill::DistanceField);
        // Has to come before AddQuad, while the vertex count is still the index of this quad's
        // first corner.
        m_quads.push_back({character, uint32_t(m_mesh.GetVertices().size()), pivot});
        m_mesh.AddQuad({corner(place.x, place.y, uv.x, uv.y), corner(place.x, place.Top(), uv.x, uv.Top()),
                        corner(place.Right(), place.Top(), uv.Right(), uv.Top()),
                        corner(place.Right(), place.y, uv.Right(), uv.y)});
    }

    Ink GetInk(const CharacterLook& look, float size) const {
        // The look's alpha counts even where it has no colour of its own; only red, green and blue
        // then come from the text's colour.
        const float alpha = m_colour.a * look.colour.a;
        const float letter = DistanceField::GetValue(0);
        // The field measures in ems, so lengths are divided by the glyph's size: 2 units at size
        // 40 are 0.05. A wide outline is cut at 95% of kOutside.
        const float outline = DistanceField::GetValue(std::min(m_outline / size, DistanceField::kOutside * 0.95f));
        const auto fade = [alpha](const Colour& colour) { return PackColour(colour.WithAlpha(colour.a * alpha)); };
        switch (m_layer) {
        case Layer::Shadow:
            // Reaches to the outer edge of the outline, so letter and outline cast one shadow
            // together.
            return {fade(m_style.shadowColour), 0, {outline, outline}};
        case Layer::Outline: {
            // A ring that reaches a little under the letter: a text that fades shows no outline through its letters.
            const float overlap = std::min(1.5f / size, DistanceField::kInside / 2);
            return {0, fade(m_style.outlineColour), {DistanceField::GetValue(-overlap), outline}};
        }
        case Layer::Letters:
            break;
        }
        return {PackColour((look.hasColour ? look.colour : m_colour).WithAlpha(alpha)), 0, {letter, letter}};
    }

    const TextLayout& m_layout;
    const TextStyle& m_style;
    const Colour& m_colour;
    size_t m_visible;
    float m_outline; // its half that shows
    CanvasMesh& m_mesh;
    std::vector<TextMesh::Quad>& m_quads;
    Layer m_layer = Layer::Letters;
};

} // namespace

// The list of quads starts anew, but the mesh isn't cleared here: firstVertex counts from the
// start of the mesh, not of this text.
void TextMesh::Build(const TextLayout& layout, const TextStyle& style, const Colour& colour, size_t visibleCharacters,
                     CanvasMesh& mesh, std::vector<Quad>& quads) {
    quads.clear();
    MeshBuilder(layout, style, colour, visibleCharacters, mesh, quads).Run();
}

} // namespace engine
