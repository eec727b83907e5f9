// The pictures of the game by name. The build packs those of content/art/sprites.json into atlases: Asset<Sprite>("btn_gold").
#pragma once
#include <string_view>

namespace engine {

class Sprite;

// Makes Asset<Sprite> and Asset<Texture> find their files: call it once at start. A texture is an atlas page by its name, or a
// PNG or WebP file by its path in the content folder. Sizes are known at once; pixels are read when they are drawn.
void RegisterSprites();
// Begins to read their list on another thread, before somebody needs it.
void ReadSpritesAhead();

// What is shown in place of a sprite that does not exist.
const Sprite& GetMissingSprite();

} // namespace engine
