// The dance buckets of a level: one for each step of the couple's dance.
#pragma once
#include "dance/DanceBucket.h"
#include "match3/play/BoardView.h"

#include <memory>
#include <vector>

namespace game {

class DanceBucketManager final : public LevelBuckets {
public:
    static void Describe(engine::Describer<DanceBucketManager>& type);

    void Initialise() override;
    bool HasFullBucket() const override { return FullBucket(); }
    void DetonateFullBucket() override;

    const std::vector<std::unique_ptr<DanceBucket>>& GetDanceBuckets() const { return m_danceBuckets; }
    // The first one; none when none is full.
    DanceBucket* FullBucket() const;
    // Reveals the step that the player has learnt last, for the opening of a level. Ends at once when there is none.
    engine::Routine ShowUnlock();

private:
    std::vector<std::unique_ptr<DanceBucket>> m_danceBuckets;
};

} // namespace game
