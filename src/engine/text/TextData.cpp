/*
 * Reads a table when it is first asked for and hands out the kept one afterwards.
 */
#include "engine/text/TextData.h"

#include "engine/core/Log.h"
#include "engine/data/Content.h"

#include <map>

namespace engine {

const Json& GetTextData(const std::string& name) {
    // Never freed, and map entries don't move, so returned references stay valid.
    static auto* tables = new std::map<std::string, Json>;
    const auto [entry, isNew] = tables->try_emplace(name);
    if (!isNew)
        return entry->second;
    if (std::optional<ContentFile> file = ReadContent("data", name))
        entry->second = std::move(file->json);
    else
        LogError("The table " + name + ".json can't be read");
    return entry->second;
}

} // namespace engine
