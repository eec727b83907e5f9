#include "engine/animation/Animator.h"

#include "engine/animation/AnimationTypes.h"
#include "engine/animation/AnimatorController.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Transform.h"
#include "engine/data/JsonFields.h"
#include "engine/display/SkinnedMeshRenderer.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Animator;
using engine::AnimatorController;
using engine::Asset;
using engine::Colour;
using engine::SceneObject;
using engine::Vector3;
using testing::ElementsAre;

namespace {

std::vector<std::string> g_calls;

// Has one of everything that can be animated or called.
class Puppet : public engine::Component {
public:
    static void Describe(engine::Describer<Puppet>& type) {
        type.Base<Component>()
            .Field<&Puppet::number>("number")
            .Field<&Puppet::count>("count")
            .Field<&Puppet::isOn>("isOn")
            .Field<&Puppet::colour>("colour")
            .Property<&Puppet::GetLevel, &Puppet::SetLevel>("level")
            .Action("Hit", &Puppet::Hit)
            .Action("Say", &Puppet::Say)
            .Action("Hide", &Puppet::Hide)
            .Action("Run", &Puppet::Run)
            .AfterChange<&Puppet::NoteChange>();
    }
    float GetLevel() const { return level; }
    void SetLevel(float value) { level = value; }
    void Hit(int strength) { g_calls.push_back("hit " + std::to_string(strength)); }
    void Say(std::string text) { g_calls.push_back(std::move(text)); }
    void Hide() { GetObject().SetActive(false); }
    engine::Routine Run() {
        co_yield engine::NextFrame();
        g_calls.push_back("ran");
    }
    void NoteChange() { ++changes; }

    float number = 5;
    int count = 0;
    bool isOn = false;
    Colour colour;
    float level = 0;
    int changes = 0;
};

class Chorus : public engine::StateBehaviour {
public:
    static void Describe(engine::Describer<Chorus>& type) { type.Base<StateBehaviour>().Field<&Chorus::text>("text"); }
    void WhenEntered(Animator& animator) override {
        g_calls.push_back(text + " in");
        animator.SetBool("idle", true);
    }
    void WhenLeft(Animator&) override { g_calls.push_back(text + " out"); }
    std::string text = "chorus";
};

class AnimatorTest : public test::Game {
protected:
    AnimatorTest() {
        engine::RegisterAnimationTypes();
        engine::RegisterTypes<Puppet, Chorus, engine::CanvasGroup>();
        g_calls.clear();
    }

    Asset<AnimatorController> Read(std::string_view text, bool good = true) {
        engine::Json json;
        std::string error;
        EXPECT_TRUE(engine::Json::Parse(text, json, error)) << error;
        auto controller = std::make_shared<AnimatorController>();
        engine::JsonReader reader("test.json", engine::JsonReader::Unknown::Reported);
        EXPECT_EQ(controller->Read(reader, json), good);
        return Asset<AnimatorController>(std::move(controller));
    }
    // An object with a puppet that obeys this controller, started but not moved on yet.
    Animator& Make(std::string_view text) {
        object = &SceneObject::Create("Root");
        puppet = &object->AddComponent<Puppet>();
        auto& animator = object->AddComponent<Animator>();
        animator.SetController(Read(text));
        RunFrames(1, 0);
        return animator;
    }
    static std::vector<std::string> Take() { return std::exchange(g_calls, {}); }

