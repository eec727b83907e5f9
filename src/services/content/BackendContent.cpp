#include "services/content/BackendContent.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/NetUtil.h"
#include "backend/OstrelSettings.h"
#include "backend/rest/ModelText.h"

namespace game {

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
    // The two forms have the same names.
    *answer = {output->m_requestOutcome.IsSuccess(),
               rest::ReadModel<GameUpdaterManifestData>(engine::WriteJson(output->m_manifest))};
}

} // namespace game
