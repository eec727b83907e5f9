#include "engine/display/SpriteLibrary.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Picture.h"
#include "engine/display/RenderTexture.h"
#include "engine/display/Sprite.h"

#include <future>
#include <unordered_map>

namespace engine {

namespace {

// The list that the packer wrote.
struct Index {
    struct Entry {
        const std::string* page;
        const Json* sprite;
    };
    Json pages;
    std::unordered_map<std::string_view, Entry> sprites;
};

const Index& GetIndex() {
    static const Index* const index = [] {
        auto* made = new Index;
        const auto file = Folders::GetArt() / "sprites.json";
        std::string error = "can't be read; the build makes it";
        const auto text = ReadFile(file);
        if (!text || !Json::Parse(*text, made->pages, error))
            LogError(file.string() + ": " + error);
        for (const auto& [name, page] : made->pages.GetMembers())
            for (const auto& [sprite, json] : page["sprites"].GetMembers())
                made->sprites[sprite] = {&name, &json};
        return made;
    }();
    return *index;
}

Vector4 ReadNumbers(const Json& json) {
    Vector4 numbers(0);
    for (size_t i = 0; i < std::min<size_t>(json.GetItems().size(), 4); ++i)
        numbers[int(i)] = float(json.GetItems()[i].GetNumber());
    return numbers;
}

Rect ToRect(const Vector4& numbers) {
    return {numbers.x, numbers.y, numbers.z, numbers.w};
}

std::vector<uint8_t> ReadPixels(const std::filesystem::path& file) {
    auto picture = ReadPicture(ReadFile(file).value_or(""));
    if (!picture)
        LogErrorOnce("Picture " + file.string() + " is broken");
    return picture ? std::move(picture->pixels) : std::vector<uint8_t>();
}

// Where there is a screen, the pixels are read on another thread while the game goes on.
std::shared_ptr<Texture> MakeTexture(const std::filesystem::path& file, int width, int height) {
    using Pixels = std::future<std::vector<uint8_t>>;
    const auto ahead =
        std::make_shared<Pixels>(GraphicsDevice::IsOpen() ? std::async(std::launch::async, &ReadPixels, file) : Pixels());
    return std::make_shared<Texture>(width, height, [file, ahead] { return ahead->valid() ? ahead->get() : ReadPixels(file); });
}

std::shared_ptr<void> LoadTexture(std::string_view name) {
    if (name.starts_with("render/"))
        return std::shared_ptr<Texture>(std::make_shared<RenderTexture>(512, 512));
    const Json& page = GetIndex().pages[name];
    if (page.IsObject()) {
        const Vector4 size = ReadNumbers(page["size"]);
        auto texture = MakeTexture(Folders::GetArt() / (std::string(name) + ".webp"), int(size.x), int(size.y));
        texture->hasMipmaps = true;
        return texture;
    }
    const auto file = Folders::GetContent() / name;
    const auto size = ReadPictureSize(ReadFile(file).value_or(""));
    return size ? MakeTexture(file, size->first, size->second) : nullptr;
}

std::shared_ptr<void> LoadSprite(std::string_view name) {
    const auto found = GetIndex().sprites.find(name);
    if (found == GetIndex().sprites.end())
        return nullptr;
    const auto& [page, json] = found->second;
    auto sprite = std::make_shared<Sprite>();
    sprite->texture = Asset<Texture>(*page);
    const Vector4 size = ReadNumbers((*json)["size"]);
    const Vector4 pageSize = ReadNumbers(GetIndex().pages[*page]["size"]);
    const Rect place = ToRect(ReadNumbers((*json)["place"]));
    sprite->uv = {place.x / pageSize.x, place.y / pageSize.y, place.width / pageSize.x, place.height / pageSize.y};
    sprite->size = {size.x, size.y};
    sprite->trim = ToRect(ReadNumbers((*json)["trim"]));
    sprite->slices = ReadNumbers((*json)["slices"]);
    sprite->tiles = (*json)["tiles"].GetBool();
    return sprite;
}

} // namespace

void RegisterSprites() {
    SetAssetLoader<Texture>(&LoadTexture);
    SetAssetLoader<Sprite>(&LoadSprite);
}

const Sprite& GetMissingSprite() {
    static const Sprite* const sprite = [] {
        constexpr int kSquares = 4;
        auto texture = std::make_shared<Texture>(kSquares, kSquares);
        for (int y = 0; y < kSquares; ++y)
            for (int x = 0; x < kSquares; ++x)
                texture->SetPixel(x, y, (x + y) % 2 ? Colour{1, 0, 1, 1} : Colour{0, 0, 0, 1});
        auto* made = new Sprite;
        made->texture = Asset<Texture>(std::move(texture));
        made->size = {128, 128};
        return made;
    }();
    return *sprite;
}

} // namespace engine
