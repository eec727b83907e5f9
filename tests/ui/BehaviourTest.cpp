// What scene data gives to single objects.
#include "engine/EngineTypes.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Screen.h"
#include "engine/text/Text.h"
#include "framework/InstantMessageSystem.h"
#include "services/ServiceTypes.h"
#include "support/SceneText.h"
#include "support/TestGame.h"
#include "ui/DevTools.h"
#include "ui/DevWindows.h"
#include "ui/Motions.h"
#include "ui/UiTypes.h"

using engine::FindObjectByName;
using engine::Vector2;

namespace {

// The types are registered in the constructor, so that the scene text of each test can name them.
class Behaviours : public test::Game {
protected:
    Behaviours() {
        engine::RegisterEngineTypes();
        game::RegisterServiceTypes();
        game::RegisterUiTypes();
    }
    // Both helpers expect that the object and its component exist. An object that is switched off
    // is not found by name.
    static engine::RectTransform& Rect(const char* name) { return *FindObjectByName(name)->FindRect(); }
    static std::string GetText(const engine::SceneObject& object) { return object.GetComponent<engine::Text>()->GetText(); }
};

// The screen is 2340 high, and its safe area begins at 60 and is 2180 high, so it ends at 2240.
// The anchors of "Safe" are these two values divided by 2340.
TEST_F(Behaviours, FittersKnowTheirParentAndTheScreen) {
    engine::Screen::Set({1080, 2340}, {0, 60, 1080, 2180});
    test::LoadSceneText(R"([
        {"name": "Device", "DeviceScreenHandler": {}},
        {"name": "Wide", "rect": {"size": [2000, 100]}, "children": [{"name": "Limited", "TransformWidthLimiter": {}}]},
        {"name": "Narrow", "rect": {"size": [1000, 100]}, "children": [{"name": "Part", "TransformWidthLimiter": {}}]},
        {"name": "Tall", "rect": {"size": [50, 400]}, "UIScaler": {"m_scaleMode": "ScaleWidthToHight", "m_scale": 0.5}},
        {"name": "Small", "rect": {"size": [100, 50]}, "children": [{"name": "Grown", "rect": {"size": [50, 50]}, "UIScaleToParent": {"m_max": true}}]},
        {"name": "Safe", "rect": "stretch", "SafeAreaScaler": {"m_objectsToReverse": ["Back"]}, "children": [{"name": "Back", "rect": "stretch"}]}])");
    RunFrames(2);
    // The limiter has its default settings in both cases: under a parent of 1000 the child becomes
    // 750 wide, but under one of 2000 it stops at 1000 instead of growing to 1500.
    EXPECT_FLOAT_EQ(Rect("Limited").GetWidth(), 1000);
    EXPECT_FLOAT_EQ(Rect("Part").GetWidth(), 750);
    // The width follows the height: 400 times 0.5 gives 200.
    EXPECT_EQ(Rect("Tall").GetSize(), Vector2(200, 400));
    // The parent is twice as wide as the child and just as high. With m_max the larger ratio, 2,
    // counts for both directions.
    EXPECT_EQ(Rect("Grown").GetLocalScale().y, 2);
    EXPECT_FLOAT_EQ(Rect("Safe").GetAnchorMin().y, 60.f / 2340);
    EXPECT_FLOAT_EQ(Rect("Safe").GetAnchorMax().y, 2240.f / 2340);
    // A reversed object makes up for the smaller parent: it reaches beyond it on both sides, so
    // its anchors leave the range from 0 to 1.
    EXPECT_LT(Rect("Back").GetAnchorMin().y, 0);
    EXPECT_GT(Rect("Back").GetAnchorMax().y, 1);
}

