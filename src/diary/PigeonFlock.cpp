/*
 * Sends pigeons off one by one and then destroys the whole object. Times count from WhenStarted,
 * which also varies each bird's speed and starting point.
 */
#include "diary/PigeonFlock.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"

namespace game {

namespace {

constexpr double kBetweenTwo = 0.15;
constexpr double kOutOfSight = 4; // after the first one has taken off
constexpr float kLookAndPeck = 7; // seconds: no two do the same at the same time

} // namespace

void PigeonFlock::Describe(engine::Describer<PigeonFlock>& type) {
    type.Base<Component>().Field<&PigeonFlock::m_anims>("m_anims").Field<&PigeonFlock::m_flyOffTime>("m_flyOffTime");
}

void PigeonFlock::WhenStarted() {
    m_loadedAt = engine::Clock::GetGameTime();
    for (const auto& pigeon : m_anims)
        if (pigeon) {
            pigeon->SetSpeed(engine::RandomRange(0.9f, 1.1f));
            pigeon->Advance(engine::RandomRange(0.f, kLookAndPeck));
        }
}

void PigeonFlock::EachFrame() {
    // Negative until the first take-off is due.
    const double passed = engine::Clock::GetGameTime() - m_loadedAt - double(m_flyOffTime);
    if (m_flownCount == m_anims.size()) {
        // With the default of 5 seconds, a small flock is removed after about 9.
        if (passed > kOutOfSight)
            engine::Destroy(&GetObject());
    } else if (passed > double(m_flownCount) * kBetweenTwo) {
        // At most one leaves per frame, the fourth 0.45 seconds after the first. An empty entry
        // still uses up its turn.
        if (const auto& pigeon = m_anims[m_flownCount++])
            pigeon->SetTrigger("fly");
    }
}

} // namespace game
