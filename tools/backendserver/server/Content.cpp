#include "ServerCalls.h"
#include "engine/data/Files.h"

#include <algorithm>
#include <fmt/format.h>
#include <openssl/evp.h>

namespace server {

namespace {

std::string GetMd5(std::string_view bytes) {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(bytes.data(), bytes.size(), hash, &size, EVP_md5(), nullptr);
    return fmt::format("{:02x}", fmt::join(hash, hash + size, ""));
}

} // namespace

// Every file of the bundle as it is now.
rest::BundleManifest Server::MakeManifest(const std::string& bundle) const {
    const std::filesystem::path root = m_settings.content / std::filesystem::path(bundle).filename();
    rest::BundleManifest manifest{m_settings.contentUrl + bundle + "/", std::vector<rest::BundleFile>()};
    std::error_code ignored;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root, ignored)) {
        if (!entry.is_regular_file())
            continue;
        const std::string path = std::filesystem::relative(entry.path(), root).generic_string();
        const std::string bytes = engine::ReadFile(entry.path()).value_or("");
        manifest.Files->push_back(
            {path, path, std::vector{rest::HashAndAlgorithm{"MD5", GetMd5(bytes)}}, path, "", int64_t(bytes.size())});
    }
    std::ranges::sort(*manifest.Files, {}, &rest::BundleFile::ClientPath);
    return manifest;
}

// Changes with any file; none for a bundle that isn't there.
std::optional<std::string> Server::GetVersion(const std::string& bundle) const {
    const rest::BundleManifest manifest = MakeManifest(bundle);
    return manifest.Files->empty() ? std::nullopt : std::optional(GetMd5(rest::WriteModel(manifest)).substr(0, 12));
}

std::vector<rest::BundleAndVersion> Server::GetVersions(const std::vector<std::string>& bundles) const {
    std::vector<rest::BundleAndVersion> versions;
    for (const std::string& bundle : bundles)
        if (const auto version = GetVersion(bundle))
            versions.push_back({bundle, version});
    return versions;
}

std::string Server::GetPing(Call&) {
    return "hello";
}

std::string Server::GetGeneral(Call&) {
    return rest::WriteModel(rest::GeneralOutput{rest::GeneralOutputInfo{GetTime()}});
}

std::string Server::GetBundleVersion(Call& call) {
    const auto version = GetVersion(call.path[0]);
    if (!version)
        throw Refusal{404, "no such bundle"};
    return rest::WriteModel(rest::BundleAndVersion{call.path[0], version});
}

std::string Server::GetBundleVersions(Call& call) {
    return rest::WriteModel(GetVersions(call.Read<rest::Body>().Names.value_or(std::vector<std::string>())));
}

std::string Server::GetBundleVersionsV2(Call& call) {
    return rest::WriteModel(
        rest::GetBundleVersionsOutput{GetVersions(call.Read<rest::Body1>().Names.value_or(std::vector<std::string>())), false});
}

std::string Server::GetBundleManifest(Call& call) {
    if (GetVersion(call.path[0]) != call.path[1])
        throw Refusal{404, "no such version"};
    return rest::WriteModel(MakeManifest(call.path[0]));
}

std::string Server::EconomyCheck(Call&) {
    ReadSettings(m_settings.economy / "Shop.json");
    ReadSettings(m_settings.economy / "gacha.json");
    return "OK";
}

std::string Server::WardrobeReport(Call&) {
    const engine::Json catalogue = ReadSettings(m_settings.economy / "Catalogue.json");
    std::string table = "id,coins\n";
    for (const auto& [name, items] : catalogue.GetMembers())
        for (const engine::Json& item : items.GetItems())
            table += fmt::format("{},{}\n", item["m_itemID"].GetText(), item["m_cost"].GetInteger());
    return table;
}

} // namespace server