TEST_F(Behaviours, MotionsCalmDown) {
    test::LoadSceneText(R"([
        {"name": "Counter", "rect": {"scale": 0.5}, "ScalePulser": {}},
        {"name": "Signs", "rect": {}, "Image": {"sprite": "b"}, "SpriteCycler": {"m_sprites": ["a", "b"], "m_inDuration": 0.1, "m_holdDuration": 0.2, "m_outDuration": 0.1}}])");
    TakeLog(); // nobody has these sprites
    auto& pulser = *FindObjectByName("Counter")->GetComponent<game::ScalePulser>();
    pulser.Pulse();
    RunFrames(2, 0.02);
    // After 0.04 seconds the pulse has lifted the scale well above the 0.5 from the scene.
    EXPECT_GT(Rect("Counter").GetLocalScale().x, 0.8f);
    EXPECT_FALSE(pulser.Done());
    RunSeconds(1);
    EXPECT_TRUE(pulser.Done());
    // The pulser returns to exactly the scale that it found, not to 1.
    EXPECT_EQ(Rect("Counter").GetLocalScale().x, 0.5f);
    // Wherever it is in its cycle of 0.1, 0.2 and 0.1 seconds, a cycler that is switched off must
    // not leave its object half shrunk.
    FindObjectByName("Signs")->GetComponent<game::SpriteCycler>()->SetEnabled(false);
    EXPECT_EQ(Rect("Signs").GetLocalScale().x, 1);
}

// Each of the two signs is replaced, and the empty second entry of the list changes nothing.
TEST_F(Behaviours, TextsShowPicturesForSigns) {
    test::LoadSceneText(
        R"--([{"name": "Chat", "rect": {}, "Text": {"text": "Hi :) :)"}, "EmojiReplacer": {"m_emojiList": [{"m_input": ":)", "m_emojiID": 3}, {}]}}])--");
    EXPECT_EQ(GetText(*FindObjectByName("Chat")), "Hi <sprite index=3> <sprite index=3>");
}

TEST_F(Behaviours, ALogoHasTheScreenForItself) {
    test::LoadSceneText(R"([{"name": "Start", "TestLogoSpawner": {"m_firstLogo": "/Logo", "m_ui": "/Menu"}},
        {"name": "Logo", "active": false}, {"name": "Menu"}])");
    engine::SceneObject& start = *FindObjectByName("Start");
    auto& logos = *start.GetComponent<game::TestLogoSpawner>();
    logos.SpawnSecond(); // there is none
    logos.SpawnFirst();
    // The second call finds a logo already there and adds no other, so Start has one child below.
    logos.SpawnFirst();
    RunFrames();
    EXPECT_FALSE(FindObjectByName("Menu"));
    ASSERT_EQ(start.GetChildren().size(), 1u);
    // The spawner notices in the next frame that its logo has gone, and brings the menu back.
    engine::DestroyNow(start.GetChildren().front());
    RunFrames();
    EXPECT_TRUE(FindObjectByName("Menu"));
}

TEST_F(Behaviours, TheLogWindowKeepsTheLatestLines) {
    test::LoadSceneText(
        R"([{"name": "Window", "rect": {}, "DebugOutputWindow": {"m_rootObject": ".", "m_referenceLine": "Line", "m_noofLines": 3, "m_message": "TELL"},
        "children": [{"name": "Line", "Text": {}}]}])");
    for (const char* text : {"1", "2", "3", "4"}) {
        const game::InstantMessageString line(text);
        // True tells that somebody listened to the message, here the window.
        EXPECT_TRUE(game::InstantMessageSystem::SendMessage("TELL", &line));
    }
    std::string lines;
    for (const engine::SceneObject* line : FindObjectByName("Window")->GetChildren())
        lines += GetText(*line);
    // Three lines fit, so the fourth pushes out "1", and the rest stay in order with the oldest
    // first.
    EXPECT_EQ(lines, "234");
    // This text is a command: it hides the root object, here the window itself, instead of
    // becoming a line.
    const game::InstantMessageString hide("DISABLE");
    game::InstantMessageSystem::SendMessage("TELL", &hide);
    EXPECT_FALSE(FindObjectByName("Window"));
}

// Two blockers count 2, and switching off A leaves 1, so the keys stay blocked. The first
// unblocking makes it 0 and the second must not go below that, or the single block at the end
// would have no effect.
TEST_F(Behaviours, DeveloperKeysAreBlockedByCount) {
    test::LoadSceneText(R"([{"name": "A", "DevOptionsInputBlocker": {}}, {"name": "B", "DevOptionsInputBlocker": {}}])");
    auto& blocker = *FindObjectByName("B")->GetComponent<game::DevOptionsInputBlocker>();
    FindObjectByName("A")->SetActive(false);
    EXPECT_TRUE(blocker.IsInputBlocked());
    blocker.UnblockDebugInput();
    blocker.UnblockDebugInput();
    EXPECT_FALSE(blocker.IsInputBlocked());
    blocker.BlockDebugInput();
    EXPECT_TRUE(blocker.IsInputBlocked());
}

} // namespace
