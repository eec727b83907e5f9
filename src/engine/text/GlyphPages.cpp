/*
 * Draws each glyph once, when it is first asked for, into big one-channel textures, and remembers
 * where it stands. Find and FindBar put an outline into m_outline; Draw measures it, gets room
 * from FindShelf, draws the distance field there and marks that part of the page as changed.
 * Shelves are stacked upwards on the newest page, and a new page begins when the next shelf
 * doesn't fit. Nothing is ever taken off a page.
 */
#include "engine/text/GlyphPages.h"

#include "engine/display/Texture.h"
#include "engine/text/FontFace.h"

#include <future>
#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

namespace {

constexpr int kPageSize = 2048; // some 600 glyphs
// Room on each side for the distances outside the outline, with two texels to spare.
constexpr int kMargin = int(DistanceField::kOutside * DistanceField::kTexelsPerEm) + 2;

// Glyphs stand on shelves of a page, those of about the same height side by side.
class GlyphPages {
public:
    static GlyphPages& Get() {
        static auto* pages = new GlyphPages;
        return *pages;
    }

    const GlyphPicture& Find(const FontFace& face, uint32_t glyph) {
        // References into an unordered_map survive its growth, so callers may keep the picture.
        // Glyphs with nothing to see are stored too, without a page, and so are not read again.
        const auto [entry, isNew] = m_pictures.try_emplace(Key{&face, glyph});
        if (isNew) {
            face.ReadOutline(glyph, m_outline);
            entry->second = Draw();
        }
        return entry->second;
    }

    const GlyphPicture& FindBar() {
        if (!m_bar.page) {
            // The bar is drawn as a circle of 16 lines, as wide as it is thick. Whoever stretches
            // its middle gets the round ends.
            constexpr float kRadius = kBarThickness / 2 * DistanceField::kTexelsPerEm;
            constexpr int kCorners = 16;
            m_outline.clear();
            for (int i = 0; i < kCorners; ++i)
                m_outline.push_back({GetCirclePoint(i, kCorners) * kRadius, GetCirclePoint(i + 1, kCorners) * kRadius});
            m_bar = Draw();
        }
        return m_bar;
    }

    void Prepare() {
        // Once the future is used up it is no longer valid, but then there is a page, so a second
        // first page is never begun.
        if (m_pages.empty() && !m_firstPage.valid())
            m_firstPage = std::async(std::launch::async, &MakePage);
    }

private:
    using Page = std::unique_ptr<Texture>;
    static Page MakePage() { return std::make_unique<Texture>(kPageSize, kPageSize, Texture::Format::Alpha8); }

    struct Key {
        const FontFace* face;
        uint32_t glyph;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        size_t operator()(const Key& key) const {
            // The product is taken before the XOR and spreads neighbouring glyph numbers over many
            // bits.
            return std::hash<const void*>()(key.face) ^ key.glyph * size_t(0x9E3779B97F4A7C15);
        }
    };
    struct Shelf {
        Texture* page;
        int bottom, height;
        int right; // of the last glyph on it
    };

    static Vector2 GetCirclePoint(int corner, int corners) {
        // The remainder turns corner 16 of 16 into corner 0 again, so the last line ends exactly
        // where the first begins.
        const float angle = float(corner % corners) * 2 * kPi / float(corners);
        return {std::cos(angle), std::sin(angle)};
    }

    // The picture of m_outline, which it moves to the place on the page.
    GlyphPicture Draw() {
        if (m_outline.empty())
            return {};
        Vector2 low = m_outline.front().from, high = low;
        // The starts are enough: in a closed contour each end is the start of another line.
        for (const OutlineLine& line : m_outline) {
            low = glm::min(low, line.from);
            high = glm::max(high, line.from);
        }
        // For an outline from 3.2 to 20.5 the left edge is 3 less the margin, and the width is 18
        // plus two margins.
        const int left = int(std::floor(low.x)) - kMargin;
        const int bottom = int(std::floor(low.y)) - kMargin;
        const int width = int(std::ceil(high.x)) + kMargin - left;
        const int height = int(std::ceil(high.y)) + kMargin - bottom;
        if (width > kPageSize || height > kPageSize)
            return {}; // no writing system has such glyphs, broken fonts do
        for (OutlineLine& line : m_outline) {
            line.from -= Vector2(left, bottom);
            line.to -= Vector2(left, bottom);
        }

        Shelf& shelf = FindShelf(width, height);
        // The glyph takes the free edge of the shelf as its left side and moves that edge on by
        // its width.
        const int x = std::exchange(shelf.right, shelf.right + width);
        DrawDistanceField(m_outline, width, height, &shelf.page->GetPixels()[size_t(shelf.bottom * kPageSize + x)], kPageSize);
        shelf.page->MarkChanged(x, shelf.bottom, width, height);
        constexpr float kEm = DistanceField::kTexelsPerEm;
        // The same rectangle twice: as fractions of the page, and in ems from the glyph's origin.
        return {shelf.page,
                {float(x) / kPageSize, float(shelf.bottom) / kPageSize, float(width) / kPageSize, float(height) / kPageSize},
                {float(left) / kEm, float(bottom) / kEm, float(width) / kEm, float(height) / kEm}};
    }

    Shelf& FindShelf(int width, int height) {
        constexpr int kStep = 8;
        // Rounded up to steps of 8, so that glyphs of 41 to 48 texels share a shelf. The page size
        // is such a multiple itself, so a height that Draw let through still fits a page.
        height = (height + kStep - 1) / kStep * kStep;
        for (Shelf& shelf : m_shelves)
            if (shelf.height == height && shelf.right + width <= kPageSize)
                return shelf;
        // Only the last shelf needs a look, as it is the topmost one on the newest page. Without
        // any shelf there is no page yet either.
        const bool fits = !m_shelves.empty() && m_shelves.back().bottom + m_shelves.back().height + height <= kPageSize;
        if (!fits)
            m_pages.push_back(m_firstPage.valid() ? m_firstPage.get() : MakePage());
        const int bottom = fits ? m_shelves.back().bottom + m_shelves.back().height : 0;
        // The reference holds until the next shelf is added, as the vector may move then. Draw is
        // done with it before that.
        return m_shelves.emplace_back(Shelf{m_pages.back().get(), bottom, height, 0});
    }

    std::unordered_map<Key, GlyphPicture, KeyHash> m_pictures;
    GlyphPicture m_bar;
    std::future<Page> m_firstPage;
    std::vector<Page> m_pages;
    std::vector<Shelf> m_shelves;
    std::vector<OutlineLine> m_outline;
};

} // namespace

const GlyphPicture& GetGlyphPicture(const FontFace& face, uint32_t glyph) {
    return GlyphPages::Get().Find(face, glyph);
}
const GlyphPicture& GetBarPicture() {
    return GlyphPages::Get().FindBar();
}
void PrepareGlyphPages() {
    GlyphPages::Get().Prepare();
}

} // namespace engine
