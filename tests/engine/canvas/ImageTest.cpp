/*
 * Checks the mesh that an image builds, without drawing it: where its quads lie, which part of the
 * texture they show, how much area they fill and what they hide. Tests change the image, its rect
 * or its sprite, then read GetMesh, often through DescribeRow or GetArea. Sprites made in a test
 * are held through a shared pointer, so a later write to one reaches the image too.
 */
#include "engine/canvas/Image.h"

#include "engine/core/RectTransform.h"
#include "engine/data/JsonFields.h"
#include "engine/display/SpriteLibrary.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Asset;
using engine::CanvasMesh;
using engine::Image;
using engine::Rect;
using engine::SceneObject;
using engine::Sprite;
using engine::Vector2;

namespace {

class ImageTest : public test::Game {
protected:
    // With the pivot in the corner, vertex positions run from 0 to the size, which the expected
    // numbers rely on.
    ImageTest() { object.FindRect()->SetPivot({0, 0}); }

    // Each quad as "left-right uvLeft-uvRight", in hundredths of the texture, for those of the lowest row.
    std::string DescribeRow() {
        const CanvasMesh& mesh = image.GetMesh();
        std::string text;
        // Four vertices make a quad, with i and i + 2 at opposite corners. The first quad has to
        // be in the lowest row, as the others are compared with its y.
        for (size_t i = 0; i < mesh.GetVertices().size(); i += 4) {
            const auto& low = mesh.GetVertices()[i];
            const auto& high = mesh.GetVertices()[i + 2];
            if (low.position.y == mesh.GetVertices()[0].position.y)
                text += Number(low.position.x) + "-" + Number(high.position.x) + " " + Number(low.uv.x * 100) + "-" +
                        Number(high.uv.x * 100) + ", ";
        }
        return text;
    }
    static std::string Number(float value) { return std::to_string(int(std::lround(value))); }
    // Of what is seen wholly: soft edges lie outside.
    float GetArea() {
        const CanvasMesh& mesh = image.GetMesh();
        float area = 0;
        for (size_t i = 0; i < mesh.GetIndices().size(); i += 3) {
            // The top byte is the alpha. One vertex at zero marks the triangle as part of a soft
            // edge.
            const auto isFaded = [&](uint32_t index) { return mesh.GetVertices()[index].colour >> 24 == 0; };
            if (std::any_of(&mesh.GetIndices()[i], &mesh.GetIndices()[i] + 3, isFaded))
                continue;
            const auto at = [&](size_t corner) { return Vector2(mesh.GetVertices()[mesh.GetIndices()[i + corner]].position); };
            const Vector2 a = at(1) - at(0);
            const Vector2 b = at(2) - at(0);
            area += std::abs(a.x * b.y - a.y * b.x) / 2;
        }
        return area;
    }

