// What stand-ins for services would send away, as text in the player's folder, where the game's makers can read it.
#pragma once
#include "engine/data/Json.h"
#include "framework/JobThread.h"

namespace game {

class DeskLog {
public:
    explicit DeskLog(std::string file) : m_file(std::move(file)) {}
    ~DeskLog() { m_jobThread.Release(); }
    // A line with the time, the name and the parameters.
    void Write(const std::string& name, const engine::Json& parameters);

private:
    std::string m_file;
    JobThread m_jobThread{"DeskLog"};
};

} // namespace game
