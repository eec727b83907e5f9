/*
 * Checks motions against values worked out by hand, with frames of a fixed length. UIObjectMover
 * is a plain object that the test updates itself, while the background, the particles and the
 * dimmer are components that move as frames run. The expected positions therefore depend on the
 * frame times given to RunFrames and on the settings in the scene text.
 */
#include "engine/EngineTypes.h"
#include "engine/animation/ParticleSystem.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Accelerometer.h"
#include "engine/text/Text.h"
#include "support/SceneText.h"
#include "support/TestGame.h"
#include "ui/DimmerZoomIn.h"
#include "ui/UIObjectMover.h"
#include "ui/UiTypes.h"

using engine::SceneObject;
using engine::Vector3;

namespace {

class UiMotion : public test::Game {
protected:
    UiMotion() {
        engine::RegisterEngineTypes();
        game::RegisterUiTypes();
    }
};

TEST_F(UiMotion, ObjectsMoveAlongTheirCurvesAndMayGoTooFar) {
    SceneObject& object = SceneObject::CreateWithRect("Reward");
    game::UIObjectMover mover{.m_object = &object, .m_end = {100, 50}, .m_text = &object.AddComponent<engine::Text>()};
    mover.m_completionCurve = engine::AnimationCurve::FromTo(0, 0, 1, 2);
    mover.m_scaleCurve = engine::AnimationCurve::FromTo(0, 1, 1, 3);
    mover.m_baseScale = {2, 2, 2};
    // Sets the frame time that the updates below go by: 19 of them make 0.95 of the way.
    RunFrames(1, 0.05);
    for (int i = 1; i < 20; ++i)
        EXPECT_FALSE(mover.Update()) << i;
    // The curve leads to 2, so at 0.95 the object is at 1.9 times the 100 of its end. The text has
    // faded to 1 - 0.95 = 0.05.
    EXPECT_NEAR(object.GetTransform().GetPosition().x, 190, 0.1);
    EXPECT_NEAR(mover.m_text->GetColour().a, 0.05, 0.001);
    EXPECT_TRUE(mover.Update());
    // The end is twice m_end, as the curve goes beyond 1, and the scale is the curve's 3 times the
    // base of 2.
    EXPECT_EQ(object.GetTransform().GetPosition(), Vector3(200, 100, 0));
    EXPECT_EQ(object.GetTransform().GetLocalScale(), Vector3(6, 6, 6));
}

TEST_F(UiMotion, BackgroundsFollowHowThePhoneIsHeldWithoutSwinging) {
    test::LoadSceneText(
        R"([{"name": "Velvet", "transform": {"position": [0, 0, 3]}, "BackgroundController": {"m_smoothTime": 0.2}}])");
    const engine::Transform& velvet = engine::FindObjectByName("Velvet")->GetTransform();
    engine::Accelerometer::Pretend(Vector3(0.5f, -0.8f, -0.3f));
    float before = 0;
    for (int frame = 0; frame < 60; ++frame) {
        RunFrames(1, 0.02);
        // Smoothing may slow down but not overshoot, so the way never goes back.
        EXPECT_GE(velvet.GetLocalPosition().x, before);
        before = velvet.GetLocalPosition().x;
    }
    // Sideways and up follow the phone, but depth does not: it ends at 0, although the object
    // began at 3 and the phone reports -0.3.
    EXPECT_NEAR(glm::distance(velvet.GetLocalPosition(), Vector3(0.5f, -0.8f, 0)), 0, 0.01);
    engine::Accelerometer::Pretend({});
}

TEST_F(UiMotion, ParticlesEndWhereTheyArePulled) {
    // Without m_lerp the speed is a distance per second. With it the rest of the way shrinks
    // exponentially: 200 * (1 - e^(-10 * 0.2)) is about 173, however long the frames are.
    const std::pair<const char*, float> cases[] = {
        {R"("m_speed": 400, "m_lerp": false)", 80}, // after a fifth of a second, on a way of 200
        {R"("m_speed": 10)", 173},
    };
    for (const auto& [settings, way] : cases) {
        test::LoadSceneText(R"([{"name": "Goal", "rect": {"position": [300, 0]}},
            {"name": "Sparks", "rect": {"position": [100, 0]}, "ParticleSystem": {}, "UIParticleAttraction": {"m_target": "/Goal", )" +
                                std::string(settings) + "}}]",
                            settings);
        auto& sparks = *engine::FindObjectByName("Sparks")->GetComponent<engine::ParticleSystem>();
        // Without a speed of their own the particles are moved by the attraction alone.
        sparks.GetSettings().speed = 0;
        sparks.GetSettings().lifetime = 0.1f; // they live on until they are there
        sparks.Emit(3);
        RunFrames(20, 0.01);
        ASSERT_EQ(sparks.GetParticles().size(), 3) << settings;
        EXPECT_NEAR(sparks.GetParticles()[0].position.x, way, 1) << settings;
        // One second in all: the steady ones need half of it for 200, and the others are within a
        // hundredth of the goal.
        RunFrames(80, 0.01);
        EXPECT_TRUE(sparks.GetParticles().empty()) << settings;
        // The next case looks for "Sparks" by name again and must find its own.
        engine::DestroyNow(&sparks.GetObject());
    }
}

TEST_F(UiMotion, AZoomingDimmerClosesInWithinASecond) {
    SceneObject& object = SceneObject::CreateInactive("Hole", nullptr, true);
    object.AddComponent<game::DimmerZoomIn>().ShowDimmer(true);
    EXPECT_TRUE(object.IsActiveSelf());
    EXPECT_EQ(object.GetTransform().GetLocalScale().x, 10);
    RunSeconds(0.5);
    // Halfway between 10 and 1, as the zoom is even over its second.
    EXPECT_NEAR(object.GetTransform().GetLocalScale().x, 5.5, 0.2);
    RunSeconds(0.6);
    EXPECT_EQ(object.GetTransform().GetLocalScale(), Vector3(1, 1, 1));
}

} // namespace
