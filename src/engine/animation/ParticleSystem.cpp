/*
 * Simulates particles: their births, movement and ageing. Play resets the clock, the stream's
 * remainder and the chance; then each frame, or each call of Simulate, goes through Step, which
 * moves and removes the old before it lets new ones in. Births are dated to their moment within
 * the step, so a long frame doesn't bunch them together. All chances come from one sequence per
 * system, so adding or dropping a draw changes those after it.
 */
#include "engine/animation/ParticleSystem.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Transform.h"

#include <glm/geometric.hpp>
#include <limits>

namespace engine {

namespace {
// EmitOver divides by the round and steps by it; with a length of 0 its loop would never move on.
constexpr float kShortestRound = 0.01f;

void Refresh(Particle& particle, const ParticleSettings& settings) {
    const float place = 1 - Clamp01(particle.remaining / particle.lifetime);
    particle.size = particle.startSize * settings.sizeOverLife.Evaluate(place, 1);
    particle.colour = particle.startColour * settings.colourOverLife.Evaluate(place);
}
} // namespace

void ParticleSystem::Describe(Describer<ParticleSystem>& type) {
    type.Base<Component>()
        .Property<&ParticleSystem::GetEffect, &ParticleSystem::SetEffect>("effect")
        .Field<&ParticleSystem::m_settings>("settings") // changes to the effect's; they stand behind it
        .Field<&ParticleSystem::m_playsOnActivation>("playsOnActivation")
        .Action("Play", &ParticleSystem::Play)
        .Action("Stop", &ParticleSystem::Stop);
}

void ParticleSystem::WhenEnabled() {
    if (m_playsOnActivation)
        Play();
}

void ParticleSystem::WhenDisabled() {
    m_isEmitting = false;
    Clear();
}

void ParticleSystem::EachFrame() {
    if (!m_isManual && IsAlive())
        Step(IsFlat() ? Clock::GetUnscaledDeltaTime() : Clock::GetDeltaTime());
}

bool ParticleSystem::IsFlat() const {
    return GetObject().FindRect();
}

void ParticleSystem::SetEffect(Asset<ParticleSettings> effect) {
    m_effect = std::move(effect);
    if (m_effect)
        m_settings = *m_effect;
}

void ParticleSystem::Play() {
    Clear();
    // The sequence in GetChance could never leave 0, so one bit is always set.
    m_chance = GetRandomSource().Next() | 1;
    m_time = 0;
    m_due = 0;
    m_isEmitting = true;
    m_isManual = false;
}

void ParticleSystem::Stop() {
    m_isEmitting = false;
}

void ParticleSystem::Emit(int count) {
    for (int i = 0; i < count; ++i)
        EmitOne(0);
}

void ParticleSystem::Simulate(float seconds) {
    m_isManual = true;
    Step(seconds);
}

void ParticleSystem::Step(float seconds) {
    for (Particle& particle : m_particles)
        Move(particle, seconds);
    // Comes before the births to make room under maxParticles. Newborns aren't moved above, as
    // EmitOne moves them by their own age.
    std::erase_if(m_particles, [](const Particle& particle) { return particle.remaining <= 0; });
    if (m_isEmitting)
        EmitOver(seconds);
}

// The step runs from before up to, but not including, now, both counted from the end of the delay.
// A burst on the border of two steps thus fires once.
void ParticleSystem::EmitOver(float seconds) {
    const double round = double(std::max(m_settings.duration, kShortestRound));
    const double end = m_settings.loops ? std::numeric_limits<double>::infinity() : round;
    const double before = m_time - double(m_settings.delay);
    const double now = before + double(seconds);
    m_time += double(seconds);

    // Begins with the round that before lies in. With looping rounds of 1 s and a step from 1.9 to
    // 2.1, a burst at 0 fires for the round that starts at 2, with an age of 0.1.
    for (double start = std::max(0.0, std::floor(before / round) * round); start < std::min(now, end); start += round)
        for (const ParticleBurst& burst : m_settings.bursts)
            if (const double time = start + double(burst.time); time >= before && time < now)
                for (int i = std::min(burst.count, m_settings.maxParticles); i > 0; --i)
                    EmitOne(float(now - time));

    const double streamEnd = std::min(now, end);
    m_due += m_settings.rate * float(std::max(0.0, streamEnd - std::max(before, 0.0)));
    // Keeps the loop below short after a long step; the births left out are the oldest.
    m_due = std::min(m_due, float(m_settings.maxParticles) + 1);
    // With a rate of 10 and a first step of 0.25 s, 2.5 are due: one is 0.15 s old, one 0.05 s,
    // and 0.5 waits for the next step.
    for (; m_due >= 1; --m_due)
        EmitOne(float(now - streamEnd) + (m_due - 1) / m_settings.rate);
    m_isEmitting = now < end;
}

// One that was born so many seconds ago.
void ParticleSystem::EmitOne(float age) {
    if (int(m_particles.size()) >= m_settings.maxParticles)
        return;
    const Birth birth = ChoosePlace();
    Particle particle;
    particle.position = birth.position;
    particle.velocity = (m_settings.outward ? birth.outward : ChooseDirection(m_settings.spread)) * Choose(m_settings.speed);
    particle.rotation = Choose(m_settings.rotation);
    particle.spin = Choose(m_settings.spin);
    particle.startSize = Choose(m_settings.size);
    particle.startColour = m_settings.colours.Evaluate(GetChance());
    particle.lifetime = particle.remaining = std::max(Choose(m_settings.lifetime), 1e-3f);
    // From here on the object's own movement no longer reaches the particle. The x scale stands
    // for all axes, without its sign, so that mirroring doesn't make sizes negative.
    if (m_settings.space == ParticleSettings::Space::World) {
        const Transform& transform = GetTransform();
        const float scale = std::abs(transform.GetWorldScale().x);
        particle.position = transform.TransformPoint(particle.position);
        particle.velocity = transform.TransformDirection(particle.velocity) * scale;
        particle.startSize *= scale;
    }
    Refresh(particle, m_settings);
    if (age > 0)
        Move(particle, age);
    if (particle.remaining > 0)
        m_particles.push_back(particle);
}

void ParticleSystem::Move(Particle& particle, float seconds) const {
    // Gravity follows the axes of the particle's space, so under Local it turns with the object.
    // The factor stops at 0: a drag of 5 over 0.3 s would give -0.5 and send the particle
    // backwards.
    particle.velocity = (particle.velocity + m_settings.gravity * seconds) * std::max(0.f, 1 - m_settings.drag * seconds);
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
    particle.remaining -= seconds;
    Refresh(particle, m_settings);
}

ParticleSystem::Birth ParticleSystem::ChoosePlace() {
    Vector3 place(0, 0, 0);
    switch (m_settings.shape) {
    case ParticleSettings::Shape::Point:
        break;
    case ParticleSettings::Shape::Box:
        for (int axis = 0; axis < (IsFlat() ? 2 : 3); ++axis)
            place[axis] = (GetChance() - 0.5f) * m_settings.box[axis];
        break;
    case ParticleSettings::Shape::Circle: {
        const float chance = GetChance(); // the outer parts are larger
        // The root evens out the density: in the plane a chance of 0.25 gives half the radius, and
        // that inner disc holds a quarter of the area.
        place = ChooseDirection(360) * m_settings.radius * (IsFlat() ? std::sqrt(chance) : std::cbrt(chance));
        break;
    }
    case ParticleSettings::Shape::Surface:
        if (!m_surface.empty())
            return ChooseOnSurface();
        break;
    }
    const float distance = glm::length(place);
    return {place, distance > 0 ? place / distance : ChooseDirection(360)};
}

ParticleSystem::Birth ParticleSystem::ChooseOnSurface() {
    const float area = GetChance() * m_surfaceAreas.back();
    // Larger triangles catch more chances: with sums of 1 and 4, an area of 0.4 finds the first
    // and 2 the second. The last sum is left out of the search, so that rounding can't lead past
    // the end.
    const auto found = std::upper_bound(m_surfaceAreas.begin(), m_surfaceAreas.end() - 1, area);
    const Vector3* corners = &m_surface[size_t(found - m_surfaceAreas.begin()) * 3];
    const Vector3 a = corners[1] - corners[0];
    const Vector3 b = corners[2] - corners[0];
    float u = GetChance(), v = GetChance();
    if (u + v > 1) { // the other half of the parallelogram
        u = 1 - u;
        v = 1 - v;
    }
    const Vector3 normal = glm::cross(a, b);
    const float length = glm::length(normal);
    return {corners[0] + a * u + b * v, length > 0 ? normal / length : Vector3(0, 1, 0)};
}

void ParticleSystem::SetSurface(std::vector<Vector3> corners) {
    corners.resize(corners.size() / 3 * 3);
    m_surface = std::move(corners);
    m_surfaceAreas.clear();
    float area = 0;
    for (size_t i = 0; i < m_surface.size(); i += 3) {
        // This is twice the triangle's area, but only the proportions count.
        area += glm::length(glm::cross(m_surface[i + 1] - m_surface[i], m_surface[i + 2] - m_surface[i]));
        m_surfaceAreas.push_back(area);
    }
}

Vector3 ParticleSystem::ChooseDirection(float spread) {
    const Vector3 middle = m_settings.direction;
    const float half = DegreesToRadians(std::min(spread, 360.f) / 2);
    if (IsFlat()) {
        const float angle = std::atan2(middle.y, middle.x) + (GetChance() * 2 - 1) * half;
        return {std::cos(angle), std::sin(angle), 0};
    }
    // Even over the cap of a ball around the middle.
    const float along = LerpUnclamped(1.f, std::cos(half), GetChance());
    const float across = std::sqrt(std::max(0.f, 1 - along * along));
    const float turn = GetChance() * 2 * kPi;
    const Vector3 z = glm::length(middle) > 0 ? glm::normalize(middle) : Vector3(0, 1, 0);
    // The helper axis must not lie along z, or the cross product would vanish and have no
    // direction.
    const Vector3 x = glm::normalize(glm::cross(std::abs(z.y) < 0.9f ? Vector3(0, 1, 0) : Vector3(1, 0, 0), z));
    return z * along + (x * std::cos(turn) + glm::cross(z, x) * std::sin(turn)) * across;
}

float ParticleSystem::GetChance() {
    m_chance ^= m_chance << 13;
    m_chance ^= m_chance >> 17;
    m_chance ^= m_chance << 5;
    // Keeps 24 bits, as many as a float holds exactly, so the result can't round up to 1.
    return float(m_chance >> 8) / 16777216;
}

} // namespace engine
