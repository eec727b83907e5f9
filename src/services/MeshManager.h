// The models of clothes, hair, jewels and people, by the item's id.
#pragma once
#include "engine/display/Model.h"
#include "services/AsyncAssetLoader.h"

namespace game {

class MeshManager final : public AssetItemManager<engine::Model> {
public:
    MeshManager() : AssetItemManager("meshes") {}

    // With the item's shape, its materials and its bones. None for an unknown item.
    engine::Asset<engine::Model> GetMesh(std::string_view item) const { return GetAsset(item); }
    // The same without making the game wait. The latest stay at hand: to change clothes asks for each of them several times.
    std::shared_ptr<AsyncAssetLoader<engine::Model>> GetMeshAsync(std::string_view item) const;
    // The closed shape that cuts away what the item covers; none for one that cuts nothing.
    std::shared_ptr<engine::Mesh> GetClippingVolume(std::string_view item) const;

private:
    struct Recent {
        std::string item;
        std::shared_ptr<AsyncAssetLoader<engine::Model>> loader;
    };
    mutable std::vector<Recent> m_recent; // the latest at the end

    std::shared_ptr<AssetJob<engine::Model>> MakeJob(const Place& place) const override;
};

} // namespace game
