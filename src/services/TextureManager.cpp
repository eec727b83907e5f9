#include "services/TextureManager.h"

namespace game {

engine::Asset<engine::Texture> TextureManager::GetTexture(std::string_view name) const {
    return name.empty() ? nullptr : engine::Asset<engine::Texture>::Find("wardrobe/textures/" + std::string(name) + ".png");
}

std::shared_ptr<AsyncAssetLoader<engine::Texture>> TextureManager::GetTextureAsync(std::string_view name) const {
    return std::make_shared<AsyncAssetLoader<engine::Texture>>(GetTexture(name));
}

} // namespace game
