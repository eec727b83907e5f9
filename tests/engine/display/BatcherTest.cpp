/*
 * Draws small canvas meshes through a Batcher and compares pixels of the result with colours
 * worked out by hand. A test calls Begin, adds items in order from back to front, then calls
 * Finish, which draws, shows the window and takes the picture. Draw calls, uploads and painted
 * layers are read from the GraphicsDevice counters afterwards. The BatchItem objects live outside
 * the frame loops, because the batcher keeps in them what it can use again in the next frame.
 */
#include "engine/display/Batcher.h"

#include "engine/display/Texture.h"
#include "engine/display/Window.h"
#include "support/TestGame.h"

#include <GLES3/gl3.h>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>

namespace {

using engine::BatchItem;
using engine::CanvasMesh;
using engine::Colour;
using engine::GraphicsDevice;
using engine::Material;
using engine::Matrix4;
using engine::PackColour;
using engine::Rect;

constexpr int kSize = 64;

// Six digits and the final zero need 7 of the 8 characters. Alpha is left out, so expected values
// are colours as they look on the white ground.
std::string ToHex(const engine::Picture& picture, int x, int y) {
    char text[8];
    const uint8_t* pixel = picture.At(x, y);
    snprintf(text, sizeof text, "%02X%02X%02X", pixel[0], pixel[1], pixel[2]);
    return text;
}

// Draws into a hidden window of 64 x 64 pixels on white.
class BatcherTest : public test::Game {
protected:
    BatcherTest() { EXPECT_TRUE(engine::Window::Open({.width = kSize, .height = kSize, .isHidden = true})); }
    ~BatcherTest() override { engine::Window::Close(); }

    void Begin(bool isFlat = false) {
        constexpr Colour kWhite;
        GraphicsDevice::Clear(&kWhite, true);
        // One unit is one pixel and y = 0 is the row that picture.At calls 0, so a box at {32, 0,
        // 32, 32} is found at pixel (48, 16).
        batcher.Begin(glm::ortho(0.f, float(kSize), 0.f, float(kSize)), {0, 0, kSize, kSize}, isFlat);
    }
    engine::Picture Finish() {
        batcher.Draw();
        engine::Window::Show();
        return engine::Window::TakePicture();
    }
    static CanvasMesh MakeBox(const Rect& place, const Colour& colour, const engine::Texture* texture = nullptr) {
        CanvasMesh mesh;
        mesh.Begin(texture);
        mesh.AddQuad(place, {0, 0, 1, 1}, PackColour(colour));
        return mesh;
    }

