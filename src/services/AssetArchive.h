// An archive of models and pictures: an ordinary zip file that stays packed.
#pragma once
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

struct zip;

namespace game {

// Any thread.
class AssetArchive {
public:
    // None, and an error in the log, for what is no whole archive.
    static std::shared_ptr<const AssetArchive> Open(const std::filesystem::path& file);

    // None when the archive has no such file, or a damaged one.
    std::optional<std::string> Read(const std::string& name) const;

private:
    using Handle = std::unique_ptr<zip, void (*)(zip*)>;
    explicit AssetArchive(Handle handle) : m_handle(std::move(handle)) {}

    mutable std::mutex m_mutex;
    Handle m_handle;
};

} // namespace game
