#pragma once

namespace game {

// Makes the components of playing a level known to scene files.
void RegisterMatch3PlayTypes();

} // namespace game
