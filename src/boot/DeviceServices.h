#pragma once

namespace game {

// Tells analytics, notifications and the updater what they ask of the rest of the game. A part of ConnectGameServices.
void ConnectDeviceServices();

} // namespace game
