/*
 * Tests components that keep stage objects moving: animators that survive being switched off, and
 * cloth that hangs, follows and swings. Each test loads a small scene from JSON text, runs
 * simulated time and then reads states or transforms. The cloth is judged by ranges, since its
 * points settle by springs and damping, while the animators have to come back almost exactly.
 */
#include "engine/EngineTypes.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/core/Hash.h"
#include "engine/core/Transform.h"
#include "engine/data/JsonFields.h"
#include "fashion/FashionTypes.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

namespace {

using engine::Animator;

class StageObjectsTest : public test::Game {
protected:
    StageObjectsTest() {
        engine::RegisterEngineTypes();
        game::RegisterFashionTypes();
    }
    // Dereferences the result at once, so the object must exist and be switched on.
    static engine::SceneObject& Find(std::string_view name) { return *engine::FindObjectByName(name); }
};

TEST_F(StageObjectsTest, AnimatorsGoOnWhereTheyWereAfterTheirObjectWasOff) {
    // The two keeping objects list their components in opposite order, because the result may not
    // depend on which comes first.
    test::LoadSceneText(R"([
        {"name": "Forgetful", "transform": {}, "Animator": {}},
        {"name": "Keeping", "transform": {}, "Animator": {}, "RehydrateAnimator": {}},
        {"name": "KeepingFirst", "transform": {}, "RehydrateAnimator": {}, "Animator": {}}])");
    engine::Json json;
    std::string error;
    ASSERT_TRUE(
        engine::Json::Parse(R"({"parameters": {"go": "trigger", "left": "trigger", "mood": 0, "tempo": 1.5, "isReady": false},
        "states": {"Wait": {"transitions": [{"to": "Dance", "when": "go"}]}, "Dance": {"clip": {"length": 4, "tracks": {}}}}})",
                            json, error))
        << error;
    const auto controller = std::make_shared<engine::AnimatorController>();
    engine::JsonReader reader("test.json", engine::JsonReader::Unknown::Reported);
    ASSERT_TRUE(controller->Read(reader, json));
    const char* const names[] = {"Forgetful", "Keeping", "KeepingFirst"};
    // The values set here differ from the defaults in the controller, so a parameter that was
    // reset would show below.
    for (const char* name : names) {
        auto& animator = *Find(name).GetComponent<Animator>();
        animator.SetController(engine::Asset<engine::AnimatorController>(controller));
        animator.SetTrigger("go");
        animator.SetInteger("mood", 3);
        animator.SetFloat("tempo", 2.5f);
        animator.SetBool("isReady", true);
    }
    // One second of a clip of 4 brings the dance to about 0.25, enough for a restart from 0 to be
    // noticed.
    RunSeconds(1);
    for (const char* name : names) {
        // Held across the time it is off, when it could not be found by name.
        engine::SceneObject& object = Find(name);
        auto& animator = *object.GetComponent<Animator>();
        const float before = animator.GetCurrentState().normalisedTime;
        EXPECT_GT(before, 0.2f) << name;
        object.SetActive(false);
        RunFrames(3);
        object.SetActive(true);
        // Compared as a string_view; two plain char pointers would be compared by address. No
        // frame runs between switching on and these checks, so the time has not moved on either.
        const bool isKept = name != std::string_view("Forgetful");
        EXPECT_EQ((animator.GetCurrentState().shortNameHash == engine::HashName("Dance")), isKept) << name;
        if (!isKept)
            continue;
        EXPECT_NEAR(animator.GetCurrentState().normalisedTime, before, 1e-4f) << name;
    }
    auto& animator = *Find("Keeping").GetComponent<Animator>();
    EXPECT_EQ(animator.GetInteger("mood"), 3);
    EXPECT_EQ(animator.GetFloat("tempo"), 2.5f);
    EXPECT_TRUE(animator.GetBool("isReady"));
    // Never set, so restoring the parameters must not fire it.
    EXPECT_FALSE(animator.GetBool("left"));
}

