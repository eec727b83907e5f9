// The materials that clothes and hair are made of, by name.
#pragma once
#include "engine/display/Material.h"

namespace game {

class MaterialManager {
public:
    // None for an unknown name.
    engine::Asset<engine::Material> GetMaterial(std::string_view name) const {
        return name.empty() ? nullptr : engine::Asset<engine::Material>::Find("wardrobe/meshes/" + std::string(name));
    }
};

} // namespace game
