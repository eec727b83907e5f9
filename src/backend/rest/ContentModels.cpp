/*
 * Ties the members of the content models to their keys in the text exchanged with the backend, one
 * Describe for each type.
 */
#include "backend/rest/ContentModels.h"

#include "engine/core/Describe.h"

namespace game::rest {

void Body::Describe(engine::Describer<Body>& type) {
    type.Field<&Body::Names>("names");
}

void Body1::Describe(engine::Describer<Body1>& type) {
    type.Field<&Body1::Names>("names");
}

void GetBundleVersionsOutput::Describe(engine::Describer<GetBundleVersionsOutput>& type) {
    type.Field<&GetBundleVersionsOutput::Versions>("versions").Field<&GetBundleVersionsOutput::ForceUpdate>("forceUpdate");
}

// These keys start with a capital, unlike "versions" and "forceUpdate", so the spelling can't be
// derived from one rule for all models.
void HashAndAlgorithm::Describe(engine::Describer<HashAndAlgorithm>& type) {
    type.Field<&HashAndAlgorithm::Algorithm>("Algorithm").Field<&HashAndAlgorithm::Hash>("Hash");
}

void BundleFile::Describe(engine::Describer<BundleFile>& type) {
    type.Field<&BundleFile::ClientPath>("ClientPath")
        .Field<&BundleFile::UniqueID>("UniqueID")
        .Field<&BundleFile::Hashes>("Hashes")
        .Field<&BundleFile::URL>("URL")
        .Field<&BundleFile::Compression>("Compression")
        .Field<&BundleFile::Size>("Size");
}

// Files holds BundleFile entries, whose Hashes hold HashAndAlgorithm entries, so a whole manifest
// draws on three descriptions.
void BundleManifest::Describe(engine::Describer<BundleManifest>& type) {
    type.Field<&BundleManifest::RootURL>("RootURL").Field<&BundleManifest::Files>("Files");
}

} // namespace game::rest
