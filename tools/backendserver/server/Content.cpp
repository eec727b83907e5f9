/*
 * Tells games which bundles there are and what is in them, and gives a few small checks and
 * reports. The calls for versions and manifests all go through ReadBundle, which looks at the
 * folder anew, so an edited file shows in the next answer. A manifest is given for the current
 * version only, and it points to contentUrl, where main serves the files themselves.
 */
#include "ServerCalls.h"
#include "services/content/ManifestMaker.h"

#include <fmt/format.h>

namespace server {

// Every file of the bundle as it is now; not valid for a bundle that isn't there.
game::GameUpdaterManifest Server::ReadBundle(const std::string& bundle) const {
    // Only the last part of the name counts, so the folder is always directly in the content:
    // "a/b" looks for "b". An empty name would mean the content folder itself and ".." the one
    // above it, hence the conditions below.
    const std::filesystem::path folder = m_settings.content / std::filesystem::path(bundle).filename();
    const bool exists = !bundle.empty() && !bundle.starts_with('.') && std::filesystem::is_directory(folder);
    return exists ? game::MakeManifest(bundle, folder) : game::GameUpdaterManifest();
}

// Bundles that aren't there are passed over, so the result may be shorter than the list.
std::vector<rest::BundleAndVersion> Server::GetVersions(const std::vector<std::string>& bundles) const {
    std::vector<rest::BundleAndVersion> versions;
    for (const std::string& bundle : bundles)
        if (const game::GameUpdaterManifest manifest = ReadBundle(bundle); manifest.IsValid())
            versions.push_back({bundle, manifest.BundleVersion});
    return versions;
}

std::string Server::GetPing(Call&) {
    return "hello";
}

std::string Server::GetGeneral(Call&) {
    return rest::WriteModel(rest::GeneralOutput{rest::GeneralOutputInfo{GetTime()}});
}

std::string Server::GetBundleVersion(Call& call) {
    const std::vector<rest::BundleAndVersion> found = GetVersions({call.path[0]});
    if (found.empty())
        throw Refusal{404, "no such bundle"};
    return rest::WriteModel(found[0]);
}

std::string Server::GetBundleVersions(Call& call) {
    return rest::WriteModel(GetVersions(call.Read<rest::Body>().Names.value_or(std::vector<std::string>())));
}

std::string Server::GetBundleVersionsV2(Call& call) {
    return rest::WriteModel(
        rest::GetBundleVersionsOutput{GetVersions(call.Read<rest::Body1>().Names.value_or(std::vector<std::string>())), false});
}

std::string Server::GetBundleManifest(Call& call) {
    const game::GameUpdaterManifest manifest = ReadBundle(call.path[0]);
    // If the bundle has got another version since the game asked for it, the old one can't be had
    // any more.
    if (!manifest.IsValid() || manifest.BundleVersion != call.path[1])
        throw Refusal{404, "no such version"};
    rest::BundleManifest reply{m_settings.contentUrl + call.path[0] + "/", std::vector<rest::BundleFile>()};
    for (const auto& file : manifest.GetFiles())
        reply.Files->push_back({file.ClientPath, file.ClientPath,
                                std::vector{rest::HashAndAlgorithm{"MD5", std::string(file.GetHash())}}, file.ClientPath, "",
                                file.Size});
    return rest::WriteModel(reply);
}

std::string Server::EconomyCheck(Call&) {
    // Both are read just for the reading; the results aren't used.
    ReadSettings(m_settings.economy / "Shop.json");
    ReadSettings(m_settings.economy / "gacha.json");
    return "OK";
}

std::string Server::WardrobeReport(Call&) {
    const engine::Json catalogue = ReadSettings(m_settings.economy / "Catalogue.json");
    std::string table = "id,coins\n";
    // The lists of the catalogue all go into one table, and their names aren't written.
    for (const auto& [name, items] : catalogue.GetMembers())
        for (const engine::Json& item : items.GetItems())
            table += fmt::format("{},{}\n", item["m_itemID"].GetText(), item["m_cost"].GetInteger());
    return table;
}

} // namespace server
