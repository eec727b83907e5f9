/*
 * Holds the game's folders and reads, replaces, moves and sets aside files. Writing goes through
 * Replace, which fills a temporary file beside the target and renames it into place.
 * WriteFileLater queues contents by path for one background thread, which takes them out one at a
 * time and writes them without holding the lock. File access on these paths goes through the
 * replaceable FileOperations, whose errno decides between trying again, going another way and
 * giving up, so it must survive until it is looked at.
 */
#include "engine/data/Files.h"

#include "engine/core/Log.h"
#include "engine/data/FileOperations.h"

#include <cerrno>
#include <condition_variable>
#include <cstring>
#include <fcntl.h>
#include <map>
#include <mutex>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace engine {

namespace {

struct Paths {
    // The defaults build on each other in the order of declaration: persistent must stand before
    // cache, and content before packed.
    std::filesystem::path persistent = "build/player";
    std::filesystem::path cache = persistent / "cache";
    std::filesystem::path content = "content";
    std::filesystem::path packed = content / "packed";
    std::filesystem::path art = "build/art";
    std::filesystem::path packedByBuild = "build/packed";
};
Paths& ThePaths() {
    // Never deleted, so references to the paths stay good until the process ends, also for the
    // detached writer thread.
    static auto* paths = new Paths;
    return *paths;
}

// Read without a lock, by the writer thread as well: change it while no write is under way.
FileOperations* g_operations = nullptr;
FileOperations& GetOperations() {
    static auto* system = new FileOperations;
    return g_operations ? *g_operations : *system;
}

// Appends to the name itself, without a separator: "a/b.json" with ".tmp" is "a/b.json.tmp". The
// result lies in the same folder, where a rename can replace the file in one step.
std::filesystem::path WithSuffix(std::filesystem::path file, std::string_view suffix) {
    return file += suffix;
}

// Owns one descriptor; a negative one means that opening failed, and errno then tells why.
class FileHandle {
public:
    FileHandle(const std::filesystem::path& path, int flags) : m_handle(GetOperations().Open(path, flags)) {}
    ~FileHandle() { Close(); }
    FileHandle(const FileHandle&) = delete;
    FileHandle& operator=(const FileHandle&) = delete;

