#include "engine/data/Files.h"

#include "engine/core/Log.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <sstream>
#include <unistd.h>
#include <utility>

namespace engine {

namespace {

struct Paths {
    std::filesystem::path persistent = "build/player";
    std::filesystem::path cache = persistent / "cache";
    std::filesystem::path content = "content";
    std::filesystem::path packed = content / "packed";
    std::filesystem::path art = "build/art";
};
Paths& ThePaths() {
    static auto* paths = new Paths;
    return *paths;
}

class FileHandle {
public:
    FileHandle(const std::filesystem::path& path, int flags) : m_handle(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
    ~FileHandle() { Close(); }
    FileHandle(const FileHandle&) = delete;
    FileHandle& operator=(const FileHandle&) = delete;

    bool IsOpen() const { return m_handle >= 0; }
    bool Write(std::string_view bytes) const {
        while (!bytes.empty()) {
            const ssize_t written = ::write(m_handle, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR)
                continue;
            if (written <= 0)
                return false;
            bytes.remove_prefix(size_t(written));
        }
        return true;
    }
    bool Flush() const { return ::fsync(m_handle) == 0; }
    bool Close() { return m_handle < 0 || ::close(std::exchange(m_handle, -1)) == 0; }

private:
    int m_handle;
};

bool WriteAndRename(const std::filesystem::path& file, std::string_view bytes) {
    std::filesystem::path temporary = file;
    temporary += ".tmp";
    FileHandle handle(temporary, O_WRONLY | O_CREAT | O_TRUNC);
    if (!handle.IsOpen() || !handle.Write(bytes) || !handle.Flush() || !handle.Close())
        return false;
    if (::rename(temporary.c_str(), file.c_str()) != 0)
        return false;
    const FileHandle folder(file.has_parent_path() ? file.parent_path() : ".", O_RDONLY | O_DIRECTORY);
    return folder.IsOpen() && folder.Flush();
}

} // namespace

const std::filesystem::path& Folders::GetPersistent() { return ThePaths().persistent; }
const std::filesystem::path& Folders::GetCache() { return ThePaths().cache; }
const std::filesystem::path& Folders::GetContent() { return ThePaths().content; }
const std::filesystem::path& Folders::GetPacked() { return ThePaths().packed; }
const std::filesystem::path& Folders::GetArt() { return ThePaths().art; }

void Folders::SetPersistent(std::filesystem::path folder) {
    Paths& paths = ThePaths();
    paths.persistent = std::move(folder);
    paths.cache = paths.persistent / "cache";
    std::error_code ignored;
    std::filesystem::create_directories(paths.cache, ignored);
}

void Folders::SetContent(std::filesystem::path folder) {
    Paths& paths = ThePaths();
    paths.content = std::move(folder);
    paths.packed = paths.content / "packed";
}

std::optional<std::string> ReadFile(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    std::error_code error;
    if (!stream || std::filesystem::is_directory(file, error))
        return std::nullopt;
    std::ostringstream bytes;
    bytes << stream.rdbuf();
    if (stream.bad())
        return std::nullopt;
    return std::move(bytes).str();
}

bool WriteFile(const std::filesystem::path& file, std::string_view bytes) {
    std::error_code ignored;
    if (file.has_parent_path())
        std::filesystem::create_directories(file.parent_path(), ignored);
    if (WriteAndRename(file, bytes))
        return true;
    LogError("Can't write " + file.string() + ": " + std::strerror(errno));
    return false;
}

} // namespace engine
