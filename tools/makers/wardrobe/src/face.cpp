#include "face.h"
#include "sculpt.h"

const std::vector<std::string> kHeadShapeNames = {
    "faceRound", "faceHeart", "faceStrong", "eyesAlmond",  "eyesWide",      "eyesCat",   "noseSnub", "noseSlim", "noseStrong",
    "lipsFull",  "lipsBow",   "lipsWide",   "browsArched", "browsStraight", "browsBold", "blink",    "smile",    "mouthOpen"};

std::array<float, 2> OnHeadTexture(Vec q) {
    // Wrapped around the head; behind the ears everything lies in the plain rows at the top, so the seam never shows.
    const float turn = std::atan2(q.x, q.z), side = Clamp(turn / 1.75f, -1, 1);
    const float height = (q.y - 1.30f) / .28f * kSkinSize;
    const float behind = SmoothStep(1.35f, 1.75f, std::fabs(turn));
    return {kSkinSize * (.5f + .495f * side), Lerp(Clamp(height, 2, kSkinSize - 6), (float)kPlainSkin.y + 14, behind)};
}

namespace {
const Fabric kSkin{{1, 1, 1}, {.87f, .435f, .334f}, .28f};

struct Features // what the face is drawn from; a blend shape is the same drawing with other numbers
{
    std::array<float, kHeadShapes> s{};
    float lid() const { return s[kBlink]; }
    float smile() const { return Lerp(Lerp(.35f, 1, s[kSmile]), .1f, s[kMouthOpen]); }
    float open() const { return Lerp(Lerp(.35f, .55f, s[kSmile]), 1, s[kMouthOpen]); }
};

class FacePainter {
public:
    FacePainter(const Figure& g, const Features& f) : m_g(g), m_f(f), m_woman(g.woman) {
        for (float side : {1.f, -1.f})
            Eye(side);
        Mouth();
        Finish();
    }
    Mesh mesh;

private:
    using Drawing = std::function<Vec(float u, float v)>; // x, y in the face plane and the height above the skin
    // A grid of nu x nv cells thrown onto the head from the front.
    void Grid(int nu, int nv, const Drawing& drawing, Swatch colour, float shadeFrom = 1, float shadeTo = 1, bool skin = false,
              float gloss = .55f) {
        const int first = (int)mesh.pos.size();
        for (int j = 0; j <= nv; j++)
            for (int i = 0; i <= nu; i++) {
                const Vec d = drawing((float)i / nu, (float)j / nv);
                const Vec p = Project(d.x, d.y, d.z);
                mesh.pos.push_back(p);
                const float shade = Lerp(shadeFrom, shadeTo, (float)j / nv);
                mesh.colour.push_back(skin ? Lerp(kSkin.base, kSkin.shadow, 1 - shade) : Vec{shade, shade, shade});
                mesh.gloss.push_back(gloss);
                const auto texel = skin ? OnHeadTexture(m_g.ToHead(p))
                                        : std::array<float, 2>{colour.x + colour.size * .5f, colour.y + colour.size * .5f};
                mesh.uv.push_back({texel[0] / kTextureSize, texel[1] / kTextureSize});
            }
        for (int j = 0; j < nv; j++)
            for (int i = 0; i < nu; i++) {
                const int a = first + j * (nu + 1) + i, b = a + 1, c = b + nu + 1, d = a + nu + 1;
                mesh.tri.insert(mesh.tri.end(), {a, b, c, a, c, d});
            }
    }
    Vec Project(float x, float y, float height) const {
        Vec p{x, y + m_g.headShift, .20f};
        for (int i = 0; i < 60 && p.z > -.05f; i++) {
            const float d = m_g.Head(p);
            if (d < 1e-5f)
                break;
            p.z -= d * .9f;
        }
        return p + Gradient([&](Vec q) { return m_g.Head(q); }, p, .004f) * height;
    }

