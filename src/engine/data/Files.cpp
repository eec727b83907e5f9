#include "engine/data/Files.h"

#include "engine/core/Log.h"
#include "engine/data/FileOperations.h"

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

FileOperations* g_operations = nullptr;
FileOperations& GetOperations() {
    static auto* system = new FileOperations;
    return g_operations ? *g_operations : *system;
}

std::filesystem::path WithSuffix(std::filesystem::path file, std::string_view suffix) {
    return file += suffix;
}

class FileHandle {
public:
    FileHandle(const std::filesystem::path& path, int flags) : m_handle(GetOperations().Open(path, flags)) {}
    ~FileHandle() { Close(); }
    FileHandle(const FileHandle&) = delete;
    FileHandle& operator=(const FileHandle&) = delete;

    bool IsOpen() const { return m_handle >= 0; }
    bool Write(std::string_view bytes) const {
        while (!bytes.empty()) {
            const ssize_t written = GetOperations().Write(m_handle, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR)
                continue;
            if (written <= 0)
                return false;
            bytes.remove_prefix(size_t(written));
        }
        return true;
    }
    bool Flush() const { return GetOperations().Flush(m_handle) == 0; }
    bool Close() { return m_handle < 0 || GetOperations().Close(std::exchange(m_handle, -1)) == 0; }

private:
    int m_handle;
};

bool WriteFlushed(const std::filesystem::path& file, std::string_view bytes) {
    FileHandle handle(file, O_WRONLY | O_CREAT | O_TRUNC);
    return handle.IsOpen() && handle.Write(bytes) && handle.Flush() && handle.Close();
}

bool FlushFolderOf(const std::filesystem::path& file) {
    const FileHandle folder(file.has_parent_path() ? file.parent_path() : ".", O_RDONLY | O_DIRECTORY);
    return folder.IsOpen() && folder.Flush();
}

bool Replace(const std::filesystem::path& file, std::string_view bytes, bool keepPrevious) {
    std::error_code error;
    if (file.has_parent_path())
        std::filesystem::create_directories(file.parent_path(), error);
    if (error) {
        LogError("Can't make the folder of " + file.string() + ": " + error.message());
        return false;
    }
    const std::filesystem::path temporary = WithSuffix(file, ".tmp");
    FileOperations& operations = GetOperations();
    if (WriteFlushed(temporary, bytes) &&
        (!keepPrevious || operations.Rename(file, GetPreviousFile(file)) == 0 || errno == ENOENT) &&
        operations.Rename(temporary, file) == 0 && FlushFolderOf(file))
        return true;
    LogError("Can't write " + file.string() + ": " + std::strerror(errno));
    std::filesystem::remove(temporary, error); // a full device needs the room
    return false;
}

} // namespace

const std::filesystem::path& Folders::GetPersistent() {
    return ThePaths().persistent;
}
const std::filesystem::path& Folders::GetCache() {
    return ThePaths().cache;
}
const std::filesystem::path& Folders::GetContent() {
    return ThePaths().content;
}
const std::filesystem::path& Folders::GetPacked() {
    return ThePaths().packed;
}
const std::filesystem::path& Folders::GetArt() {
    return ThePaths().art;
}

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
    return Replace(file, bytes, false);
}
bool WriteFileKeepingPrevious(const std::filesystem::path& file, std::string_view bytes) {
    return Replace(file, bytes, true);
}
std::filesystem::path GetPreviousFile(const std::filesystem::path& file) {
    return WithSuffix(file, ".previous");
}

std::filesystem::path SetFileAside(const std::filesystem::path& file) {
    std::error_code error;
    std::filesystem::path aside;
    for (int number = 1; number == 1 || std::filesystem::exists(aside, error); ++number)
        aside = WithSuffix(file, ".bak-" + std::to_string(number));
    std::filesystem::rename(file, aside, error);
    return error ? std::filesystem::path() : aside;
}

int FileOperations::Open(const std::filesystem::path& path, int flags) {
    return ::open(path.c_str(), flags | O_CLOEXEC, 0600);
}
ssize_t FileOperations::Write(int file, const void* bytes, size_t count) {
    return ::write(file, bytes, count);
}
int FileOperations::Flush(int file) {
    return ::fsync(file);
}
int FileOperations::Close(int file) {
    return ::close(file);
}
int FileOperations::Rename(const std::filesystem::path& from, const std::filesystem::path& to) {
    return ::rename(from.c_str(), to.c_str());
}
void SetFileOperations(FileOperations* operations) {
    g_operations = operations;
}

} // namespace engine
