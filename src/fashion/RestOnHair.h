// Tiaras, bows and headbands are made for smooth hair: in a head of curls they would drown.
#pragma once
#include "engine/display/Mesh.h"

#include <memory>

namespace game {

// The jewel moved out so far that it lies on the hair; none when it does as it is, or is worn below the hair like glasses.
std::shared_ptr<engine::Mesh> RestOnHair(const engine::Mesh& jewel, const engine::Mesh& hair);

} // namespace game