    SceneObject* object = nullptr;
    Puppet* puppet = nullptr;
};

TEST_F(AnimatorTest, ClipsSetMembersOfObjectsFoundByPath) {
    SceneObject& root = SceneObject::Create("Root");
    SceneObject& child = SceneObject::Create("Child", &root);
    auto& doll = SceneObject::Create("Doll", &child).AddComponent<Puppet>();
    auto& animator = root.AddComponent<Animator>();
    animator.SetController(Read(R"({"states": {"Go": {"clip": {"tracks": {
        ".": {"position": [[0, [0, 0, 0]], [1, [10, 20, 30]]], "rotation.z": [[0, 0], [1, 90]]},
        "Child": {"scale": [[0, 1], [1, 3]], "active": [[0, true], [0.75, false, "stepped"]]},
        "Child/Doll": {"number": {"keys": [{"time": 0, "value": 0}, {"time": 1, "value": 8}]}, "count": [[0, 0], [1, 10]],
                       "isOn": [[0, false], [0.4, true, "stepped"]], "colour": [[0, "#FF0000"], [1, "#0000FF00"]], "Puppet.level": [[0, 4]]},
        "Missing": {"scale": [[0, 1]]}}}}}})"));
    RunFrames(1, 0);
    RunFrames(5, 0.1);
    EXPECT_EQ(root.GetTransform().GetLocalPosition(), Vector3(5, 10, 15));
    EXPECT_NEAR(root.GetTransform().GetLocalAngles().z, 45, 1e-3f);
    EXPECT_EQ(child.GetTransform().GetLocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(doll.number, 4);
    EXPECT_EQ(doll.count, 5);
    EXPECT_TRUE(doll.isOn);
    EXPECT_EQ(doll.colour, (Colour{0.5f, 0, 0.5f, 0.5f}));
    EXPECT_EQ(doll.level, 4);
    EXPECT_GT(doll.changes, 0);
    EXPECT_TRUE(child.IsActiveSelf());
    RunFrames(10, 0.1);
    EXPECT_FALSE(child.IsActiveSelf());
    EXPECT_EQ(animator.GetCurrentState().normalisedTime, 1);

    // It has nothing left to do, so what others set stays.
    doll.number = 77;
    RunFrames(2);
    EXPECT_EQ(doll.number, 77);
}

TEST_F(AnimatorTest, EventsArriveOnceAPassHoweverLongTheFrames) {
    for (const double frame : {0.003, 1.0 / 60, 0.05, 0.1}) {
        Make(R"({"states": {
            "Loop": {"loops": true, "clip": {"length": 0.04, "events": [{"time": 0, "action": "Hit", "argument": 1},
                                                                        {"time": 0.04, "action": "Hit", "argument": 2}]},
                     "transitions": [{"to": "End", "exitTime": 3}]},
            "End": {"clip": {"events": [{"time": 0.05, "action": "Say", "argument": "end"}, {"time": 0.05, "action": "Run"}]}}}})");
        RunFrames(int(0.4 / frame), frame);
        EXPECT_THAT(Take(), ElementsAre("hit 1", "hit 2", "hit 1", "hit 2", "hit 1", "hit 2", "end", "ran"))
            << "frames of " << frame;
    }
}

TEST_F(AnimatorTest, EventsArriveWhenTheStateEndsEarlyByItselfOrIsSkipped) {
    constexpr std::string_view kStates = R"({"parameters": {"go": "trigger"}, "states": {
        "A": {"clip": {"length": 1, "events": [{"time": 0.9, "action": "Say", "argument": "late"}]},
              "transitions": [{"to": "B", "exitTime": 0.5}, {"to": "B", "when": "go"}]},
        "B": {}}})";
    Make(kStates);
    RunFrames(6, 0.1);
    EXPECT_THAT(Take(), ElementsAre("late"));
    Make(kStates).JumpToEnd();
    RunFrames(1);
    EXPECT_THAT(Take(), ElementsAre("late"));
    Make(kStates).SetTrigger("go");
    RunFrames(20, 0.1);
    EXPECT_THAT(Take(), ElementsAre()) << "what somebody breaks off has no end";
}

