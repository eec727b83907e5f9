// The system's file operations as WriteFile uses them. Tests put their own behind it to cut a save short at any step.
#pragma once
#include <filesystem>
#include <sys/types.h>

namespace engine {

// Each answers as the system call of that name does; Flush is fsync.
class FileOperations {
public:
    virtual ~FileOperations() = default;
    virtual int Open(const std::filesystem::path& path, int flags);
    virtual ssize_t Write(int file, const void* bytes, size_t count);
    virtual int Flush(int file);
    virtual int Close(int file);
    virtual int Rename(const std::filesystem::path& from, const std::filesystem::path& to);
};
// None sets the system's own back. The operations must outlive their use.
void SetFileOperations(FileOperations* operations);

} // namespace engine
