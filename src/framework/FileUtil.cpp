/*
 * Reads, writes, measures and moves files, and takes addresses on the net where a location may be
 * one. IsAddress decides by the text alone whether Ask sends a request or the local file is used.
 * The JSON functions work on an untyped pointer and a type description, which the header's
 * templates supply; their reading goes through ReadTextFile and so accepts addresses too.
 */
#include "framework/FileUtil.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/JsonFields.h"
#include "engine/net/Http.h"

#include <charconv>
#include <fstream>

namespace game {

namespace {

bool IsAddress(const std::filesystem::path& location) {
    return location.native().find("://") != std::string::npos;
}

engine::HttpResponse Ask(const std::filesystem::path& address, std::string method) {
    return engine::SendHttp({.url = address.string(), .method = std::move(method)})->Wait();
}

} // namespace

namespace detail {

bool ReadJSONFile(const std::filesystem::path& file, void* value, const engine::ValueType& type) {
    const std::optional<std::string> text = FileUtil::ReadTextFile(file);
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
    // The value is first touched here, so a file that can't be read or parsed leaves it as it was.
    engine::JsonReader(file.filename().string()).ReadValue(json, value, type);
    return true;
}

bool WriteJSONFile(const std::filesystem::path& file, const void* value, const engine::ValueType& type, bool pretty) {
    return engine::WriteFile(file, engine::WriteJson(value, type).Write(pretty ? 2 : -1));
}

} // namespace detail

int64_t FileUtil::GetFileSize(const std::filesystem::path& location) {
    if (IsAddress(location)) {
        const engine::HttpResponse answer = Ask(location, "HEAD");
        // Stays -1 when the request fails, or when the header is missing or no number: from_chars
        // leaves its target alone if it can't convert.
        int64_t size = -1;
        const std::string_view text = answer.GetHeader("Content-Length");
        if (answer.IsSuccess())
            std::from_chars(text.data(), text.data() + text.size(), size);
        return size;
    }
    // With an error code, file_size reports a missing file here instead of throwing.
    std::error_code error;
    const auto size = std::filesystem::file_size(location, error);
    return error ? -1 : int64_t(size);
}

std::optional<std::string> FileUtil::ReadTextFile(const std::filesystem::path& location) {
    if (!IsAddress(location))
        return engine::ReadFile(location);
    engine::HttpResponse answer = Ask(location, "GET");
    return answer.IsSuccess() ? std::optional(std::move(answer.body)) : std::nullopt;
}

std::unique_ptr<std::istream> FileUtil::OpenRead(const std::filesystem::path& file) {
    auto stream = std::make_unique<std::ifstream>(file, std::ios::binary);
    return *stream ? std::move(stream) : nullptr;
}

bool FileUtil::Replace(const std::filesystem::path& from, const std::filesystem::path& to) {
    return engine::MoveFile(from, to);
}

bool FileUtil::Copy(const std::filesystem::path& from, const std::filesystem::path& to) {
    // The whole file passes through memory. If it can't be read, the target is not touched.
    const std::optional<std::string> bytes = engine::ReadFile(from);
    return bytes && engine::WriteFile(to, *bytes);
}

} // namespace game
