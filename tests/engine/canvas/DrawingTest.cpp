/*
 * Draws small canvas scenes in a hidden window and checks both the colours and the amount of area
 * painted. A test builds its scene from code or JSON text, then calls Draw, which runs one frame
 * and boils the picture down to three letters. To measure area, CountLayers comes before Draw and
 * the counter is read after it. Window and screen are static state, so the fixture opens and
 * resets them around each test.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasTypes.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Mask.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Screen.h"
#include "engine/display/SpriteLibrary.h"
#include "engine/display/Window.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

#include <SDL.h>

using engine::Canvas;
using engine::Colour;
using engine::SceneObject;

namespace {

class CanvasDrawing : public test::Game {
protected:
    static constexpr int kSize = 64;
    CanvasDrawing() {
        EXPECT_TRUE(engine::Window::Open({.width = kSize, .height = kSize, .isHidden = true}));
        engine::RegisterCanvasTypes();
    }
    ~CanvasDrawing() override {
        engine::Window::Close();
        // Screen outlives the test, and other tests count in this size: a tap at 540 960 means the
        // middle.
        engine::Screen::Set({1080, 1920});
    }

    // The letter of the colour at each of three places along the middle: left, middle, right.
    std::string Draw() {
        RunFrames(1);
        const engine::Picture picture = engine::Window::TakePicture();
        std::string row;
        for (const int x : {kSize / 8, kSize / 2, kSize * 7 / 8}) {
            const uint8_t* pixel = picture.At(x, kSize / 2);
            // Red is asked first, so white also gives 'r'. Full blue under a half transparent
            // green falls to about 127 and gives '.'.
            row += pixel[0] > 200 ? 'r' : pixel[2] > 200 ? 'b' : '.';
        }
        engine::Window::Show();
        return row;
    }

    // A canvas in the world, with a camera that looks at it.
    static SceneObject& MakeSign(float size) {
        // At distance 10, a view of 90 degrees spans 2 * 10 * tan(45) = 20 units, so a sign of
        // size 20 just fills the square window.
        SceneObject::Create("eye").AddComponent<engine::Camera>().SetFieldOfView(90);
        SceneObject& sign = SceneObject::CreateWithRect("sign");
        sign.AddComponent<Canvas>().SetSpace(Canvas::Space::World);
        sign.FindRect()->SetSize({size, size});
        sign.GetTransform().SetPosition({0, 0, 10});
        sign.GetTransform().SetLocalAngles({0, 180, 0});
        return sign;
    }
    static void AddRedPicture(SceneObject& parent) {
        SceneObject& picture = SceneObject::Create("picture", &parent);
        picture.FindRect()->SetSize({100, 100});
        picture.AddComponent<engine::Image>().SetColour({1, 0, 0, 1});
    }
};

TEST_F(CanvasDrawing, ACanvasInTheWorldIsSeenThroughTheCameraAndKeepsItsMasks) {
    SceneObject& sign = MakeSign(20);
    SceneObject& window = SceneObject::Create("window", &sign);
    window.AddComponent<engine::Mask>();
    // 15 of 20 units are 48 of 64 pixels: columns 8 and 32 lie inside, 56 outside.
    window.FindRect()->SetInsetAndSize(engine::Edge::Left, 0, 15);
    AddRedPicture(window);
    EXPECT_EQ(Draw(), "rr.");
    sign.SetLayer(3);
    engine::Camera::GetMain()->layers = 1;
    EXPECT_EQ(Draw(), "...");
}

TEST_F(CanvasDrawing, TheWorldIsNotDrawnBehindAPage) {
    SceneObject& sign = MakeSign(100);
    AddRedPicture(sign);
    test::LoadSceneText(R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [
        {"rect": {"anchor": [[0, 0], [1, 0.75]]}, "Image": {"colour": "#0000FF"}}]})");
    EXPECT_EQ(Draw(), "bbb");
    engine::GraphicsDevice::CountLayers();
    Draw();
    // The page covers 0.75 of the picture and the sign the whole view. The sum is 0.75 + 0.25 = 1
    // if the world is left out under the page, and 1.75 if not.
    EXPECT_NEAR(engine::GraphicsDevice::GetCounters().layers, 1, 0.05);
}

TEST_F(CanvasDrawing, MasksOfAllKindsStandSideBySide) {
    // The round mask is centred 900 above the middle with a half height of 960, so it reaches 60
    // units past it.
    test::LoadSceneText(R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [
        {"rect": {"anchor": "stretch-left", "width": 480}, "Mask": {}, "children": [{"rect": {"size": [4000, 4000]}, "Image": {"colour": "#FF0000"}}]},
        {"rect": {"anchor": "stretch-right", "width": 480}, "Image": {}, "Mask": {"shape": "Picture", "showsPicture": false},
         "children": [{"rect": {"size": [4000, 4000]}, "Image": {"colour": "#0000FF"}}]},
        {"rect": {"position": [0, 900], "size": [1080, 1920]}, "Mask": {"shape": "Round"}, "children": [
            {"rect": "stretch", "Mask": {}, "children": [{"rect": {"size": [4000, 4000]}, "Image": {"colour": "#0000FF"}}]}]}]})");
    EXPECT_EQ(Draw(), "rbb") << "the round one touches the middle with its lower end";
}

TEST_F(CanvasDrawing, CountsTheLayersOfOneFrame) {
    test::LoadSceneText(R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [
        {"rect": "stretch", "Image": {"colour": "#0000FF"}}, {"rect": "stretch", "Image": {"colour": "#00FF0080"}},
        {"rect": {"anchor": [[0, 0], [0.5, 1]]}, "Image": {"colour": "#FF0000"}}]})");
    engine::GraphicsDevice::CountLayers();
    Draw();
    // Blue adds 1, the half transparent green 1, and red on half the width 0.5.
    EXPECT_NEAR(engine::GraphicsDevice::GetCounters().layers, 2.5, 0.05);
    EXPECT_EQ(Draw()[0], 'r') << "the next one is a picture again";
    // Counting lasts one frame and must be asked for again.
    EXPECT_EQ(engine::GraphicsDevice::GetCounters().layers, 0);
}

TEST_F(CanvasDrawing, WhatAPanelHidesCostsNothing) {
    engine::RegisterSprites();
    const auto& pictures = test::LoadSceneText(R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [
        {"rect": {"anchor": "stretch", "margins": 100}, "Image": {"colour": "#0000FF"}},
        {"rect": "stretch", "CanvasGroup": {}, "Image": {"sprite": "panel"}},
        {"rect": {"anchor": "stretch-right", "width": 480}, "Image": {"colour": "#0000FF"}}]})")
                               .GetRoots()[0]
                               ->GetChildren();
    const auto countLayers = [&] {
        engine::GraphicsDevice::CountLayers();
        Draw();
        return engine::GraphicsDevice::GetCounters().layers;
    };
    Draw(); // reads the panel's picture
    // The panel adds 1 and the right bar 480 / 1920 = 0.25. The first picture lies wholly behind
    // the panel and adds nothing.
    EXPECT_NEAR(countLayers(), 1.25, 0.05);
    pictures[1]->GetComponent<engine::CanvasGroup>()->SetAlpha(0.5f);
    // The picture behind counts again: (1720 / 1920) squared is about 0.80, and 1.25 + 0.80 =
    // 2.05.
    EXPECT_NEAR(countLayers(), 2.05, 0.1) << "now it is seen through";
    pictures[1]->GetComponent<engine::CanvasGroup>()->SetAlpha(1);
    pictures[0]->FindRect()->SetSize({4000, 4000});
    EXPECT_NEAR(countLayers(), 1.29, 0.03) << "now its rim is seen";
}

TEST_F(CanvasDrawing, GoesOnWhenTheDeviceHasForgottenEverything) {
    test::LoadSceneText(
        R"({"name": "Screen", "rect": "stretch", "Canvas": {}, "children": [{"rect": "stretch", "Image": {"sprite": "no_such"}}]})");
    TakeLog();
    EXPECT_EQ(Draw(), "..r");
    SDL_Event reset{.type = SDL_RENDER_DEVICE_RESET};
    // SDL sends this event when textures must be made anew. ReadEvents has to take it from the
    // queue before the next Draw.
    SDL_PushEvent(&reset);
    engine::Window::ReadEvents();
    EXPECT_EQ(Draw(), "..r");
}

} // namespace
