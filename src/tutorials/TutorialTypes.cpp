#include "tutorials/TutorialTypes.h"

namespace game {

void RegisterTutorialTypes() {}

} // namespace game
