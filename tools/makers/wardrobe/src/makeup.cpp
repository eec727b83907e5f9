#include "makeup.h"

namespace {
// Where on the face a pixel of the skin area lies: angle around the head and height, as in OnHeadTexture.
struct FaceSpot {
    float x, y; // metres from the middle of the face plane, about as seen from the front
};
FaceSpot SpotOf(int px, int py) {
    const float turn = ((float)px / kSkinSize - .5f) / .495f * 1.75f;
    return {std::sin(turn) * .124f, 1.30f + .28f * py / kSkinSize};
}
float Blob(float x, float y, float cx, float cy, float rx, float ry) {
    const float dx = (x - cx) / rx, dy = (y - cy) / ry;
    return std::exp(-dx * dx - dy * dy);
}
void Fill(Texture& t, Swatch s, Vec colour) {
    for (int y = s.y - 2; y < s.y + s.size + 2; y++)
        for (int x = s.x - 2; x < s.x + s.size + 2; x++)
            t.pixels[y * t.size + x] = colour;
}
} // namespace

Texture HeadTexture(const Figure& g) {
    Texture t;
    t.size = kTextureSize;
    t.pixels.assign(kTextureSize * kTextureSize, {1, 1, 1});
    const Vec blush{1, .62f, .66f};
    for (int y = 0; y < kSkinSize; y++)
        for (int x = 0; x < kSkinSize; x++) {
            const FaceSpot p = SpotOf(x, y);
            const float cheeks = Blob(std::fabs(p.x), p.y, .078f, 1.398f, .027f, .020f),
                        nose = Blob(p.x, p.y, 0, 1.412f, .014f, .012f);
            t.pixels[y * t.size + x] =
                Lerp(Vec{1, 1, 1}, blush, Clamp((g.woman ? .85f : .45f) * cheeks + (g.woman ? .35f : .15f) * nose));
            // Without this little shadow a nose seen from the front disappears.
            const float under = Blob(p.x, p.y, 0, 1.4015f, g.woman ? .0105f : .0135f, .0042f);
            t.pixels[y * t.size + x] = t.pixels[y * t.size + x] * Lerp(Vec{1, 1, 1}, {.90f, .62f, .55f}, .55f * under);
        }
    Fill(t, kIris, {1, 1, 1});
    Fill(t, kWhite, {1, 1, 1});
    Fill(t, kTeeth, {1, 1, 1});
    Fill(t, kDark, Rgb(g.woman ? 0x2A1512 : 0x2E1A14));
    Fill(t, kMouth, Rgb(0x8E1F35));
    Fill(t, kLips, Rgb(g.woman ? 0xE2476A : 0xC8695C));
    Fill(t, kBrow, Rgb(g.woman ? 0x7A3B22 : 0x4A2A1C));
    return t;
}

const std::vector<MakeupPicture>& MakeupPictures() {
    const int eyeY = (int)((1.425f - 1.30f) / .28f * kSkinSize), half = kSkinSize / 2;
    static const std::vector<MakeupPicture> pictures = {
        {"mk_shadow", half - 120, eyeY - 20, 240, 96,
         [](Vec p, int, int) {
             const float x = std::fabs(p.x) - .050f, lid = 1.437f + .008f + .10f * x;
             return Clamp(1.3f * Blob(x, p.y, .004f, lid + .012f, .030f, .0125f)) * SmoothStep(.036f, .028f, std::fabs(x)) *
                    SmoothStep(1.490f, 1.468f, p.y);
         }},
        {"mk_wing", half - 130, eyeY - 20, 260, 96,
         [](Vec p, int, int) {
             const float x = std::fabs(p.x) - .072f, rise = 1.443f + .62f * x, thick = .0052f * (1 - Clamp(x / .026f));
             return x > -.012f && x < .026f ? SmoothStep(thick + .0012f, thick, std::fabs(p.y - rise)) : 0.f;
         }},
        {"mk_blush", half - 150, 90, 300, 100,
         [](Vec p, int, int) {
             return Clamp(1.2f * Blob(std::fabs(p.x), p.y + .25f * (.08f - std::fabs(p.x)), .080f, 1.402f, .026f, .015f));
         }},
        {"mk_freckles", half - 120, 120, 240, 70,
         [](Vec p, int, int) {
             float d = 0;
             for (int i = 0; i < 26; i++) {
                 const float x = .085f * (2 * Hash(i * 3) - 1), y = 1.408f + .020f * (Hash(i * 3 + 1) - .5f) - 1.2f * x * x;
                 d = std::max(d, SmoothStep(.0022f, .0012f, std::hypot(p.x - x, p.y - y)));
             }
             return d;
         }},
        {"mk_stars", half - 140, 130, 280, 150,
         [](Vec p, int, int) {
             float d = 0;
             const float spots[5][3] = {{.088f, 1.418f, .0052f},
                                        {.078f, 1.405f, .0038f},
                                        {.094f, 1.434f, .0040f},
                                        {.099f, 1.408f, .0032f},
                                        {.084f, 1.392f, .0030f}};
             for (const auto& s : spots) {
                 const float x = std::fabs(std::fabs(p.x) - s[0]), y = std::fabs(p.y - s[1]);
                 d = std::max(d, SmoothStep(s[2] * 1.15f, s[2] * .95f, std::pow(std::sqrt(x) + std::sqrt(y), 2.f)));
             }
             return d;
         }},
        {"mk_lips", kLips.x - 2, kLips.y - 2, kLips.size + 4, kLips.size + 4, [](Vec, int, int) { return 1.f; }},
    };
    return pictures;
}

const MakeupPicture& FindPicture(const std::string& name) {
    for (const auto& p : MakeupPictures())
        if (p.name == name)
            return p;
    fprintf(stderr, "no makeup picture %s\n", name.c_str());
    exit(1);
}

Image DrawPicture(const MakeupPicture& m) {
    Image image(m.width, m.height);
    for (int y = 0; y < m.height; y++)
        for (int x = 0; x < m.width; x++) {
            const FaceSpot p = SpotOf(m.x + x, m.y + y);
            const int o = (m.height - 1 - y) * m.width + x; // pictures are stored from the top down
            image.colour[o] = {1, 1, 1};
            image.alpha[o] = m.cover({p.x, p.y, 0}, x, y);
        }
    return image;
}

Texture Bake(const Texture& head, Vec skinTint, Vec eyeTint, const std::vector<MakeupPatch>& patches) {
    Texture t = head;
    t.alpha.assign(t.pixels.size(), 0);
    for (int y = 0; y < t.size; y++)
        for (int x = 0; x < t.size; x++) {
            Vec& c = t.pixels[y * t.size + x];
            if (x < kSkinSize || y < kSkinSize)
                c = c * skinTint;
            if (x >= kIris.x - 2 && x < kIris.x + kIris.size + 2 && y >= kIris.y - 2 && y < kIris.y + kIris.size + 2)
                c = c * eyeTint;
        }
    for (const MakeupPatch& patch : patches) {
        const MakeupPicture& picture = FindPicture(patch.texture);
        const Image image = DrawPicture(picture);
        for (int y = 0; y < picture.height; y++)
            for (int x = 0; x < picture.width; x++) {
                const float cover = image.alpha[(picture.height - 1 - y) * picture.width + x];
                const int o = (y + patch.y) * t.size + x + patch.x;
                t.pixels[o] = Lerp(t.pixels[o], patch.colour, cover * patch.strength);
                t.alpha[o] = cover > 1 - patch.glitter ? 1 : 0;
            }
    }
    return t;
}
