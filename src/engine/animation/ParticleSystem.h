// Many small pictures that fly: confetti, sparks, dust.
#pragma once
#include "engine/animation/ParticleSettings.h"
#include "engine/core/Component.h"

#include <vector>

namespace engine {

struct Particle {
    Vector3 position{0, 0, 0}; // of the object's space, or of the world's
    Vector3 velocity{0, 0, 0};
    float rotation = 0; // degrees, clockwise
    float spin = 0;     // degrees a second
    float size = 0;     // width and height now
    float startSize = 0;
    Colour colour; // now
    Colour startColour;
    float lifetime = 1;  // seconds it was given
    float remaining = 1; // seconds left; at 0 it is gone with the next step
};

// Moves the particles; on the same object, a ParticleGraphic shows them in the UI and a ParticleRenderer in space. Starts when its
// object becomes active. In the UI it keeps to real time and to the plane. The same chance (RandomSource) gives the same particles.
class ParticleSystem final : public Component {
public:
    static void Describe(Describer<ParticleSystem>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

    // Takes the settings over; they may then be changed for this system alone.
    void SetEffect(Asset<ParticleSettings> effect);
    const Asset<ParticleSettings>& GetEffect() const { return m_effect; }
    ParticleSettings& GetSettings() { return m_settings; }
    const ParticleSettings& GetSettings() const { return m_settings; }

    void Play(); // from the beginning
    void Stop(); // no new ones; those that fly live on
    void Clear() { m_particles.clear(); }
    void Emit(int count);
    bool IsEmitting() const { return m_isEmitting; }
    bool IsAlive() const { return m_isEmitting || !m_particles.empty(); }

    // Moves everything on by hand. From then on it doesn't move by itself until the next Play.
    void Simulate(float seconds);
    // Those that fly, to be read and changed. Nothing may be added.
    std::vector<Particle>& GetParticles() { return m_particles; }
    const std::vector<Particle>& GetParticles() const { return m_particles; }

    // For Shape::Surface: the corners of triangles in the object's space, three each.
    void SetSurface(std::vector<Vector3> corners);

private:
    struct Birth {
        Vector3 position;
        Vector3 outward;
    };
    void Step(float seconds);
    void EmitOver(float seconds);
    void EmitOne(float age);
    void Move(Particle& particle, float seconds) const;
    Birth ChoosePlace();
    Vector3 ChooseDirection(float spread);
    Birth ChooseOnSurface();
    float GetChance(); // 0 up to 1
    float Choose(const FloatRange& range) { return range.from + (range.to - range.from) * GetChance(); }
    bool IsFlat() const;

    Asset<ParticleSettings> m_effect;
    ParticleSettings m_settings;
    std::vector<Particle> m_particles;
    std::vector<Vector3> m_surface;
    std::vector<float> m_surfaceAreas; // of all triangles up to each
    double m_time = 0;                 // since the start, the delay included
    float m_due = 0;                   // particles of the steady stream, in parts
    uint32_t m_chance = 1;
    bool m_playsOnActivation = true;
    bool m_isEmitting = false;
    bool m_isManual = false;
};

} // namespace engine
