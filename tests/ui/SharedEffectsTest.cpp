// Effects and small helpers that several things in the UI use at once.
#include "engine/EngineTypes.h"
#include "engine/canvas/Image.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "support/SceneText.h"
#include "support/TestGame.h"
#include "ui/AutoTranslator.h"
#include "ui/I2Tags.h"
#include "ui/PopupButtonSticker.h"
#include "ui/UILinearTrailRenderer.h"
#include "ui/UIParticleSystemPool.h"
#include "ui/UiTypes.h"

using engine::FindObjectByName;
using engine::Vector3;

namespace {

// The constructor runs anew for each test. Engine and UI types are registered there, before a test
// adds a component or loads a scene text that names one.
class SharedEffects : public test::Game {
protected:
    SharedEffects() {
        engine::RegisterEngineTypes();
        game::RegisterUiTypes();
    }
};

// The key must go by the colours and a coarsened age: a copy of the gradient at another address,
// aged 0.501 instead of 0.5, gets the same mesh, while other colours or an age of 1 get another.
TEST_F(SharedEffects, RibbonsOfOneGradientAndAgeAreOne) {
    auto& cache = engine::SceneObject::Create("Cache").AddComponent<game::UITrailCache>();
    const engine::Gradient red({{1, 0, 0, 1}, {1, 0, 0, 0}}), blue({{0, 0, 1, 1}, {0, 0, 1, 0}});
    const auto get = [&](const engine::Gradient& gradient, float age) {
        return &cache.GetMesh(game::UITrailCache::GetKey(gradient, 0, age), gradient);
    };
    const engine::CanvasMesh* const first = get(red, 0.5f);
    // A mesh rebuilt in place would keep its address, so the version is compared as well at the
    // end, after a frame has passed.
    const uint32_t version = first->GetVersion();
    EXPECT_EQ(get(engine::Gradient(red), 0.501f), first);
    EXPECT_NE(get(blue, 0.5f), first);
    EXPECT_NE(get(red, 1), first);
    RunFrames();
    EXPECT_EQ(get(red, 0.5f), first);
    EXPECT_EQ(first->GetVersion(), version) << "built again";
}

// The flyer rises 20 units in each of ten frames of 0.1 s, 200 units in all, and the trail hangs
// two levels below it. The trail's mesh must then reach from the flyer back down to where the
// flight began.
TEST_F(SharedEffects, AStraightTrailReachesBackAlongTheFlight) {
    test::LoadSceneText(R"([{"name": "Cache", "UITrailCache": {}}, {"name": "Flyer", "rect": {}, "children": [
        {"name": "Holder", "rect": {}, "children": [{"name": "Trail", "rect": {"size": [20, 20]}, "UILinearTrailRenderer": {"lifetime": 10}}]}]}])");
    engine::Transform& flyer = FindObjectByName("Flyer")->GetTransform();
    auto& trail = *FindObjectByName("Trail")->GetComponent<game::UILinearTrailRenderer>();
    RunFrames();
    // Without movement there is no direction to draw in, so the mesh must stay empty.
    EXPECT_TRUE(trail.GetMesh().GetVertices().empty());
    const Vector3 start = flyer.GetPosition();
    for (int i = 1; i <= 10; ++i) {
        flyer.SetPosition(start + Vector3(0, 20 * i, 0));
        RunFrames(1, 0.1);
    }
    ASSERT_FALSE(trail.GetMesh().GetVertices().empty());
    // The points are in the trail's own space, which turns and stretches the mesh. Its x axis runs
    // backwards: 100 along it covers the 200 units flown, a scale of 2. Its y axis runs across: 50
    // comes out 10 to the right, half of the rect's width of 20, a scale of 0.2.
    const Vector3 end = trail.GetTransform().TransformPoint({100, 0, 0});
    EXPECT_NEAR(end.x, start.x, 0.1);
    EXPECT_NEAR(end.y, start.y, 0.1);
    EXPECT_NEAR(trail.GetTransform().TransformPoint({0, 50, 0}).x - start.x, 10, 0.1);
}