    engine::Batcher batcher;
};

TEST_F(BatcherTest, DrawsManyTexturesInOneCallAndNothingNewAtRest) {
    engine::Texture blue(2, 2);
    for (int i = 0; i < 4; ++i)
        blue.SetPixel(i % 2, i / 2, {0, 0, 1, 1});
    engine::Texture half(1, 1, engine::Texture::Format::Alpha8);
    // The half is kept as 128 of 255, so black through it leaves 255 - 128 = 127 of the white
    // ground, which is 7F.
    half.SetPixel(0, 0, {1, 1, 1, 0.5f});
    const CanvasMesh boxes[] = {MakeBox({0, 0, 32, 32}, {1, 0, 0, 1}), MakeBox({32, 0, 32, 32}, {1, 1, 1, 1}, &blue),
                                MakeBox({0, 32, 32, 32}, {0, 0, 0, 1}, &half)};
    BatchItem items[3];
    for (int frame = 0; frame < 3; ++frame) {
        Begin();
        for (int i = 0; i < 3; ++i)
            batcher.Add(items[i], boxes[i], Matrix4(1), {1, 1, 1, 1}, nullptr);
        const engine::Picture picture = Finish();
        EXPECT_EQ(ToHex(picture, 16, 16), "FF0000");
        EXPECT_EQ(ToHex(picture, 48, 16), "0000FF");
        EXPECT_EQ(ToHex(picture, 16, 48), "7F7F7F");
        EXPECT_EQ(ToHex(picture, 48, 48), "FFFFFF");
        EXPECT_EQ(GraphicsDevice::GetCounters().drawCalls, 1);
        // Later frames bring the same items with equal meshes, places and tints, so nothing may be
        // sent to the card again.
        EXPECT_EQ(GraphicsDevice::GetCounters().uploads, frame == 0 ? 5 : 0);
    }
    // What moved, was tinted or took another's place is drawn anew.
    Begin();
    // The order is swapped and items[2] is missing. The red box goes from y = 0 to y = 32, which
    // leaves white at (16, 16), and its half tint over white gives FF7F7F.
    batcher.Add(items[1], boxes[1], Matrix4(1), {1, 1, 1, 1}, nullptr);
    batcher.Add(items[0], boxes[0], glm::translate(Matrix4(1), {0, 32, 0}), {1, 1, 1, 0.5f}, nullptr);
    const engine::Picture picture = Finish();
    EXPECT_EQ(ToHex(picture, 16, 16), "FFFFFF");
    EXPECT_EQ(ToHex(picture, 48, 16), "0000FF");
    EXPECT_EQ(ToHex(picture, 16, 48), "FF7F7F");
}

TEST_F(BatcherTest, AMeshThatGrowsKeepsItsTexture) {
    engine::Texture blue(1, 1);
    blue.SetPixel(0, 0, {0, 0, 1, 1});
    const CanvasMesh red = MakeBox({60, 60, 4, 4}, {1, 0, 0, 1});
    CanvasMesh mesh = MakeBox({0, 0, 8, 8}, {1, 1, 1, 1}, &blue);
    BatchItem items[2];
    for (int frame = 0; frame < 2; ++frame) {
        Begin();
        // The untextured box comes first, so the growing mesh does not stand at the start of the
        // batch.
        batcher.Add(items[0], red, Matrix4(1), {1, 1, 1, 1}, nullptr);
        batcher.Add(items[1], mesh, Matrix4(1), {1, 1, 1, 1}, nullptr);
        const engine::Picture picture = Finish();
        EXPECT_EQ(ToHex(picture, 4, 4) + ToHex(picture, 44, 4), frame ? "0000FF0000FF" : "0000FFFFFFFF");
        // The change comes after the picture, so frame 0 shows one quad and white at x = 44, while
        // frame 1 shows both quads in the blue of the texture.
        mesh.Clear();
        mesh.Begin(&blue);
        mesh.AddQuad({0, 0, 8, 8}, {0, 0, 1, 1}, PackColour({1, 1, 1, 1}));
        mesh.AddQuad({40, 0, 8, 8}, {0, 0, 1, 1}, PackColour({1, 1, 1, 1}));
    }
}

TEST_F(BatcherTest, WhatSolidPartsHideIsNotPainted) {
    const Rect everywhere{0, 0, kSize, kSize};
    CanvasMesh panel = MakeBox(everywhere, {1, 0, 0, 1});
    // Solid is a promise that nothing behind this area can be seen. Only a mesh that is opaque
    // there may make it.
    panel.SetSolid(everywhere);
    const CanvasMesh meshes[] = {MakeBox(everywhere, {0, 0, 1, 1}), panel, MakeBox({0, 0, 32, kSize}, {1, 1, 1, 0.5f})};
    BatchItem items[3];
    const auto draw = [&] {
        Begin(true);
        for (int i = 0; i < 3; ++i)
            batcher.Add(items[i], meshes[i], Matrix4(1), {1, 1, 1, 1}, nullptr);
        return Finish();
    };
    const engine::Picture picture = draw();
    // On the left half-white lies over red, which gives FF8080; on the right the panel is bare.
    // Blue shows nowhere.
    EXPECT_EQ(ToHex(picture, 16, 16) + ToHex(picture, 48, 16), "FF8080FF0000");
    GraphicsDevice::CountLayers();
    draw();
    // The panel paints each pixel once and the veil half of them, 1 + 0.5 = 1.5. The hidden blue
    // box would make it 2.5.
    EXPECT_NEAR(GraphicsDevice::GetCounters().layers, 1.5f, 0.05f);
}

TEST_F(BatcherTest, TheWorldNeverHidesTheUi) {
    const CanvasMesh veil = MakeBox({0, 0, kSize, kSize}, {1, 0, 0, 0.5f}); // nothing here is solid
    BatchItem item;
    Begin(true);
    // With depth 0 everywhere, anything tested against what the world left behind would fail, so
    // the veil shows only if the batcher does not depend on that depth.
    glClearDepthf(0); // as near as can be
    GraphicsDevice::Clear(nullptr, true);
    // The clear depth is state of the GL context, so it must go back to 1 or later clears would
    // hide everything.
    glClearDepthf(1);
    batcher.Add(item, veil, Matrix4(1), {1, 1, 1, 1}, nullptr);
    EXPECT_EQ(ToHex(Finish(), 16, 16), "FF7F7F");
}

TEST_F(BatcherTest, ClipsMasksAndStencils) {
    const CanvasMesh all = MakeBox({0, 0, 64, 64}, {1, 0, 0, 1});
    const CanvasMesh left = MakeBox({0, 0, 32, 64}, {1, 1, 1, 1});
    const CanvasMesh lower = MakeBox({0, 0, 64, 32}, {1, 1, 1, 1});
    const CanvasMesh dot = MakeBox({60, 60, 4, 4}, {0, 0, 1, 1});
    BatchItem items[5];

    Begin(); // a mask within a mask
    // Only the lower left quarter lies in both masks, so (8, 8) is red and the two neighbours stay
    // white. The dot comes after both EndMask calls and shows at (62, 62), outside either mask.
    batcher.BeginMask(items[0], left, Matrix4(1));
    batcher.BeginMask(items[1], lower, Matrix4(1));
    batcher.Add(items[2], all, Matrix4(1), {1, 1, 1, 1}, nullptr);
    batcher.EndMask();
    batcher.EndMask();
    batcher.Add(items[3], dot, Matrix4(1), {1, 1, 1, 1}, nullptr);
    engine::Picture picture = Finish();
    EXPECT_EQ(ToHex(picture, 8, 8) + ToHex(picture, 48, 8) + ToHex(picture, 8, 48) + ToHex(picture, 62, 62),
              "FF0000FFFFFFFFFFFF0000FF");

    Begin(); // clips cost no draw call
    // The second clip is an area cut with a rounded box. Radii of 6 and 4 are half of its 12 x 8,
    // so it becomes an ellipse around (42, 44). Pixel (47, 47) is in the area but outside the
    // ellipse, and (38, 44) is the reverse.
    const engine::Batcher::Clip clips[] = {{{8, 8, 8, 8}, {}}, {{40, 40, 8, 8}, {36, 40, 12, 8}, {6, 4}}};
    for (int i = 0; i < 2; ++i) {
        batcher.SetClip(&clips[i]);
        batcher.Add(items[i], all, Matrix4(1), {1, 1, 1, 1}, nullptr);
    }
    picture = Finish();
    EXPECT_EQ(ToHex(picture, 12, 12) + ToHex(picture, 44, 44) + ToHex(picture, 30, 30), "FF0000FF0000FFFFFF");
    EXPECT_EQ(ToHex(picture, 8, 8) + ToHex(picture, 47, 47) + ToHex(picture, 38, 44), "FF0000FFFFFFFFFFFF")
        << "corners of the first area, of the ellipse, and where only the ellipse is";
    EXPECT_EQ(GraphicsDevice::GetCounters().drawCalls, 1);

    Begin(); // a shape is not seen, stencilled pictures show only there
    Material shape, inside;
    shape.stencil = Material::Stencil::Shape;
    inside.stencil = Material::Stencil::Inside;
    batcher.Add(items[0], left, Matrix4(1), {1, 1, 1, 1}, &shape);
    // This box covers the whole window, yet it may only appear in the left half that the shape has
    // marked.
    batcher.Add(items[1], all, Matrix4(1), {1, 1, 1, 1}, &inside);
    picture = Finish();
    EXPECT_EQ(ToHex(picture, 8, 8) + ToHex(picture, 48, 8), "FF0000FFFFFF");

    Begin(true); // a floor is seen, and counts where something solid hides it from the beginning
    Material floor;
    floor.stencil = Material::Stencil::Floor;
    CanvasMesh cloth = MakeBox({0, 0, 64, 64}, {0, 0, 1, 1});
    cloth.SetSolid({0, 0, 64, 64});
    batcher.Add(items[0], left, Matrix4(1), {1, 1, 1, 1}, &floor);
    // The cloth covers the floor completely. Skipping the hidden floor would also lose its stencil
    // mark, and the red box that follows would have nowhere to appear.
    batcher.Add(items[2], cloth, Matrix4(1), {1, 1, 1, 1}, nullptr);
    batcher.Add(items[1], all, Matrix4(1), {1, 1, 1, 1}, &inside);
    picture = Finish();
    EXPECT_EQ(ToHex(picture, 8, 8) + ToHex(picture, 48, 8), "FF00000000FF");
}

TEST_F(BatcherTest, DrawsTextWithItsOutline) {
    engine::Texture field(kSize, 1, engine::Texture::Format::Alpha8); // from outside to inside, left to right
    // Column x holds x / 63, so with the box at full size each pixel reads its own column.
    for (int x = 0; x < kSize; ++x)
        field.SetPixel(x, 0, {1, 1, 1, float(x) / (kSize - 1)});
    CanvasMesh mesh = MakeBox({0, 0, 64, 64}, {1, 0, 0, 1}, &field);
    for (engine::CanvasVertex& vertex : mesh.EditVertices()) {
        vertex.outlineColour = PackColour({0, 0, 1, 1});
        // The fill begins at 0.75 and the outline at 0.5. Column 16 has 0.25 and stays white, 40
        // has 0.63 and is blue, 56 has 0.89 and is red.
        vertex.edge = {0.75f, 0.5f};
    }
    BatchItem item;
    Begin();
    batcher.Add(item, mesh, Matrix4(1), {1, 1, 1, 1}, nullptr);
    const engine::Picture picture = Finish();
    EXPECT_EQ(ToHex(picture, 16, 32) + ToHex(picture, 40, 32) + ToHex(picture, 56, 32), "FFFFFF0000FFFF0000");
}

} // namespace
