// What the UI costs a frame: at rest, while parts of it come and go, and while fingers move.
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasTypes.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Input.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/core/Frame.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

// 50 rows of 20 pictures.
SceneObject& MakeScreen() {
    DestroyEverything();
    RegisterCanvasTypes();
    SceneObject& root = SceneObject::CreateWithRect("root");
    root.AddComponent<Canvas>();
    SceneObject& column = SceneObject::Create("column", &root);
    column.AddComponent<VerticalGroup>();
    for (int i = 0; i < 50; ++i) {
        SceneObject& row = SceneObject::Create("row", &column);
        row.AddComponent<HorizontalGroup>();
        for (int j = 0; j < 20; ++j)
            SceneObject::Create("picture", &row).AddComponent<Image>();
    }
    // Settles the layout before any timing, so the first timed pass starts from the same state as
    // later ones.
    UpdateLayout();
    return root;
}

void LayoutAtRest(benchmark::State& state) {
    MakeScreen();
    for (auto _ : state)
        UpdateLayout();
}
BENCHMARK(LayoutAtRest);

void LayoutAfterAChangeElsewhere(benchmark::State& state) {
    // Hangs beside the column, directly under the root, and so outside the layout groups.
    SceneObject& other = SceneObject::Create("other", &MakeScreen());
    for (auto _ : state) {
        // Flips on each pass, so no pass finds the object as the one before left it.
        other.SetActive(!other.IsActiveSelf());
        UpdateLayout();
    }
}
BENCHMARK(LayoutAfterAChangeElsewhere);

void LayoutAfterAChangeInARow(benchmark::State& state) {
    // Root, then column, first row, first picture: the object that changes is itself arranged by a
    // group, and that group by another.
    SceneObject& picture = MakeScreen().GetChild(0).GetChild(0).GetChild(0);
    for (auto _ : state) {
        picture.SetActive(!picture.IsActiveSelf());
        UpdateLayout();
    }
}
BENCHMARK(LayoutAfterAChangeInARow);

void ListAtRest(benchmark::State& state) {
    auto* canvas = MakeScreen().GetComponent<Canvas>();
    // The size is handed to the benchmark library so that the compiler cannot drop the call as
    // unused.
    for (auto _ : state)
        benchmark::DoNotOptimize(canvas->GetGraphics().size());
}
BENCHMARK(ListAtRest);

void ListAfterAChange(benchmark::State& state) {
    auto* canvas = MakeScreen().GetComponent<Canvas>();
    for (auto _ : state) {
        // Without this call the loop would be the same as that of ListAtRest.
        Canvas::MarkChanged();
        benchmark::DoNotOptimize(canvas->GetGraphics().size());
    }
}
BENCHMARK(ListAfterAChange);

void FindUnderAFinger(benchmark::State& state) {
    // The layout has run by the time this returns, so the search meets pictures already in place.
    MakeScreen();
    for (auto _ : state)
        benchmark::DoNotOptimize(Input::FindUnder({540, 960}).size());
}
BENCHMARK(FindUnderAFinger);

} // namespace

BENCHMARK_MAIN();