TEST_F(AnimatorTest, AnEventMayHideTheObjectAndTheOthersStillCome) {
    Make(
        R"({"states": {"A": {"clip": {"events": [{"time": 0.1, "action": "Hide"}, {"time": 0.1, "action": "Say", "argument": "bye"}]}}}})");
    RunFrames(3, 0.1);
    EXPECT_FALSE(object->IsActiveSelf());
    EXPECT_THAT(Take(), ElementsAre("bye"));
}

TEST_F(AnimatorTest, ConditionsLeadFromStateToState) {
    Animator& animator = Make(R"({"parameters": {"jump": "trigger", "Pressed": false, "stars": 0, "speed": 1.0},
        "states": {
            "Idle": {"transitions": [{"to": "Walk", "when": "speed > 1.5"}, {"to": "Stars", "when": ["stars >= 2", "!Pressed"]}]},
            "Walk": {"loops": true, "clip": {"length": 0.5}, "speedParameter": "speed", "transitions": [{"to": "Idle", "when": "speed <= 1.5"}]},
            "Stars": {"clip": {"length": 0.2}, "transitions": [{"to": "Idle", "when": "stars == 0"}]},
            "Jump": {"clip": {"length": 0.1}, "transitions": [{"to": "Idle"}]},
            "Down": {"transitions": [{"to": "Idle", "when": "!Pressed"}]}},
        "anyState": [{"to": "Jump", "when": "jump"}, {"to": "Down", "when": "Pressed"}]})");
    const auto expect = [&](const char* state) {
        RunFrames(1);
        EXPECT_TRUE(animator.GetCurrentState().Is(state)) << state;
    };
    expect("Idle");
    animator.SetFloat("speed", 2);
    expect("Walk");
    EXPECT_EQ(animator.GetCurrentState().length, 0.25f);
    RunFrames(6, 0.1);
    EXPECT_NEAR(animator.GetCurrentState().normalisedTime, (0.6 + 1.0 / 60) / 0.25, 1e-3);
    animator.SetFloat(engine::HashName("speed"), 1);
    expect("Idle");
    animator.SetBool("Pressed", true);
    animator.SetInteger("stars", 2);
    expect("Down");
    expect("Down");
    animator.SetBool("Pressed", false);
    expect("Stars");
    animator.SetInteger("stars", 0);
    expect("Idle");
    animator.SetTrigger("jump");
    EXPECT_TRUE(animator.GetBool("jump"));
    expect("Jump");
    EXPECT_FALSE(animator.GetBool("jump"));
    RunFrames(3);
    animator.SetTrigger("jump"); // again from the start
    expect("Jump");
    EXPECT_NEAR(animator.GetCurrentState().normalisedTime, 1.0 / 6, 1e-3);
    animator.SetTrigger("jump");
    animator.ResetTrigger("jump");
    RunFrames(5);
    expect("Idle");
}

TEST_F(AnimatorTest, WhatAStateLeavesAloneReturnsToHowItWas) {
    Animator& animator =
        Make(R"({"states": {"Rest": {}, "Up": {"clip": {"tracks": {".": {"number": [[0, 9]], "level": [[0, 2]]}}}},
                                             "Other": {"clip": {"length": 1, "tracks": {".": {"level": [[0, 4]]}}}}}})");
    puppet->number = 6;
    animator.Play("Up");
    RunFrames(1);
    EXPECT_EQ(puppet->number, 9);
    animator.CrossFade("Other", 0.2f);
    RunFrames(1, 0.1);
    EXPECT_TRUE(animator.IsInTransition());
    EXPECT_TRUE(animator.GetCurrentState().Is("Up"));
    EXPECT_TRUE(animator.GetNextState().Is("Other"));
    EXPECT_FLOAT_EQ(puppet->number, 7.5f);
    EXPECT_FLOAT_EQ(puppet->level, 3);
    animator.CrossFade("Rest", 1); // no length: a cut
    RunFrames(1, 0.05);
    EXPECT_FALSE(animator.IsInTransition());
    EXPECT_EQ(puppet->number, 6);
    EXPECT_EQ(puppet->level, 0);
    puppet->number = 1;
    RunFrames(2);
    EXPECT_EQ(puppet->number, 1);
}

