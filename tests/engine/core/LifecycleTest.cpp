/*
 * Pins down the order in which components get their calls over creation, frames, deactivation and
 * destruction, and what searches, transforms and scene changes do at the edges. Witnesses write
 * each call with their object's name to a shared list, which a test takes and empties after each
 * step, so every comparison covers only what happened since the last one.
 */
#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Component;
using engine::Describer;
using engine::Ref;
using engine::SceneObject;
using testing::ElementsAre;

namespace {

std::vector<std::string> g_calls;

class Witness : public Component {
public:
    static void Describe(Describer<Witness>& type) { type.Base<Component>(); }
    void WhenCreated() override { Note("created"); }
    void WhenEnabled() override { Note("enabled"); }
    void WhenStarted() override {
        Note("started");
        // Only "a" runs a routine, which leaves "b" to show the plain order of calls.
        if (GetName() == "a")
            StartRoutine(Run());
    }
    void EachFrame() override { Note("frame"); }
    void EachLateFrame() override { Note("late"); }
    void WhenDisabled() override { Note("disabled"); }
    void WhenDestroyed() override { Note("destroyed"); }
    void Note(const char* what) { g_calls.push_back(GetName() + " " + what); }

    engine::Routine Run() {
        // The loop below never ends, so this destructor runs only when the coroutine itself is
        // destroyed. "routine left" shows that stopping it cleans up its locals.
        struct Guard {
            ~Guard() { g_calls.push_back("routine left"); }
        } guard;
        for (int step = 1;; ++step) {
            g_calls.push_back("routine " + std::to_string(step));
            co_yield engine::NextFrame();
        }
    }
};

class LastOne : public Component {
public:
    // It is added to "a" before the Witness, yet has to start after the one on "b".
    static void Describe(Describer<LastOne>& type) { type.Base<Component>().StartsLast(); }
    void WhenStarted() override { g_calls.push_back("last started"); }
};

class Thrower : public Component {
public:
    static void Describe(Describer<Thrower>& type) { type.Base<Component>(); }
    void EachFrame() override { throw std::runtime_error("broken"); }
};

class Lifecycle : public test::Game {
protected:
    Lifecycle() { g_calls.clear(); }
    static std::vector<std::string> Take() { return std::exchange(g_calls, {}); }
};

TEST_F(Lifecycle, CallsComeInOrderOverFramesDeactivationAndDestruction) {
    // Starting inactive holds back all calls until the whole tree is built.
    SceneObject& root = SceneObject::CreateInactive("root", nullptr, false);
    SceneObject& a = SceneObject::Create("a", &root);
    a.AddComponent<LastOne>();
    a.AddComponent<Witness>();
    SceneObject& b = SceneObject::Create("b", &root);
    b.AddComponent<Witness>();
    EXPECT_THAT(Take(), ElementsAre());
    root.SetActive(true);
    // All are created before the first is enabled, so WhenEnabled can count on its neighbours
    // having been created.
    EXPECT_THAT(Take(), ElementsAre("a created", "b created", "a enabled", "b enabled"));

    RunFrames(1);
    // A routine runs to its first wait inside StartRoutine, so "routine 1" comes before "b
    // started".
    EXPECT_THAT(Take(),
                ElementsAre("a started", "routine 1", "b started", "last started", "a frame", "b frame", "a late", "b late"));
    RunFrames(1);
    // Later steps of a routine come between the frame calls and the late ones.
    EXPECT_THAT(Take(), ElementsAre("a frame", "b frame", "routine 2", "a late", "b late"));

    a.SetActive(false);
    // The routine is gone before WhenDisabled is called, and both happen inside SetActive.
    EXPECT_THAT(Take(), ElementsAre("routine left", "a disabled"));
    RunFrames(1);
    EXPECT_THAT(Take(), ElementsAre("b frame", "b late"));

    const Ref<SceneObject> reference = &root;
    engine::Destroy(&root);
    // References turn empty at once, while the calls wait for the next frame.
    EXPECT_FALSE(reference);
    EXPECT_THAT(Take(), ElementsAre());
    RunFrames(1);
    // "a" was disabled earlier and is not told again. "b" gets no more frame calls, only its end.
    EXPECT_THAT(Take(), ElementsAre("a destroyed", "b disabled", "b destroyed"));
}

TEST_F(Lifecycle, AnExceptionEndsOneCallAndTheFrameGoesOn) {
    SceneObject::Create("broken").AddComponent<Thrower>();
    SceneObject::Create("b").AddComponent<Witness>();
    RunFrames(1);
    EXPECT_THAT(Take(), ElementsAre("b created", "b enabled", "b started", "b frame", "b late"));
    // The entry gives the object's path, the component's type and the message.
    EXPECT_THAT(TakeLog(), ElementsAre("exception: /broken (Thrower): broken"));
}

TEST_F(Lifecycle, SearchesFindActiveObjectsAndDerivedTypes) {
    SceneObject& object = SceneObject::Create("Needle");
    object.SetTag("Sharp");
    auto& witness = object.AddComponent<Witness>();
    EXPECT_EQ(engine::FindObjectByName("Needle"), &object);
    EXPECT_EQ(engine::FindObjectByTag("Sharp"), &object);
    EXPECT_EQ(engine::FindComponentOfType<Witness>(), &witness);
    EXPECT_EQ(engine::FindComponentOfType<LastOne>(), nullptr);
    object.SetActive(false);
    EXPECT_EQ(engine::FindObjectByName("Needle"), nullptr);
    EXPECT_EQ(engine::FindComponentOfType<Witness>(), nullptr);
    // With true, inactive objects are searched too.
    EXPECT_EQ(engine::FindComponentOfType<Witness>(true), &witness);
    engine::Destroy(&witness);
    // A destroyed component can no longer be found, even though no frame has run since.
    EXPECT_EQ(engine::FindComponentOfType<Witness>(true), nullptr);
}

// Turning a world position into a local one divides by the parent's scale. At a scale of 0 the
// result must be 0, not infinity or NaN, which would stay in the transform after the popup grows
// again.
TEST_F(Lifecycle, PlacesBelowSomethingShrunkToNothingStayNumbers) {
    SceneObject& popup = SceneObject::Create("popup");
    popup.GetTransform().SetLocalPosition({1, 2, 3});
    popup.GetTransform().SetLocalAngles({0, 0, 90});
    SceneObject& star = SceneObject::Create("star");
    star.GetTransform().SetPosition({1, 5, 3});
    popup.GetTransform().SetLocalScale({0, 0, 0});
    star.SetParent(&popup);
    EXPECT_EQ(star.GetTransform().GetLocalPosition(), engine::Vector3(0, 0, 0));
    popup.GetTransform().SetLocalScale({2, 2, 2});
    EXPECT_EQ(star.GetTransform().GetPosition(), engine::Vector3(1, 2, 3));
    star.GetTransform().SetPosition({1, 6, 3});
    // The star is 4 above the popup in the world. Undoing the turn of 90 degrees lays that along
    // x, and the scale of 2 halves it to 2.
    EXPECT_NEAR(star.GetTransform().GetLocalPosition().x, 2, 1e-5);
}

TEST_F(Lifecycle, ObjectsKeptAcrossScenesOutliveTheirScene) {
    SceneObject& kept = SceneObject::Create("kept");
    SceneObject::Create("other");
    const Ref<SceneObject> other = engine::FindObjectByName("other");
    // Only "other" belongs to the scene when it is unloaded; its reference turns empty, while
    // "kept" can still be found.
    engine::KeepAcrossScenes(kept);
    engine::Scene::GetActive().Unload();
    EXPECT_FALSE(other);
    EXPECT_EQ(engine::FindObjectByName("kept"), &kept);
}

} // namespace
