// gzip, as profiles are stored and uploaded.
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace game {

std::string Compress(std::string_view bytes);
// None for what is no gzip stream, is cut short or damaged, or would grow beyond the longest size. Bytes after the stream are
// ignored.
std::optional<std::string> Decompress(std::string_view bytes, size_t longest);

} // namespace game
