/*
 * Keeps pictures as floating-point colours multiplied by alpha, so that filters, blends and blurs
 * don't pull in the colour of transparent pixels. The constructor from engine::Picture multiplies
 * by alpha and ToPicture divides by it again. Of the steps in between, Modulate alone undoes the
 * product for a while, because hue and saturation need the plain colour. Draw filters through
 * Sample and blends through Over. MakeShadow and MakeRim return new bitmaps of the same size,
 * which the caller lays down with Draw.
 */
#include "Bitmap.h"

#include <array>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

using engine::Vector2;
using engine::Vector3;
using engine::Vector4;

namespace {

constexpr float kVisible = 4.f / 255; // fainter rims of the sources are noise

Vector4 Premultiply(const engine::Colour& colour) {
    return Vector4(Vector3(colour.r, colour.g, colour.b) * colour.a, colour.a);
}

// Both colours are multiplied by alpha already, so the top one is added as it is: white at half
// alpha (0.5 in each channel) over opaque black gives 0.5 grey with alpha 0.5 + 1 * 0.5 = 1.
Vector4 Over(const Vector4& top, const Vector4& below) {
    return top + below * (1 - top.a);
}

// Hue, saturation and lightness, each 0..1.
Vector3 ToHsl(const Vector3& rgb) {
    const float most = std::max({rgb.r, rgb.g, rgb.b});
    const float least = std::min({rgb.r, rgb.g, rgb.b});
    const float range = most - least;
    const float lightness = (most + least) / 2;
    // Grey has no hue, and the divisions by range below need it above zero.
    if (range <= 0)
        return {0, 0, lightness};
    const float saturation = range / (1 - std::abs(2 * lightness - 1) + 1e-6f);
    const float hue = most == rgb.r   ? (rgb.g - rgb.b) / range
                      : most == rgb.g ? 2 + (rgb.b - rgb.r) / range
                                      : 4 + (rgb.r - rgb.g) / range;
    // Reds that lean towards blue come out negative and wrap around: -0.5 / 6 becomes about 0.917.
    return {hue / 6 - std::floor(hue / 6), saturation, lightness};
}

// Hues outside 0..1, which Modulate can produce, are wrapped in channel, and saturation above 1 is
// cut off here.
Vector3 FromHsl(const Vector3& hsl) {
    const float range = (1 - std::abs(2 * hsl.z - 1)) * std::min(hsl.y, 1.f);
    const auto channel = [&](float offset) {
        const float hue = hsl.x * 6 + offset;
        const float place = hue - std::floor(hue / 6) * 6;
        // The channels follow one curve around the hue circle, shifted by their offsets. At hue 0,
        // red has place 0 and gets +0.5, green has place 4 and gets -0.5: half the range above and
        // below the lightness.
        return hsl.z + range * (engine::Clamp01(std::abs(place - 3) - 1) - 0.5f);
    };
    return glm::clamp(Vector3(channel(0), channel(4), channel(2)), 0.f, 1.f);
}

// Weights of a Lanczos filter two pixels wide on each side, at steps of a third of a pixel.
constexpr int kSteps = 3;
constexpr int kTaps = 4 * kSteps;
std::array<float, kTaps> MakeLanczos() {
    std::array<float, kTaps> weights{};
    float sum = 0;
    for (int i = 0; i < kTaps; ++i) {
        // Middles of the steps, from -11/6 to 11/6 pixels. Their number is even, so none falls on
        // zero, where sin(x) / x would divide by zero.
        const float x = engine::kPi * ((float(i) + 0.5f) / kSteps - 2);
        sum += weights[size_t(i)] = std::sin(x) / x * std::sin(x / 2) / (x / 2);
    }
    // The weights must sum to one, or flat areas would change their brightness.
    for (float& weight : weights)
        weight /= sum;
    return weights;
}

// Reaches three deviations to each side: a blur of 3 gives a reach of 9 and 19 weights. The count
// is odd, so MakeShadow can get the reach back as half of it. The blur must be above zero, since
// the weights divide by its square.
std::vector<float> MakeGauss(float blur) {
    const int reach = int(std::ceil(blur * 3));
    std::vector<float> weights;
    float sum = 0;
    for (int i = -reach; i <= reach; ++i)
        sum += weights.emplace_back(std::exp(-0.5f * float(i * i) / (blur * blur)));
    for (float& weight : weights)
        weight /= sum;
    return weights;
}

} // namespace