    bool IsOpen() const { return m_handle >= 0; }
    bool Write(std::string_view bytes) const {
        // A write may take fewer bytes than offered, so the rest is offered again. Zero written
        // counts as failure, or the loop might never end.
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
    // True at the end of the file, or once that many bytes are there.
    bool ReadToEnd(std::string& bytes, size_t atMost) const {
        constexpr size_t kStep = 16 << 10;
        struct stat facts {};
        // A byte more than there should be: whoever gets less has read it all.
        const size_t expected = fstat(m_handle, &facts) == 0 ? size_t(facts.st_size) + 1 : 0;
        while (bytes.size() < atMost) {
            const size_t size = bytes.size();
            const size_t wanted = std::min(size < expected ? expected - size : std::max(kStep, size), atMost - size);
            bytes.resize(size + wanted);
            const ssize_t count = GetOperations().Read(m_handle, bytes.data() + size, wanted);
            // Cuts off the room that the read left unused; after an error that is all of it, so an
            // interrupted read starts again at the same place.
            bytes.resize(size + size_t(std::max<ssize_t>(count, 0)));
            if (count == 0)
                return true;
            if (count < 0 && errno != EINTR)
                return false;
        }
        return true;
    }
    bool Flush() const { return GetOperations().Flush(m_handle) == 0; }
    // The handle is given up before the result is known, so the destructor doesn't close the same
    // number twice. With nothing open it is true.
    bool Close() { return m_handle < 0 || GetOperations().Close(std::exchange(m_handle, -1)) == 0; }

private:
    int m_handle;
};

// Closes by hand because the destructor would drop an error of the close. Flushing comes before
// any rename, or the new name could point to content that never reached the device.
bool WriteFlushed(const std::filesystem::path& file, std::string_view bytes) {
    FileHandle handle(file, O_WRONLY | O_CREAT | O_TRUNC);
    return handle.IsOpen() && handle.Write(bytes) && handle.Flush() && handle.Close();
}

// Returns the name of the new file; empty when it can't be written.
std::filesystem::path WriteTemporary(const std::filesystem::path& file, std::string_view bytes) {
    for (const char* suffix : {".tmp", ".tmp-2"}) {
        std::filesystem::path temporary = WithSuffix(file, suffix);
        if (WriteFlushed(temporary, bytes))
            return temporary;
        // A folder lies under the first name; the second one is tried. Other errors would meet
        // that one too.
        if (errno == EISDIR)
            continue;
        // Removing may change errno, which Replace still needs for its message.
        const int reason = errno;
        GetOperations().Remove(temporary); // a full device needs the room
        errno = reason;
        break;
    }
    return {};
}

// True also when there was no file to keep, or when a folder blocks the name: the new content
// matters more than the old copy. Other errors stop the replacement.
bool KeepPrevious(const std::filesystem::path& file) {
    if (GetOperations().Rename(file, GetPreviousFile(file)) == 0 || errno == ENOENT)
        return true;
    if (errno != EISDIR && errno != ENOTEMPTY && errno != EEXIST)
        return false;
    LogErrorOnce("Something is in the way of " + GetPreviousFile(file).string());
    return true;
}

// A rename changes the folder, so the folder must be flushed for the new name to outlast a power
// cut. A bare file name lies in the current folder.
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
    const std::filesystem::path temporary = WriteTemporary(file, bytes);
    // The order counts: the new content is complete and flushed before the old file is touched. If
    // just the folder's flush fails, the result is false although the new content already has the
    // name.
    if (!temporary.empty() && (!keepPrevious || KeepPrevious(file)) && GetOperations().Rename(temporary, file) == 0 &&
        FlushFolderOf(file))
        return true;
    LogError("Can't write " + file.string() + ": " + std::strerror(errno));
    if (!temporary.empty())
        GetOperations().Remove(temporary);
    return false;
}

// What is still to be written. Its thread is there only while there is something to do.
struct Writer {
    std::mutex mutex;
    std::condition_variable ended;
    std::map<std::filesystem::path, std::string> waiting;
    std::map<std::filesystem::path, std::string> failed;
    bool isRunning = false;
};
Writer& TheWriter() {
    static auto* writer = new Writer;
    return *writer;
}

void WriteAll() {
    Writer& writer = TheWriter();
    std::unique_lock lock(writer.mutex);
    while (!writer.waiting.empty()) {
        // Taken out of the map, so that the content stays valid without the lock and a newer one
        // for the same path can be queued meanwhile.
        auto next = writer.waiting.extract(writer.waiting.begin());
        lock.unlock();
        const bool good = WriteFile(next.key(), next.mapped());
        lock.lock();
        // If newer content for the path came in during the write, the failed one is out of date
        // and is dropped.
        if (!good && !writer.waiting.contains(next.key()))
            writer.failed.insert(std::move(next));
    }
    // Happens under the same lock as the check for an empty queue. WriteFileLater thus either
    // finds a thread that will still see its entry, or starts a new one.
    writer.isRunning = false;
    writer.ended.notify_all();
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
const std::filesystem::path& Folders::GetPackedByBuild() {
    return ThePaths().packedByBuild;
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
    // With "mods" as the folder, both packed paths are "mods/packed"; with "content" the build's
    // output is "build/packed".
    paths.packedByBuild = paths.content == "content" ? "build/packed" : paths.packed; // other content brings everything along
}

bool Folders::ClaimPersistent() {
    // The lock lasts as long as this descriptor is open, so it is kept and not closed at the end.
    // After a claim on another folder the earlier one is let go.
    static int folder = -1;
    const int claimed = ::open(GetPersistent().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (claimed >= 0 && ::flock(claimed, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        ::close(claimed);
        return false;
    }
    if (const int before = std::exchange(folder, claimed); before >= 0)
        ::close(before);
    return true; // also where folders can't be locked
}

FileContent TryReadFile(const std::filesystem::path& file, size_t atMost) {
    using Outcome = FileContent::Outcome;
    // Just a missing file or a missing folder on the way counts as Missing. Any other error leaves
    // the outcome Unknown, and half-read bytes are thrown away.
    const FileHandle handle(file, O_RDONLY);
    if (!handle.IsOpen())
        return {errno == ENOENT || errno == ENOTDIR ? Outcome::Missing : Outcome::Unknown, {}};
    FileContent content;
    if (handle.ReadToEnd(content.bytes, atMost))
        content.outcome = Outcome::Read;
    else
        content.bytes.clear();
    return content;
}

FileContent ReadFilePatiently(const std::filesystem::path& file, std::chrono::milliseconds patience, size_t atMost) {
    FileContent content = TryReadFile(file, atMost);
    // The pauses grow fivefold and the last is cut to what is left: a patience of 1000 ms gives
    // 20, 100, 500 and 380 ms, so five attempts at most. Missing ends it at once, as waiting is
    // for Unknown.
    for (std::chrono::milliseconds pause(20); content.outcome == FileContent::Outcome::Unknown && patience.count() > 0;
         pause *= 5) {
        pause = std::min(pause, patience);
        patience -= pause;
        GetOperations().Wait(pause);
        content = TryReadFile(file, atMost);
    }
    return content;
}

std::optional<std::string> ReadFile(const std::filesystem::path& file) {
    FileContent content = TryReadFile(file);
    return content.outcome == FileContent::Outcome::Read ? std::optional(std::move(content.bytes)) : std::nullopt;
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

bool MoveFile(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::error_code ignored;
    // An error here needs no check, since the rename then fails by itself.
    std::filesystem::create_directories(to.parent_path(), ignored);
    return GetOperations().Rename(from, to) == 0;
}

void WriteFileLater(const std::filesystem::path& file, std::string bytes) {
    Writer& writer = TheWriter();
    const std::lock_guard lock(writer.mutex);
    // Merging moves just the paths that aren't waiting already, so newer content wins over failed
    // content; what remains is out of date and cleared.
    writer.waiting.merge(writer.failed);
    writer.failed.clear();
    writer.waiting[file] = std::move(bytes);
    if (!std::exchange(writer.isRunning, true))
        std::thread(&WriteAll).detach();
}

bool FinishWrites(std::chrono::milliseconds longest) {
    Writer& writer = TheWriter();
    std::unique_lock lock(writer.mutex);
    // True means that the thread has ended, not that each write succeeded.
    return writer.ended.wait_for(lock, longest, [&] { return !writer.isRunning; });
}

std::filesystem::path SetFileAside(const std::filesystem::path& file) {
    FileOperations& operations = GetOperations();
    for (int number = 1;; ++number) {
        std::filesystem::path aside = WithSuffix(file, ".bak-" + std::to_string(number));
        // O_EXCL creates an empty file and fails if the name exists, so two callers can't get the
        // same name. The rename then replaces that empty file, and if it fails the placeholder is
        // removed. With ".bak-1" taken, the file becomes ".bak-2".
        if (FileHandle(aside, O_WRONLY | O_CREAT | O_EXCL).IsOpen()) { // the name was free and is taken now
            if (operations.Rename(file, aside) == 0)
                return aside;
            operations.Remove(aside);
            return {};
        }
        // Any error but a taken name would come back with each number and the loop would not end.
        if (errno != EEXIST)
            return {};
    }
}

int FileOperations::Open(const std::filesystem::path& path, int flags) {
    // New files can be read and written by their owner alone, and programs started from here don't
    // inherit the descriptor.
    return ::open(path.c_str(), flags | O_CLOEXEC, 0600);
}
ssize_t FileOperations::Read(int file, void* bytes, size_t count) {
    return ::read(file, bytes, count);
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
int FileOperations::Remove(const std::filesystem::path& path) {
    return ::unlink(path.c_str());
}
void FileOperations::Wait(std::chrono::milliseconds time) {
    std::this_thread::sleep_for(time);
}

void SetFileOperations(FileOperations* operations) {
    g_operations = operations;
}

} // namespace engine