    SceneObject& object = SceneObject::CreateWithRect("image");
    // Must be declared after object, since members are initialised in the order of their
    // declaration.
    Image& image = object.AddComponent<Image>();
};

TEST_F(ImageTest, WhatIsHollowHasNoMiddleUnlessItIsStretchedAsAWhole) {
    engine::RegisterSprites();
    image.SetSprite(Asset<Sprite>("shadow")); // its slices are 80 wide
    object.FindRect()->SetSize({1000, 1000});
    // The hole is 1000 - 2 * 80 = 840 wide.
    EXPECT_NEAR(GetArea(), 1000 * 1000 - 840 * 840, 1000 * 40) << "the atlas leaves out no more than a rim";
    image.SetMode(Image::Mode::Simple);
    EXPECT_GT(GetArea(), 900 * 900);
}

TEST_F(ImageTest, TiltedEdgesAreSoft) {
    const size_t sharp = image.GetMesh().GetVertices().size();
    // Turned by 90 or 180 degrees the edges stay upright and need no softening. At 4 degrees the
    // soft rim triples the vertices.
    for (const float angle : {90.f, 180.f, 4.f}) {
        object.GetTransform().SetLocalAngles({0, 0, angle});
        image.MarkChanged();
        EXPECT_EQ(image.GetMesh().GetVertices().size(), angle == 4 ? 3 * sharp : sharp) << angle;
    }
}

TEST_F(ImageTest, SlicesKeepTheirSizeAndTilesAreRepeated) {
    const auto sprite = std::make_shared<Sprite>();
    sprite->size = {100, 50};
    sprite->slices = {20, 0, 20, 0};
    image.SetSprite(Asset<Sprite>(sprite));
    struct Case {
        Image::Mode mode;
        float width;
        const char* quads;
    };
    // At width 20 the two slices of 20 do not fit and shrink to 10 each, with no middle. At 170
    // the middle has 130 units for tiles of 60, so two are laid and stretched to 65. At 1e6 that
    // would be over 16000 tiles, and one stretched quad stands in for them.
    for (const Case& expected : {
             Case{Image::Mode::Simple, 300, "0-300 0-100, "},
             Case{Image::Mode::Sliced, 300, "0-20 0-20, 20-280 20-80, 280-300 80-100, "},
             Case{Image::Mode::Sliced, 20, "0-10 0-20, 10-20 80-100, "},
             Case{Image::Mode::Tiled, 170, "0-20 0-20, 20-85 20-80, 85-150 20-80, 150-170 80-100, "},
             Case{Image::Mode::Tiled, 1e6, "0-20 0-20, 20-999980 20-80, 999980-1000000 80-100, "}, // as a broken file may say
         }) {
        object.FindRect()->SetSize({expected.width, 50});
        image.SetMode(expected.mode);
        EXPECT_EQ(DescribeRow(), expected.quads);
    }

    // The atlas left out a transparent rim.
    sprite->trim = {10, 0, 80, 50};
    object.FindRect()->SetSize({200, 50});
    image.SetMode(Image::Mode::Simple);
    EXPECT_EQ(DescribeRow(), "20-180 0-100, ");
    image.SetFillAmount(0.5f);
    image.SetFill(Image::Fill::Horizontal, Image::Origin::Right);
    // Half of the whole 200 starts at 100; the trimmed rim counts as part of the width. The
    // texture then begins at (100 - 20) / 160 = 50 percent.
    EXPECT_EQ(DescribeRow(), "100-180 50-100, ");
}

TEST_F(ImageTest, KnowsWhatItHidesAndLeavesOutEmptyCorners) {
    const auto sprite = std::make_shared<Sprite>();
    sprite->size = {100, 100};
    sprite->slices = {20, 0, 20, 0};
    object.FindRect()->SetSize({300, 100});
    struct Case {
        Image::Mode mode;
        Rect solid;
        Rect hidden;
    };
    // Simple stretches 10 to 90 by three, while the other modes leave the outer slices as they
    // are. In the last case the solid part ends at 50, halfway through the middle slice. Four
    // tiles of 65 fill the 260 units between the slices, so the first is solid up to 20 + 32.5 =
    // 52.5, which is 42.5 from 10.
    for (const Case& expected : {
             Case{Image::Mode::Simple, {10, 10, 80, 80}, {30, 10, 240, 80}},
             Case{Image::Mode::Sliced, {10, 10, 80, 80}, {10, 10, 280, 80}},
             Case{Image::Mode::Tiled, {10, 10, 80, 80}, {10, 10, 280, 80}},
             Case{Image::Mode::Tiled, {10, 10, 40, 80}, {10, 10, 42.5f, 80}}, // four tiles, each with a gap
         }) {
        sprite->solid = expected.solid;
        // The sprite was changed in place, so it is taken away and set again for the image to see
        // a new one.
        image.SetSprite({});
        image.SetSprite(Asset<Sprite>(sprite));
        image.SetMode(expected.mode);
        const Rect& hidden = image.GetMesh().GetSolid();
        EXPECT_NEAR(hidden.x, expected.hidden.x, 0.01);
        EXPECT_NEAR(hidden.width, expected.hidden.width, 0.01);
        EXPECT_NEAR(hidden.height, expected.hidden.height, 0.01);
    }
    image.SetColour({1, 1, 1, 0.5f});
    EXPECT_EQ(image.GetMesh().GetSolid().width, 0);

    sprite->slices = {0, 0, 0, 0};
    sprite->corners = {10, 20, 30, 0};
    image.SetMode(Image::Mode::Simple);
    image.MarkChanged();
    // Each cut corner loses a triangle of half its square, 700 in total, and the width of 300
    // stretches the rest by three.
    EXPECT_NEAR(GetArea(), 3 * (10000 - (100 + 400 + 900) / 2), 1);
}

TEST_F(ImageTest, ARadialFillingCoversItsShareFromItsOrigin) {
    object.FindRect()->SetSize({100, 100});
    for (const float amount : {0.f, 0.125f, 0.25f, 0.5f, 0.875f, 1.f}) {
        image.SetFill(Image::Fill::Radial, Image::Origin::Top);
        image.SetFillAmount(amount);
        // In a square each eighth of a turn covers the same area, so shares in steps of 1/8 match
        // the angle. A share like 0.1 would not.
        EXPECT_NEAR(GetArea(), 10000 * amount, 1) << amount;
    }
    // Clockwise from the top, a quarter lies at the upper right.
    image.SetFillAmount(0.25f);
    // The bound lies a little below the centre at 50, which leaves room for the soft edge.
    for (const auto& vertex : image.GetMesh().GetVertices())
        EXPECT_TRUE(vertex.position.x > 48.9f && vertex.position.y > 48.9f);
}

TEST_F(ImageTest, WhatIsMissingShowsAMark) {
    const auto getTexture = [this] { return image.GetMesh().GetSections().at(0).texture; };
    EXPECT_EQ(getTexture(), nullptr) << "without a picture it is plain";
    for (const char* name : {"no_such_sprite", "", "another"}) {
        engine::Json json = engine::Json::Object();
        json.Set("sprite", name);
        engine::JsonReader("test").ReadFields(json, &image, engine::TypeOf<Image>());
        EXPECT_EQ(getTexture(), *name ? engine::GetMissingSprite().texture.Get() : nullptr) << name;
    }
    TakeLog();
}

} // namespace