Bitmap::Bitmap(const engine::Picture& picture) : Bitmap(picture.width, picture.height) {
    for (size_t i = 0; i < m_pixels.size(); ++i) {
        const uint8_t* pixel = &picture.pixels[i * 4];
        const float alpha = float(pixel[3]) / 255;
        m_pixels[i] = Vector4(Vector3(pixel[0], pixel[1], pixel[2]) / 255.f * alpha, alpha);
    }
}

engine::Picture Bitmap::ToPicture() const {
    engine::Picture picture(m_width, m_height);
    for (size_t i = 0; i < m_pixels.size(); ++i) {
        const Vector4 pixel = m_pixels[i];
        // A fully transparent pixel has no colour to recover and becomes black.
        const Vector3 colour = pixel.a > 0 ? glm::clamp(Vector3(pixel) / pixel.a, 0.f, 1.f) : Vector3(0);
        for (int channel = 0; channel < 3; ++channel)
            picture.pixels[i * 4 + size_t(channel)] = uint8_t(colour[channel] * 255 + 0.5f);
        picture.pixels[i * 4 + 3] = uint8_t(engine::Clamp01(pixel.a) * 255 + 0.5f);
    }
    return picture;
}

Bitmap::Bounds Bitmap::GetVisible() const {
    // Starts inside out, so that the first visible pixel sets all four sides. After that right is
    // at least 1; a 0 at the end means that nothing was found.
    Bounds bounds{m_width, m_height, 0, 0};
    for (int y = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x)
            if (At(x, y).a > kVisible)
                bounds = {std::min(bounds.left, x), std::min(bounds.bottom, y), std::max(bounds.right, x + 1),
                          std::max(bounds.top, y + 1)};
    return bounds.right ? bounds : Bounds{0, 0, 0, 0};
}

// Sees each row as a skyline of solid columns and keeps a stack of rectangles that are still open.
// A lower column closes the higher ones and takes over the left end of the last one closed. With
// heights 2, 3, 1, the 1 closes the 3 (one column wide), then the 2 (two wide), and opens one of
// height 1 at the first column. A block of several rows is visited in each of them, one row taller
// every time, so callers should compare sizes.
void Bitmap::VisitSolid(const std::function<void(const Bounds&)>& visit) const {
    // The least alpha that ToPicture rounds to 255.
    constexpr float kSolid = 254.5f / 255;
    std::vector<int> heights(size_t(m_width) + 1); // of the solid column that ends in this row; the last one ends all others
    struct Step {
        int left, height;
    };
    std::vector<Step> steps; // each higher than the one before
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x)
            heights[size_t(x)] = At(x, y).a < kSolid ? 0 : heights[size_t(x)] + 1;
        for (int x = 0; x <= m_width; ++x) {
            const int height = heights[size_t(x)];
            int left = x;
            for (; !steps.empty() && steps.back().height >= height; steps.pop_back()) {
                left = steps.back().left;
                // One of equal height isn't finished: it goes on with its old left end.
                if (steps.back().height > height)
                    visit({left, y + 1 - steps.back().height, x, y + 1});
            }
            if (height)
                steps.push_back({left, height});
        }
    }
}

