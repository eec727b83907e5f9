// The step "tomorrow" of input scripts: a day passes while the game is open.
#pragma once

namespace game {

void RegisterTomorrow();

} // namespace game
