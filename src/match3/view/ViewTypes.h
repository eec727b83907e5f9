#pragma once

namespace game {

// Makes all that shows a level known to scene data.
void RegisterMatch3ViewTypes();

} // namespace game
