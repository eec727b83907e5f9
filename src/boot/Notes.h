// Writes lines to the log when scene data says so: for scenes that show what the engine does.
#pragma once
#include "engine/core/Component.h"

namespace game {

class Notes : public engine::Component {
public:
    static void Describe(engine::Describer<Notes>& type);
    void Write(const std::string& line);
};

} // namespace game
