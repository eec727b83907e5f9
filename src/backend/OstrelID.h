// The names by which the backend knows players: 20 letters and digits in four groups, "52222-22222-22222-22222".
#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace game {

struct OstrelID {
    bool Client = false; // made on a player's device
    bool Prod = false;   // for the backend "prod"
    std::array<uint8_t, 11> ID{};

    // A new one, unlike all others.
    static OstrelID Generate(std::string_view environment);
    std::string Encode() const;
    // None for text of another form.
    static std::optional<OstrelID> Decode(std::string_view text);

    bool operator==(const OstrelID&) const = default;
};

} // namespace game
