// Nudges a player who plays on and on beside a full dance bucket: one sentence, and a tap closes it.
#pragma once
#include "engine/core/Component.h"
#include "framework/InstantMessageSystem.h"

#include <cstdint>

namespace game {

class BucketUseReminder final : public engine::Component {
public:
    static void Describe(engine::Describer<BucketUseReminder>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    void CloseReminder();

private:
    void Listen(bool on);
    bool BucketFilled(const InstantMessageSystem::Parameters* parameters);
    bool BucketUsed(const InstantMessageSystem::Parameters* parameters);
    void LevelStarted();
    void MoveMade();
    void CountMove();
    void Remind();
    void LightBuckets(bool on) const;

    int m_minMovesMadeBeforeReminder = 3;

    int m_movesDoneSinceLastBucketFill = 0;
    int64_t m_lastBucketUseTime = 0; // or that of the last reminder
    bool m_bucketFilled = false;
    bool m_isShown = false;
};

} // namespace game
