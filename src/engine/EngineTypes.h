// What data can name of the engine itself.
#pragma once

namespace engine {

// Registers the engine's components and how its assets are loaded. Called once at start; other libraries have a function of their
// own.
void RegisterEngineTypes();

} // namespace engine
