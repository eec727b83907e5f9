// Bytes as text of 64 characters, padded with "=".
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace game {

std::string EncodeBase64(std::string_view bytes);
// None for text of another form.
std::optional<std::string> DecodeBase64(std::string_view text);

} // namespace game
