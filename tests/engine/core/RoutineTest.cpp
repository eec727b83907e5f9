/*
 * Checks how coroutines run on a component: when they start, how nested ones and waits take up
 * frames, and how they end by finishing, by throwing or when their object is hidden. The
 * coroutines write their steps to a shared list, which the fixture clears for each test.
 */
#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Routine;
using engine::Wait;
using testing::ElementsAre;

namespace {

std::vector<std::string> g_steps;

class Host : public engine::Component {
public:
    static void Describe(engine::Describer<Host>& type) { type.Base<Component>(); }
};

Routine Inner() {
    g_steps.push_back("inner");
    co_yield engine::NextFrame();
    g_steps.push_back("inner end");
}
Routine Outer() {
    g_steps.push_back("outer");
    // Yields a whole routine: Outer goes on only when Inner has ended.
    co_yield Inner();
    g_steps.push_back("outer goes on");
    co_yield engine::Seconds(0.5);
    g_steps.push_back("outer end");
}
Routine Throws() {
    co_yield engine::NextFrame();
    throw std::runtime_error("broken");
}
Routine HidesItsObject(engine::SceneObject* object) {
    co_yield engine::NextFrame();
    // Hides the object whose component runs this very coroutine. It must not be destroyed while it
    // is running, only at its next wait.
    object->SetActive(false);
    g_steps.push_back("still here");
    co_yield engine::NextFrame();
    g_steps.push_back("never");
}

class Routines : public test::Game {
protected:
    Routines() { g_steps.clear(); }
    Host& host = engine::SceneObject::Create("host").AddComponent<Host>();
};

TEST_F(Routines, NestedOnesCostNoFrame) {
    const engine::RoutineHandle handle = host.StartRoutine(Outer());
    EXPECT_THAT(g_steps, ElementsAre("outer", "inner"));
    RunFrames(1, 0.1);
    // The frame that ends Inner also takes Outer on to its next wait.
    EXPECT_THAT(g_steps, ElementsAre("outer", "inner", "inner end", "outer goes on"));
    // After 0.4 of the 0.5 seconds it must still wait. Two more frames reach 0.6, which leaves
    // room for rounding in the sum.
    RunFrames(4, 0.1);
    EXPECT_TRUE(handle.IsRunning());
    RunFrames(2, 0.1);
    EXPECT_EQ(g_steps.back(), "outer end");
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(Routines, WaitsAreValuesForWhoStepsByHand) {
    const Routine routine = Outer();
    // Stepped by hand, a routine only hands out its waits. Inner is never run here; it is just the
    // value of the first wait.
    EXPECT_TRUE(routine.Advance());
    EXPECT_EQ(routine.GetCurrent().kind, Wait::Kind::Routine);
    EXPECT_TRUE(routine.Advance());
    EXPECT_EQ(routine.GetCurrent().kind, Wait::Kind::Seconds);
    EXPECT_FALSE(routine.Advance());
    // Advancing a finished routine is allowed and gives false again.
    EXPECT_FALSE(routine.Advance());
    const Routine broken = Throws();
    // The first step reaches the wait, the second throws to the caller, and the routine then
    // counts as ended.
    broken.Advance();
    EXPECT_THROW(broken.Advance(), std::runtime_error);
    EXPECT_TRUE(broken.HasEnded());
}

TEST_F(Routines, AThrowingOneIsLoggedAndEnds) {
    const engine::RoutineHandle handle = host.StartRoutine(Throws());
    RunFrames(1);
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_THAT(TakeLog(), ElementsAre("exception: /host (Host): routine: broken"));
}

TEST_F(Routines, OneThatHidesItsObjectRunsToItsNextWait) {
    host.StartRoutine(HidesItsObject(&host.GetObject()));
    RunFrames(3);
    EXPECT_THAT(g_steps, ElementsAre("still here"));
    // The host is inactive by now, so the routine is refused, with one entry in the log.
    EXPECT_FALSE(host.StartRoutine(Inner()).IsRunning());
    EXPECT_EQ(TakeLog().size(), 1u);
}

} // namespace