TEST_F(AnimatorTest, AnInterruptedBlendGoesOnFromWhereItWas) {
    Animator& animator = Make(R"({"states": {"A": {"clip": {"length": 1, "tracks": {".": {"number": [[0, 0]]}}}},
        "B": {"clip": {"length": 1, "tracks": {".": {"number": [[0, 8]]}}}}, "C": {"clip": {"length": 1, "tracks": {".": {"level": [[0, 1]]}}}}}})");
    animator.CrossFade("B", 0.2f);
    RunFrames(1, 0.1);
    EXPECT_FLOAT_EQ(puppet->number, 4);
    animator.CrossFade("C", 0.2f);
    RunFrames(1, 0.1);
    EXPECT_FLOAT_EQ(puppet->number, 4.5f) << "half of the way to the 5 that it was before";
    RunFrames(1, 0.1);
    EXPECT_FLOAT_EQ(puppet->number, 5);
    EXPECT_TRUE(animator.GetCurrentState().Is("C"));
}

TEST_F(AnimatorTest, LayersCoverThoseBeforeThemByTheirWeight) {
    Animator& animator = Make(R"({"states": {"A": {"clip": {"tracks": {".": {"number": [[0, 2]]}}}}},
        "layers": [{"name": "heels", "weight": 0, "states": {"A": {"clip": {"tracks": {".": {"number": [[0, 4]], "level": [[0, 4]]}}}}}}]})");
    EXPECT_EQ(puppet->number, 2);
    animator.SetLayerWeight(1, 0.75f);
    RunFrames(1);
    EXPECT_EQ(puppet->number, 3.5f);
    EXPECT_EQ(puppet->level, 3);
    animator.SetLayerWeight(1, 0);
    RunFrames(1);
    EXPECT_EQ(puppet->number, 2);
    EXPECT_EQ(puppet->level, 0);
}

TEST_F(AnimatorTest, AdditiveLayersKeepWhatLiesBelow) {
    Animator& animator = Make(R"({"states": {"A": {"clip": {"tracks": {".": {"number": [[0, 2]]}}}}},
        "layers": [{"name": "heels", "additive": true, "weight": 0.5, "states": {"A": {"clip": {"tracks": {".": {"number": [[0, 9]], "level": [[0, 4]]}}}}}}]})");
    EXPECT_EQ(puppet->number, 4) << "2, and half of the way from 5 to 9";
    EXPECT_EQ(puppet->level, 2);

    // A blend that is cut short goes on from what its own layer had reached: the heels are added once.
    animator.CrossFade("A", 1);
    RunFrames(1, 0);
    animator.CrossFade("A", 1);
    RunFrames(1, 0);
    EXPECT_EQ(puppet->number, 4);
}

// The frames of this loop add up to exactly its length, or miss it by a hair.
TEST_F(AnimatorTest, ALoopIsLeftAtTheEndOfAnyPass) {
    for (const int frames : {60, 77, 360, 701}) {
        Animator& animator = Make(R"({"parameters": {"go": false}, "states": {
            "Idle": {"loops": true, "clip": {"length": 6}, "transitions": [{"to": "Next", "when": "go", "exitTime": 1}]}, "Next": {}}})");
        RunFrames(frames + frames / 2, 6.0 / frames);
        animator.SetBool("go", true);
        RunFrames(frames - frames / 2, 6.0 / frames);
        EXPECT_TRUE(animator.GetCurrentState().Is("Next")) << frames;
    }
}

