/*
 * Keeps a limited number of cut meshes by key, sorted by use, so that the one unused for longest
 * is dropped first.
 */
#include "fashion/ClippedMeshes.h"

#include <algorithm>

namespace game {

using engine::Asset;
using engine::Mesh;

namespace {
constexpr size_t kMost = 40; // a few outfits of two people
} // namespace

Asset<Mesh> ClippedMeshes::Find(const std::string& key) {
    const auto found = std::ranges::find(m_meshes, key, &std::pair<std::string, Asset<Mesh>>::first);
    if (found == m_meshes.end())
        return {};
    // Finding B in A, B, C leaves A, C, B.
    std::rotate(found, found + 1, m_meshes.end());
    return m_meshes.back().second;
}

// Doesn't look for the key itself: call Find first, or it is stored twice.
Asset<Mesh> ClippedMeshes::Keep(const std::string& key, std::shared_ptr<Mesh> mesh) {
    if (m_meshes.size() >= kMost)
        m_meshes.erase(m_meshes.begin());
    return m_meshes.emplace_back(key, Asset<Mesh>(std::move(mesh))).second;
}

} // namespace game
