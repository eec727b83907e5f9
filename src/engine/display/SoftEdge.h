// Smooth slanted edges in the UI.
#pragma once
#include "engine/display/CanvasMesh.h"

namespace engine {

// Lets what ends at the line between two vertices fade out to the left of the way there. Pictures have such edges by themselves.
void AddSoftEdge(CanvasMesh& mesh, uint32_t from, uint32_t to);

} // namespace engine