// For an area that starts at 0, 0, a pixel at 3, 5 gives 8 for the lower left corner. The whole
// picture is searched, so a pixel outside the area can make a number negative. The limit is below
// that of GetVisible: rims too faint for that one still count here.
std::array<int, 4> Bitmap::GetEmptyCorners(const Bounds& area) const {
    constexpr float kFaintest = 1.f / 255;
    std::array<int, 4> corners;
    corners.fill(m_width + m_height);
    for (int y = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x)
            if (At(x, y).a >= kFaintest) {
                const int left = x - area.left, right = area.right - 1 - x;
                const int bottom = y - area.bottom, top = area.top - 1 - y;
                const std::array<int, 4> ways = {left + bottom, left + top, right + top, right + bottom};
                for (size_t i = 0; i < 4; ++i)
                    corners[i] = std::min(corners[i], ways[i]);
            }
    return corners;
}

// The bounds must lie inside the picture, as At doesn't check them.
Bitmap Bitmap::Cut(const Bounds& bounds) const {
    Bitmap result(bounds.right - bounds.left, bounds.top - bounds.bottom);
    for (int y = 0; y < result.m_height; ++y)
        for (int x = 0; x < result.m_width; ++x)
            result.At(x, y) = At(bounds.left + x, bounds.bottom + y);
    return result;
}

Bitmap Bitmap::TurnQuarters(int count) const {
    Bitmap result = *this;
    // Brings the count into 0..3: -1 becomes three turns to the left, the same as one to the
    // right.
    for (int turn = ((count % 4) + 4) % 4; turn > 0; --turn) {
        const Bitmap before = std::move(result);
        result = Bitmap(before.m_height, before.m_width);
        for (int y = 0; y < before.m_height; ++y)
            for (int x = 0; x < before.m_width; ++x)
                result.At(before.m_height - 1 - y, x) = before.At(x, y);
    }
    return result;
}

void Bitmap::Modulate(const Vector3& percent) {
    // Unchanged pictures skip the way through HSL and its rounding errors.
    if (percent == Vector3(100))
        return;
    for (Vector4& pixel : m_pixels) {
        if (pixel.a <= 0)
            continue;
        Vector3 hsl = ToHsl(Vector3(pixel) / pixel.a);
        // Lightness stops at 1, because beyond it FromHsl would get a negative range.
        hsl = {hsl.x + (percent.z - 100) / 200, hsl.y * percent.y / 100, std::min(hsl.z * percent.x / 100, 1.f)};
        pixel = Vector4(FromHsl(hsl) * pixel.a, pixel.a);
    }
}

void Bitmap::Multiply(const engine::Colour& colour) {
    for (Vector4& pixel : m_pixels)
        pixel *= Vector4(Vector3(colour.r, colour.g, colour.b) * colour.a, colour.a);
}

// Between the pixels' middles; transparent outside.
Vector4 Bitmap::Sample(Vector2 place) const {
    // Middles of pixels lie at halves: place 1 is between pixels 0 and 1, so corner is 0 and part
    // 0.5.
    const Vector2 corner = glm::floor(place - 0.5f);
    const Vector2 part = place - 0.5f - corner;
    const int x = int(corner.x);
    const int y = int(corner.y);
    // -1 is let through, since the next pixel to the right or above may be inside. This makes
    // edges fade out softly.
    if (x < -1 || y < -1 || x >= m_width || y >= m_height)
        return Vector4(0);
    const auto at = [this](int column, int row) {
        return column < 0 || row < 0 || column >= m_width || row >= m_height ? Vector4(0) : At(column, row);
    };
    return glm::mix(glm::mix(at(x, y), at(x + 1, y), part.x), glm::mix(at(x, y + 1), at(x + 1, y + 1), part.x), part.y);
}

