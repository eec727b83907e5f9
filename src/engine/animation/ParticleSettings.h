// What particles look like and how they move.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/animation/Gradient.h"

namespace engine {

class Material;
class Sprite;

// Each particle takes its own value from this range. Data gives one number, or [from, to].
struct FloatRange {
    float from = 0;
    float to = 0;

    FloatRange() = default;
    FloatRange(float value) : from(value), to(value) {}
    FloatRange(float from_, float to_) : from(from_), to(to_) {}
    static void Describe(Describer<FloatRange>& type);
};

struct ParticleBurst {
    float time = 0; // seconds after the start of each round
    int count = 10;
    static void Describe(Describer<ParticleBurst>& type);
};

// Lengths are canvas units in the UI and metres in space; angles are degrees. Assets of this type are content/effects/NAME.json.
struct ParticleSettings {
    enum class Space : uint8_t { Local, World };                // World: those that fly stay behind when the object moves
    enum class Shape : uint8_t { Point, Circle, Box, Surface }; // where they start; Circle: a ball in space; Surface: of a mesh
    enum class Sheet : uint8_t { Whole, Row };

    float duration = 1; // of emission, in seconds
    bool loops = false;
    float delay = 0;
    int maxParticles = 100;
    float rate = 0; // particles a second
    std::vector<ParticleBurst> bursts;

    Shape shape = Shape::Point;
    float radius = 0;
    Vector3 box{0, 0, 0};
    Vector3 direction{0, 1, 0};
    float spread = 360;   // they start within this angle around the direction
    bool outward = false; // they start away from the middle of the shape instead, on a surface along its normal

    FloatRange lifetime{1};
    FloatRange speed{100};
    FloatRange size{20};
    FloatRange rotation{0};
    FloatRange spin{0}; // degrees a second
    Vector3 gravity{0, 0, 0};
    float drag = 0;   // the part of its speed that a particle loses in a second, roughly
    Gradient colours; // each particle takes one of these
    Space space = Space::Local;

    AnimationCurve sizeOverLife; // factors, from 0 at birth to 1 at the end
    Gradient colourOverLife;

    Asset<Sprite> sprite;
    Asset<Material> material;
    int tilesX = 1; // pictures on a sheet that is played through during a life
    int tilesY = 1;
    Sheet sheet = Sheet::Whole;
    int row = 0; // for Sheet::Row, from the bottom
    float cycles = 1;

    static void Describe(Describer<ParticleSettings>& type);

private:
    void KeepWithinReason();
};

template <>
struct EnumerationNames<ParticleSettings::Space> {
    static constexpr EnumerationValue values[] = {{"Local", 0}, {"World", 1}};
};
template <>
struct EnumerationNames<ParticleSettings::Shape> {
    static constexpr EnumerationValue values[] = {{"Point", 0}, {"Circle", 1}, {"Box", 2}, {"Surface", 3}};
};
template <>
struct EnumerationNames<ParticleSettings::Sheet> {
    static constexpr EnumerationValue values[] = {{"Whole", 0}, {"Row", 1}};
};
template <>
struct JsonForm<FloatRange> {
    static bool Read(JsonReader& reader, const Json& json, FloatRange& range);
    static Json Write(const FloatRange& range);
};

} // namespace engine
