#include "dance/DanceBucketRenderer.h"

namespace game {

void DanceBucketRenderer::Describe(engine::Describer<DanceBucketRenderer>& type) {
    type.Base<Component>()
        .Field<&DanceBucketRenderer::m_button>("m_button")
        .Field<&DanceBucketRenderer::m_waterMask>("m_waterMask")
        .Field<&DanceBucketRenderer::m_bucketBackBackground>("m_bucketBackBackground")
        .Field<&DanceBucketRenderer::m_bucketBoosterPanel>("m_bucketBoosterPanel");
}

} // namespace game
