// The pictures that are painted on skin: faces and makeup, by name.
#pragma once
#include "engine/display/Texture.h"
#include "services/AsyncAssetLoader.h"

namespace game {

class TextureManager final : public AssetItemManager<engine::Texture> {
public:
    TextureManager() : AssetItemManager("textures") {}

    // None for an unknown name.
    engine::Asset<engine::Texture> GetTexture(std::string_view name) const { return GetAsset(name); }
    // The same without making the game wait.
    std::shared_ptr<AsyncAssetLoader<engine::Texture>> GetTextureAsync(std::string_view name) const {
        return GetAssetAsync(name);
    }

private:
    std::shared_ptr<AssetJob<engine::Texture>> MakeJob(const Place& place) const override;
};

} // namespace game
