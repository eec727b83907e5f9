/*
 * Clones a template object into rings around a start point, spreads one ring after the other and
 * then sends the particles to an end point. FlyToRenderer and FlyToTarget both start a flight
 * through Spawn; from then on EachFrame drives it by one clock, first through Burst, then through
 * Travel. A flight to a counter holds it until the first particle lands, and keeps the flyer flag
 * set until Dispose. Whether m_particles is empty tells if a flight is running.
 */
#include "shop/GemFlyerBurst.h"

#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/Clone.h"
#include "framework/GeneralHelpers.h"
#include "services/AudioHandler.h"
#include "shop/CurrencyRenderer.h"

#include <cmath>

namespace game {

using engine::Vector3;

void GemFlyerBurst::Describe(engine::Describer<GemFlyerBurst>& type) {
    type.Base<CurrencyFlyer>()
        .Field<&GemFlyerBurst::m_currencyType>("m_currencyType")
        .Field<&GemFlyerBurst::m_source>("m_source")
        .Field<&GemFlyerBurst::m_particleObject>("m_particleObject")
        .Field<&GemFlyerBurst::m_burstTime>("m_burstTime")
        .Field<&GemFlyerBurst::m_burstRadius>("m_burstRadius")
        .Field<&GemFlyerBurst::m_burstRadiusRandomness>("m_burstRadiusRandomness")
        .Field<&GemFlyerBurst::m_burstAngleRandomness>("m_burstAngleRandomness")
        .Field<&GemFlyerBurst::m_forceSingleBurstOnly>("m_forceSingleBurstOnly")
        .Field<&GemFlyerBurst::m_flyTime>("m_flyTime")
        .Field<&GemFlyerBurst::m_totalDelaySpread>("m_totalDelaySpread")
        .Field<&GemFlyerBurst::m_burstProgressCurve>("m_burstProgressCurve")
        .Field<&GemFlyerBurst::m_travelProgressCurve>("m_travelProgressCurve")
        .Field<&GemFlyerBurst::m_midOffsetCurve>("m_midOffsetCurve")
        .Field<&GemFlyerBurst::m_maxParticlesPerBurst>("m_maxParticlesPerBurst")
        .Field<&GemFlyerBurst::m_startScale>("m_startScale")
        .Field<&GemFlyerBurst::m_midScale>("m_midScale")
        .Field<&GemFlyerBurst::m_endScale>("m_endScale");
}

void GemFlyerBurst::WhenStarted() {
    if (m_particleObject)
        m_particleObject->SetActive(false);
}

void GemFlyerBurst::FlyToRenderer(int amount) {
    FlyToRenderer(amount, GeneralHelpers::GetCenter(m_source ? *m_source : GetRect()));
}

void GemFlyerBurst::FlyToRenderer(int amount, Vector3 from) {
    const engine::RectTransform* const target = CurrencyRenderer::GetFlyerTarget(m_currencyType, true);
    if (!target || amount <= 0)
        return;
    // Spawn ends a running flight, which frees the counter and clears the flyer flag, so both may
    // be set only after it.
    Spawn(from, GeneralHelpers::GetCenter(*target), amount);
    m_amount = amount;
    m_holdingCurrency = true;
    CurrencyRenderer::HoldAtCurrent(m_currencyType, true);
    CurrencyRenderer::SetFlyerActive(m_currencyType, true);
}

void GemFlyerBurst::FlyToTarget(int amount, const engine::RectTransform& from, const engine::RectTransform& to,
                                const CoinsArriveHandler& whenArrived) {
    if (amount <= 0)
        return;
    Spawn(GeneralHelpers::GetCenter(from), GeneralHelpers::GetCenter(to), amount);
    m_amount = amount;
    // After Spawn, which clears the handler. No hold is taken here, so Release will have nothing
    // to undo.
    m_whenArrived = whenArrived;
}

void GemFlyerBurst::Spawn(Vector3 start, Vector3 end, int count) {
    Dispose();
    if (!m_particleObject)
        return;
    m_startPosition = start;
    m_endPosition = end;
    m_arriveTriggered = false;
    m_whenArrived = nullptr;
    m_currentTime = 0;
    m_currentBurst = 0;
    ChooseCounts(count);
    const float step = 2 * engine::kPi / float(m_countPerBurst);
    // Each ring is 1.3 times as wide as the one before and turned by half a step, so that its
    // particles point into the gaps. With a radius of 240 at scale 1, 80 becomes 104, then 135.2.
    float radius = m_burstRadius / 3 * m_particleObject->GetTransform().GetWorldScale().x;
    float firstAngle = 0;
    for (int i = 0; i < m_countPerBurst * m_burstCount; ++i) {
        if (i % m_countPerBurst == 0) {
            radius *= 1.3f;
            firstAngle += step / 2;
        }
        AddParticle(i, radius, firstAngle);
    }
}

// 25 with at most 10 a burst gives 25 / 10 + 1 = 3 bursts of 25 / 3 = 8, so 24 objects. The size
// of a burst is fixed before their number is capped: 50 makes 6 bursts of 8, of which 4 remain, 32
// objects. The objects show the amount only roughly.
void GemFlyerBurst::ChooseCounts(int count) {
    constexpr int kMostBursts = 4;
    m_burstCount = m_maxParticlesPerBurst <= 0 ? 1 : count / m_maxParticlesPerBurst + 1;
    m_countPerBurst = std::max(count / m_burstCount, 1);
    m_burstCount = m_forceSingleBurstOnly ? 1 : std::min(m_burstCount, kMostBursts);
    m_totalBurstTime = m_burstTime * float(m_burstCount);
}

void GemFlyerBurst::AddParticle(int index, float radius, float firstAngle) {
    const float step = 2 * engine::kPi / float(m_countPerBurst);
    const float distance = radius * engine::RandomRange(1 - m_burstRadiusRandomness, 1 + m_burstRadiusRandomness);
    // The index runs on through all rings; that adds whole turns, which change nothing.
    const float angle = firstAngle + step * (float(index) + engine::RandomRange(-m_burstAngleRandomness, m_burstAngleRandomness));
    const Vector3 direction(std::sin(angle), std::cos(angle), 0);
    const Vector3 way = m_endPosition - m_startPosition;
    const float length = glm::length(way);
    // From -1 for straight away from the end to 1 for straight towards it, which makes delays of 0
    // to 0.25 seconds with the default spread. If start and end coincide, 0 avoids a division by
    // zero.
    const float towardsEnd = length > 0 ? glm::dot(direction, way / length) : 0;
    engine::SceneObject& object = engine::CloneInactive(*m_particleObject, m_particleObject->GetParent());
    object.GetTransform().SetPosition(m_startPosition);
    object.SetActive(index < m_countPerBurst);
    m_particles.push_back({&object, direction * distance, m_totalDelaySpread / 2 * (1 + towardsEnd)}); // the foremost leave last
}

void GemFlyerBurst::EachFrame() {
    constexpr std::pair<char, int> kTestKeys[] = {{'1', 8}, {'2', 25}, {'3', 50}};
    for (const auto& [key, count] : kTestKeys)
        if (engine::BuildFacts::IsForDevelopers() && engine::Input::WasKeyPressed(engine::KeyOf(key)))
            Spawn({150, 200, 0}, {250, 400, 0}, count);
    if (m_particles.empty())
        return;
    m_currentTime += engine::Clock::GetDeltaTime();
    if (m_currentTime < m_totalBurstTime)
        Burst();
    else
        Travel();
}

void GemFlyerBurst::Burst() {
    const float time = m_currentTime - m_burstTime * float(m_currentBurst);
    // Capped at 1, so the frame that passes a burst's end still puts its ring where the curve ends
    // before the next one starts.
    const float t = std::min(time / m_burstTime, 1.0f);
    const float progress = m_burstProgressCurve.Evaluate(t, t);
    const auto first = m_particles.begin() + m_currentBurst * m_countPerBurst;
    for (auto particle = first; particle != first + m_countPerBurst; ++particle) {
        if (!particle->object)
            continue;
        engine::Transform& place = particle->object->GetTransform();
        place.SetPosition(m_startPosition + particle->offset * progress);
        place.SetLocalScale(Vector3(engine::LerpUnclamped(m_startScale, m_midScale, progress)));
    }
    // The second test also keeps the loop below inside m_particles.
    if (time <= m_burstTime || m_currentBurst + 1 >= m_burstCount)
        return;
    ++m_currentBurst;
    for (auto particle = first + m_countPerBurst; particle != first + 2 * m_countPerBurst; ++particle)
        if (particle->object)
            particle->object->SetActive(true);
}

void GemFlyerBurst::Travel() {
    bool isAnyFlying = false;
    // The |= evaluates its right side even when one is already flying, so all active particles
    // move in the same frame; || would stop at the first. Inactive ones have landed or were never
    // switched on.
    for (const Particle& particle : m_particles)
        isAnyFlying |= particle.object && particle.object->IsActiveSelf() &&
                       Move(particle, (m_currentTime - m_totalBurstTime - particle.delay) / m_flyTime);
    if (!isAnyFlying)
        Dispose();
}

// t is negative while the particle waits. With 0.3 seconds of bursts, a delay of 0.125 and the
// clock at 0.7, it is 0.275 / 0.55 = 0.5.
bool GemFlyerBurst::Move(const Particle& particle, float t) {
    constexpr float kLanded = 0.99f;
    const float progress = m_travelProgressCurve.Evaluate(t, engine::Clamp01(t));
    if (progress <= kLanded) {
        const Vector3 way = engine::LerpUnclamped(m_startPosition, m_endPosition, progress);
        // The curve fades the offset: -0.5 leaves half of it, -1 none, so that the particle comes
        // in on the straight line.
        const float swing = 1 + m_midOffsetCurve.Evaluate(t, -engine::Clamp01(t));
        engine::Transform& place = particle.object->GetTransform();
        place.SetPosition(way + particle.offset * swing);
        place.SetLocalScale(Vector3(engine::LerpUnclamped(m_midScale, m_endScale, progress)));
        return true;
    }
    Ring();
    particle.object->SetActive(false);
    if (!std::exchange(m_arriveTriggered, true))
        ArrivedAtRenderer();
    return false;
}

// Those that land together ring as one: each sound is heard for itself.
void GemFlyerBurst::Ring() {
    constexpr double kInterval = 0.048; // three frames
    const double now = engine::Clock::GetGameTime();
    // After a ring at 10.000, a landing at 10.020 is silent and one at 10.050 rings.
    if ((m_currencyType != CurrencyType::Coins && m_currencyType != CurrencyType::Diamonds) || now < m_nextRing)
        return;
    m_nextRing = now + kInterval;
    AudioHandler::Play(m_currencyType == CurrencyType::Coins ? "ui_BRX_coin_collect" : "ui_BRX_gem_collect");
}

void GemFlyerBurst::ArrivedAtRenderer() {
    // The counter is let go while others may still fly, and the handler gets the whole amount at
    // once.
    Release();
    m_whenArrived(m_amount);
}

void GemFlyerBurst::Release() {
    // The flag makes a second call do nothing, such as the one from Dispose after a landing.
    if (std::exchange(m_holdingCurrency, false))
        CurrencyRenderer::HoldAtCurrent(m_currencyType, false);
}

// Also in mid-flight, when what it flies over closes: the counter then goes on by itself.
void GemFlyerBurst::Dispose() {
    // Without a flight it must not clear the flyer flag, which another burst of the same currency
    // may have set.
    if (m_particles.empty())
        return;
    for (const Particle& particle : m_particles)
        engine::Destroy(particle.object.Get());
    m_particles.clear();
    Release();
    CurrencyRenderer::SetFlyerActive(m_currencyType, false);
}

} // namespace game
