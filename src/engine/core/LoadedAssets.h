// Which assets somebody holds.
#pragma once
#include "engine/core/Asset.h"

namespace engine {

namespace detail {
bool IsAssetLoaded(const void* kind, std::string_view name);
}

// Whoever asks for it now gets it at once.
template <class T>
bool IsAssetLoaded(std::string_view name) {
    return detail::IsAssetLoaded(&detail::kAssetKind<T>, name);
}

} // namespace engine
