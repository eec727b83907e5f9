// Versions of the content bundles and the files that they consist of. All members are optional, as in InventoryModels.h.
#pragma once
#include "player/InventoryModels.h"

namespace game::rest {

struct Body {
    static void Describe(engine::Describer<Body>& type);

    std::optional<std::vector<std::string>> Names;
};

struct Body1 {
    static void Describe(engine::Describer<Body1>& type);

    std::optional<std::vector<std::string>> Names;
};

struct GetBundleVersionsOutput {
    static void Describe(engine::Describer<GetBundleVersionsOutput>& type);

    std::optional<std::vector<BundleAndVersion>> Versions;
    std::optional<bool> ForceUpdate;
};

struct HashAndAlgorithm {
    static void Describe(engine::Describer<HashAndAlgorithm>& type);

    std::optional<std::string> Algorithm;
    std::optional<std::string> Hash;
};

struct BundleFile {
    static void Describe(engine::Describer<BundleFile>& type);

    std::optional<std::string> ClientPath;
    std::optional<std::string> UniqueID;
    std::optional<std::vector<HashAndAlgorithm>> Hashes;
    std::optional<std::string> URL; // below the root of the manifest
    std::optional<std::string> Compression;
    std::optional<int64_t> Size;
};

struct BundleManifest {
    static void Describe(engine::Describer<BundleManifest>& type);

    std::optional<std::string> RootURL;
    std::optional<std::vector<BundleFile>> Files;
};

} // namespace game::rest
