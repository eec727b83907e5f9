#include "services/MeshManager.h"

#include <algorithm>

namespace game {

engine::Asset<engine::Model> MeshManager::GetMesh(std::string_view item) const {
    return item.empty() ? nullptr : engine::Asset<engine::Model>::Find("wardrobe/meshes/" + std::string(item));
}

std::shared_ptr<AsyncAssetLoader<engine::Model>> MeshManager::GetMeshAsync(std::string_view item) const {
    return std::make_shared<AsyncAssetLoader<engine::Model>>(GetMesh(item));
}

std::shared_ptr<engine::Mesh> MeshManager::GetClippingVolume(std::string_view item) const {
    const engine::Asset<engine::Model> model = GetMesh(item);
    if (!model)
        return nullptr;
    const auto found = std::find_if(model->shapes.begin(), model->shapes.end(),
                                    [](const engine::Model::Shape& shape) { return shape.name.starts_with("clipvol_"); });
    return found == model->shapes.end() ? nullptr : found->mesh;
}

} // namespace game
