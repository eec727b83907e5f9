#pragma once

namespace engine {

// Makes the components of this folder and their files known to scene data, and starts the animators' part of each frame.
void RegisterAnimationTypes();

} // namespace engine
