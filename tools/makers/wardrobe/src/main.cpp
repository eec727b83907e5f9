// wardrobe all OUT      everything: meshes, thumbnails, head textures, catalogue, sheets
// wardrobe looks OUT    only the sheets of dressed characters and dancing couples
// wardrobe try OUT ID…  quick look at wares whose id or name contains one of the words
// wardrobe pokes OUT    counts covered skin that shows while dancing
#include "catalogue.h"
#include "workshop.h"
#include <chrono>
#include <filesystem>

namespace {
double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
const Vec kBackTop = Rgb(0xFFF3DF), kBackBottom = Rgb(0xF3CFA6);

void DrawTry(const Studio& studio, const std::vector<const Ware*>& wares, const std::string& file) {
    constexpr int kWidth = 250, kHeight = 520, kScale = 2;
    const int columns = std::min<int>(6, (int)wares.size()), rows = ((int)wares.size() + columns - 1) / columns;
    Image sheet(columns * 2 * kWidth * kScale, rows * kHeight * kScale);
    std::vector<Dressed> dressed(wares.size());
#pragma omp parallel for schedule(dynamic)
    for (size_t i = 0; i < wares.size(); i++) {
        const Ware& w = *wares[i];
        Look look{w.woman, {w.id}};
        if (w.kind != Kind::Hair)
            look.wares.push_back(w.woman ? "Hair_F_N002" : "Hair_M_N001");
        look.wares.push_back(w.woman ? "HairColour_F_N002" : "HairColour_M_N002");
        if (w.kind != Kind::Outfit)
            look.wares.push_back(w.woman ? "Outfit_F_N001" : "Outfit_M_N001");
        if (w.kind != Kind::Shoes)
            look.wares.push_back(w.woman ? "Shoes_F_N002" : "Shoes_M_N004");
        dressed[i] = Dress(studio, look);
        printf("%-18s %-20s look %5d triangles\n", w.id.c_str(), w.name.c_str(), dressed[i].triangles);
    }
    for (size_t i = 0; i < wares.size(); i++)
        for (int side = 0; side < 2; side++) {
            Image cell(kWidth * kScale, kHeight * kScale);
            const bool head = wares[i]->kind != Kind::Outfit && wares[i]->kind != Kind::Shoes && wares[i]->kind != Kind::Wrist,
                       shoes = wares[i]->kind == Kind::Shoes;
            const float up = wares[i]->woman ? 0 : .09f;
            const Vec at{0, head ? 1.40f + up : shoes ? .14f : .80f + up * .5f, 0};
            const Camera camera{at + Vec{0, shoes ? .9f : .35f, 6}, at, head ? 8.0f : shoes ? 4.6f : 17.0f};
            Backdrop(cell, camera, kBackTop, kBackBottom, {{0, 0, 0}});
            DrawDressed(cell, camera, studio, dressed[i], 0, 1, {}, side ? (shoes ? -1.2f : 2.7f) : shoes ? .5f : -.35f);
            const int x0 = (int)(i % columns * 2 + side) * cell.width, y0 = (int)(i / columns) * cell.height;
            for (int y = 0; y < cell.height; y++)
                for (int x = 0; x < cell.width; x++) {
                    sheet.colour[(y0 + y) * sheet.width + x0 + x] = cell.colour[y * cell.width + x];
                    sheet.alpha[(y0 + y) * sheet.width + x0 + x] = 1;
                }
        }
    SavePng(sheet, file, kScale);
}

void DrawLooks(const Studio& studio, const std::string& file) {
    constexpr int kScale = 3, kCell = 330, kHeight = 640;
    const auto& looks = Looks();
    std::vector<Dressed> dressed(looks.size());
#pragma omp parallel for schedule(dynamic)
    for (size_t i = 0; i < looks.size(); i++)
        dressed[i] = Dress(studio, looks[i]);
    const int columns = 6, rows = (int)looks.size() / columns;
    Image sheet(columns * kCell * kScale, rows * kHeight * kScale);
    for (int r = 0; r < rows; r++) {
        Image row(sheet.width, kHeight * kScale);
        const Camera camera{{0, 1.25f, 12}, {0, .86f, 0}, 9.0f};
        std::vector<Vec> feet;
        const float step = .93f;
        for (int c = 0; c < columns; c++)
            feet.push_back({(c - (columns - 1) * .5f) * step, 0, 0});
        Backdrop(row, camera, kBackTop, kBackBottom, feet);
        for (int c = 0; c < columns; c++) {
            const int i = r * columns + c;
            const bool cheer = i % 5 == 3;
            DrawDressed(row, camera, studio, dressed[i], cheer ? 2 : 0, cheer ? 1.2f : 1 + i * .7f, feet[c],
                        i % 2 ? .25f : -.25f);
            printf("LOOK %-16s %5d triangles %d materials\n", looks[i].title.c_str(), dressed[i].triangles, dressed[i].materials);
        }
        std::copy(row.colour.begin(), row.colour.end(), sheet.colour.begin() + (long)r * row.width * row.height);
    }
    std::fill(sheet.alpha.begin(), sheet.alpha.end(), 1.f);
    SavePng(sheet, file, kScale);
}

// Couples in the waltz, to look for legs, hems and hands that meet where they should not.
void DrawDance(const Studio& studio, const std::string& file) {
    constexpr int kScale = 2, kWidth = 300, kHeight = 380, kMoments = 6;
    const std::pair<int, int> couples[] = {{9, 1}, {0, 7}, {6, 10}}; // indices of looks
    Image sheet(kWidth * kMoments * kScale, kHeight * 3 * kScale);
    for (int row = 0; row < 3; row++) {
        const Dressed her = Dress(studio, Looks()[couples[row].first]), him = Dress(studio, Looks()[couples[row].second]);
        for (int i = 0; i < kMoments; i++) {
            Image cell(kWidth * kScale, kHeight * kScale);
            const Camera camera{{0, 1.25f, 6}, {0, .86f, 0}, 18.5f};
            Backdrop(cell, camera, kBackTop, kBackBottom, {});
            DrawDressed(cell, camera, studio, her, 1, i + .4f * row + .1f, {}, 0);
            DrawDressed(cell, camera, studio, him, 1, i + .4f * row + .1f, {}, 0);
            for (int y = 0; y < cell.height; y++)
                std::copy_n(&cell.colour[y * cell.width], cell.width,
                            &sheet.colour[(row * cell.height + y) * sheet.width + i * cell.width]);
        }
    }
    std::fill(sheet.alpha.begin(), sheet.alpha.end(), 1.f);
    SavePng(sheet, file, kScale);
}

// Mesh and thumbnail. Gives a line about them.
std::string MakeItem(const Studio& studio, const Ware& w, const std::string& out) {
    const double begun = Now();
    if (w.kind == Kind::HairColour) {
        Ware sample = FindWare(w.woman ? "Hair_F_N003" : "Hair_M_N001"); // a colour is shown on a hairdo
        sample.kind = w.kind;
        sample.colour = w.colour;
        Thumbnail(studio, sample, Make(sample), out + "/thumbs/" + w.id + ".png");
        return {};
    }
    std::string report;
    const Made made = w.make ? Make(w) : Made{};
    if (w.make) {
        const std::string file = out + "/meshes/" + w.id + ".glb";
        WriteGlb(file, w.woman ? Woman() : Man(), WithVolumes(w, made));
        char line[160];
        snprintf(line, sizeof line, "ITEM %-22s %-20s %5d triangles %4d KB %5.1f s\n", w.id.c_str(), w.name.c_str(),
                 made.triangles, (int)(std::filesystem::file_size(file) / 1000), Now() - begun);
        report = line;
    }
    const bool swatch = w.kind == Kind::Head && w.subType >= (int)HeadPart::SkinColour; // the game shows these as a tinted circle
    if (!swatch)
        Thumbnail(studio, w, made, out + "/thumbs/" + w.id + ".png");
    return report;
}

// The two people without clothes, with their dances.
void MakeBodies(const Studio& studio, const std::string& out) {
    for (bool woman : {true, false}) {
        const int i = Studio::Index(woman);
        const std::string letter = woman ? "f" : "m";
        // The game tints "head"; "skin" is a finished example for other viewers.
        SaveTexture(studio.head[i], out + "/textures/head_" + letter + ".png");
        Texture example = Bake(studio.head[i], Rgb(0xFFC9A3), Rgb(0xB5672F), {});
        example.alpha.clear(); // there it marks glitter, other viewers would take it for transparency
        SaveTexture(example, out + "/textures/skin_" + letter + ".png");
        WriteGlb(out + "/meshes/base_" + letter + ".glb", woman ? Woman() : Man(),
                 BodyParts(woman ? Woman() : Man(), studio.body[i], {}), studio.clips[i], "../textures/head_" + letter + ".png");
    }
}

void MakeEverything(const std::string& out) {
    for (const char* folder : {"meshes", "thumbs", "textures"})
        std::filesystem::create_directories(out + "/" + folder);
    double start = Now();
    const Studio studio = OpenStudio();
    printf("bodies and dances %.1f s\n", Now() - start);
    start = Now();
    const auto& wares = Collection();
    std::vector<std::string> report(wares.size());
#pragma omp parallel for schedule(dynamic)
    for (size_t i = 0; i < wares.size(); i++)
        report[i] = MakeItem(studio, wares[i], out);
    for (const std::string& line : report)
        printf("%s", line.c_str());
    printf("items %.1f s\n", Now() - start);
    start = Now();
    MakeBodies(studio, out);
    for (const MakeupPicture& m : MakeupPictures())
        SavePng(DrawPicture(m), out + "/textures/" + m.name + ".png", 1, true);
    WriteCatalogue(out);
    DrawLooks(studio, out + "/looks.png");
    DrawDance(studio, out + "/dance.png");
    printf("bodies, textures, looks %.1f s\n", Now() - start);
}
} // namespace

