// Trousers and boots are made without knowing each other: one of them has to go inside the other.
#pragma once
#include "engine/display/Mesh.h"

#include <memory>

namespace game {

// Both as they are worn together. None: it stays as it is.
struct LegWear {
    std::shared_ptr<engine::Mesh> trousers;
    std::shared_ptr<engine::Mesh> shoes;
};
// Tall boots take the trousers in, other shoes go below them. Nothing changes for skirts.
LegWear FitLegWear(const engine::Mesh& outfit, const engine::Mesh& shoes);

// Whether the legs share one piece of cloth.
bool IsSkirt(const engine::Mesh& outfit);

} // namespace game
