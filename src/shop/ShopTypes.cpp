#include "shop/ShopTypes.h"

namespace game {

void RegisterShopTypes() {}

} // namespace game
