#include "Atlas.h"

#include <algorithm>
#include <climits>
#include <glm/geometric.hpp>
#include <numeric>

using engine::Picture;

namespace {

constexpr int kLongestSide = 2048; // what every phone can show
// Each sprite is continued beyond its edges by that much, and lies on a grid as wide: so neighbours don't shine through where the
// page is shown at down to a quarter of its size.
constexpr int kRim = 4;

int RoundUp(int value) {
    return (value + kRim - 1) / kRim * kRim;
}

// The tops of what is already placed, from left to right.
class Skyline {
public:
    explicit Skyline(int width) : m_tops(size_t(width / kRim)) {}

    // Takes the lowest place for the box and gives its left end.
    int Place(int width, int height) {
        const size_t columns = size_t(width / kRim);
        size_t best = 0;
        int lowest = kLongestSide * 2;
        for (size_t left = 0; left + columns <= m_tops.size(); ++left) {
            const int top = *std::max_element(m_tops.begin() + long(left), m_tops.begin() + long(left + columns));
            if (top < lowest) {
                lowest = top;
                best = left;
            }
        }
        std::fill_n(m_tops.begin() + long(best), columns, lowest + height);
        m_height = std::max(m_height, lowest + height);
        m_bottom = lowest;
        return int(best) * kRim;
    }
    int GetBottom() const { return m_bottom; } // of the box placed last
    int GetHeight() const { return m_height; }

private:
    std::vector<int> m_tops;
    int m_bottom = 0;
    int m_height = 0;
};

int PlaceAll(std::vector<PaintedSprite>& sprites, int width) {
    std::vector<size_t> order(sprites.size());
    std::iota(order.begin(), order.end(), size_t(0));
    const auto height = [&](size_t i) { return sprites[i].part.top - sprites[i].part.bottom; };
    std::sort(order.begin(), order.end(),
              [&](size_t a, size_t b) { return height(a) != height(b) ? height(a) > height(b) : a < b; });
    Skyline skyline(width);
    for (const size_t i : order) {
        PaintedSprite& sprite = sprites[i];
        const int boxWidth = RoundUp(sprite.part.right - sprite.part.left + 2 * kRim);
        if (boxWidth > width)
            return kLongestSide * 2;
        sprite.x = skyline.Place(boxWidth, RoundUp(height(i) + 2 * kRim)) + kRim;
        sprite.y = skyline.GetBottom() + kRim;
    }
    return skyline.GetHeight();
}

int FindInside(int place, int size, PaintedSprite::Beyond beyond) {
    if (beyond == PaintedSprite::Beyond::Same)
        return std::clamp(place, 0, size - 1);
    return beyond == PaintedSprite::Beyond::OtherSide ? (place + size) % size : place;
}

engine::Vector4 FindPixel(const PaintedSprite& sprite, int x, int y) {
    const int width = sprite.picture.GetWidth();
    const int height = sprite.picture.GetHeight();
    x = FindInside(x, width, sprite.across);
    y = FindInside(y, height, sprite.upAndDown);
    return x < 0 || y < 0 || x >= width || y >= height ? engine::Vector4(0) : sprite.picture.At(x, y);
}

void CopyWithRim(const PaintedSprite& sprite, Bitmap& page) {
    const auto& [left, bottom, right, top] = sprite.part;
    for (int y = bottom - kRim; y < top + kRim; ++y)
        for (int x = left - kRim; x < right + kRim; ++x)
            page.At(sprite.x + x - left, sprite.y + y - bottom) = FindPixel(sprite, x, y);
}

// With a transparent line around what is seen, so that its edges stay smooth when it is turned or scaled.
Bitmap::Bounds FindPart(const PaintedSprite& sprite) {
    if (sprite.isWhole)
        return {0, 0, sprite.picture.GetWidth(), sprite.picture.GetHeight()};
    const Bitmap::Bounds seen = sprite.picture.GetVisible();
    return {seen.left - 1, seen.bottom - 1, seen.right + 1, seen.top + 1};
}

} // namespace

Picture MakePageOfOne(PaintedSprite& sprite) {
    sprite.part = {0, 0, sprite.picture.GetWidth(), sprite.picture.GetHeight()};
    return sprite.picture.ToPicture();
}

Picture MakePage(std::vector<PaintedSprite>& sprites) {
    for (PaintedSprite& sprite : sprites)
        sprite.part = FindPart(sprite);
    constexpr int kStep = 64;
    int width = 0, least = INT_MAX;
    for (int tried = kStep * 4; tried <= kLongestSide; tried += kStep)
        if (const int height = PlaceAll(sprites, tried); height <= kLongestSide && tried * height < least) {
            least = tried * height;
            width = tried;
        }
    if (!width)
        return {};
    const int height = PlaceAll(sprites, width);
    Bitmap page(width, height);
    for (const PaintedSprite& sprite : sprites)
        CopyWithRim(sprite, page);
    return page.ToPicture();
}