int main(int count, char** words) {
    const std::vector<std::string> args(words + 1, words + count);
    if (args.size() >= 2 && args[0] == "all") {
        MakeEverything(args[1]);
        return 0;
    }
    if (args.size() >= 2 && args[0] == "bodies") {
        for (const char* folder : {"meshes", "textures"})
            std::filesystem::create_directories(args[1] + "/" + folder);
        MakeBodies(OpenStudio(), args[1]);
        return 0;
    }
    if (args.size() >= 2 && args[0] == "looks") {
        const Studio studio = OpenStudio();
        DrawLooks(studio, args[1] + "/looks.png");
        DrawDance(studio, args[1] + "/dance.png");
        return 0;
    }
    if (args.size() >= 2 && args[0] == "pokes") {
        const Studio studio = OpenStudio();
        std::vector<std::string> lines(Collection().size());
#pragma omp parallel for schedule(dynamic)
        for (size_t i = 0; i < lines.size(); i++) {
            const Ware& w = Collection()[i];
            if (w.kind != Kind::Outfit)
                continue;
            const Poke p = CountPokes(studio, w);
            char line[120];
            snprintf(line, sizeof line, "POKE %-14s %-20s %6ld of %ld pixels, uncut body %ld\n", w.id.c_str(), w.name.c_str(),
                     p.cut, p.figure, p.uncut);
            lines[i] = line;
            if (p.worst > 20)
                SavePng(p.picture, args[1] + "/poke_" + w.id + ".png", 1, true);
        }
        for (const std::string& line : lines)
            printf("%s", line.c_str());
        return 0;
    }
    if (args.size() >= 3 && (args[0] == "try" || args[0] == "make")) {
        std::vector<const Ware*> chosen;
        for (const Ware& w : Collection())
            for (size_t i = 2; i < args.size(); i++)
                if (w.make && (w.id + " " + w.name).find(args[i]) != std::string::npos) {
                    chosen.push_back(&w);
                    break;
                }
        if (!chosen.empty() && args[0] == "try")
            DrawTry(OpenStudio(), chosen, args[1] + "/try.png");
        if (!chosen.empty() && args[0] == "make") {
            for (const char* folder : {"meshes", "thumbs"})
                std::filesystem::create_directories(args[1] + "/" + folder);
            const Studio studio = OpenStudio();
            for (const Ware* w : chosen)
                printf("%s", MakeItem(studio, *w, args[1]).c_str());
        }
        return chosen.empty();
    }
    fprintf(stderr, "usage: wardrobe all OUT | make OUT WORD... | try OUT WORD... | looks OUT | pokes OUT\n");
    return 2;
}
