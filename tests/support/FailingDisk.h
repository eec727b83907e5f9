// The device's own files, of which some fail while this is there.
#pragma once
#include "engine/data/FileOperations.h"

#include <atomic>
#include <cerrno>
#include <fcntl.h>
#include <map>
#include <set>

namespace test {

class FailingDisk final : public engine::FileOperations {
public:
    FailingDisk() { engine::SetFileOperations(this); }
    ~FailingDisk() override { engine::SetFileOperations(nullptr); }

    std::set<std::filesystem::path> unreadable;                      // the device doesn't answer for them
    std::map<std::filesystem::path, std::filesystem::path> replaced; // is read instead, if it exists
    std::set<std::filesystem::path> stuck;                           // can't be renamed
    std::atomic<int> failingReads = 0;                               // of the next ones
    std::atomic<int> silence = 0;                                    // milliseconds for which nothing can be read
    std::atomic<int> failingWrites = 0;                              // of the next ones
    std::atomic<bool> isFull = false;
    std::atomic<int> changesLeft = 1 << 30; // after that many nothing reaches the device any more, as after a kill
    bool forgets = false;                   // all goes well, and nothing is written

private:
    static int Fail(int reason) {
        errno = reason;
        return -1;
    }
    bool MayChange() { return changesLeft > 0 && changesLeft-- > 0; }
    int Open(const std::filesystem::path& path, int flags) override {
        if (forgets && (flags & O_CREAT))
            return FileOperations::Open("/dev/null", O_WRONLY);
        if (unreadable.contains(path) || ((flags & O_CREAT) && !MayChange()))
            return Fail(EIO);
        const auto other = replaced.find(path);
        return FileOperations::Open(other == replaced.end() ? path : other->second, flags);
    }
    ssize_t Read(int file, void* bytes, size_t count) override {
        if (silence > 0 || (failingReads > 0 && failingReads-- > 0))
            return Fail(EIO);
        return FileOperations::Read(file, bytes, count);
    }
    ssize_t Write(int file, const void* bytes, size_t count) override {
        if (failingWrites > 0 && failingWrites-- > 0)
            return Fail(EIO);
        return isFull ? Fail(ENOSPC) : MayChange() ? FileOperations::Write(file, bytes, count) : Fail(EIO);
    }
    int Rename(const std::filesystem::path& from, const std::filesystem::path& to) override {
        if (forgets)
            return 0;
        return stuck.contains(from) ? Fail(EACCES) : MayChange() ? FileOperations::Rename(from, to) : Fail(EIO);
    }
    int Flush(int file) override { return forgets ? 0 : FileOperations::Flush(file); }
    void Wait(std::chrono::milliseconds time) override { silence -= int(time.count()); }
    int Remove(const std::filesystem::path& path) override {
        return forgets ? 0 : MayChange() ? FileOperations::Remove(path) : Fail(EIO);
    }
};

} // namespace test
