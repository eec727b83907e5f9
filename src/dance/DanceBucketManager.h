// The dance buckets of a level: one for each step of the couple's dance.
#pragma once
#include "dance/DanceBucket.h"
#include "engine/data/Template.h"
#include "match3/play/BoardView.h"
#include "match3/play/OffBoardBoosterInfo.h"

#include <memory>
#include <vector>

namespace game {

class Tile;
struct DanceStepDefinition;

class DanceBucketManager final : public LevelBuckets {
public:
    static void Describe(engine::Describer<DanceBucketManager>& type);
    void WhenDestroyed() override;

    void Initialise() override;
    bool HasFullBucket() const override { return FullBucket(); }
    void DetonateFullBucket() override;
    bool UseBucket(int index) override;

    const std::vector<std::unique_ptr<DanceBucket>>& GetDanceBuckets() const { return m_danceBuckets; }
    // The first one; none when none is full.
    DanceBucket* FullBucket() const;
    // Some bucket is full, and the level goes on.
    bool CanUseBucket() const;
    // Reveals the step that the player has learnt last, for the opening of a level. Ends at once when there is none.
    engine::Routine ShowUnlock() override;

private:
    void Listen(bool on);
    void MakeBucket(const DanceBucket::StepSettings& settings);
    void SetupStep(const DanceStepDefinition& step, bool isLearnt);
    void ChooseBucketToUnlock(const std::vector<const DanceStepDefinition*>& steps);
    void TileRemoved(Tile& tile, bool scoring);
    void TileRendererRemoved(TileRenderer& renderer, bool scoring);
    DanceBucket* FindFillingBucket(TileColour colour, bool scoring) const;

    engine::Asset<engine::Template> m_referenceRenderer; // none: the buckets work unseen
    engine::Asset<engine::Template> m_referenceUnlock;
    engine::Asset<engine::Template> m_referenceUsedBanner;
    engine::Asset<engine::Template> m_referenceTooltip;
    engine::Ref<engine::SceneObject> m_bucketParent;
    engine::Ref<engine::SceneObject> m_unlockParent; // of both banners
    engine::Ref<engine::SceneObject> m_tooltipParent;
    engine::Ref<ObjectFlyer> m_tileFlyer;
    engine::Ref<BoardManager> m_boardManager;
    engine::Asset<OffBoardBoosterInfo> m_boosterInfo;

    std::vector<std::unique_ptr<DanceBucket>> m_danceBuckets;
    bool m_initialised = false;
    int m_bucketToUnlock = -1;
    int m_refusedPresses = 0; // of the full bucket in the bonus phase
};

} // namespace game