void Bitmap::Draw(const Bitmap& picture, Vector2 middle, float scale, float degrees) {
    const Vector2 corner = middle - picture.GetSize() / 2.f;
    // Pixels that fall exactly on pixels are blended without the filter and stay sharp. An odd
    // width around a whole middle puts the corner at a half and takes the filtered way.
    if (scale == 1 && degrees == 0 && corner == glm::floor(corner)) {
        for (int y = 0; y < picture.m_height; ++y)
            for (int x = 0; x < picture.m_width; ++x)
                if (const int column = int(corner.x) + x, row = int(corner.y) + y;
                    column >= 0 && row >= 0 && column < m_width && row < m_height)
                    At(column, row) = Over(picture.At(x, y), At(column, row));
        return;
    }
    static const std::array<float, kTaps> kLanczos = MakeLanczos();
    const float angle = engine::DegreesToRadians(degrees);
    const Vector2 across = Vector2(std::cos(angle), -std::sin(angle)) / scale; // a step to the right, in the picture
    const Vector2 up = Vector2(std::sin(angle), std::cos(angle)) / scale;
    // Half the diagonal covers the picture at any angle; the 2 is the filter's width on each side.
    const float reach = glm::length(picture.GetSize()) / 2 * scale + 2;
    for (int y = std::max(0, int(middle.y - reach)); y < std::min(m_height, int(middle.y + reach) + 1); ++y) {
        for (int x = std::max(0, int(middle.x - reach)); x < std::min(m_width, int(middle.x + reach) + 1); ++x) {
            Vector4 sum(0);
            for (int row = 0; row < kTaps; ++row) {
                for (int column = 0; column < kTaps; ++column) {
                    // Twelve places each way, within 2 pixels of this pixel's middle. That middle
                    // is at x + 0.5, hence 1.5 and not 2.
                    const Vector2 offset = (Vector2(column, row) + 0.5f) / float(kSteps) - 1.5f + Vector2(x, y) - middle;
                    sum += picture.Sample(picture.GetSize() / 2.f + across * offset.x + up * offset.y) *
                           kLanczos[size_t(column)] * kLanczos[size_t(row)];
                }
            }
            // Some weights are negative, so sums can leave 0..1 or hold more colour than alpha,
            // which a colour multiplied by alpha can't have.
            sum = glm::clamp(sum, 0.f, 1.f);
            At(x, y) = Over(glm::min(sum, Vector4(sum.a)), At(x, y));
        }
    }
}

// Blurs alpha across and then up and down, which equals one square filter at far less work. What
// lies beyond the picture counts as transparent. The shape isn't moved here: the caller does that
// through the middle it gives to Draw.
Bitmap Bitmap::MakeShadow(const engine::Colour& colour, float blur) const {
    const std::vector<float> weights = MakeGauss(blur);
    const int reach = int(weights.size() / 2);
    Bitmap rows(m_width, m_height);
    Bitmap result(m_width, m_height);
    for (int y = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x)
            for (int i = std::max(-reach, -x); i <= std::min(reach, m_width - 1 - x); ++i)
                rows.At(x, y).a += At(x + i, y).a * weights[size_t(i + reach)];
    const Vector4 tint = Premultiply(colour);
    for (int y = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x)
            for (int i = std::max(-reach, -y); i <= std::min(reach, m_height - 1 - y); ++i)
                result.At(x, y) += tint * (rows.At(x, y + i).a * weights[size_t(i + reach)]);
    return result;
}

Bitmap Bitmap::MakeRim(const engine::Colour& colour, float width) const {
    const int reach = int(std::ceil(width));
    const Vector4 tint = Premultiply(colour);
    Bitmap result(m_width, m_height);
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            float most = 0;
            // At width 2 a solid pixel counts fully up to 1.5 away, half at 2 and not at all from
            // 2.5, which smooths the outer edge. The strongest one wins; a sum would thicken the
            // rim where many are near.
            for (int row = std::max(0, y - reach); row <= std::min(m_height - 1, y + reach); ++row)
                for (int column = std::max(0, x - reach); column <= std::min(m_width - 1, x + reach); ++column)
                    most = std::max(most, At(column, row).a *
                                              engine::Clamp01(width + 0.5f - glm::length(Vector2(column - x, row - y))));
            result.At(x, y) = tint * most;
        }
    }
    return result;
}
