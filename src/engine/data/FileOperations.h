// The system's file operations as the functions of Files.h use them. Tests put their own behind it: devices that fail, cuts at
// any step.
#pragma once
#include <chrono>
#include <filesystem>
#include <sys/types.h>

namespace engine {

// Each answers as the system call of that name does; Flush is fsync.
class FileOperations {
public:
    virtual ~FileOperations() = default;
    virtual int Open(const std::filesystem::path& path, int flags);
    virtual ssize_t Read(int file, void* bytes, size_t count);
    virtual ssize_t Write(int file, const void* bytes, size_t count);
    virtual int Flush(int file);
    virtual int Close(int file);
    virtual int Rename(const std::filesystem::path& from, const std::filesystem::path& to);
    virtual int Remove(const std::filesystem::path& path);
    // Gives a device that has failed the time to recover.
    virtual void Wait(std::chrono::milliseconds time);
};
// None sets the system's own back. The operations must outlive their use.
void SetFileOperations(FileOperations* operations);

} // namespace engine
