/*
 * Reads a JSON file from the content folder into a tree, paired with a reader that knows its path,
 * and keeps the table of registered content loaders.
 */
#include "engine/data/Content.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"

namespace engine {

std::optional<ContentFile> ReadContent(std::string_view folder, std::string_view name) {
    const std::filesystem::path path = Folders::GetContent() / folder / (std::string(name) + ".json");
    const auto text = ReadFile(path);
    if (!text)
        return std::nullopt;
    ContentFile file{JsonReader(path.string(), JsonReader::Unknown::Reported), {}};
    std::string error;
    if (Json::Parse(*text, file.json, error))
        return file;
    // A failed parse leaves null in the tree but keeps the line where it stopped, which goes into
    // the message here.
    LogErrorOnce(path.string() + ":" + std::to_string(file.json.GetLine()) + ": " + error);
    return std::nullopt;
}

std::map<std::string, ContentLoader, std::less<>>& GetContentLoaders() {
    static auto* loaders = new std::map<std::string, ContentLoader, std::less<>>;
    return *loaders;
}

} // namespace engine
