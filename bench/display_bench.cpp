// What drawing costs the main thread. The pictures go to a hidden window; the work of the graphics card is not what counts here.
#include "engine/EngineTypes.h"
#include "engine/core/Frame.h"
#include "engine/data/Files.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/Batcher.h"
#include "engine/display/MeshRays.h"
#include "engine/display/Model.h"
#include "engine/display/Window.h"

#include <benchmark/benchmark.h>
#include <glm/ext/matrix_transform.hpp>
#include <vector>

using namespace engine;

namespace {

// Times the main thread's share of drawing: batching quads, casting rays at a mesh, reading a
// model file, and whole frames of a scene. Sprites keeps its meshes and batch items from one pass
// to the next, so passes can differ in nothing but the matrix they give to Add. MakeBall supplies
// the mesh for both ray benchmarks. Only DancingCouple opens a window, and it closes it again when
// done.
struct Sprites {
    std::vector<CanvasMesh> meshes = std::vector<CanvasMesh>(5000);
    std::vector<BatchItem> items = std::vector<BatchItem>(5000);
    Batcher batcher;

    Sprites() {
        for (CanvasMesh& mesh : meshes) {
            mesh.Begin(nullptr);
            mesh.AddQuad({0, 0, 100, 100}, {0, 0, 1, 1}, 0xFFFFFFFF);
        }
    }
    void Add(const Matrix4& world) {
        batcher.Begin(Matrix4(1), {0, 0, 1080, 1920});
        // Item i goes with mesh i on every pass, so an item meets the same mesh again.
        for (size_t i = 0; i < meshes.size(); ++i)
            batcher.Add(items[i], meshes[i], world, {}, nullptr);
    }
};

void SpritesAtRest(benchmark::State& state) {
    Sprites sprites;
    for (auto _ : state)
        sprites.Add(Matrix4(1));
}
BENCHMARK(SpritesAtRest)->Unit(benchmark::kMillisecond);

void SpritesThatAllMove(benchmark::State& state) {
    Sprites sprites;
    float place = 0;
    // The place runs 1, 2 and so on to 901, then returns to 0, so two passes in a row never share
    // a matrix.
    for (auto _ : state)
        sprites.Add(glm::translate(Matrix4(1), {place = place > 900 ? 0 : place + 1, 0, 0}));
}
BENCHMARK(SpritesThatAllMove)->Unit(benchmark::kMillisecond);

// A ball of 10,000 triangles.
Mesh MakeBall() {
    // 50 bands of 101 sides with two triangles each make 10,100 triangles, on 51 rings of 101
    // points.
    constexpr uint32_t kRows = 50, kSides = 101;
    Mesh mesh;
    std::vector<uint32_t>& triangles = mesh.parts.emplace_back();
    for (uint32_t row = 0; row <= kRows; ++row)
        for (uint32_t side = 0; side < kSides; ++side) {
            const float up = kPi * float(row) / kRows, around = 2 * kPi * float(side) / kSides;
            mesh.positions.push_back({std::sin(up) * std::cos(around), std::cos(up), std::sin(up) * std::sin(around)});
            // The last ring has no band below it; its points are there for the triangles of the
            // band above.
            if (row == kRows)
                continue;
            // The remainder closes the ring: after side 100 comes side 0 again.
            const uint32_t first = row * kSides, next = (side + 1) % kSides;
            triangles.insert(triangles.end(), {first + side, first + next, first + kSides + side});
            triangles.insert(triangles.end(), {first + next, first + kSides + next, first + kSides + side});
        }
    mesh.MarkChanged();
    return mesh;
}

void ThirtyThousandRays(benchmark::State& state) {
    const MeshRays rays(MakeBall());
    size_t hits = 0;
    for (auto _ : state)
        for (int i = 0; i < 30000; ++i) {
            // A grid 173 wide from -1 to almost 1; the 71 rays left over after 173 full rows lie
            // at y = 1. The rays spread slightly, so those near the corners pass the ball of
            // radius 1 and misses are timed too.
            const float x = float(i % 173) / 86.5f - 1, y = float(i / 173) / 86.5f - 1;
            hits += rays.Cast({x, y, 3}, {x * 0.1f, y * 0.1f, -1}).has_value();
        }
    // Averaged over the passes, so the counter shows the hits of one round of 30,000 rays, however
    // many rounds ran.
    state.counters["hits"] = benchmark::Counter(double(hits), benchmark::Counter::kAvgIterations);
}
BENCHMARK(ThirtyThousandRays)->Unit(benchmark::kMillisecond);

void PrepareRays(benchmark::State& state) {
    const Mesh ball = MakeBall();
    for (auto _ : state)
        benchmark::DoNotOptimize(MeshRays(ball));
}
BENCHMARK(PrepareRays)->Unit(benchmark::kMillisecond);

void ReadCharacter(benchmark::State& state) {
    RegisterMaterials();
    // Read once outside the loop, so the disk does not count.
    const auto file = ReadFile(Folders::GetContent() / "characters/woman.glb");
    for (auto _ : state)
        benchmark::DoNotOptimize(ReadModel(*file, "characters/woman"));
}
BENCHMARK(ReadCharacter)->Unit(benchmark::kMillisecond);

// A frame of the couple in the hall, in a window so small that only the main thread's part counts.
void DancingCouple(benchmark::State& state) {
    RegisterEngineTypes();
    Window::Open({.width = 16, .height = 16, .isHidden = true});
    LoadScene("Waltz");
    const auto runFrame = [] {
        RunFrame(1.0 / 60);
        Window::Show();
    };
    // A second of scene time passes before the timing starts.
    for (int i = 0; i < 60; ++i)
        runFrame();
    for (auto _ : state)
        runFrame();
    // Read before the window closes; the values are those left by the last frame, not sums over
    // the run.
    state.counters["calls"] = GraphicsDevice::GetCounters().drawCalls;
    state.counters["triangles"] = GraphicsDevice::GetCounters().vertices / 3;
    state.counters["uploads"] = GraphicsDevice::GetCounters().uploads;
    DestroyEverything();
    Window::Close();
}
BENCHMARK(DancingCouple)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
