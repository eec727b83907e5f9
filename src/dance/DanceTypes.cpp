#include "dance/DanceTypes.h"

namespace game {

void RegisterDanceTypes() {}

} // namespace game
