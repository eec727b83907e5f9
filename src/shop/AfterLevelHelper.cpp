#include "shop/AfterLevelHelper.h"

namespace game {

void AfterLevelHelper::Describe(engine::Describer<AfterLevelHelper>& type) {
    type.Base<Component>();
}

void AfterLevelHelper::RegisterOnPassedLevel(int, const Action&) {}
void AfterLevelHelper::UnregisterOnPassedDay(int, const Action&) {}
void AfterLevelHelper::WhenCreated() {}
void AfterLevelHelper::WhenDestroyed() {}

} // namespace game
