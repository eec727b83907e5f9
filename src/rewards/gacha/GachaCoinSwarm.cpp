/*
 * Makes coins from a hidden original and moves them by a simple spring towards places that change
 * about once a second. StartCoins adds a burst, and EachFixedStep moves the coins and removes
 * those whose time is over. Until AllowVanish is called, ChooseNextPlace keeps setting the age of
 * old coins back, so they hover on; after it they head for the end place and are destroyed. The
 * sounds run in a routine of their own, by time and count, without looking at the coins.
 */
#include "rewards/gacha/GachaCoinSwarm.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Transform.h"
#include "engine/data/Clone.h"
#include "services/AudioHandler.h"

namespace game {

using engine::RandomRange;
using engine::Vector3;

namespace {

constexpr float kFirstSpeed = 0.5f; // a second, upwards
constexpr float kFarewell = 3;      // seconds that a coin has for leaving

// Each draw is one of its own.
Vector3 DrawAround(Vector3 reach) {
    const float x = RandomRange(-reach.x, reach.x);
    const float y = RandomRange(-reach.y, reach.y);
    return {x, y, RandomRange(-reach.z, reach.z)};
}

} // namespace

void GachaCoinSwarm::Describe(engine::Describer<GachaCoinSwarm>& type) {
    type.Base<Component>()
        .Field<&GachaCoinSwarm::m_coinOriginal>("m_coinOriginal")
        .Field<&GachaCoinSwarm::m_swarmSpread>("m_swarmSpread")
        .Field<&GachaCoinSwarm::m_swarmRandDist>("m_swarmRandDist")
        .Field<&GachaCoinSwarm::m_startPos>("m_startPos")
        .Field<&GachaCoinSwarm::m_startPos2>("m_startPos2")
        .Field<&GachaCoinSwarm::m_swarmPos>("m_swarmPos")
        .Field<&GachaCoinSwarm::m_endPos>("m_endPos")
        .Field<&GachaCoinSwarm::m_accMagnitude>("m_accMagnitude")
        .Field<&GachaCoinSwarm::m_damping>("m_damping")
        .Field<&GachaCoinSwarm::m_life>("m_life");
}

GachaCoinSwarm::Coin GachaCoinSwarm::MakeCoin(bool vanishQuickly) const {
    constexpr float kRestOfLife = 2;
    Coin coin;
    // With the default spread of 0.4 a coin's home lies up to 0.8 to either side of the swarm's
    // middle and up to 0.4 above, below, before or behind it.
    coin.m_basePos = m_swarmPos + DrawAround(Vector3(2, 1, 1) * m_swarmSpread);
    coin.m_age = vanishQuickly ? m_life - kRestOfLife : 0;
    // The first new place is chosen when this reaches 1, so after 0 to 0.7 seconds. The different
    // starts keep the coins from turning all at once.
    coin.m_moveTime = RandomRange(0.3f, 1.0f);
    coin.m_vel = {0, kFirstSpeed, 0};
    return coin;
}

void GachaCoinSwarm::Scatter(Coin& coin, Vector3& start, int index, float angleStep) const {
    // Angle 0 points upwards. With 10 coins the step is 36 degrees, and coin 3 draws between 72
    // and 144, so neighbouring sectors overlap and the ring looks uneven.
    const float angle = glm::radians(RandomRange(float(index - 1) * angleStep, float(index + 1) * angleStep));
    coin.m_vel = Vector3(-std::sin(angle), std::cos(angle), 0) * kFirstSpeed * RandomRange(0.3f, 0.8f);
    // start belongs to the caller, who places the sprite there: a coin begins a little way out
    // from the card, and its first aim lies further along the same line.
    start += coin.m_vel * 0.1f;
    coin.m_nextPos = start + coin.m_vel * RandomRange(0.05f, 0.2f);
}

void GachaCoinSwarm::StartCoins(int count, bool fromCard, bool vanishQuickly) {
    // This also keeps the division by count further down from meeting a zero.
    if (!m_coinOriginal || count <= 0)
        return;
    GetObject().SetActive(true);
    for (int i = 0; i < count; ++i) {
        Coin coin = MakeCoin(vanishQuickly);
        Vector3 start = coin.m_nextPos = fromCard ? m_startPos2 : m_startPos;
        if (fromCard)
            Scatter(coin, start, i, 360.0f / float(count));
        // The copy stays inactive until it has its place, so it is not seen for a moment where the
        // original lies.
        coin.m_sprite = &engine::CloneInactive(*m_coinOriginal, m_coinOriginal->GetParent());
        coin.m_sprite->GetTransform().SetLocalPosition(start);
        coin.m_sprite->SetActive(true);
        m_coins.push_back(coin);
    }
    StartRoutine(Ring(count));
}

engine::Routine GachaCoinSwarm::Ring(int count) {
    constexpr double kGap = 0.05; // each coin is heard
    // With the default life of 1.5 the first sound comes after 1.7 seconds, and 10 coins then ring
    // for half a second.
    co_yield engine::Seconds(m_life + 0.2f);
    for (int i = 0; i < count; ++i) {
        AudioHandler::Play("ui_BRX_coin_collect");
        co_yield engine::Seconds(kGap);
    }
}

// Reaches only the coins that exist now; those of a later burst need a call of their own.
void GachaCoinSwarm::AllowVanish() {
    for (Coin& coin : m_coins)
        coin.m_allowVanish = true;
}

void GachaCoinSwarm::EachFixedStep() {
    for (Coin& coin : m_coins)
        Step(coin);
    std::erase_if(m_coins, [&](const Coin& coin) {
        // A hovering coin does not get this far: its age is set back at the latest about a second
        // after it passes m_life.
        const bool isOver = coin.m_age > m_life + kFarewell;
        if (isOver)
            engine::Destroy(coin.m_sprite.Get());
        return isOver;
    });
}

void GachaCoinSwarm::Step(Coin& coin) const {
    constexpr float dt = engine::Clock::kFixedStep;
    engine::Transform& place = coin.m_sprite->GetTransform();
    // The pull grows with the distance from the aim, and the damping takes away a share of the
    // speed. With a damping of 3, a step of 0.02 seconds would leave 0.94 of it.
    coin.m_vel += (coin.m_nextPos - place.GetLocalPosition()) * m_accMagnitude * dt;
    coin.m_vel *= 1 - m_damping * dt;
    place.SetLocalPosition(place.GetLocalPosition() + coin.m_vel * dt);
    coin.m_age += dt;
    coin.m_moveTime += dt;
    if (coin.m_moveTime >= 1)
        ChooseNextPlace(coin);
}

void GachaCoinSwarm::ChooseNextPlace(Coin& coin) const {
    coin.m_moveTime = 0;
    if (coin.m_age > m_life && coin.m_allowVanish) {
        coin.m_nextPos = m_endPos;
        return;
    }
    // One more second of hovering, after which the question of leaving comes up again.
    if (coin.m_age > m_life)
        coin.m_age = m_life - 1;
    // Measured from the coin's home and not from where it is now, so the swarm does not drift
    // apart.
    coin.m_nextPos = coin.m_basePos + DrawAround(Vector3(0.5f, 1, 0.1f) * m_swarmRandDist);
}

void GachaCoinSwarm::Dispose() {
    if (m_coins.empty())
        return;
    engine::Log(" Disposing Gem Flyer Burst Particles");
    for (const Coin& coin : m_coins)
        if (coin.m_sprite)
            engine::Destroy(coin.m_sprite.Get());
    m_coins.clear();
}

} // namespace game
