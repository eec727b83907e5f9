// What the updater asks the server that has the newest content.
#pragma once
#include "engine/core/Routine.h"
#include "framework/Service.h"
#include "services/content/GameUpdaterManifest.h"

#include <map>
#include <memory>

namespace game {

struct BundleVersions {
    bool isAnswered = false;
    std::map<std::string, std::string> versions; // by bundle; one that is missing has nothing new
    bool forceUpdate = false;                    // the app itself is too old
};

struct BundleManifestAnswer {
    bool isAnswered = false;
    GameUpdaterManifestData manifest;
};

// The routines end by themselves, whatever happens. By itself there is no server.
class ContentBackend : public Service<ContentBackend> {
public:
    virtual bool IsPresent() { return false; }    // in this build, whether or not it answers
    virtual bool IsInitialised() { return true; } // ready to be asked
    virtual bool IsReachable() { return false; }
    virtual engine::Routine GetBundleVersions(std::vector<std::string> /*bundles*/, std::shared_ptr<BundleVersions> /*answer*/) {
        return {};
    }
    virtual engine::Routine GetBundleManifest(std::string /*bundle*/, std::string /*version*/,
                                              std::shared_ptr<BundleManifestAnswer> /*answer*/) {
        return {};
    }
};

} // namespace game
