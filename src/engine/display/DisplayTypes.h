#pragma once

namespace engine {

// Components and assets of this folder, by name for data, and what they do in a frame. Call it before the canvases' own.
void RegisterDisplayTypes();

} // namespace engine