    void Eye(float side) {
        const auto& s = m_f.s;
        const float lid = m_f.lid(), half = (m_woman ? .0275f : .0245f) * (1 + .07f * s[kEyesAlmond] + .04f * s[kEyesCat]);
        const float high = (m_woman ? .0215f : .0180f) * (1 - .20f * s[kEyesAlmond] + .14f * s[kEyesWide] - .10f * s[kEyesCat]);
        const float low = (m_woman ? .0168f : .0150f) * (1 - .16f * s[kEyesAlmond] + .16f * s[kEyesWide] - .18f * s[kEyesCat]);
        const float tilt = (m_woman ? .10f : .04f) + .06f * s[kEyesAlmond] - .05f * s[kEyesWide] + .20f * s[kEyesCat];
        const auto arc = [](float x) { return std::pow(Clamp(1 - x * x), .55f); };
        const auto top = [=](float x) { return arc(x) * high + tilt * half * x; };
        const auto bottom = [=](float x) { return -arc(x) * low + tilt * half * x; };
        const auto at = [=](float x, float y, float up) { return Vec{side * (.0475f + x), 1.437f + y, up}; };

        Grid(
            14, 3,
            [=](float u, float v) {
                const float x = -std::cos(u * kPi);
                return at(x * half, Lerp(bottom(x), top(x), v), .0006f + .0022f * (1 - x * x) * (4 * v * (1 - v)));
            },
            kWhite, .80f, 1);
        const auto disc = [&](float cx, float cy, float rx, float ry, float up, Swatch colour, float rim, float centre) {
            Grid(
                16, 2,
                [=](float u, float v) {
                    const float x = cx - std::sin(u * 2 * kPi) * rx * (1 - v), y = cy + std::cos(u * 2 * kPi) * ry * (1 - v),
                                xx = Clamp(x / half, -1, 1);
                    return at(x, Clamp(y, bottom(xx), top(xx)), up + .0022f * (1 - xx * xx)); // the lids cover the iris
                },
                colour, rim, centre);
        };
        disc(-.0035f, .0020f, .0170f, .0192f, .0014f, kIris, .34f, 1);
        disc(-.0035f, .0028f, .0098f, .0112f, .0022f, kDark, 1, 1);
        Grid(
            10, 1,
            [=](float u, float v) { // the glint sits at the upper left on both eyes, where the key light is
                return at(-.0035f - side * .0055f - std::sin(u * 2 * kPi) * .0044f * (1 - v),
                          .0100f + std::cos(u * 2 * kPi) * .0044f * (1 - v), .0062f);
            },
            kWhite);

        const auto edge = [=](float x) { return Lerp(top(x), bottom(x) + .0015f, lid); };
        Grid(
            14, 3,
            [=](float u, float v) {
                const float x = -std::cos(u * kPi);
                return at(x * half * 1.02f, Lerp(edge(x), top(x) + .0006f, v),
                          (lid > .01f ? .0072f : .0005f) * std::sqrt(Clamp(1 - x * x * .9f)) + .0008f);
            },
            kPlainSkin, .75f, .85f, true, .28f);
        const float thick = (m_woman ? .0058f : .0036f) * (1 + .25f * s[kEyesCat]),
                    wing = m_woman ? 1.26f + .10f * s[kEyesCat] : 1.04f;
        Grid(
            16, 2,
            [=, this](float u, float v) {
                const float x = Lerp(-1, wing, u), xc = Clamp(x, -1, 1);
                const float y = edge(xc) + (x > .8f && m_woman ? (x - .8f) * .026f * (1 - .6f * lid) : 0);
                const float w = thick * (.35f + .65f * SmoothStep(0, .6f, u)) *
                                (m_woman ? SmoothStep(1.02f, .72f, u) : SmoothStep(1.05f, .9f, u));
                return at(x * half, y + (v - .35f) * w * 1.5f,
                          (v == .5f ? .0062f : .0030f) * (.5f + .5f * Clamp(1 - x * x)) + (lid > .01f ? .0035f : 0) + .0006f);
            },
            kDark, 1, 1, false, .3f);

        const float width = (m_woman ? .0046f : .0072f) * (1 + .55f * s[kBrowsBold]),
                    base = (m_woman ? .0395f : .0355f) + .0020f * s[kBrowsArched];
        const float arch = .0075f + .0060f * s[kBrowsArched] - .0062f * s[kBrowsStraight],
                    fall = .018f + .014f * s[kBrowsArched] - .012f * s[kBrowsStraight];
        Grid(
            10, 2,
            [=, this](float u, float v) {
                const float bow =
                    arch * std::sin(Clamp(u * 1.15f) * kPi * .62f) - (u > .65f ? (u - .65f) * fall : 0) + m_f.smile() * .002f;
                const float w = width * std::sqrt(Clamp(1 - std::pow(std::fabs(2 * u - 1), 4.f))) * (1 - .45f * u);
                return at(Lerp(-.024f, .030f, u), base + bow + (v - .5f) * 2 * w,
                          .0002f + .0030f * std::sqrt(Clamp(1 - (2 * v - 1) * (2 * v - 1))) * std::sqrt(Clamp(4 * u * (1 - u))));
            },
            kBrow, 1, 1, false, .1f);
    }

