#pragma once

namespace game {

void RegisterBackendTypes();

} // namespace game
