#include "engine/text/TextData.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"

#include <map>

namespace engine {

const Json& GetTextData(const std::string& name) {
    static auto* tables = new std::map<std::string, Json>;
    const auto [entry, isNew] = tables->try_emplace(name);
    if (!isNew)
        return entry->second;
    const std::filesystem::path file = Folders::GetContent() / "data" / (name + ".json");
    const std::optional<std::string> text = ReadFile(file);
    std::string error = "can't be read";
    if (!text || !Json::Parse(*text, entry->second, error))
        LogError(file.string() + ": " + error);
    return entry->second;
}

} // namespace engine