TEST_F(AnimatorTest, FacesFollowTheirModelsMotion) {
    auto motion = std::make_shared<engine::BoneMotion>();
    const float times[] = {0, 1};
    const float smiles[] = {0, 1};
    motion->AddTrack("smile", engine::BoneMotion::Part::BlendShape, times, smiles);
    const Asset<engine::BoneMotion> held(motion, "doll/laugh");
    auto mesh = std::make_shared<engine::Mesh>();
    mesh->blendShapes = {{"blink", {}, {}, {}}, {"smile", {}, {}, {}}};

    Animator& animator = Make(R"({"states": {"Laugh": {"clip": {"bones": "doll/laugh"}}}})");
    auto& face = SceneObject::Create("head", object).AddComponent<engine::SkinnedMeshRenderer>();
    face.SetMesh(Asset<engine::Mesh>(mesh));
    animator.Play("Laugh");
    RunFrames(5, 0.1);
    EXPECT_NEAR(face.GetBlendWeight(1), 0.5f, 1e-3f);
    EXPECT_EQ(face.GetBlendWeight(0), 0);
}

TEST_F(AnimatorTest, StartsAnewWithItsObjectAndPausesWithItsOwnSwitch) {
    Animator& animator = Make(R"({"parameters": {"go": "trigger", "on": false},
        "states": {"A": {"clip": {"length": 1, "tracks": {".": {"number": [[0, 10], [1, 20]]}}}, "transitions": [{"to": "B", "when": "go"}]},
                   "B": {"clip": {"length": 1}}}})");
    RunFrames(5, 0.1);
    animator.SetEnabled(false);
    RunFrames(3, 0.1);
    animator.SetEnabled(true);
    EXPECT_NEAR(animator.GetCurrentState().normalisedTime, 0.5, 1e-6);
    animator.SetBool("on", true);

    object->SetActive(false);
    EXPECT_NEAR(animator.GetCurrentState().normalisedTime, 0.5, 1e-6) << "others may still write down where it was";
    animator.SetTrigger("go");
    object->SetActive(true);
    EXPECT_EQ(animator.GetCurrentState().normalisedTime, 0);
    EXPECT_EQ(puppet->number, 10) << "it may be drawn before the next step";
    EXPECT_FALSE(animator.GetBool("on"));
    RunFrames(1);
    EXPECT_TRUE(animator.GetCurrentState().Is("A"));

    RunFrames(12, 0.1);
    animator.SetEnabled(false);
    object->SetActive(false);
    object->SetActive(true);
    animator.SetEnabled(true);
    EXPECT_EQ(animator.GetCurrentState().normalisedTime, 0) << "also when it was switched off before the object was";
}

TEST_F(AnimatorTest, BehavioursHearOfTheirState) {
    Animator& animator = Make(R"({"parameters": {"idle": false}, "states": {
        "A": {"behaviours": ["Chorus"]}, "B": {"clip": {"length": 1}, "behaviours": [{"type": "Chorus", "text": "b"}]}}})");
    EXPECT_THAT(Take(), ElementsAre("chorus in"));
    EXPECT_TRUE(animator.GetBool("idle"));
    animator.CrossFade("B", 0.15f);
    RunFrames(1, 0.1);
    EXPECT_THAT(Take(), ElementsAre("b in"));
    RunFrames(1, 0.1);
    EXPECT_THAT(Take(), ElementsAre("chorus out"));
}

TEST_F(AnimatorTest, UnknownNamesAreIgnoredAndLoggedOnce) {
    Animator& animator = Make(R"({"states": {"A": {}}})");
    animator.Play("Static_In_0");
    animator.Play("Static_In_0");
    animator.SetTrigger("nothing");
    EXPECT_TRUE(animator.GetCurrentState().Is("A"));
    EXPECT_EQ(TakeLog().size(), 2u);
}

