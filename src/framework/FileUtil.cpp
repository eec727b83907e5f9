#include "framework/FileUtil.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/JsonFields.h"

namespace game {

namespace detail {

bool ReadJSONFile(const std::filesystem::path& file, void* value, const engine::ValueType& type) {
    const std::optional<std::string> text = engine::ReadFile(file);
    if (!text) {
        engine::LogError("Can't read " + file.string());
        return false;
    }
    engine::Json json;
    std::string error;
    if (!engine::Json::Parse(*text, json, error)) {
        engine::LogError(file.string() + ": " + error);
        return false;
    }
    engine::JsonReader(file.filename().string()).ReadValue(json, value, type);
    return true;
}

bool WriteJSONFile(const std::filesystem::path& file, const void* value, const engine::ValueType& type, bool pretty) {
    return engine::WriteFile(file, engine::WriteJson(value, type).Write(pretty ? 2 : -1));
}

} // namespace detail

int64_t FileUtil::GetFileSize(const std::filesystem::path& file) {
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    return error ? -1 : int64_t(size);
}

bool FileUtil::Replace(const std::filesystem::path& from, const std::filesystem::path& to) {
    return engine::MoveFile(from, to);
}

bool FileUtil::Copy(const std::filesystem::path& from, const std::filesystem::path& to) {
    const std::optional<std::string> bytes = engine::ReadFile(from);
    return bytes && engine::WriteFile(to, *bytes);
}

} // namespace game
