// What scenes share by name: sprites, sounds, fonts, templates, designers' tables. One object a name, kept while somebody holds
// it.
#pragma once
#include "engine/core/Object.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

namespace detail {
struct AssetEntry; // name, value, loading state
template <class T>
inline constexpr char kAssetKind = 0; // its address tells the kinds apart

using AssetLoader = std::shared_ptr<void> (*)(std::string_view name);
void SetAssetLoader(const void* kind, AssetLoader loader);
std::shared_ptr<AssetEntry> FindAsset(const void* kind, std::string_view name);
std::shared_ptr<AssetEntry> MakeAsset(const void* kind, std::string_view name, std::shared_ptr<void> value);
void ReportMissingAsset(std::string_view name);
void* GetAssetValue(const AssetEntry& entry);
const std::string& GetAssetName(const AssetEntry& entry);
void ReportSubstitute(const char* function);

// What stands in for an asset that isn't there: a record with its defaults, an empty template.
template <class T>
T& GetSubstitute() {
    if constexpr (std::is_default_constructible_v<T>) {
        static auto* const substitute = new T();
        ReportSubstitute(__PRETTY_FUNCTION__);
        return *substitute;
    } else {
        ThrowNothingThere(__PRETTY_FUNCTION__);
    }
}
} // namespace detail

// A counted handle of an asset. Two handles are equal when they hold the same asset. One that holds none, as the file is missing
// or damaged, may still be used: it then gives the defaults.
template <class T>
class Asset {
public:
    Asset() = default;
    Asset(std::nullptr_t) {}
    // Finds the asset of that name; it is loaded by the first who asks. None, and one line in the log, when there is no such
    // asset.
    explicit Asset(std::string_view name) : Asset(Find(name)) {
        if (!m_value && !name.empty())
            detail::ReportMissingAsset(name);
    }
    // The same without the line.
    static Asset Find(std::string_view name) {
        Asset asset;
        asset.m_entry = detail::FindAsset(&detail::kAssetKind<T>, name);
        asset.Resolve();
        return asset;
    }
    // An asset made by code. With a name, others find it under that name while it is held.
    explicit Asset(std::shared_ptr<T> value, std::string_view name = {}) :
        m_entry(detail::MakeAsset(&detail::kAssetKind<T>, name, std::move(value))) {
        Resolve();
    }

    T* Get() const { return m_value; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (m_value) [[likely]]
            return *m_value;
        return detail::GetSubstitute<T>();
    }
    explicit operator bool() const { return m_value; }
    bool operator==(const Asset& other) const { return m_value == other.m_value; }

    std::string_view GetName() const { return m_entry ? std::string_view(detail::GetAssetName(*m_entry)) : std::string_view(); }

private:
    void Resolve() { m_value = m_entry ? static_cast<T*>(detail::GetAssetValue(*m_entry)) : nullptr; }

    std::shared_ptr<detail::AssetEntry> m_entry;
    T* m_value = nullptr;
};

// Tells how assets of type T are loaded. The loader gives none for an unknown name and logs what is wrong with a broken file.
template <class T>
void SetAssetLoader(std::shared_ptr<void> (*loader)(std::string_view name)) {
    detail::SetAssetLoader(&detail::kAssetKind<T>, loader);
}

} // namespace engine