    void Mouth() {
        const auto& s = m_f.s;
        const float smile = m_f.smile(), open = m_f.open() * .040f;
        const float half = ((m_woman ? .0290f : .0320f) + smile * .010f) * (1 - .12f * s[kLipsBow] + .17f * s[kLipsWide]),
                    bend = .007f + smile * .018f;
        const auto upper = [=](float x) { return 1.372f + bend * (x * x - .5f) + open * .06f * (1 - x * x); };
        const auto lower = [=](float x) { return upper(x) - (open + .0004f) * std::pow(Clamp(1 - x * x), .75f); };
        Grid(
            14, 2,
            [=](float u, float v) {
                const float x = -std::cos(u * kPi);
                return Vec{x * half, Lerp(lower(x), upper(x), v), .0006f};
            },
            kMouth, 1, .6f);
        Grid(
            12, 1,
            [=](float u, float v) {
                const float x = -std::cos(u * kPi) * .86f, gap = upper(x) - lower(x);
                return Vec{x * half, upper(x) - .02f * gap - .36f * gap * (1 - v), .0012f};
            },
            kTeeth, .95f, 1);
        const float fuller = 1 + .55f * s[kLipsFull] + .20f * s[kLipsBow] - .15f * s[kLipsWide];
        const float above = (m_woman ? .0036f : .0016f) * fuller, below = (m_woman ? .0052f : .0022f) * fuller;
        const auto lip = [&](bool top) {
            Grid(
                18, 2,
                [=, this](float u, float v) {
                    const float x = -std::cos(u * kPi) * 1.04f, xc = Clamp(x, -1, 1), round = Clamp(1.02f - xc * xc);
                    const float cupid = 1 + s[kLipsBow] * (.55f * std::exp(-std::pow((std::fabs(xc) - .24f) / .13f, 2.f)) -
                                                           .25f * std::exp(-xc * xc / .008f));
                    const float up = .0012f + (top ? .0028f : .0036f) * std::sin(v * kPi) * Clamp(1.1f - xc * xc);
                    if (top)
                        return Vec{x * half, upper(xc) + (v - .15f) * above * std::sqrt(round) * cupid, up};
                    return Vec{x * half, lower(xc) - (.85f - v) * below * std::pow(round, .6f), up};
                },
                kLips, top ? .93f : 1, top ? .88f : .95f, false, .45f);
        };
        lip(true);
        lip(false);
    }

    void Finish() {
        const Field head = [this](Vec q) { return m_g.Head(q); };
        std::vector<Vec> skin(mesh.pos.size());
        for (size_t i = 0; i < skin.size(); i++)
            skin[i] = Gradient(head, mesh.pos[i], .004f);
        for (size_t t = 0; t < mesh.tri.size(); t += 3) // the grids of the two sides run in opposite directions
        {
            int* v = &mesh.tri[t];
            const Vec n = Cross(mesh.pos[v[1]] - mesh.pos[v[0]], mesh.pos[v[2]] - mesh.pos[v[0]]);
            if (Dot(n, skin[v[0]]) < 0)
                std::swap(v[1], v[2]);
        }
        NormalsFromFaces(mesh);
        for (size_t i = 0; i < skin.size(); i++)
            mesh.normal[i] = Normalize(mesh.normal[i] + skin[i] * .8f);
        mesh.skin.assign(mesh.pos.size(), {{kHead, 0, 0, 0}, {1, 0, 0, 0}});
    }

