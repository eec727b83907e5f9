// Whole objects as JSON files.
#pragma once
#include "engine/core/Describe.h"

#include <filesystem>

namespace game {

namespace detail {
bool ReadJSONFile(const std::filesystem::path& file, void* value, const engine::ValueType& type);
bool WriteJSONFile(const std::filesystem::path& file, const void* value, const engine::ValueType& type, bool pretty);
} // namespace detail

// Overwrites the members that the file names; the others keep their values. False, and an error in the log, when the file can't
// be read or is no JSON; what does not fit a member is logged too and skipped.
template <class T>
bool ReadJSONFile(const std::filesystem::path& file, T& value) {
    return detail::ReadJSONFile(file, &value, engine::ValueTypeOf<T>());
}
template <class T>
bool WriteJSONFile(const std::filesystem::path& file, const T& value, bool pretty = true) {
    return detail::WriteJSONFile(file, &value, engine::ValueTypeOf<T>(), pretty);
}

} // namespace game
