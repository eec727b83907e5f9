/*
 * Gets an identifier from the system's machine-id, a network interface, a file in the persistent
 * folder or random digits. Each source hands its text to SetID, which ignores an empty one, so a
 * source without an answer leaves the earlier identifier in place and a later one with an answer
 * replaces it.
 */
#include "services/DeviceID.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/data/Files.h"

#include <array>
#include <fmt/format.h>
#include <unistd.h>

namespace game {

namespace {

// CreateLocalFile writes it in front of the identifier and SetFromLocalFile takes it off again, so
// that both end up with the same text.
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

// 32 digits in groups of 8, 4, 4, 4 and 12.
std::string MakeIdentifier() {
    std::string text;
    for (int i = 0; i < 32; ++i) {
        // With the four dashes the text is 36 characters long.
        if (i == 8 || i == 12 || i == 16 || i == 20)
            text += '-';
        text += "0123456789abcdef"[engine::RandomRange(0, 16)];
    }
    return text;
}

std::string ReadLine(const std::filesystem::path& file) {
    // A file that can't be read gives an empty line. Without a line break, find returns npos and
    // substr takes the whole text.
    const std::string text = engine::ReadFile(file).value_or("");
    return text.substr(0, text.find('\n'));
}

std::string GetHostName() {
    // One byte less is offered than there is, so a name that is cut short still ends in a zero.
    std::array<char, 256> name{};
    return gethostname(name.data(), name.size() - 1) == 0 ? name.data() : "";
}

} // namespace

void DeviceID::SetID(std::string identifier, std::string_view source) {
    if (identifier.empty())
        return;
    ms_ID = std::move(identifier);
    engine::Log(fmt::format("DeviceID = {} (from {})", ms_ID, source));
}

void DeviceID::SetFromUniqueIdentifier() {
    SetID(ReadLine("/etc/machine-id"), "machine-id");
}

void DeviceID::SetFromMACAddress() {
    const std::vector<std::string> addresses = GetMACAddresses();
    if (!addresses.empty())
        SetID(addresses.front(), "SetFromMACAddress");
}

std::vector<std::string> DeviceID::GetMACAddresses() {
    engine::Log("Interface information for " + GetHostName());
    std::vector<std::string> addresses;
    std::error_code problem;
    for (const auto& entry : std::filesystem::directory_iterator("/sys/class/net", problem)) {
        const std::string name = entry.path().filename();
        const std::string address = ReadLine(entry.path() / "address");
        engine::Log(fmt::format("{}\n{}\n  Interface type .......................... : {}\n"
                                "  Physical Address ........................ : {}\n",
                                name, std::string(name.size(), '='), ReadLine(entry.path() / "type"), address));
        if (!address.empty())
            addresses.push_back(address);
    }
    if (problem)
        engine::LogError("GetMACAddresses Failed, " + problem.message());
    return addresses;
}

std::filesystem::path DeviceID::GetLocalFilename() {
    return engine::Folders::GetPersistent() / "deviceID.txt";
}

void DeviceID::SetFromLocalFile() {
    std::string text = engine::ReadFile(GetLocalFilename()).value_or("");
    if (text.starts_with(kByteOrderMark))
        text.erase(0, kByteOrderMark.size());
    SetID(std::move(text), "SetFromLocalFile");
}

void DeviceID::CreateLocalFile() {
    const std::string identifier = MakeIdentifier();
    // An identifier that couldn't be written is not used, since the next run would not find it
    // again.
    if (engine::WriteFile(GetLocalFilename(), std::string(kByteOrderMark) + identifier))
        SetID(identifier, "CreateLocalFile");
}

} // namespace game
