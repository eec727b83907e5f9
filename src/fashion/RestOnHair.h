// Jewels are made for smooth hair and bare skin: in a head of curls or below a high collar they would drown.
#pragma once
#include "engine/display/Mesh.h"

#include <memory>

namespace game {

// The jewel moved out so far that it lies on the hair; none when it does as it is, or is worn below the hair like glasses.
std::shared_ptr<engine::Mesh> RestOnHair(const engine::Mesh& jewel, const engine::Mesh& hair);
// The same for what is worn around the neck.
std::shared_ptr<engine::Mesh> RestOnDress(const engine::Mesh& necklace, const engine::Mesh& dress);

} // namespace game
