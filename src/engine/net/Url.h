// Addresses on the net.
#pragma once
#include <string>

namespace engine {

// What an address means beside another one: "a/b.png" below "https://server/files/" is "https://server/files/a/b.png". Empty for
// anything but http and https.
std::string ResolveUrl(const std::string& base, const std::string& url);

// A value as it stands in an address: "a/b" is "a%2Fb" there.
std::string EncodeUrlPart(const std::string& text);
std::string DecodeUrl(const std::string& url);

} // namespace engine
