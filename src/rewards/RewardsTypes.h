#pragma once

namespace game {

// Makes the components and the content of this room known. Called once at the start.
void RegisterRewardsTypes();

} // namespace game
