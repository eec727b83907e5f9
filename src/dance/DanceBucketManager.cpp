#include "dance/DanceBucketManager.h"

namespace game {

void DanceBucketManager::Describe(engine::Describer<DanceBucketManager>& type) {
    type.Base<LevelBuckets>();
}
void DanceBucketManager::Initialise() {}
void DanceBucketManager::DetonateFullBucket() {}
DanceBucket* DanceBucketManager::FullBucket() const {
    for (const auto& bucket : m_danceBuckets)
        if (bucket->Full())
            return bucket.get();
    return nullptr;
}
engine::Routine DanceBucketManager::ShowUnlock() {
    co_return;
}

} // namespace game
