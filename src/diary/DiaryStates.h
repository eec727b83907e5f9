// What the diary does in each of its states.
#pragma once
#include "diary/DiaryManager.h"

namespace game {

using DiaryManagerState = DiaryManager::Machine::State;

// One for each EDiaryManagerState, in their order.
std::vector<std::unique_ptr<DiaryManagerState>> MakeDiaryStates();

} // namespace game
