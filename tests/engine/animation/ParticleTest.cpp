/*
 * Lets particle systems run and checks how many particles live, how they move and change, and
 * which vertices are drawn from them. Settings are written as JSON, and Make puts them on a new
 * object and starts it. Time passes either through whole frames or through Simulate, which
 * advances one system by hand and takes it out of the frame update. The last test does the same
 * for a trail, which draws a ribbon from the places its object has been.
 */
#include "engine/animation/AnimationTypes.h"
#include "engine/animation/ParticleGraphic.h"
#include "engine/animation/TrailGraphic.h"
#include "engine/core/RectTransform.h"
#include "engine/data/JsonFields.h"
#include "engine/display/SpriteLibrary.h"
#include "support/TestGame.h"

#include <glm/geometric.hpp>
#include <gmock/gmock.h>

using engine::Particle;
using engine::ParticleSettings;
using engine::ParticleSystem;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

class Particles : public test::Game {
protected:
    static ParticleSettings Read(std::string_view text) {
        engine::Json json;
        std::string error;
        // EXPECT rather than ASSERT, because gtest allows ASSERT only in functions that return
        // void.
        EXPECT_TRUE(engine::Json::Parse(text, json, error)) << error;
        ParticleSettings settings;
        EXPECT_TRUE(engine::JsonReader("effect.json", engine::JsonReader::Unknown::Reported).Read(json, settings));
        return settings;
    }
    // In the UI, playing from the next frame on.
    ParticleSystem& Make(std::string_view settings) {
        object = &SceneObject::CreateWithRect("Effect");
        auto& system = object->AddComponent<ParticleSystem>();
        system.GetSettings() = Read(settings);
        system.Play();
        return system;
    }

    // The object of the latest Make, null before the first. Earlier effects stay in the scene when
    // Make is called again.
    SceneObject* object = nullptr;
};

TEST_F(Particles, ComeInBurstsAndStreamsHoweverLongTheFrames) {
    // Emission lasts from 0.1 to 0.5 s: 50 * 0.4 = 20 from the stream and 3 + 4 from the bursts
    // make 27, and a lifetime of 9 s lets none die. The slack of one is for the edge of the
    // stream.
    for (const double frame : {0.01, 0.04, 0.1}) {
        ParticleSystem& system = Make(R"({"duration": 0.4, "delay": 0.1, "rate": 50, "lifetime": 9, "speed": 10,
                                          "bursts": [{"time": 0, "count": 3}, {"time": 0.2, "count": 4}]})");
        // The 0.5 rounds to the nearest count. Without it a quotient just below 6 would be cut to
        // 5 frames.
        RunFrames(int(0.6 / frame + 0.5), frame);
        EXPECT_NEAR(double(system.GetParticles().size()), 27, 1) << "frames of " << frame;
        EXPECT_FALSE(system.IsEmitting());
        EXPECT_TRUE(system.IsAlive());
        // The distance is speed times age, so a particle born within a frame may move only for the
        // rest of that frame.
        for (const Particle& particle : system.GetParticles()) // each has moved since its own birth
            EXPECT_NEAR(glm::length(particle.position), 10 * (particle.lifetime - particle.remaining), 1e-3f);
    }
}

