// The newest content comes from the game's backend.
#pragma once
#include "services/content/ContentBackend.h"

namespace game {

class BackendContent final : public ContentBackend {
public:
    bool IsPresent() override;
    bool IsInitialised() override;
    bool IsReachable() override;
    engine::Routine GetBundleVersions(std::vector<std::string> bundles, std::shared_ptr<BundleVersions> answer) override;
    engine::Routine GetBundleManifest(std::string bundle, std::string version,
                                      std::shared_ptr<BundleManifestAnswer> answer) override;
};

} // namespace game