TEST_F(AnimatorTest, WrongFilesAreReportedWithTheirLines) {
    Read(R"({"parameters": {"close": "triger"},
        "states": {"A": {"lops": true,
            "clip": {"tracks": {".": {"alpha": [[0, 1], [1, 2, "outBak"]]}}},
            "transitions": [{"to": "C"},
                {"to": "A", "when": "opne"}],
            "behaviours": ["Nobody"]}}})",
         false);
    EXPECT_THAT(TakeLog(),
                ElementsAre("error: test.json:1: a parameter starts with a number, with true or false, or is a \"trigger\"",
                            "error: test.json:2: AnimatorState has no member \"lops\"",
                            "error: test.json:3: \"outBak\" is no Easing", "error: test.json:4: there is no state \"C\"",
                            "error: test.json:5: there is no parameter \"opne\"",
                            "error: test.json:6: there is no StateBehaviour \"Nobody\""));
}

TEST_F(AnimatorTest, PopupsOpenAndClose) {
    SceneObject& popup = SceneObject::CreateWithRect("Popup");
    auto& group = popup.AddComponent<engine::CanvasGroup>();
    const engine::Transform& panel = SceneObject::CreateWithRect("Panel", &popup).GetTransform();
    auto& animator = popup.AddComponent<Animator>();
    animator.SetController(Asset<AnimatorController>("Popup"));
    EXPECT_EQ(group.GetAlpha(), 0);
    RunSeconds(0.3);
    EXPECT_GT(panel.GetLocalScale().x, 0.99f);
    RunSeconds(0.3);
    EXPECT_TRUE(animator.GetCurrentState().Is("Popup_Start"));
    EXPECT_EQ(animator.GetCurrentState().normalisedTime, 1);
    EXPECT_EQ(group.GetAlpha(), 1);
    EXPECT_EQ(panel.GetLocalScale().x, 1);

    animator.SetTrigger("close");
    int frames = 0;
    while (!(animator.GetCurrentState().Is("Popup_Close") && animator.GetCurrentState().normalisedTime >= 1) && ++frames < 60)
        RunFrames(1);
    EXPECT_EQ(frames, 10);
    EXPECT_EQ(group.GetAlpha(), 0);
}

TEST_F(AnimatorTest, BonesFollowTheirModelsMotion) {
    auto motion = std::make_shared<engine::BoneMotion>();
    const float times[] = {0, 0.5f, 1};
    const float places[] = {0, 1, 0, 1, 1, 0, 2, 1, 0};
    const float half = std::sqrt(0.5f);
    const float turns[] = {0, 0, 0, 1, 0, 0, half, half, 0, 0, -1, 0}; // about z, the last one given by its other name
    motion->AddTrack("hips", engine::BoneMotion::Part::Position, times, places);
    motion->AddTrack("head", engine::BoneMotion::Part::Rotation, times, turns);
    const Asset<engine::BoneMotion> held(motion, "doll/waltz");

    Animator& animator = Make(R"({"states": {"Waltz": {"loops": true, "clip": {"bones": "doll/waltz"}}}})");
    SceneObject& hips = SceneObject::Create("hips", &SceneObject::Create("root", object));
    SceneObject& head = SceneObject::Create("head", &hips);
    animator.Play("Waltz");
    RunFrames(1, 0.1);
    RunFrames(1, 0.1);
    RunFrames(1, 0.05);
    EXPECT_NEAR(hips.GetTransform().GetLocalPosition().x, 0.5f, 1e-4f);
    EXPECT_NEAR(head.GetTransform().GetLocalAngles().z, 45, 0.1f);
    RunFrames(5, 0.1);
    EXPECT_NEAR(head.GetTransform().GetLocalAngles().z, 135, 0.1f);

    animator.SetRootMotion(true);
    RunFrames(10, 0.1); // from 0.75 over the end to 0.75 of the next pass
    EXPECT_NEAR(object->GetTransform().GetLocalPosition().x, 2, 1e-4f);
    EXPECT_NEAR(hips.GetTransform().GetLocalPosition().x, 0, 1e-4f);
    EXPECT_NEAR(hips.GetTransform().GetLocalPosition().y, 1, 1e-4f);
}

} // namespace
