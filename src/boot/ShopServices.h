#pragma once

namespace game {

// Lets the lower floors sell through the shop, and the shop sell through the store.
void ConnectShopServices();

} // namespace game
