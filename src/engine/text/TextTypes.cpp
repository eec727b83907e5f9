/*
 * Connects fonts, styles and text components with the asset system. Registration hands over
 * loaders, which run later, when an asset is asked for by name, and look that name up in the
 * tables of text data. It also makes texts follow the chosen language.
 */
#include "engine/text/TextTypes.h"

#include "engine/data/Content.h"
#include "engine/data/Translations.h"
#include "engine/text/Dropdown.h"
#include "engine/text/FontFace.h"
#include "engine/text/GlyphPages.h"
#include "engine/text/InputField.h"
#include "engine/text/TextData.h"

namespace engine {

namespace {

struct FontEntry {
    std::vector<std::string> files;
    std::string bold;

    static void Describe(Describer<FontEntry>& type) { type.Field<&FontEntry::files>("files").Field<&FontEntry::bold>("bold"); }
};

std::shared_ptr<void> LoadFont(std::string_view name) {
    const Json* json = GetTextData("Fonts").Find(name);
    if (!json)
        return nullptr;
    PrepareGlyphPages();
    FontEntry entry;
    JsonReader("Fonts.json", JsonReader::Unknown::Reported).Read(*json, entry);
    // Only the first file is opened ahead. This has to happen before the list is moved into the
    // font.
    if (!entry.files.empty())
        FontFace::OpenAhead(entry.files.front());
    return std::make_shared<Font>(std::move(entry.files), std::move(entry.bold));
}

// A style may be like another one but for what it says itself.
void ReadStyle(std::string_view name, TextStyle& style, int depth = 0) {
    const Json& json = GetTextData("TextStyles")[name];
    // The other style is read first, so that its values are overwritten by this one's: size 40 and
    // outline 4 there with size 60 here give 60 and 4. The depth ends a circle of styles that name
    // each other.
    if (const Json* like = json.Find("like"); like && depth < 10)
        ReadStyle(like->GetText(), style, depth + 1);
    if (json.IsObject())
        JsonReader("TextStyles.json", JsonReader::Unknown::Reported).ReadFields(json, &style, TypeOf<TextStyle>(), {"like"});
}

std::shared_ptr<void> LoadStyle(std::string_view name) {
    // Without this check an unknown name would give a style of mere defaults instead of none.
    if (!GetTextData("TextStyles").Find(name))
        return nullptr;
    const auto style = std::make_shared<TextStyle>();
    ReadStyle(name, *style);
    return style;
}

// Loads every entry of a table, for the content check.
template <class T>
std::shared_ptr<void> LoadEntries(std::string_view table) {
    // The returned pointer owns this list, so the entries stay held as long as the caller keeps
    // it.
    auto assets = std::make_shared<std::vector<Asset<T>>>();
    for (const auto& [name, entry] : GetTextData(std::string(table)).GetMembers())
        assets->emplace_back(name);
    return assets;
}

void FollowLanguage() {
    Text::SetLanguage(Translations::GetLanguage().code);
}

} // namespace

void RegisterTextTypes() {
    // Removing first keeps a repeated registration from adding the handler twice.
    Translations::OnLanguageChanged().Remove(Bind<&FollowLanguage>());
    Translations::OnLanguageChanged().Add(Bind<&FollowLanguage>());
    SetAssetLoader<Font>(&LoadFont);
    SetAssetLoader<TextStyle>(&LoadStyle);
    GetContentLoaders()["data/Fonts"] = &LoadEntries<Font>;
    GetContentLoaders()["data/TextStyles"] = &LoadEntries<TextStyle>;
    GetContentLoaders()["data/TextSprites"] = &LoadContent<std::vector<Asset<Sprite>>, "data">;
    RegisterTypes<Text, InputField, Dropdown>();
}

} // namespace engine
