/*
 * Looks up sprites by name and checks their size, page, slices and pixels, and how a missing one
 * is logged.
 */
#include "engine/display/SpriteLibrary.h"

#include "engine/display/Sprite.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Asset;
using engine::Sprite;

namespace {

class SpriteLibrary : public test::Game {
protected:
    SpriteLibrary() { engine::RegisterSprites(); }
};

TEST_F(SpriteLibrary, FindsPackedPicturesByName) {
    const Asset<Sprite> tile("tile_red");
    ASSERT_TRUE(tile);
    // The size is that of the whole picture, whereas trim is the part kept on the page.
    EXPECT_EQ(tile->size, engine::Vector2(128, 128));
    EXPECT_GT(tile->trim.width, 100);
    EXPECT_EQ(tile->texture, Asset<Sprite>("tile_blue")->texture) << "pieces of a board share their page";
    const auto& page = *tile->texture;
    const engine::Vector2 middle = tile->uv.Centre();
    // The uv area is in fractions of the page, so it is scaled by width and height to reach a
    // pixel.
    EXPECT_EQ(page.GetPixel(int(middle.x * float(page.GetWidth())), int(middle.y * float(page.GetHeight()))).a, 1);

    const Asset<Sprite> button("btn_gold");
    ASSERT_TRUE(button);
    EXPECT_EQ(button->slices, engine::Vector4(70, 70, 70, 66)) << "left, bottom, right, top";
}

TEST_F(SpriteLibrary, NamesWhatIsMissing) {
    EXPECT_FALSE(Asset<Sprite>("no_such_sprite"));
    EXPECT_FALSE(Asset<Sprite>("no_such_sprite"));
    // Two lookups of the same missing name leave one message.
    EXPECT_THAT(TakeLog(), testing::ElementsAre("error: No asset \"no_such_sprite\""));
}

} // namespace
