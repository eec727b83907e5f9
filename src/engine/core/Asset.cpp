/*
 * Keeps one table of assets, by kind and name, and one of loaders, by kind. The assets are held
 * weakly: handles alone keep an entry alive, and once the last is gone the next FindAsset loads it
 * again. An entry without a value is handed out but not stored, so a missing asset is asked of the
 * loader each time.
 */
#include "engine/core/Asset.h"

#include "engine/core/LoadedAssets.h"
#include "engine/core/Log.h"

#include <map>

namespace engine::detail {

struct AssetEntry {
    std::string name;
    std::shared_ptr<void> value;
};

namespace {
using Key = std::pair<const void*, std::string>;
std::map<Key, std::weak_ptr<AssetEntry>>& Entries() {
    static auto* entries = new std::map<Key, std::weak_ptr<AssetEntry>>;
    return *entries;
}
std::map<const void*, AssetLoader>& Loaders() {
    static auto* loaders = new std::map<const void*, AssetLoader>;
    return *loaders;
}
} // namespace

void SetAssetLoader(const void* kind, AssetLoader loader) {
    Loaders()[kind] = loader;
}

std::shared_ptr<AssetEntry> FindAsset(const void* kind, std::string_view name) {
    if (name.empty())
        return nullptr;
    const Key key(kind, name);
    // A key stays in the map after its entry died, so finding it isn't enough: lock tells whether
    // somebody still holds the asset.
    if (const auto found = Entries().find(key); found != Entries().end())
        if (auto entry = found->second.lock())
            return entry;
    const auto loader = Loaders().find(kind);
    std::shared_ptr<void> value = loader == Loaders().end() ? nullptr : loader->second(name);
    // A handle without a value keeps the name, so that the developer can still read what is missing.
    auto entry = std::make_shared<AssetEntry>(std::string(name), std::move(value));
    if (entry->value)
        Entries()[key] = entry;
    return entry;
}

bool IsAssetLoaded(const void* kind, std::string_view name) {
    const auto found = Entries().find(Key(kind, name));
    return found != Entries().end() && !found->second.expired();
}

std::shared_ptr<AssetEntry> MakeAsset(const void* kind, std::string_view name, std::shared_ptr<void> value) {
    if (!value)
        return nullptr;
    auto entry = std::make_shared<AssetEntry>(std::string(name), std::move(value));
    // Without a name nobody can find it. A name already in use now leads to this entry, while
    // older handles keep theirs.
    if (!name.empty())
        Entries()[Key(kind, name)] = entry;
    return entry;
}

void ReportMissingAsset(std::string_view name) {
    LogErrorOnce("No asset \"" + std::string(name) + "\"");
}
void ReportSubstitute(const char* function) {
    std::string_view type = function; // "... [T = game::Prices]"
    // The 4 skips "T = " itself, which leaves "game::Prices]"; the bracket is cut off below.
    type = type.substr(type.find("T = ") + 4);
    LogErrorOnce("A missing " + std::string(type.substr(0, type.rfind(']'))) + " is used with its defaults");
}
void* GetAssetValue(const AssetEntry& entry) {
    return entry.value.get();
}
const std::string& GetAssetName(const AssetEntry& entry) {
    return entry.name;
}

} // namespace engine::detail