TEST_F(StageObjectsTest, ASkirtHangsFromItsWaistAndFollowsIt) {
    test::LoadSceneText(R"([
        {"name": "Marker", "transform": {}},
        {"name": "Waist", "transform": {"position": [0, 1, 0]}, "DressCloth": {"m_pointMarker": "/Marker", "m_axisCount": 6, "m_spanCount": 3,
         "m_radius": 0.1, "m_radiusIncr": 0.05, "m_spanHeight": 0.2, "m_gravity": [0, -9.8, 0], "m_springStrength": 1500, "m_hSpringStrength": 400, "m_damping": 4}}])");
    // Moves the waist from x = 0 to 1 in small steps, one a frame, so that the cloth is dragged
    // along rather than torn away.
    for (int step = 0; step <= 60; ++step) {
        Find("Waist").GetTransform().SetPosition({float(step) / 60, 1, 0});
        RunFrames();
    }
    RunSeconds(5);
    int hanging = 0;
    for (engine::Component* const each : engine::FindComponentsOfType(engine::TypeOf<engine::Transform>())) {
        const engine::Vector3 place = static_cast<engine::Transform*>(each)->GetPosition();
        if (!each->GetObject().GetName().starts_with("Marker") || place == engine::Vector3(0, 0, 0))
            continue; // the waist, and the marker that was copied
        ++hanging;
        // The waist ends at x = 1, y = 1. The points must be gathered around it and lie between
        // 0.1 and 1.1 in height.
        EXPECT_NEAR(place.x, 1, 0.3);
        EXPECT_NEAR(place.y, 0.6, 0.5);
    }
    // 6 axes with 3 points each.
    EXPECT_EQ(hanging, 18);
}

TEST_F(StageObjectsTest, ASkirtOpensWhenItsWearerTurnsAndFallsBack) {
    test::LoadSceneText(R"([{"name": "Dancer", "transform": {"position": [3, 0, 0]}, "children": [
        {"name": "hips", "transform": {"position": [0, 1, 0]}, "children": [{"name": "front"}]},
        {"name": "Cloth", "children": [{"name": "Point"}],
         "ClothSwing": {"m_body": "hips", "m_onlyTurns": true, "m_spokes": 4, "m_joints": ["", "front"]},
         "DressCloth": {"m_pointMarker": "Point", "m_axisCount": 4, "m_spanCount": 2, "m_radius": 0.15, "m_spanHeight": 0.4,
          "m_gravity": [0, -40, 0], "m_springStrength": 8000, "m_damping": 2.5}}]}])");
    // How far the cloth's lower end stands out in front of her.
    const auto getOpening = [] {
        // Takes the point one unit below the front joint into the space of the hips, so her own
        // place and turning cancel out. 0 means that the joint hangs straight down; 0.1 is a tilt
        // of about six degrees.
        return Find("hips").GetTransform().InverseTransformPoint(Find("front").GetTransform().TransformPoint({0, -1, 0})).z;
    };
    RunSeconds(2);
    EXPECT_NEAR(getOpening(), 0, 0.02);
    // 5 degrees a frame, a little more than one full turn in all.
    for (int frame = 0; frame < 90; ++frame) {
        Find("Dancer").GetTransform().SetLocalAngles({0, float(frame) * 5, 0});
        RunFrames();
    }
    EXPECT_GT(getOpening(), 0.1);
    RunSeconds(3);
    EXPECT_NEAR(getOpening(), 0, 0.02);
    Find("Dancer").GetTransform().SetLocalPosition({-5, 0, 0}); // somebody puts her elsewhere: that is no wind
    // Looks after two frames only: a swing set off by the jump would have died down after a few
    // seconds and gone unnoticed.
    RunFrames(2);
    EXPECT_NEAR(getOpening(), 0, 0.02);
}

} // namespace
