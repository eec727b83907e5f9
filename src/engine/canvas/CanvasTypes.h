#pragma once

namespace engine {

// Makes the UI's components known to scene data and starts the UI's part of each frame.
void RegisterCanvasTypes();

} // namespace engine
