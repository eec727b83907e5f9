// Whole objects as JSON files, and files that change their place.
#pragma once
#include "engine/core/Describe.h"

#include <filesystem>
#include <iosfwd>
#include <memory>
#include <optional>

namespace game {

namespace detail {
bool ReadJSONFile(const std::filesystem::path& file, void* value, const engine::ValueType& type);
bool WriteJSONFile(const std::filesystem::path& file, const void* value, const engine::ValueType& type, bool pretty);
} // namespace detail

struct FileUtil {
    // Overwrites the members that the file names; the others keep their values. False, and an error in the log, when the file
    // can't be read or is no JSON; what does not fit a member is logged too and skipped.
    template <class T>
    static bool ReadJSONFile(const std::filesystem::path& file, T& value) {
        return detail::ReadJSONFile(file, &value, engine::ValueTypeOf<T>());
    }
    template <class T>
    static bool WriteJSONFile(const std::filesystem::path& file, const T& value, bool pretty = true) {
        return detail::WriteJSONFile(file, &value, engine::ValueTypeOf<T>(), pretty);
    }

    // These take files and addresses on the net; for one of those they block, so not on the main thread. The size is in bytes, -1
    // when it can't be had.
    static int64_t GetFileSize(const std::filesystem::path& location);
    static std::optional<std::string> ReadTextFile(const std::filesystem::path& location);
    // For files that needn't be in memory as a whole. None for one that can't be read.
    static std::unique_ptr<std::istream> OpenRead(const std::filesystem::path& file);

    // The name at the end of a path, whichever way its slashes lean.
    static constexpr std::string_view StripFilePath(std::string_view path) { return path.substr(path.find_last_of("/\\") + 1); }
    static constexpr std::string_view StripFilePathAndExtension(std::string_view path) {
        const std::string_view name = StripFilePath(path);
        return name.substr(0, name.rfind('.'));
    }

    // Both make the folder and replace what is there. False when it could not be done.
    static bool Replace(const std::filesystem::path& from, const std::filesystem::path& to);
    static bool Copy(const std::filesystem::path& from, const std::filesystem::path& to);
};

} // namespace game
