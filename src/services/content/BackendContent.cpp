#include "services/content/BackendContent.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/NetUtil.h"
#include "backend/OstrelSettings.h"

namespace game {

namespace {

GameUpdaterManifestData Read(rest::BundleManifest from) {
    GameUpdaterManifestData manifest;
    manifest.RootURL = from.RootURL.value_or("");
    for (rest::BundleFile& each : from.Files.value_or(std::vector<rest::BundleFile>())) {
        GameUpdaterManifestData::File& file = manifest.Files.emplace_back();
        file.ClientPath = each.ClientPath.value_or("");
        file.UniqueID = each.UniqueID.value_or("");
        for (const rest::HashAndAlgorithm& hash : each.Hashes.value_or(std::vector<rest::HashAndAlgorithm>()))
            file.Hashes.push_back({hash.Algorithm.value_or(""), hash.Hash.value_or("")});
        file.URL = each.URL.value_or("");
        file.Compression = each.Compression.value_or("");
        file.Size = each.Size.value_or(0);
    }
    return manifest;
}

} // namespace

bool BackendContent::IsPresent() {
    return !OstrelSettings::Get().URL.empty();
}

bool BackendContent::IsInitialised() {
    const BrixoOstrelManager* const backend = BrixoOstrelManager::Instance();
    return backend && backend->IsInitialised();
}

bool BackendContent::IsReachable() {
    return NetUtil::IsConnectedToNetwork();
}

engine::Routine BackendContent::GetBundleVersions(std::vector<std::string> bundles, std::shared_ptr<BundleVersions> answer) {
    const auto output = std::make_shared<GetBundleVersionsOutput>();
    co_yield BrixoOstrelManager::Instance()->GetBundleVersions(std::move(bundles), output);
    *answer = {output->m_requestOutcome.IsSuccess(), output->m_versions, output->m_forceUpdate};
}

engine::Routine BackendContent::GetBundleManifest(std::string bundle, std::string version,
                                                  std::shared_ptr<BundleManifestAnswer> answer) {
    const auto output = std::make_shared<GetBundleManifestOutput>();
    co_yield BrixoOstrelManager::Instance()->GetBundleManifest(std::move(bundle), std::move(version), output);
    *answer = {output->m_requestOutcome.IsSuccess(), Read(std::move(output->m_manifest))};
}

} // namespace game