    const Figure& m_g;
    const Features& m_f;
    bool m_woman;
};

Figure Reshaped(const Figure& g, const Features& f) {
    Figure other = g;
    for (int i = 0; i < 3; i++) {
        other.shape[i] = f.s[kFaceRound + i];
        other.shape[3 + i] = f.s[kNoseSnub + i];
    }
    return other;
}

void ColourSkin(const Figure& g, Mesh& m, bool head) {
    const Field all = [&](Vec p) { return g.All(p); };
    const size_t n = m.pos.size();
    m.normal.resize(n);
    m.colour.resize(n);
    m.skin.resize(n);
    m.uv.resize(n);
    m.gloss.assign(n, kSkin.gloss);
#pragma omp parallel for schedule(dynamic, 256)
    for (size_t i = 0; i < n; i++) {
        const Vec p = m.pos[i], normal = Gradient(all, p, .0015f);
        m.normal[i] = normal;
        m.colour[i] = Lerp(kSkin.base, kSkin.shadow, Clamp(.75f * (1 - Openness(all, p, normal)) + .18f * Clamp(-normal.y)));
        m.skin[i] = g.SkinWeights(p);
        const auto texel = head ? OnHeadTexture(g.ToHead(p)) : std::array<float, 2>{(float)kPlainSkin.x, (float)kPlainSkin.y};
        m.uv[i] = {texel[0] / kTextureSize, texel[1] / kTextureSize};
    }
}

Part MakeHead(const Figure& g, Mesh skin) {
    Part head;
    head.name = "head";
    head.material = kSkinMaterial;
    head.morphNames = kHeadShapeNames;
    ColourSkin(g, skin, true);
    const float neck = g.bones[kHead].head.y;
    const Features rest;
    const Mesh face = FacePainter(g, rest).mesh;
    for (int k = 0; k < kHeadShapes; k++) {
        Features f;
        f.s[k] = 1;
        const Figure other = Reshaped(g, f);
        std::vector<Vec> offsets;
        const bool bones = (k <= kFaceStrong) || (k >= kNoseSnub && k <= kNoseStrong);
        Mesh moved;
        moved.pos = skin.pos;
        if (bones)
            PullOnto(moved, [&](Vec p) { return other.All(p); }, .012f, 4);
        for (size_t i = 0; i < skin.pos.size(); i++) // nothing may move at the neck, where the body begins
            offsets.push_back((moved.pos[i] - skin.pos[i]) * SmoothStep(neck, neck + .03f, skin.pos[i].y));
        const Mesh drawn = FacePainter(other, f).mesh;
        for (size_t i = 0; i < face.pos.size(); i++)
            offsets.push_back(drawn.pos[i] - face.pos[i]);
        head.mesh.morph.push_back(std::move(offsets));
    }
    std::vector<std::vector<Vec>> morph = std::move(head.mesh.morph);
    head.mesh = skin;
    Append(head.mesh, face);
    head.mesh.morph = std::move(morph);
    return head;
}
} // namespace

Mesh SculptBody(const Figure& g) {
    const Field all = [&](Vec p) { return g.All(p); };
    Mesh m = SurfaceOf(all, {{-.58f, -.01f, -.2f}, {.58f, 1.62f + g.headShift, .2f}}, .0045f);
    PullOnto(m, all, .003f, 3);
    const Vec nose{0, 1.415f + g.headShift, .12f};
    Simplify(m, 5300, [&](Vec p, Vec) {
        return Length(p - nose) < .035f ? 6.f : std::fabs(p.x) > g.wrist.x - .01f ? 3.f : p.y > 1.33f + g.headShift ? 2.2f : 1.f;
    });
    PullOnto(m, all, .003f, 2);
    return m;
}

std::vector<Part> BodyParts(const Figure& g, const Mesh& body, const std::vector<Field>& hides) {
    Mesh m = body;
    for (const Field& f : hides)
        m = Keep(m, f);
    // Cut after simplifying: both edges of the seam share their vertices and cannot gape.
    const float neck = g.bones[kHead].head.y - .012f;
    Part trunk;
    trunk.name = "body";
    trunk.material = kSkinMaterial;
    trunk.mesh = Keep(m, [=](Vec p) { return neck - p.y; });
    ColourSkin(g, trunk.mesh, false);
    return {trunk, MakeHead(g, Keep(m, [=](Vec p) { return p.y - neck; }))};
}
