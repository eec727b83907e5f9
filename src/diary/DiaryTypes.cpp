#include "diary/DiaryTypes.h"

namespace game {

void RegisterDiaryTypes() {}

} // namespace game
