// Assets that are JSON files of their own.
#pragma once
#include "engine/data/JsonFields.h"

#include <map>
#include <memory>
#include <optional>

namespace engine {

struct ContentFile {
    JsonReader reader; // knows the file for messages
    Json json;
};
// Reads content/FOLDER/NAME.json. None when there is no such file, or when it is no JSON, which is logged.
std::optional<ContentFile> ReadContent(std::string_view folder, std::string_view name);

template <size_t N>
struct FolderName {
    constexpr FolderName(const char (&text)[N]) { std::copy_n(text, N, name); }
    char name[N];
};
// Reads a described type, or one with a function `bool Read(JsonReader&, const Json&)`. What does not fit is logged with file and
// line, and the rest holds.
template <class T, FolderName Folder>
std::shared_ptr<void> LoadContent(std::string_view name) {
    auto file = ReadContent(Folder.name, name);
    if (!file)
        return nullptr;
    auto value = std::make_shared<T>();
    if constexpr (requires { value->Read(file->reader, file->json); })
        value->Read(file->reader, file->json);
    else
        file->reader.Read(file->json, *value);
    return value;
}

// Who can load which files, for the content check: by folder ("effects") or by file ("data/Fonts"). Every error that is logged
// meanwhile is a problem of the content.
using ContentLoader = std::shared_ptr<void> (*)(std::string_view name);
std::map<std::string, ContentLoader, std::less<>>& GetContentLoaders();

// Makes the files of a folder assets of type T: RegisterContent<Effect, "effects">().
template <class T, FolderName Folder>
void RegisterContent(ContentLoader loader = &LoadContent<T, Folder>) {
    SetAssetLoader<T>(loader);
    GetContentLoaders()[Folder.name] = loader;
}
// For a designers' table of which there is one: Asset<Prices>("Prices") is content/data/Prices.json.
template <class T>
void RegisterTable() {
    SetAssetLoader<T>(&LoadContent<T, "data">);
    GetContentLoaders()["data/" + std::string(TypeOf<T>().GetName())] = &LoadContent<T, "data">;
}

} // namespace engine
