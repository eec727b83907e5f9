// Packs the game's pictures into atlases: artpack PROJECT OUTPUT
//
// Reads PROJECT/content/art/sprites.json, writes OUTPUT/PAGE.webp and OUTPUT/sprites.json, which engine/display/SpriteLibrary
// reads. Colours are not multiplied by alpha. Pages whose pictures have not changed stay as they are.
#include "Atlas.h"
#include "Painter.h"
#include "Recipe.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/JsonFields.h"

#include <atomic>
#include <fmt/format.h>
#include <functional>
#include <optional>
#include <thread>
#include <webp/encode.h>

using engine::Json;
namespace fs = std::filesystem;

namespace {

// Returns when all work is done: workers is destroyed before next, and its jthreads join while
// next is still there. Counting next up gives each item to one thread, and a slow item doesn't
// hold up the rest. The work runs on several threads at once, so items may share only what allows
// that, such as an atomic.
void ForEachInParallel(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> workers;
    // hardware_concurrency may give 0 when the number isn't known; one thread is used then.
    for (size_t i = 0; i < std::min<size_t>(count, std::max(1u, std::thread::hardware_concurrency())); ++i)
        workers.emplace_back([&] {
            for (size_t item = next++; item < count; item = next++)
                work(item);
        });
}

// Filled in stages: Pack sets name, recipe, key and the old index, MakePages the sprites, and
// FinishPage a new index.
struct Page {
    std::string name;
    PageRecipe recipe;
    std::string key; // of all that it is made from
    std::vector<PaintedSprite> sprites;
    Json index;
};

// Puts the packer's code, names, recipes and the bytes of the source files together, so that a
// change in any of them should give another key. A file that can't be read adds nothing and isn't
// reported here.
std::string MakeKey(const Painter& painter, const std::string& packer, const PageRecipe& page) {
    std::string all = packer;
    for (const auto& [name, recipe] : page.sprites) {
        all += name + engine::WriteJson(recipe).Write();
        std::vector<Layer> layers = recipe.layers;
        layers.push_back(recipe);
        for (const Layer& layer : layers)
            all += engine::ReadFile(painter.GetSource(layer)).value_or("");
    }
    return fmt::format("{:016x}", std::hash<std::string>()(all));
}

// The packer's own code is part of what pages are made from.
std::string ReadPacker(const fs::path& project) {
    std::string all;
    // A source file must be listed here for a change in it to renew the pages.
    for (const char* file : {"Atlas.cpp", "Bitmap.cpp", "Painter.cpp", "Recipe.cpp", "artpack.cpp"})
        all += engine::ReadFile(project / "tools/artpack" / file).value_or("");
    return all;
}

// Photos are a fifth as large when they may lose what nobody sees.
std::string WriteWebp(const engine::Picture& picture, bool isPhoto) {
    WebPConfig config;
    WebPPicture webp;
    WebPMemoryWriter writer;
    WebPMemoryWriterInit(&writer);
    // WebPConfigInit comes first, since the preset alters a config that is already filled in.
    if (!WebPConfigInit(&config) || !(isPhoto || WebPConfigLosslessPreset(&config, 1)) || !WebPPictureInit(&webp))
        return {};
    if (isPhoto) {
        config.quality = 90;
        config.use_sharp_yuv = 1;
    }
    webp.use_argb = 1;
    webp.width = picture.width;
    webp.height = picture.height;
    webp.writer = WebPMemoryWrite;
    webp.custom_ptr = &writer;
    // WebP takes the top row first, but rows count from the bottom here, so it starts at the last
    // row and steps backwards.
    const bool isWritten =
        WebPPictureImportRGBA(&webp, picture.At(0, picture.height - 1), -picture.width * 4) && WebPEncode(&config, &webp);
    // Copied before the writer's memory is freed.
    std::string bytes(reinterpret_cast<const char*>(writer.mem), isWritten ? writer.size : 0);
    WebPPictureFree(&webp);
    WebPMemoryWriterClear(&writer);
    return bytes;
}

// Whole values are written as integers: 64.0 becomes 64, while 10.5 stays.
Json ToList(std::initializer_list<double> values) {
    Json list = Json::List();
    for (const double value : values)
        list.Add(value == int64_t(value) ? Json(int64_t(value)) : Json(value));
    return list;
}

// How long a part of the sprite becomes where the sprite is stretched, as panels are.
double Stretch(int from, int to, double startSlice, double endSlice, int size) {
    constexpr double kMore = 400;
    const double middle = size - startSlice - endSlice;
    const double stretched = std::min<double>(to, size - endSlice) - std::max<double>(from, startSlice);
    const bool isStretched = startSlice + endSlice > 0 && middle > 0 && stretched > 0;
    return to - from + (isStretched ? stretched / middle * kMore : 0);
}

// The largest part that hides all behind it, also where filters mix its edge with what lies beside it.
std::optional<Bitmap::Bounds> FindSolid(const PaintedSprite& sprite, const SpriteRecipe& recipe) {
    constexpr int kEdge = 2;
    constexpr double kSmallest = 48;                              // each way: less isn't worth it
    const engine::Vector4 slices = recipe.slices * recipe.detail; // top, right, bottom, left
    const int width = sprite.picture.GetWidth(), height = sprite.picture.GetHeight();
    const bool joinsAcross = sprite.across != PaintedSprite::Beyond::Nothing;
    const bool joinsAbove = sprite.upAndDown != PaintedSprite::Beyond::Nothing;
    std::optional<Bitmap::Bounds> best;
    double largest = 0;
    sprite.picture.VisitSolid([&](Bitmap::Bounds part) {
        // Sides move in by 2 pixels, away from where a filter could mix in something transparent.
        // At the picture's border they stay if something joins there: 0..100 of a width of 100 is
        // kept, but becomes 2..98 without a neighbour.
        part.left += joinsAcross && part.left == 0 ? 0 : kEdge;
        part.right -= joinsAcross && part.right == width ? 0 : kEdge;
        part.bottom += joinsAbove && part.bottom == 0 ? 0 : kEdge;
        part.top -= joinsAbove && part.top == height ? 0 : kEdge;
        const double across = Stretch(part.left, part.right, slices.w, slices.y, width);
        const double up = Stretch(part.bottom, part.top, slices.z, slices.x, height);
        // Also drops parts that the moved sides have used up, as their length is negative. Of
        // equal ones the first stays.
        if (std::min(across, up) < kSmallest * recipe.detail || across * up <= largest)
            return;
        largest = across * up;
        best = part;
    });
    return best;
}

// Empty where the corners aren't worth it.
Json DescribeCorners(const PaintedSprite& sprite, const SpriteRecipe& recipe) {
    constexpr int kEdge = 2;
    constexpr double kSmallest = 200 * 200, kLeastShare = 0.08;
    const int width = sprite.part.right - sprite.part.left, height = sprite.part.top - sprite.part.bottom;
    const double area = width * height;
    if (sprite.isWhole || area < kSmallest * recipe.detail * recipe.detail)
        return {};
    Json corners = Json::List();
    double saved = 0;
    for (const int way : sprite.picture.GetEmptyCorners(sprite.part)) {
        // Leaves 2 pixels for filters. Half the shorter side is the limit, so that two cuts on one
        // side can't overlap.
        const int cut = std::clamp(way - kEdge, 0, std::min(width, height) / 2);
        saved += cut * cut / 2.0;
        corners.Add(cut / double(recipe.detail));
    }
    // A part of 300 by 300 has to save 7200 pixels: four cuts of 70 save 9800 and are kept, four
    // of 50 save 5000 and are dropped.
    return saved < area * kLeastShare ? Json() : corners;
}

// Only place is in pixels of the page. The other lengths are in the recipe's units, so they are
// divided by detail, except slices, which were never multiplied by it. The sprite must have its
// place on the page by now.
Json Describe(const PaintedSprite& sprite, const SpriteRecipe& recipe) {
    const double detail = recipe.detail;
    const Bitmap::Bounds& part = sprite.part;
    Json json = Json::Object();
    json.Set("size", ToList({sprite.picture.GetWidth() / detail, sprite.picture.GetHeight() / detail}));
    json.Set("place",
             ToList({double(sprite.x), double(sprite.y), double(part.right - part.left), double(part.top - part.bottom)}));
    json.Set("trim", ToList({part.left / detail, part.bottom / detail, (part.right - part.left) / detail,
                             (part.top - part.bottom) / detail}));
    // Reordered from top, right, bottom, left to left, bottom, right, top.
    if (recipe.slices != engine::Vector4(0))
        json.Set("slices", ToList({recipe.slices.w, recipe.slices.z, recipe.slices.y, recipe.slices.x}));
    if (recipe.tiles)
        json.Set("tiles", true);
    if (recipe.hollow)
        json.Set("hollow", true);
    else if (const auto solid = FindSolid(sprite, recipe))
        json.Set("solid", ToList({solid->left / detail, solid->bottom / detail, (solid->right - solid->left) / detail,
                                  (solid->top - solid->bottom) / detail}));
    if (Json corners = DescribeCorners(sprite, recipe); corners.IsList())
        json.Set("corners", std::move(corners));
    return json;
}

bool FinishPage(Page& page, const fs::path& output) {
    // Has to come before Describe, which reads the places that are set here.
    const engine::Picture picture = page.recipe.isAlone ? MakePageOfOne(page.sprites.front()) : MakePage(page.sprites);
    if (picture.pixels.empty()) {
        engine::LogError(fmt::format("The sprites of page \"{}\" don't fit on one; give some of them another page", page.name));
        return false;
    }
    page.index = Json::Object();
    page.index.Set("key", page.key);
    page.index.Set("size", ToList({double(picture.width), double(picture.height)}));
    Json sprites = Json::Object();
    for (const PaintedSprite& sprite : page.sprites)
        sprites.Set(sprite.name, Describe(sprite, page.recipe.sprites.at(sprite.name)));
    page.index.Set("sprites", std::move(sprites));
    // Only a sprite alone on its page can be stored as a photo; shared pages are lossless.
    const bool isPhoto = page.recipe.isAlone && page.recipe.sprites.begin()->second.photo;
    return engine::WriteFile(output / (page.name + ".webp"), WriteWebp(picture, isPhoto));
}

bool MakePages(const std::vector<Page*>& pages, const Painter& painter, const fs::path& output) {
    struct Job {
        PaintedSprite* sprite;
        const SpriteRecipe* recipe;
    };
    std::vector<Job> jobs;
    for (Page* page : pages) {
        // Gets its final size before the jobs point into it, as growing later could move the
        // sprites.
        page->sprites.resize(page->recipe.sprites.size());
        size_t i = 0;
        for (const auto& [name, recipe] : page->recipe.sprites) {
            page->sprites[i].name = name;
            jobs.push_back({&page->sprites[i++], &recipe});
        }
    }
    std::atomic<bool> isGood = true;
    // Sprites of all changed pages share the threads. A failure doesn't stop the others, so one
    // run logs their errors too.
    ForEachInParallel(jobs.size(), [&](size_t i) {
        const auto& [sprite, recipe] = jobs[i];
        using Beyond = PaintedSprite::Beyond;
        const bool hasSlices = recipe->slices != engine::Vector4(0);
        sprite->isWhole = hasSlices || recipe->tiles || recipe->joins;
        // With joins, both directions continue: with the other side if the sprite also tiles,
        // otherwise with more of the same. Tiles alone continue across only, and not when there
        // are slices.
        if (recipe->joins)
            sprite->across = sprite->upAndDown = recipe->tiles ? Beyond::OtherSide : Beyond::Same;
        else if (recipe->tiles && !hasSlices)
            sprite->across = Beyond::OtherSide;
        if (auto picture = painter.Paint(sprite->name, *recipe))
            sprite->picture = std::move(*picture);
        else
            isGood = false;
    });
    if (!isGood)
        return false;
    // Starts after all painting, since a page needs its sprites complete. Each call changes only
    // its own Page and the shared isGood.
    ForEachInParallel(pages.size(), [&](size_t i) {
        if (!FinishPage(*pages[i], output))
            isGood = false;
    });
    return isGood;
}

bool Pack(const fs::path& project, const fs::path& output) {
    auto recipes = ReadRecipes(project / "content/art/sprites.json");
    if (!recipes)
        return false;
    Json before;
    std::string error;
    // A first run has no index and begins with an empty one, in which no key matches.
    Json::Parse(engine::ReadFile(output / "sprites.json").value_or("{}"), before, error);

    const Painter painter(project);
    const std::string packer = ReadPacker(project);
    std::vector<Page> pages;
    for (auto& [name, recipe] : *recipes) {
        Page& page = pages.emplace_back();
        page.name = name;
        page.recipe = std::move(recipe);
    }
    // Pointers are taken only now that pages has stopped growing.
    std::vector<Page*> changed;
    for (Page& page : pages) {
        page.key = MakeKey(painter, packer, page.recipe);
        // Carried over for unchanged pages; FinishPage replaces it for the others.
        page.index = before[page.name];
        // Looks for the file as well, so that a deleted page is made again.
        if (page.index["key"].GetText() != page.key || !fs::exists(output / (page.name + ".webp")))
            changed.push_back(&page);
    }
    if (!MakePages(changed, painter, output))
        return false;
    // Written last: if packing fails, the old index stays and its keys still differ from those of
    // the changed pages, so the next run packs them again. Pages no longer in the recipes drop out
    // here.
    Json index = Json::Object();
    for (Page& page : pages)
        index.Set(page.name, std::move(page.index));
    engine::Log(fmt::format("Packed {} of {} pages", changed.size(), pages.size()));
    return engine::WriteFile(output / "sprites.json", index.Write(1));
}

} // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        engine::Log("Usage: artpack PROJECT OUTPUT");
        // Asking for help is a success; 2 means wrong arguments, and 1 is left for failed packing.
        return count == 2 && std::string_view(arguments[1]) == "--help" ? 0 : 2;
    }
    return Pack(arguments[1], arguments[2]) ? 0 : 1;
}
