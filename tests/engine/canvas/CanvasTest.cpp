/*
 * Checks how a canvas fits its design to the screen and which graphics it lists for drawing, in
 * which order and with what alpha and clipping. Describe turns that list into short lines, so a
 * test compares the whole result at once. The tests change the hierarchy, the components or the
 * screen and ask again directly, with no frame run in between.
 */
#include "engine/canvas/Canvas.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Mask.h"
#include "engine/canvas/SafeArea.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Screen.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Canvas;
using engine::DrawnGraphic;
using engine::Graphic;
using engine::Rect;
using engine::SceneObject;
using engine::Screen;
using engine::Vector2;
using testing::ElementsAre;

namespace {

class CanvasTest : public test::Game {
protected:
    // The screen is shared by all tests, so its size is put back for those that come after.
    ~CanvasTest() override { Screen::Set({1080, 1920}); }

    SceneObject& AddGraphic(const char* name, SceneObject& parent) {
        SceneObject& object = SceneObject::Create(name, &parent);
        object.AddComponent<Graphic>();
        return object;
    }
    // "name" for each picture, with what is special about it.
    std::vector<std::string> Describe() {
        // Only what differs from a plain picture is added, in a fixed order: role, name, alpha,
        // clip width, mask depth. Alpha is a percentage and both it and the width are cut to whole
        // numbers, so 0.5 reads "alpha 50".
        std::vector<std::string> lines;
        for (const DrawnGraphic& drawn : canvas.GetGraphics()) {
            std::string line = drawn.graphic->GetName();
            if (drawn.role != DrawnGraphic::Role::Picture)
                line = (drawn.role == DrawnGraphic::Role::BeginMask ? "begin " : "end ") + line;
            if (drawn.alpha != 1)
                line += " alpha " + std::to_string(int(drawn.alpha * 100));
            if (drawn.clip)
                line += " clipped to " + std::to_string(int(drawn.clip->GetArea().width));
            if (drawn.maskDepth)
                line += " depth " + std::to_string(drawn.maskDepth);
            lines.push_back(line);
        }
        return lines;
    }

    // Stands before canvas, since members are built in the order of their declaration and canvas
    // is added to root.
    SceneObject& root = SceneObject::CreateWithRect("root");
    Canvas& canvas = root.AddComponent<Canvas>();
};

TEST_F(CanvasTest, TheDesignFitsOnEveryScreenAndWorldSpaceIsPixels) {
    struct Case {
        Vector2 screen, size;
        float scale;
    };
    // The smaller of the two ratios to 1080 x 1920 is the scale. For 540 x 1170 they are 0.5 and
    // 0.61, so the canvas becomes 1080 wide and 1170 / 0.5 = 2340 high. For 1536 x 2048 the height
    // decides, and the canvas grows in width to 1440.
    for (const Case& expected : {Case{{1080, 1920}, {1080, 1920}, 1}, Case{{540, 1170}, {1080, 2340}, 0.5f},
                                 Case{{1536, 2048}, {1440, 1920}, 2048 / 1920.f}}) {
        Screen::Set(expected.screen);
        EXPECT_NEAR(glm::distance(canvas.GetRect().GetSize(), expected.size), 0, 0.01f);
        EXPECT_FLOAT_EQ(canvas.GetScaleFactor(), expected.scale);
        // Corner 0 is the lower left and corner 2 the upper right, both in pixels of the screen.
        const auto corners = canvas.GetRect().GetWorldCorners();
        EXPECT_NEAR(glm::distance(Vector2(corners[0]), Vector2(0, 0)), 0, 0.01f);
        EXPECT_NEAR(glm::distance(Vector2(corners[2]), expected.screen), 0, 0.01f);
    }
}

TEST_F(CanvasTest, TheSafeAreaFollowsTheScreen) {
    SceneObject& safe = SceneObject::Create("safe", &root);
    safe.AddComponent<engine::SafeArea>();
    EXPECT_EQ(safe.FindRect()->GetSize(), Vector2(1080, 1920));
    // The scale is 0.5 here, so the 1100 pixels of the safe area are 2200 units high, while its
    // lower corner stays at pixel 20 in world space.
    Screen::Set({540, 1170}, {0, 20, 540, 1100});
    EXPECT_NEAR(safe.FindRect()->GetHeight(), 2200, 0.01f);
    EXPECT_NEAR(safe.FindRect()->GetWorldCorners()[0].y, 20, 0.01f);
}

TEST_F(CanvasTest, GraphicsAreListedFromBackToFrontWithWhatLiesAbove) {
    AddGraphic("back", root);
    SceneObject& group = AddGraphic("group", root);
    auto& fading = group.AddComponent<engine::CanvasGroup>();
    fading.SetAlpha(0.5f);
    SceneObject& window = AddGraphic("window", group);
    window.AddComponent<engine::Mask>();
    AddGraphic("row", window).FindRect()->SetSize({300, 300});
    SceneObject& part = SceneObject::Create("part", &root);
    auto& nested = part.AddComponent<Canvas>();
    AddGraphic("page", part);
    // Parents come before their children and siblings in their order. The group's alpha and the
    // mask's width reach everything below them, so row is clipped to 100 although it is 300 wide.
    // The nested canvas has no graphic of its own and adds only its page, which lies outside the
    // group.
    EXPECT_THAT(Describe(),
                ElementsAre("back", "group alpha 50", "window alpha 50 clipped to 100", "row alpha 50 clipped to 100", "page"));

    fading.SetAlpha(1);
    // Switching the nested canvas off takes its page out of the list too.
    nested.SetEnabled(false);
    group.SetAsFirstSibling();
    window.FindRect()->SetSize({80, 80});
    EXPECT_THAT(Describe(), ElementsAre("group", "window clipped to 80", "row clipped to 80", "back"));

    // The group leaves the list at once and takes window and row with it.
    engine::Destroy(&group);
    EXPECT_THAT(Describe(), ElementsAre("back"));
}

TEST_F(CanvasTest, RootsAreDrawnInTheirOrderWhileSwitchedOn) {
    auto& above = SceneObject::CreateWithRect("above").AddComponent<Canvas>();
    auto& below = SceneObject::CreateWithRect("below").AddComponent<Canvas>();
    above.SetSortOrder(2);
    below.SetSortOrder(-1);
    // Sorted by order and not by creation: above was made before below. The canvas of the fixture
    // has no order set and comes between -1 and 2.
    EXPECT_THAT(Canvas::GetVisible(), ElementsAre(&below, &canvas, &above));
    canvas.SetEnabled(false);
    EXPECT_THAT(Canvas::GetVisible(), ElementsAre(&below, &above));
}

} // namespace
