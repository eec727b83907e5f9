#include "fashion/FashionTypes.h"

namespace game {

void RegisterFashionTypes() {}

} // namespace game
