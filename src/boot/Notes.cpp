/*
 * Lets scene data write a line to the engine's log through an action.
 */
#include "boot/Notes.h"

#include "engine/core/Log.h"

namespace game {

void Notes::Describe(engine::Describer<Notes>& type) {
    type.Base<Component>().Action("Write", &Notes::Write);
}

void Notes::Write(const std::string& line) {
    engine::Log(line);
}

} // namespace game
