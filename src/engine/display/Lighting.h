// The light of the 3D world. Its colours are linear, as the files of the scenery have them.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace engine {

// Ambient light comes from the sky, from the horizon and from the ground.
struct Lighting {
    static void Describe(Describer<Lighting>& type);

    Colour sky{0.6f, 0.6f, 0.65f};
    Colour horizon{0.56f, 0.53f, 0.53f};
    Colour ground{0.48f, 0.34f, 0.28f};
    bool hasFog = false; // thickens evenly between two distances from the camera
    Colour fogColour;
    float fogStart = 0;
    float fogEnd = 100;

    // What cameras draw with.
    static Lighting& Get();
};

// Brings the light of its scene whenever it is switched on.
class SceneLighting final : public Component {
public:
    static void Describe(Describer<SceneLighting>& type);
    void WhenEnabled() override;

private:
    Lighting m_lighting;
};

// The sun, shining along the z axis of its object. One counts: the first that is switched on.
class DirectionalLight final : public Component {
public:
    static void Describe(Describer<DirectionalLight>& type);
    static DirectionalLight* FindActive();

    Colour colour;
    float intensity = 1;
};

} // namespace engine