TEST_F(Particles, LiveTheirLives) {
    ParticleSystem& system = Make(
        R"({"duration": 0.1, "bursts": [{"count": 1}], "lifetime": 1, "speed": 0, "gravity": [0, -100, 0], "size": 8, "rotation": 10, "spin": 90,
                                      "colours": "#FF0000", "sizeOverLife": [[0, 1], [1, 0]], "colourOverLife": ["#FFFFFF", "#FFFFFF00"]})");
    // A tiny step brings the burst out, and the five that follow take the particle to half its
    // life of 1 s. From there the numbers follow: size 8 * 0.5, rotation 10 + 90 * 0.5 = 55, fall
    // -100 * 0.5, and alpha halfway to 0.
    system.Simulate(0.001f);
    for (int i = 0; i < 5; ++i)
        system.Simulate(0.1f);
    ASSERT_EQ(system.GetParticles().size(), 1u);
    const Particle& particle = system.GetParticles().front();
    EXPECT_NEAR(particle.remaining, 0.5f, 0.002f);
    EXPECT_NEAR(particle.size, 4, 0.02f);
    EXPECT_NEAR(particle.rotation, 55, 0.2f);
    EXPECT_EQ(particle.colour.r, 1);
    EXPECT_NEAR(particle.colour.a, 0.5f, 0.002f);
    EXPECT_NEAR(particle.velocity.y, -50, 0.2f);
    // These frames add up to 0.5 s, enough to end the particle if they still moved it.
    RunFrames(5, 0.1);
    EXPECT_EQ(system.GetParticles().size(), 1u) << "who is moved by hand does not move by itself";
    // The particle is only removed by the next step. The duration of 0.1 s is long over, so no
    // other takes its place.
    system.GetParticles().front().remaining = 0;
    system.Simulate(0.01f);
    EXPECT_FALSE(system.IsAlive());
}

TEST_F(Particles, StopLetsThoseThatFlyLiveOnAndActivationStartsAnew) {
    ParticleSystem& system = Make(R"({"loops": true, "rate": 100, "lifetime": 0.5, "maxParticles": 20})");
    // Half a second at a rate of 100 would bring 50 particles, but maxParticles holds them at 20.
    RunFrames(5, 0.1);
    EXPECT_EQ(system.GetParticles().size(), 20u);
    system.Stop();
    RunFrames(1, 0.1);
    EXPECT_TRUE(system.IsAlive());
    // Longer than the lifetime of 0.5 s, so even a particle born just before Stop is gone.
    RunFrames(6, 0.1);
    EXPECT_FALSE(system.IsAlive());
    // Switching the object off and on plays the effect again, although Stop was called before.
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_TRUE(system.IsEmitting());
}

TEST_F(Particles, RepeatThemselvesWithTheSameChance) {
    constexpr std::string_view kEffect =
        R"({"bursts": [{"count": 20}], "speed": [50, 100], "spread": 90, "shape": "Circle", "radius": 30})";
    const auto run = [&] {
        // Seeded before the effect is made, so both runs draw the same numbers from the start. The
        // places are then compared without tolerance.
        engine::SeedRandom(7);
        ParticleSystem& system = Make(kEffect);
        RunFrames(10);
        std::vector<Vector3> places;
        for (const Particle& particle : system.GetParticles())
            places.push_back(particle.position);
        return places;
    };
    const std::vector<Vector3> first = run();
    EXPECT_EQ(first.size(), 20u);
    EXPECT_EQ(first, run());
}

TEST_F(Particles, StartOnTheSurfaceOfAMesh) {
    SceneObject& effect = SceneObject::Create("Effect");
    auto& system = effect.AddComponent<ParticleSystem>();
    system.GetSettings() = Read(R"({"shape": "Surface", "outward": true, "speed": 2, "space": "World"})");
    // Three corners make a triangle. The second triangle has no area and must get no particle: one
    // placed there would have x + z = 20 and break the limit of 11 below.
    system.SetSurface({{0, 1, 0}, {0, 1, 1}, {1, 1, 0}, {5, 1, 5}, {5, 1, 5}, {5, 1, 5}});
    // Moved before Emit, since particles in world space take the object's place at birth. The
    // first triangle then reaches from x = 10 to 11, and its normal is (0, 1, 0), which times
    // speed 2 gives the velocity.
    effect.GetTransform().SetLocalPosition({10, 0, 0});
    system.Emit(50);
    for (const Particle& particle : system.GetParticles()) {
        EXPECT_EQ(particle.position.y, 1);
        EXPECT_GE(particle.position.x, 10);
        EXPECT_LE(particle.position.x + particle.position.z, 11.0001f);
        EXPECT_EQ(particle.velocity, Vector3(0, 2, 0));
    }
}

