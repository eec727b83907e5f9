/*
 * Checks what happens when objects die at awkward moments: while their coroutine runs on another
 * object, inside their own creation call, or while something is still being added to them. Actors
 * write each call they get to a shared list, and hooks let a test step in during creation and
 * destruction. The tests then compare that list.
 */
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Component;
using engine::Describer;
using engine::Routine;
using engine::SceneObject;
using testing::ElementsAre;

namespace {

std::vector<std::string> g_calls;

// Does something when it is created or destroyed, and tells what it was told.
class Actor : public Component {
public:
    static void Describe(Describer<Actor>& type) { type.Base<Component>(); }
    void WhenCreated() override {
        g_calls.push_back(name + " created");
        if (whenCreated)
            whenCreated(*this);
    }
    void EachFrame() override { g_calls.push_back(name + " frame"); }
    void WhenDestroyed() override {
        g_calls.push_back(name + " destroyed");
        if (whenDestroyed)
            whenDestroyed(*this);
    }
    Routine Work() {
        co_yield engine::NextFrame();
        g_calls.push_back(name + " works");
        co_yield engine::NextFrame();
        g_calls.push_back(name + " is done");
    }

    std::string name = "actor";
    // Plain function pointers, so a hook can capture nothing and works through the actor it is
    // given.
    void (*whenCreated)(Actor&) = nullptr;
    void (*whenDestroyed)(Actor&) = nullptr;
};

class Destruction : public test::Game {
protected:
    Destruction() { g_calls.clear(); }
    static std::vector<std::string> Take() { return std::exchange(g_calls, {}); }
    static Actor& Add(SceneObject& object, std::string name) {
        // Name and hooks are set only after the component is added. A test that needs them in
        // WhenCreated must therefore add it to an inactive object.
        Actor& actor = object.AddComponent<Actor>();
        actor.name = std::move(name);
        return actor;
    }
};

TEST_F(Destruction, AFunctionThatRunsElsewhereKeepsItsObjectsMemory) {
    SceneObject& parent = SceneObject::Create("parent");
    Actor& popup = Add(SceneObject::Create("popup", &parent), "popup");
    Actor& host = Add(SceneObject::Create("host"), "host");
    // The coroutine belongs to popup's code but is run by host, so it outlives popup's place in
    // the scene. It still reads popup's name a frame after "popup destroyed", so that memory must
    // be kept until the coroutine is done.
    host.StartRoutine(popup.Work());
    Take();
    engine::Destroy(&parent);
    RunFrames(3);
    EXPECT_THAT(Take(), ElementsAre("host frame", "popup works", "popup destroyed", "host frame", "popup is done", "host frame"));
}

TEST_F(Destruction, AComponentThatDestroysItselfAtOnceLeavesTheOthersTheirCalls) {
    SceneObject& object = SceneObject::CreateInactive("object", nullptr, false);
    // The list of components shrinks while it is being gone through, and "b" must not be skipped.
    Add(object, "a").whenCreated = [](Actor& self) { engine::DestroyNow(&self); };
    Add(object, "b");
    object.SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("a created", "a destroyed", "b created"));
}

TEST_F(Destruction, WhatJoinsADyingObjectDiesWithIt) {
    SceneObject& object = SceneObject::Create("object");
    // Adds a child and a component in the middle of the object's own destruction; both must be
    // destroyed too.
    Add(object, "old").whenDestroyed = [](Actor& self) {
        Add(SceneObject::Create("late", &self.GetObject()), "child");
        Add(self.GetObject(), "component");
    };
    engine::DestroyNow(&object);
    // Even after DestroyNow has returned, the reference can be used, and what is added here must
    // still get its destroyed call.
    Add(object, "even later");
    RunFrames(2);
    // Calls for creation and frames may be in the list as well, so only the ones that matter are
    // asked for.
    EXPECT_THAT(Take(), testing::IsSupersetOf({"child destroyed", "component destroyed", "even later destroyed"}));
    EXPECT_EQ(engine::FindComponentOfType<Actor>(true), nullptr);
}

} // namespace
