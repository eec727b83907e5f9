#include "framework/FrameworkTypes.h"

#include "framework/InstantMessage.h"

namespace game {

void RegisterFrameworkTypes() {
    engine::RegisterTypes<InstantMessage, NestedEvent>();
}

} // namespace game
