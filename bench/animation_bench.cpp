// What animators and particles cost a frame.
#include "engine/animation/AnimationTypes.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/ParticleSystem.h"
#include "engine/core/Frame.h"
#include "engine/data/JsonFields.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

// Times the stepping of animators and of a particle system, with the scene built outside the timed
// loop. Read turns JSON text into a controller, and one such controller serves all the animators
// of a benchmark. The three animator benchmarks let a frame or two run first and then call
// StepAnimators directly, so the rest of a frame does not count. The particle benchmark runs no
// frames and calls Simulate itself.
Asset<AnimatorController> Read(std::string_view text) {
    Json json;
    std::string error;
    Json::Parse(text, json, error);
    auto controller = std::make_shared<AnimatorController>();
    JsonReader reader("bench");
    controller->Read(reader, json);
    return Asset<AnimatorController>(std::move(controller));
}

void MakeAnimators(int count, const Asset<AnimatorController>& controller) {
    DestroyEverything();
    RegisterAnimationTypes();
    for (int i = 0; i < count; ++i) {
        SceneObject& object = SceneObject::Create("object");
        // Both clips passed to this helper have a track for "child", so each animator needs an
        // object of that name beneath it.
        SceneObject::Create("child", &object);
        object.AddComponent<Animator>().SetController(controller);
    }
    // Together 0.2 s, twice the 0.1 s that the clip of TenThousandAtRest lasts.
    RunFrame(0.1);
    RunFrame(0.1);
}

void TenThousandAtRest(benchmark::State& state) {
    MakeAnimators(10000, Read(R"({"states": {"A": {"clip": {"tracks": {"child": {"scale": [[0, 0], [0.1, 1]]}}}}}})"));
    for (auto _ : state)
        StepAnimators();
}
BENCHMARK(TenThousandAtRest);

void AHundredPlaying(benchmark::State& state) {
    MakeAnimators(100, Read(R"({"states": {"A": {"loops": true, "clip": {"tracks": {
        ".": {"position": [[0, [0, 0, 0]], [0.5, [9, 9, 9], "outBack"], [1, [0, 0, 0], "inQuad"]]},
        "child": {"scale": [[0, 0], [1, 1, "outBack"]], "rotation.z": [[0, 0], [1, 360]]}}}}}})"));
    for (auto _ : state)
        StepAnimators();
}
BENCHMARK(AHundredPlaying);

void TwoDancers(benchmark::State& state) {
    auto motion = std::make_shared<BoneMotion>();
    std::vector<float> times, turns;
    // 121 keys at 20 a second, from 0 to 6 s. Each has four numbers: two zeros, then the sine and
    // cosine of one angle, whose squares add up to 1 as a unit quaternion needs.
    for (int i = 0; i <= 120; ++i) {
        times.push_back(float(i) / 20);
        turns.insert(turns.end(), {0, 0, std::sin(float(i) * 0.05f), std::cos(float(i) * 0.05f)});
    }
    for (int i = 0; i < 46; ++i)
        motion->AddTrack("bone" + std::to_string(i), BoneMotion::Part::Rotation, times, turns);
    // The clip below refers to its bones by this same name, so the motion is made before the
    // controller is read.
    const Asset<BoneMotion> held(motion, "bench/dance");
    const auto controller = Read(R"({"states": {"A": {"loops": true, "clip": {"bones": "bench/dance"}}}})");
    DestroyEverything();
    RegisterAnimationTypes();
    for (int dancer = 0; dancer < 2; ++dancer) {
        SceneObject& object = SceneObject::Create("dancer");
        SceneObject* parent = &object;
        // Bones 0, 6, 12 and so on up to 42 hang from the dancer itself, the others from the bone
        // before. That gives seven chains of six and a last one of four.
        for (int i = 0; i < 46; ++i)
            parent = &SceneObject::Create("bone" + std::to_string(i), i % 6 ? parent : &object);
        object.AddComponent<Animator>().SetController(controller);
    }
    RunFrame(0.1);
    for (auto _ : state)
        StepAnimators();
}
BENCHMARK(TwoDancers);

void AThousandParticles(benchmark::State& state) {
    DestroyEverything();
    auto& system = SceneObject::CreateWithRect("effect").AddComponent<ParticleSystem>();
    ParticleSettings& settings = system.GetSettings();
    settings.maxParticles = 1000;
    // At 1/60 s a pass no particle comes near this age, so the number simulated stays at 1000.
    settings.lifetime = 1e9f;
    settings.sizeOverLife = AnimationCurve::FromTo(0, 1, 1, 0, Easing::InQuad);
    settings.colourOverLife = Gradient({Colour(), Colour().WithAlpha(0)});
    system.Emit(1000);
    for (auto _ : state)
        system.Simulate(1.f / 60);
}
BENCHMARK(AThousandParticles);

} // namespace

BENCHMARK_MAIN();