// Six shows ask the pool for the same sparks. Flyer0 to Flyer4 share one particle system and
// Flyer5 needs a second, hence the two expected below.
TEST_F(SharedEffects, FiveShareTheParticlesOfOne) {
    const auto sparks =
        test::MakeTemplate("PooledSparks", R"({"name": "Sparks", "rect": {}, "ParticleSystem": {}, "ParticleGraphic": {}})");
    std::string flyers;
    for (int i = 0; i < 6; ++i)
        flyers +=
            R"(, {"name": "Flyer)" + std::to_string(i) +
            R"(", "rect": {}, "children": [{"name": "Show", "rect": {}, "UIPoolingParticleSystem": {"m_particleSystem": "sparks"}}]})";
    test::LoadSceneText(R"([{"name": "Pool", "UIParticleSystemPool": {"m_particleSystems": {"sparks": "PooledSparks"}}})" +
                        flyers + "]");
    RunFrames();
    const auto systems = engine::FindComponentsOfType(engine::TypeOf<engine::ParticleSystem>());
    ASSERT_EQ(systems.size(), 2);
    const auto getMesh = [](const char* flyer) -> const engine::CanvasMesh& {
        return FindObjectByName(flyer)->FindChild("Show")->GetComponent<game::UIPoolingParticleSystem>()->GetMesh();
    };
    // The list doesn't tell which system belongs to which flyer, so both emit.
    for (engine::Component* const system : systems)
        static_cast<engine::ParticleSystem*>(system)->Emit(3);
    RunFrames();
    // Three particles with four vertices each make 12. More are allowed, as the systems may emit
    // by themselves too.
    EXPECT_GE(getMesh("Flyer0").GetVertices().size(), 12);
    EXPECT_EQ(getMesh("Flyer4").GetVertices().size(), getMesh("Flyer0").GetVertices().size());

    // To the right what the first one shows going up.
    FindObjectByName("Flyer0")->GetTransform().SetLocalPosition({0, 100, 0});
    FindObjectByName("Flyer1")->GetTransform().SetLocalPosition({50, 0, 0});
    RunFrames(2);
    // Flyer0 went up by 100 and Flyer1 to the right by 50. For up to become right, the borrowed
    // mesh is turned a quarter clockwise, so its right points down, at y = -1. The same turn takes
    // (0, 100) to (100, 0); less the 50 where Flyer1 stands, that leaves 50 for its child.
    const engine::Transform& second = FindObjectByName("Flyer1")->FindChild("Show")->GetTransform();
    EXPECT_NEAR(second.GetLocalPosition().x, 50, 0.1);
    EXPECT_NEAR(second.GetRight().y, -1, 0.01);

    // With Flyer0 goes the system it shared: only the one of Flyer5 remains, and those that
    // borrowed must show an empty mesh instead of reading one that is gone.
    engine::Destroy(FindObjectByName("Flyer0"));
    RunFrames(2);
    EXPECT_EQ(engine::FindComponentsOfType(engine::TypeOf<engine::ParticleSystem>()).size(), 1);
    EXPECT_TRUE(getMesh("Flyer4").GetVertices().empty());
}

// The number is kept with the sticker's Text, so SetupText has to come before Localise can fill
// the tag. It is written without a separator, as 1200. The place {1, 1} is the button's upper
// right corner, half of 200 by 100 from its middle.
TEST_F(SharedEffects, AStickerTellsANumberOnItsButton) {
    test::LoadSceneText(R"([{"name": "Button", "rect": {"size": [200, 100]}},
        {"name": "Sticker", "rect": {}, "Text": {}, "PopupButtonSticker": {"m_text": "."}}])");
    auto& sticker = *FindObjectByName("Sticker")->GetComponent<game::PopupButtonSticker>();
    sticker.SetupText("x <COUNT>", "COUNT", 1200);
    sticker.AttachToObject(*FindObjectByName("Button"), {1, 1});
    EXPECT_EQ(game::I2Tags::Localise(*sticker.GetComponent<engine::Text>(), "x <COUNT>"), "x 1200");
    EXPECT_EQ(sticker.GetTransform().GetPosition() - FindObjectByName("Button")->GetTransform().GetPosition(),
              Vector3(100, 50, 0));
}

class Parrot final : public game::MachineTranslator {
public:
    // The strings come by value because a coroutine keeps its own copies across the yield. The
    // answer is a reference, so the caller's string must live until the routine ends; for "?" it
    // stays untouched, as when no translation is to be had.
    engine::Routine Translate(std::string text, std::string from, std::string to, std::string& answer) override {
        co_yield engine::NextFrame();
        if (text != "?")
            answer = text + " " + from + ">" + to;
    }
};

TEST_F(SharedEffects, ALabelIsTranslatedOnceTheAnswerIsThere) {
    Parrot parrot;
    game::MachineTranslator::Set(&parrot);
    for (const auto& [written, shown] : {std::pair("Hello", "Hello auto>en"), std::pair("?", "?")}) {
        test::LoadSceneText(R"([{"name": "Label", "rect": {}, "Text": {}, "AutoTranslator": {"m_text": "."}}])", written);
        engine::SceneObject& label = *FindObjectByName("Label");
        label.GetComponent<engine::Text>()->SetText(written);
        auto& translator = *label.GetComponent<game::AutoTranslator>();
        translator.StartRoutine(translator.AutoTranslate());
        // The routine is still waiting for its answer here, so the label must show the written
        // text meanwhile.
        EXPECT_EQ(label.GetComponent<engine::Text>()->GetText(), written);
        RunFrames(3);
        EXPECT_EQ(label.GetComponent<engine::Text>()->GetText(), shown);
        // The old label has to be gone before the next round, or looking for "Label" could find it
        // instead of the new one.
        engine::DestroyNow(&label);
    }
    // The translator is held by pointer and the parrot lives on this test's stack, so it is taken
    // out before it goes.
    game::MachineTranslator::Set(nullptr);
}

} // namespace
