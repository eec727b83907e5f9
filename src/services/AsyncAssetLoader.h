// A model or a picture on its way from an archive. Routines wait for it:
//
//     const auto dress = m_meshManager.GetMeshAsync("Outfit_F_N001");
//     co_yield engine::Wait(dress);
//     Wear(dress->GetAsset());
//
#pragma once
#include "engine/core/Log.h"
#include "services/AssetBundleItemManager.h"

namespace game {

// A worker reads the asset; what only the main thread may do comes at the end.
template <class T>
class AssetJob : public Job {
public:
    virtual void Read() = 0;
    // None for a damaged one.
    virtual std::shared_ptr<T> Finish() = 0;

private:
    void DoJob() override { Read(); }
    void JobException(const std::exception& exception) override { engine::LogException("reading an asset", exception); }
};

template <class T>
class AsyncAssetLoader final : public engine::AsyncOperation {
public:
    // One that is there already, or none that ever will be.
    explicit AsyncAssetLoader(engine::Asset<T> asset) : m_asset(std::move(asset)) {}
    AsyncAssetLoader(std::shared_ptr<AssetJob<T>> job, std::string name) : m_job(std::move(job)), m_name(std::move(name)) {}

    bool IsDone() const override { return !m_job || m_job->IsDone(); }
    // For when it is done: none when there is no such item.
    engine::Asset<T> GetAsset() {
        if (m_job && m_job->IsDone()) {
            m_asset = engine::Asset<T>(m_job->Finish(), m_name);
            m_job = nullptr;
        }
        return m_asset;
    }

private:
    engine::Asset<T> m_asset;
    std::shared_ptr<AssetJob<T>> m_job;
    std::string m_name;
};

// What the managers of models and of pictures have in common.
template <class T>
class AssetItemManager : public AssetBundleItemManager {
protected:
    using AssetBundleItemManager::AssetBundleItemManager;

    // The game waits for it.
    engine::Asset<T> GetAsset(std::string_view item) const {
        const Place place = FindItem(item);
        if (!place.archive)
            return {};
        if (auto held = engine::Asset<T>::Find(place.assetName))
            return held;
        const std::shared_ptr<AssetJob<T>> job = MakeJob(place);
        job->Read();
        return engine::Asset<T>(job->Finish(), place.assetName);
    }
    std::shared_ptr<AsyncAssetLoader<T>> GetAssetAsync(std::string_view item) const {
        const Place place = FindItem(item);
        auto held = place.archive ? engine::Asset<T>::Find(place.assetName) : engine::Asset<T>();
        if (held || !place.archive)
            return std::make_shared<AsyncAssetLoader<T>>(std::move(held));
        std::shared_ptr<AssetJob<T>> job = MakeJob(place);
        AddJob(job);
        return std::make_shared<AsyncAssetLoader<T>>(std::move(job), place.assetName);
    }

private:
    virtual std::shared_ptr<AssetJob<T>> MakeJob(const Place& place) const = 0;
};

} // namespace game
