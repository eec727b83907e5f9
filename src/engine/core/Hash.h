// The one hash of names: sounds, effects, animator states and parameters. The same on every device and in every build.
#pragma once
#include <cstdint>
#include <string_view>

namespace engine {

// 32-bit FNV-1a. The empty name gives 0, which stands for "none".
constexpr uint32_t HashName(std::string_view name) {
    if (name.empty())
        return 0;
    uint32_t hash = 2166136261u;
    for (const char character : name)
        hash = (hash ^ uint8_t(character)) * 16777619u;
    return hash ? hash : 1;
}

} // namespace engine