TEST_F(Particles, AreDrawnAsTurnedSquaresWithTheirPartOfTheSheet) {
    ParticleSystem& system = Make(
        R"({"bursts": [{"count": 1}], "speed": 0, "size": 10, "rotation": 90, "tilesX": 4, "tilesY": 4, "sheet": "Row", "row": 2})");
    auto& graphic = object->AddComponent<engine::ParticleGraphic>();
    RunFrames(1, 0.001);
    // The particle is changed behind the back of the graphic, so MarkChanged has to follow or the
    // mesh could still show the old state. The cell for this age is column 2 and row 2 of 4, which
    // covers 0.5 to 0.75 in both u and v.
    system.GetParticles().front().remaining = 0.5f;
    system.GetParticles().front().position = {100, 50, 0};
    graphic.MarkChanged();
    const auto& corners = graphic.GetMesh().GetVertices();
    ASSERT_EQ(corners.size(), 4u);
    EXPECT_EQ(corners[0].uv, Vector2(0.5f, 0.5f));
    EXPECT_EQ(corners[2].uv, Vector2(0.75f, 0.75f));
    // The corner starts at (-5, -5) from the centre and ends at (-5, 5), so it lies at (100 - 5,
    // 50 + 5).
    EXPECT_NEAR(corners[0].position.x, 95, 1e-3f) << "a quarter turn clockwise takes the lower left to the upper left";
    EXPECT_NEAR(corners[0].position.y, 55, 1e-3f);
    system.Clear();
    RunFrames(1);
    EXPECT_TRUE(graphic.GetMesh().GetVertices().empty());
}

TEST_F(Particles, ShippedEffectsAreWholeAndEnd) {
    engine::RegisterAnimationTypes();
    engine::RegisterSprites();
    // An effect in this list must show particles after 20 frames and be over 6 s later, so one
    // that loops does not belong here.
    for (const char* name : {"Sequins", "Sparkle", "Confetti"}) {
        SceneObject& object = SceneObject::CreateWithRect(name);
        auto& system = object.AddComponent<ParticleSystem>();
        system.SetEffect(engine::Asset<ParticleSettings>(name));
        system.Play();
        RunFrames(20);
        EXPECT_FALSE(system.GetParticles().empty()) << name;
        RunSeconds(6);
        EXPECT_FALSE(system.IsAlive()) << name;
    }
}

TEST_F(Particles, TrailsFollowFadeAndComplete) {
    SceneObject& object = SceneObject::CreateWithRect("Flyer");
    auto& trail = object.AddComponent<engine::TrailGraphic>();
    RunFrames(1, 0.1);
    EXPECT_TRUE(trail.GetMesh().GetVertices().empty()) << "one point is no ribbon";
    for (int i = 1; i <= 3; ++i) {
        object.FindRect()->SetAnchoredPosition({20.f * float(i), 0});
        RunFrames(1, 0.1);
    }
    // Four points give two vertices each, from the oldest to the newest. Places are relative to
    // the object, now at 60, so the tail lies at -60 and the head at 0.
    const auto& vertices = trail.GetMesh().GetVertices();
    ASSERT_GE(vertices.size(), 8u);
    EXPECT_EQ(vertices[0].position, Vector3(-60, -50, 0));
    EXPECT_EQ(vertices[7].position, Vector3(0, 50, 0));
    EXPECT_EQ(vertices[0].uv, Vector2(1, 0));
    // Alpha is the top byte: 255 * (1 - 0.3 / 0.5) = 102.
    EXPECT_EQ(vertices[0].colour >> 24, 102u) << "0.3 s of 0.5 are over";
    EXPECT_EQ(vertices[7].colour >> 24, 255u);
    EXPECT_FALSE(trail.Complete());
    int frames = 0;
    // The newest point needs 0.5 s to fade, five frames of 0.1 s. The limit of 20 keeps a trail
    // that never completes from hanging the test.
    while (!trail.Complete() && ++frames < 20)
        RunFrames(1, 0.1);
    EXPECT_EQ(frames, 5);
}

} // namespace
