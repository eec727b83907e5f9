// Clothes, hair and bodies without what others cover. To cut them takes long, and people are made anew with every place.
#pragma once
#include "engine/core/Asset.h"
#include "engine/display/Mesh.h"

#include <string>
#include <utility>
#include <vector>

namespace game {

class ClippedMeshes {
public:
    // None for what has not been cut, or too long ago.
    engine::Asset<engine::Mesh> Find(const std::string& key);
    engine::Asset<engine::Mesh> Keep(const std::string& key, std::shared_ptr<engine::Mesh> mesh);

private:
    std::vector<std::pair<std::string, engine::Asset<engine::Mesh>>> m_meshes; // the latest at the end
};

} // namespace game
