/*
 * Opens a zip file for reading and unpacks single files from it into memory. The readers share one
 * handle, so a lock lets them in one at a time.
 */
#include "services/AssetArchive.h"

#include "engine/core/Log.h"

#include <zip.h>

namespace game {

std::shared_ptr<const AssetArchive> AssetArchive::Open(const std::filesystem::path& file) {
    int problem = 0;
    // Discarding closes the archive without trying to write anything back.
    Handle handle(zip_open(file.c_str(), ZIP_RDONLY, &problem), &zip_discard);
    if (handle)
        return std::shared_ptr<const AssetArchive>(new AssetArchive(std::move(handle)));
    zip_error_t error;
    zip_error_init_with_code(&error, problem);
    engine::LogError("Can't open the archive " + file.string() + ": " + zip_error_strerror(&error));
    zip_error_fini(&error);
    return nullptr;
}

std::optional<std::string> AssetArchive::Read(const std::string& name) const {
    // 64 << 20 is 67108864 bytes; a larger stated size is refused before memory is taken for it.
    constexpr uint64_t kLargest = 64 << 20;
    const std::lock_guard lock(m_mutex);
    zip_stat_t facts;
    if (zip_stat(m_handle.get(), name.c_str(), 0, &facts) != 0 || !(facts.valid & ZIP_STAT_SIZE) || facts.size > kLargest)
        return std::nullopt;
    // Declared after the lock, so it is closed while the lock is still held.
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(m_handle.get(), facts.index, 0), &zip_fclose);
    std::string bytes(facts.size, '\0');
    char more = 0; // the sum is only checked at the very end
    if (!file || zip_fread(file.get(), bytes.data(), bytes.size()) != zip_int64_t(bytes.size()) ||
        zip_fread(file.get(), &more, 1) != 0)
        return std::nullopt;
    return bytes;
}

} // namespace game
