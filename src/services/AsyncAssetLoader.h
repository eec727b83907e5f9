// A model or a picture on its way from an archive. Routines wait for it:
//
//     const auto dress = m_meshManager.GetMeshAsync("Outfit_F_N001");
//     co_yield engine::Wait(dress);
//     Wear(dress->GetAsset());
//
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Routine.h"

namespace game {

template <class T>
class AsyncAssetLoader : public engine::AsyncOperation {
public:
    AsyncAssetLoader() = default;
    explicit AsyncAssetLoader(engine::Asset<T> asset) : m_asset(std::move(asset)) {}

    bool IsDone() const override { return true; }
    // For when it is done: none when there is no such item.
    engine::Asset<T> GetAsset() const { return m_asset; }

private:
    engine::Asset<T> m_asset;
};

} // namespace game
