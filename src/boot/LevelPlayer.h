// The step "level" of input scripts: a finger plays the level on the screen until it is won, or until a
// popup asks something.
#pragma once

namespace game {

void RegisterLevelPlayer();

} // namespace game
