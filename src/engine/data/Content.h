// Assets that are JSON files of their own.
#pragma once
#include "engine/data/JsonFields.h"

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
// The loader of a described type with such files: SetAssetLoader<Effect>(&LoadContent<Effect, "effects">). What does not fit is
// logged with file and line, and the rest holds.
template <class T, FolderName Folder>
std::shared_ptr<void> LoadContent(std::string_view name) {
    auto file = ReadContent(Folder.name, name);
    if (!file)
        return nullptr;
    auto value = std::make_shared<T>();
    file->reader.Read(file->json, *value);
    return value;
}

} // namespace engine
