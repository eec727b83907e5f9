#include "services/content/BrixoOstrelBundle.h"

#include "engine/data/Files.h"

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <openssl/evp.h>

namespace game {

const OstrelBundle* BrixoOstrelBundle::GetBundleInfo(std::string_view name) {
    const auto found = std::ranges::find(Bundles, name, &OstrelBundle::BundleBaseName);
    return found == Bundles.end() ? nullptr : &*found;
}

std::string BrixoOstrelBundle::GetMD5(std::string_view bytes) {
    std::array<unsigned char, 16> digest{};
    EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr);
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

std::optional<std::string> BrixoOstrelBundle::CalculateMD5(const std::filesystem::path& file) {
    const std::optional<std::string> bytes = engine::ReadFile(file);
    return bytes ? std::optional(GetMD5(*bytes)) : std::nullopt;
}

} // namespace game
