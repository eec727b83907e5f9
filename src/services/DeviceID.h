// An identifier of the device. Phones give none by themselves; the player is known by the backend's id.
#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct DeviceID {
    // Asks the sources of the platform. Phones have none: there the id is what code sets.
    static void Fetch() {}
    static bool HasID() { return !ms_ID.empty(); }
    static std::optional<std::string> GetID() { return HasID() ? std::optional(ms_ID) : std::nullopt; }

    // An empty one changes nothing.
    static void SetID(std::string identifier, std::string_view source);
    // What the system calls itself, where it tells.
    static void SetFromUniqueIdentifier();
    static void SetFromMACAddress();
    static std::vector<std::string> GetMACAddresses();
    static std::filesystem::path GetLocalFilename();
    static void SetFromLocalFile();
    // Makes a new one and keeps it.
    static void CreateLocalFile();

private:
    static inline std::string ms_ID;
};

} // namespace game
