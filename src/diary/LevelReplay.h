// Repeats a recorded level, action by action.
#pragma once
#include "match3/play/HeadlessLevel.h"

#include <optional>

namespace game {

class LevelReplay {
public:
    // False when the text is no record, or one of a level that this game does not have; the error says where and why.
    bool Read(std::string_view code, LevelRecord::Error& error);

    // Sets the level up. False when it can't be played.
    bool Begin();
    // Repeats the next action, and the bonus phase if that wins the level. False at the end, and when the action is refused.
    bool Next();
    // All actions were repeated.
    bool IsComplete() const { return m_next == m_record.actions.size(); }

    HeadlessLevel& GetLevel() { return *m_level; }

private:
    LevelRecord m_record;
    std::optional<HeadlessLevel> m_level;
    int m_recipe = 0;
    size_t m_next = 0;
};

} // namespace game
