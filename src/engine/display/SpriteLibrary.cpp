/*
 * Finds sprites and textures by name for the asset system. The packer's list is read once into an
 * Index, either ahead on another thread or by the first who needs it, and LoadTexture and
 * LoadSprite look names up there. A sprite refers to its atlas page by name, so the page goes
 * through the texture loader in turn. Pixels come later through reader functions that the textures
 * hold, and broken pictures become a checkered mark of the same size.
 */
#include "engine/display/SpriteLibrary.h"

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/display/AtlasPage.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Picture.h"
#include "engine/display/RenderTexture.h"
#include "engine/display/Sprite.h"

#include <array>
#include <future>
#include <map>
#include <unordered_map>

namespace engine {

namespace {

// The list that the packer wrote.
struct Index {
    struct Page {
        int width, height;
    };
    struct Entry {
        // Points to the key in `pages`. Map nodes stay where they are when others are added or the
        // map is moved, so this holds as long as the index lives.
        const std::string* page;
        Sprite sprite; // without its texture
    };
    std::map<std::string, Page, std::less<>> pages;
    std::unordered_map<std::string, Entry> sprites;
};

Vector4 ReadNumbers(const Json& json) {
    // Missing numbers stay 0, and those after the fourth are ignored.
    Vector4 numbers(0);
    for (size_t i = 0; i < std::min<size_t>(json.GetItems().size(), 4); ++i)
        numbers[int(i)] = float(json.GetItems()[i].GetNumber());
    return numbers;
}

Rect ToRect(const Vector4& numbers) {
    return {numbers.x, numbers.y, numbers.z, numbers.w};
}

Sprite ReadSprite(const Json& json, const Index::Page& page) {
    const Rect place = ToRect(ReadNumbers(json["place"]));
    const auto width = float(page.width), height = float(page.height);
    Sprite sprite;
    // From pixels to shares of the page: a place of 512, 0, 256, 128 on a page of 1024 x 1024
    // becomes 0.5, 0, 0.25, 0.125.
    sprite.uv = {place.x / width, place.y / height, place.width / width, place.height / height};
    sprite.size = Vector2(ReadNumbers(json["size"]));
    sprite.trim = ToRect(ReadNumbers(json["trim"]));
    sprite.slices = ReadNumbers(json["slices"]);
    sprite.solid = ToRect(ReadNumbers(json["solid"]));
    sprite.corners = ReadNumbers(json["corners"]);
    sprite.isHollow = json["hollow"].GetBool();
    sprite.tiles = json["tiles"].GetBool();
    return sprite;
}

Index ReadIndex() {
    Index index;
    Json pages;
    const auto file = Folders::GetArt() / "sprites.json";
    // Stands for a file without text; the parser gets the same string for its own message.
    std::string error = "can't be read; the build makes it";
    const auto text = ReadFile(file);
    if (!text || !Json::Parse(*text, pages, error))
        LogError(file.string() + ": " + error);
    for (const auto& [name, json] : pages.GetMembers()) {
        const Vector4 size = ReadNumbers(json["size"]);
        const auto page = index.pages.emplace(name, Index::Page{int(size.x), int(size.y)}).first;
        // A name that comes up again replaces the sprite stored before.
        for (const auto& [sprite, entry] : json["sprites"].GetMembers())
            index.sprites[sprite] = {&page->first, ReadSprite(entry, page->second)};
    }
    return index;
}

// The first who asks has it read; the others get the same.
const std::shared_future<Index>& BeginIndex(std::launch when) {
    // Made once, so `when` counts for the first call alone. With `deferred`, the list is read on
    // the thread that first calls get().
    static const auto* const index = new std::shared_future<Index>(std::async(when, &ReadIndex));
    return *index;
}
const Index& GetIndex() {
    return BeginIndex(std::launch::deferred).get();
}

// Squares that nobody overlooks, for what is missing.
std::vector<uint8_t> MakeMark(int width, int height, int squareSize) {
    Picture mark(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Magenta and black by turns: with squares of 32, x = 40 and y = 0 give 1 and so
            // magenta, while 40 and 40 give 2 and so black.
            const uint8_t colour = (x / squareSize + y / squareSize) % 2 ? 255 : 0;
            std::copy_n(std::array<uint8_t, 4>{colour, 0, colour, 255}.begin(), 4, mark.At(x, y));
        }
    return std::move(mark.pixels);
}

std::vector<uint8_t> ReadPixels(const std::filesystem::path& file, int width, int height) {
    auto picture = ReadPicture(ReadFile(file).value_or(""));
    // The texture has already been made with this size, so a picture of another size can't fill
    // it.
    if (picture && picture->width == width && picture->height == height)
        return std::move(picture->pixels);
    LogErrorOnce("Picture " + file.string() + " is broken");
    return MakeMark(width, height, 32);
}

// Where there is a screen, the pixels are read on another thread while the game goes on.
std::shared_ptr<Texture> MakeTexture(const std::filesystem::path& file, int width, int height) {
    using Pixels = std::future<std::vector<uint8_t>>;
    // Shared because std::function must be copyable and a future is not. Without a screen the
    // future stays empty.
    const auto ahead = std::make_shared<Pixels>(
        GraphicsDevice::IsOpen() ? std::async(std::launch::async, &ReadPixels, file, width, height) : Pixels());
    // A future gives its result once, and get() waits if the thread is not done. When the pixels
    // are asked for again after they were freed, the file is read on the caller's thread.
    return std::make_shared<Texture>(
        width, height, [file, ahead, width, height] { return ahead->valid() ? ahead->get() : ReadPixels(file, width, height); });
}

std::shared_ptr<void> LoadTexture(std::string_view name) {
    // The results go through shared_ptr<Texture> so that the untyped pointer holds the address of
    // the Texture, whichever class was made.
    if (name.starts_with("render/"))
        return std::shared_ptr<Texture>(std::make_shared<RenderTexture>(512, 512));
    if (const auto page = GetIndex().pages.find(name); page != GetIndex().pages.end()) {
        const auto file = Folders::GetArt() / (std::string(name) + ".webp");
        const int width = page->second.width, height = page->second.height;
        return std::shared_ptr<Texture>(
            std::make_shared<AtlasPage>(width, height, [=] { return ReadPixels(file, width, height); }));
    }
    const auto file = Folders::GetContent() / name;
    const auto size = ReadPictureSize(ReadFile(file).value_or(""));
    return size ? MakeTexture(file, size->first, size->second) : nullptr;
}

std::shared_ptr<void> LoadSprite(std::string_view name) {
    const auto found = GetIndex().sprites.find(std::string(name));
    if (found == GetIndex().sprites.end())
        return nullptr;
    // A copy, since the entry in the shared index stays without a texture.
    auto sprite = std::make_shared<Sprite>(found->second.sprite);
    sprite->texture = Asset<Texture>(*found->second.page);
    return sprite;
}

} // namespace

void RegisterSprites() {
    AddFrameStep(FrameStep::Draw, &AtlasPage::FreeUnseen);
    SetAssetLoader<Texture>(&LoadTexture);
    SetAssetLoader<Sprite>(&LoadSprite);
}

void ReadSpritesAhead() {
    // Has no effect once somebody has asked for the index.
    BeginIndex(std::launch::async);
}

const Sprite& GetMissingSprite() {
    static const Sprite* const sprite = [] {
        constexpr int kSize = 128;
        auto* made = new Sprite;
        made->texture = Asset<Texture>(std::make_shared<Texture>(kSize, kSize, [] { return MakeMark(kSize, kSize, kSize / 4); }));
        made->size = {kSize, kSize};
        return made;
    }();
    return *sprite;
}

} // namespace engine
