// What objects, routines, scenes and copies cost. Budgets on a desk: 0.5 ms a frame for 10,000 components with an update and nothing
// for those without, 100 ns a step of a routine, 20 ms for a scene of 1,000 objects.
#include "engine/EngineTypes.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/core/Transform.h"
#include "engine/data/SceneReader.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

// Times frames with many components, steps of routines, loading a scene from JSON, and copying a
// template. Frames runs the same loop over Counter, which has an EachFrame, and Idle, which has
// none, so the difference is what the updates cost. SceneLoads and Parsing take the same text from
// MakeScreen, which separates building the objects from reading the JSON. All benchmarks share one
// process, so those that make objects first destroy what is there.
class Idle : public Component {
public:
    static void Describe(Describer<Idle>& type) { type.Base<Component>(); }
};

class Counter : public Component {
public:
    static void Describe(Describer<Counter>& type) { type.Base<Component>(); }
    void EachFrame() override { ++m_count; }
    Routine Run() {
        // Never ends by itself, so all the routines started are still there in every timed frame,
        // each taking one step.
        for (;;) {
            ++m_count;
            co_yield NextFrame();
        }
    }

private:
    int64_t m_count = 0;
};

template <class T>
void Frames(benchmark::State& state) {
    DestroyEverything();
    for (int i = 0; i < 10000; ++i)
        SceneObject::Create("object").AddComponent<T>();
    // Keeps the first frame after the objects are made out of the timing.
    RunFrame(0.01);
    for (auto _ : state)
        RunFrame(0.001); // seldom a fixed step
    DestroyEverything();
}
BENCHMARK(Frames<Counter>)->Name("frame of 10,000 components with an update")->Unit(benchmark::kMicrosecond);
BENCHMARK(Frames<Idle>)->Name("frame of 10,000 components without one")->Unit(benchmark::kMicrosecond);

void RoutineSteps(benchmark::State& state) {
    DestroyEverything();
    auto& host = SceneObject::Create("host").AddComponent<Counter>();
    for (int i = 0; i < 1000; ++i)
        host.StartRoutine(host.Run());
    for (auto _ : state)
        RunFrame(0.001);
    // Steps a second, inverted to seconds a step: if a frame of 1,000 steps takes 50 microseconds,
    // this shows 50 ns.
    state.counters["step"] =
        benchmark::Counter(1000 * double(state.iterations()), benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    DestroyEverything();
}
BENCHMARK(RoutineSteps)->Name("frame of 1,000 routines");

// A screen as authors write it: panels of five rows with a picture, a text and a button.
std::string MakeScreen(int objects) {
    std::string text = R"([{"name": "Canvas", "rect": {"size": [1080, 1920]}, "Canvas": {}, "children": [)";
    // A panel has 21 objects: itself and five rows of four. So 1000 gives 50 panels and, with the
    // canvas, 1,051 objects, and 20 gives 22. The count must be at least 20, because the last
    // comma is replaced below.
    for (int i = 0; i < objects / 20; ++i) {
        text +=
            R"({"name": "Panel", "rect": {"anchor": "top", "position": [0, -40], "size": [900, 300]}, "Image": {"sprite": "panel"}, "children": [)";
        for (int row = 0; row < 5; ++row)
            text += R"({"name": "Row", "rect": {"anchor": "stretch-top", "height": 60}, "children": [
                {"name": "Picture", "rect": {"size": [50, 50]}, "Image": {"colour": "#FF8040"}},
                {"name": "Label", "Text": {"text": "<PLAY>", "size": 40}},
                {"name": "Buy", "Image": {}, "Button": {"onClick": {"target": "../Label", "action": "SetText", "argument": "sold"}}}]},)";
        // Each row ends in a comma; the last one becomes the bracket that closes the list.
        text.back() = ']';
        text += "},";
    }
    text.back() = ']';
    return text + "}]";
}

void SceneLoads(benchmark::State& state) {
    DestroyEverything();
    RegisterEngineTypes();
    const std::string text = MakeScreen(1000);
    for (auto _ : state) {
        Json json;
        std::string error;
        Json::Parse(text, json, error);
        Scene& scene = Scene::Create("Bench");
        SceneReader("bench", scene).ReadObjects(json);
        scene.Activate();
        // Removing the scene is not part of loading it, so the clock stands still meanwhile.
        state.PauseTiming();
        DestroyEverything();
        state.ResumeTiming();
    }
}
BENCHMARK(SceneLoads)->Name("load of a scene of 1,000 objects")->Unit(benchmark::kMillisecond);

void Parsing(benchmark::State& state) {
    const std::string text = MakeScreen(1000);
    for (auto _ : state) {
        Json json;
        std::string error;
        benchmark::DoNotOptimize(Json::Parse(text, json, error));
    }
    // Lets the library report bytes a second beside the time.
    state.SetBytesProcessed(int64_t(text.size()) * state.iterations());
}
BENCHMARK(Parsing)->Name("its text alone")->Unit(benchmark::kMillisecond);

void Copies(benchmark::State& state) {
    DestroyEverything();
    RegisterEngineTypes();
    const std::string screen = MakeScreen(20);
    // Cuts off the outer brackets, which leaves the canvas object alone instead of a list holding
    // it.
    Template panel("Panel", "bench", screen.substr(1, screen.size() - 2));
    for (auto _ : state) {
        SceneObject& copy = panel.Instantiate();
        // Removing the copy and the frame after it stay untimed, and copies do not pile up from
        // pass to pass.
        state.PauseTiming();
        DestroyNow(&copy);
        RunFrame(0.001);
        state.ResumeTiming();
    }
    DestroyEverything();
}
BENCHMARK(Copies)->Name("copy of a template of 22 objects")->Unit(benchmark::kMicrosecond);

} // namespace

BENCHMARK_MAIN();
