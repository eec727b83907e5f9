#include "services/MeshManager.h"

#include <algorithm>

namespace game {

std::shared_ptr<AssetJob<engine::Model>> MeshManager::MakeJob(const Place& place) const {
    class ReadMesh final : public AssetJob<engine::Model> {
    public:
        explicit ReadMesh(Place place_) : m_place(std::move(place_)) {}
        void Read() override {
            if (const std::optional<std::string> bytes = m_place.Read())
                m_model = engine::ReadModelAhead(*bytes, "characters/" + m_place.file); // made of the same materials
        }
        std::shared_ptr<engine::Model> Finish() override {
            if (m_model)
                m_model->FindMaterials();
            return m_model;
        }

    private:
        const Place m_place;
        std::shared_ptr<engine::Model> m_model;
    };
    return std::make_shared<ReadMesh>(place);
}

std::shared_ptr<AsyncAssetLoader<engine::Model>> MeshManager::GetMeshAsync(std::string_view item) const {
    constexpr size_t kMost = 16;
    std::erase_if(m_recent, [](const Recent& recent) { return recent.loader->IsDone() && !recent.loader->GetAsset(); });
    const auto found = std::ranges::find(m_recent, item, &Recent::item);
    if (found != m_recent.end()) {
        std::rotate(found, found + 1, m_recent.end());
        return m_recent.back().loader;
    }
    if (m_recent.size() == kMost)
        m_recent.erase(m_recent.begin());
    return m_recent.emplace_back(std::string(item), GetAssetAsync(item)).loader;
}

std::shared_ptr<engine::Mesh> MeshManager::GetClippingVolume(std::string_view item) const {
    const engine::Asset<engine::Model> model = GetMesh(item);
    if (!model)
        return nullptr;
    const auto found = std::ranges::find_if(model->shapes, [](const auto& shape) { return shape.name.starts_with("clipvol_"); });
    return found == model->shapes.end() ? nullptr : found->mesh;
}

} // namespace game
